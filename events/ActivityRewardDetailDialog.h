#pragma once

#include "config/ItemCount.h"

#include <string>
#include <vector>

class PBase;

// Shows what a reward holds, side by side, before it is claimed. A tap beside it closes it.
class ActivityRewardDetailDialog {
public:
    // Without a title it has that of its layout. Names are cut to so many wide letters, or twice as many narrow ones.
    static void showView(const std::vector<ItemCount>& items, PBase* scene, const std::string& title = {},
                         std::size_t nameLength = 5);
};
