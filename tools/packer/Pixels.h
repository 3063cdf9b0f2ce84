#pragma once

#include "engine/core/Geometry.h"
#include "engine/data/Files.h"
#include "engine/graphics/ColorShift.h"

#include <memory>
#include <string>

using cairo_surface_t = struct _cairo_surface;

namespace packer {

// A box of whole pixels, counted from the upper left corner.
struct Box {
    int x = 0, y = 0, width = 0, height = 0;

    bool empty() const { return width <= 0 || height <= 0; }
    Box united(const Box& other) const;
    friend bool operator==(const Box&, const Box&) = default;
};

// A picture being made.
class Pixels {
public:
    Pixels(int width, int height);

    int width() const;
    int height() const;

    // Draws an SVG text: its units are multiplied by `scale`, its origin comes to (x, y). An error is returned as text.
    std::string draw(const std::string& svg, float scale = 1, float x = 0, float y = 0);
    void draw(const Pixels& picture, float scale, float x, float y);

    // What isn't fully transparent.
    Box visible() const;
    Pixels cut(const Box& box) const;
    void shift(const engine::ColorShift& shift);

    engine::Bytes png() const;

private:
    std::shared_ptr<cairo_surface_t> surface_;
};

} // namespace packer
