#pragma once

#include "engine/core/Touch.h"
#include "engine/nodes/Node.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

using namespace engine;

class QzBase;
namespace engine {
class EventListener;
}

// What a touch callback receives. Valid during the callback only.
struct QzTouchEvent {
    // In the parent's space. During a drag it is the proposed position, then the new one; a will-move callback may
    // change it.
    Vec2 location;
    Vec2 moveFromStart;
    Vec2 worldMoveFromStart;
    // Largest distance from the start on each axis so far.
    Vec2 worldMaxDistance;
    Vec2 worldMoveFromLast;
    // From where the drag last changed its direction.
    Vec2 worldMoveFromTurn;
    int64_t duration = 0; // milliseconds since the touch began
    Touch touch;
    QzBase* owner = nullptr;

    bool isClick() const;
    void setIsClick(bool click);

    // Swipes: more than `least` along the axis, never `stray` or more across it, slope above slope / stray.
    bool isDragOutLeft(float slope, float stray, float least) const;
    bool isDragOutRight(float slope, float stray, float least) const;
    bool isDragOutLeftRight(float slope, float stray, float least) const;
    bool isDragOutUpDown(float slope, float stray, float least) const;

    // Nothing in the game calls these.
    bool isDragOutUp(float slope, float stray, float least) const;
    bool isDragOutDown(float slope, float stray, float least) const;
    bool isDragOut(float slope, float stray, float least) const;
};

// What makes a node answer to fingers: click, double click, drag, two-finger zoom and turn, the look while pressed,
// selected, disabled or grey; beside it a box of ready-made actions, saved properties and cloning. A framework node is
// an engine node and a QzBase. Its abstract operations are those that depend on the kind of node.
class QzBase {
public:
    using TouchCallback = std::function<void(Node*, QzTouchEvent&)>;
    using TouchQuestion = std::function<bool(Node*, QzTouchEvent&)>;
    enum NodeKind { OtherNode, SpriteNode, LayerNode, SkeletonNodeKind, ModelNode };

    QzBase();
    virtual ~QzBase();
    QzBase(const QzBase&) = delete;
    QzBase& operator=(const QzBase&) = delete;

    Node* nodeInstance() const;
    // Null for a node without the mixin, and for null.
    static QzBase* convertToQzBase(const Node* node);
    static int nodeQzInstanceType(const Node* node);
    int getQzInstanceType() const { return nodeQzInstanceType(nodeInstance()); }

    // The touch that a framework node accepted last and still follows, else -1.
    static int globalMovingTouchId;

    // --- what it reacts to ---
    void setOnTouchAble(TouchQuestion callback) { onTouchAble_ = std::move(callback); }
    // Click and double click make the node clickable, the three of a drag make it movable.
    void setOnClick(TouchCallback callback);
    void setOnDoubleClick(TouchCallback callback);
    void setOnWillMoveTo(TouchQuestion callback);
    void setOnMoving(TouchCallback callback);
    void setOnMoveEnded(TouchCallback callback);
    void setOnTouchEnded(TouchCallback callback) { onTouchEnded_ = std::move(callback); }
    void setOnTouchCancelled(TouchCallback callback) { onTouchCancelled_ = std::move(callback); }

    bool hasOnClick() const { return static_cast<bool>(onClick_); }
    // Runs the click callback without a touch, as the back key does: no press look, no sound.
    void click();

    void setClickAble(bool able);
    void setMoveAble(bool able);

    // Nothing in the game calls these.
    void setOnSelected(std::function<void(Node*, bool)> callback) { onSelected_ = std::move(callback); }
    bool isClickAble() const { return clickAble_; }
    bool isMoveAble() const { return moveAble_; }
    // With `pivot`, the node turns and grows between the fingers.
    void setZoomAble(bool able, bool pivot);
    bool isZoomAble() const { return zoomAble_; }
    void setRotateAble(bool able, bool pivot);
    bool isRotateAble() const { return rotateAble_; }

