/*
 * Plays skeleton animations by track and lets the skeleton act as a framework node. Both
 * file-based creators end in createWithData and then note the two paths, which clone hands on to
 * the copy. onPlayStarted keeps a name for each track, so getAnimationName can still answer when
 * getPlayingAnimationName has become empty.
 */
#include "framework/QzSkeletonAnimation.h"

#include "framework/QzSkeletonDataCache.h"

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
    // A negative time scale is turned round, -0.5 to 0.5, so that the new animation runs forward.
    // 0 stays 0: a paused skeleton stays paused until resumeAllAnimation().
    if (timeScale() < 0) setTimeScale(-timeScale());
    return play(name, loop, track);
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

std::string QzSkeletonAnimation::getAnimationName(int track) const
{
    const auto found = startedNames_.find(track);
    return found == startedNames_.end() ? std::string() : found->second;
}

void QzSkeletonAnimation::onPlayStarted(int track) { startedNames_[track] = getPlayingAnimationName(track); }

void QzSkeletonAnimation::setTouchAbleSize(Size size)
{
    // The anchor shifts the rectangle's corner away from the node's origin: 100 by 200 with anchor
    // (0.5, 0) starts at x = -50, y = 0.
    setCustomizeTouchRect({-size.width * anchor().x, -size.height * anchor().y, size.width, size.height}, true);
}

Rect QzSkeletonAnimation::getContentRectInWorld()
{
    // The bounding box is in the parent's space, so the parent's transform is applied and not the
    // node's own.
    return parent() ? parent()->toWorldTransform().apply(boundingBox()) : boundingBox();
}

QzBase* QzSkeletonAnimation::clone(bool withTouch, bool cloneOthers)
{
    QzSkeletonAnimation* copy = createWithData(data());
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
