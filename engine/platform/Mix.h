#pragma once

#include "engine/core/Geometry.h"

#include <algorithm>
#include <cmath>

// Values on the way from one to another. The way may lead past both ends, as some easings do.
namespace engine {

inline float mix(float from, float to, float way) { return from + (to - from) * way; }

inline Vec2 mix(Vec2 from, Vec2 to, float way) { return from + (to - from) * way; }

inline uint8_t mix(uint8_t from, uint8_t to, float way)
{
    return static_cast<uint8_t>(std::clamp(std::lround(mix(float(from), float(to), way)), 0l, 255l));
}

inline Color4 mix(Color4 from, Color4 to, float way)
{
    return {mix(from.r, to.r, way), mix(from.g, to.g, way), mix(from.b, to.b, way), mix(from.a, to.a, way)};
}

inline Color3 mix(Color3 from, Color3 to, float way) { return Color3(mix(Color4(from), Color4(to), way)); }

// A colour as it looks below a node's own colour and opacity.
inline Color4 tinted(Color4 color, Color3 tint, uint8_t opacity)
{
    const auto product = [](int a, int b) { return static_cast<uint8_t>(a * b / 255); };
    return {product(color.r, tint.r), product(color.g, tint.g), product(color.b, tint.b), product(color.a, opacity)};
}

} // namespace engine
