/*
 * Gives a node clicks, double clicks, dragging, and zooming or turning with two fingers. The
 * one-finger listener opens a touch in touchBegan, follows it in touchMoved and closes it in
 * touchEnded; the listener for several fingers works only while such a touch is tracked, and reads
 * the first finger's place from it. Settings decide which listeners are registered, when the node
 * enters the scene or at once if it is running. The program can end a touch early, and
 * endedByProgram_ then mutes the rest of it.
 */
#include "framework/nodes/QzBase.h"

#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzLayer.h"

#include <algorithm>

namespace {

// Units that a finger may stray and still click.
constexpr float ClickRadius = 15;
// Units of one step that count as a change of direction.
constexpr float TurnStep = 20;
constexpr char AdvertisementStarted[] = "_zvGetFreeStartedQzBase";

// With a slope of 30 and a stray of 20 the ratio has to exceed 1.5, so 60 along and 30 across
// passes. A movement with nothing across divides to infinity and passes too.
bool slopeHolds(float along, float across, float slope, float stray)
{
    return std::abs(along / across) > slope / stray;
}

// What a layer above it cuts away can't be touched, such as a button that was scrolled out of its list.
bool isCutAway(const Node* node, Vec2 world)
{
    // The search starts at the parent, so a layer's own cut doesn't count against itself.
    for (const Node* above = node->parent(); above; above = above->parent())
        if (const auto* layer = dynamic_cast<const QzLayer*>(above); layer && !layer->showsPoint(world)) return true;
    return false;
}

} // namespace

// The finger that a node took last, shared by all nodes, or -1 when none is held. Nodes with
// oneNodeOnce_ refuse any other finger meanwhile.
int QzBase::globalMovingTouchId = -1;

// --- touch event ---

bool QzTouchEvent::isClick() const { return owner->isClick(); }
void QzTouchEvent::setIsClick(bool click) { owner->setIsClick(click); }

bool QzTouchEvent::isDragOutLeftRight(float slope, float stray, float least) const
{
    const Vec2 d = worldMoveFromStart;
    // The stray is the largest one of the whole touch, so a finger that wandered across and came
    // back still fails.
    return std::abs(d.x) > least && worldMaxDistance.y < stray && slopeHolds(d.x, d.y, slope, stray);
}

bool QzTouchEvent::isDragOutUpDown(float slope, float stray, float least) const
{
    const Vec2 d = worldMoveFromStart;
    return std::abs(d.y) > least && worldMaxDistance.x < stray && slopeHolds(d.y, d.x, slope, stray);
}

bool QzTouchEvent::isDragOutLeft(float slope, float stray, float least) const
{
    return worldMoveFromStart.x < 0 && isDragOutLeftRight(slope, stray, least);
}

bool QzTouchEvent::isDragOutRight(float slope, float stray, float least) const
{
    return worldMoveFromStart.x > 0 && isDragOutLeftRight(slope, stray, least);
}

bool QzTouchEvent::isDragOutUp(float slope, float stray, float least) const
{
    return worldMoveFromStart.y > 0 && isDragOutUpDown(slope, stray, least);
}

bool QzTouchEvent::isDragOutDown(float slope, float stray, float least) const
{
    return worldMoveFromStart.y < 0 && isDragOutUpDown(slope, stray, least);
}

bool QzTouchEvent::isDragOut(float slope, float stray, float least) const
{
    return isDragOutLeftRight(slope, stray, least) || isDragOutUpDown(slope, stray, least);
}

// --- settings with effects ---

void QzBase::setOnClick(TouchCallback callback)
{
    onClick_ = std::move(callback);
    // Clearing one callback keeps clicks on while the other is set; clearing both switches them
    // off, even after an explicit setClickAble(true).
    setClickAble(onClick_ || onDoubleClick_);
}

void QzBase::setOnDoubleClick(TouchCallback callback)
{
    onDoubleClick_ = std::move(callback);
    setClickAble(onClick_ || onDoubleClick_);
}

