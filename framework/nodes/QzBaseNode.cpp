/*
 * Drives the engine node behind the mixin outside the course of a touch: enabled and grey state,
 * ready-made actions, saved properties, following another node, conversion between spaces, and
 * cloning. The methods reach that node through nodeInstance() and change it directly or by actions
 * it runs. Calls for a whole tree pass from framework child to framework child, so a plain engine
 * node ends the walk on its branch. The save methods fill saved_, which the restore methods and
 * the fade with opacity -2 read, so saving has to come first. followNode() stores its settings in
 * fields that follow() reads on each tick.
 */
#include "framework/nodes/QzBase.h"

#include "engine/animation/Action.h"
#include "engine/animation/Skeleton.h"
#include "engine/core/Events.h"
#include "engine/graphics/Shader.h"
#include "engine/nodes/Model.h"
#include "engine/nodes/Sprite.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzActions.h"
#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char FollowKey[] = "follow";

} // namespace

QzBase::QzBase() = default;

// The scheduled follow callback holds a bare `this`, so it must be gone before the object is. The
// target is named by the QzBase address, as in followNode(); nodeInstance() would already give
// null here, because the derived part is destroyed.
QzBase::~QzBase() { Scheduler::get().unscheduleAll(static_cast<const void*>(this)); }

// QzBase does not derive from Node; both are bases of the framework node, so the cast goes
// sideways and needs dynamic_cast. It gives null while the QzBase constructor or destructor runs.
Node* QzBase::nodeInstance() const { return dynamic_cast<Node*>(const_cast<QzBase*>(this)); }

QzBase* QzBase::convertToQzBase(const Node* node) { return dynamic_cast<QzBase*>(const_cast<Node*>(node)); }

// The first match wins. Null fails all the casts and ends as OtherNode, and so does a plain engine
// sprite that is not a QzSprite.
int QzBase::nodeQzInstanceType(const Node* node)
{
    if (dynamic_cast<const QzSprite*>(node)) return SpriteNode;
    if (dynamic_cast<const QzLayer*>(node)) return LayerNode;
    if (dynamic_cast<const SkeletonNode*>(node)) return SkeletonNodeKind;
    if (dynamic_cast<const SolidNode*>(node)) return ModelNode;
    return OtherNode;
}

// Visits direct children; going deeper is up to the function passed in. Framework nodes below a
// plain engine child are not reached.
template <class Function>
void QzBase::forEachQzChild(Function function) const
{
    // The local list keeps the children referenced and the loop valid even if the function changes
    // the node's children.
    const ObjectList<Node> children = nodeInstance()->children();
    for (const Ref<Node>& child : children)
        if (QzBase* base = convertToQzBase(child)) function(*base);
}

void QzBase::setAutoRegisterTouchEventListener(bool on, bool withChildren)
{
    // Changes the flag alone; listeners that are already registered stay as they are.
    autoRegister_ = on;
    if (withChildren) forEachQzChild([on](QzBase& child) { child.setAutoRegisterTouchEventListener(on, true); });
}

// --- enabled and grey ---

void QzBase::setEnabled(bool enabled, bool withChildren)
{
    enabled_ = enabled;
    if (withChildren) forEachQzChild([enabled](QzBase& child) { child.setEnabled(enabled, true); });
}

void QzBase::saveCurrentEnabled(bool withChildren)
{
    savedEnabled_ = enabled_;
    if (withChildren) forEachQzChild([](QzBase& child) { child.saveCurrentEnabled(true); });
}

void QzBase::restoreSavedEnabled(bool withChildren)
{
    // Passes false because the framework children have saved values of their own, which the next
    // line restores.
    setEnabled(savedEnabled_, false);
    if (withChildren) forEachQzChild([](QzBase& child) { child.restoreSavedEnabled(true); });
}

void QzBase::setSavedEnabled(bool enabled, bool withChildren)
{
    savedEnabled_ = enabled;
    if (withChildren) forEachQzChild([enabled](QzBase& child) { child.savedEnabled_ = enabled; });
}

