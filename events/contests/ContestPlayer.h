#pragma once

#include "Classes/game/util/items/ClothesSet.h"

#include <string>

namespace engine {
class Json;
}

// One of the two entrants whose outfits are compared.
struct ContestPlayer {
    int code = 0;
    std::string nick;
    int level = 0;
    int ranking = 0;
    int win = 0, lose = 0;
    int frameId = 0;
    ClothesSet comImage; // what was entered
    ClothesSet image;    // how the player looks
};

ContestPlayer parseContestPlayer(const engine::Json& entrant);
