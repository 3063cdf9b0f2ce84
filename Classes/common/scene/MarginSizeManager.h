#pragma once

#include "engine/core/Geometry.h"

// What a notch or a camera takes from the screen, in design units. The phone is asked once.
class MarginSizeManager {
public:
    static MarginSizeManager* getInstance();
    // The next getInstance asks again.
    static void destoryInstance();

    float top() const { return top_; }
    // Nothing is ever covered at the bottom of this platform's screens.
    float bottom() const { return 0; }

private:
    MarginSizeManager();

    float top_ = 0;
};
