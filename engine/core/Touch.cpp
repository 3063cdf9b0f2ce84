#include "engine/core/Touch.h"

#include "engine/core/Clock.h"
#include "engine/core/Director.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

namespace {

// Two taps within this time and distance are one double tap. The time counts from when the finger is lifted, as that is
// when a tap changes what lies under it.
constexpr int64_t DoubleTapMilliseconds = 500;
constexpr float SamePlace = 40;

struct Entry {
    Ref<const Object> listener;
    TouchListener* single = nullptr;
    TouchesListener* all = nullptr;
    KeyListener* key = nullptr;
    bool boundToNode = false;
    Weak<Node> node;
    int priority = 0;
    std::vector<int> claimed;
    bool removed = false;

    bool isAwake() const
    {
        if (removed) return false;
        return !boundToNode || (node && node->isRunning());
    }
};
using EntryPtr = std::shared_ptr<Entry>;

struct Tap {
    int64_t lifted = 0;
    Vec2 place;
    std::vector<std::weak_ptr<Entry>> felt;

    bool isFollowedBy(const Touch& touch) const
    {
        return Clock::milliseconds() - lifted < DoubleTapMilliseconds && touch.location().distance(place) < SamePlace;
    }
    bool wasFeltBy(const EntryPtr& entry) const
    {
        return std::ranges::any_of(felt, [&](const std::weak_ptr<Entry>& other) { return other.lock() == entry; });
    }
};

// Numbers the nodes of the map in the order in which they are drawn. It holds all that lie on the way to them, too.
using DrawingOrder = std::unordered_map<const Node*, int>;
void number(Node& node, DrawingOrder& order, int& next)
{
    const auto place = order.find(&node);
    if (place == order.end()) return;
    const ObjectList<Node>& children = node.children();
    auto child = children.begin();
    for (; child != children.end() && (*child)->zOrder() < 0; ++child) number(**child, order, next);
    place->second = next++;
    if (node.hasInnerNode()) number(*node.innerNode(), order, next);
    for (; child != children.end(); ++child) number(**child, order, next);
}

// A node outside the tree is shown by an owner in it, or by nobody: it gets -1.
DrawingOrder drawingOrderOf(const std::vector<EntryPtr>& entries)
{
    DrawingOrder order;
    for (const EntryPtr& entry : entries)
        for (const Node* node = entry->node; node && order.try_emplace(node, -1).second;) node = node->parent();
    int next = 0;
    if (Scene* scene = Director::get().runningScene()) number(*scene, order, next);
    return order;
}

} // namespace

struct Input::State {
    std::vector<EntryPtr> entries;
    std::vector<Weak<Node>> blockers;
    std::vector<Touch> touches;
    Tap presentTap, lastTap; // the one that is being told of, and the last one that did something
    bool offersEcho = false;

    // Those awake that are concerned, first the ones to be asked first.
    std::vector<EntryPtr> inOrder(const std::function<bool(const Entry&)>& isConcerned)
    {
        std::erase_if(entries, [](const EntryPtr& e) { return e->removed || (e->boundToNode && !e->node); });
        std::vector<EntryPtr> asked;
        for (const EntryPtr& entry : entries)
            if (isConcerned(*entry) && entry->isAwake()) asked.push_back(entry);
        const DrawingOrder drawn = drawingOrderOf(asked);
        std::ranges::stable_sort(asked, {}, [&](const EntryPtr& entry) {
            return std::pair(entry->priority, entry->boundToNode ? -drawn.at(entry->node) : 0);
        });
        return asked;
    }

    Touch* find(int id)
    {
        const auto found = std::ranges::find(touches, id, &Touch::id);
        return found == touches.end() ? nullptr : &*found;
    }

    EntryPtr add(const Object* listener, Node* node, int priority)
    {
        auto entry = std::make_shared<Entry>();
        entry->listener = listener;
        entry->boundToNode = node;
        entry->node = node;
        entry->priority = priority;
        entries.push_back(entry);
        return entry;
    }

    Tap tapOf(const Touch& touch) const
    {
        Tap tap{.lifted = Clock::milliseconds(), .place = touch.location()};
        for (const EntryPtr& entry : entries)
            if (std::ranges::find(entry->claimed, touch.id()) != entry->claimed.end()) tap.felt.emplace_back(entry);
        return tap;
    }