    // --- touch settings ---
    void setTouchSwallowsTouches(bool swallow);
    // 0 = by what the player sees on top.
    void setTouchPriority(int priority);
    int getTouchPriority() const { return priority_; }
    // Off: the program adds and removes the listeners itself.
    void setAutoRegisterTouchEventListener(bool on, bool withChildren);
    void setInvisibleTouchAble(bool able) { invisibleTouchAble_ = able; }
    void setRelativeMove(bool relative) { relativeMove_ = relative; }
    void setHorizontalMove(bool able) { horizontalMove_ = able; }
    void setVerticalMove(bool able) { verticalMove_ = able; }
    // Drags stay inside; in the parent's space. Without width or height there is no limit.
    void setMoveAbleRect(const Rect& rect) { moveAbleRect_ = rect; }
    const Rect& getMoveAbleRect() const { return moveAbleRect_; }
    // Replaces the content rectangle as the area that takes touches; in node space or in world space.
    void setCustomizeTouchRect(const Rect& rect, bool inNodeSpace);
    void setCustomizeHollowTouchRect(const Rect& rect) { hollowRect_ = rect; }

    // Nothing in the game calls these.
    bool isTouchSwallowsTouches() const { return swallows_; }
    void setTouchOneNodeOnce(bool once) { oneNodeOnce_ = once; }
    bool getTouchOneNodeOnce() const { return oneNodeOnce_; }
    void setDoubleClickSpeed(int64_t milliseconds) { doubleClickSpeed_ = milliseconds; }
    int64_t getDoubleClickSpeed() const { return doubleClickSpeed_; }
    bool getHorizontalMove() const { return horizontalMove_; }
    bool getVerticalMove() const { return verticalMove_; }
    void setZoomMinScale(float scale) { zoomMinScale_ = scale; }
    float getZoomMinScale() const { return zoomMinScale_; }
    void setZoomMaxScale(float scale) { zoomMaxScale_ = scale; }
    float getZoomMaxScale() const { return zoomMaxScale_; }
    Rect getCustomizeTouchRect() const { return customRect_.value_or(Rect()); }
    void cancelCustomizeTouchRect() { customRect_.reset(); }
    Rect getCustomizeHollowTouchRect() const { return hollowRect_.value_or(Rect()); }
    void cancelCustomizeHollowTouchRect() { hollowRect_.reset(); }

    // --- look while pressed and selected ---
    void setMoveEffect(bool on) { moveEffect_ = on; }
    void setEffectColor(Color3 color) { effectColor_ = color; }
    void setEffectOpacity(uint8_t opacity) { effectOpacity_ = opacity; }
    void noClickMoveEffect();
    void defaultClickMoveEffect();
    // The picture whose name has the suffix (and replacement) before its ending; "|" means the whole other file
    // `replacement`. Null keeps the replacement set before.
    void setSelectedSpriteSuffix(const std::string& suffix, const char* replacement, bool async);
    void setSelectedFileName(const std::string& file) { setSelectedSpriteSuffix("|", file.c_str(), false); }
    void setNormalFileName(const std::string& file) { normalFile_ = file; }
    const std::string& getNormalFileName() const { return normalFile_; }
    void setDisabledSpriteSuffix(const std::string& suffix, const std::string& replacement);
    void setDisabledFileName(const std::string& file) { setDisabledSpriteSuffix("|", file); }
    void setIsSelected(bool selected);
    bool isSelected() const { return selected_; }
    void setEffect(bool on);
    virtual void setOpacityAndChildren(uint8_t opacity);
    virtual void setColorAndChildren(Color3 color);

