#pragma once

#include "outside/server/Player.h"

namespace outside {

// Whether the game has pictures for this skin, makeup, hair and nightwear.
inline bool hasKnownLooks(const Outfit& outfit)
{
    const auto within = [](int value, int highest) { return value >= 1 && value <= highest; };
    return within(outfit.skin, 3) && within(outfit.makeup, 3) && within(outfit.hair, 2) && within(outfit.dress, 2);
}

} // namespace outside
