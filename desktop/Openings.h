#pragma once

#include "Classes/game/scene/GameNumber.h"

#include <string_view>
#include <vector>

class SceneEnterCommand;

// How a scene of the sample game is entered when no other one leads to it.
namespace openings {

// All that can be entered so.
std::vector<GameNumber> scenes();
// As GameNumber.h writes it.
std::string_view nameOf(GameNumber scene);
// The number names a chapter, a level, an event or whatever else the scene shows; 0 the usual one. Null for a scene
// that needs no command.
SceneEnterCommand* commandFor(GameNumber scene, int number = 0);

} // namespace openings
