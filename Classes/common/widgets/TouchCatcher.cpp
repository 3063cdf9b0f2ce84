/*
 * Lays a clickable layer without a picture over the whole window and has it remove itself after
 * the given seconds.
 */
#include "Classes/common/widgets/TouchCatcher.h"

#include "engine/graphics/View.h"
#include "framework/nodes/QzLayer.h"

void catchSecondTap(Node* parent, int zOrder, float seconds)
{
    auto* catcher = engine::create<QzLayer>();
    catcher->setCustomizeTouchRect({{}, View::get().windowSize()}, false);
    catcher->setClickAble(true);
    catcher->noClickMoveEffect();
    catcher->runActionDelayRemoveSelf(seconds);
    parent->addChild(catcher, zOrder);
}
