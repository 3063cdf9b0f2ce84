/*
 * Scales a shape to the window, gives the view the resulting size and remembers the bars.
 */
#include "engine/graphics/Letterbox.h"

#include "engine/graphics/View.h"

#include <algorithm>
#include <cmath>

namespace engine::Letterbox {
namespace {

Vec2 present;

} // namespace

void fit(Size shape, Size window)
{
    // The smaller ratio fits both sides: 800 by 600 in 1920 by 1080 gives 1440 by 1080, with bars
    // of 240 and 0.
    const Size frame = shape * std::min(window.width / shape.width, window.height / shape.height);
    present = {std::floor((window.width - std::round(frame.width)) / 2),
               std::floor((window.height - std::round(frame.height)) / 2)};
    View::get().setFrameSize(frame);
}

Vec2 bars() { return present; }

} // namespace engine::Letterbox