void QzBase::setGrayEnabled(bool gray, bool withChildren)
{
    const auto setProgram = [gray](Node* node) {
        node->setShader(gray ? create<ShaderState>(ShaderProgram::gray()) : nullptr);
    };
    // The test spares this node a new shader state when nothing changes. The children are still
    // walked, since they may have been added or switched separately.
    if (gray_ != gray) {
        gray_ = gray;
        setProgram(nodeInstance());
    }
    if (!withChildren) return;
    for (const Ref<Node>& child : nodeInstance()->children()) {
        // Framework children recurse and keep their own gray_ flag. A plain sprite has no such
        // flag, so it gets the shader on every call.
        if (QzBase* base = convertToQzBase(child))
            base->setGrayEnabled(gray, true);
        else if (dynamic_cast<Sprite*>(child.get()))
            setProgram(child);
    }
}

void QzBase::setOpacityAndChildren(uint8_t opacity)
{
    Node* node = nodeInstance();
    node->setOpacity(opacity);
    // A cascading node stops here, and the opacity values of its children stay untouched.
    // Otherwise plain children get the value directly, but their own children do not.
    if (node->cascadesOpacity()) return;
    for (const Ref<Node>& child : node->children()) {
        if (QzBase* base = convertToQzBase(child))
            base->setOpacityAndChildren(opacity);
        else
            child->setOpacity(opacity);
    }
}

void QzBase::setColorAndChildren(Color3 color)
{
    Node* node = nodeInstance();
    node->setColor(color);
    if (node->cascadesColor()) return;
    for (const Ref<Node>& child : node->children()) {
        if (QzBase* base = convertToQzBase(child))
            base->setColorAndChildren(color);
        else
            child->setColor(color);
    }
}

// --- ready-made actions ---

void QzBase::runActionMoveTo(float duration, Vec2 target, float delay)
{
    Action* move = act::moveTo(duration, target);
    nodeInstance()->runAction(delay > 0 ? act::sequence({act::delay(delay), move}) : move);
}

void QzBase::runActionMoveIn(float duration, Vec2 offset, float delay)
{
    // The present position counts as the destination. With the node at (100, 50) and offset (0,
    // -200), it jumps hidden to (100, -150), appears after the delay and moves back to (100, 50).
    // Starting this during another move would make a point on the way the destination.
    Node* node = nodeInstance();
    const Vec2 place = node->position();
    node->setPosition(place + offset);
    node->setVisible(false);
    node->runAction(act::sequence({act::delay(delay), act::show(), act::moveTo(duration, place)}));
}

void QzBase::runActionMoveOut(float duration, Vec2 offset, float delay)
{
    Node* node = nodeInstance();
    const Vec2 place = node->position();
    // Hiding comes before the return to the old place, so the jump back is not seen.
    node->runAction(
        act::sequence({act::delay(delay), act::moveTo(duration, place + offset), act::hide(), act::place(place)}));
}

void QzBase::runActionDelayRemoveSelf(float delay)
{
    nodeInstance()->runAction(act::sequence({act::delay(delay), act::removeSelf()}));
}

void QzBase::runActionDelay(float delay, std::function<void()> done)
{
    nodeInstance()->runAction(act::sequence({act::delay(delay), act::call(std::move(done))}));
}

void QzBase::runActionRepeat(float interval, unsigned times, std::function<void()> tick)
{
    // The wait comes before the call, so an interval of 0.5 with 3 times ticks after 0.5, 1 and
    // 1.5 seconds, not at once.
    nodeInstance()->runAction(act::repeat(act::sequence({act::delay(interval), act::call(std::move(tick))}), times));
}

void QzBase::runActionRepeatForever(float interval, std::function<void()> tick)
{
    nodeInstance()->runAction(act::repeatForever(act::sequence({act::delay(interval), act::call(std::move(tick))})));
}

namespace {

// -1 returns to the present opacity, -2 to the saved one; both begin at 0.
uint8_t fadeTarget(Node* node, int opacity, uint8_t savedOpacity)
{
    // Read before the node is set to 0, or -1 would have nothing to return to: a node at 180
    // becomes 0 and the result is 180.
    const uint8_t present = node->opacity();
    if (opacity < 0) node->setOpacity(0);
    if (opacity == -1) return present;
    // The cast keeps values from 0 to 255 as they are; callers must stay within -2 to 255.
    return opacity == -2 ? savedOpacity : static_cast<uint8_t>(opacity);
}

Action* fadeSequence(float duration, uint8_t target, float delay, bool show)
{
    // Null takes the place of the show action when it is not wanted, so act::sequence must accept
    // null entries.
    return act::sequence({act::delay(delay), show ? act::show() : nullptr, act::fadeTo(duration, target)});
}

} // namespace

