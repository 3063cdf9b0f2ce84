#pragma once

// How many votes in contests still bring a reward.
class VoteRewardConfigHelper {
public:
    static int getMaxRewardCount();
    static int getMaxDailyRewardCount();
};
