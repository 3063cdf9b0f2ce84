/*
 * Provides window-sized nodes and fills rectangles with one colour or a gradient. Both kinds of
 * coloured layer work out four corner colours and hand them to drawRectangle(), which sends a
 * single quad without a texture; the renderer blends between the corners.
 */
#include "engine/nodes/Layer.h"

#include "engine/graphics/Renderer.h"
#include "engine/graphics/View.h"
#include "engine/platform/Mix.h"

namespace engine {
namespace {

void drawRectangle(Renderer& renderer, const Transform& toWorld, Size size, const Color4 (&colors)[4])
{
    // Lower left, lower right, upper left, upper right; `colors` must have the same order.
    const Vec2 corners[] = {{0, 0}, {size.width, 0}, {0, size.height}, {size.width, size.height}};
    Vertex quad[4];
    for (int i = 0; i < 4; ++i) quad[i] = {toWorld.apply(corners[i]), premultiplied(colors[i]), {}};
    renderer.quad(quad, nullptr, PremultipliedBlend);
}

} // namespace

Layer::Layer()
{
    setIgnoresAnchor(true);
    setAnchor(0.5f, 0.5f);
    // The size is taken once; a later change of the window doesn't reach the layer.
    setContentSize(View::get().windowSize());
}

bool ColorLayer::init(Color4 color) { return init(color, View::get().windowSize()); }

bool ColorLayer::init(Color4 color, Size size)
{
    setColor(Color3(color));
    setOpacity(color.a);
    setContentSize(size);
    return true;
}

void ColorLayer::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    const Color4 color(displayedColor(), displayedOpacity());
    drawRectangle(renderer, toWorld, contentSize(), {color, color, color, color});
}

bool GradientLayer::init(Color4 start, Color4 end, Vec2 direction)
{
    setColors(start, end);
    setDirection(direction);
    // White and opaque, so that the gradient's own colours show untinted until setColor() or
    // setOpacity() changes that.
    return ColorLayer::init({255, 255, 255, 255});
}

void GradientLayer::setColors(Color4 start, Color4 end)
{
    start_ = start;
    end_ = end;
}

void GradientLayer::setDirection(Vec2 direction) { direction_ = direction; }

void GradientLayer::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    const float reach = std::abs(direction_.x) + std::abs(direction_.y);
    const auto color = [&](float x, float y) {
        // Corners are given as -1 or 1. For the direction (0, -1) the upper ones get -1 / 1 / 2 +
        // 0.5 = 0, the start colour, and the lower ones 1, the end colour. Dividing by the reach
        // keeps diagonals within 0 to 1, too. A direction of (0, 0) gives the start colour
        // everywhere.
        const float way = reach > 0 ? (x * direction_.x + y * direction_.y) / reach / 2 + 0.5f : 0;
        return tinted(mix(start_, end_, way), displayedColor(), displayedOpacity());
    };
    drawRectangle(renderer, toWorld, contentSize(), {color(-1, -1), color(1, -1), color(-1, 1), color(1, 1)});
}

bool Scene::init()
{
    setIgnoresAnchor(true);
    setAnchor(0.5f, 0.5f);
    setContentSize(View::get().windowSize());
    return true;
}

} // namespace engine
