#pragma once

#include "config/tables/Guides.h"
#include "framework/nodes/QzLayer.h"

#include <functional>

// A step of a guide from the tables: a mask over the whole window with a hole at the target, a comment, and a finger or
// a frame. A tap in the hole does what the target does, and completes the step.
class GuideView : public QzLayer {
public:
    // Without a target the hole is the whole window. `onClick` may be empty; else it stands in for the target.
    bool init(QzBase* target, const GuideStep& step, std::function<void()> onClick);

    // False while the step's delay lasts.
    bool isDisplayed() const { return isDisplayed_; }
    const Rect& focus() const { return focus_; }
    // Where finger and frame are.
    Vec2 spot() const;

    void update(float elapsed) override;
    void onLeave() override;

private:
    QzBase* target() const;
    void display();
    void addMask();
    void addComment();
    void onTap(const Touch& touch);
    void completeSoon(bool withAction);

    GuideStep step_;
    Weak<Node> target_, mask_;
    bool hasTarget_ = false, isDisplayed_ = false;
    std::function<void()> onClick_;
    Rect focus_;
    int shownTime_ = 0;
};

// A finger on a node, which goes wherever that goes and takes no touches.
class GuideWeakView : public QzLayer {
public:
    // It adds itself to the target.
    bool init(QzBase* target, const GuideWeak& hint);
    Rect getContentRectInWorld() override;
    void onLeave() override;
};