void QzBase::setOnWillMoveTo(TouchQuestion callback)
{
    onWillMoveTo_ = std::move(callback);
    // The three move callbacks share one switch, so taking away the last of them also stops plain
    // dragging.
    setMoveAble(onWillMoveTo_ || onMoving_ || onMoveEnded_);
}

void QzBase::setOnMoving(TouchCallback callback)
{
    onMoving_ = std::move(callback);
    setMoveAble(onWillMoveTo_ || onMoving_ || onMoveEnded_);
}

void QzBase::setOnMoveEnded(TouchCallback callback)
{
    onMoveEnded_ = std::move(callback);
    setMoveAble(onWillMoveTo_ || onMoving_ || onMoveEnded_);
}

void QzBase::setClickAble(bool able)
{
    clickAble_ = able;
    // A node outside the scene gets its listener later, in doOnEnter. Switching off leaves the
    // listener registered, and touchBegan turns touches away by the flags.
    if (able && nodeInstance()->isRunning()) autoAddTouchEventListener();
}

void QzBase::setMoveAble(bool able)
{
    moveAble_ = able;
    if (able && nodeInstance()->isRunning()) autoAddTouchEventListener();
}

void QzBase::setZoomAble(bool able, bool pivot)
{
    zoomAble_ = able;
    // Zooming and turning share this flag, so the later of the two calls decides it.
    pivot_ = pivot;
    // A two-finger gesture needs a touch that touchBegan has accepted, and that takes a node which
    // can be clicked or moved.
    if (able) setClickAble(true);
}

void QzBase::setRotateAble(bool able, bool pivot)
{
    rotateAble_ = able;
    pivot_ = pivot;
    if (able) setClickAble(true);
}

void QzBase::setTouchSwallowsTouches(bool swallow)
{
    swallows_ = swallow;
    if (touchListener_) touchListener_->swallows = swallow;
}

void QzBase::setTouchPriority(int priority)
{
    const bool registered = touchListener_ || touchesListener_;
    // A listener registered by what the player sees keeps that order.
    if (priority_ == 0 && registered) return;
    priority_ = priority;
    if (touchListener_) Input::get().setFixedPriority(touchListener_, priority);
    if (touchesListener_) Input::get().setFixedPriority(touchesListener_, priority);
}

void QzBase::setCustomizeTouchRect(const Rect& rect, bool inNodeSpace)
{
    customRect_ = rect;
    customRectInNode_ = inNodeSpace;
}

// --- listeners ---

void QzBase::doOnEnter() { autoAddTouchEventListener(); }

void QzBase::doOnExit()
{
    if (!autoRegister_) return;
    // Gives up the global touch id before the listeners go, since no touchEnded would arrive
    // afterwards to free it for other nodes.
    resetVariable();
    removeTouchEventListener();
}

void QzBase::autoAddTouchEventListener()
{
    if (autoRegister_) addTouchEventListener(clickAble_ || moveAble_, zoomAble_ || rotateAble_);
}

