/*
 * Makes the icon's touch area the smallest rectangle that holds both its own box and the given
 * area, measured in the icon's coordinates.
 */
#include "Classes/common/widgets/IconTaps.h"

#include "framework/nodes/QzBase.h"

void takeTapsOn(const Node* area, QzBase* icon)
{
    const Node* node = icon->nodeInstance();
    const Size size = area->contentSize();
    const Vec2 lower = node->toNode(area->toWorld({})), upper = node->toNode(area->toWorld({size.width, size.height}));
    const Rect words(lower, {upper.x - lower.x, upper.y - lower.y});
    icon->setCustomizeTouchRect(words.united({{}, node->contentSize()}), true);
}
