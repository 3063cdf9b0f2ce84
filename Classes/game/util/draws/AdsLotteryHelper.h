#pragma once

#include "config/ItemCount.h"

#include <string>
#include <vector>

// Where rewarded videos can be watched, by the key of the place: "1" is the prize wheel, "2" the mystery store. All
// answers are 0 for a place that isn't there.
class AdsLotteryHelper {
public:
    // So many videos in a row, then a pause of so many seconds.
    static int getOneTimePlayTimes(const std::string& key);
    static int getPlayCds(const std::string& key);
    static int getDailyLimitTimes(const std::string& key);
    // Seconds between two offers.
    static int getShowDialogCds(const std::string& key);
    // The level (task id) to be cleared first.
    static int getOpenedLevel(const std::string& key);

    static std::vector<ItemCount> getDorpRewards(int dropId);
};