void QzBase::addTouchEventListener(bool oneFinger, bool multiFinger)
{
    // Priority 0 means the order follows the node in the scene; any other value is a fixed
    // priority.
    const auto add = [this](auto* listener) {
        if (priority_ != 0)
            Input::get().add(listener, priority_);
        else
            Input::get().add(listener, nodeInstance());
    };
    // A listener that exists is kept, so this can be called again whenever a setting changes.
    if (oneFinger && !touchListener_) {
        touchListener_ = Ref<TouchListener>::adopt(new TouchListener);
        touchListener_->swallows = swallows_;
        touchListener_->began = [this](const Touch& touch) { return touchBegan(touch); };
        touchListener_->moved = [this](const Touch& touch) { touchMoved(touch); };
        touchListener_->ended = [this](const Touch& touch) { touchEnded(touch); };
        touchListener_->cancelled = [this](const Touch& touch) { touchCancelled(touch); };
        add(touchListener_.get());
        // Nothing may stay pressed behind an advertisement.
        advertisementListener_ = Events::get().on(nodeInstance(), AdvertisementStarted, [this](Event&) {
            const std::vector<Touch> touches = Input::get().touches();
            if (tracking_ && !endedByProgram_ && !touches.empty()) endThisTouch(touches.front());
        });
    }
    if (multiFinger && !touchesListener_) {
        touchesListener_ = Ref<TouchesListener>::adopt(new TouchesListener);
        touchesListener_->began = [this](const std::vector<Touch>& touches) { touchesBegan(touches); };
        touchesListener_->moved = [this](const std::vector<Touch>& touches) { touchesMoved(touches); };
        touchesListener_->ended = [this](const std::vector<Touch>& touches) { touchesEnded(touches); };
        touchesListener_->cancelled = [this](const std::vector<Touch>& touches) { touchesCancelled(touches); };
        add(touchesListener_.get());
    }
}

void QzBase::removeTouchEventListener()
{
    // Emptying the members lets addTouchEventListener register afresh when the node enters again.
    Events::get().remove(std::exchange(advertisementListener_, nullptr));
    if (touchListener_) Input::get().remove(std::exchange(touchListener_, nullptr));
    if (touchesListener_) Input::get().remove(std::exchange(touchesListener_, nullptr));
}

bool QzBase::containsTouchLocation(const Touch& touch)
{
    const Vec2 inNode = nodeInstance()->toNode(touch.location());
    // The hollow counts only together with a custom rect; without one, the whole content rect
    // takes touches.
    if (!customRect_) return getContentRectInNode().contains(inNode);
    const Vec2 point = customRectInNode_ ? inNode : touch.location();
    return customRect_->contains(point) && !(hollowRect_ && hollowRect_->contains(point));
}

// --- one finger ---

bool QzBase::touchBegan(const Touch& touch)
{
    Node* node = nodeInstance();
    if ((!clickAble_ && !moveAble_) || !enabled_) return false;
    if (!invisibleTouchAble_ && !QzUtils::isVisibleInParent(node)) return false;
    if (oneNodeOnce_ && globalMovingTouchId != -1 && globalMovingTouchId != touch.id()) return false;
    // One finger at a time: a second one on the same node is refused here and reaches it only
    // through touchesBegan.
    if (tracking_ || gestureUsed_ || !containsTouchLocation(touch) || isCutAway(node, touch.location())) return false;

    // All of the touch's state is set before the event is built, because newTouchEvent measures
    // from these starting points.
    const int formerGlobalId = std::exchange(globalMovingTouchId, touch.id());
    trackedId_ = firstFingerId_ = touch.id();
    secondFingerId_ = -1;
    tracking_ = true;
    endedByProgram_ = false;
    startPosition_ = node->position();
    startInWorld_ = previousInWorld_ = turnPoint_ = touch.location();
    startInParent_ = previousInParent_ = node->parent() ? node->parent()->toNode(touch.location()) : touch.location();
    maxDistance_ = {};
    touchStartTime_ = QzUtils::millisecond();
    firstMove_ = true;
    stillClick_ = !Input::get().isEcho();
    fingerDistance_ = fingerAngle_ = 0;

    QzTouchEvent event = newTouchEvent(touch);
    const bool accepted = doEventTouchAble(node, event);
    // The callback may have ended the touch itself. The node then tracks nothing, but an accepted
    // touch is still reported as taken.
    if (!accepted || endedByProgram_) {
        // A node in front may hold this touch already.
        globalMovingTouchId = formerGlobalId;
        tracking_ = gestureUsed_ = false;
        trackedId_ = -1;
        return accepted;
    }
    if (showsPressLook() && (stillClick_ || moveAble_)) setEffect(true);
    return true;
}

