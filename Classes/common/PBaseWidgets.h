#pragma once

#include "Classes/common/CoverLayer.h"
#include "Classes/common/PBase.h"

#include <deque>

// What the scene base has put on a scene, each made at its first use. Only the source files of PBase look in here.
struct PBase::Widgets {
    Ref<CoverLayer> cover;
    Ref<QzLayer> mask;
    Ref<ColorLayer> maskColor;
    Ref<QzLayer> touchEffects;

    std::deque<int> topTips;
    bool topTipsShown = false;
};
