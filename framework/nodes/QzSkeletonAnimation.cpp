/*
 * Plays skeleton animations by name, forwards or backwards, and lets other nodes follow bones or
 * slot pictures. The bind functions check the names once and store an entry; every update then
 * moves the skeleton, places the bound nodes and steps the slot fades, in that order. The time
 * scale belongs to the whole skeleton, so its sign sets the direction for all tracks together.
 */
#include "framework/nodes/QzSkeletonAnimation.h"

#include "engine/core/Lookup.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSkeletonDataCache.h"

#include <algorithm>
#include <cmath>
#include <numbers>

QzSkeletonAnimation::QzSkeletonAnimation()
{
    setCascadesOpacity(true);
    setCascadesColor(true);
}

QzSkeletonAnimation* QzSkeletonAnimation::createWithData(SkeletonData* data)
{
    return data ? engine::create<QzSkeletonAnimation>(data) : nullptr;
}

QzSkeletonAnimation* QzSkeletonAnimation::createWithFile(const std::string& jsonFile, const std::string& atlasFile)
{
    QzSkeletonAnimation* node =
        createWithData(QzSkeletonDataCache::getInstance()->addSkeletonData(jsonFile, atlasFile));
    if (!node) return nullptr;
    node->skeletonDataFile_ = jsonFile;
    node->atlasFile_ = atlasFile;
    return node;
}

QzSkeletonAnimation* QzSkeletonAnimation::createWithFile(const std::string& name)
{
    return createWithFile(name + ".json", name + ".atlas");
}

SkeletonPlay* QzSkeletonAnimation::playAnimation(const std::string& name, bool loop, int track)
{
    // Undoes the direction left by playAnimationReverse: -1 becomes 1, while the 0 of a paused
    // skeleton stays 0.
    if (timeScale() < 0) setTimeScale(-timeScale());
    return play(name, loop, track);
}

SkeletonPlay* QzSkeletonAnimation::playAnimationReverse(const std::string& name, bool loop)
{
    constexpr float Rounds = 10000, BeforeEnd = 0.01f;
    SkeletonPlay* play = playAnimation(name, loop, 0);
    if (!play) return nullptr;
    setTimeScale(1);
    // Winds the play forwards in one step, so that the negative time scale can run it back. An
    // animation of 2 seconds is put at 1.99, or at 19999.99 when looped, which leaves 10000 rounds
    // to run back through. The time scale has to be 1 during this step, or the distance would be
    // scaled too.
    update(play->animation->duration * (loop ? Rounds : 1) - BeforeEnd);
    setTimeScale(-1);
    return play;
}

void QzSkeletonAnimation::setAnimationMix(const std::vector<std::string>& names, float duration)
{
    // A mix has a direction, so each pair is set both ways: three names make six calls.
    for (const std::string& from : names)
        for (const std::string& to : names)
            if (from != to) setMix(from, to, duration);
}

const skeleton::Event* QzSkeletonAnimation::getEvent(const std::string& name) const
{
    for (const skeleton::Animation& animation : data()->model().animations)
        for (const skeleton::Event& event : animation.events)
            if (event.name == name) return &event;
    return nullptr;
}

float QzSkeletonAnimation::getAnimationEventTime(const std::string& animation, const std::string& event,
                                                 const std::string& text) const
{
    if (const skeleton::Animation* found = data()->animation(animation))
        for (const skeleton::Event& one : found->events)
            if (one.name == event && (text.empty() || one.text == text)) return one.time;
    // 0 can't stand for a missing event, since an event may lie at the very start.
    return -1;
}

bool QzSkeletonAnimation::isSkeletonAniCompleted(int track) const
{
    // An empty track counts as completed.
    return !playing(track) || playing(track)->isComplete();
}

std::string QzSkeletonAnimation::getPlayingAnimationName(int track) const
{
    return playing(track) ? playing(track)->animation->name : std::string();
}

std::string QzSkeletonAnimation::getAnimationName(int track) const { return valueOr(startedNames_, track); }

// Keeps a copy of the name, because the track itself forgets it once it is cleared.
void QzSkeletonAnimation::onPlayStarted(int track) { startedNames_[track] = getPlayingAnimationName(track); }

// --- nodes that follow ---

bool QzSkeletonAnimation::bindNodeToBone(Node* node, const std::string& name, const Following& following)
{
    // placeBoundNodes uses the bone without checking that it exists, so an unknown name must not
    // get into the list.
    if (data()->bone(name) < 0) return false;
    bound_.push_back({node, name, nullptr, following});
    return true;
}

