/*
 * Blurs a texture with a weighted grid of 5 by 5 samples and tints the result with the vertex
 * colour.
 */
#include "framework/QzSpriteShader.h"

namespace {

// Weights fall off with the distance from the middle; their sum is 225.
constexpr char BlurQuick[] = R"(
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform vec2 resolution;

void main()
{
    vec4 sum = vec4(0.0);
    for (int x = -2; x <= 2; ++x) {
        for (int y = -2; y <= 2; ++y) {
            vec2 offset = vec2(float(x), float(y)) * 1.666667;
            float weight = (5.0 - abs(offset.x)) * (5.0 - abs(offset.y));
            sum += texture2D(u_texture, v_texCoord + offset * resolution) * weight;
        }
    }
    gl_FragColor = sum / 225.0 * v_fragmentColor;
}
)";

} // namespace

ShaderState* QzSpriteShader::blurQuick(Size picture)
{
    auto* state = create<ShaderState>(ShaderProgram::cached("blurQuick", nullptr, BlurQuick));
    // The size of one pixel in texture coordinates: 200 by 100 gives (0.005, 0.01). The outermost
    // samples then lie 3.33 pixels away along each axis.
    state->set("resolution", Vec2{1 / picture.width, 1 / picture.height});
    return state;
}
