/*
 * Sorts the contests by their present state and keeps which items are entered where, whose rewards
 * still wait in a mail and who was voted on lately. The lists in contestLists are a snapshot:
 * initContestListInStatus has to run again when a contest moves on.
 */
#include "Classes/game/util/state/ContestData.h"

#include "config/tables/Contests.h"
#include "events/contests/ContestHelper.h"

ContestData::ContestData()
{
    // Creates an empty list for each type, so that all five are there before the first sorting.
    for (int type = 1; type <= 5; ++type) contestLists[ContestType(type)];
}

ContestType ContestData::getContestType(int contestId)
{
    // Shifts by one, as ContestType starts at 1: a status of 0 becomes Later, 2 becomes Open.
    return ContestType(ContestHelper::getContestStatus(contestId) + 1);
}

void ContestData::initContestListInStatus()
{
    for (auto& [type, contests] : contestLists) contests.clear();
    for (const CompetitionTemplate& row : CompetitionTemplate::all())
        if (row.reconmmend != ContestHelper::Tutorial) contestLists[getContestType(row.id())].push_back(row.id());
}

void ContestData::insertVotedUser(int userId)
{
    while (votedUsers.size() > 9) votedUsers.pop_front();
    // Trimmed to nine before this, the queue holds ten at most, and the oldest go first.
    votedUsers.push_back(userId);
}

void ContestData::removeContestUsedDressData(int contestId)
{
    std::erase_if(contestUsedDress, [&](const auto& entry) { return entry.second == contestId; });
}

bool ContestData::dressIsUsedInContest(int itemId, int contestId) const
{
    const auto used = contestUsedDress.find(itemId);
    // An item worn in this same contest, or in none, is free.
    return used != contestUsedDress.end() && used->second != contestId;
}

void ContestData::getContestEmailRewarded(int contestId)
{
    const auto waiting = std::ranges::find(contestEmailRewards, contestId);
    if (waiting != contestEmailRewards.end()) contestEmailRewards.erase(waiting);
}

bool ContestData::isGetContestEmailReward(int contestId) const
{
    // Whatever isn't waiting counts as received, even a contest that never had a reward.
    return std::ranges::find(contestEmailRewards, contestId) == contestEmailRewards.end();
}
