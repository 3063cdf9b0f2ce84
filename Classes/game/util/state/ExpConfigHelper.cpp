/*
 * Turns total experience into levels and back by adding up the rows of ExplvTemplate, whose number
 * of rows is the highest level.
 */
#include "Classes/game/util/state/ExpConfigHelper.h"

#include "config/tables/Levels.h"

#include <algorithm>
#include <limits>

namespace {

int highestLevel() { return static_cast<int>(ExplvTemplate::all().size()); }

} // namespace

int ExpConfigHelper::getLevelUpExp(int level)
{
    const int needed = level > highestLevel() ? 0 : ExplvTemplate::get(level).exp;
    // A last level, or a row without a need, gives a number that is practically out of reach and
    // can still be a divisor in percentOfLevel.
    return needed < 1 ? std::numeric_limits<int>::max() : needed;
}

int ExpConfigHelper::getLevelByTotalExp(int totalExp)
{
    int64_t needed = 0;
    for (int level = 1; level < highestLevel(); ++level) {
        needed += ExplvTemplate::get(level).exp;
        // If levels 1 and 2 need 100 and 200, then 99 is level 1, 100 is level 2 and 300 is level
        // 3.
        if (totalExp < needed) return level;
    }
    return highestLevel();
}

int ExpConfigHelper::totalExpToLastLevel(int level)
{
    int64_t total = 0;
    for (int below = 1; below <= std::min(highestLevel(), level - 1); ++below) total += ExplvTemplate::get(below).exp;
    // The sum is kept in 64 bits and capped, so it can't overflow.
    return static_cast<int>(std::min<int64_t>(total, std::numeric_limits<int>::max()));
}

float ExpConfigHelper::percentOfLevel(int experience, int level)
{
    const int gained = experience - totalExpToLastLevel(level);
    // With those needs, 150 at level 2 is 50 of 200, so 25.
    return std::clamp(static_cast<float>(gained * 100.0 / getLevelUpExp(level)), 0.f, 100.f);
}

int ExpConfigHelper::getAddMaxStamina(int fromLevel, int toLevel)
{
    int bonus = 0;
    // The bonus of toLevel itself isn't included: from 3 to 5 adds those of 3 and 4.
    for (int level = fromLevel; level < std::min(toLevel, highestLevel() + 1); ++level)
        bonus += ExplvTemplate::get(level).energyBonus;
    return bonus;
}
