/*
 * Plays a skeleton's animation once and removes its node 0.05 seconds after the end; if it can't
 * be made or played, `parent` is left as it was.
 */
#include "events/stories/Flourish.h"

#include "engine/animation/Action.h"
#include "framework/nodes/QzSkeletonAnimation.h"

void playFlourish(const std::string& skeleton, const std::string& animation, Node* parent, Vec2 place, int zOrder)
{
    QzSkeletonAnimation* node = QzSkeletonAnimation::createWithFile(skeleton);
    const SkeletonPlay* play = node ? node->playAnimation(animation, false) : nullptr;
    if (!play) return;
    node->setPosition(place);
    parent->addChild(node, zOrder);
    node->runAction(act::sequence({act::delay(play->animation->duration + 0.05f), act::removeSelf()}));
}
