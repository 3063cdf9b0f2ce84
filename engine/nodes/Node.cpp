/*
 * Keeps the tree of nodes and carries placement, opacity, colour and stage life down through it.
 * Parents hold their children by counted references, while children point back with a plain
 * pointer. Changes of placement set two flags: one is cleared when the transform to the parent is
 * next worked out, the other when the node is next drawn. Timers and actions live in the shared
 * Scheduler and ActionManager under the node's address, and pause and resume as it leaves and
 * enters the stage.
 */
#include "engine/nodes/Node.h"

#include "engine/animation/Action.h"
#include "engine/core/Log.h"
#include "engine/graphics/Shader.h"

#include <algorithm>
#include <numbers>

namespace engine {
namespace {

constexpr char UpdateKey[] = "update";

// 255 changes nothing, and the result is rounded down: 128 by 128 gives 64.
uint8_t scaled(uint8_t value, uint8_t by) { return static_cast<uint8_t>(value * by / 255); }

} // namespace

Node::Node() = default;

Node::~Node()
{
    // Children may outlive this node through other references, so their plain pointers must not
    // stay behind.
    for (const Ref<Node>& child : children_) child->parent_ = nullptr;
    if (inner_) inner_->parent_ = nullptr;
    // Both managers know the node by its address, which is about to become invalid.
    ActionManager::get().removeAll(this);
    Scheduler::get().unscheduleAll(this);
}

// --- placement ---

void Node::setPosition(Vec2 position)
{
    // An unchanged value must not set the flags, or the whole subtree would work out its world
    // transforms again.
    if (position_ == position) return;
    position_ = position;
    markMoved();
}

void Node::setScale(float x, float y)
{
    if (scaleX_ == x && scaleY_ == y) return;
    scaleX_ = x;
    scaleY_ = y;
    markMoved();
}

void Node::setRotationSkew(float x, float y)
{
    if (skewX_ == x && skewY_ == y) return;
    skewX_ = x;
    skewY_ = y;
    markMoved();
}

void Node::setAnchor(Vec2 anchor)
{
    if (anchor_ == anchor) return;
    anchor_ = anchor;
    markMoved();
}

void Node::setIgnoresAnchor(bool ignore)
{
    if (ignoresAnchor_ == ignore) return;
    ignoresAnchor_ = ignore;
    markMoved();
}

void Node::setContentSize(Size size)
{
    if (contentSize_ == size) return;
    contentSize_ = size;
    markMoved();
}

const Transform& Node::toParentTransform() const
{
    if (!transformDirty_) return toParent_;
    const Vec2 anchor{anchor_.x * contentSize_.width, anchor_.y * contentSize_.height};
    Transform t{scaleX_, 0, 0, scaleY_, 0, 0};
    if (skewX_ != 0 || skewY_ != 0) {
        // Negative because degrees count clockwise, while sine and cosine turn counterclockwise.
        constexpr float radians = -std::numbers::pi_v<float> / 180;
        const float x = skewX_ * radians, y = skewY_ * radians;
        t = {std::cos(y) * scaleX_, std::sin(y) * scaleX_, -std::sin(x) * scaleY_, std::cos(x) * scaleY_, 0, 0};
    }
    // When the anchor is ignored, the position means the lower left corner of the unscaled,
    // unturned node; scale and rotation still work around the anchor.
    const Vec2 place = ignoresAnchor_ ? position_ + anchor : position_;
    // The offset is still zero here, so this is where scale and turn alone take the anchor. For
    // size 100 x 50, anchor (0.5, 0.5), scale 2 and position (200, 100) it is (100, 50); the
    // offset becomes (100, 50) and the anchor lands on the position.
    const Vec2 turned = t.apply(anchor);
    t.tx = place.x - turned.x;
    t.ty = place.y - turned.y;
    toParent_ = t;
    transformDirty_ = false;
    return toParent_;
}

Transform Node::toWorldTransform() const
{
    // Built from the parent transforms and not from toWorld_, which is only as fresh as the last
    // drawing.
    Transform t = toParentTransform();
    for (const Node* node = parent_; node; node = node->parent_) t = t.then(node->toParentTransform());
    return t;
}

Rect Node::boundingBox() const { return toParentTransform().apply(Rect({}, contentSize_)); }

// --- look ---

void Node::setVisible(bool visible)
{
    if (visible_ == visible) return;
    visible_ = visible;
    // A hidden node is skipped by visit() and misses its parents' moves, so it must work out its
    // place again once shown.
    moved_ = true;
}

void Node::setOpacity(uint8_t opacity)
{
    opacity_ = opacity;
    // A parent that doesn't hand its opacity down counts as 255.
    updateDisplayedOpacity(parent_ && parent_->cascadesOpacity_ ? parent_->displayedOpacity_ : 255);
}

void Node::setColor(Color3 color)
{
    color_ = color;
    updateDisplayedColor(parent_ && parent_->cascadesColor_ ? parent_->displayedColor_ : White);
}

void Node::updateDisplayedOpacity(uint8_t parentOpacity)
{
    displayedOpacity_ = scaled(opacity_, parentOpacity);
    onDisplayedColorChanged();
    // Without cascading the children don't depend on this value and need no update.
    if (cascadesOpacity_) cascadeOpacity();
}

void Node::updateDisplayedColor(Color3 parentColor)
{
    displayedColor_ = {scaled(color_.r, parentColor.r), scaled(color_.g, parentColor.g),
                       scaled(color_.b, parentColor.b)};
    onDisplayedColorChanged();
    if (cascadesColor_) cascadeColor();
}

void Node::setCascadesOpacity(bool on)
{
    if (cascadesOpacity_ == on) return;
    cascadesOpacity_ = on;
    // Needed for switching off too: the children then go back to their own opacity, as under a
    // parent of 255.
    cascadeOpacity();
}

void Node::setCascadesColor(bool on)
{
    if (cascadesColor_ == on) return;
    cascadesColor_ = on;
    cascadeColor();
}

void Node::cascadeOpacity()
{
    const uint8_t opacity = cascadesOpacity_ ? displayedOpacity_ : 255;
    for (const Ref<Node>& child : children_) child->updateDisplayedOpacity(opacity);
    if (inner_) inner_->updateDisplayedOpacity(opacity);
}

void Node::cascadeColor()
{
    const Color3 color = cascadesColor_ ? displayedColor_ : White;
    for (const Ref<Node>& child : children_) child->updateDisplayedColor(color);
    if (inner_) inner_->updateDisplayedColor(color);
}

void Node::setShader(ShaderState* shader) { shader_ = shader; }

// --- tree ---

const ObjectList<Node>& Node::children() const
{
    sortChildren();
    return children_;
}

void Node::sortChildren() const
{
    if (!orderDirty_) return;
    // Stable, so that children with equal z stay in the order of adding.
    std::ranges::stable_sort(children_, {}, [](const Ref<Node>& child) { return child->zOrder_; });
    orderDirty_ = false;
}

void Node::setZOrder(int z)
{
    if (zOrder_ == z) return;
    zOrder_ = z;
    if (parent_) parent_->orderDirty_ = true;
}

void Node::addChild(Node* child, int z, int tag)
{
    // A node put below itself or its own descendant would close a loop, and walks up the parents
    // would never end. The tree stays unchanged.
    if (!child || child == this || child->isAncestorOf(this)) return Log::assertionFailed("Node.cpp", "addChild", 1);
    // The former parent may hold the last reference, which the next line drops.
    const Ref<Node> held(child);
    child->removeFromParent(false);
    child->zOrder_ = z;
    child->tag_ = tag;
    child->parent_ = this;
    child->markMoved();
    // Appending keeps a sorted list sorted unless the last child has a higher z. After z values 0
    // and 5, adding 5 needs no sorting, adding 3 does.
    orderDirty_ |= !children_.empty() && children_.back()->zOrder_ > z;
    children_.push_back(held);
    child->updateDisplayedOpacity(cascadesOpacity_ ? displayedOpacity_ : 255);
    child->updateDisplayedColor(cascadesColor_ ? displayedColor_ : White);
    if (!running_) return;
    child->onEnter();
    // The child's onEnter() may have taken it off the stage again. If this node hasn't entered
    // fully yet, its own onEntered() reaches the child later.
    if (entered_ && child->running_) child->onEntered();
}

void Node::removeChild(Node* child, bool cleanup)
{
    const auto found = std::ranges::find(children_, child, &Ref<Node>::get);
    if (found != children_.end()) detach(found - children_.begin(), cleanup);
}

void Node::removeAllChildren(bool cleanup)
{
    while (!children_.empty()) detach(children_.size() - 1, cleanup);
}

void Node::removeFromParent(bool cleanup)
{
    if (parent_) parent_->removeChild(this, cleanup);
}

// Needs a parent that isn't null. The tag is passed on because addChild() overwrites it.
void Node::moveTo(Node* newParent, int z) { newParent->addChild(this, z, tag_); }

void Node::detach(std::size_t index, bool cleanup)
{
    // Keeps the child alive through its hooks and the erasing. The hooks run while it still has
    // its parent.
    const Ref<Node> child = children_[index];
    if (child->running_) {
        child->onLeaving();
        child->onLeave();
    }
    if (cleanup) child->cleanup();
    // The hooks may have changed the order or taken the child away themselves.
    const bool hasStayed = index < children_.size() && children_[index] == child;
    const auto found = hasStayed ? children_.begin() + index : std::ranges::find(children_, child);
    // A hook has already removed the child, so there is nothing left to undo.
    if (found == children_.end()) return;
    child->parent_ = nullptr;
    children_.erase(found);
}

Node* Node::innerNode()
{
    if (inner_) return inner_;
    inner_ = create<Node>();
    inner_->parent_ = this;
    inner_->setCascadesOpacity(true);
    inner_->setCascadesColor(true);
    // The inner node isn't in children_, so what addChild() does for a child is done here by hand:
    // first the look, then catching up with the stage.
    inner_->updateDisplayedOpacity(cascadesOpacity_ ? displayedOpacity_ : 255);
    inner_->updateDisplayedColor(cascadesColor_ ? displayedColor_ : White);
    if (running_) inner_->onEnter();
    if (entered_) inner_->onEntered();
    return inner_;
}

Node* Node::childByTag(int tag) const
{
    for (const Ref<Node>& child : children())
        if (child->tag_ == tag) return child;
    return nullptr;
}

Node* Node::childByName(std::string_view name) const
{
    for (const Ref<Node>& child : children())
        if (child->name_ == name) return child;
    return nullptr;
}

Node* Node::findByName(std::string_view name) const
{
    for (const Ref<Node>& child : children()) {
        if (child->name_ == name) return child;
        if (Node* found = child->findByName(name)) return found;
    }
    return nullptr;
}

// A node counts as its own ancestor; null gives false.
bool Node::isAncestorOf(const Node* node) const
{
    while (node && node != this) node = node->parent_;
    return node;
}

// --- life on stage ---

// The hooks of children may add and remove nodes, so each one is asked again when its turn comes.
void Node::forEachChild(bool (*wanted)(const Node&), void (Node::*hook)())
{
    if (children_.empty() && !inner_) return;
    // The copy also holds references, so hooks can change the list without breaking the loop or
    // destroying a node whose turn is still to come.
    ObjectList<Node> snapshot = children();
    if (inner_) snapshot.push_back(inner_);
    for (const Ref<Node>& child : snapshot)
        if (child->parent_ == this && wanted(*child)) (child->*hook)();
}

void Node::onEnter()
{
    // Set before the children enter: a child added by a hook then enters through addChild(), and
    // the loop passes over it as already running.
    running_ = true;
    Scheduler::get().resume(this);
    ActionManager::get().resume(this);
    forEachChild([](const Node& child) { return !child.running_; }, &Node::onEnter);
}

void Node::onEntered()
{
    entered_ = true;
    forEachChild([](const Node& child) { return child.running_ && !child.entered_; }, &Node::onEntered);
}

void Node::onLeaving()
{
    forEachChild([](const Node& child) { return child.running_; }, &Node::onLeaving);
}

void Node::onLeave()
{
    // Cleared first, so that a child added while the others leave doesn't enter. Timers and
    // actions are only paused and go on at the next onEnter().
    running_ = entered_ = false;
    Scheduler::get().pause(this);
    ActionManager::get().pause(this);
    forEachChild([](const Node& child) { return child.running_; }, &Node::onLeave);
}

void Node::cleanup()
{
    stopAllActions();
    Scheduler::get().unscheduleAll(this);
    // Reaches children that aren't running as well, since their paused timers and actions must end
    // too.
    forEachChild([](const Node&) { return true; }, &Node::cleanup);
}

void Node::update(float) {}

// --- timers and actions ---

void Node::schedule(std::string_view key, Scheduler::Callback callback, float interval, unsigned repeat, float delay)
{
    // Off stage the timer starts paused, and onEnter() resumes it.
    Scheduler::get().schedule(this, key, std::move(callback), interval, repeat, delay, !running_);
}

void Node::scheduleOnce(std::string_view key, Scheduler::Callback callback, float delay)
{
    schedule(key, std::move(callback), 0, 0, delay);
}

void Node::unschedule(std::string_view key) { Scheduler::get().unschedule(this, key); }
bool Node::isScheduled(std::string_view key) const { return Scheduler::get().isScheduled(this, key); }

void Node::scheduleUpdate()
{
    // A second call keeps the present timer. The callback's plain pointer to this node is covered
    // by the destructor, which unschedules everything.
    if (!isScheduled(UpdateKey))
        schedule(
            UpdateKey, [this](float elapsed) { update(elapsed); }, 0);
}

void Node::unscheduleUpdate() { unschedule(UpdateKey); }

Action* Node::runAction(Action* action)
{
    if (action) ActionManager::get().add(action, this, !running_);
    return action;
}

void Node::stopAllActions() { ActionManager::get().removeAll(this); }
void Node::stopActionsByTag(int tag) { ActionManager::get().removeByTag(this, tag); }
Action* Node::actionByTag(int tag) const { return ActionManager::get().find(this, tag); }
int Node::runningActionCount() const { return ActionManager::get().count(this); }

// --- drawing ---

void Node::visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved)
{
    // Skips the whole subtree and leaves moved_ as it is for the next visible drawing.
    if (!visible_) return;
    bool moved;
    const Transform& toWorld = updateWorldTransform(parentToWorld, parentMoved, moved);
    visitChildren(renderer, toWorld, moved, true);
    draw(renderer, toWorld, moved);
    if (inner_) inner_->visit(renderer, toWorld, moved);
    visitChildren(renderer, toWorld, moved, false);
}

void Node::draw(Renderer&, const Transform&, bool) {}

const Transform& Node::updateWorldTransform(const Transform& parentToWorld, bool parentMoved, bool& moved)
{
    // A move is passed down as `moved`, so descendants follow without having their own flags set.
    moved = parentMoved || moved_;
    if (moved) toWorld_ = toParentTransform().then(parentToWorld);
    moved_ = false;
    return toWorld_;
}

void Node::visitChildren(Renderer& renderer, const Transform& toWorld, bool moved, bool behind)
{
    sortChildren();
    for (const Ref<Node>& child : children_)
        if ((child->zOrder_ < 0) == behind) child->visit(renderer, toWorld, moved);
}

} // namespace engine
