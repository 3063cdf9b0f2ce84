#pragma once

#include "engine/core/Geometry.h"

// Scenes are laid out for the screen that the game began with. In a window of another shape the view keeps its own, as
// large as fits and in the middle, with bars beside it.
namespace engine::Letterbox {

// Gives the view its size and its place. Both sizes are in pixels.
void fit(Size shape, Size window);
// The width of the bars, in whole pixels: at the left or right, and below or above.
Vec2 bars();

} // namespace engine::Letterbox
