#pragma once

#include "engine/graphics/View.h"
#include "engine/nodes/Node.h"

// Whether all of a node can be seen, as far as the screen is concerned.
inline bool isOnScreen(const engine::Node* node)
{
    if (!node) return false;
    constexpr float rounding = 0.5f;
    const engine::Rect place = node->toWorldTransform().apply(engine::Rect({}, node->contentSize()));
    const engine::Size screen = engine::View::get().visibleSize();
    return place.left() >= -rounding && place.bottom() >= -rounding && place.right() <= screen.width + rounding &&
           place.top() <= screen.height + rounding;
}
