/*
 * Draws part of a sprite's picture as a fan of triangles. An outline function first describes the
 * visible part in a unit square, as a rectangle for bars or as a wedge around the midpoint for
 * radial ones. draw() then carries each point over to the sprite's corners, for place and texture
 * alike, so flipped and rotated pictures need no case of their own.
 */
#include "engine/nodes/ProgressNode.h"

#include <numbers>

namespace engine {
namespace {

// A point of the picture: (0, 0) is its lower left corner, (1, 1) its upper right one.
struct Outline {
    // Seven is the most a radial outline needs: middle, top, four corners and the end of the hand.
    std::array<Vec2, 7> points;
    std::size_t count = 0;

    void add(Vec2 point) { points[count++] = point; }
};

// An axis with a change of 0 keeps its whole length; with 1 its length is `part`. For a quarter, a
// middle of 0.5 shows 0.375 to 0.625. A middle of 1 would start at 0.875, but the clamp moves that
// to 0.75, so the range ends at the edge.
Outline barOutline(float part, Vec2 midpoint, Vec2 rate)
{
    const auto range = [part](float middle, float change) {
        const float length = 1 - change + part * change;
        const float start = std::clamp(middle - length / 2, 0.f, 1 - length);
        return std::pair(start, start + length);
    };
    const auto [left, right] = range(midpoint.x, rate.x);
    const auto [bottom, top] = range(midpoint.y, rate.y);
    return {{Vec2{left, bottom}, {right, bottom}, {right, top}, {left, top}}, 4};
}

// The middle, then the edge clockwise from the top to where the hand points.
Outline radialOutline(float part, Vec2 middle)
{
    const float angle = part * 2 * std::numbers::pi_v<float>;
    const Vec2 hand{std::sin(angle), std::cos(angle)};
    // With x as the first argument, atan2 measures clockwise from the top. Negative results are
    // the left half and get a full turn added, to compare with the hand's angle.
    const auto clockwise = [&](Vec2 p) {
        const float a = std::atan2(p.x - middle.x, p.y - middle.y);
        return a < 0 ? a + 2 * std::numbers::pi_v<float> : a;
    };
    Outline outline{{middle, {middle.x, 1}}, 2};
    // The corners stand in clockwise order, as the fan needs them. At one half from the centre,
    // the two right ones are passed and the hand ends at (0.5, 0).
    for (const Vec2 corner : {Vec2{1, 1}, Vec2{1, 0}, Vec2{0, 0}, Vec2{0, 1}})
        if (clockwise(corner) < angle) outline.add(corner);
    // How far the hand can go before it meets a side edge, and below, the top or bottom one; the
    // nearer ends it. A hand parallel to an edge never meets it, hence INFINITY instead of a
    // division by 0.
    const float x = hand.x > 0 ? (1 - middle.x) / hand.x : hand.x < 0 ? -middle.x / hand.x : INFINITY;
    const float y = hand.y > 0 ? (1 - middle.y) / hand.y : hand.y < 0 ? -middle.y / hand.y : INFINITY;
    outline.add(middle + hand * std::min(x, y));
    return outline;
}

} // namespace

bool ProgressNode::init(Sprite* sprite)
{
    setAnchor(0.5f, 0.5f);
    setSprite(sprite);
    return sprite != nullptr;
}

void ProgressNode::setSprite(Sprite* sprite)
{
    // The size is taken over once; call this again when the sprite's size changes. Null keeps the
    // former size and draws nothing.
    sprite_ = sprite;
    if (sprite) setContentSize(sprite->contentSize());
}

// NaN would pass through the clamp in draw() and end up in the vertices.
void ProgressNode::setPercentage(float percentage) { percentage_ = std::isnan(percentage) ? 0 : percentage; }

void ProgressNode::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    const float part = std::clamp(percentage_ / 100, 0.f, 1.f);
    if (!sprite_ || !sprite_->texture() || part == 0) return;
    // A full radial one goes through barOutline(), which gives the whole picture at 1 whatever the
    // change rate. At a full turn the hand would point to the top again.
    const Outline outline =
        kind_ == Kind::Radial && part < 1 ? radialOutline(part, midpoint_) : barOutline(part, midpoint_, changeRate_);
    const auto& corners = sprite_->corners();
    const auto along = [](Vec2 origin, Vec2 right, Vec2 up, Vec2 p) {
        return origin + (right - origin) * p.x + (up - origin) * p.y;
    };
    const Color4 color(displayedColor(), displayedOpacity());
    // Seven points make at most five triangles, so 15 indices.
    Vertex vertices[7];
    uint16_t indices[15];
    int indexCount = 0;
    for (std::size_t i = 0; i < outline.count; ++i) {
        vertices[i].position =
            toWorld.apply(along(corners[0].position, corners[1].position, corners[2].position, outline.points[i]));
        vertices[i].texture = along(corners[0].texture, corners[1].texture, corners[2].texture, outline.points[i]);
        vertices[i].color = sprite_->opacityModifiesColor() ? premultiplied(color) : color;
        // From the third point on, each closes a triangle with the first point and the one before
        // it.
        if (i < 2) continue;
        for (const std::size_t corner : {std::size_t{0}, i - 1, i})
            indices[indexCount++] = static_cast<uint16_t>(corner);
    }
    renderer.triangles(vertices, static_cast<int>(outline.count), indices, indexCount, sprite_->texture(),
                       sprite_->blendFunc(), shader());
}

} // namespace engine