    // Nothing in the game calls these.
    void setClickEffect(bool on) { clickEffect_ = on; }
    bool getClickEffect() const { return clickEffect_; }
    bool getMoveEffect() const { return moveEffect_; }
    void setEffectColorEnabled(bool on) { effectColorEnabled_ = on; }
    bool getEffectColorEnabled() const { return effectColorEnabled_; }
    Color3 getEffectColor() const { return effectColor_; }
    void setEffectOpacityEnabled(bool on) { effectOpacityEnabled_ = on; }
    bool getEffectOpacityEnabled() const { return effectOpacityEnabled_; }
    uint8_t getEffectOpacity() const { return effectOpacity_; }

    // --- the present touch ---
    // The normal end of the touch, click included, comes with the next frame.
    void endThisTouch(const Touch& touch);
    void setIsClick(bool click) { stillClick_ = click; }
    bool isClick() const { return stillClick_; }
    void resetVariable();

    // No callback runs any more.
    // Nothing in the game calls this.
    void cancelThisTouch(const Touch& touch);

    // --- listeners ---
    virtual void doOnEnter();
    virtual void doOnExit();
    virtual void autoAddTouchEventListener();
    virtual void addTouchEventListener(bool oneFinger, bool multiFinger);
    virtual void removeTouchEventListener();
    virtual bool containsTouchLocation(const Touch& touch);
    virtual bool touchBegan(const Touch& touch);
    virtual void touchMoved(const Touch& touch);
    virtual void touchEnded(const Touch& touch);
    virtual void touchCancelled(const Touch& touch);
    virtual void touchesBegan(const std::vector<Touch>& touches);
    virtual void touchesMoved(const std::vector<Touch>& touches);
    virtual void touchesEnded(const std::vector<Touch>& touches);
    virtual void touchesCancelled(const std::vector<Touch>& touches);

    // --- enabled and grey ---
    virtual void setEnabled(bool enabled, bool withChildren);
    void setEnabled(bool enabled) { setEnabled(enabled, false); }
    bool isEnabled() const { return enabled_; }
    void saveCurrentEnabled(bool withChildren);
    void restoreSavedEnabled(bool withChildren);
    virtual void setGrayEnabled(bool gray, bool withChildren = true);
    bool isGrayEnabled() const { return gray_; }

    // Nothing in the game calls these.
    void setSavedEnabled(bool enabled, bool withChildren);
    bool getSavedEnabled() const { return savedEnabled_; }

    // --- ready-made actions ---
    void runActionMoveTo(float duration, Vec2 target, float delay = 0);
    void runActionDelayRemoveSelf(float delay);
    void runActionDelay(float delay, std::function<void()> done);
    // Opacity -1 starts at 0 and returns to the present value, -2 to the saved one. `depth` says how many levels of
    // children are shown as well.
    void runActionFadeTo(float duration, int opacity, float delay, bool show, int depth, bool stopActions);
    void runActionFadeIn(float duration, float delay = 0, bool show = false, int depth = 0, bool stopActions = false);
    void runActionFadeInSavedOpacity(float duration, float delay, bool show, int depth, bool stopActions);
    void runActionFadeOut(float duration, float delay = 0, bool hide = false, int depth = 0, bool stopActions = false);

    // Nothing in the game calls these.
    void runActionRepeat(float interval, unsigned times, std::function<void()> tick);
    void runActionRepeatForever(float interval, std::function<void()> tick);
    void runActionFadeInCurrentOpacity(float duration, float delay, bool show, int depth, bool stopActions);
    // From hidden at an offset to its place.
    void runActionMoveIn(float duration, Vec2 offset, float delay = 0);
    // To an offset, then hidden at its former place.
    void runActionMoveOut(float duration, Vec2 offset, float delay = 0);

