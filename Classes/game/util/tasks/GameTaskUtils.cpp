/*
 * Takes what players do and passes it on to the systems that count tasks. Items and level results
 * are worked out in code; other sources look up their steps in a table, whose rows say who is
 * told, under which type number and with what amount. Both ways lead to tell(), which calls
 * GameManager directly or goes through the shared set of functions that receivers() holds. A
 * function left empty in that set is passed over. No progress is kept here.
 */
#include "Classes/game/util/tasks/GameTaskUtils.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "config/ConfigTable.h"
#include "events/ActivityHelper.h"

namespace {

using engine::ValueList;
using Source = GameTaskSource;

// Who counts: D tasks of the day and the week, G seven-day goals, A achievements, L limited tasks, V timed events,
// R returning players' tasks.
void tell(char receiver, GameTaskType type, int amount, const ValueList& values = {})
{
    // Only V and R get the values; for the other letters they are dropped. An unknown letter tells
    // nobody.
    const GameTaskUtils::Receivers& others = GameTaskUtils::receivers();
    const auto count = [&](const GameTaskUtils::Count& counter) {
        if (counter) counter(type, amount);
    };
    switch (receiver) {
    case 'D':
        GameManager::getInstance()->changeDailyTaskProgress(type, amount);
        break;
    case 'G':
        count(others.goals);
        break;
    case 'A':
        count(others.achievements);
        break;
    case 'L':
        count(others.limitedTasks);
        break;
    case 'V':
        if (others.events) others.events(type, amount, values);
        break;
    case 'R':
        GameManager::getInstance()->activityData.getReturnTaskData().addReturnTaskPlane(type, amount, values);
        break;
    }
}

void tellAll(std::string_view receivers, GameTaskType type, int amount, const ValueList& values = {})
{
    for (const char receiver : receivers) tell(receiver, type, amount, values);
}

struct Step {
    std::string_view receivers;
    GameTaskType type;
    enum Pass {
        Amount,
        Once,       // 1, whatever the amount is
        WithValues, // nothing without values
        FirstValue, // as the amount
        IfGold,     // the first value says that gold paid
        IfDiamonds, // ... or diamonds
    } pass = Amount;
};

// A source without a row counts nothing, as with CrownShop. ItemCount and LevelResult need none,
// as addGameTaskPlane() handles them before it looks here. A finished outfit with the amount 5 and
// the values {7} gives G and V type 23 with 1, then V type 24 with 5 and {7}.
const std::map<GameTaskSource, std::vector<Step>> steps = {
    {Source::GoldShop, {{"ADVG", 58}}},
    {Source::HeartShop, {{"V", 61}}},
    {Source::MysteryShop, {{"VDG", 59, Step::Once}}},
    {Source::TrophyShop, {{"G", 83}}},
    {Source::OutfitComplete, {{"GV", 23, Step::Once}, {"V", 24, Step::WithValues}}},
    {Source::SynthesisDraw, {{"DAVG", 41}}},
    {Source::GoldDraw, {{"AVG", 52, Step::IfGold}, {"DVG", 66}}},
    {Source::DiamondDraw, {{"AVG", 53, Step::IfDiamonds}, {"DVG", 66}}},
    {Source::Design,
     {{"ADGV", 19}, {"RV", 20, Step::WithValues}, {"V", 68, Step::WithValues}, {"V", 69, Step::WithValues}}},
    {Source::Dyeing,
     {{"DAVG", 1}, {"V", 2, Step::WithValues}, {"V", 70, Step::WithValues}, {"V", 71, Step::WithValues}}},
    {Source::Nickname, {{"GV", 46}}},
    {Source::PrizeWheel, {{"DV", 56}}},
    {Source::PlayerLevel, {{"AGV", 45}}},
    {Source::SignIn, {{"AVD", 54}}},
    {Source::ContestEntry, {{"DGAVR", 37}, {"V", 3, Step::FirstValue}, {"V", 4, Step::WithValues}}},
    {Source::ContestVote, {{"AGVRD", 38}}},
    {Source::Unused, {{"GV", 48}}},
    {Source::NewFriends, {{"GV", 47}}},
    {Source::StaminaGift, {{"DGV", 57}}},
    {Source::MonthlyCardDay, {{"D", 49}}},
    {Source::Share, {{"DV", 55}}},
    {Source::MonthlyCard, {{"D", 49}}},
    {Source::GiftPackage, {{"V", 60}, {"V", 9, Step::WithValues}, {"D", 60}}},
    {Source::Recharge, {{"DG", 82, Step::Once}}},
    {Source::StaminaPurchase, {{"G", 84}}},
    {Source::ContestScore, {{"G", 85}}},
    {Source::LookbookPresent, {{"VRDG", 42}}},
    {Source::LookbookPost, {{"VRD", 43}, {"V", 5, Step::FirstValue}, {"V", 6, Step::WithValues}}},
    {Source::LookbookComment, {{"RV", 44}}},
    {Source::LookbookLike, {{"DV", 81}}},
    {Source::LookbookSponsor, {{"DV", 78}}},
    {Source::LookbookEvent, {{"DV", 79}}},
};

// Without values, first is 0, which is neither gold nor diamonds. A gold draw of 10 with {1} gives
// A, V and G type 52 with 10, then D, V and G type 66 with 10; with {3} or no values only type 66
// is left.
void take(const Step& step, int amount, const ValueList& values)
{
    const int first = values.empty() ? 0 : values.front().asInt();
    switch (step.pass) {
    case Step::Amount:
        return tellAll(step.receivers, step.type, amount);
    case Step::Once:
        return tellAll(step.receivers, step.type, 1);
    case Step::WithValues:
        if (!values.empty()) tellAll(step.receivers, step.type, amount, values);
        return;
    case Step::FirstValue:
        if (!values.empty()) tellAll(step.receivers, step.type, first);
        return;
    case Step::IfGold:
        if (first == 1) tellAll(step.receivers, step.type, amount);
        return;
    case Step::IfDiamonds:
        if (first == 2) tellAll(step.receivers, step.type, amount);
        return;
    }
}

// --- levels ---

struct LevelResult {
    int level;
    ScoreRank rank, best;
    bool isFirstClear;

