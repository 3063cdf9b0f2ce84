#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/levels/DressUpScore.h"

#include <vector>

// What came of an outfit that the server has judged. A RatingNewCommand carries it to the result scene.
struct LevelResultRecord {
    int levelId = 0; // 0 for the makeover event; 9000001 to 9999999 is a world boss
    ClothesSet outfit;
    DressUpScore score;
    int expGained = 0;
    int newMaxStamina = -1; // above 0 when the player has reached a new level
    int gold = 0;
    int staminaCost = 4; // of all clears together
    int eventType = 0;   // 24 for the makeover event
    std::vector<EarnedItem> rewardItems;
};
