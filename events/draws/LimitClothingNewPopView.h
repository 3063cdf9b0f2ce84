#pragma once

#include "config/ItemCount.h"

#include <vector>

class PBase;
struct ActivityTemplate;

// The sketches of an event, with the materials of one of them and the way to the design studio.
class LimitClothingNewPopView {
public:
    // For 0 the first one that isn't made yet is selected.
    static void showView(const ActivityTemplate& event, PBase* scene, int recipeId);
};

// The pieces whose recipes the player has just been given.
class LimitClothingNewClaimPopView {
public:
    static void showView(const std::vector<ItemCount>& recipes, PBase* scene);
};
