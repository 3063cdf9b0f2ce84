/*
 * Reads single steps of an achievement chain from the table by their ids.
 */
#include "Classes/game/util/tasks/AchievementHelper.h"

#include "config/tables/Tasks.h"

// A chain ends where the next id has no row: with 101 to 105 in the table, 105 is the last because
// 106 is missing.
bool AchievementHelper::isLastLevelInAchievementType(int id) { return !AchievementTemplate::find(id + 1); }

int AchievementHelper::getAchievementTargetCount(int id) { return leadingInt(AchievementTemplate::get(id).Para2); }

ItemCount AchievementHelper::getAchievementReward(int id)
{
    const AchievementTemplate& step = AchievementTemplate::get(id);
    return {step.RewardId, step.RewardNum};
}

std::string AchievementHelper::getAchievementDescription(int id) { return AchievementTemplate::get(id).Description; }

std::string AchievementHelper::getAchievementName(int id) { return AchievementTemplate::get(id).Name; }
