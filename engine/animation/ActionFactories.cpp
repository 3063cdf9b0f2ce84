/*
 * Builds the actions behind the act:: factories: changes of a property over time, calls, and
 * composites that run other actions. The timed kinds read their start value in begin() and write
 * to target() in update(), so nothing is fixed before their turn comes. Composites drive their
 * members themselves, with start(), advance() and stop(), while the manager sees only the
 * outermost action. Easing puts a wrapper around each timed member that bends its progress and
 * leaves the rest as it was.
 */
#include "engine/animation/Action.h"

#include "engine/nodes/Node.h"
#include "engine/platform/Mix.h"

#include <algorithm>
#include <cmath>

namespace engine::act {
namespace {

template <class T, class... Args>
T* make(Args&&... args)
{
    T* action = new T(std::forward<Args>(args)...);
    action->autorelease();
    return action;
}

// --- properties over time ---

template <class T>
struct Property {
    T (*get)(const Node&);
    void (*set)(Node&, T);
};

constexpr Property<Vec2> Position{[](const Node& node) { return node.position(); },
                                  [](Node& node, Vec2 value) { node.setPosition(value); }};
constexpr Property<Vec2> Scale{[](const Node& node) {
                                   return Vec2{node.scaleX(), node.scaleY()};
                               },
                               [](Node& node, Vec2 value) { node.setScale(value.x, value.y); }};
constexpr Property<float> Rotation{[](const Node& node) { return node.rotation(); },
                                   [](Node& node, float value) { node.setRotation(value); }};
constexpr Property<uint8_t> Opacity{[](const Node& node) { return node.opacity(); },
                                    [](Node& node, uint8_t value) { node.setOpacity(value); }};
// From the present value to a given one.
template <class T>
class To : public IntervalAction {
public:
    To(float duration, const Property<T>& property, T end) : property_(property), end_(end) { init(duration); }
    void begin() override { start_ = property_.get(*target()); }
    // At 1 the end value itself is set, so rounding in mix() can't leave the node a hair beside
    // it.
    void update(float t) override { property_.set(*target(), t == 1 ? end_ : mix(start_, end_, t)); }

private:
    // Only a reference: a property has to outlive the action, as the constants above do.
    const Property<T>& property_;
    T start_{}, end_;
};

// By so much from wherever others put the node in the meantime.
template <class T>
class By : public IntervalAction {
public:
    By(float duration, const Property<T>& property, T delta) : property_(property), delta_(delta) { init(duration); }
    void begin() override { start_ = last_ = property_.get(*target()); }
    void update(float t) override
    {
        // What others changed since the last step moves the start along. Moving by 100 from 10,
        // the node is at 60 at t = 0.5; if someone puts it at 70, the start becomes 20, and t =
        // 0.6 gives 80. Two such actions on one node therefore add up.
        start_ = start_ + (property_.get(*target()) - last_);
        property_.set(*target(), start_ + delta_ * t);
        // Read back, not remembered, so a setter that alters the value isn't mistaken for a move
        // by others.
        last_ = property_.get(*target());
    }
    Action* reversed() const override { return make<By>(duration(), property_, -delta_); }

private:
    const Property<T>& property_;
    T start_{}, last_{}, delta_;
};

class Blink : public IntervalAction {
public:
    Blink(float duration, int times) : times_(times) { init(duration); }
    void begin() override { visible_ = target()->isVisible(); }
    void update(float t) override
    {
        // The first half of each blink is hidden, the second visible: with 3 times, t = 0.1 gives
        // 0.3 and hides, t = 0.25 gives 0.75 and shows. The last step restores what begin() saw.
        const float blink = t * times_;
        target()->setVisible(t == 1 ? visible_ : blink - std::floor(blink) >= 0.5f);
    }

private:
    int times_;
    bool visible_ = true;
};

class Bezier : public IntervalAction {
public:
    Bezier(float duration, Vec2 control1, Vec2 control2, Vec2 end) : control1_(control1), control2_(control2), end_(end)
    {
        init(duration);
    }
    void begin() override { start_ = target()->position(); }
    void update(float t) override
    {
        // Weights of a cubic curve; at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8. At 1 only the end
        // point is left, so no special case is needed. The control points are positions, not
        // offsets from the start.
        const float r = 1 - t;
        target()->setPosition(start_ * (r * r * r) + control1_ * (3 * r * r * t) + control2_ * (3 * r * t * t) +
                              end_ * (t * t * t));
    }

private:
    Vec2 start_, control1_, control2_, end_;
};

class Call : public InstantAction {
public:
    explicit Call(std::function<void(Node*)> function) : function_(std::move(function)) {}
    void run() override
    {
        if (function_) function_(target());
    }

private:
    std::function<void(Node*)> function_;
};

// --- actions made of others ---

// A member may stop the whole, or even start it anew, while it runs; then the present run is over.
class Composite : public Action {
public:
    explicit Composite(const std::vector<Action*>& members)
    {
        for (Action* member : members)
            if (member) members_.emplace_back(member);
    }
    void start(Node* target) override
    {
        Action::start(target);
        ++run_;
    }
    void stop() override
    {
        ++run_;
        for (const Ref<Action>& member : members_) member->stop();
        Action::stop();
    }
    template <class Change>
    void replaceMembers(Change change)
    {
        for (Ref<Action>& member : members_) member = change(member.get());
    }

protected:
    ObjectList<Action> members_;
    // Goes up with each start() and stop(). An advance() that finds it changed after a member ran
    // must leave at once, since the state it was working on belongs to another run.
    int run_ = 0;
};

class Sequence : public Composite {
public:
    using Composite::Composite;
    void start(Node* target) override
    {
        Composite::start(target);
        current_ = 0;
        started_ = false;
    }
    float advance(float elapsed) override
    {
        const int run = run_;
        while (!isDone()) {
            Action& member = *members_[current_];
            if (!std::exchange(started_, true)) member.start(target());
            // Left-over time goes round the loop: when a delay of 0.1 gets 0.15, the next member
            // starts in the same step and gets 0.05. Instant members give all of it back, so
            // several can run in one step.
            elapsed = member.advance(elapsed);
            if (run != run_ || !member.isDone()) return 0;
            member.stop();
            started_ = false;
            ++current_;
        }
        return elapsed;
    }
    bool isDone() const override { return current_ == members_.size(); }

private:
    std::size_t current_ = 0;
    bool started_ = false;
};

class Group : public Composite {
public:
    using Composite::Composite;
    void start(Node* target) override
    {
        Composite::start(target);
        for (const Ref<Action>& member : members_) member->start(target);
        done_ = members_.empty();
    }
    float advance(float elapsed) override
    {
        const int run = run_;
        float left = elapsed;
        done_ = true;
        for (const Ref<Action>& member : members_) {
            if (member->isDone()) continue;
            // The smallest rest belongs to the member that ends last: in a step of 0.5, members of
            // 0.1 and 0.3 leave 0.4 and 0.2, and the group gives back 0.2. Members that ended in
            // earlier steps are skipped and don't count.
            left = std::min(left, member->advance(elapsed));
            if (run != run_) return 0;
            done_ &= member->isDone();
        }
        return done_ ? left : 0;
    }
    bool isDone() const override { return done_; }

private:
    bool done_ = false;
};

class Repeat : public Composite {
public:
    // Rounds are not counted for this value, so `rounds_` stays at 0 and never reaches it. With 0
    // times the action is done before its first round.
    static constexpr unsigned Forever = ~0u;