    // --- saved properties; restoring with a duration animates ---
    void saveCurrentProperties();
    void saveCurrentPosition();
    void restoreSavedPosition(float duration = 0);
    void restoreSavedPosition(float duration, bool enabledBefore, bool enabledAfter, bool withChildren, float delay,
                              std::function<void()> done);
    Vec2 getSavedPosition() const { return saved_.position; }
    void saveCurrentScale();
    float getSavedScale() const { return saved_.scale.x; }
    float getSavedScaleX() const { return saved_.scale.x; }
    float getSavedScaleY() const { return saved_.scale.y; }
    void saveCurrentZOrder();
    void saveCurrentRotation();
    void restoreSavedRotation(float duration = 0);
    float getSavedRotation() const { return saved_.rotation; }
    void saveCurrentVisible();
    void restoreSavedVisible();
    void saveCurrentOpacity();

    // Nothing in the game calls these.
    void setSavedPosition(Vec2 position) { saved_.position = position; }
    void restoreSavedScale(float duration = 0);
    void setSavedScaleX(float scale) { saved_.scale.x = scale; }
    void setSavedScaleY(float scale) { saved_.scale.y = scale; }
    void restoreSavedZOrder();
    void setSavedZOrder(int z) { saved_.zOrder = z; }
    int getSavedZOrder() const { return saved_.zOrder; }
    void setSavedRotation(float rotation) { saved_.rotation = rotation; }
    void setSavedVisible(bool visible) { saved_.visible = visible; }
    bool getSavedVisible() const { return saved_.visible; }
    void restoreSavedOpacity(float duration = 0);
    void setSavedOpacity(uint8_t opacity) { saved_.opacity = opacity; }
    uint8_t getSavedOpacity() const { return saved_.opacity; }

    // --- following and places ---
    // Every frame, until null is followed or the followed node dies.
    void followNode(Node* node, Vec2 offset, bool followScale, bool followRotation);
    Vec2 getPositionWorld() const;
    void setPositionWorld(Vec2 world);
    Vec2 getPositionInNode(Node* node) const;
    Vec2 getPositionFromNode(Node* node) const;
    Vec2 getScaleInNode(Node* node) const;
    // The scale that makes this node look as large as the other.
    Vec2 getScaleFromNode(Node* node) const;
    float getRotationInNode(Node* node) const { return getRotationInNodeXY(node).x; }
    Vec2 getRotationInNodeXY(Node* node) const;
    Vec2 getRotationFromNodeXY(Node* node) const;

    // Nothing in the game calls these.
    Node* getFollowingNode() const { return followed_; }
    void setPositionFromNode(Node* other);
    float getRotationFromNode(Node* node) const { return getRotationFromNodeXY(node).x; }

    // --- user data ---
    void setUserTag(float tag) { userTag_ = tag; }
    float getUserTag() const { return userTag_; }
    void setUserString(std::string text) { userString_ = std::move(text); }
    const std::string& getUserString() const { return userString_; }
    int getAnimationActionTag() const { return animationActionTag_; }
    void setAnimationActionTag(int tag) { animationActionTag_ = tag; }

    // Nothing in the game calls these.
    void setUserRef(Object* object) { userRef_ = object; }
    Object* getUserRef() const { return userRef_; }

    // --- cloning ---
    // `withTouch` copies callbacks and touch settings, `cloneOthers` copies plain engine children, too.
    virtual QzBase* clone(bool withTouch, bool cloneOthers) = 0;
    static constexpr int OwnZOrder = -99999;
    static void copyProperties(QzBase* source, QzBase* target, bool withTouch);
    static void cloneSubNodes(Node* source, Node* target, bool withTouch, bool cloneOthers);

    // The clone, placed in `parent` so that it looks exactly like this node.
    // Nothing in the game calls this.
    QzBase* cloneToNode(Node* parent, int zOrder, bool withTouch, bool cloneOthers);