void QzBase::touchMoved(const Touch& touch)
{
    const Node* node = nodeInstance();
    const Vec2 inWorld = touch.location();
    const Vec2 inParent = node->parent() ? node->parent()->toNode(inWorld) : previousInParent_;
    // While two fingers are at work the node isn't dragged, but the positions below are still kept
    // up to date, as touchesMoved takes the first finger's place from them.
    if (!gestureActive_ && !endedByProgram_) {
        const Vec2 strayed = inWorld - startInWorld_;
        // A click once lost doesn't come back when the finger returns. The limit is a square: 14
        // units off on both axes still clicks, 15 on one doesn't.
        stillClick_ =
            stillClick_ && !gestureUsed_ && std::abs(strayed.x) < ClickRadius && std::abs(strayed.y) < ClickRadius;
        bool skipLook = false;
        if (moveAble_) drag(touch, inParent, skipLook);
        // A button that can't be dragged drops its pressed look as soon as the finger has strayed
        // too far to click.
        const bool releasedButton = clickAble_ && !stillClick_ && !moveAble_ && (clickEffect_ || selectedSuffix_);
        if (!skipLook && releasedButton) setEffect(selected_);
    }
    // Stored last, because drag needs the former place to work out the step.
    previousInParent_ = inParent;
    previousInWorld_ = inWorld;
}

void QzBase::drag(const Touch& touch, Vec2 inParent, bool& skipLook)
{
    Node* node = nodeInstance();
    QzTouchEvent event = newTouchEvent(touch);

    const Vec2 step = touch.location() - previousInWorld_;
    const bool wasRightwards = rightwards_, wasUpwards = upwards_;
    // Small steps leave the direction alone. After a step of 25 to the right, one of 5 back
    // changes nothing, but one of 30 back is a turn, and turnPoint_ becomes the place before it.
    if (std::abs(step.x) > TurnStep) rightwards_ = step.x > 0;
    if (std::abs(step.y) > TurnStep) upwards_ = step.y > 0;
    // The directions still hold values from the previous touch, so the first move may set them but
    // doesn't count as a turn.
    if (!firstMove_ && (wasRightwards != rightwards_ || wasUpwards != upwards_)) turnPoint_ = previousInWorld_;
    firstMove_ = false;

    // With both axes locked the node stays put, and onMoving_ gets the finger's place in the
    // parent instead of a node position.
    if (!horizontalMove_ && !verticalMove_) {
        event.location = inParent;
        doEventMoving(node, event);
        return;
    }
    // Relative moves add each step to where the node is now; others add the whole way to where it
    // began. At a right limit of 120, a finger that overshot to 130 and comes back by 5 moves a
    // relative node to 115, while the other stays at 120 until the overshoot is undone.
    const Vec2 from = relativeMove_ ? node->position() : startPosition_;
    const Vec2 by = inParent - (relativeMove_ ? previousInParent_ : startInParent_);
    Vec2 proposed{from.x + (horizontalMove_ ? by.x : 0), from.y + (verticalMove_ ? by.y : 0)};
    // A rect without width and height sets no limit.
    if (moveAbleRect_.width != 0 || moveAbleRect_.height != 0) {
        proposed.x = std::max(moveAbleRect_.left(), std::min(proposed.x, moveAbleRect_.right()));
        proposed.y = std::max(moveAbleRect_.bottom(), std::min(proposed.y, moveAbleRect_.top()));
    }
    event.location = proposed;
    // The callback may switch off moving or end the touch, so both are checked again after it.
    // skipLook then keeps touchMoved from changing the look as if this were a plain button.
    if (!doEventWillMoveTo(node, event) || !moveAble_ || endedByProgram_) {
        skipLook = true;
        return;
    }
    // Uses the event's location as it stands after the question, not the proposed value.
    node->setPosition(event.location);
    doEventMoving(node, event);
}

