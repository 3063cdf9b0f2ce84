#include "Classes/common/guides/GuideView.h"

#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TouchCatcher.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "engine/nodes/RenderTarget.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSkeletonAnimation.h"

#include <algorithm>
#include <cmath>

namespace {

enum { PassesThrough = 1 };     // "clickType"
enum { FloatingNote = 1 };      // "noteType"
enum { Finger = 1, Frame = 2 }; // "haveHand"
constexpr float AroundTarget = 10;
constexpr int CommentStyle = 503, WeakZ = 2000;
constexpr int Patience = 5; // seconds, with a target that can't be reached
constexpr BlendFunc Erases{0, 771};
constexpr float MaskFade = 0.15f;

Rect window() { return {{}, View::get().windowSize()}; }

// The darkness around the targets of a scene. It is as large as the window, so all steps take the same one, and it
// stays while one follows the other.
RenderTarget* maskOf(Node* scene)
{
    constexpr char Name[] = "guide_mask";
    if (Node* mask = scene->childByName(Name)) return dynamic_cast<RenderTarget*>(mask);
    const Size size = window().size();
    auto* mask =
        engine::create<RenderTarget>(static_cast<int>(std::ceil(size.width)), static_cast<int>(std::ceil(size.height)));
    mask->setName(Name);
    mask->setPosition(window().center());
    mask->setOpacity(0);
    scene->addChild(mask, guides::ZOrder - 1);
    return mask;
}

void showFingerSprite(Node* view, Vec2 point, int rotation)
{
    QzSkeletonAnimation* finger = QzSkeletonAnimation::createWithFile("game/skeleton/UI_Hint_Hand/UI_Hint_Hand");
    if (!finger) return;
    finger->setName("guide_finger");
    finger->setPosition(point);
    finger->setRotation(static_cast<float>(rotation));
    finger->playAnimation("Hint", true);
    view->addChild(finger);
}

} // namespace

bool GuideView::init(QzBase* target, const GuideStep& step, std::function<void()> onClick)
{
    if (!QzLayer::init()) return false;
    step_ = step;
    hasTarget_ = target != nullptr;
    if (target) target_ = target->nodeInstance();
    onClick_ = std::move(onClick);
    shownTime_ = ScheduleManager::getServerTime();

    setCustomizeTouchRect(window(), false);
    setClickAble(true);
    noClickMoveEffect();
    setTouchSwallowsTouches(step.isSwallowsTouches);
    guides::holdBackKey(this);
    scheduleUpdate();

    if (step.delayTime.empty()) {
        display();
        return true;
    }
    runActionDelay(std::strtof(step.delayTime.c_str(), nullptr), [this] {
        const Ref<GuideView> alive = this;
        if (step_.callFunc == "emptyStep")
            GuideModel::getInstance()->completeStep();
        else if (!hasTarget_ || this->target())
            display();
    });
    return true;
}

QzBase* GuideView::target() const { return target_ && target_->isRunning() ? convertToQzBase(target_) : nullptr; }

// Lists are built anew at any time. The step looks for its target again, or waits for it.
void GuideView::update(float)
{
    if (!hasTarget_ || target()) return;
    const Ref<GuideView> alive = this;
    removeFromParent();
    GuideModel::getInstance()->find();
}

void GuideView::onLeave()
{
    if (mask_) mask_->runAction(act::sequence({act::fadeOut(MaskFade), act::hide()}));
    GuideModel::getInstance()->onViewGone(this);
    QzLayer::onLeave();
}

// --- what it shows ---

Vec2 GuideView::spot() const
{
    const Vec2 offset{static_cast<float>(step_.targetPosX), static_cast<float>(step_.targetPosY)};
    return offset == Vec2{} ? focus_.center() : window().center() + offset;
}

void GuideView::display()
{
    isDisplayed_ = true;
    focus_ = window();
    if (hasTarget_) {
        const Rect box = guides::boxOf(target());
        focus_ = {box.x - AroundTarget, box.y - AroundTarget, box.width + 2 * AroundTarget,
                  box.height + 2 * AroundTarget};
    }
    if (step_.clickType == PassesThrough)
        setCustomizeHollowTouchRect(focus_);
    else
        setOnClick([this](Node*, QzTouchEvent& event) { onTap(event.touch); });

    if (hasTarget_) addMask(); // or else there would be nothing left of it
    if (!step_.note.empty()) addComment();
    if (step_.haveHand == Finger) showFingerSprite(this, spot(), step_.fingerRotate);
    if (step_.haveHand == Frame)
        addChild(guides::createFocusFrame({spot() - Vec2{focus_.width, focus_.height} / 2, focus_.size()}));
}

