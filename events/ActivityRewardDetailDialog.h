#pragma once

#include "config/ItemCount.h"

#include <vector>

class PBase;

// Shows what a reward holds, side by side, before it is claimed. A tap beside it closes it.
class ActivityRewardDetailDialog {
public:
    static void showView(const std::vector<ItemCount>& items, PBase* scene);
};
