#pragma once

#include "config/tables/Tasks.h"

// Rewards that are there for a while only, some of them for a level.
class LimitTimeRewardHelper {
public:
    static bool limitTimeRewardItemIsInTask(int rewardId, int taskId)
    {
        const auto* reward = TimeRewardTemplate::find(rewardId);
        return reward && reward->triggerType == 1 && reward->para == taskId;
    }
    // The name of a picture, without its ending.
    static std::string getLimitTimeRewardAds(int rewardId) { return TimeRewardTemplate::get(rewardId).Banner; }
};
