#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Node;

// One finger, in design units. A touch can be copied and made by hand.
class Touch {
public:
    Touch() = default;
    Touch(int id, Vec2 world) : id_(id), start_(world), previous_(world), current_(world) {}

    int id() const { return id_; }
    // World space: origin at the lower left.
    Vec2 location() const { return current_; }
    Vec2 startLocation() const { return start_; }
    Vec2 delta() const { return current_ - previous_; }

    // The current point becomes the previous one.
    void moveTo(Vec2 world)
    {
        previous_ = current_;
        current_ = world;
    }

private:
    int id_ = 0;
    Vec2 start_, previous_, current_;
};

// Follows one finger at a time. `began` answers true to claim the touch; only then do the other handlers get it.
class TouchListener : public Object {
public:
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved, ended, cancelled;
    // A claimed touch goes no further.
    bool swallows = false;
    bool enabled = true;
};

// Gets all touches of an event that no TouchListener swallowed.
class TouchesListener : public Object {
public:
    using Handler = std::function<void(const std::vector<Touch>&)>;
    Handler began, moved, ended, cancelled;
};

class KeyListener : public Object {
public:
    static constexpr int Back = 6, Menu = 18;
    std::function<void(int key)> released;
};

// Hands fingers and keys to listeners. A listener bound to a node is offered touches in the order in which the player
// sees things, topmost first; it sleeps while the node is off stage and dies with it. Fixed priorities run lower first,
// negative ones before the scene, positive ones after it. Hidden and disabled nodes are offered touches as well.
class Input {
public:
    static Input& get();

    void add(TouchListener* listener, Node* node);
    void add(TouchListener* listener, int fixedPriority);
    void add(TouchesListener* listener, Node* node);
    void add(TouchesListener* listener, int fixedPriority);
    // Keys reach every listener, topmost node first.
    void add(KeyListener* listener, Node* node);
    void remove(const Object* listener);
    void setFixedPriority(const Object* listener, int priority);

    // Nobody gets touches until the owner lifts the block or leaves the stage.
    void blockTouches(Node* owner);
    void unblockTouches(Node* owner);
    bool touchesBlocked() const;

    // The touches that are down now, oldest first.
    std::vector<Touch> touches() const;

    // The second half of a double tap is meant for what was there at the first, not for what has come there since.
    // While a TouchListener is asked whether it claims a touch, this tells whether it gets only the second half: then
    // it may follow the finger, but it wasn't tapped.
    bool isEcho() const;
    // While a TouchListener is told that a touch has ended: it was a tap, and it does something. Only such taps have a
    // second half, so who has missed a button can tap it at once.
    void answerTap();

    // From the window or a test, in world space.
    void touchBegan(int id, Vec2 world);
    void touchMoved(int id, Vec2 world);
    void touchEnded(int id, Vec2 world);
    void cancelTouches();
    void keyReleased(int key);

private:
    Input();
    struct State;
    State* state_; // lives as long as the process
};

} // namespace engine
