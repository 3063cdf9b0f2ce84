#pragma once

#include "engine/core/Geometry.h"

#include <string>

namespace engine {
class Texture;
}

namespace TextureClipHelper {

// A part of a picture file, measured from its lower left corner, as a texture of its own. It is upside down: sprites
// show it flipped. Null when the picture is missing. It lives until the end of the frame unless a sprite takes it.
engine::Texture* getTriangleTextureByFile(const std::string& file, const engine::Rect& part);
// The same of a picture that has been read.
engine::Texture* getTriangleTexture(engine::Texture* picture, const engine::Rect& part);

} // namespace TextureClipHelper
