#pragma once

#include "engine/animation/Easing.h"
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

// What a node does over time. Give it to Node::runAction. An action takes its first step before the next drawing, at
// time 0; left-over time passes to the next member of a sequence; the last step lands exactly on the end value. Start
// values are read when an action's turn comes, so the same object can run again.
namespace engine {

class Node;

class Action : public Object {
public:
    int tag() const { return tag_; }
    Action* setTag(int tag)
    {
        tag_ = tag;
        return this;
    }
    Node* target() const { return target_; }

    // The node has got the action. Values of the node are read later, in the first step.
    virtual void start(Node* target) { target_ = target; }
    virtual void stop() { target_ = nullptr; }
    // Goes on by this many seconds and gives back those it did not need. That may be a hair less than none, since
    // frame times are rounded.
    virtual float advance(float elapsed) = 0;
    virtual bool isDone() const = 0;
    // A fresh one, and one that runs backwards. Kinds without one log an error and give null.
    virtual Action* copy() const;
    virtual Action* reversed() const;

private:
    Node* target_ = nullptr;
    int tag_ = -1;
};

// Done in one step, in no time.
class InstantAction : public Action {
public:
    void start(Node* target) override;
    float advance(float elapsed) final;
    bool isDone() const override { return done_; }
    virtual void run() = 0;

private:
    bool done_ = false;
};

// Takes its time: begin() once, then update() from 0 to exactly 1.
class IntervalAction : public Action {
public:
    bool init(float duration);
    float duration() const { return duration_; }
    void setDuration(float duration) { duration_ = duration; }
    float elapsed() const { return static_cast<float>(elapsed_); }

    void start(Node* target) override;
    float advance(float elapsed) override;
    bool isDone() const override { return done_; }
    // Its turn has come: the place to read start values.
    virtual void begin() {}
    virtual void update(float) {}

private:
    float duration_ = 0;
    double elapsed_ = 0;
    bool begun_ = false, done_ = false;
};

// Waits. Derive from it to choose the time when its turn comes.
class DelayAction : public IntervalAction {
public:
    Action* copy() const override;
    Action* reversed() const override { return copy(); }
};

// --- factories; `act::` reads well where actions are put together ---
namespace act {

Action* moveTo(float duration, Vec2 position);
Action* moveBy(float duration, Vec2 delta);
Action* scaleTo(float duration, float scale);
Action* scaleTo(float duration, float x, float y);
// Straight through the numbers, never the shorter way.
Action* rotateTo(float duration, float degrees);
Action* rotateBy(float duration, float degrees);
// From the current opacity to 255, to 0, to a value.
Action* fadeIn(float duration);
Action* fadeOut(float duration);
Action* fadeTo(float duration, uint8_t opacity);
// Of a ProgressNode, from its present percentage.
Action* progressTo(float duration, float percentage);
// Ends with the visibility it began with.
Action* blink(float duration, int times);
Action* bezierTo(float duration, Vec2 control1, Vec2 control2, Vec2 end);
// The pictures one after the other, each for so many seconds.
Action* pictures(const std::vector<std::string>& files, float each);

Action* delay(float duration);
Action* call(std::function<void()> function);
Action* callWithNode(std::function<void(Node*)> function);
Action* show();
Action* hide();
Action* place(Vec2 position);
Action* removeSelf(bool cleanup = true);

// Nulls among the members are left out. A group lasts as long as its longest member.
Action* sequence(const std::vector<Action*>& actions);
Action* group(const std::vector<Action*>& actions);
Action* repeat(Action* action, unsigned times);
Action* repeatForever(Action* action);
// Runs on another node than the one that was given the action, and stops with it.
Action* on(Node* target, Action* action);

// Each takes an interval action; of a sequence or group every member is eased by itself.
Action* ease(Action* action, Easing::Type type, float period = 0.3f);
Action* easeRateIn(Action* action, float rate);
Action* easeRateOut(Action* action, float rate);
Action* easeRateInOut(Action* action, float rate);

} // namespace act

// Runs the actions of all nodes. Actions of a node that is off stage wait.
class ActionManager {
public:
    static ActionManager& get();

    // An action that runs already leaves the node it runs on.
    void add(Action* action, Node* target, bool paused);
    void remove(Action* action);
    void removeAll(const Node* target);
    void removeByTag(const Node* target, int tag);
    Action* find(const Node* target, int tag) const;
    int count(const Node* target) const;
    void pause(const Node* target);
    void resume(const Node* target);
    void step(float elapsed);

private:
    ActionManager();
    struct State;
    State* state_; // lives as long as the process
};

} // namespace engine