    Repeat(Action* action, unsigned times) : Composite({action}), times_(times) {}
    void start(Node* target) override
    {
        Composite::start(target);
        rounds_ = 0;
        started_ = false;
    }
    float advance(float elapsed) override
    {
        const int run = run_;
        while (!isDone()) {
            Action& member = *members_.front();
            if (!std::exchange(started_, true)) {
                member.start(target());
                spent_ = 0;
            }
            const float left = member.advance(elapsed);
            if (run != run_ || !member.isDone()) {
                spent_ += elapsed;
                return 0;
            }
            // Time used by this round, over all its steps. An instant member gives back exactly
            // what it got, which leaves 0; without the check below, an endless repeat of it would
            // never leave the loop.
            spent_ += elapsed - left;
            elapsed = left;
            member.stop();
            started_ = false;
            if (times_ != Forever) {
                ++rounds_;
            } else if (spent_ == 0) {
                return 0; // a round that takes no time runs once a frame
            }
        }
        return elapsed;
    }
    bool isDone() const override { return members_.empty() || rounds_ == times_; }

private:
    unsigned times_, rounds_ = 0;
    bool started_ = false;
    float spent_ = 0;
};

class OnOther : public Composite {
public:
    OnOther(Node* other, Action* action) : Composite({action}), other_(other) {}
    void start(Node* target) override
    {
        Composite::start(target);
        // Members get the other node as target, but the manager files the whole under the node it
        // was given to. Pausing or removing the other node's actions doesn't touch it.
        for (const Ref<Action>& member : members_) member->start(other_);
    }
    float advance(float elapsed) override { return isDone() ? elapsed : members_.front()->advance(elapsed); }
    bool isDone() const override { return members_.empty() || members_.front()->isDone(); }

private:
    Ref<Node> other_;
};

using Curve = std::function<float(float)>;

class Eased : public IntervalAction {
public:
    // Takes the duration once, here; changing it on the inner action later has no effect.
    Eased(IntervalAction* action, Curve curve) : action_(action), curve_(std::move(curve)) { init(action->duration()); }
    void begin() override
    {
        // The inner action's advance() is never called, so its start() and begin() are called by
        // hand, in this order, because begin() reads the target.
        action_->start(target());
        action_->begin();
    }
    // The curve has to give exactly 1 at 1, or To won't take its end value directly and Blink
    // won't restore the visibility.
    void update(float t) override { action_->update(curve_(t)); }
    void stop() override
    {
        action_->stop();
        IntervalAction::stop();
    }

private:
    Ref<IntervalAction> action_;
    Curve curve_;
};

Action* eased(Action* action, const Curve& curve)
{
    // A composite is changed in place and given back itself, nested ones included; instant actions
    // and null come back as they are. Ease before starting: a wrapper put into a running sequence
    // would have no target.
    if (auto* composite = dynamic_cast<Composite*>(action))
        composite->replaceMembers([&curve](Action* member) { return eased(member, curve); });
    else if (auto* interval = dynamic_cast<IntervalAction*>(action))
        return make<Eased>(interval, curve);
    return action;
}

} // namespace

Action* moveTo(float duration, Vec2 position) { return make<To<Vec2>>(duration, Position, position); }
Action* moveBy(float duration, Vec2 delta) { return make<By<Vec2>>(duration, Position, delta); }
Action* scaleTo(float duration, float scale) { return scaleTo(duration, scale, scale); }
Action* scaleTo(float duration, float x, float y) { return make<To<Vec2>>(duration, Scale, Vec2{x, y}); }
Action* rotateTo(float duration, float degrees) { return make<To<float>>(duration, Rotation, degrees); }
Action* rotateBy(float duration, float degrees) { return make<By<float>>(duration, Rotation, degrees); }
Action* fadeIn(float duration) { return fadeTo(duration, 255); }
Action* fadeOut(float duration) { return fadeTo(duration, 0); }
Action* fadeTo(float duration, uint8_t opacity) { return make<To<uint8_t>>(duration, Opacity, opacity); }
Action* blink(float duration, int times) { return make<Blink>(duration, times); }

Action* bezierTo(float duration, Vec2 control1, Vec2 control2, Vec2 end)
{
    return make<Bezier>(duration, control1, control2, end);
}

Action* delay(float duration) { return create<DelayAction>(duration); }

Action* call(std::function<void()> function)
{
    // The lambda around it is never empty, so the test in Call can't notice an empty function;
    // hence this one.
    return callWithNode([function = std::move(function)](Node*) {
        if (function) function();
    });
}

Action* callWithNode(std::function<void(Node*)> function) { return make<Call>(std::move(function)); }

Action* show()
{
    return callWithNode([](Node* node) { node->setVisible(true); });
}

Action* hide()
{
    return callWithNode([](Node* node) { node->setVisible(false); });
}

Action* place(Vec2 position)
{
    return callWithNode([position](Node* node) { node->setPosition(position); });
}

Action* removeSelf(bool cleanup)
{
    // Inside on() it is the other node that goes, since members are started with that one.
    return callWithNode([cleanup](Node* node) { node->removeFromParent(cleanup); });
}

Action* sequence(const std::vector<Action*>& actions) { return make<Sequence>(actions); }
Action* group(const std::vector<Action*>& actions) { return make<Group>(actions); }
Action* repeat(Action* action, unsigned times) { return make<Repeat>(action, times); }
// With null there is no member, and the action is done at once instead of running forever.
Action* repeatForever(Action* action) { return make<Repeat>(action, Repeat::Forever); }
Action* on(Node* target, Action* action) { return make<OnOther>(target, action); }

Action* ease(Action* action, Easing::Type type, float period)
{
    // Points at the lambda's own copy of the period, which lives as long as the curve.
    return eased(action, [type, period](float t) { return Easing::apply(type, t, {&period, 1}); });
}

Action* easeRateIn(Action* action, float rate)
{
    return eased(action, [rate](float t) { return Easing::rateIn(t, rate); });
}

Action* easeRateOut(Action* action, float rate)
{
    return eased(action, [rate](float t) { return Easing::rateOut(t, rate); });
}

Action* easeRateInOut(Action* action, float rate)
{
    return eased(action, [rate](float t) { return Easing::rateInOut(t, rate); });
}

} // namespace engine::act
