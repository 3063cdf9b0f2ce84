#pragma once

#include "config/tables/Shops.h"

// What client and server both know of the recycle shop.
namespace recycle_rules {

enum Refresh : int { ForDiamonds = 0, WhenOver = 1 };

// Each step of the wait that is left costs its diamonds, also one that has begun.
inline int refreshPrice(int secondsLeft)
{
    const StepChargeTemplate& row = StepChargeTemplate::get(801);
    const int step = row.priceType * 60;
    if (secondsLeft <= 0) return 0;
    return (step > 0 ? (secondsLeft - 1) / step + 1 : 1) * row.priceNum;
}

} // namespace recycle_rules
