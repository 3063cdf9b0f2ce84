#pragma once

#include <cstdint>

// In diamonds, for ending a wait of which so many seconds are left.
constexpr int priceOfWait(int64_t seconds)
{
    constexpr int SecondsForDiamond = 2400;
    return seconds <= 0 ? 0 : static_cast<int>((seconds + SecondsForDiamond - 1) / SecondsForDiamond);
}
