#include "tools/packer/Placeholder.h"

#include <algorithm>
#include <cstdint>

namespace packer {

namespace {

int hueOf(const std::string& name)
{
    // Unsigned arithmetic wraps at 32 bits, and the characters are taken as unsigned, so the hue
    // doesn't depend on the platform.
    uint32_t hash = 2166136261u;
    for (const unsigned char c : name) hash = (hash ^ c) * 16777619u;
    return static_cast<int>(hash % 360);
}

std::string number(float value) { return std::to_string(value); }

} // namespace

std::string placeholder(const std::string& name, float x, float y, float width, float height)
{
    // Both follow the shorter side up to a limit: a box of 100 x 100 has the radius 48 / 4 = 12
    // and the rim 60 / 30 = 2.
    const float radius = std::min({width, height, 48.f}) / 4, rim = std::min({width, height, 60.f}) / 30;
    // Letters are about 0.6 as wide as high.
    const float size = std::min({height * 0.4f, width * 0.9f / (0.6f * std::max<std::size_t>(name.size(), 1)), 22.f});
    const std::string hue = std::to_string(hueOf(name));
    // A stroke lies half on each side of its line, so the rectangle is moved in by half a rim to
    // stay within the given box.
    std::string svg = "<rect x='" + number(x + rim / 2) + "' y='" + number(y + rim / 2) + "' width='" +
                      number(width - rim) + "' height='" + number(height - rim) + "' rx='" + number(radius) +
                      "' fill='hsl(" + hue + ",30%,88%)' fill-opacity='0.9' stroke='hsl(" + hue +
                      ",25%,70%)' stroke-width='" + number(rim) + "'/>";
    // Text below 5 is left out. In a box of 48 x 48, ten letters get 43.2 / 6 = 7.2, but twenty
    // only 3.6, so the box stays blank.
    if (size >= 5)
        svg += "<text x='" + number(x + width / 2) + "' y='" + number(y + height / 2 + size * 0.35f) +
               "' font-family='Quicksand' font-weight='600' font-size='" + number(size) +
               "' text-anchor='middle' fill='hsl(" + hue + ",25%,45%)'>" + name + "</text>";
    return svg;
}

std::string placeholderDrawing(const std::string& name, float width, float height)
{
    // The drawing states its width and height because Pixels::draw refuses one without them.
    return "<svg xmlns='http://www.w3.org/2000/svg' width='" + number(width) + "' height='" + number(height) + "'>" +
           placeholder(name, 0, 0, width, height) + "</svg>";
}

} // namespace packer
