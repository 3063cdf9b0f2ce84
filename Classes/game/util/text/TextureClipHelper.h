#pragma once

#include "engine/core/Geometry.h"

#include <functional>
#include <string>

namespace engine {
class Texture;
}

namespace TextureClipHelper {

// The same part, upright, cut by a worker: the whole picture never reaches the graphics card. The answer comes on the
// main thread.
void cutInBackground(const std::string& file, const engine::Rect& part, std::function<void(engine::Texture*)> done);

// A part of a picture file, measured from its lower left corner, as a texture of its own. It is upside down: sprites
// show it flipped. Null when the picture is missing. It lives until the end of the frame unless a sprite takes it.
// Nothing in the game calls this.
engine::Texture* getTriangleTextureByFile(const std::string& file, const engine::Rect& part);

} // namespace TextureClipHelper
