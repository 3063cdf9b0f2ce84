#pragma once

#include "config/ItemCount.h"

#include <string>

// Achievements come in chains of steps with consecutive ids.
class AchievementHelper {
public:
    static bool isLastLevelInAchievementType(int id);
    static int getAchievementTargetCount(int id);
    static ItemCount getAchievementReward(int id);
    static std::string getAchievementName(int id);

    // Nothing in the game calls this.
    static std::string getAchievementDescription(int id);
};
