/*
 * Builds a game with more levels, clothes and achievements than the real tables hold, and plays
 * its scripted guides to the end. The constructor extends copies of the tables and puts them back
 * whole, before a test arrives. followScript() then repeats one round: wait until the guide takes
 * taps, compare the present command with the one sought, press back, tap. Commands are written as
 * name and step, in the form that command() returns.
 */
#include "tests/guides/Scripted.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Shops.h"
#include "config/tables/Studios.h"
#include "config/tables/Tasks.h"
#include "framework/nodes/QzSprite.h"

#include <regex>

namespace {

constexpr char LongMap[] = "long_map.json";

// A table in the making.
template <class Record>
struct Rows {
    // Starts with all present rows, since putInto() hands over the complete list. Ordered by id,
    // and an id that is added again replaces its row.
    std::map<int, Record> rows;

    Rows()
    {
        for (const Record& row : Record::all()) rows[row.id()] = row;
    }
    // Like another one, or empty.
    Record& add(int id, int like = 0)
    {
        // The model comes from the table itself, so changes made in rows so far aren't copied. The
        // Key must be set anew, or the copy would keep that of its model. The reference stays
        // valid while more rows are added.
        Record& row = rows[id] = like ? Record::get(like) : Record();
        row.Key = std::to_string(id);
        return row;
    }
    void putInto(OtherTables& tables) const
    {
        std::vector<Record> list;
        for (const auto& [id, row] : rows) list.push_back(row);
        tables.set(list);
    }
};

// Beside the fourth level there come more, up to the eleventh.
void addLevelNodes(outside::Json& json, rapidjson::Document& document)
{
    if (json.IsObject())
        for (auto& member : json.GetObject()) addLevelNodes(member.value, document);
    if (!json.IsArray()) return;
    for (auto& node : json.GetArray()) {
        const std::string text = outside::toJson(node);
        if (text.find("\"level_004\"") == std::string::npos) continue;
        // An element with both levels is a container around the nodes, so the search goes on
        // inside. One with only the fourth is the node to copy.
        if (text.find("\"level_003\"") != std::string::npos) return addLevelNodes(node, document);
        for (int level = 5; level <= 11; ++level) {
            rapidjson::Document copy;
            copy.Parse(
                std::regex_replace(text, std::regex("_004"), (level < 10 ? "_00" : "_0") + std::to_string(level)));
            // A deep copy into the tree's own allocator, because the parsed copy dies with this
            // round. PushBack may move the array, so node is not used again and the function
            // returns after the last level.
            json.PushBack(outside::Json(copy, document.GetAllocator()), document.GetAllocator());
        }
        return;
    }
}

} // namespace

Scripted::Scripted()
{
    // Comes first, as it reads the layout of chapter 2, whose path addLevels() replaces with
    // LongMap.
    addLongMap();
    addLevels();
    addClothes();
    Rows<AchievementTemplate> climbs;
    // Ids are spread by the task: 1 becomes 9101, 19 becomes 10901. The rest is like achievement
    // 101.
    for (const int task : {1, 19, 41, 53}) climbs.add(9001 + task * 100, 101).Para1 = std::to_string(task);
    climbs.putInto(tables);
}

void Scripted::addLongMap()
{
    rapidjson::Document layout;
    layout.Parse(engine::Files::get().readText(ChapterTemplate::get(2).scenepath));
    addLevelNodes(layout, layout);
    const std::string folder = engine::Files::get().writablePath() + "other-tables/";
    std::filesystem::create_directories(folder);
    // The stream is a temporary, so the file is written and closed at the end of this line.
    std::ofstream(folder + LongMap) << outside::toJson(layout);
}

void Scripted::addLevels()
{
    Rows<ChapterTemplate> chapters;
    Rows<LevelScoreTemplate> levels;
    Rows<LevelRewardTemplate> rewards;
    // Chapter and number of its main levels, at most 11 because the long map has no more nodes.
    // Chapter 1 gets 101 to 106, and its FirstSubline is 7.
    for (const auto& [chapter, length] : {std::pair{1, 6}, {2, 9}, {3, 11}, {4, 4}}) {
        ChapterTemplate& row = chapters.add(chapter, 1);
        row.scenepath = LongMap;
        row.FirstSubline = length + 1;
        for (int level = chapter * 100 + 1; level <= chapter * 100 + length; ++level) {
            // A level that the tables already have keeps its own values and reward.
            if (levels.rows.contains(level)) continue;
            levels.add(level, 101);
            rewards.add(level, 201);
        }
    }
    for (const int level : {101, 105, 208}) {
        // Must follow the loop above, which adds the missing levels: rows[] would make a row
        // without a Key for an unknown one.
        rewards.rows[level].Onetime1id = "20001", rewards.rows[level].Onetime1amounts = 5;
        rewards.rows[level].Onetime2id = "10001", rewards.rows[level].Onetime2amounts = 50;
    }
    Rows<LevelConditionTemplate> conditions;
    for (const auto& [level, part] : {std::pair{209, 33}, {304, 32}}) {
        // The condition's id is the level's with a 1 behind it, 209 giving 2091.
        LevelConditionTemplate& row = conditions.add(level * 10 + 1);
        row.CompetitionId = level, row.limitInfo = "Just that", row.num = 1, row.part = part;
    }
    chapters.putInto(tables), levels.putInto(tables), rewards.putInto(tables), conditions.putInto(tables);
}

