/*
 * Shows two dressed figures side by side and swaps them for the next two with a slide. init() has
 * to come first, as it fills the scene and the looks the other methods use. show() covers the
 * scene, waits for the pictures and slides both sides, and likes count only once the pair stands.
 */
#include "events/contests/voting/LookPair.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "engine/animation/Action.h"
#include "events/contests/ContestPieces.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr float SlideTime = 0.25f, SlideWay = 300;
constexpr int Behind = 99, InFront = 100;

} // namespace

void LookPair::init(PBase* scene, std::function<void(int)> onLike)
{
    scene_ = scene;
    for (const int side : {0, 1}) {
        const std::string number = std::to_string(side + 1), model = "model00" + number;
        auto* layer = scene->need<QzLayer>(model + "_layer");
        // The resting place is read before any slide has moved the layer, and each slide ends
        // there.
        looks_[side] = {layer, RoomModel::create(), layer->position()};
        scene->need<QzLayer>(model)->addChild(looks_[side].figure);
        PBase::setDressUpButtonTouchEvents(scene->need<QzSprite>(model + "_like_icon"),
                                           [=, this](Node*, QzTouchEvent&) {
                                               if (isStanding_) onLike(side);
                                           });
        onAreaTap(scene->need<QzLayer>("model" + number + "_touch_layer"), [this, side] { bringToFront(side); });
    }
    bringToFront(0);
    hide();
}

// Wide clothes overlap.
void LookPair::bringToFront(int side)
{
    looks_[side].layer->setZOrder(InFront);
    looks_[1 - side].layer->setZOrder(Behind);
}

void LookPair::hide()
{
    for (const Look& look : looks_) look.layer->setVisible(false);
}

void LookPair::show(const ClothesSet& left, const ClothesSet& right, std::function<void()> onStanding)
{
    // Both outfits are captured by value, because this may run after show() has returned.
    const auto slide = [=, this] {
        scene_->runActionDelay(0, [this] { scene_->showCoverLayer(false); }); // a download takes it down after this
        slideIn(0, left, [] {});
        // The sides are hidden and shown together and so take equal time, which lets the end of
        // side 1 stand for both.
        slideIn(1, right, [this, onStanding] {
            isStanding_ = true;
            scene_->hideCoverLayer();
            if (onStanding) onStanding();
        });
    };
    isStanding_ = false;
    scene_->showCoverLayer(false);
    whenDrawable({left, right}, scene_->whileShown(slide));
}

void LookPair::slideIn(int side, const ClothesSet& outfit, std::function<void()> then)
{
    const Look& look = looks_[side];
    const Vec2 away = look.place + Vec2{side == 0 ? -SlideWay : SlideWay, 0};
    const auto dress = [figure = look.figure, outfit] { figure->loadClothesSet(outfit, true, false); };
    // A hidden layer jumps away in no time, so a first pair only slides in. One in view takes 0.25
    // seconds out and 0.25 back, changing clothes in between.
    Action* leave = act::moveTo(look.layer->isVisible() ? SlideTime : 0, away);
    look.layer->runAction(act::sequence(
        {leave, act::call(dress), act::show(), act::moveTo(SlideTime, look.place), act::call(std::move(then))}));
}
