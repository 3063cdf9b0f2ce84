/*
 * Turns a finished sideways drag over a layer into one step: 1 when isDragOutRight() holds,
 * otherwise -1. Other touches call nothing.
 */
#include "Classes/common/widgets/Paging.h"

#include "framework/nodes/QzLayer.h"

void turnOnSwipe(QzLayer* area, std::function<void(int step)> turn)
{
    area->noClickMoveEffect();
    area->setTouchSwallowsTouches(false);
    area->setOnWillMoveTo([](Node*, QzTouchEvent&) { return false; });
    area->setOnTouchEnded([turn = std::move(turn)](Node*, QzTouchEvent& event) {
        if (event.isDragOutLeftRight(40, 80, 20)) turn(event.isDragOutRight(40, 80, 20) ? 1 : -1);
    });
}