    // --- by kind of node; the first four are for nodes with pictures ---
    virtual void loadSpriteTexture(bool) {}
    // A file's name would be taken for `true`.
    void loadSpriteTexture(const char*) = delete;
    virtual void unloadSpriteTexture() {}
    virtual void loadSpriteTextureAddSuffix(const std::string&, const std::string&, bool) {}
    virtual void loadSpriteTextureRemoveSuffix(const std::string&, bool) {}
    virtual Size getContentScaleSize() = 0;
    virtual Rect getContentRectInWorld() = 0;
    virtual Rect getContentRectInNode() = 0;

protected:
    virtual bool doEventTouchAble(Node* node, QzTouchEvent& event);
    virtual void doEventClick(Node* node, QzTouchEvent& event);
    virtual void doEventDblClick(Node* node, QzTouchEvent& event);
    virtual bool doEventWillMoveTo(Node* node, QzTouchEvent& event);
    virtual void doEventMoving(Node* node, QzTouchEvent& event);
    virtual void doEventMoveEnded(Node* node, QzTouchEvent& event);
    virtual void doEventSelected(Node* node, bool selected);
    virtual void doEventTouchEnded(Node* node, QzTouchEvent& event);
    virtual void doEventTouchCancelled(Node* node, QzTouchEvent& event);

    struct Suffix {
        std::string suffix, replacement;
        bool async = false;
    };
    std::optional<Suffix> selectedSuffix_, disabledSuffix_;

private:
    QzTouchEvent newTouchEvent(const Touch& touch);
    bool showsPressLook() const;
    void releaseTouch();
    void drag(const Touch& touch, Vec2 inParent, bool& skipLook);
    void zoomBy(double distance);
    void follow();
    template <class Function>
    void forEachQzChild(Function function) const;

    // settings
    bool clickAble_ = false, moveAble_ = false, zoomAble_ = false, rotateAble_ = false, pivot_ = false;
    bool swallows_ = true, oneNodeOnce_ = true, autoRegister_ = true, enabled_ = true, invisibleTouchAble_ = false;
    bool relativeMove_ = true, horizontalMove_ = true, verticalMove_ = true;
    bool clickEffect_ = true, moveEffect_ = true, effectColorEnabled_ = true, effectOpacityEnabled_ = true;
    bool gray_ = false, savedEnabled_ = true;
    int priority_ = 0;
    int64_t doubleClickSpeed_ = 250;
    Rect moveAbleRect_;
    float zoomMinScale_ = 0.5f, zoomMaxScale_ = 2;
    std::optional<Rect> customRect_, hollowRect_;
    bool customRectInNode_ = true;
    Color3 effectColor_ = Gray;
    uint8_t effectOpacity_ = 200;
    std::string normalFile_;

    // the present touch
    bool tracking_ = false, gestureActive_ = false, gestureUsed_ = false, stillClick_ = false, selected_ = false;
    bool endedByProgram_ = false, firstMove_ = false, rightwards_ = false, upwards_ = false;
    int trackedId_ = -1, firstFingerId_ = -1, secondFingerId_ = -1;
    Vec2 startPosition_, startInParent_, startInWorld_, previousInParent_, previousInWorld_, turnPoint_, maxDistance_;
    int64_t touchStartTime_ = 0, lastClickTime_ = 0;
    double fingerDistance_ = 0, fingerAngle_ = 0;

    TouchQuestion onTouchAble_, onWillMoveTo_;
    TouchCallback onClick_, onDoubleClick_, onMoving_, onMoveEnded_, onTouchEnded_, onTouchCancelled_;
    std::function<void(Node*, bool)> onSelected_;
    Ref<TouchListener> touchListener_;
    Ref<TouchesListener> touchesListener_;
    Ref<EventListener> advertisementListener_;

    struct {
        Vec2 position, scale{1, 1};
        int zOrder = 0;
        float rotation = 0;
        bool visible = true;
        uint8_t opacity = 255;
    } saved_;
    Weak<Node> followed_;
    Vec2 followOffset_;
    bool followScale_ = false, followRotation_ = false;
    float userTag_ = -1;
    std::string userString_;
    Ref<Object> userRef_;
    int animationActionTag_ = 0;
};