void QzBase::runActionFadeTo(float duration, int opacity, float delay, bool show, int depth, bool stopActions)
{
    Node* node = nodeInstance();
    // A layer that does not cascade leaves the fading to its children and is at most made visible.
    // Any other node fades itself, and its children fade as well unless it cascades.
    const bool fadesItself = !dynamic_cast<QzLayer*>(node) || node->cascadesOpacity();
    if (fadesItself) {
        // Stopping comes before the opacity is read. With -1, a fade interrupted at 90 therefore
        // makes 90 the new target, not the value the old fade was heading for.
        if (stopActions) node->stopAllActions();
        const uint8_t target = fadeTarget(node, opacity, saved_.opacity);
        node->runAction(fadeSequence(duration, target, delay, show));
    } else if (show && !node->isVisible()) {
        node->runAction(act::sequence({act::delay(delay), act::show()}));
    }
    if (node->cascadesOpacity()) return;

    // With depth 1 this node and its direct children are shown: the children are called with depth
    // 0, so the grandchildren get false. With depth 0 just this node is shown, though the fade
    // still goes all the way down.
    const bool showChildren = show && depth > 0;
    for (const Ref<Node>& child : node->children()) {
        if (QzBase* base = convertToQzBase(child)) {
            base->runActionFadeTo(duration, opacity, delay, showChildren, depth - 1, stopActions);
            continue;
        }
        if (stopActions) child->stopAllActions();
        // A plain child has no saved opacity, so -2 brings it to 255.
        const uint8_t target = fadeTarget(child, opacity, 255);
        child->runAction(fadeSequence(duration, target, delay, showChildren));
    }
}

void QzBase::runActionFadeIn(float duration, float delay, bool show, int depth, bool stopActions)
{
    // Takes effect at once, not after the delay, so nothing shows through while waiting. The fade
    // then ends at 255 whatever the opacity was before; the variants with -1 and -2 keep it.
    setOpacityAndChildren(0);
    runActionFadeTo(duration, 255, delay, show, depth, stopActions);
}

void QzBase::runActionFadeInCurrentOpacity(float duration, float delay, bool show, int depth, bool stopActions)
{
    runActionFadeTo(duration, -1, delay, show, depth, stopActions);
}

void QzBase::runActionFadeInSavedOpacity(float duration, float delay, bool show, int depth, bool stopActions)
{
    runActionFadeTo(duration, -2, delay, show, depth, stopActions);
}

void QzBase::runActionFadeOut(float duration, float delay, bool hide, int depth, bool stopActions)
{
    Node* node = nodeInstance();
    // Builds a new sequence on each call, because every node needs an action of its own.
    const auto fade = [&](bool hideAfter) {
        return act::sequence({act::delay(delay), act::fadeOut(duration), hideAfter ? act::hide() : nullptr});
    };
    if (!dynamic_cast<QzLayer*>(node) || node->cascadesOpacity()) {
        if (stopActions) node->stopAllActions();
        node->runAction(fade(hide));
    } else if (hide) {
        // The layer itself does not fade, so it waits until its children are done: delay 0.5 and
        // duration 1 hide it after 1.5 seconds.
        node->runAction(act::sequence({act::delay(delay + duration), act::hide()}));
    }
    if (node->cascadesOpacity()) return;

    for (const Ref<Node>& child : node->children()) {
        if (QzBase* base = convertToQzBase(child)) {
            base->runActionFadeOut(duration, delay, hide && depth > 0, depth - 1, stopActions);
        } else if (child->isVisible()) {
            if (stopActions) child->stopAllActions();
            child->runAction(fade(hide));
        }
    }
}

// --- saved properties ---

void QzBase::saveCurrentProperties()
{
    // There is one slot for each property, so a later save overwrites the earlier one. Enabled is
    // saved for this node alone, without its children.
    saveCurrentPosition();
    saveCurrentRotation();
    saveCurrentScale();
    saveCurrentZOrder();
    saveCurrentVisible();
    saveCurrentEnabled(false);
    saveCurrentOpacity();
}

