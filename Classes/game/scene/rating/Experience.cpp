/*
 * Shows the popup for a new level. init builds everything hidden or shrunk, show opens it and
 * starts the effects, and a tap or the back key leads to close, which fades it out and then calls
 * back. The order within init matters: the digits are placed by a bone of the wreath, so the
 * wreath comes first, and the content is shrunk only after its scale has been saved. The wreath is
 * optional and is checked wherever it is used, while the main layers of the layout are required.
 */
#include "Classes/game/scene/rating/Experience.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/animation/SkeletonFormat.h"
#include "engine/core/Events.h"
#include "engine/graphics/View.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr char LevelUp[] = "ShenJI", LevelStands[] = "ShenJIDaIJI";
constexpr uint8_t VeilOpacity = 170;

} // namespace

Experience* Experience::create(int experienceBefore) { return engine::create<Experience>(experienceBefore); }

void Experience::congratulate(Node* scene, int experienceBefore)
{
    Experience* popup = create(experienceBefore);
    // Null when the layout can't be loaded or lacks a required node; the level-up then goes by
    // without a popup.
    if (!popup) return;
    // The scene holds the popup, so removing it from there is what lets it go.
    popup->setCloseCallback([popup] { popup->removeFromParent(); });
    scene->addChild(popup, ZOrder);
    popup->show();
}

bool Experience::init(int experienceBefore)
{
    if (!QzLayer::init() || !initSceneJson()) return false;
    initView(experienceBefore);
    initEffSkeAnim();
    initLevelNum();
    initTouch();
    // show scales back to these values, so they have to be saved before the next line shrinks the
    // content.
    content_->saveCurrentScale();
    content_->setScale(0.01f);
    veil_->setOpacity(0);
    // Sent once the popup is built, before it is shown; a failed init sends nothing.
    Events::get().dispatch("EVENT_LEVLE_UP");
    return true;
}

bool Experience::initSceneJson()
{
    layout_ = QzLayerJson::create("game/json/UI/System/rating/exp/exp.json");
    content_ = layout_ ? layout_->getSubLayer("content_layer") : nullptr;
    panel_ = layout_ ? layout_->getSubLayer("levelup_layer") : nullptr;
    veil_ = layout_ ? layout_->getSubNode("exp_veil") : nullptr;
    // Later steps use these three without a check. Other nodes may be missing from the layout.
    if (!content_ || !panel_ || !veil_) return false;
    const Size window = View::get().windowSize();
    layout_->useAnchor(0.5f, 0.5f);
    layout_->setPosition(window.width / 2, window.height / 2);
    addChild(layout_, 0);
    return true;
}

void Experience::initView(int experienceBefore)
{
    const auto write = [this](const char* name, int number) {
        if (QzLayer* place = layout_->getSubLayer(name)) UILabelHelper::createLabel(place, std::to_string(number));
    };
    // The old level is worked out from the experience passed in, the new one is what the player
    // has by now. The experience must therefore have been booked before this popup is made.
    const int before = ExpConfigHelper::getLevelByTotalExp(experienceBefore), now = owned(ItemId::PlayerLevel);
    const int stamina = owned(ItemId::MaxStamina);
    write("level_origin_level_label", before);
    write("levelup_layer_new_level_label", now);
    // Works back from the present maximum: with 120 now and 10 gained between the two levels it
    // shows 110. It never falls below zero.
    write("levelup_layer_stamina_label", std::max(0, stamina - ExpConfigHelper::getAddMaxStamina(before, now)));
    write("levelup_layer_stamina_plus_label", stamina);
    for (const char* name : {"level_caption_label", "stamina_caption_label"})
        if (QzLayer* place = layout_->getSubLayer(name)) UILabelHelper::createLabel(place);
}

void Experience::initEffSkeAnim()
{
    for (const char* name : {"exp_bg", "exp_bg_pic", "levelup_layer_boom", "levelup_layer"})
        if (Node* node = layout_->getSubNode(name)) node->setVisible(false);
    // The state from which playLevelupLayerEnterAni fades in and grows.
    panel_->setOpacity(0);
    panel_->setScale(0.9f);
    wreath_ = QzSkeletonAnimation::createWithFile("game/skeleton/JieSuanNew/JieSuan");
    Node* place = layout_->getSubNode("exp_bg");
    if (!wreath_ || !place) return;
    wreath_->setPosition(place->position());
    wreath_->setVisible(false);
    // Takes the parent and depth of the background picture, so it lies among the same neighbours.
    place->parent()->addChild(wreath_, place->zOrder());
}

