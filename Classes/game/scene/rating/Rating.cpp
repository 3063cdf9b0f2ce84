/*
 * Runs the rating scene after a level as a series of acts. stage_ says which act is on, and a tap
 * on the mask layer over the scene either skips the current act or goes on to the next. Pauses
 * between acts are timers made by nextStep, of which at most one waits at a time. A tap and a
 * timer may lead to the same method, so such a method drops the timer first. World boss levels and
 * makeovers leave out some of the acts.
 */
#include "Classes/game/scene/rating/Rating.h"

#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char GuideName[] = "Rating";
// Marks the waiting step among the other actions of this node, so that it can be stopped alone.
constexpr int NextStepTag = 20001;
constexpr float Pause = 4, ButtonsFadeIn = 0.25f; // seconds

} // namespace

PBase* createRating(SceneEnterCommand* command)
{
    const auto* rating = commandAs<RatingCommand>(command);
    // Null for a command of another kind or one that carries no result.
    return rating && rating->result ? engine::create<Rating>(*rating->result) : nullptr;
}

bool Rating::init(const LevelResultRecord& result)
{
    if (!RatingBase::init(result, "game/json/UI/System/rating/rating.json")) return false;
    keepToEdges({{"top_blackbg", {0, 1}},
                 {"buttom_blackbg", {0, -1}},
                 {"rating_F", {1, 0}},
                 {"rating_S", {1, 0}},
                 {"rating_comment", {0, -1}},
                 {"rating_pet", {0, -1}}});
    for (const char* name :
         {"share_button_layer", "common_help", "share_bonus_icon", "share_bonus_bg", "rating_pet", "rating_comment"})
        need<Node>(name)->setVisible(false);
    retryButton_->setVisible(false);
    need<QzSprite>("tap_continue_icon")
        ->runAction(act::repeatForever(act::sequence({act::scaleTo(0.5f, 1.2f), act::scaleTo(0.5f, 1)})));

    // May be null, so it is checked before use.
    levelUp_ = createLevelUp();
    if (levelUp_) levelUp_->setVisible(false);
    initRewardsLayer();
    initScoreDetail();
    initSummary2();
    initStar();

    mask_ = need<QzLayer>("mask_layer");
    onTap("mask_layer", [this] { onMaskLayerClick(); })->noClickMoveEffect();
    mask_->setCustomizeTouchRect(m_visibleRect, false);
    // Hidden until onEntered, so that no tap can skip an act before the first one has begun.
    mask_->setVisible(false);
    return true;
}

void Rating::onEntered()
{
    RatingBase::onEntered();
    mask_->setVisible(true);
    showScoreDetail3();
}

void Rating::onLeave()
{
    // The scene can be left in the middle of an act, while these sounds are still playing.
    stopSound("Common:rating_bar");
    stopSound("Common:rating_reward_exp");
    GuideModel::viewLeft(GuideName, this);
    RatingBase::onLeave();
}

void Rating::onMaskLayerClick()
{
    // showShareAndRetryButton disables the mask while the buttons fade in; a tap in that time must
    // not lead out of the scene.
    if (!mask_->isEnabled()) return;
    switch (stage_) {
    case ScoreBars:
    case Stars:
        // One tap finishes the bars and the stars together, whichever of them is running. A world
        // boss stops after the bars and gets no stars.
        skipAniToPrgressEnd();
        if (isWorldBoss()) return onProgressAniEnd();
        skipAniToStarAniEnd();
        return onStarAniEnd();
    case StarPause:
        // The makeover goes straight to its list of rewards.
        return isMakeover() ? showRewardList() : skipStarAniEnd();
    case Rewards:
        // The stage lasts while dialogs follow.
        if (rewardsHaveEnded_) return;
        // Reached once only: the flag above keeps later taps from ending the rewards a second
        // time.
        skipAniToRewardsAniEnd();
        return onRewardEnd();
    case RewardPause:
        return skipRewardsAniEnd();
    case Buttons:
        return onBackgroundClick();
    // These acts take no tap here and go on by themselves or when their dialog is closed.
    case LevelUp:
    case Comment:
    case RewardList:
        return;
    }
}

// --- what all acts use ---

void Rating::nextStep(float seconds, Next step)
{
    // A new step replaces the one still waiting, so two can never fire one after the other.
    dropNextStep();
    runAction(act::sequence({act::delay(seconds), act::call(std::move(step))})->setTag(NextStepTag));
}

