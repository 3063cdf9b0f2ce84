#pragma once

#include "config/DrawRules.h"

#include <functional>
#include <vector>

// Whether a rate-up event runs for this pool right now.
bool haveProbabilityUpActivity(int pool);
// What the server is going to take for it.
draw_rules::Payment paymentOfDraw(int pool, bool tenfold);
// Asks the server, and books payment and prizes. Showing them is up to the caller: the prizes in order, then the
// tokens.
void drawFromPool(int pool, bool tenfold, std::function<void(const std::vector<ItemCount>&)> onDrawn);

// The kind of a GetRewardEvnetData whose popups say how rare each prize is.
constexpr int DrawnRewards = 2;
