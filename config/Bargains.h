#pragma once

#include "config/tables/General.h"
#include "config/tables/Shops.h"

#include <array>

// The price of a package that players bargain for falls with the tokens that they all have paid in. Client and server
// go by the same steps.

// What the server answers when there is nothing more to gain.
constexpr int BargainIsAtTopStep = 4;

// The table's figures, scaled to the size of the server.
inline std::array<int, 3> bargainThresholds(const DiscountTemplate& row)
{
    const int64_t per = ParaConfigTemplate::get(100).para, factor = ParaConfigTemplate::get(101).para;
    const auto scaled = [&](int tokens) { return per == 0 ? 0 : static_cast<int>(tokens * factor / per); };
    return {scaled(row.DiscountNum1), scaled(row.DiscountNum2), scaled(row.DiscountNum3)};
}

// In percent.
inline int bargainedDiscount(const DiscountTemplate& row, int total)
{
    const auto thresholds = bargainThresholds(row);
    for (std::size_t step = thresholds.size(); step-- > 0;)
        if (total >= thresholds[step]) return row.DiscountRun()[step];
    return 0;
}

inline int bargainedPrice(const DiscountTemplate& row, int total)
{
    return (100 - bargainedDiscount(row, total)) * row.Price / 100;
}
