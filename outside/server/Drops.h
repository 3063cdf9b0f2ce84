#pragma once

#include "outside/server/World.h"

#include <functional>

namespace outside {

// One of the candidates, each as likely as its weight, which isn't negative. Their end when all weigh nothing.
auto drawByWeight(World& world, const auto& candidates, auto weightOf)
{
    int total = 0;
    for (const auto& candidate : candidates) total += std::invoke(weightOf, candidate);
    int lot = world.draw(total);
    auto drawn = candidates.begin();
    while (drawn != candidates.end() && (lot -= std::invoke(weightOf, *drawn)) >= 0) ++drawn;
    return drawn;
}

// Adds one row of a package of DropTemplate to the items, chosen by weight. For a player it is one that she has room
// for, if the package has any: what is too much would be lost.
void drawFromGroup(World& world, int group, Items& items, const Player* her = nullptr);

// What a level gives once.
Items presentOf(int level);

} // namespace outside
