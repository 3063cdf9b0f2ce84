#pragma once

#include "outside/server/Player.h"

#include <cstdint>
#include <map>
#include <string>

namespace outside {

// What the judges say of an outfit.
struct Verdict {
    int total = 0;
    std::map<std::string, int> points; // by style parameter, "A1" to "E2"
    int rank = F;
    std::string failReason; // "frs" of the reply, for rank F
};

// Leaves out what the player neither owns nor is lent.
Outfit ownedPart(const Outfit& outfit, const Player& player, int level);

// The level needs a row in LevelScoreTemplate.
Verdict judge(const Outfit& outfit, int level, int64_t now);

} // namespace outside
