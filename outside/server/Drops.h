#pragma once

#include "outside/server/World.h"

namespace outside {

// Adds one row of a package of DropTemplate to the items, chosen by weight.
void drawFromGroup(World& world, int group, Items& items);

// What a level gives once.
Items presentOf(int level);

} // namespace outside