    // Moved, ended and cancelled go to everybody who claimed the touch.
    void follow(const Touch& touch, std::function<void(const Touch&)> TouchListener::*single,
                TouchesListener::Handler TouchesListener::*all, bool last)
    {
        bool swallowed = false;
        const std::vector<EntryPtr> order = inOrder([](const Entry& e) { return e.all || !e.claimed.empty(); });
        for (const EntryPtr& entry : order) {
            if (!entry->single || std::ranges::find(entry->claimed, touch.id()) == entry->claimed.end()) continue;
            if (last) std::erase(entry->claimed, touch.id());
            if (!entry->isAwake()) continue;
            swallowed |= entry->single->swallows;
            const Ref<Node> held = entry->node.get();
            if (const auto handler = entry->single->*single) handler(touch);
        }
        if (last)
            for (const EntryPtr& entry : entries) std::erase(entry->claimed, touch.id());
        if (swallowed) return;
        for (const EntryPtr& entry : order) {
            if (!entry->all || !entry->isAwake()) continue;
            const Ref<Node> held = entry->node.get();
            if (const auto handler = entry->all->*all) handler({touch});
        }
    }
};

Input::Input() : state_(new State) {}

Input& Input::get()
{
    static auto* input = new Input;
    return *input;
}

void Input::add(TouchListener* listener, Node* node) { state_->add(listener, node, 0)->single = listener; }
void Input::add(TouchListener* listener, int priority) { state_->add(listener, nullptr, priority)->single = listener; }
void Input::add(TouchesListener* listener, Node* node) { state_->add(listener, node, 0)->all = listener; }
void Input::add(TouchesListener* listener, int priority) { state_->add(listener, nullptr, priority)->all = listener; }
void Input::add(KeyListener* listener, Node* node) { state_->add(listener, node, 0)->key = listener; }

void Input::remove(const Object* listener)
{
    for (const EntryPtr& entry : state_->entries) entry->removed |= entry->listener == listener;
    std::erase_if(state_->entries, [](const EntryPtr& entry) { return entry->removed; });
}

void Input::setFixedPriority(const Object* listener, int priority)
{
    for (const EntryPtr& entry : state_->entries)
        if (entry->listener == listener) entry->priority = priority;
}

void Input::blockTouches(Node* owner)
{
    unblockTouches(owner);
    state_->blockers.emplace_back(owner);
}

void Input::unblockTouches(Node* owner)
{
    std::erase_if(state_->blockers, [owner](const Weak<Node>& other) { return !other || other.get() == owner; });
}

bool Input::touchesBlocked() const
{
    return std::ranges::any_of(state_->blockers, [](const Weak<Node>& owner) { return owner && owner->isRunning(); });
}

std::vector<Touch> Input::touches() const { return state_->touches; }

bool Input::isEcho() const { return state_->offersEcho; }
void Input::answerTap() { state_->lastTap = state_->presentTap; }

void Input::touchBegan(int id, Vec2 world)
{
    if (state_->find(id) || touchesBlocked()) return;
    const Touch touch(id, world);
    state_->touches.push_back(touch);

    const bool isSecondTap = state_->lastTap.isFollowedBy(touch);
    const std::vector<EntryPtr> order = state_->inOrder([](const Entry& e) { return !e.key; });
    for (const EntryPtr& entry : order) {
        if (!entry->single || !entry->isAwake() || !entry->single->enabled || !entry->single->began) continue;
        const Ref<Node> held = entry->node.get();
        const auto began = entry->single->began;
        state_->offersEcho = isSecondTap && !state_->lastTap.wasFeltBy(entry);
        const bool claims = began(touch);
        state_->offersEcho = false;
        if (!claims) continue;
        entry->claimed.push_back(id);
        if (entry->single->swallows) return;
    }
    for (const EntryPtr& entry : order) {
        if (!entry->all || !entry->isAwake()) continue;
        const Ref<Node> held = entry->node.get();
        if (const auto began = entry->all->began) began({touch});
    }
}

void Input::touchMoved(int id, Vec2 world)
{
    Touch* touch = state_->find(id);
    if (!touch || touch->location() == world) return;
    touch->moveTo(world);
    state_->follow(Touch(*touch), &TouchListener::moved, &TouchesListener::moved, false);
}

void Input::touchEnded(int id, Vec2 world)
{
    Touch* found = state_->find(id);
    if (!found) return;
    found->moveTo(world);
    const Touch touch = *found;
    std::erase_if(state_->touches, [id](const Touch& other) { return other.id() == id; });
    state_->presentTap = state_->tapOf(touch);
    state_->follow(touch, &TouchListener::ended, &TouchesListener::ended, true);
}

void Input::cancelTouches()
{
    const std::vector<Touch> cancelled = std::exchange(state_->touches, {});
    for (const Touch& touch : cancelled)
        state_->follow(touch, &TouchListener::cancelled, &TouchesListener::cancelled, true);
}

void Input::keyReleased(int key)
{
    for (const EntryPtr& entry : state_->inOrder([](const Entry& e) { return e.key; })) {
        if (!entry->isAwake()) continue;
        const Ref<Node> held = entry->node.get();
        if (const auto released = entry->key->released) released(key);
    }
}

} // namespace engine