void QzBase::touchEnded(const Touch& touch)
{
    // Stays silent when the program has ended the touch, as endThisTouch or cancelThisTouch has
    // dealt with it.
    if (endedByProgram_ || !tracking_) return;
    Node* node = nodeInstance();
    if (showsPressLook()) setEffect(selected_);
    QzTouchEvent event = newTouchEvent(touch);
    // A finger that hardly moved counts as a click even on a node that can be dragged, and
    // onMoveEnded_ then doesn't run.
    if (clickAble_ && stillClick_) {
        if (!gestureUsed_ && enabled_) {
            const int64_t now = QzUtils::millisecond();
            // The first click isn't held back to wait for a second. With a limit of 300 ms, clicks
            // at 1000, 1200 and 1400 give one click and two double clicks, since each one restarts
            // the measure.
            const bool single = now - lastClickTime_ > doubleClickSpeed_ || !onDoubleClick_;
            lastClickTime_ = now;
            if (onClick_ || onDoubleClick_) Input::get().answerTap();
            if (single)
                doEventClick(node, event);
            else
                doEventDblClick(node, event);
        }
    } else if (moveAble_) {
        doEventMoveEnded(node, event);
    }
    // Click and move callbacks run while the touch is still held; onTouchEnded_ runs after its
    // release.
    releaseTouch();
    doEventTouchEnded(node, event);
}

void QzBase::touchCancelled(const Touch& touch)
{
    Log::write(Log::Debug, "QzUtils", "touchCancelled: touch cancelled");
    QzTouchEvent event = newTouchEvent(touch);
    doEventTouchCancelled(nodeInstance(), event);
    // The ordinary end follows, so the look and the touch id are given back in one place.
    touchEnded(touch);
}

void QzBase::releaseTouch()
{
    // Another node may have taken the global id since, and its hold must not be cleared.
    if (globalMovingTouchId == trackedId_) globalMovingTouchId = -1;
    tracking_ = gestureUsed_ = false;
    trackedId_ = -1;
}

void QzBase::resetVariable()
{
    releaseTouch();
    gestureActive_ = false;
    fingerDistance_ = fingerAngle_ = 0;
}

void QzBase::endThisTouch(const Touch& touch)
{
    static unsigned counter;
    // From here on moves and the finger's own end are ignored. The scheduled step lifts the flag
    // just for its own call of touchEnded, then sets it again, so the real lift can't end the
    // touch twice. The next touchBegan clears it.
    endedByProgram_ = true;
    Scheduler::get().scheduleOnce({this, nodeInstance()}, "EndTouchId" + std::to_string(++counter),
                                  [this, touch](float) {
                                      endedByProgram_ = false;
                                      touchEnded(touch);
                                      endedByProgram_ = true;
                                  });
}

void QzBase::cancelThisTouch(const Touch&)
{
    // Unlike endThisTouch this works at once and runs none of the click, move or end callbacks.
    if (showsPressLook()) setEffect(selected_);
    endedByProgram_ = true;
    resetVariable();
}

QzTouchEvent QzBase::newTouchEvent(const Touch& touch)
{
    const Node* node = nodeInstance();
    const Vec2 inWorld = touch.location();
    const Vec2 inParent = node->parent() ? node->parent()->toNode(inWorld) : previousInParent_;
    const Vec2 fromStart = inWorld - startInWorld_;
    // Building an event also widens the recorded stray. It never shrinks within a touch: 30 units
    // up and back to 5 leaves 30.
    maxDistance_ = {std::max(maxDistance_.x, std::abs(fromStart.x)), std::max(maxDistance_.y, std::abs(fromStart.y))};
    return {
        .location = inParent,
        .moveFromStart = inParent - startInParent_,
        .worldMoveFromStart = fromStart,
        .worldMaxDistance = maxDistance_,
        .worldMoveFromLast = inWorld - previousInWorld_,
        .worldMoveFromTurn = inWorld - turnPoint_,
        .duration = QzUtils::millisecond() - touchStartTime_,
        .touch = touch,
        .owner = this,
    };
}

