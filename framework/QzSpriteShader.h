#pragma once

#include "engine/Shader.h"
#include "engine/Texture.h"

using namespace engine;

// Programs that framework sprites draw with. Each is made at its first use and cached by name.
namespace QzSpriteShader {

// Softens a picture of this size with 25 samples around each pixel.
ShaderState* blurQuick(Size picture);

} // namespace QzSpriteShader
