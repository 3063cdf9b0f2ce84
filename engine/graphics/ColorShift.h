#pragma once

namespace engine {

class Image;

// Moves colours around the colour circle, in degrees, and towards more or less saturation and lightness, in percent.
struct ColorShift {
    float hue = 0, saturation = 0, lightness = 0;

    // Red, green and blue from 0 to 1.
    void apply(float (&rgb)[3]) const;
    void apply(Image& image) const;
};

} // namespace engine
