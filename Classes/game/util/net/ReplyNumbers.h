#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

// A reply may hold any number. Whatever the game goes on to reckon with passes through these when it is read, so that
// no sum or difference overflows later.
namespace bounded {

// Points, prices, rewards and counts: twenty of them can be added.
constexpr int amount(int64_t number)
{
    constexpr int64_t most = 100'000'000;
    return static_cast<int>(std::clamp(number, -most, most));
}

// A moment in seconds since 1970, with a year to spare.
constexpr int time(int64_t seconds)
{
    constexpr int64_t latest = std::numeric_limits<int>::max() - 366 * 86400;
    return static_cast<int>(std::clamp<int64_t>(seconds, 0, latest));
}

} // namespace bounded
