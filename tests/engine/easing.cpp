/*
 * Compares the easing curves with known values at a quarter and at half of the time, and checks
 * that they begin at exactly 0 and end at exactly 1. Further checks cover curves that take
 * parameters and the three rate functions.
 */
#include "engine/animation/Easing.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(EasingCurves, FollowTheirTable)
{
    // Each row has the values at 0.25 and 0.5, for example 0.0625 and 0.25 for QuadIn, which
    // squares the time. The unknown type 99 must behave as SineInOut does, and Custom without
    // parameters as Linear.
    const struct {
        int type;
        float quarter, middle;
    } rows[] = {
        {Easing::Linear, 0.25f, 0.5f},          {Easing::SineIn, 0.0761f, 0.2929f},
        {Easing::SineOut, 0.3827f, 0.7071f},    {Easing::SineInOut, 0.1464f, 0.5f},
        {Easing::QuadIn, 0.0625f, 0.25f},       {Easing::QuadOut, 0.4375f, 0.75f},
        {Easing::QuadInOut, 0.125f, 0.5f},      {Easing::CubicIn, 0.0156f, 0.125f},
        {Easing::QuartOut, 0.6836f, 0.9375f},   {Easing::QuintInOut, 0.0156f, 0.5f},
        {Easing::ExpoOut, 0.8232f, 0.9688f},    {Easing::CircleIn, 0.0318f, 0.1340f},
        {Easing::ElasticOut, 0.9116f, 1.0156f}, {Easing::BackIn, -0.0641f, -0.0877f},
        {Easing::BackOut, 0.8174f, 1.0877f},    {Easing::BounceOut, 0.4727f, 0.7656f},
        {Easing::BounceIn, 0.0273f, 0.2344f},   {99, 0.1464f, 0.5f},
        {Easing::Custom, 0.25f, 0.5f},
    };
    for (const auto& row : rows) {
        EXPECT_NEAR(Easing::apply(row.type, 0.25f), row.quarter, 1e-3f) << row.type;
        EXPECT_NEAR(Easing::apply(row.type, 0.5f), row.middle, 1e-3f) << row.type;
        EXPECT_EQ(Easing::apply(row.type, 0), 0) << row.type;
        EXPECT_EQ(Easing::apply(row.type, 1), 1) << row.type;
    }
}

TEST(EasingCurves, TakeParameters)
{
    const float halfSecond[] = {0.5f};
    EXPECT_NE(Easing::apply(Easing::ElasticOut, 0.25f, halfSecond), Easing::apply(Easing::ElasticOut, 0.25f));
    // Four points as x, y pairs. Halfway, their heights 0, 1, 1, 1 weigh 1, 3, 3, 1 eighths, which
    // gives 7/8. The time is the curve's own parameter and isn't looked up along x.
    const float own[] = {0, 0, 0, 1, 0, 1, 1, 1};
    EXPECT_FLOAT_EQ(Easing::apply(Easing::Custom, 0.5f, own), 0.875f);

    EXPECT_FLOAT_EQ(Easing::rateIn(0.25f, 1.5f), 0.125f);
    EXPECT_FLOAT_EQ(Easing::rateOut(0.125f, 1.5f), 0.25f);
    EXPECT_FLOAT_EQ(Easing::rateInOut(0.125f, 1.5f), 0.0625f);
    // The second half mirrors the first: 2 - 2 * 0.875 is 0.25, to the power of 1.5 it is 0.125,
    // and 1 - 0.125 / 2 is 0.9375.
    EXPECT_FLOAT_EQ(Easing::rateInOut(0.875f, 1.5f), 0.9375f);
}
