/*
 * Answers what a level costs, how often it can be played, what may be worn in it, which parameters
 * it scores and who ranks in it. Many answers are one look into a table row found by task id;
 * purchases instead scan StepChargeTemplate by type. getTaskLimit() flattens slots and groups of
 * slots into one list, which TaskLimit::allows() then tests. The ranking joins saved results with
 * the robot table. Nothing is stored here between calls.
 */
#include "Classes/game/util/levels/TaskConfigHelper.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/RobotHelper.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "config/tables/Levels.h"
#include "config/tables/Shops.h"

#include <algorithm>
#include <array>
#include <tuple>

namespace {

// Purchase types of StepChargeTemplate. Extra plays of event levels are counted under one and priced under another.
constexpr int storyPlay = 1, eventPlayPrice = 3, eventPlayCount = 5;

// The number of "A1" to "E2" among the scoring parameters, from 1; 0 for anything else.
int numberOfParameter(const std::string& code)
{
    constexpr std::array codes = {"A1", "A2", "B1", "B2", "C1", "C2", "D1", "D2", "E1", "E2"};
    const auto found = std::ranges::find(codes, code);
    return found == codes.end() ? 0 : static_cast<int>(found - codes.begin()) + 1;
}

} // namespace

int TaskConfigHelper::getTaskStaminaCost(int taskId) { return LevelScoreTemplate::get(taskId).energyConsume; }

int TaskConfigHelper::getTaskMaxAccessoryCount(int taskId) { return LevelScoreTemplate::get(taskId).accessNum; }

int TaskConfigHelper::getTaskDailyFreeTimes(int taskId)
{
    constexpr int eventPlays = 1204;
    // Event levels share one daily number from a common parameter row; other levels have their
    // own.
    return isEventTask(taskId) ? ParaConfigTemplate::get(eventPlays).para : LevelScoreTemplate::get(taskId).limitTimes;
}

std::optional<ItemCount> TaskConfigHelper::getTaskBuyPriceByTimes(int times, int taskId, int type)
{
    if (type == 0) type = isEventTask(taskId) ? eventPlayPrice : storyPlay;
    // The last two digits of a row's id are the number of the play: the second extra play matches
    // an id that ends in 02. A number without a row of this type has no price.
    for (const StepChargeTemplate& step : StepChargeTemplate::all())
        if (step.type == type && step.id() % 100 == times) return ItemCount{step.priceType, step.priceNum};
    return std::nullopt;
}

int TaskConfigHelper::getMaxBuyCount(int taskId, int type)
{
    if (type == 0) type = isEventTask(taskId) ? eventPlayCount : storyPlay;
    const auto steps = StepChargeTemplate::all();
    // One row stands for one purchase, so the number of rows is the limit. For event levels these
    // are rows of type 5 while prices come from type 3, so the two sets have to be kept in step.
    return static_cast<int>(std::ranges::count(steps, type, &StepChargeTemplate::type));
}

int TaskConfigHelper::getLevelType(int taskId) { return LevelInfoTemplate::get(taskId).type; }

TaskConfigHelper::TaskLimit TaskConfigHelper::getTaskLimit(int taskId)
{
    constexpr int firstGroup = 200;
    const LevelLimitTemplate& row = LevelLimitTemplate::get(taskId);
    TaskLimit limit{.type = row.LimitType, .itemIds = itemsOf(row.dressRun())};
    for (const int part : itemsOf(row.partRun())) {
        // Numbers below 200 are item types themselves; from 200 on they name a tag row whose
        // members are item types. So 199 adds one slot, while 200 is looked up and may add
        // several.
        if (part < firstGroup) {
            limit.dressTypes.push_back(ItemTypeToDressType(part));
            continue;
        }
        for (const auto member : LevelTagTemplate::get(part).tagRun())
            if (!member.empty()) limit.dressTypes.push_back(ItemTypeToDressType(leadingInt(member)));
    }
    return limit;
}

bool TaskConfigHelper::TaskLimit::allows(DressType slot) const
{
    const bool isListed = std::ranges::find(dressTypes, slot) != dressTypes.end();
    // Barred turns the list round, OnlyThese takes it as it is, and None lets any slot pass. An
    // empty list thus bars nothing under Barred and everything under OnlyThese.
    return type == Barred ? !isListed : type != OnlyThese || isListed;
}

bool TaskConfigHelper::isAccEntryAvailableInTaskLimit(const TaskLimit& limit)
{
    if (limit.type != TaskLimit::Barred) return std::ranges::any_of(limit.dressTypes, isAccessaryType);
    // With a list of barred slots, one accessory slot missing from it is enough.
    return std::ranges::any_of(getAccessaryTypes(), [&](DressType type) {
        return std::ranges::find(limit.dressTypes, type) == limit.dressTypes.end();
    });
}

std::string TaskConfigHelper::taskParamValueToParamName(const std::string& code)
{
    // The names are the texts 1 to 10.
    const int number = numberOfParameter(code);
    return number > 0 ? TextHelper::translateEntryById(number) : "param_error";
}

std::vector<std::string> TaskConfigHelper::getTaskParameterList(int taskId)
{
    const LevelScoreTemplate& level = LevelScoreTemplate::get(taskId);
    std::vector<std::string> codes;
    for (const auto& code : {level.mainpara1, level.mainpara2, level.subpara1, level.subpara2, level.subpara3})
        if (!code.empty() && code != "0") codes.push_back(code);
    // Sorted while they are still codes, since the translated names don't show the order. B1, E1,
    // A2 have the numbers 3, 9, 2 and come out as A2, B1, E1. An unknown code counts as 0, so it
    // comes first and then turns into param_error.
    std::ranges::stable_sort(codes, {}, numberOfParameter);
    std::ranges::transform(codes, codes.begin(), taskParamValueToParamName);
    return codes;
}

std::vector<TaskConfigHelper::RankInfo> TaskConfigHelper::getTaskPlayerRankInfo(int taskId)
{
    const GameQuestions& game = GameQuestions::get();
    std::vector<RankInfo> ranking;
    if (const auto best = game.bestResult(taskId); best && best->score > 0)
        ranking.push_back({0, game.playerName(), best->score});

    if (game.hasRobotFriend()) {
        const RobotTemplate* now = RobotHelper::getRobotConfigFor(taskId);
        const RobotTemplate* here = RobotTemplate::find(taskId);
        // The robot appears on levels up to the id of its present row, and there just where the
        // level has a row of its own, which gives the score.
        if (now && here && taskId <= now->robotId)
            ranking.push_back({robotFriendId, here->robotName, here->robotScore});
    }
    for (const auto& result : game.friendResults(taskId))
        ranking.push_back({result.playerId, result.name, result.score});

    // The minus puts high scores first. On a tie the smaller id wins, so the player, with 0,
    // stands before a friend with the same score.
    std::ranges::sort(ranking, {}, [](const RankInfo& info) { return std::tuple(-info.score, info.playerId); });
    return ranking;
}
