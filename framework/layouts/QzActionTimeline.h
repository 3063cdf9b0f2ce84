#pragma once

#include "engine/animation/Timeline.h"

#include <functional>
#include <string>

namespace engine {
class Json;
}
using namespace engine;

// The key-frame animation of a layout. Its timelines find their nodes by action tag each time it starts, or all animate
// one given node. A layout keeps its timeline unplayed; every play runs a copy.
class QzActionTimeline : public TimelineAction {
public:
    // From a layout's content; null when the file has no animation.
    static QzActionTimeline* createActionTimeline(const Json& content);

    // Binds to the node's descendants and applies frame 0.
    void gotoFrame(Node* node, int frame);
    void setAnimationTarget(Node* node) { animationTarget_ = node; }
    // Every descendant that this timeline animates stops all its actions.
    void stopAllNodeAction(Node* root);
    // Seconds; 0 for an unknown name, the whole for an empty one.
    float getAnimationDuration(const std::string& name) const;
    // Leaves only the timelines that meet the named range, and with `framesOnly` only the frames in it.
    void removeOtherAnimationTimeline(const std::string& name, bool framesOnly);

    // --- moving an animation ---
    void setPositionFrameRelative(const Node* node) { setPositionFrameOffset(node->position()); }
    void setPositionFrameOffset(Vec2 offset);
    void setPositionFrameOffset(const std::string& nodeName, Vec2 offset);

    void start(Node* target) override;
    Action* copy() const override;

    // Nothing in the game calls these.
    void setFirstKeyframePosition();
    void setLastKeyframePosition(Vec2 position);
    // Counts position frames only.
    void setKeyframePosition(int index, Vec2 position);

private:
    template <class Function>
    void forEachAnimated(Node* root, Function function) const;
    Weak<Node> animationTarget_;
};
