/*
 * Converts two opposite corners of the parent's box into the icon's own coordinates and makes the
 * rectangle between them its touch area.
 */
#include "Classes/common/widgets/EntryTaps.h"

#include "framework/nodes/QzBase.h"

void takeTapsOfWholeEntry(QzBase* icon)
{
    const Node *node = icon->nodeInstance(), *entry = node->parent();
    const Vec2 lower = node->toNode(entry->toWorld({}));
    const Vec2 upper = node->toNode(entry->toWorld({entry->contentSize().width, entry->contentSize().height}));
    icon->setCustomizeTouchRect({lower.x, lower.y, upper.x - lower.x, upper.y - lower.y}, true);
}
