/*
 * Computes the bounding box of a transformed rectangle and the inverse of a transform.
 */
#include "engine/core/Geometry.h"

namespace engine {

Rect Transform::apply(const Rect& r) const
{
    const Vec2 corners[] = {apply({r.left(), r.bottom()}), apply({r.right(), r.bottom()}), apply({r.left(), r.top()}),
                            apply({r.right(), r.top()})};
    // After a rotation any corner can be outermost, so all four are compared.
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

Transform Transform::inverse() const
{
    const float determinant = a * d - b * c;
    if (determinant == 0) return {0, 0, 0, 0, 0, 0};
    const float f = 1 / determinant;
    // Scale 2 with tx 10 becomes scale 0.5 with tx -5.
    return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
}

} // namespace engine
