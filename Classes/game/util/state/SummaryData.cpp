/*
 * Keeps the player's counters for free draws, advertisements, level passes and the sign-in reward.
 * startDay() refills them from the tables, and the setters overwrite single values. Free draws can
 * also refill in between: getLotteryFreeTimes() does it when it is asked after a wait has ended,
 * so this getter changes the state. Looking up an unknown draw type or placement with [] adds an
 * entry of zeros.
 */
#include "Classes/game/util/state/SummaryData.h"

#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "config/tables/Draws.h"
#include "config/tables/General.h"
#include "config/tables/Levels.h"
#include "engine/core/Lookup.h"
#include "events/ActivityModel.h"

using namespace engine;

void SummaryData::initLotteryFreeTimes(int drawType, int freeTimes, int cdTime)
{
    LotteryDrawInfo& draw = lotteryDrawInfos[drawType];
    draw.freeTimes = freeTimes;
    draw.cdTime = cdTime;
}

int SummaryData::decreaseLotteryFreeTimes(int drawType)
{
    int& left = lotteryDrawInfos[drawType].freeTimes;
    if (left > 0) --left;
    return left;
}

int SummaryData::getLotteryFreeTimes(int drawType)
{
    LotteryDrawInfo& draw = lotteryDrawInfos[drawType];
    // With no draws left and cdTime 1000, second 999 still answers 0, and second 1000 goes on to
    // the refill. A cdTime of 0 means that no wait is running, so nothing is refilled.
    if (draw.freeTimes > 0 || draw.cdTime <= 0 || ScheduleManager::getServerTime() < draw.cdTime) return draw.freeTimes;
    if (const DrawTypeTemplate* type = DrawTypeTemplate::find(drawType)) {
        draw.freeTimes = type->tag2;
        // Ends the wait. If it stayed, the draws would be refilled again each time they were used
        // up.
        draw.cdTime = 0;
    }
    return draw.freeTimes;
}

int SummaryData::getLotteryAllFreeTimes()
{
    int sum = 0;
    // The call may refill an entry, but its key is already in the map, so nothing is inserted
    // during the loop.
    for (const auto& [drawType, draw] : lotteryDrawInfos) sum += getLotteryFreeTimes(drawType);
    return sum;
}

void SummaryData::initInterstitialTimes()
{
    // Placements that are no longer in the table disappear, and running waits end.
    interstitialInfos.clear();
    for (const PlaqueAdvertisingTemplate& row : PlaqueAdvertisingTemplate::all())
        interstitialInfos[row.id()] = {.id = row.id(), .freeTimes = row.count};
}

void SummaryData::setInterstitialTimes(int placement, int times, int cdTime)
{
    LotteryDrawInfo& info = interstitialInfos[placement];
    info.freeTimes = times;
    info.cdTime = cdTime;
}

void SummaryData::reduceInterstitialTimes(int placement)
{
    LotteryDrawInfo& info = interstitialInfos[placement];
    --info.freeTimes;
    // The table gives minutes: 5 becomes 300 seconds from now. A placement without a row keeps its
    // old time.
    if (const PlaqueAdvertisingTemplate* row = PlaqueAdvertisingTemplate::find(placement))
        info.cdTime = ScheduleManager::getServerTime() + row->cdTime * 60;
}

void SummaryData::setCountryCode(const std::string& code)
{
    countryCode = code;
    // The answer is stored for each placement, so a new code has to come through here; writing
    // countryCode alone would leave the old answers.
    for (const PlaqueAdvertisingTemplate& row : PlaqueAdvertisingTemplate::all())
        interstitialCountryEnabled[row.id()] = row.country.find(code) != std::string::npos;
}

void SummaryData::setSignInRewardInfo(int id, int taken)
{
    signInRewardId = id;
    signInRewardTaken = taken;
}

bool SummaryData::isSignInRewardAvail() const
{
    // Besides being untaken, there must be a reward after the last one: at the end of the chain
    // nothing is available.
    return signInRewardTaken <= 0 && DailyTaskConfigHelper::getNextSignInRewardId(signInRewardId) > 0;
}

void SummaryData::refreshTaskData()
{
    for (const LevelScoreTemplate& row : LevelScoreTemplate::all()) {
        const int level = row.id();
        // Levels that are neither advanced nor event levels get no entry in either map.
        if (!TaskConfigHelper::isAdvancedTask(level) && !TaskConfigHelper::isEventTask(level)) continue;
        taskFreePassTimes[level] = row.limitTimes;
        taskBuyPassTimes[level] = 0;
    }
}

int SummaryData::getTaskFreePassTimes(int taskId) const
{
    return TaskConfigHelper::isEventTask(taskId) ? ActivityModel::getInstance()->chapterLastNum
                                                 : valueOr(taskFreePassTimes, taskId);
}

int SummaryData::getDailyGoalVotoCount(int key) const { return valueOr(dailyGoalVoteCounts, key); }
int SummaryData::getDailyGoalTaskCount(int key) const { return valueOr(dailyGoalTaskCounts, key); }

void SummaryData::startDay(int time)
{
    // Other draw types keep their count and their wait over the change of day. For these, the 0
    // also ends a wait that is still running.
    for (const DrawTypeTemplate& row : DrawTypeTemplate::all())
        if (row.CDType == 1) initLotteryFreeTimes(row.id(), row.tag2, 0);
    // signInRewardId stays, because the next reward is found from the last one taken.
    signInRewardTaken = 0;
    refreshTaskData();
    freePassCd = freePassPeriod;
    freePassSystemTime = time;
    shareCount = 0;
    initInterstitialTimes();
    treasureHuntTimes = 0;
    adsDrawStatus.startDay(time);
}