// --- two fingers ---

void QzBase::touchesBegan(const std::vector<Touch>& touches)
{
    // The second finger is chosen once per touch. Its id stays after the gesture ends, so no new
    // gesture starts until the first finger has begun a new touch.
    if (!tracking_ || !(zoomAble_ || rotateAble_) || secondFingerId_ != -1) return;
    const auto second = std::ranges::find_if(touches, [this](const Touch& t) { return t.id() != firstFingerId_; });
    if (second == touches.end()) return;
    secondFingerId_ = second->id();
    // gestureActive_ ends with the gesture, but gestureUsed_ lasts until the touch is released and
    // keeps it from becoming a click.
    gestureActive_ = gestureUsed_ = true;
    stillClick_ = false;

    Node* node = nodeInstance();
    const Size size = node->contentSize();
    // A node without width or height has no anchor to compute, as the size is the divisor below.
    if (!pivot_ || node->ignoresAnchor() || size.width == 0 || size.height == 0) return;
    // On a node of 200 by 100, fingers at (20, 30) and (80, 50) have their middle at (50, 40),
    // which makes the anchor (0.25, 0.4).
    const Vec2 middle = (node->toNode(previousInWorld_) + node->toNode(second->location())) * 0.5f;
    QzUtils::setNodeAnchorPoint2(node, {middle.x / size.width, middle.y / size.height});
}

void QzBase::touchesMoved(const std::vector<Touch>& touches)
{
    if (!tracking_ || !gestureActive_ || endedByProgram_) return;
    const auto second = std::ranges::find(touches, secondFingerId_, &Touch::id);
    if (second == touches.end()) return;
    const Vec2 between = second->location() - previousInWorld_;
    const double distance = between.length();
    // Zero means that nothing was measured yet, so the first move only sets the distance to
    // compare with.
    if (fingerDistance_ == 0) {
        fingerDistance_ = distance;
        return;
    }
    if (zoomAble_) zoomBy(distance);
    if (rotateAble_) {
        const double angle = QzUtils::twoPointDegreeNormal(between, {});
        if (fingerAngle_ != 0) {
            // Only the change of angle is applied, so the node doesn't jump when the gesture
            // starts. From 350 degrees, a change of -20 gives 370, which wraps to 10.
            float rotation = nodeInstance()->rotation() - static_cast<float>(angle - fingerAngle_);
            if (rotation > 360) rotation -= 360;
            if (rotation < 0) rotation += 360;
            nodeInstance()->setRotation(rotation);
        }
        fingerAngle_ = angle;
    }
    fingerDistance_ = distance;
}

void QzBase::zoomBy(double distance)
{
    Node* node = nodeInstance();
    // Spreading the fingers by 50 units in a window 1000 wide gives a factor of 1.1.
    const float factor = 1 + 2 * static_cast<float>(distance - fingerDistance_) / View::get().windowSize().width;
    const auto zoomed = [&](float scale) {
        scale *= factor;
        // The limits apply to the size alone, and the sign is put back, so a mirrored node at -1
        // grows to -1.1 and stays mirrored.
        return std::copysign(std::min(std::max(std::abs(scale), zoomMinScale_), zoomMaxScale_), scale);
    };
    node->setScale(zoomed(node->scaleX()), zoomed(node->scaleY()));
}

void QzBase::touchesEnded(const std::vector<Touch>&)
{
    gestureActive_ = false;
    fingerDistance_ = fingerAngle_ = 0;
}

void QzBase::touchesCancelled(const std::vector<Touch>& touches)
{
    Log::write(Log::Debug, "QzUtils", "touchesCancelled: touches cancelled");
    touchesEnded(touches);
}

// --- look ---

