/*
 * Draws plain and gradient layers as one untextured rectangle each. The draw methods choose four
 * corner colours, and drawRectangle moves the corners to world space and premultiplies the colours
 * to suit the blending.
 */
#include "engine/Layer.h"
#include "engine/Renderer.h"

namespace engine {
namespace {

void drawRectangle(Renderer& renderer, const Transform& toWorld, Size size, const Color4 (&colors)[4])
{
    const Vec2 corners[] = {{0, 0}, {size.width, 0}, {0, size.height}, {size.width, size.height}};
    Vertex quad[4];
    for (int i = 0; i < 4; ++i) quad[i] = {toWorld.apply(corners[i]), premultiplied(colors[i]), {}};
    renderer.quad(quad, nullptr, PremultipliedBlend);
}

uint8_t mix(uint8_t from, uint8_t to, float part)
{
    return static_cast<uint8_t>(std::lround(from + (to - from) * part));
}

} // namespace

void ColorLayer::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    const Color4 color(displayedColor(), displayedOpacity());
    drawRectangle(renderer, toWorld, contentSize(), {color, color, color, color});
}

void GradientLayer::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    // Dividing by this sum keeps part within 0 to 1 at the corners. Direction (0, -1) gives 0 at
    // the top and 1 at the bottom; (1, 1) gives 0, 0.5, 0.5 and 1. A zero direction paints the
    // start colour everywhere.
    const float reach = std::abs(direction_.x) + std::abs(direction_.y);
    const Color3 tint = displayedColor();
    const auto color = [&](float x, float y) {
        const float part = reach > 0 ? (x * direction_.x + y * direction_.y) / reach / 2 + 0.5f : 0;
        // Mixing from 0 scales by the tint: 200 under a tint of 128 becomes 100.
        return Color4{mix(0, mix(start_.r, end_.r, part), tint.r / 255.f),
                      mix(0, mix(start_.g, end_.g, part), tint.g / 255.f),
                      mix(0, mix(start_.b, end_.b, part), tint.b / 255.f),
                      mix(0, mix(start_.a, end_.a, part), displayedOpacity() / 255.f)};
    };
    drawRectangle(renderer, toWorld, contentSize(), {color(-1, -1), color(1, -1), color(-1, 1), color(1, 1)});
}

} // namespace engine
