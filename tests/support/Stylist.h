#pragma once

#include "outside/server/Player.h"

#include <set>

// The best that can be put together for a level from these clothes and those that it lends.
outside::Outfit bestOutfit(std::set<int> clothes, int level);
