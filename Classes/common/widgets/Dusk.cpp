/*
 * Puts a black layer with the dimness's present opacity, size and place under another parent,
 * where it fades out and removes itself.
 */
#include "Classes/common/widgets/Dusk.h"

#include "engine/animation/Action.h"
#include "engine/nodes/Layer.h"

void leaveDusk(const ColorLayer* dimness, Node* parent, int zOrder)
{
    constexpr float Duration = 0.15f;
    if (dimness->opacity() == 0) return;
    auto* dusk = engine::create<ColorLayer>(Color4(0, 0, 0, dimness->opacity()), dimness->contentSize());
    // The corner goes through world space, since the parents may differ.
    dusk->setPosition(parent->toNode(dimness->toWorldTransform().apply(Vec2{})));
    dusk->runAction(act::sequence({act::fadeOut(Duration), act::removeSelf()}));
    parent->addChild(dusk, zOrder);
}
