/*
 * Draws from the pool on show, once or tenfold, and plays the result. A single draw starts at
 * once, while a tenfold one checks the money and asks first; both then go through draw(). When the
 * rewards arrive, the controls are hidden and the animation runs, its end shows the prizes, and
 * the callback handed over with them brings the picture and the controls back. From the start of
 * the animation until then isDrawing_ keeps both buttons from starting another draw.
 */
#include "Classes/game/scene/draws/Lottery.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/game/util/draws/DrawDeals.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSkeletonAnimation.h"

namespace {

constexpr int TenfoldQuestion = 1144, ShortageZ = 2700;
constexpr char DrawClick[] = "DrawBtnClick";

// Both buttons ask under the same name, so a tap on one also counts against the other.
bool mayDraw() { return QzUtils::canClick(DrawClick, 500); }

} // namespace

void Lottery::onDrawButtonClick()
{
    if (isDrawing_ || !mayDraw()) return;
    playButtonEffect();
    draw(false);
}

void Lottery::onDraw10ButtonClick()
{
    if (isDrawing_ || !mayDraw()) return;
    playButtonEffect();
    // The question's callback keeps this price by value and compares it with the one that holds
    // when she agrees. An equal or lower count goes ahead.
    const ItemCount price = paymentOfDraw(pool_, true).price;
    if (!affordOrShowShortage(this, price.itemId, price.count, ShortageZ)) return;

    PopupDialog* question =
        CommonGameDialog::createCommonTipsDialog(TenfoldQuestion, this, {}, [=, this](TipDialog* asked) {
            asked->closeAndPlayCloseEffect();
            // An event may have ended while she was thinking: she never pays more than she agreed to.
            if (paymentOfDraw(pool_, true).price.count > price.count) return tell(texts::OfferHasChanged);
            draw(true);
        });
    if (!question) return;
    question->fillIn({{"<money_count>", std::to_string(price.count)},
                      {"<money_name>", ItemConfigHelper::getItemName(price.itemId)},
                      {"<num>", std::to_string(draw_rules::Tenfold)}});
    question->show(this);
}

void Lottery::draw(bool tenfold)
{
    drawFromPool(pool_, tenfold, whileShown([this, tenfold](const std::vector<ItemCount>& rewards) {
                     // The rewards are held back before the refresh, and showPrizes lets go of
                     // them with an empty list before it refreshes again.
                     if (TopLayer* top = getTopLayer()) top->holdBack(rewards);
                     refresh();
                     showLotteryAnimation(rewards, tenfold);
                 }));
}

void Lottery::showLotteryAnimation(const std::vector<ItemCount>& rewards, bool tenfold)
{
    showControls(false);
    showCoverLayer(false); // who left now would never see what she has paid for
    if (guideLayer()) guideLayer()->clear();
    QzLayer* picture = pictureLayer();
    // A fade that still runs from the draw before would work against this one.
    picture->stopAllActions();
    picture->runAction(act::fadeOut(0.1f));
    AudioHelper::getInstance()->playGameEffect("Common:lottery");

    const GetRewardEvnetData prizes{
        DrawnRewards, tenfold, tenfold, TipDialog::ZOrder, 0, [this] { onLotteryAnimationEnd(); }, rewards};
    const auto showPrizes = [this, prizes] {
        hideCoverLayer();
        if (TopLayer* top = getTopLayer()) top->holdBack({});
        refresh();
        showItemDetailListWithCustomData(prizes);
        guides::goOnIn(this, {"Lottery"}, 1);
    };
    // The animation is made once and used again for later draws. If it can't be made, the prizes
    // are shown right away, since the draw has already taken place.
    if (!animation_) {
        animation_ = QzSkeletonAnimation::createWithFile("game/skeleton/lottery_Armature/lottery");
        if (!animation_) return showPrizes();
        animation_->setScale(1.7f);
        need<QzLayer>("animation_layer")->addChild(animation_);
    }
    animation_->setVisible(false);
    // Set anew for each draw, because the callback carries the prizes of that draw.
    animation_->setOnComplete([this, showPrizes](int, int) {
        animation_->setVisible(false);
        showPrizes();
    });
    // The picture takes 0.1 seconds to fade out, so it is gone when the animation appears after
    // 0.15.
    runActionDelay(0.15f, [this] {
        animation_->setVisible(true);
        animation_->playAnimation("ckk", false);
    });
}

void Lottery::onLotteryAnimationEnd()
{
    pictureLayer()->runAction(act::fadeIn(0.1f));
    runActionDelay(0.3f, [this] {
        showControls(true);
        // The cards are tapped away above the buttons, and one tap too many would pay for another draw.
        QzUtils::countAsClicked(DrawClick);
    });
}

void Lottery::showControls(bool visible)
{
    // The flag changes together with the buttons, so hidden controls and a blocked draw go hand in
    // hand.
    isDrawing_ = !visible;
    for (const char* name :
         {"page_layer", "collection_layer", "draw_layer", "draw10_layer", "tips_layer", "shop_layer"})
        show(name, visible);
}
