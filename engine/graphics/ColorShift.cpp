/*
 * Shifts colours by turning RGB into hue, saturation and lightness, changing those and turning
 * them back. The image form does this for each pixel that isn't fully transparent, taking alpha
 * out of premultiplied colours first and putting it back afterwards.
 */
#include "engine/graphics/ColorShift.h"

#include "engine/graphics/Image.h"

#include <algorithm>

namespace engine {
namespace {

struct Hsl {
    float h, s, l;
};

// Hue is a fraction of the circle: pure green gives hue 1/3, saturation 1 and lightness 0.5.
Hsl toHsl(float r, float g, float b)
{
    const float low = std::min({r, g, b}), high = std::max({r, g, b}), delta = high - low;
    Hsl hsl{0, 0, (high + low) / 2};
    // Grey has no hue, and delta is a divisor below.
    if (delta == 0) return hsl;
    hsl.s = hsl.l < 0.5f ? delta / (high + low) : delta / (2 - high - low);
    const auto part = [&](float channel) { return ((high - channel) / 6 + delta / 2) / delta; };
    if (r == high)
        hsl.h = part(b) - part(g);
    else if (g == high)
        hsl.h = 1 / 3.f + part(r) - part(b);
    else
        hsl.h = 2 / 3.f + part(g) - part(r);
    if (hsl.h < 0) hsl.h += 1;
    if (hsl.h > 1) hsl.h -= 1;
    return hsl;
}

// Callers go at most a third beyond the circle, so one wrap is enough.
float channelOf(float f1, float f2, float h)
{
    if (h < 0) h += 1;
    if (h > 1) h -= 1;
    if (6 * h < 1) return f1 + (f2 - f1) * 6 * h;
    if (2 * h < 1) return f2;
    if (3 * h < 2) return f1 + (f2 - f1) * (2 / 3.f - h) * 6;
    return f1;
}

float towardsEnd(float value, float percent)
{
    // 0.4 becomes 0.7 at 50 percent and 0.2 at -50.
    return percent > 0 ? value + (1 - value) * percent / 100 : value * (1 + percent / 100);
}

} // namespace

void ColorShift::apply(float (&rgb)[3]) const
{
    Hsl hsl = toHsl(rgb[0], rgb[1], rgb[2]);
    hsl.h += hue / 360;
    // Takes back a single turn, so hue should stay within -360 to 360.
    if (hsl.h > 1) hsl.h -= 1;
    if (hsl.h < 0) hsl.h += 1;
    hsl.s = towardsEnd(hsl.s, saturation);
    hsl.l = towardsEnd(hsl.l, lightness);

    const float f2 = hsl.l < 0.5f ? hsl.l * (1 + hsl.s) : hsl.l + hsl.s - hsl.s * hsl.l, f1 = 2 * hsl.l - f2;
    for (int i = 0; i < 3; ++i) {
        // Red, green and blue sit at +1/3, 0 and -1/3 from the hue.
        const float value = hsl.s == 0 ? hsl.l : channelOf(f1, f2, hsl.h + (1 - i) / 3.f);
        rgb[i] = std::clamp(value, 0.f, 1.f);
    }
}

void ColorShift::apply(Image& image) const
{
    for (unsigned char *pixel = image.pixels(), *end = image.pixel(0, image.height()); pixel != end; pixel += 4) {
        const float full = image.isPremultiplied() ? pixel[3] : 255;
        // With premultiplied colours an alpha of 0 would be the divisor below.
        if (pixel[3] == 0) continue;
        float rgb[3];
        for (int i = 0; i < 3; ++i) rgb[i] = std::min(1.f, pixel[i] / full);
        apply(rgb);
        for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>(rgb[i] * full + 0.5f);
    }
}

} // namespace engine
