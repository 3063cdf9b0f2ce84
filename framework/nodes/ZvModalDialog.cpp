/*
 * Wraps a content node in a layer as large as the window and takes it through showing and closing.
 * The content rests, with everything enabled in it noted and switched off, from init until show
 * wakes it, and again from close on. That disabled state is also what makes a second close do
 * nothing. The mask fade, the content's animation and the delayed hiding run side by side as
 * separate actions. Back key and outside taps can both end in invokeOrClose.
 */
#include "framework/nodes/ZvModalDialog.h"

#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int BackKeyZ = -1, MaskZ = 1, ContentZ = 100;
// The dialog disappears after its close animation, and is removed once that is sure to be over.
constexpr float HideDelay = 0.6f, RemoveDelay = 0.7f;

} // namespace

ZvModalDialog::ZvModalDialog() = default;
ZvModalDialog::~ZvModalDialog() = default;

ZvModalDialog* ZvModalDialog::create(QzBase* content, bool removeOnClose)
{
    return engine::create<ZvModalDialog>(content, removeOnClose);
}

bool ZvModalDialog::init(QzBase* content, bool removeOnClose)
{
    removesOnClose_ = removeOnClose;
    setVisible(false);
    setClickAble(true);
    noClickMoveEffect();
    setCustomizeTouchRect({{}, View::get().windowSize()}, false);

    mask_ = engine::create<ColorLayer>(Color4(0, 0, 0, 0));
    addChild(mask_, MaskZ);

    contentNode_ = content->nodeInstance();
    // The animations change scale and opacity and find their way back by these saved values, so
    // they are saved before the first show.
    content->saveCurrentScale();
    content->saveCurrentPosition();
    content->saveCurrentRotation();
    content->saveCurrentOpacity();
    content->setClickAble(true);
    content->noClickMoveEffect();
    content->setTouchSwallowsTouches(true);
    rest();
    addChild(contentNode_, ContentZ);
    setKeyEscapeClose(true);
    return true;
}

void ZvModalDialog::setOnClickOutside(TouchCallback callback)
{
    setOnClick(std::move(callback));
    setClickAble(true); // also without a callback no touch passes
}

void ZvModalDialog::setClickOutsideClose(bool closes)
{
    if (closes)
        setOnClick([this](Node*, QzTouchEvent&) { invokeOrClose(); });
    else
        setOnClickOutside({});
}

void ZvModalDialog::setKeyEscapeClose(bool closes)
{
    if (closes == static_cast<bool>(backKey_)) return;
    if (closes) {
        backKey_ = ZvToolbar::createBackKey([this] { invokeOrClose(); });
        addChild(backKey_, BackKeyZ);
    } else {
        backKey_->removeFromParent();
        backKey_ = nullptr;
    }
}

// --- resting ---

void ZvModalDialog::rest()
{
    // Only nodes enabled now are noted, so those that were disabled before stay so after wake. The
    // walk doesn't go below a child that is no QzBase. The references are weak, since a node may
    // be gone by the next show.
    const std::function<void(Node*)> note = [&](Node* node) {
        const QzBase* base = convertToQzBase(node);
        if (!base) return;
        if (base->isEnabled()) enabled_.emplace_back(node);
        for (const Ref<Node>& child : node->children()) note(child);
    };
    note(contentNode_);
    content()->setEnabled(false, true);
}

void ZvModalDialog::wake()
{
    // The exchange empties the list, so the next rest starts afresh.
    for (const Weak<Node>& node : std::exchange(enabled_, {}))
        if (node) convertToQzBase(node)->setEnabled(true);
}

// --- showing ---

void ZvModalDialog::show(int type)
{
    // A closing dialog stays visible until doCloseHide hides it, so a show during that time is
    // ignored too.
    if (isVisible()) return;
    showType_ = type;
    shown_ = false;
    contentNode_->setVisible(false);
    wake();
    setVisible(true);

    // The window as the mask sees it; its origin is how far the mask is off. An origin of (-40,
    // -20) moves the mask by just that, and one of (0, 0) leaves it in place.
    const Rect window = mask_->toWorldTransform().inverse().apply(Rect({}, View::get().windowSize()));
    mask_->setContentSize(window.size());
    mask_->setPosition(mask_->position() + window.origin());
    doShowMaskLayer();
    doShowAnimation(type);
}

