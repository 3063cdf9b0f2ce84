#pragma once

#include "config/tables/General.h"
#include "config/tables/Shops.h"

// The price of a package that players bargain for falls with their number. Client and server go by the same steps.

// In percent.
inline int bargainedDiscount(const DiscountTemplate& row, int players)
{
    const int per = ParaConfigTemplate::get(100).para, factor = ParaConfigTemplate::get(101).para;
    const auto discounts = row.DiscountRun(), thresholds = row.DiscountNumRun();
    for (std::size_t step = discounts.size(); step-- > 0;)
        if (players >= (per == 0 ? 0 : thresholds[step] * factor / per)) return discounts[step];
    return 0;
}

inline int bargainedPrice(const DiscountTemplate& row, int players)
{
    return (100 - bargainedDiscount(row, players)) * row.Price / 100;
}
