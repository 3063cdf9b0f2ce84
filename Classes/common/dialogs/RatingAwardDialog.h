#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <vector>

class PBase;

// After a level: the player's level and experience, and what the level brought. A tap beside it closes it.
class RatingAwardDialog {
public:
    static void showView(const std::vector<ItemCount>& rewards, int experience, std::function<void()> onClosed,
                         PBase* scene);
};