void Rating::dropNextStep() { stopActionsByTag(NextStepTag); }

// Starts from the setup pose, so nothing of an earlier animation shows through. A missing effect
// is passed over.
void Rating::play(QzSkeletonAnimation* effect, const char* animation)
{
    if (!effect) return;
    effect->setVisible(true);
    effect->setToSetupPose();
    effect->playAnimation(animation, false);
}

void Rating::settle(Node* node)
{
    // Stopped first, or the running actions would go on changing the values set below.
    node->stopAllActions();
    node->setVisible(true);
    node->setScale(1);
    node->setOpacity(255);
}

void Rating::playSound(const char* key) { AudioHelper::getInstance()->playGameEffect(key); }

void Rating::stopSound(const char* key) { AudioHelper::getInstance()->stopGameEffect(key); }

// --- the last acts ---

void Rating::toRewardEnd()
{
    stage_ = RewardPause;
    need<QzLayer>("rating_reward")->setVisible(!isWorldBoss());
    // Goes on after four seconds, or sooner if a tap in this stage calls the same method.
    nextStep(Pause, [this] { skipRewardsAniEnd(); });
}

void Rating::skipRewardsAniEnd()
{
    // After a tap the timer is still waiting and would bring on the comment a second time.
    dropNextStep();
    for (const char* name : {"score_bg", "rating_reward"}) need<Node>(name)->setVisible(false);
    if (rewardsEffect_) rewardsEffect_->stopAllAnimation();
    showPetAndComments();
}

void Rating::showPetAndComments()
{
    stage_ = Comment;
    need<QzSprite>("tap_continue_icon")->setVisible(false);
    // A world boss is commented on like rank S. Without a comment the buttons come at once.
    if (!writeComment(isWorldBoss() ? ScoreRank::S : result_.score.rank)) return showShareAndRetryButton();

    auto* speaker = need<QzSprite>("rating_pet");
    // Starts 200 below its place and rises back to it.
    speaker->setY(speaker->y() - 200);
    speaker->runAction(act::moveBy(0.3f, {0, 200}));
    auto* bubble = need<QzSprite>("rating_comment");
    // Anchored at the middle of its left edge, so the bubble grows out to the right.
    QzUtils::setNodeAnchorPoint(bubble, {0, 0.5f});
    bubble->setScale(0.0001f);
    // The bubble waits until the speaker has arrived. The buttons follow after 0.35 + 0.5 + 1 =
    // 1.85 seconds.
    bubble->runAction(act::sequence(
        {act::delay(0.35f), act::scaleTo(0.5f, 1), act::delay(1), act::call([this] { showShareAndRetryButton(); })}));
}

// Neither they nor the way out take a tap before they can be seen.
void Rating::showShareAndRetryButton()
{
    stage_ = Buttons;
    GuideModel::viewAppeared(GuideName, this);
    std::vector<QzBase*> buttons{need<QzLayer>("share_button_layer")};
    if (hasCommunityURL()) buttons.push_back(need<QzSprite>("common_help"));
    // A world boss can't be retried from here.
    if (!isWorldBoss()) buttons.push_back(retryButton_);
    for (QzBase* button : buttons) {
        Node* node = button->nodeInstance();
        button->setEnabled(false, true);
        node->setOpacity(0);
        node->setVisible(true);
        node->runAction(act::fadeIn(ButtonsFadeIn));
    }
    mask_->setEnabled(false);
    // Waits just as long as the fade takes, then lets the buttons and the mask take taps together.
    // The list is copied because this function has returned by then.
    nextStep(ButtonsFadeIn, [this, buttons] {
        for (QzBase* button : buttons) button->setEnabled(true, true);
        mask_->setEnabled(true);
        initShareBonusButton();
    });
}

// The makeover has neither medal nor comment.
void Rating::showRewardList()
{
    // Otherwise a step left from the pause after the stars could fire while the list is open.
    dropNextStep();
    stage_ = RewardList;
    std::vector<ItemCount> rewards = earnedItems();
    // Gold is kept apart from the items in the result, so it is put in front of them, and left out
    // when there is none.
    if (result_.gold > 0) rewards.insert(rewards.begin(), {ItemId::Gold, result_.gold});
    // Closing the list sets the stage to Buttons, so the next tap on the mask leads out of the
    // scene.
    showItemDetailList(rewards, 0, 2000, whileShown([this] { stage_ = Buttons; }));
}
