#pragma once

#include <string_view>

namespace engine {
class Node;
}

// The names of the nodes that show a place in a ranking.
struct RankParts {
    std::string_view medal;  // a sprite, for the places 1 to 3
    std::string_view plate;  // under the number of any other place
    std::string_view number; // a label's placeholder
};

// In a row that has these nodes somewhere. Places count from 1. Call it again when the place changes.
void showRank(const engine::Node* row, const RankParts& parts, int place);