    // The comparisons need the ranks to ascend from worse to better. If the best rank was A and
    // the new one is S, isFirstPerfect() holds but isFirstGood() doesn't, so the A isn't counted
    // again.
    bool isGood() const { return rank >= ScoreRank::A; }
    bool isFirstGood() const { return isGood() && best < ScoreRank::A; }
    bool isPerfect() const { return rank == ScoreRank::S; }
    bool isFirstPerfect() const { return isPerfect() && best != ScoreRank::S; }
};

void countStoryLevel(const LevelResult& result, int clears)
{
    tellAll("DV", 11, clears);
    if (result.isGood()) tell('V', 72, clears);
    if (result.isPerfect()) {
        // Limited tasks compare this number with the level they want, so it is the level and not
        // the number of clears.
        tell('L', 87, result.level);
        tell('V', 73, clears);
    }
    // A best rank of F means never passed, so a pass after failures counts as a first one too.
    if (result.isFirstClear || result.best == ScoreRank::F) {
        tell('A', 11, clears);
        // An id holds the chapter and the place in it: level 312 is place 12 of chapter 3, and a
        // side level if that chapter's first one is at 12 or before.
        if (result.level % 100 >= ChapterConfigHelper::getChapterFirstSideLevel(result.level / 100))
            tellAll("AV", 15, clears);
    }
    if (result.isFirstGood()) tellAll("AV", 13, clears);
    if (result.isFirstPerfect()) tellAll("AV", 14, clears);
}

void countAdvancedLevel(const LevelResult& result, int clears)
{
    tellAll("DV", 12, clears);
    if (result.isGood()) tell('V', 74, clears);
    if (result.isPerfect()) {
        tell('V', 75, clears);
        tell('L', 87, result.level);
    }
    if (result.isFirstGood()) tellAll("AV", 17, clears);
    if (result.isFirstPerfect()) tellAll("AV", 18, clears);
}

void countLevelResult(int clears, const ValueList& values)
{
    // The values are read by position, so with any other number of them the whole result is
    // dropped.
    if (values.size() != 4) return;
    const LevelResult result{values[0].asInt(), ScoreRank(values[1].asInt()), ScoreRank(values[2].asInt()),
                             values[3].asBool()};
    // A failure counts as 1 whatever clears says, and it leaves here, so nothing below hears of a
    // level that wasn't passed.
    if (result.rank == ScoreRank::F) return tellAll("AV", 16, 1);

    if (TaskConfigHelper::isStoryTask(result.level)) countStoryLevel(result, clears);
    if (TaskConfigHelper::isAdvancedTask(result.level)) countAdvancedLevel(result, clears);
    // These ask for a certain level.
    tell('G', 10, result.level);
    tell('D', 80, clears);
    tell('L', 10, result.level);
}

// --- items ---

void countSpent(int itemId, int amount)
{
    // amount is positive here, as countItem() has turned the sign. Events get the negative number
    // back: 300 gold spent gives V type 62 with -300, but D type 62 with 300.
    if (itemId == ItemId::Gold) {
        tell('V', 62, -amount);
        tell('D', 62, amount);
    }
    if (itemId == ItemId::Diamonds) {
        tell('V', 63, -amount);
        tellAll("DG", 63, amount);
    }
    if (itemId == ItemId::Stamina) tell('G', 86, amount);
}

void countGained(int itemId, int amount, const ValueList& values)
{
    if (itemId == ItemId::ContestTickets) tellAll("RV", 40, amount);
    if (itemId / 10000 == 110) {
        tellAll("RV", 7, amount);
        tell('V', 8, amount, {itemId});
    }
    // The star is the third value, so with fewer than three neither type 21 nor type 88 is told.
    if (itemId / 10000 == 100 && values.size() > 2) {
        tellAll("RV", 21, amount, {values[2]});
        tell('V', 88, amount, {itemId});
    }
    if (itemId == ItemId::Gold) tellAll("VG", 64, amount);
    if (itemId == ItemId::Diamonds) tell('V', 65, amount);
}

// Values: the item, whether it is new, its star.
void countItem(int amount, const ValueList& values)
{
    if (values.empty()) return;
    const int itemId = values[0].asInt();
    if (amount < 0)
        countSpent(itemId, -amount);
    else
        countGained(itemId, amount, values);

    if (values.size() < 2) return;
    const bool isNew = values[1].asBool();
    // Told before the check below, so events also hear of losses, with a negative amount, and of
    // items that aren't new.
    if (const auto& events = GameTaskUtils::receivers().eventItems) events(itemId, amount, isNew);
    if (amount <= 0 || !isNew) return;
    if (const GameTaskType collection = GameTaskUtils::getCollectionType(itemId)) {
        tell('A', collection, 1); // they count different pieces
        // Three of a new dress give A 1 and V 3; three of a new recipe give 1 to each.
        tell('V', collection, isRecipe(itemId) ? 1 : amount);
    }
    if (isDressItem(itemId)) tellAll("GV", TaskType::NewClothes, 1);
}

// Add is a template argument, so each use is a plain function that fits Receivers::Count. The
// model is asked for at each count, not when the receivers are set up.
template <class Model, void (Model::*Add)(GameTaskType, int)>
void tellModel(GameTaskType type, int amount)
{
    (Model::getInstance()->*Add)(type, amount);
}

} // namespace

