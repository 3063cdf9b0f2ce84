/*
 * Runs endless back-and-forth moves on arrows; each pair of moves cancels out, so the arrow
 * doesn't drift.
 */
#include "Classes/common/widgets/Arrows.h"

#include "engine/animation/Action.h"

void bob(Node* arrow)
{
    constexpr int Bobbing = 3001;
    // The tag keeps a second call from adding another bobbing.
    if (arrow->actionByTag(Bobbing)) return;
    Action* action = act::repeatForever(act::sequence({act::moveBy(0.3f, {0, 5}), act::moveBy(0.3f, {0, -5})}));
    action->setTag(Bobbing);
    arrow->runAction(action);
}

void swayArrow(Node* arrow, int step)
{
    const Vec2 inwards{-10.f * static_cast<float>(step), 0};
    arrow->runAction(act::repeatForever(act::sequence({act::moveBy(0.6f, inwards), act::moveBy(0.6f, -inwards)})));
}
