#include "Classes/game/util/state/ContestData.h"

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"

ContestData::ContestData()
{
    for (int type = 1; type <= 5; ++type) contestLists[ContestType(type)];
}

ContestType ContestData::getContestType(int contestId)
{
    constexpr int announced = 48 * 3600;
    const CompetitionTemplate& contest = CompetitionTemplate::get(contestId);
    const int64_t time = ScheduleManager::getServerTime() - TextHelper::configTimeToUTCTime(contest.date);
    const int64_t closed = int64_t{contest.openTime} * 3600;
    if (time < -announced) return ContestType::Later;
    if (time < 0) return ContestType::Soon;
    if (time < closed) return ContestType::Open;
    return time < closed + int64_t{contest.voteTime} * 3600 ? ContestType::Voting : ContestType::Finished;
}

void ContestData::initContestListInStatus()
{
    constexpr int neverListed = 3;
    for (auto& [type, contests] : contestLists) contests.clear();
    for (const CompetitionTemplate& row : CompetitionTemplate::all())
        if (row.reconmmend != neverListed) contestLists[getContestType(row.id())].push_back(row.id());
}

void ContestData::insertVotedUser(int userId)
{
    while (votedUsers.size() > 9) votedUsers.pop_front();
    votedUsers.push_back(userId);
}

void ContestData::removeContestUsedDressData(int contestId)
{
    std::erase_if(contestUsedDress, [&](const auto& entry) { return entry.second == contestId; });
}

bool ContestData::dressIsUsedInContest(int itemId, int contestId) const
{
    const auto used = contestUsedDress.find(itemId);
    return used != contestUsedDress.end() && used->second != contestId;
}

void ContestData::getContestEmailRewarded(int contestId)
{
    const auto waiting = std::ranges::find(contestEmailRewards, contestId);
    if (waiting != contestEmailRewards.end()) contestEmailRewards.erase(waiting);
}

bool ContestData::isGetContestEmailReward(int contestId) const
{
    return std::ranges::find(contestEmailRewards, contestId) == contestEmailRewards.end();
}
