/*
 * Derives the design size from frame and policy whenever either is set, and converts window pixels
 * to design units.
 */
#include "engine/graphics/View.h"

namespace engine {
namespace {

// The same shape gives the same design size at any scale.
float roundedUp(float units) { return std::ceil(units - 0.001f); }

} // namespace

View& View::get()
{
    static View view;
    return view;
}

void View::setFrameSize(Size pixels)
{
    frame_ = pixels;
    update();
}

void View::setDesignSize(Size size, DesignPolicy policy)
{
    wanted_ = size;
    policy_ = policy;
    update();
}

void View::update()
{
    // With a fixed width of 640, a frame of 768 x 1363 gives a height of 1135.8, rounded up to
    // 1136.
    design_ = frame_;
    if (policy_ == DesignPolicy::FixedWidth)
        design_ = {wanted_.width, roundedUp(wanted_.width * frame_.height / frame_.width)};
    else if (policy_ == DesignPolicy::FixedHeight)
        design_ = {roundedUp(wanted_.height * frame_.width / frame_.height), wanted_.height};
}

Vec2 View::fromPixels(Vec2 pixel) const
{
    // Pixels count downwards, units upwards: pixel row 0 is the design height.
    return {pixel.x / pixelsPerUnitX(), design_.height - pixel.y / pixelsPerUnitY()};
}

} // namespace engine