bool QzSkeletonAnimation::bindNodeToSlotAttachment(Node* node, const std::string& slot, const std::string& name,
                                                   const Following& following)
{
    const skeleton::Attachment* picture = attachment(slot, name);
    if (picture) bound_.push_back({node, boneOfSlot(slot), picture, following});
    return picture;
}

void QzSkeletonAnimation::removeBindNode(const Node* node)
{
    // Takes out the first entry only; a node that was bound twice still follows through the other.
    const auto found = std::ranges::find(bound_, node, [](const Bound& bound) { return bound.node.get(); });
    if (found != bound_.end()) bound_.erase(found);
}

void QzSkeletonAnimation::placeBoundNodes()
{
    // The references are weak, so the entry of a node that has died is dropped here.
    std::erase_if(bound_, [](const Bound& bound) { return !bound.node; });
    if (bound_.empty()) return;
    const Vec2 ownScale = QzUtils::getNodeToWorldScale(this);
    const float ownRotation = QzUtils::getNodeToWorldRotationXY(this).x;
    for (const auto& [node, name, picture, following] : bound_) {
        const Node* space = node->parent();
        // A node without a parent has no space to be placed in. Its entry stays, and it follows
        // again once it has a parent.
        if (!space) continue;
        const BonePlace place = *bone(name);
        Vec2 position = place.position, scale = place.scale;
        // Bones turn counterclockwise and nodes clockwise, hence the minus.
        float rotation = following.rotationOffset - place.rotation;
        if (picture) {
            const float angle = place.rotation * std::numbers::pi_v<float> / 180;
            // The picture's place is given in the bone's space, so it is scaled and then turned
            // with the bone. A picture at (10, 0) on a bone with scale 2 and a rotation of 90
            // degrees lies at (20, 0) and then at (0, 20) from the bone.
            const Vec2 inBone{picture->position.x * scale.x, picture->position.y * scale.y};
            position = position + Vec2{inBone.x * std::cos(angle) - inBone.y * std::sin(angle),
                                       inBone.x * std::sin(angle) + inBone.y * std::cos(angle)};
            rotation -= picture->rotation;
            scale = {scale.x * picture->scale.x, scale.y * picture->scale.y};
        }
        // The way leads through the world, because the node may hang under any parent. The offset
        // is added before that and so grows and turns with the skeleton.
        node->setPosition(space->toNode(toWorld(position + following.offset)));
        // The skeleton's rotation is added and that of the node's parent taken off, as the parent
        // will add it again: -45 with 10 and 4 gives -39. The scale below is divided for the same
        // reason.
        if (following.rotation) node->setRotation(rotation + ownRotation - QzUtils::getNodeToWorldRotationXY(space).x);
        if (following.scale) {
            const Vec2 above = QzUtils::getNodeToWorldScale(space);
            node->setScale(scale.x * ownScale.x / above.x * following.scaleFactor,
                           scale.y * ownScale.y / above.y * following.scaleFactor);
        }
    }
}

void QzSkeletonAnimation::update(float elapsed)
{
    const Ref<Node> held(this); // a handler may remove it
    SkeletonNode::update(elapsed);
    // Comes after the skeleton's own update, so the nodes get the bone places of this frame and
    // not of the last.
    placeBoundNodes();
    if (elapsed > 0) stepFades(elapsed);
}

// --- bounds and touch ---

void QzSkeletonAnimation::setTouchAbleSize(Size size)
{
    // Lays the rectangle around the anchor: 100 by 200 with an anchor of (0.5, 0) begins at (-50,
    // 0). The anchor is read now, so changing it later doesn't move the rectangle.
    setCustomizeTouchRect({-size.width * anchor().x, -size.height * anchor().y, size.width, size.height}, true);
}

Rect QzSkeletonAnimation::getContentRectInWorld() { return QzUtils::calculateAABBInWorld(this); }

QzBase* QzSkeletonAnimation::clone(bool withTouch, bool cloneOthers)
{
    QzSkeletonAnimation* copy = createWithData(data());
    // The copy is made straight from the same skeleton data, which bypasses createWithFile, so the
    // file names have to be carried over here.
    copy->skeletonDataFile_ = skeletonDataFile_;
    copy->atlasFile_ = atlasFile_;
    copyProperties(this, copy, withTouch);
    copy->setOpacity(opacity());
    copy->setColor(color());
    cloneSubNodes(this, copy, withTouch, cloneOthers);
    return copy;
}

void QzSkeletonAnimation::onEnter()
{
    doOnEnter();
    SkeletonNode::onEnter();
}

void QzSkeletonAnimation::onLeave()
{
    doOnExit();
    SkeletonNode::onLeave();
}