// A row of digits, its middle where the skeleton wants it.
void Experience::initLevelNum()
{
    digits_ = engine::create<QzLayer>();
    float x = 0, height = 0;
    // Pictures are set side by side, each by its centre. For level 27 with widths 40 and 36 the
    // centres are at 20 and 58, and the row is 76 wide. A digit without a picture is skipped and
    // leaves no gap.
    for (const char digit : std::to_string(owned(ItemId::PlayerLevel))) {
        QzSprite* picture = QzSprite::create(std::string("game/ui/system/exp/level_num/level_") + digit + ".png");
        if (!picture) continue;
        const Size size = picture->contentSize();
        height = std::max(height, size.height);
        picture->setPosition(x + size.width / 2, size.height / 2);
        digits_->addChild(picture);
        x += size.width;
    }
    digits_->setContentSize({x, height});
    digits_->useAnchor(0.5f, 0.5f);
    digits_->setVisible(false);
    // Without the wreath or that bone, the position of the layout serves instead.
    const auto bone = wreath_ ? wreath_->bone("SJeffect1") : std::nullopt;
    const Vec2 place = content_->toNode(bone ? wreath_->toWorld(bone->position) : layout_->getPositionWorld());
    // Lowered by half the row's height: a row 80 high is set 40 below the point.
    digits_->setPosition(place - Vec2{0, height / 2});
    content_->addChild(digits_, wreath_ ? wreath_->zOrder() + 1 : 0);
}

void Experience::initTouch()
{
    // The whole window takes touches and swallows them, so nothing beneath the popup reacts while
    // it is open.
    setCustomizeTouchRect(Rect({}, View::get().windowSize()), true);
    noClickMoveEffect();
    setTouchSwallowsTouches(true);
    setOnTouchAble([](Node*, QzTouchEvent&) { return true; });
    setOnWillMoveTo([](Node*, QzTouchEvent&) { return false; });
    setOnTouchEnded([this](Node*, QzTouchEvent&) { onExpTouchEnded(); });
    addChild(ZvToolbar::createBackKey([this] { onExpTouchEnded(); }));
}

// --- coming and going ---

void Experience::show()
{
    AudioHelper::getInstance()->playGameEffect("Common:popup");
    setVisible(true);
    veil_->runAction(act::fadeTo(0.2f, VeilOpacity));
    // Grows for 0.2 seconds and waits for another 0.2. Only then do the effects start and taps
    // begin to close it.
    content_->runAction(act::sequence({act::scaleTo(0.2f, content_->getSavedScaleX(), content_->getSavedScaleY()),
                                       act::delay(0.2f), act::call([this] {
                                           showLevelUpEffect();
                                           closable_ = true;
                                       })}));
}

void Experience::showLevelUpEffect()
{
    AudioHelper::getInstance()->playGameEffect("Common:levelup");
    if (wreath_) {
        wreath_->setVisible(true);
        wreath_->setToSetupPose();
        wreath_->playAnimation(LevelUp, false);
        // Only the end of track 0, the level-up itself, starts the looping pose. Without the
        // check, completions reported for other tracks could start it again and again.
        wreath_->setOnComplete([wreath = wreath_](int track, int) {
            if (track == 0) wreath->playAnimation(LevelStands, true, 1);
        });
    }
    // Has to follow playAnimation, because the fall of the digits is timed by the animation that
    // is playing.
    playNumAni();
    playLevelupLayerEnterAni();
}

void Experience::playNumAni()
{
    const SkeletonPlay* fall = wreath_ ? wreath_->playing() : nullptr;
    // The digits land halfway through the wreath's animation: 0.6 seconds for one of 1.2. Without
    // a wreath it is half a second.
    const float duration = fall ? fall->animation->duration / 2 : 0.5f;
    // The resting place is read before the row is moved 100 up, since the fall has to end there.
    const Vec2 place = digits_->position();
    digits_->setScale(3);
    digits_->setOpacity(0);
    digits_->setPosition(place + Vec2{0, 100});
    digits_->setVisible(true);
    digits_->runAction(act::group({act::scaleTo(duration, 1), act::moveTo(duration, place), act::fadeIn(duration)}));
}

void Experience::playLevelupLayerEnterAni()
{
    panel_->setVisible(true);
    // Swells from 0.9 to 1.1 and settles at 1, in 0.45 seconds altogether.
    panel_->runAction(
        act::sequence({act::group({act::fadeIn(0.3f), act::scaleTo(0.3f, 1.1f)}), act::scaleTo(0.15f, 1)}));
    if (Node* background = layout_->getSubNode("exp_bg")) background->setVisible(true);
}

void Experience::onExpTouchEnded()
{
    if (!closable_) return;
    // A second tap during the fade would otherwise start close again and with it the sound and the
    // actions.
    setEnabled(false, true);
    close();
}

void Experience::close()
{
    AudioHelper::getInstance()->playGameEffect("Common:close");
    for (Node* node : {static_cast<Node*>(content_), veil_}) node->runAction(act::fadeOut(0.5f));
    runAction(act::sequence({act::delay(0.5f), act::hide(), act::delay(0.05f), act::call([this] {
                                 // The callback is moved out before it is called. It runs only
                                 // once, and it may remove this popup, as in congratulate, without
                                 // destroying the function that is still running.
                                 if (const auto closed = std::exchange(onClosed_, {})) closed();
                             })}));
    // Called while the fade has only just begun; onClosed_ follows about half a second later.
    if (onClosing_) onClosing_();
}
