/*
 * Leads a scored result through the stages score, rewards, buttons and done. init builds the
 * layout with the buttons hidden, and onEntered starts the animated score, which ends by calling
 * showAward. The reward dialogs lead on to showBtn, and its fade ends in Done. stage_ is shared by
 * all these steps and decides what a tap does: finish the score at once, bring the buttons,
 * nothing, or leave.
 */
#include "Classes/game/scene/rating/RatingNewScene.h"

#include "Classes/common/dialogs/RatingAwardDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr char GuideName[] = "RatingNewScene";

} // namespace

// Yields null when the command isn't a RatingNewCommand or carries no result.
PBase* createRatingNewScene(SceneEnterCommand* command)
{
    const auto* rating = commandAs<RatingNewCommand>(command);
    return rating && rating->result ? engine::create<RatingNewScene>(*rating->result) : nullptr;
}

bool RatingNewScene::init(const LevelResultRecord& result)
{
    if (!RatingBase::init(result, "game/json/UI/System/rating/rating_count.json")) return false;
    keepToEdges({{"rating_comment", {0, -1}}, {"rating_pet", {0, -1}}, {"rating001", {1, 0}}});
    QzBase* mask = onTap("rating_bg", [this] { onMaskLayerClick(); });
    mask->noClickMoveEffect();
    // The whole visible screen takes the tap, whatever size the picture has.
    mask->setCustomizeTouchRect(m_visibleRect, false);
    writeComment(result_.score.rank);
    initScoreDetail();
    hiddenInPictures_.push_back("tap_to_continue");

    // Nobody shall leave by a button that can't be seen yet.
    auto* buttons = need<QzLayer>("rating002");
    // Opacity 0 is also where the fade in showBtn starts from.
    buttons->setOpacity(0);
    buttons->setVisible(false);
    return true;
}

void RatingNewScene::onEntered()
{
    RatingBase::onEntered();
    showScore(true);
    letCommentAppear();
}

// Whoever comments has seen the stars first, and jumps for joy at three.
void RatingNewScene::letCommentAppear()
{
    // The third star lands 0.8 s after the start at the latest (0.6 s of waiting and 0.2 s of
    // landing), so 0.9 s comes just after it.
    constexpr float afterStars = 0.9f;
    auto* bubble = need<QzSprite>("rating_comment");
    QzUtils::setNodeAnchorPoint(bubble, {0.1f, 0});
    bubble->setScale(0.01f);
    bubble->runAction(act::sequence({act::delay(afterStars), act::ease(act::scaleTo(0.35f, 1), Easing::BackOut)}));
    const unsigned hops = result_.score.rank == ScoreRank::S ? 3 : 1;
    // Up and down by the same 26, so that repeated hops end where they began.
    Action* hop = act::sequence({act::ease(act::moveBy(0.14f, {0, 26}), Easing::SineOut),
                                 act::ease(act::moveBy(0.14f, {0, -26}), Easing::SineIn)});
    need<QzSprite>("rating_pet")->runAction(act::sequence({act::delay(afterStars), act::repeat(hop, hops)}));
}

void RatingNewScene::onLeave()
{
    GuideModel::viewLeft(GuideName, this);
    PBase::onLeave();
}

void RatingNewScene::onMaskLayerClick()
{
    switch (stage_) {
    case ShowsScore:
        return showScore(false);
    case ShowsRewards:
        return showBtn();
    // The buttons are still fading in; a tap counts again once showBtn has set Done.
    case ShowsButtons:
        return;
    case Done:
        return onBackgroundClick();
    }
}

void RatingNewScene::showAward()
{
    countForPackage();
    // What lay in a bag and what the level pays is one sum of gold.
    std::vector<ItemCount> rewards = earnedItems();
    // With 50 for the level and 20 from a bag, the dialog gets a single entry of 70, and it comes
    // last.
    int gold = result_.gold;
    for (const ItemCount& item : rewards)
        if (item.itemId == ItemId::Gold) gold += item.count;
    std::erase_if(rewards, [](const ItemCount& item) { return item.itemId == ItemId::Gold; });
    if (gold > 0) rewards.push_back({ItemId::Gold, gold});
    // A makeover goes straight to the buttons, while other results pass through the reward dialog
    // first.
    const auto goOn = [this] {
        if (isMakeover())
            showBtn();
        else
            showRewardDialog(Advice::UnlessOffered, [this] { showBtn(); });
    };
    RatingAwardDialog::showView(rewards, result_.expGained, whileShown(goOn), this);
    if (isMakeover() || result_.newMaxStamina <= 0) return;
    if (Experience* popup = createLevelUp()) runActionDelay(0.3f, [popup] { popup->show(); });
}

void RatingNewScene::showBtn()
{
    // A tap and the end of the dialogs can both lead here, and the second call must not start the
    // fade again.
    if (stage_ >= ShowsButtons) return;
    stage_ = ShowsButtons;
    GuideModel::viewAppeared(GuideName, this);
    auto* buttons = need<QzLayer>("rating002");
    buttons->setVisible(true);
    // Done is set only after the fade, so an early tap can't leave the scene.
    buttons->runAction(act::sequence({act::fadeIn(0.5f), act::call([this] { stage_ = Done; })}));
    need<QzSprite>("tap_to_continue")
        ->runAction(act::repeatForever(act::sequence({act::ease(act::scaleTo(0.7f, 1.06f), Easing::SineInOut),
                                                      act::ease(act::scaleTo(0.7f, 1), Easing::SineInOut)})));
}