void QzBase::saveCurrentPosition() { saved_.position = nodeInstance()->position(); }
void QzBase::saveCurrentScale() { saved_.scale = {nodeInstance()->scaleX(), nodeInstance()->scaleY()}; }
void QzBase::saveCurrentZOrder() { saved_.zOrder = nodeInstance()->zOrder(); }
void QzBase::saveCurrentRotation() { saved_.rotation = nodeInstance()->rotation(); }
void QzBase::saveCurrentVisible() { saved_.visible = nodeInstance()->isVisible(); }
void QzBase::saveCurrentOpacity() { saved_.opacity = nodeInstance()->opacity(); }

void QzBase::restoreSavedZOrder() { nodeInstance()->setZOrder(saved_.zOrder); }
void QzBase::restoreSavedVisible() { nodeInstance()->setVisible(saved_.visible); }

void QzBase::restoreSavedPosition(float duration)
{
    // A duration of zero or less sets the value at once, without an action; the other restore
    // methods with a single duration do the same.
    if (duration > 0)
        nodeInstance()->runAction(act::moveTo(duration, saved_.position));
    else
        nodeInstance()->setPosition(saved_.position);
}

void QzBase::restoreSavedPosition(float duration, bool enabledBefore, bool enabledAfter, bool withChildren, float delay,
                                  std::function<void()> done)
{
    // enabledBefore is applied ahead of the delay and holds during both the wait and the move. If
    // the actions are stopped on the way, neither enabledAfter nor `done` takes effect.
    nodeInstance()->runAction(act::sequence(
        {actionSetEnabled(enabledBefore, withChildren), act::delay(delay), act::moveTo(duration, saved_.position),
         actionSetEnabled(enabledAfter, withChildren), act::call(std::move(done))}));
}

void QzBase::restoreSavedScale(float duration)
{
    if (duration > 0)
        nodeInstance()->runAction(act::scaleTo(duration, saved_.scale.x, saved_.scale.y));
    else
        nodeInstance()->setScale(saved_.scale.x, saved_.scale.y);
}

void QzBase::restoreSavedRotation(float duration)
{
    if (duration > 0)
        nodeInstance()->runAction(act::rotateTo(duration, saved_.rotation));
    else
        nodeInstance()->setRotation(saved_.rotation);
}

void QzBase::restoreSavedOpacity(float duration)
{
    if (duration > 0)
        nodeInstance()->runAction(act::fadeTo(duration, saved_.opacity));
    else
        nodeInstance()->setOpacity(saved_.opacity);
}

// --- following and places ---

void QzBase::followNode(Node* node, Vec2 offset, bool followScale, bool followRotation)
{
    const Scheduler::Target target{this, nodeInstance()};
    // A repeated call keeps the running schedule and just swaps leader and settings, since
    // follow() reads the fields afresh on each tick.
    if (!node)
        Scheduler::get().unschedule(target, FollowKey);
    else if (!Scheduler::get().isScheduled(target, FollowKey))
        Scheduler::get().schedule(
            target, FollowKey, [this](float) { follow(); }, 0);
    // A weak reference: following does not keep the leader alive. Once it is gone the tick stays
    // scheduled, but follow() returns at its first test.
    followed_ = node;
    followOffset_ = offset;
    followScale_ = followScale;
    followRotation_ = followRotation;
}

void QzBase::follow()
{
    Node* node = nodeInstance();
    Node* leader = followed_;
    // These tests must come first: getPositionFromNode() and getScaleFromNode() use this node's
    // parent without checking it.
    if (!leader || !leader->isRunning() || !node->isRunning() || !leader->parent() || !node->parent()) return;
    // The offset is added after the conversion, in the space of this node's parent, so it does not
    // turn or grow with the leader. A leader found at (300, 200) with offset (0, 40) gives (300,
    // 240).
    node->setPosition(getPositionFromNode(leader) + followOffset_);
    if (followScale_) {
        const Vec2 scale = getScaleFromNode(leader);
        node->setScale(scale.x, scale.y);
    }
    if (followRotation_) {
        const Vec2 rotation = getRotationFromNodeXY(leader);
        node->setRotationSkew(rotation.x, rotation.y);
    }
}

