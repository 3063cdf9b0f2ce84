/*
 * Finds the highest vote number in the table of vote rewards, over all rows or just those of type
 * 1; if no row fits, it is 0.
 */
#include "events/contests/VoteRewardConfigHelper.h"

#include "config/tables/Contests.h"

#include <algorithm>

namespace {

int mostVotes(bool dailyOnly)
{
    constexpr int daily = 1;
    int votes = 0;
    for (const VoteRewardTemplate& reward : VoteRewardTemplate::all())
        if (!dailyOnly || reward.rewardType == daily) votes = std::max(votes, reward.voteNum);
    return votes;
}

} // namespace

int VoteRewardConfigHelper::getMaxRewardCount() { return mostVotes(false); }
int VoteRewardConfigHelper::getMaxDailyRewardCount() { return mostVotes(true); }
