#pragma once

#include <vector>

// The closet as a whole.
class CloakroomConfigHelper {
public:
    // Nothing in the game calls these.

    // All clothes that can be had now, and those that the player has.
    static int getTotalItemCountInCloset();
    static int getTotalOwnedItemCountInCloset();
    // The owned items of a type. Type 131 stands for all recipes.
    static std::vector<int> getItemListInKnapsack(int itemType);
    // Whether one item stands before another: those in the list first, then by rank.
    static bool compareClosetItem(int one, int other, const std::vector<int>& list);
};
