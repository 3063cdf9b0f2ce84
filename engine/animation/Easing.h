#pragma once

#include <span>

namespace engine::Easing {

// Functions from 0..1 to 0..1. The numbers are those of the layout editor: -1 own curve, 0 linear, then in, out and
// in-out of sine 1-3, quadratic 4-6, cubic 7-9, quartic 10-12, quintic 13-15, exponential 16-18, circle 19-21,
// elastic 22-24, back 25-27, bounce 28-30; any other is sine in-out.
enum Type {
    Custom = -1,
    Linear,
    SineIn,
    SineOut,
    SineInOut,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuartIn,
    QuartOut,
    QuartInOut,
    QuintIn,
    QuintOut,
    QuintInOut,
    ExpoIn,
    ExpoOut,
    ExpoInOut,
    CircleIn,
    CircleOut,
    CircleInOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut,
    BackIn,
    BackOut,
    BackInOut,
    BounceIn,
    BounceOut,
    BounceInOut,
};

// Elastic takes its period from the first parameter, else 0.3. An own curve takes eight: the two coordinates of each
// of its four points, of which the y are used.
float apply(int type, float time, std::span<const float> parameters = {});

// t to the power of the rate, and its mirror images.
float rateIn(float time, float rate);
float rateOut(float time, float rate);
float rateInOut(float time, float rate);

} // namespace engine::Easing