void ZvModalDialog::fadeMask(uint8_t opacity)
{
    // Otherwise a fade still running from show would go on against the one from close.
    mask_->stopAllActions();
    mask_->runAction(act::fadeTo(maskDuration_, opacity));
}

void ZvModalDialog::doShowMaskLayer() { fadeMask(maskOpacity_); }
void ZvModalDialog::doHideMaskLayer() { fadeMask(0); }

void ZvModalDialog::doShowAnimation(int type)
{
    const float scale = content()->getSavedScale();
    contentNode_->stopAllActions();
    contentNode_->setScale(scale * 0.5f);
    // For other types the content stays hidden, as show left it, and onDialogShown isn't called; a
    // subclass has to see to both.
    if (type != Pop && type != BackOut) return;

    // At a saved scale of 1, Pop goes from 0.5 to 1.2, 0.8 and 1 in 0.4 seconds.
    Action* grow = type == Pop ? act::sequence({act::scaleTo(0.2f, scale * 1.2f), act::scaleTo(0.1f, scale * 0.8f),
                                                act::scaleTo(0.1f, scale)})
                               : act::ease(act::scaleTo(0.5f, scale), Easing::BackOut);
    content()->runActionFadeInSavedOpacity(0.3f, 0, true, 0, false);
    contentNode_->runAction(act::sequence({act::show(), grow, act::call([this] { onDialogShown(); })}));
}

void ZvModalDialog::onDialogShown()
{
    shown_ = true;
    // Called through a copy, so that the callback may set another one while it runs.
    if (const Callback callback = onShown_) callback(this);
}

// --- closing ---

void ZvModalDialog::close(int type)
{
    if (!contentNode_ || !content()->isEnabled()) return;
    // The close callback may drop the last other reference to the dialog, which is still needed
    // below.
    const Ref<Node> held(this);
    // Comes before the callback, so that a close called from there returns at once.
    rest();
    // Has to come before doCloseHide, whose actions run on the dialog itself and would be stopped
    // too.
    stopAllActions();
    doHideMaskLayer();
    doEventClosed();
    doCloseHide();
    doCloseAnimation(type == ShowType ? showType_ : type);
}

void ZvModalDialog::doEventClosed()
{
    if (const Callback callback = onClose_) callback(this);
}

void ZvModalDialog::doCloseHide()
{
    // Pop closes in 0.4 seconds and BackOut in 0.5, both within HideDelay; a longer animation in a
    // subclass would be cut off.
    runAction(act::sequence({act::delay(HideDelay), act::hide()}));
    if (removesOnClose_) runAction(act::sequence({act::delay(RemoveDelay), act::removeSelf()}));
}

void ZvModalDialog::doCloseAnimation(int type)
{
    const float scale = content()->getSavedScale();
    contentNode_->stopAllActions();
    if (type == Pop) {
        content()->runActionFadeOut(0.2f, 0.2f);
        contentNode_->runAction(
            act::sequence({act::scaleTo(0.2f, scale * 1.3f), act::scaleTo(0.2f, scale * 0.1f), act::hide()}));
    } else if (type == BackOut) {
        content()->runActionFadeOut(0.5f);
        contentNode_->runAction(act::sequence({act::ease(act::scaleTo(0.5f, 0.5f), Easing::BackIn), act::hide()}));
    }
}

void ZvModalDialog::invokeOrClose()
{
    Node* button = nullptr;
    for (const int tag : {ZvToolbar::CloseButton, ZvToolbar::NoButton})
        if (!button) button = QzUtils::findChildByTag(contentNode_, tag);
    QzBase* base = convertToQzBase(button);
    // A button without a click handler counts as none. One with a handler that is disabled or
    // hidden blocks the request: nothing is pressed and nothing closes.
    if (!base || !base->hasOnClick()) return close();
    if (base->isEnabled() && QzUtils::isVisibleInParent(button)) base->click();
}

bool ZvModalDialog::touchBegan(const Touch& touch)
{
    if (!isVisible() || !isEnabled()) return false;
    const bool inside = content()->containsTouchLocation(touch);
    // Refused here, so that the touch is left to the content.
    if (inside && content()->isEnabled() && contentNode_->isVisible()) return false;
    if (!QzLayer::touchBegan(touch)) return false;
    // A content that comes or goes takes no touch; the dialog keeps it from what lies behind.
    if (inside) setIsClick(false);
    return true;
}