void Scripted::addClothes()
{
    Rows<ItemTemplate> items;
    Rows<DressTemplate> clothes;
    Rows<DressPosTemplate> places;
    Rows<ItemAccessTemplate> ways;
    Rows<DesignStudioTemplate> recipes;
    Rows<FashionshopTemplate> shop;
    for (const auto& [id, like] :
         {std::pair{325024, 320007}, {380030, 380001}, {320035, 320003}, {320024, 320001}, {330024, 330001}}) {
        items.add(id, like);
        clothes.add(id, like);
        places.add(id, like);
    }
    for (const int piece : {320024, 330024}) {
        // A recipe is an item too, with a million added: 1320024 makes 320024. The item, the way
        // to the piece and the studio's row have to name the same numbers, or the piece can't be
        // traced to its recipe.
        items.add(1000000 + piece, 1320019);
        ways.add(piece).recipe = std::to_string(1000000 + piece);
        DesignStudioTemplate& recipe = recipes.add(1000000 + piece, 1320019);
        recipe.outcome = piece;
        recipe.m2id = 1102801;
    }
    shop.add(330005, 330002);
    // Changes the row in place. add() would replace it and lose its other ways.
    ways.rows[330005].dressShop = "101";
    items.putInto(tables), clothes.putInto(tables), places.putInto(tables);
    ways.putInto(tables), recipes.putInto(tables), shop.putInto(tables);
}

void Scripted::arriveWith(Start start)
{
    // insert() leaves existing entries alone, so amounts that a test gives itself win over these.
    start.items.insert({{325024, 1}, {380030, 1}, {320035, 2}, {1320024, 1}, {1330024, 1}});
    arrive(start);
}

PBase* Scripted::openRoom(int level)
{
    return open(GameNumber::Room, RoomCommand::create({.taskId = level, .clothesSet = ClothesSet::getDefaultSet()}));
}

std::string Scripted::command()
{
    const GuideCommand* present = scene() ? scene()->guideCommand() : nullptr;
    return present ? present->name + ':' + std::to_string(present->step) : "";
}

void Scripted::tapOn()
{
    const GuideLayer* layer = scene()->guideLayer();
    const QzSprite* finger = layer->finger();
    // The saved position is used and not the present one, since the finger moves. Without a
    // visible finger a fixed spot does. The scene and its guide layer must exist.
    player.tap(finger && finger->isVisible() ? finger->getSavedPosition() : Vec2{20, 640});
    ++taps;
}

void Scripted::followScript(const std::string& until)
{
    // Held weakly, because a tap may end the scene. isOver() asks for this first, before it
    // touches anything of it.
    const Weak<PBase> here = scene();
    const auto isOver = [&] { return !here || scene() != here.get() || !here->isEnabled() || !here->guideLayer(); };
    for (int left = 40; left > 0; --left) {
        ASSERT_TRUE(player.waitUntil([&] { return isOver() || here->guideLayer()->isSwallowLayerEnabled(); }, 5))
            << "stuck at " << command();
        if (isOver()) break;
        const Weak<GuideLayer> layer = here->guideLayer();
        player.wait(0.2);
        // During the wait the script may have moved on to another layer, which must first become
        // ready for taps itself.
        if (isOver() || here->guideLayer() != layer.get()) continue;
        // Returns before the tap, so the caller finds the step still on the screen.
        if (command() == until) return;
        if (player.find("guide_comment") || player.find("guide_finger") || player.find("guide_frame"))
            player.takePicture("script-" + here->getGameName() + '-' + command());
        player.pressBack();
        tapOn();
        player.wait(0.3);
        ASSERT_GT(left, 1) << "never gets past " << command();
    }
    // The end of the guide is a success only if no step was asked for.
    EXPECT_EQ(until, "") << "never came";
}

void Scripted::checkAndFollow(const std::string& name)
{
    player.wait(0.8);
    scene()->checkGuideLayerStatus();
    // The colon keeps a script whose name merely begins with this one from matching.
    ASSERT_TRUE(command().starts_with(name + ':')) << command();
    followScript();
}
