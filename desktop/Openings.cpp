/*
 * Knows for each scene whether it can be entered directly, what it is called and which command
 * opens it. The table of rows pairs a command type with a usual number and a function that makes
 * the command. openingOf() finds the row for a scene, and both sides rely on it: scenes() leaves
 * out what needs a command but has no row, and commandFor() calls the row's function. The names
 * are cut out of compiler text, so they follow the enumeration without a second list.
 */
#include "desktop/Openings.h"

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "config/tables/Levels.h"

namespace {

// As if she had just reached the level's second best rank.
std::shared_ptr<const LevelResultRecord> goodResultOf(int level)
{
    LevelResultRecord result{.levelId = level, .outfit = TaskConfigHelper::getStoryClothesSet(level, 1)};
    result.score.rank = ScoreRank::A;
    result.score.total = LevelScoreTemplate::get(level).Ascore;
    const std::vector<std::string> parameters = TaskConfigHelper::getTaskParameterList(level);
    // Splits the total evenly: 1000 points over five parameters make 200 each. Without parameters
    // the loop doesn't run, so nothing is divided by zero.
    for (const std::string& name : parameters) result.score.points[name] = result.score.total / std::ssize(parameters);
    result.gold = TaskConfigHelper::getTaskRewardGold(level, ScoreRank::A);
    for (const ItemCount& item : TaskConfigHelper::getTaskRewardItems(level, ScoreRank::A))
        result.rewardItems.push_back({item.itemId, item.count, false});
    return std::make_shared<const LevelResultRecord>(std::move(result));
}

// What a scene is opened with. Those that need a command can only begin with a row here.
struct Opening {
    int commandType = 0;
    int usual = 0; // chapter, level or what else the command names
    SceneEnterCommand* (*command)(int number) = nullptr;
};
// The first row must stay the one for chapters, because openingOf() borrows its function by
// position. The search takes the first row of a type, so a second row with the same type would
// never be found.
const Opening rows[] = {
    {1, 1, [](int chapter) -> SceneEnterCommand* { return ChapterMapCommand::create({.chapter = chapter}); }},
    {2, 101, [](int level) -> SceneEnterCommand* { return DialogueCommand::create(1, level); }},
    {3, 1, [](int shop) -> SceneEnterCommand* { return DressStoreCommand::create(shop); }},
    {8, 320001,
     [](int id) -> SceneEnterCommand* {
         ItemDataManager* items = ItemDataManager::getInstance();
         DressItem* dress = items->getDressById(id);
         // An id that names no dress gives null here, so the side type is read only from a dress
         // that exists.
         return ClosetDetailCommand::create(
             dress, items->getDressBySideType(dress ? dress->sideDressType : SideDressType{}, false));
     }},
    {15, 1001,
     [](int id) -> SceneEnterCommand* {
         ItemDataManager* items = ItemDataManager::getInstance();
         OutfitBase* outfit = items->getOutfitById(id);
         return OutfitDetailCommand::create(outfit, items->getOutfitsByPage(outfit ? outfit->pageId : 0, true));
     }},
    {4, 101,
     [](int level) -> SceneEnterCommand* {
         return RoomCommand::create({.taskId = level, .clothesSet = ClothesSet::getDefaultSet()});
     }},
    {5, 101, [](int level) -> SceneEnterCommand* { return RatingCommand::create(goodResultOf(level)); }},
    {6, 101, [](int level) -> SceneEnterCommand* { return RatingNewCommand::create(goodResultOf(level)); }},
    {10, 1, [](int pool) -> SceneEnterCommand* { return LotteryCommand::create(pool); }},
    {26, 3001, [](int event) -> SceneEnterCommand* { return ActivityCommand::create(event); }},
    {27, 0, [](int offset) -> SceneEnterCommand* { return ActivityListCommand::create(offset); }},
    {16, 31000, [](int contest) -> SceneEnterCommand* { return ContestIdCommand::create(contest); }},
    {17, 31011,
     [](int contest) -> SceneEnterCommand* {
         return ContestRoomCommand::create(contest, ClothesSet::getDefaultSet());
     }},
    {18, 0, [](int mode) -> SceneEnterCommand* { return OpeningCommand::create(mode); }},
    {23, 200001, [](int player) -> SceneEnterCommand* { return LookBookHomePageCommand::create(player); }},
    {24, 0, [](int) -> SceneEnterCommand* { return LookBookEditCommand::create(); }},
    {28, 1, [](int page) -> SceneEnterCommand* { return LBEventCommand::create(page); }},
    {25, 0, [](int) -> SceneEnterCommand* { return GreetingCardCommand::create(); }},
};

// The compiler ends the name of a function with what it is made for: "[number = GameNumber::Room]".
template <GameNumber number>
constexpr auto enumerator()
{
    // In "[number = GameNumber::Room]" the last colon stands just before "Room". The start is one
    // past it, and the length leaves out the closing bracket.
    const std::string_view name = __PRETTY_FUNCTION__;
    const std::size_t start = name.rfind(':') + 1;
    return name.substr(start, name.size() - start - 1);
}

const Opening* openingOf(const SceneRow& row)
{
    // The event chapter opens with the same command as other chapters but has 3500 as its usual
    // number, which a search by type couldn't tell apart. It is static because its address is
    // returned.
    static const Opening eventChapter{1, 3500, rows[0].command};
    if (row.number == GameNumber::EventChapterScene) return &eventChapter;
    const int type = row.number == GameNumber::DressStore ? DressStoreCommand::CommandType : row.commandTypes[0];
    // No row has type 0, so a scene without a command ends up with null.
    const auto* found = std::ranges::find(rows, type, &Opening::commandType);
    return found == std::end(rows) ? nullptr : found;
}

bool canBegin(const SceneRow& row)
{
    if (row.number == GameNumber::GuessScoreVoteScene) return false; // it shows a pair that its event has dealt
    // The row is asked for only if the first command type isn't 0; a scene with type 0 passes
    // without one.
    return row.create && row.number != GameNumber::Homepage && (!row.commandTypes[0] || openingOf(row));
}

} // namespace

std::vector<GameNumber> openings::scenes()
{
    std::vector<GameNumber> all;
    // Counts up from 1 until the table answers with None, so the numbers of the scenes must follow
    // each other without a gap.
    for (int number = 1; sceneRow(GameNumber{number}).number != GameNumber::None; ++number)
        if (canBegin(sceneRow(GameNumber{number}))) all.push_back(GameNumber{number});
    return all;
}

std::string_view openings::nameOf(GameNumber scene)
{
    constexpr int MoreThanThereAre = 100;
    // Instantiates enumerator() for 0 to 99 while compiling, and the scene's number is the index.
    // A number of 100 or more makes at() throw.
    static constexpr auto names = []<int... numbers>(std::integer_sequence<int, numbers...>)
    {
        return std::array{enumerator<GameNumber{numbers}>()...};
    }
    (std::make_integer_sequence<int, MoreThanThereAre>());
    return names.at(static_cast<std::size_t>(scene));
}

SceneEnterCommand* openings::commandFor(GameNumber scene, int number)
{
    const Opening* opening = openingOf(sceneRow(scene));
    // With a row such as {4, 101}, number 103 opens level 103 and 0 opens level 101. So 0 itself
    // reaches a command only where the usual number is 0.
    return opening ? opening->command(number ? number : opening->usual) : nullptr;
}