void GuideView::addMask()
{
    RenderTarget* mask = maskOf(PBase::getInstance());
    auto* hole = engine::create<NineSlice>("game/ui/system/guide/guide_mask.png", Rect(14, 14, 4, 4));
    if (!mask || !hole) return;
    hole->setAnchor(0, 0);
    hole->setPosition(focus_.origin());
    hole->setContentSize(focus_.size());
    hole->setBlendFunc(Erases);
    mask->begin({0, 0, 0, static_cast<uint8_t>(std::clamp(step_.transparency, 0, 100) * 255 / 100)});
    mask->drawNode(hole);
    mask->end();
    mask_ = mask;
    mask_->stopAllActions();
    mask_->runAction(act::sequence({act::show(), act::fadeIn(MaskFade)}));
}

void GuideView::addComment()
{
    using guides::Comment;
    const bool floats = step_.noteType == FloatingNote;
    auto* comment = engine::create<Comment>(floats ? Comment::Floating : Comment::Bottom, step_.notePic, CommentStyle);
    comment->setText(TextHelper::translateEntryById(step_.note));
    if (floats) {
        Vec2 place = spot() + Vec2{static_cast<float>(step_.notePosX), static_cast<float>(step_.notePosY)};
        // A framed panel may be as tall as the screen allows; what belongs above it stays there.
        if (step_.haveHand == Frame && step_.notePosY > 0)
            place.y = std::max(place.y, focus_.top() + comment->boundingBox().height / 2);
        comment->floatAt(place);
    }
    addChild(comment);
}

// --- taps ---

void GuideView::onTap(const Touch& touch)
{
    // The cover lies below the mask, and must hold back what is passed on from above it as well.
    const PBase* scene = PBase::getInstance();
    if ((scene && scene->isCovered()) || !QzUtils::canClick("GUIDEMASK", 500)) return;
    if (step_.haveHand == Frame || !step_.isSwallowsTouches) return completeSoon(false);
    // Some icons stand for the card on which they lie.
    if (focus_.contains(touch.location()) || (target() && target()->containsTouchLocation(touch)))
        return completeSoon(true);

    const int now = ScheduleManager::getServerTime();
    if (now - shownTime_ <= Patience || !target() || window().contains(guides::boxOf(target()).center())) return;
    shownTime_ = now;
    completeSoon(false);
}

void GuideView::completeSoon(bool withAction)
{
    const auto complete = [this, withAction](float) {
        if (hasTarget_ && !target()) return;
        const Ref<GuideView> alive = this;
        if (withAction && onClick_)
            onClick_();
        else if (withAction && hasTarget_)
            guides::press(target(), spot());
        GuideModel::getInstance()->completeStep(step_.Key);
        // The mask of a next step would take it, too.
        PBase* scene = PBase::getInstance();
        if (scene && step_.isSwallowsTouches && !GuideModel::getInstance()->strongView)
            catchSecondTap(scene, guides::ZOrder, 0.3f);
    };
    scheduleOnce("GUIDE", complete, 0);
}

// --- the hint ---

bool GuideWeakView::init(QzBase* target, const GuideWeak& hint)
{
    if (!QzLayer::init()) return false;
    Node* node = target->nodeInstance();
    setName("guide_hint");
    setContentSize(node->contentSize());
    showFingerSprite(this, node->toNode(guides::boxOf(target).center()), hint.fingerRotate);
    setVisible(hint.delayShow == 0);
    node->addChild(this, WeakZ);
    return true;
}

// A layer takes touches wherever its children are; the finger must not widen its target.
Rect GuideWeakView::getContentRectInWorld() { return getSelfRectInWorld(); }

void GuideWeakView::onLeave()
{
    GuideModel* model = GuideModel::getInstance();
    if (model->weakView == this) model->weakView = nullptr;
    QzLayer::onLeave();
}
