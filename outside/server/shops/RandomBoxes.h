#pragma once

#include "outside/server/Endpoint.h"

namespace outside {

// By package: the boxes that a player has bought since one gave her a piece that she lacked.
struct Guarantees {
    static constexpr auto word = "guarantees";
    std::map<int, int> boxes;

    static void members(auto& guarantees, auto member) { member("boxes", guarantees.boxes); }
};

// A package's boxes are opened at once: among its goods, their contents take their place. The reply gets "guaranteed".
void openBoughtBoxes(Call& call, int package, int box, Items& goods);

} // namespace outside
