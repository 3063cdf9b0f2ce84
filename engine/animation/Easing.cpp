/*
 * Bends a time of 0 to 1 into the progress of an animation. The type number is split into a
 * family, for which just the "in" curve is written out, and a direction, which mirrors that curve.
 * Nothing is stored between calls.
 */
#include "engine/animation/Easing.h"

#include <cmath>
#include <numbers>

namespace engine::Easing {
namespace {

constexpr float Pi = std::numbers::pi_v<float>;

float bounceOut(float t)
{
    // Four parabolas, each around its middle in units of 1 / 2.75.
    const auto arc = [t](float middle, float height) {
        const float distance = t - middle / 2.75f;
        // 7.5625 is 2.75 squared, so neighbouring arcs meet at 1: at t = 1 / 2.75 the first gives
        // 1, the second 0.25 + 0.75.
        return 7.5625f * distance * distance + height;
    };
    if (t < 1 / 2.75f) return arc(0, 0);
    if (t < 2 / 2.75f) return arc(1.5f, 0.75f);
    if (t < 2.5f / 2.75f) return arc(2.25f, 0.9375f);
    return arc(2.625f, 0.984375f);
}

// Each family by its "in" curve; the other two are its mirror images.
float curveIn(int family, float t, float period)
{
    constexpr float overshoot = 1.70158f;
    switch (family) {
    case SineIn:
        return 1 - std::cos(t * Pi / 2);
    case QuadIn:
        return t * t;
    case CubicIn:
        return t * t * t;
    case QuartIn:
        return t * t * t * t;
    case QuintIn:
        return t * t * t * t * t;
    case ExpoIn:
        return std::exp2(10 * (t - 1));
    case CircleIn:
        return 1 - std::sqrt(1 - t * t);
    case ElasticIn:
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
    case BackIn:
        return t * t * ((overshoot + 1) * t - overshoot);
    default:
        return 1 - bounceOut(1 - t);
    }
}

// The height of a Bezier curve through four points; the parameters are their x and y in turn.
float ownCurve(float t, std::span<const float> points)
{
    const float r = 1 - t;
    return points[1] * r * r * r + 3 * points[3] * r * r * t + 3 * points[5] * r * t * t + points[7] * t * t * t;
}

} // namespace

float apply(int type, float time, std::span<const float> parameters)
{
    // Comes before the checks of the ends, because an own curve may start and end at other heights
    // than 0 and 1.
    if (type == Custom && parameters.size() >= 8) return ownCurve(time, parameters);
    // Makes the ends exact; the exponential curve alone would start at 2^-10, not at 0.
    if (time <= 0) return 0;
    if (time >= 1) return 1;
    if (type == Linear || type == Custom) return time;
    if (type < Custom || type > BounceInOut) type = SineInOut;

    const float period = !parameters.empty() && parameters[0] > 0 ? parameters[0] : 0.3f;
    // Cubic out is 8: 8 - 7 % 3 = 7, the family's "in", and the remainder 1 picks the mirrored
    // case.
    const int family = type - (type - SineIn) % 3;
    switch (type - family) {
    case 0:
        return curveIn(family, time, period);
    case 1:
        return 1 - curveIn(family, 1 - time, period);
    default:
        // Each half runs the curve at double speed and half height, so both meet at 0.5.
        return time < 0.5f ? curveIn(family, 2 * time, period) / 2 : 1 - curveIn(family, 2 - 2 * time, period) / 2;
    }
}

float rateIn(float time, float rate) { return std::pow(time, rate); }

float rateOut(float time, float rate) { return std::pow(time, 1 / rate); }

float rateInOut(float time, float rate)
{
    return time < 0.5f ? rateIn(2 * time, rate) / 2 : 1 - rateIn(2 - 2 * time, rate) / 2;
}

} // namespace engine::Easing
