#pragma once

#include "outside/server/Rules.h"

namespace outside {

class World;

// By weight from a pool of DressDrawTemplate. Fewer than asked for when the tables hold nothing to win.
std::vector<Goods> drawPrizes(World& world, int pool, bool rateUp, int times);

} // namespace outside