namespace {

Vec2 worldPosition(const Node* node)
{
    // Position is kept in the parent's space; without a parent it is taken as the world position
    // unchanged.
    return node->parent() ? node->parent()->toWorld(node->position()) : node->position();
}

// `b` must not contain a zero, or the scale becomes infinite or not a number.
Vec2 divided(Vec2 a, Vec2 b) { return {a.x / b.x, a.y / b.y}; }

} // namespace

Vec2 QzBase::getPositionWorld() const { return worldPosition(nodeInstance()); }

void QzBase::setPositionWorld(Vec2 world)
{
    Node* node = nodeInstance();
    // Without a parent there is no space to convert into, and the call does nothing.
    if (node->parent()) node->setPosition(node->parent()->toNode(world));
}

void QzBase::setPositionFromNode(Node* other)
{
    if (other->parent()) setPositionWorld(worldPosition(other));
}

// The result is in the space of `node` itself, as for a child of it.
Vec2 QzBase::getPositionInNode(Node* node) const { return node->toNode(getPositionWorld()); }
// The result is in the space of this node's parent, ready for setPosition(). This node must have a
// parent.
Vec2 QzBase::getPositionFromNode(Node* node) const { return nodeInstance()->parent()->toNode(worldPosition(node)); }

Vec2 QzBase::getScaleInNode(Node* node) const
{
    // World scale 3 for this node and 1.5 for `node` give 2, the scale it would need as a child
    // there.
    return divided(QzUtils::getNodeToWorldScale(nodeInstance()), QzUtils::getNodeToWorldScale(node));
}

Vec2 QzBase::getScaleFromNode(Node* node) const
{
    // Divides by the parent's scale, not this node's own, because the result replaces the own
    // scale. If the other node has 3 and the parent 2, the result is 1.5, and 2 * 1.5 is 3 again.
    return divided(QzUtils::getNodeToWorldScale(node), QzUtils::getNodeToWorldScale(nodeInstance()->parent()));
}

Vec2 QzBase::getRotationInNodeXY(Node* node) const
{
    // Angles add up down the tree, so the difference is what remains to be turned inside `node`:
    // 90 against 30 gives 60.
    return QzUtils::getNodeToWorldRotationXY(nodeInstance()) - QzUtils::getNodeToWorldRotationXY(node);
}

Vec2 QzBase::getRotationFromNodeXY(Node* node) const
{
    return QzUtils::getNodeToWorldRotationXY(node) - QzUtils::getNodeToWorldRotationXY(nodeInstance()->parent());
}

// --- cloning ---

void QzBase::copyProperties(QzBase* source, QzBase* target, bool withTouch)
{
    // The callbacks go first because setting them also makes the target clickable or movable. The
    // flags copied further down then put back the source's real state, such as a node with a click
    // callback that was made unclickable.
    if (withTouch) {
        target->onTouchAble_ = source->onTouchAble_;
        target->onTouchEnded_ = source->onTouchEnded_;
        target->setOnClick(source->onClick_);
        target->setOnDoubleClick(source->onDoubleClick_);
        target->setOnMoveEnded(source->onMoveEnded_);
        target->setOnMoving(source->onMoving_);
        target->setOnWillMoveTo(source->onWillMoveTo_);
    }
    // An empty text does not replace one that the target already has.
    if (!source->userString_.empty()) target->userString_ = source->userString_;

    const Node* from = source->nodeInstance();
    Node* to = target->nodeInstance();
    // Colour, opacity and content size are not copied here, nor are z order and tag, which
    // cloneSubNodes() hands to addChild().
    to->setScale(from->scaleX(), from->scaleY());
    to->setRotationSkew(from->rotationSkewX(), from->rotationSkewY());
    to->setAnchor(from->anchor());
    to->setPosition(from->position());
    to->setVisible(from->isVisible());
    to->setName(from->name());

    if (withTouch) {
        target->setMoveAble(source->moveAble_);
        target->horizontalMove_ = source->horizontalMove_;
        target->verticalMove_ = source->verticalMove_;
        target->setClickAble(source->clickAble_);
        target->setTouchPriority(source->priority_);
        target->setTouchSwallowsTouches(source->swallows_);
        target->moveEffect_ = source->moveEffect_;
        target->clickEffect_ = source->clickEffect_;
        target->effectColor_ = source->effectColor_;
        target->effectOpacity_ = source->effectOpacity_;
        target->effectColorEnabled_ = source->effectColorEnabled_;
        target->effectOpacityEnabled_ = source->effectOpacityEnabled_;
        target->zoomMinScale_ = source->zoomMinScale_;
        target->zoomMaxScale_ = source->zoomMaxScale_;
        target->zoomAble_ = source->zoomAble_;
        target->rotateAble_ = source->rotateAble_;
        target->onSelected_ = source->onSelected_;
    }
    if (source->customRect_) target->setCustomizeTouchRect(*source->customRect_, source->customRectInNode_);
    // Without its normal picture the copy would have nothing to go back to after a press.
    target->normalFile_ = source->normalFile_;
    // Has to be in place before setIsSelected(), so that the copy of a selected node knows its
    // picture when it switches. Asynchronous loading is turned off in the copy alone; the source
    // keeps its setting.
    target->selectedSuffix_ = source->selectedSuffix_;
    if (target->selectedSuffix_) target->selectedSuffix_->async = false;
    target->setIsSelected(source->selected_);
    target->relativeMove_ = source->relativeMove_;
    target->enabled_ = source->enabled_;
    target->invisibleTouchAble_ = source->invisibleTouchAble_;
    target->userTag_ = source->userTag_;
}

