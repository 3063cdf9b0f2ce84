/*
 * Turns elapsed seconds into run() or update() calls and keeps the list of what runs on which
 * node. The manager files the same Running entries twice: by node for lookup and removal, and in
 * `order` for the walk in step(). Removal takes an entry out of the map but only empties it in
 * `order`, where step() passes over it until tidy() closes the gap.
 */
#include "engine/animation/Action.h"

#include "engine/core/Log.h"
#include "engine/nodes/Node.h"

#include <algorithm>
#include <unordered_map>

namespace engine {
namespace {

// Frame times are rounded; an action that is due with a frame must not need another one.
constexpr double Tolerance = 1e-4;

} // namespace

Action* Action::copy() const
{
    Log::write(Log::Error, "action", "this kind of action has no copy");
    return nullptr;
}

Action* Action::reversed() const
{
    Log::write(Log::Error, "action", "this kind of action can't run backwards");
    return nullptr;
}

void InstantAction::start(Node* target)
{
    Action::start(target);
    done_ = false;
}

float InstantAction::advance(float elapsed)
{
    // Set before run(), because what runs may start this action anew, and the reset in start()
    // must then stand.
    done_ = true;
    run();
    return elapsed;
}

bool IntervalAction::init(float duration)
{
    duration_ = duration;
    return true;
}

void IntervalAction::start(Node* target)
{
    Action::start(target);
    elapsed_ = 0;
    begun_ = done_ = false;
}

float IntervalAction::advance(float elapsed)
{
    if (!begun_) {
        begun_ = true;
        begin();
    }
    elapsed_ += elapsed;
    const double left = elapsed_ - duration_;
    // With a duration of 0.5 and 0.49995 elapsed, `left` is -0.00005: the action ends now and
    // gives that small debt back, so a sequence stays on time. A duration of 0 is done in its
    // first step, so the division below never meets it.
    done_ = left >= -Tolerance;
    // A debt handed on by the member before can make `elapsed_` slightly negative; progress then
    // holds at 0.
    update(done_ ? 1 : std::max(0.f, static_cast<float>(elapsed_ / duration_)));
    return done_ ? static_cast<float>(left) : 0;
}

Action* DelayAction::copy() const { return create<DelayAction>(duration()); }

// --- the manager ---

namespace {

struct Running {
    Ref<Action> action; // null once it was removed
    Node* node;
    bool paused;
    bool fresh = true;
    int nesting;
    std::size_t place = 0; // in the order
};
using RunningPtr = std::shared_ptr<Running>;

// Actions that start each other without taking any time are cut off here until the next frame.
constexpr int DeepestNesting = 16;

} // namespace

struct ActionManager::State {
    std::unordered_map<const Node*, std::vector<RunningPtr>> byNode;
    std::vector<RunningPtr> order;
    int nesting = 0;

    const std::vector<RunningPtr>& of(const Node* node) const
    {
        static const std::vector<RunningPtr> none;
        const auto found = byNode.find(node);
        return found == byNode.end() ? none : found->second;
    }

    void append(const RunningPtr& running)
    {
        running->place = order.size();
        order.push_back(running);
    }

    template <class Wanted>
    void remove(const Node* node, Wanted wanted)
    {
        const auto found = byNode.find(node);
        if (found == byNode.end()) return;
        // What an action holds may ask for actions when it dies, so it goes last.
        std::vector<Ref<Action>> removed;
        std::erase_if(found->second, [&](const RunningPtr& running) {
            if (!wanted(*running)) return false;
            // Leaves null in the entry that `order` still shares, so a step under way skips it.
            removed.push_back(std::move(running->action));
            return true;
        });
        if (found->second.empty()) byNode.erase(found);
        for (const Ref<Action>& action : removed) action->stop();
    }

    // An entry resumed while fresh stands in the list twice. Only the spot that matches its
    // `place` counts, so the older one is dropped here.
    void tidy()
    {
        std::size_t kept = 0;
        for (std::size_t i = 0; i < order.size(); ++i) {
            if (!order[i]->action || order[i]->place != i) continue;
            order[i]->place = kept;
            if (kept != i) order[kept] = std::move(order[i]);
            ++kept;
        }
        order.resize(kept);
    }
};

ActionManager::ActionManager() : state_(new State) {}

ActionManager& ActionManager::get()
{
    static auto* manager = new ActionManager;
    return *manager;
}

void ActionManager::add(Action* action, Node* target, bool paused)
{
    // Taking a running action off its old node may drop the last reference to it, so one is held
    // here.
    const Ref<Action> held(action);
    remove(action);
    const auto running = std::make_shared<Running>(
        Running{.action = held, .node = target, .paused = paused, .nesting = state_->nesting});
    state_->byNode[target].push_back(running);
    state_->append(running);
    action->start(target);
}

void ActionManager::remove(Action* action)
{
    if (action && action->target())
        state_->remove(action->target(), [action](const Running& running) { return running.action == action; });
}

void ActionManager::removeAll(const Node* target)
{
    state_->remove(target, [](const Running&) { return true; });
}

void ActionManager::removeByTag(const Node* target, int tag)
{
    state_->remove(target, [tag](const Running& running) { return running.action->tag() == tag; });
}

Action* ActionManager::find(const Node* target, int tag) const
{
    for (const RunningPtr& running : state_->of(target))
        if (running->action->tag() == tag) return running->action;
    return nullptr;
}

int ActionManager::count(const Node* target) const { return static_cast<int>(state_->of(target).size()); }

void ActionManager::pause(const Node* target)
{
    for (const RunningPtr& running : state_->of(target)) running->paused = true;
}

void ActionManager::resume(const Node* target)
{
    for (const RunningPtr& running : state_->of(target)) {
        if (!running->paused) continue;
        running->paused = false;
        // At the end of the list its first step still comes before the next drawing.
        if (running->fresh) state_->append(running);
    }
}

void ActionManager::step(float elapsed)
{
    State& s = *state_;
    // The list grows while it is walked: what actions start takes its first step in the same frame.
    for (std::size_t i = 0; i < s.order.size(); ++i) {
        // A copy of the pointer, because an action added during advance() may move the vector's
        // storage.
        const RunningPtr running = s.order[i];
        if (!running->action || running->paused || running->place != i) continue;
        if (running->fresh && running->nesting > DeepestNesting) continue;

        const Ref<Action> action = running->action;
        const Ref<Node> node = running->node;
        // Actions added outside a step have nesting 0. If each adds the next one in its first
        // step, those with 0 to 16 run in this frame; the one with 17 stays fresh, and the reset
        // at the end lets it start in the next frame.
        s.nesting = running->fresh ? running->nesting + 1 : 1;
        action->advance(std::exchange(running->fresh, false) ? 0 : elapsed);
        // Asked through the entry: an action removed and added again during its own step has a new
        // entry, which must stay.
        if (running->action && action->isDone()) remove(action);
    }
    s.nesting = 0;
    s.tidy();
    for (const RunningPtr& running : s.order) running->nesting = 0;
}

} // namespace engine
