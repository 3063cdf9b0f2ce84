#include "Classes/common/widgets/Paging.h"

#include "engine/animation/Action.h"
#include "framework/nodes/QzLayer.h"

void swayArrow(Node* arrow, int step)
{
    const Vec2 inwards{-10.f * static_cast<float>(step), 0};
    arrow->runAction(act::repeatForever(act::sequence({act::moveBy(0.6f, inwards), act::moveBy(0.6f, -inwards)})));
}

void turnOnSwipe(QzLayer* area, std::function<void(int step)> turn)
{
    area->noClickMoveEffect();
    area->setTouchSwallowsTouches(false);
    area->setOnWillMoveTo([](Node*, QzTouchEvent&) { return false; });
    area->setOnTouchEnded([turn = std::move(turn)](Node*, QzTouchEvent& event) {
        if (event.isDragOutLeftRight(40, 80, 20)) turn(event.isDragOutRight(40, 80, 20) ? 1 : -1);
    });
}