bool QzBase::showsPressLook() const
{
    // Colour and opacity settings alone don't bring a press look; it takes an effect flag or a
    // suffix for a way of touching that is switched on.
    return (clickAble_ && (clickEffect_ || selectedSuffix_)) || (moveAble_ && (moveEffect_ || selectedSuffix_));
}

void QzBase::setEffect(bool on)
{
    if (selectedSuffix_) {
        const Suffix look = *selectedSuffix_;
        if (on)
            loadSpriteTextureAddSuffix(look.suffix, look.replacement, look.async);
        else
            loadSpriteTextureRemoveSuffix(look.suffix, look.async);
    }
    // Switching off sets white and full opacity, not the values the node had before.
    if (effectColorEnabled_) setColorAndChildren(on ? effectColor_ : White);
    if (effectOpacityEnabled_) setOpacityAndChildren(on ? effectOpacity_ : 255);
}

void QzBase::setIsSelected(bool selected)
{
    // Remembered because a finished touch returns to this look, not always to the plain one.
    selected_ = selected;
    setEffect(selected);
    doEventSelected(nodeInstance(), selected);
}

void QzBase::setSelectedSpriteSuffix(const std::string& suffix, const char* replacement, bool async)
{
    if (!selectedSuffix_) selectedSuffix_ = Suffix{};
    selectedSuffix_->suffix = suffix;
    // A null replacement keeps the one set earlier.
    if (replacement) selectedSuffix_->replacement = replacement;
    selectedSuffix_->async = async;
}

void QzBase::setDisabledSpriteSuffix(const std::string& suffix, const std::string& replacement)
{
    disabledSuffix_ = Suffix{suffix, replacement};
}

void QzBase::noClickMoveEffect()
{
    // A selected suffix stays in force, so a node that has one still changes its texture when
    // pressed.
    clickEffect_ = moveEffect_ = effectColorEnabled_ = effectOpacityEnabled_ = false;
    effectColor_ = White;
    effectOpacity_ = 255;
}

void QzBase::defaultClickMoveEffect()
{
    clickEffect_ = moveEffect_ = effectColorEnabled_ = effectOpacityEnabled_ = true;
    effectColor_ = Gray;
    effectOpacity_ = 180;
}

// --- callbacks ---

bool QzBase::doEventTouchAble(Node* node, QzTouchEvent& event)
{
    // Runs on a copy, so the callback may replace itself. Without a callback the answer is yes.
    const TouchQuestion callback = onTouchAble_;
    return !callback || callback(node, event);
}

bool QzBase::doEventWillMoveTo(Node* node, QzTouchEvent& event)
{
    const TouchQuestion callback = onWillMoveTo_;
    return !callback || callback(node, event);
}

namespace {

// A callback may replace itself, so it runs on a copy.
void run(QzBase::TouchCallback callback, Node* node, QzTouchEvent& event)
{
    if (callback) callback(node, event);
}

} // namespace

void QzBase::doEventClick(Node* node, QzTouchEvent& event) { run(onClick_, node, event); }
void QzBase::doEventDblClick(Node* node, QzTouchEvent& event) { run(onDoubleClick_, node, event); }
void QzBase::doEventMoving(Node* node, QzTouchEvent& event) { run(onMoving_, node, event); }
void QzBase::doEventMoveEnded(Node* node, QzTouchEvent& event) { run(onMoveEnded_, node, event); }
void QzBase::doEventTouchEnded(Node* node, QzTouchEvent& event) { run(onTouchEnded_, node, event); }
void QzBase::doEventTouchCancelled(Node* node, QzTouchEvent& event) { run(onTouchCancelled_, node, event); }

void QzBase::click()
{
    // No finger is involved, so only the owner is filled in, and neither enabled_ nor clickAble_
    // is asked.
    QzTouchEvent event{.owner = this};
    run(onClick_, nodeInstance(), event);
}

void QzBase::doEventSelected(Node* node, bool selected)
{
    if (const auto callback = onSelected_) callback(node, selected);
}
