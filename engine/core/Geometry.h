#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// Points, sizes, rectangles, colours and plane transforms. Units are design units with the origin at the lower
// left and y pointing up.
namespace engine {

struct Vec2 {
    float x = 0, y = 0;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend Vec2 operator/(Vec2 a, float divisor) { return {a.x / divisor, a.y / divisor}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    friend bool operator==(Vec2, Vec2) = default;

    float length() const { return std::hypot(x, y); }
    float distance(Vec2 other) const { return (*this - other).length(); }
};

struct Size {
    float width = 0, height = 0;

    friend Size operator*(Size size, float factor) { return {size.width * factor, size.height * factor}; }
    friend bool operator==(Size, Size) = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    Rect() = default;
    Rect(float left, float bottom, float w, float h) : x(left), y(bottom), width(w), height(h) {}
    Rect(Vec2 origin, Size size) : Rect(origin.x, origin.y, size.width, size.height) {}

    Vec2 origin() const { return {x, y}; }
    Size size() const { return {width, height}; }
    Vec2 center() const { return {x + width / 2, y + height / 2}; }
    float left() const { return x; }
    float right() const { return x + width; }
    float bottom() const { return y; }
    float top() const { return y + height; }
    // Edges belong to the rectangle.
    bool contains(Vec2 p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
    Rect intersection(const Rect& o) const
    {
        const float l = std::max(x, o.x), b = std::max(y, o.y);
        return {l, b, std::max(0.f, std::min(right(), o.right()) - l), std::max(0.f, std::min(top(), o.top()) - b)};
    }
    Rect united(const Rect& o) const
    {
        const float l = std::min(x, o.x), b = std::min(y, o.y);
        return {l, b, std::max(right(), o.right()) - l, std::max(top(), o.top()) - b};
    }
    friend bool operator==(const Rect&, const Rect&) = default;

    // Nothing in the game calls this.
    bool intersects(const Rect& o) const { return !(right() < o.x || o.right() < x || top() < o.y || o.top() < y); }
};

struct Color3 {
    uint8_t r = 255, g = 255, b = 255;
    friend bool operator==(Color3, Color3) = default;
};

struct Color4 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    Color4() = default;
    constexpr Color4(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
        : r(red), g(green), b(blue), a(alpha)
    {
    }
    constexpr explicit Color4(Color3 c, uint8_t alpha = 255) : r(c.r), g(c.g), b(c.b), a(alpha) {}
    explicit operator Color3() const { return {r, g, b}; }
    friend bool operator==(Color4, Color4) = default;
};

constexpr Color4 premultiplied(Color4 c)
{
    const auto scaled = [&](int channel) { return static_cast<uint8_t>((channel * c.a + 127) / 255); };
    return {scaled(c.r), scaled(c.g), scaled(c.b), c.a};
}

inline constexpr Color3 White{255, 255, 255}, Black{0, 0, 0}, Gray{166, 166, 166};

// Source and destination factor of blending, with the numbers of OpenGL.
struct BlendFunc {
    unsigned source = 1, destination = 771;
    friend bool operator==(BlendFunc, BlendFunc) = default;
};
inline constexpr BlendFunc PremultipliedBlend{1, 771}, StraightBlend{770, 771}, AdditiveBlend{770, 1};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // The upright box around the transformed rectangle.
    Rect apply(const Rect& r) const;
    // First this, then `outer`.
    Transform then(const Transform& outer) const
    {
        return {outer.a * a + outer.c * b,
                outer.b * a + outer.d * b,
                outer.a * c + outer.c * d,
                outer.b * c + outer.d * d,
                outer.a * tx + outer.c * ty + outer.tx,
                outer.b * tx + outer.d * ty + outer.ty};
    }
    // A transform that flattens everything (scale 0) has no inverse: all points come back as the origin.
    Transform inverse() const;
    friend bool operator==(const Transform&, const Transform&) = default;
};

} // namespace engine
