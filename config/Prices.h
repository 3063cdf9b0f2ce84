#pragma once

#include <cstdint>

// Prices that client and server work out alike.

// In diamonds, for ending a wait of which so many seconds are left.
constexpr int priceOfWait(int64_t seconds)
{
    constexpr int SecondsForDiamond = 2400;
    return seconds <= 0 ? 0 : static_cast<int>((seconds + SecondsForDiamond - 1) / SecondsForDiamond);
}

// So many percent of it; halves go up.
constexpr int discountedPrice(int price, int percent)
{
    return static_cast<int>((int64_t{price} * percent + 50) / 100);
}
