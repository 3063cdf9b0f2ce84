/*
 * Starts and stops the layout's key-frame animations. The play methods pack their arguments into a
 * Play and hand it to start(), which copies the shared timeline, trims and retargets the copy,
 * runs it on a node and sets it going. Copies carry the tag of the shared timeline, and stopping
 * goes by that tag. Without a timeline, plays give null and a duration is 0.
 */
#include "framework/layouts/QzLayerJson2x.h"

#include "framework/layouts/QzActionTimeline.h"

// Every play runs a copy of the layout's timeline, so several can run at once.
struct QzLayerJson2x::Play {
    std::string name; // "" = the whole timeline
    bool stopOthers = false, loop = false;
    Node* target = nullptr; // animated by all timelines, whatever their tags
    TimelineCallback ready;
    enum { Everything, RangeTimelines, RangeFrames } keep = Everything;
    bool relative = false; // positions count from the target's present one
};

QzActionTimeline* QzLayerJson2x::start(const Play& play)
{
    if (!timeline_) return nullptr;
    if (play.stopOthers && play.relative) {
        // Stops every action of the target, whatever its tag, not only animations of this layout.
        play.target->stopAllActions();
    } else if (play.stopOthers) {
        stopAllAnimation();
        timeline_->stopAllNodeAction(this);
    }
    auto* action = static_cast<QzActionTimeline*>(timeline_->copy());
    // The tag is set on the copy explicitly, as stopAllAnimation() finds running copies by it
    // alone.
    action->setTag(timeline_->tag());
    // Trimming works on the copy, so the layout's own timeline stays complete for later plays.
    if (play.keep != Play::Everything) action->removeOtherAnimationTimeline(play.name, play.keep == Play::RangeFrames);
    if (play.target) action->setAnimationTarget(play.target);
    if (play.relative) action->setPositionFrameRelative(play.target);
    (play.target ? play.target : this)->runAction(action);
    // Called at each start, not at the end: the copy already runs on its node, but its range
    // hasn't been chosen yet.
    if (play.ready) play.ready(action);
    if (play.name.empty())
        action->TimelineAction::play(0, action->frameCount(), play.loop);
    else
        action->TimelineAction::play(play.name, play.loop);
    return action;
}

QzActionTimeline* QzLayerJson2x::playAllAnimation(bool stopOthers, bool loop, Node* target, TimelineCallback ready)
{
    return start({.stopOthers = stopOthers, .loop = loop, .target = target, .ready = std::move(ready)});
}

QzActionTimeline* QzLayerJson2x::playAnimation(const std::string& name, bool stopOthers, bool loop, Node* target,
                                               TimelineCallback ready)
{
    if (name.empty()) return playAllAnimation(stopOthers, loop, target, {});
    return start({name, stopOthers, loop, target, std::move(ready)});
}

QzActionTimeline* QzLayerJson2x::playAnimationOnly(const std::string& name, bool stopOthers, bool loop, Node* target,
                                                   TimelineCallback ready)
{
    return start({name, stopOthers, loop, target, std::move(ready), Play::RangeTimelines});
}

QzActionTimeline* QzLayerJson2x::playAnimationFramesOnly(const std::string& name, bool stopOthers, bool loop,
                                                         Node* target, TimelineCallback ready)
{
    return start({name, stopOthers, loop, target, std::move(ready), Play::RangeFrames});
}

QzActionTimeline* QzLayerJson2x::playAnimationRelative(Node* target, const std::string& name, bool stopOthers,
                                                       bool loop, TimelineCallback ready)
{
    // An empty name has no range to trim to, so the whole timeline is kept. The target is
    // required, as its present position is the base.
    return start(
        {name, stopOthers, loop, target, std::move(ready), name.empty() ? Play::Everything : Play::RangeFrames, true});
}

void QzLayerJson2x::stopAllAnimation()
{
    // Reaches only copies that run on the layout itself; those started with another target run on
    // that node.
    if (timeline_) stopActionsByTag(timeline_->tag());
}

float QzLayerJson2x::getAnimationDuration(const std::string& name)
{
    return timeline_ ? timeline_->getAnimationDuration(name) : 0;
}

// This is the original that each play copies, not a copy that is running.
QzActionTimeline* QzLayerJson2x::getActionTimeline() { return timeline_; }
