#pragma once

#include "engine/core/Geometry.h"

namespace engine {

enum class DesignPolicy {
    None,        // the design size is the frame size in pixels
    FixedWidth,  // the width is exact, the height follows the screen
    FixedHeight, // the height is exact, the width follows the screen
};

// The screen: its pixels and the design units that lie over them. Works without a window, too.
class View {
public:
    static View& get();

    // In pixels.
    Size frameSize() const { return frame_; }
    void setFrameSize(Size pixels);

    void setDesignSize(Size size, DesignPolicy policy);
    // The design size in effect: the whole of what can be seen, its origin at (0, 0).
    Size designSize() const { return design_; }
    Size windowSize() const { return design_; }
    Size visibleSize() const { return design_; }
    Vec2 visibleOrigin() const { return {}; }
    float pixelsPerUnitX() const { return frame_.width / design_.width; }
    float pixelsPerUnitY() const { return frame_.height / design_.height; }
    // In pixels from the lower left.
    Rect viewport() const { return {{}, frame_}; }

    // From pixels of the window (origin at the upper left) to world space.
    Vec2 fromPixels(Vec2 pixel) const;

private:
    void update();
    Size frame_{768, 1363}, wanted_, design_{768, 1363};
    DesignPolicy policy_ = DesignPolicy::None;
};

} // namespace engine
