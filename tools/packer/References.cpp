/*
 * Finds everything that the cells of the tables name: rows of other tables, pictures, layouts and
 * files. A constant list says for each column what its cells mean, and Tables::mentions goes
 * through it row by row. Three cases don't fit such a list, because the meaning of a cell depends
 * on others in its row: speakers in dialogues, pictures of items, and events. They have functions
 * of their own, which append to the same result. Nothing is checked for existence here; each
 * mention carries its place so that a later check can point to it.
 */
#include "tools/packer/Tables.h"

#include "config/ConfigTable.h"

#include <algorithm>
#include <stdexcept>

namespace packer {

namespace {

// What the cells of a column name. "part1..15" stands for part1, part2 and so on. "%" in a target is the cell's text.
struct Reference {
    // Several columns are separated by spaces, and all of them share the kind, target and
    // separator of the entry.
    std::string_view table, columns;
    Mention::Kind kind;
    // A table may be followed by a dot and a column, as in "DropTemplate.dropID". Then the name is
    // searched in that column instead of among the keys.
    std::string_view target; // the table whose row is named, or the path
    // 0 means that the whole cell is one name, even if it contains commas or semicolons.
    char separator = 0;      // between several names in one cell
};

constexpr auto Row = Mention::Row;
constexpr auto Picture = Mention::Picture;
constexpr auto Layout = Mention::Layout;
constexpr auto File = Mention::File;

constexpr std::string_view Item = "ItemTemplate", Text = "TextTemplate", Style = "UILabelTemplate",
                           Level = "LevelScoreTemplate", Sound = "SoundTemplate";

// A column may stand here more than once if its cells name several things: the Key of
// LevelScoreTemplate needs a row in LevelRewardTemplate and another in LevelSuggestionTemplate. A
// column that its table doesn't have stops the run with an exception in Tables::mentions, so
// renaming one in a table means renaming it here.
constexpr Reference references[] = {
    // Texts and dialogs
    {"TextTemplate", "label_id", Row, Style},
    {"UILabelTemplate", "font", File, "fonts/%.ttf"},
    {"ButtonTemplate", "buttonBg", Picture, "%"},
    {"PopupTemplate", "jsonName", Layout, "%"},
    {"PopupTemplate", "buttonKey1..5", Row, "ButtonTemplate"},
    {"PopupTemplate", "titleFont textFont", Row, Style},
    {"PopupTemplate", "titleID textID", Row, Text},
    {"PopupTemplate", "buttonIcon1..5 titleFrame titleIcon", Picture, "%"},
    {"HelpTemplate", "name textID1..6", Row, Text},
    {"HelpTemplate", "Img1..6", Picture, "game/ui/common/img/helpsystem/%"},
    {"LoadingRandomTemplate", "infoFile", Picture, "%"},
    {"LoadingRandomTemplate", "summaryFile", Row, Text},
    {"SoundTemplate", "Name", File, "%", ':'},
    {"SoundTemplate", "Mutex", Row, Sound, ','},
    {"FunctionTemplate", "level", Row, Level},
    {"AdsTemplate", "OpenLevel", Row, Level},
    {"Guide", "preTask", Row, "Guide"},
    {"Guide", "beginStep", Row, "GuideStep", ';'},
    {"GuideStep", "guideId", Row, "Guide"},
    {"GuideStep", "nextStep", Row, "GuideStep"},
    {"GuideStep", "note", Row, Text},
    {"GuideStep", "notePic", Picture, "%"},
    {"OpeningTemplate", "soundID", Row, Sound},

    // Items and clothes
    {"ItemTemplate", "currency", Row, Item},
    {"ItemAccessTemplate", "Key", Row, Item},
    {"DressTemplate", "Key", Row, Item},
    {"DressTemplate", "style1..3 Material1 Material2 color1..3", Row, "NewFilterTemplate.TextId"},
    {"DressTemplate", "event", Picture, "game/ui/common/icon/item_event/%.png"},
    {"DressDefaultTemplate", "Key", Row, Item},
    {"ModelTemplate", "Key", Row, Item},
    {"BackgroundTemplate", "Key currency", Row, Item},
    {"GreetingcardTemplate", "Key currency", Row, Item},
    {"CoverTemplate", "Key currency", Row, Item},
    {"RandomBoxTemplate", "Key", Row, Item},
    {"RandomBoxTemplate", "dropId1 dropId2", Row, "DropTemplate.dropID"},
    {"RandomBoxTemplate", "approach2", Picture, "%"},
    {"RandomBoxViewTemplate", "Key", Row, "RandomBoxTemplate"},
    {"RandomBoxViewTemplate", "part1..12", Row, Item},
    {"OutfitsTemplate", "part1..15 rewardId", Row, Item},
    {"OutfitsTemplate", "pageID", Row, "OutfitsNameTemplate"},
    {"OutfitsNameTemplate", "iconFile", Picture, "%"},
    {"OutfitsViewTemplate", "Key", Row, "OutfitsTemplate"},
    {"OutfitsViewTemplate", "part1..15", Row, Item},
    {"UpdateTemplate", "Key m1id m2id upid", Row, Item},
    {"DesignStudioTemplate", "Key outcome m1id m2id m3id m4id", Row, Item},
    {"DyeingTemplate", "Key consumeId material1 material2", Row, Item},
    {"DyeingOutfitsTemplate", "part1..15", Row, Item},
    {"RobotTemplate", "dress1..10 backgroundId", Row, Item},

    // Levels and story
    {"ChapterTemplate", "scenepath", Layout, "%"},
    {"ChapterTemplate", "bgmkey", Row, Sound},
    {"ChapterTemplate", "sublineStart", Row, Level},
    {"BgmTemplate", "bgmpara", Row, Level},
    {"BgmTemplate", "bgmkey", Row, Sound},
    {"LevelScoreTemplate", "Key", Row, "LevelRewardTemplate"},
    {"LevelScoreTemplate", "Key", Row, "LevelSuggestionTemplate"},
    {"LevelScoreTemplate", "tag1..5", Row, "NewFilterTemplate.TextId"},
    {"LevelInfoTemplate", "Key", Row, Level},
    {"LevelRewardTemplate", "Key", Row, Level},
    {"LevelRewardTemplate", "Item1id Item2id Item3id Onetime1id Onetime2id", Row, Item},
    {"LevelRewardTemplate", "Package1id Package2id", Row, "DropTemplate.dropID"},
    {"LevelSuggestionTemplate", "Key", Row, Level},
    {"LevelSuggestionTemplate", "dress1..5", Row, Item},
    {"LevelConditionTemplate", "CompetitionId", Row, Level},
    {"LevelLimitTemplate", "Key", Row, Level},
    {"LevelLimitTemplate", "dress1..5", Row, Item},
    {"LevelCommentTemplate", "ExpressionFile", Picture, "%"},
    {"DropTemplate", "itemID", Row, Item},
    {"DropTemplate", "icon", Picture, "game/ui/common/icon/dropicon/%.png"},
    {"DialogueTemplate", "Level", Row, Level},
    {"DialogueTemplate", "SoundID", Row, Sound},
    {"DialogueEventTemplate", "SoundID", Row, Sound},
    {"DialogueEventTemplate", "backgroudfile", Picture, "%"},
    {"StoryOutifitTemplate", "Key", Row, Level},
    {"StoryOutifitTemplate", "Dress1..15", Row, Item},

    // Contests
    {"CompetitionTemplate", "background", Picture, "%"},
    {"CompetitionTemplate", "soundkey", Row, Sound},
    {"CompetitionTemplate", "enterRewardId enterRewardId2 rewardIdL1..2 rewardIdM1..2 rewardIdH1..2", Row, Item},
    {"CompetitionLimitTemplate", "CompetitionId", Row, "CompetitionTemplate"},
    {"VoteRewardTemplate", "rewardId", Row, Item},

    // Shops, tasks and rewards
    {"FashionshopTemplate", "Key moneytype", Row, Item},
    {"FashionshopTemplate", "levellimit", Row, Level},
    {"FashionshopTemplate", "levelshow", Row, Level, ';'},
    {"FashionshopSaleTemplate", "Key", Row, "FashionshopTemplate"},
    {"TokenshopTemplate", "Key", Row, Item},
    {"TokenshopTemplate", "levellimit", Row, Level},
    {"TokenshopSaleTemplate", "Key", Row, "TokenshopTemplate"},
    {"AchievementTemplate", "RewardId", Row, Item},
    {"DailyTaskTemplate", "RewardId", Row, Item},
    {"WeekTaskTemplate", "RewardId", Row, Item},
    {"DailyGoalTemplate", "rewardId", Row, Item},
    {"LimitTaskTemplate", "rewardId1..6", Row, Item},
    {"ActivityTemplate", "TokenType", Row, Item},
    {"ActivityTemplate", "Icon Model ScoreIcon", Picture, "%.png"},
    {"ActivityTemplate", "banner txt", Picture, "%"},
    {"ActivityChapterTemplate", "activityId", Row, "ActivityTemplate"},
    {"ActivityChapterTemplate", "levelbg1..12", Row, Item},
    {"ActivityChapterTemplate", "chapterbgm levelbgm1..12", Row, Sound},
    {"LimitOrderTemplate", "ItemID1..2 RewardID1..2", Row, Item},
    {"LimitOrderTemplate", "EventID", Row, "ActivityTemplate"},
    {"MemoryActivity", "RewardId", Row, Item},
    {"GiftTemplate", "Key", Row, Item},
    {"ReturnSignInTemplate", "ItemId", Row, Item},
    {"ActivityMenuTemplate", "eventID1..9", Row, "ActivityTemplate"},
    {"ActivityViewTemplate", "activityIcon contestIcon", Picture, "%"},
    {"EventTaskTemplate", "rewardId", Row, Item},
    {"ActivityTaskTemplate", "ActivityId", Row, "ActivityTemplate"},
    {"ActivityAwardTemplate", "itemId tokenId", Row, Item},
    {"ActivityAwardTemplate", "activityId", Row, "ActivityTemplate"},
    {"ExchangeTemplate", "Key", Row, Item},
    {"ExchangeTemplate", "activityId", Row, "ActivityTemplate"},
    {"ExchangeTemplate", "Model", Picture, "%.png"},
    {"ChangeTemplate", "Key", Row, Level},
    {"ChangeTemplate", "Headicon", Picture, "%"},
    {"DialogueEventTemplate", "Level", Row, Level},
    {"ReturnTaskTemplate", "rewardId", Row, Item},
    {"ShareBonusTemplate", "rewardId", Row, Item},
    {"DrawTypeTemplate", "TokenId TikectId", Row, Item},
    {"DrawTypeTemplate", "ImgNormal ImgLimit", Picture, "%"},
    {"DressDrawTemplate", "dropID", Row, "DrawTypeTemplate"},
    {"DrawCollectionTemplate", "itemID", Row, Item},
    {"LotteryTemplate", "Key currency", Row, Item},
    {"LatticeTemplat", "EventID", Row, "ActivityTemplate"},
    {"LatticeTemplat", "ItemId TokenId", Row, Item, ';'},
    {"LatticeTemplat", "DropId", Row, "DropTemplate.dropID"},
    {"LatticeTemplat", "Icon PopupBG BackCard", Picture, "%"},
    {"DesignReward", "ItemId1..5", Row, Item},
    {"DyeingActivity", "activityId", Row, "ActivityTemplate"},
    {"DyeingActivity", "Key colour1..3", Row, "DyeingTemplate"},
    {"DyeingActivity", "Condition", Row, Item, ';'},
    {"SyntheticDrawTemplate", "icon", Picture, "game/ui/common/icon/exchange_box/%.png"},
    {"SyntheticDrawTemplate", "drop1icon drop2icon drop3icon drop4icon", Picture, "%.png"},
    {"SyntheticDrawTemplate", "dropfirst drop1id drop2id drop3id", Row, "DropTemplate.dropID"},
    {"SponsorTemplate", "Icon", Picture, "%"},
    {"SponsorTemplate", "rewardId1..5", Row, Item},
    {"BossTemplate", "Headicon Model Background", Picture, "%"},
    {"BossTemplate", "Theme", Row, Level, ';'},
    {"BossTemplate", "Hurt", Row, Text, ';'},
    {"BossTemplate", "Rank1..3", Row, "BossRewardTemplate"},
    {"RankRewardTemplate", "RewardItem1..3", Row, Item},
    {"BossRewardTemplate", "ItemId1..5", Row, Item},
    {"IAPTemplate", "Icon Model", Picture, "%.png"},
    {"PackageTemplate", "Icon Model Banner PopupIcon1..3", Picture, "%.png"},
    {"TimeRewardTemplate", "Banner", Picture, "%.png"},

    // Events that sell
    {"EventshopLimitTemplate", "Key moneytype", Row, Item},
    {"EventshopLimitTemplate", "ActivityId", Row, "ActivityTemplate"},
    {"ItemRecycleLibTemplate", "Key MoneyType", Row, Item},
    {"ItemRecycleLibTemplate", "OutfitID", Row, "OutfitsTemplate"},
    {"DiscountTemplate", "PackageId", Row, "PackageTemplate"},
    {"DiscountTemplate", "Clothes ClothesIcon", Picture, "%"},
    {"DesirePurchaseTemplate", "Key", Row, "PackageTemplate"},
    {"DesirePurchaseTemplate", "activityNum", Row, "ActivityTemplate"},
    {"DesireSupplyTemplate", "PackageId", Row, "PackageTemplate"},
    {"DesireSupplyTemplate", "activityNum", Row, "ActivityTemplate"},
    {"ChooseTemplate", "TokenId ItemId1..10", Row, Item},
    {"ChooseTemplate", "activityID", Row, "ActivityTemplate"},
    {"ChooseTemplate", "banner", Picture, "%"},
    {"PassTemplate", "ItemA1..3 ItemB1..3", Row, Item},
    {"PassTemplate", "ActivityId", Row, "ActivityTemplate"},
    {"CouponTemplate", "Key", Row, Item},
    {"CouponTemplate", "packId", Row, "PackageTemplate"},
    {"RechargeReward", "item1ID item2ID item3ID item4ID item5ID", Row, Item},
};

// Turns "Key color1..3" into Key, color1, color2 and color3. Words without dots are taken as they
// are.
std::vector<std::string> columnsOf(std::string_view columns)
{
    std::vector<std::string> names;
    for (const std::string& word : split(columns, ' ')) {
        const std::size_t dots = word.find("..");
        if (dots == word.npos) {
            names.push_back(word);
            continue;
        }
        // The one character before the dots is cut off and counting starts at 1 whatever it was,
        // so a range has to be written as 1.. and its end. In "color1..3" the dots are at 6, which
        // leaves "color", and the 3 behind them is the last number.
        for (int i = 1; i <= std::stoi(word.substr(dots + 2)); ++i)
            names.push_back(word.substr(0, dots - 1) + std::to_string(i));
    }
    return names;
}

std::string fillIn(std::string_view target, const std::string& name)
{
    // The target must contain a %: "fonts/%.ttf" and Quicksand give fonts/Quicksand.ttf. Without
    // the mark, find returns npos, mark + 1 wraps round to 0 and the target would appear twice.
    const std::size_t mark = target.find('%');
    return std::string(target.substr(0, mark)) + name + std::string(target.substr(mark + 1));
}

// Shared by the list of references and by mentionEvent. For rows the name and the table are kept
// apart; for other kinds the finished path becomes the name and the table stays empty. No size is
// known here, so it is left unset and addPlaceholders chooses one.
void mention(Mentions& mentions, const Reference& reference, const std::string& name, const Place& place)
{
    // An empty cell and 0 both say that nothing is named. This also drops the empty parts of a
    // split cell, as after a final semicolon.
    if (name.empty() || name == "0") return;
    // The stories of bosses stand among those of levels.
    const bool isBoss =
        reference.table == "DialogueTemplate" && reference.target == Level && name.size() == 7 && name.front() == '9';
    // A boss is told from a level by its key alone: in DialogueTemplate, 9000101 has seven
    // characters and begins with 9, so it must be in BossTemplate, while 1000101 is looked for
    // among the levels.
    if (reference.kind == Row)
        mentions.push_back({Row, name, std::string(isBoss ? "BossTemplate" : reference.target), place, {}});
    else
        mentions.push_back({reference.kind, fillIn(reference.target, name), {}, place, {}});
}

// The faces of the player's figure come in every skin and make-up; all other speakers have one picture for a mood.
void mentionSpeaker(Mentions& mentions, const Table& lines, const Table::Row& line)
{
    const std::string &speaker = lines.cell(line, "Character"), &face = lines.cell(line, "ExpressionFile");
    // These speakers, and lines without any speaker, need no row in CharacterProfileTemplate.
    constexpr std::string_view withoutProfile[] = {"", "996", "997", "998", "999"};
    if (std::ranges::find(withoutProfile, speaker) == std::end(withoutProfile))
        mentions.push_back({Row, speaker, "CharacterProfileTemplate", line.place, {}});
    // The profile is dealt with before this, so a speaker without a face is still checked for one.
    // The face of 998 is ignored even if the cell has text.
    if (face.empty() || speaker == "998") return;
    // For 999 the cell holds the path of a layout and not of a picture.
    if (speaker == "999") {
        mentions.push_back({Layout, face, {}, line.place, {}});
    } else if (speaker != "2" && speaker != "89") {
        mentions.push_back({Picture, face, {}, line.place, {}});
    } else {
        // The speakers 2 and 89 need nine pictures for a face, three skins times three make-ups.
        // The suffix goes before the extension: smile.png becomes smile_001_01.png up to
        // smile_003_03.png.
        for (const char* skin : {"_001_", "_002_", "_003_"})
            for (const char* makeup : {"01", "02", "03"})
                mentions.push_back(
                    {Picture, face.substr(0, face.rfind('.')) + skin + makeup + ".png", {}, line.place, {}});
    }
}

// The pictures of everything but clothes, which the wardrobe looks after.
void mentionItem(Mentions& mentions, const Table& items, const Table::Row& item)
{
    const std::string& icon = items.cell(item, "icon");
    const std::string& key = items.cell(item, "Key");
    // The type is the key without its last four digits: 2010005 gives 201. Keys of ten or more
    // digits might not fit an int and, like those that aren't numbers, get the type 0, which leads
    // to the default folders below.
    const int type = isWholeNumber(key) && key.size() < 10 ? std::stoi(key) / 10000 : 0;
    // The two ranges are the types of clothes. A key such as 320015 has the type 32 and is left to
    // the wardrobe.
    if (icon.empty() || (type >= 31 && type <= 59) || (type >= 131 && type <= 159)) return;

    const auto add = [&](const std::string& path) { mentions.push_back({Picture, path + ".png", {}, item.place, {}}); };
    constexpr std::string_view ending = "_icon";
    // The large picture is named like the icon without its ending: rose_icon gives rose. Five
    // characters are cut whatever they are, so icons are expected to end in _icon; the min keeps
    // the length from going below zero for shorter names.
    const std::string large = icon.substr(0, icon.size() - std::min(icon.size(), ending.size()));
    const std::string cards = "game/ui/common/img/greetingcard/";
    // The type decides the folders. Backgrounds, cards, letters and other items have an icon and a
    // large picture, while 203 has an icon only.
    switch (type) {
    case 200:
        add("game/scene/background/dressup/icon/" + icon);
        return add("game/scene/background/dressup/model/" + large);
    case 201:
    // Both types keep their icons in one folder and differ only in that of the large picture.
    case 202:
        add(cards + "card/icon/" + icon);
        return add(cards + (type == 201 ? "card/model/" : "letter/model/") + large);
    case 203:
        return add(cards + "temp/icon/" + icon);
    // Also taken by keys without a usable type, so their pictures are expected among those of
    // common items.
    default:
        add("game/ui/common/item/icon/" + icon);
        return add("game/ui/common/item/model/" + large);
    }
}

// What an event's slots give, and what its type asks for by name.
void mentionEvent(Mentions& mentions, const Table& events, const Table::Row& event, const Table& chapters)
{
    const std::string &key = events.cell(event, "Key"), &type = events.cell(event, "ActivityType");
    // Values of ActivityType as they stand in the cells; they are compared as text, so a cell with
    // 015 wouldn't match.
    constexpr std::string_view favour = "15", bundlesForPurchases = "22", makeover = "24";
    // A reference made up for the slots, with no table or separator: each cell is one name. For
    // the type 22 the slots hold keys of RechargeReward, for all others keys of items.
    const Reference slots{.kind = Row, .target = type == bundlesForPurchases ? "RechargeReward" : Item};
    for (const std::string& column : columnsOf("ItemId1..17"))
        mention(mentions, slots, events.cell(event, column), event.place);
    // Here Para is the name of a picture. For other types it can mean something else, so it can't
    // stand in the list of references.
    if (type == makeover)
        mention(mentions, {.kind = Picture, .target = "game/ui/common/icon/item_event/%.png"},
                events.cell(event, "Para"), event.place);
    if (type != favour) return;

    // The chapter of such an event has the event's key with 00 behind it. It is mentioned even if
    // there is no such row, so that checkMentions can report the lack at the event.
    mentions.push_back({Row, key + "00", "ActivityChapterTemplate", event.place, {}});
    for (const Table::Row& chapter : chapters.rows()) {
        if (chapters.cell(chapter, "Key") != key + "00") continue;
        // The chapter says how many episodes there are, and each needs a level and a picture.
        // These mentions take the chapter's place, because its levelcount and scenepath are what
        // gave rise to them.
        for (int episode = 1; episode <= std::atoi(chapters.cell(chapter, "levelcount").c_str()); ++episode) {
            // Two digits are needed, since the number becomes part of a key. The event 120 has the
            // chapter 12000, and its third episode is the level 1200003 with the picture
            // chapter_bg_03.png in the chapter's scenepath.
            const std::string number = (episode < 10 ? "0" : "") + std::to_string(episode);
            mentions.push_back({Row, key + "00" + number, std::string(Level), chapter.place, {}});
            mentions.push_back({Picture,
                                chapters.cell(chapter, "scenepath") + "/chapter_bg_" + number + ".png",
                                {},
                                chapter.place,
                                {}});
        }
    }
}

} // namespace

Mentions Tables::mentions() const
{
    // Nothing is merged: a row named from ten cells appears ten times, each with its own place, so
    // every wrong cell gets its own complaint.
    Mentions mentions;
    for (const Reference& reference : references) {
        const Table& table = get(reference.table);
        for (const std::string& column : columnsOf(reference.columns)) {
            // The column is looked up once and its index is then used for all rows. The lookup
            // comes before the loop, so a wrong column name is noticed even if the table is empty.
            const int index = table.columnIndex(column);
            if (index < 0) throw std::logic_error(std::string(reference.table) + " has no column " + column);
            for (const Table::Row& row : table.rows()) {
                const std::string& cell = row.cells[index];
                // Only columns with a separator are split. With ';' a cell "101;102" gives two
                // mentions with the same place.
                if (!reference.separator)
                    mention(mentions, reference, cell, row.place);
                else
                    for (const std::string& name : split(cell, reference.separator))
                        mention(mentions, reference, name, row.place);
            }
        }
    }
    // Both tables of dialogue have the columns Character and ExpressionFile that mentionSpeaker
    // reads.
    for (const Table* lines : {&get("DialogueTemplate"), &get("DialogueEventTemplate")})
        for (const Table::Row& line : lines->rows()) mentionSpeaker(mentions, *lines, line);
    const Table& events = get("ActivityTemplate");
    // The chapters are handed over as well, since some events need rows and pictures that only
    // their chapter tells.
    for (const Table::Row& event : events.rows()) mentionEvent(mentions, events, event, get("ActivityChapterTemplate"));
    const Table& items = get("ItemTemplate");
    for (const Table::Row& item : items.rows()) mentionItem(mentions, items, item);
    return mentions;
}

} // namespace packer