namespace {

// Plain engine nodes among the children; other kinds have no copy.
Node* clonePlain(Node* node)
{
    if (const auto* sprite = dynamic_cast<Sprite*>(node)) {
        auto* copy = create<Sprite>(sprite->texture());
        copy->setBlendFunc(sprite->blendFunc());
        return copy;
    }
    // Tested ahead of ColorLayer, so a node that is both keeps its gradient.
    if (const auto* gradient = dynamic_cast<GradientLayer*>(node)) {
        auto* copy = create<GradientLayer>(gradient->startColor(), gradient->endColor(), gradient->direction());
        copy->setContentSize(gradient->contentSize());
        return copy;
    }
    if (const auto* layer = dynamic_cast<ColorLayer*>(node))
        return create<ColorLayer>(Color4(layer->color(), layer->opacity()), layer->contentSize());
    if (const auto* slices = dynamic_cast<NineSlice*>(node)) {
        auto* copy = create<NineSlice>(create<Sprite>(slices->texture()), slices->textureRect(), slices->capInsets());
        copy->setContentSize(slices->contentSize());
        copy->setSliced(slices->isSliced());
        return copy;
    }
    // Makes cloneSubNodes() leave the child out, together with everything below it.
    return nullptr;
}

} // namespace

void QzBase::cloneSubNodes(Node* source, Node* target, bool withTouch, bool cloneOthers)
{
    const ObjectList<Node> children = source->children();
    for (const Ref<Node>& child : children) {
        Node* copy = nullptr;
        if (QzBase* base = convertToQzBase(child)) {
            // clone() is responsible for the place and look of a framework child. The plain copies
            // below get theirs here, because clonePlain() supplies just the content.
            copy = base->clone(withTouch, cloneOthers)->nodeInstance();
        } else if (cloneOthers && (copy = clonePlain(child))) {
            copy->setPosition(child->position());
            copy->setScale(child->scaleX(), child->scaleY());
            copy->setRotationSkew(child->rotationSkewX(), child->rotationSkewY());
            copy->setVisible(child->isVisible());
            copy->setAnchor(child->anchor());
        }
        if (copy) target->addChild(copy, child->zOrder(), child->tag());
    }
}

QzBase* QzBase::cloneToNode(Node* parent, int zOrder, bool withTouch, bool cloneOthers)
{
    QzBase* copy = clone(withTouch, cloneOthers);
    Node* node = copy->nodeInstance();
    // These getters run on the original, not the copy, and replace the values clone() may have
    // set. The original must still be in its place in the tree, since its world position, rotation
    // and scale are converted into the space of `parent`.
    node->setPosition(getPositionInNode(parent));
    node->setRotation(getRotationInNode(parent));
    const Vec2 scale = getScaleInNode(parent);
    node->setScale(scale.x, scale.y);
    // OwnZOrder is a marker for the original's z order; any other number, zero and negatives
    // included, is used as given.
    parent->addChild(node, zOrder == OwnZOrder ? nodeInstance()->zOrder() : zOrder);
    return copy;
}
