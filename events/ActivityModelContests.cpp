#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"

namespace {

constexpr int Hour = 3600;

int64_t startOfContest(int contest) { return TextHelper::configTimeToUTCTime(CompetitionTemplate::get(contest).date); }

// The last phase is as many hours long as `Para` says.
int startOfLastPhase(const ActivityTemplate& event)
{
    return ScheduleManager::getServerTime() + ActivityHelper::getActivityCD(event) - leadingInt(event.Para) * Hour;
}

} // namespace

bool ActivityModel::isUsedDress(int itemId) const
{
    return std::ranges::find(usedDressList, itemId) != usedDressList.end();
}

ActivityModel::CompetitionPhase ActivityModel::getCompetitionEventState(int activityId)
{
    const ActivityTemplate& event = ActivityTemplate::get(activityId);
    const int left = ActivityHelper::getActivityCD(event), lastPhase = startOfLastPhase(event);
    if (left > event.OpenTime * Hour) return CompetitionPhase::NotStarted;
    if (left < 0) return CompetitionPhase::Over;
    if (ScheduleManager::getServerTime() < lastPhase) return CompetitionPhase::Running;
    for (const ContestType type : {ContestType::Voting, ContestType::Finished})
        for (const int contest : GameManager::getInstance()->contestData.contestLists[type])
            if (startOfContest(contest) < lastPhase) return CompetitionPhase::Counting;
    return CompetitionPhase::Closing;
}

int ActivityModel::getOpenCompetitionEvent(int contestId)
{
    int64_t begin = ScheduleManager::getServerTime();
    if (contestId) begin = std::min(begin, startOfContest(contestId));
    for (const int id : ActivityHelper::getOpenActivitysByType(ActivityType::Competition))
        if (begin < startOfLastPhase(ActivityTemplate::get(id))) return id;
    return 0;
}

void ActivityModel::dailyUpdateGuessScore()
{
    guessVoteNum += ParaConfigTemplate::get("5001").para;
    guessDailyBuyTime = 0;
}