// Made on the first call and shared from then on. Callers can write to it, so a function replaced
// here stays replaced until somebody puts the old one back.
GameTaskUtils::Receivers& GameTaskUtils::receivers()
{
    static Receivers receivers{.goals = tellModel<DailyGoalTaskManager, &DailyGoalTaskManager::addTaskPlane>,
                               .achievements = tellModel<AchievementManager, &AchievementManager::addAchievementPlane>,
                               .limitedTasks = tellModel<LimitTaskModel, &LimitTaskModel::addTaskPlane>,
                               .events = ActivityHelper::addActivityPlane,
                               .eventItems = ActivityHelper::addActivityPlaneByItems,
                               .eventRecharges = ActivityHelper::addRechargeActivityPlane};
    return receivers;
}

void GameTaskUtils::addGameTaskPlane(GameTaskSource source, int amount, const ValueList& values)
{
    if (source == Source::ItemCount) return countItem(amount, values);
    if (source == Source::LevelResult) return countLevelResult(amount, values);
    // The amount is the purchase's id here. The source then goes on to the table, where Step::Once
    // makes it 1, so that the id isn't counted as a number of purchases.
    if (source == Source::Recharge && receivers().eventRecharges) receivers().eventRecharges(amount);
    if (const auto found = steps.find(source); found != steps.end())
        for (const Step& step : found->second) take(step, amount, values);
}

GameTaskType GameTaskUtils::getCollectionType(int itemId)
{
    if (isRecipe(itemId)) return TaskType::Recipes;
    static const std::map<SideDressType, GameTaskType> types = {
        {SideDressType::Hair, 25},    {SideDressType::Dress, 26},       {SideDressType::Top, 27},
        {SideDressType::Bottom, 28},  {SideDressType::Coat, 29},        {SideDressType::Socks, 30},
        {SideDressType::Shoes, 31},   {SideDressType::Accessories, 32}, {SideDressType::Bag, 33},
        {SideDressType::Special, 34}, {SideDressType::Makeup, 35},
    };
    const auto type = types.find(DressTypeToSideDressType(ItemTypeToDressType(itemId / 10000)));
    return isDressItem(itemId) && type != types.end() ? type->second : 0;
}

GameTaskType GameTaskUtils::stringTypeToGameTaskType(const std::string& text) { return leadingInt(text); }
