/*
 * Collects lines in space and draws each as a flat strip of constant width on the screen, however
 * far away it is.
 */
#include "framework/nodes/DrawNode3D.h"

#include "engine/graphics/Renderer.h"

namespace {

constexpr float LineWidth = 2;

} // namespace

void DrawNode3D::drawCube(const std::array<Vec3, 8>& corners, Color4 color)
{
    // Four edges around corners 0 to 3, four around 4 to 7, then the four that join both rings.
    static constexpr int edges[][2] = {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {4, 5}, {5, 6},
                                       {6, 7}, {7, 4}, {0, 7}, {1, 6}, {2, 5}, {3, 4}};
    for (const auto& [from, to] : edges) drawLine(corners[from], corners[to], color);
}

void DrawNode3D::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    for (const Line& line : lines_) {
        const Vec2 from = see(line.from, toWorld).place, to = see(line.to, toWorld).place;
        const float length = from.distance(to);
        if (length == 0) continue;
        // For a line from (0, 0) to (10, 0), across is (0, 1), half the line width.
        const Vec2 along = (to - from) * (LineWidth / 2 / length), across{-along.y, along.x};
        const Color4 color = premultiplied(line.color);
        const Vertex corners[] = {
            {from - across, color, {}}, {to - across, color, {}}, {from + across, color, {}}, {to + across, color, {}}};
        renderer.quad(corners, nullptr, blend_, shader());
    }
}
