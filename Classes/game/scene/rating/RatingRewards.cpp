/*
 * Builds and plays the reward panel: the experience bar, a scrolling row of items, then the
 * level-up popup and the offers. initRewardsLayer has to come before showRewardLayer, because it
 * fills rewardCells_, experienceBar_ and experienceAtEnd_, on which the animations rely. From
 * showRewardLayer on, each animation starts the next when it ends: panel, bar, cells and then
 * onRewardEnd. skipAniToRewardsAniEnd cuts this short and sets the same final state by hand, so a
 * change to an animation's end has to be made there, too.
 */
#include "Classes/game/scene/rating/Rating.h"

#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

// More items than this bring up the arrow that hints at scrolling.
constexpr std::size_t CellsInView = 4;
constexpr float BetweenCells = 20, SecondsForAPercent = 0.03f;
constexpr char CellEffect[] = "REWARD_ITEM_SKE_NAME", ExperienceSound[] = "Common:rating_reward_exp";

} // namespace

void Rating::initRewardsLayer()
{
    auto* panel = need<QzSprite>("bg_reward");
    for (const char* name : {"rating_reward", "bg_reward", "reward_theme", "reward_item_layer", "reward_arrow"})
        need<Node>(name)->setVisible(false);
    rewardsEffect_ = effectAt(panel, panel->zOrder());
    initRewardsScroll();
    initRewardExpLayer();
}

void Rating::initRewardsScroll()
{
    const std::vector<ItemCount> rewards = earnedItems();
    // rewardCells_ stays empty then, and the later steps allow for that.
    if (rewards.empty()) return;
    auto *area = need<QzLayer>("reward_item_scroll_rect"), *pattern = need<QzLayer>("reward_item_layer");
    const Size room = area->contentSize();
    const float step = pattern->contentSize().width + BetweenCells, width = step * static_cast<float>(rewards.size());
    auto* row = engine::create<QzLayer>();
    row->useAnchor(0, 0);
    // The row is at least as wide as the area, so that a few items can stand in its middle.
    row->setContentSize({std::max(room.width, width), room.height});
    // The centre of the first cell. With an area of 500, a step of 120 and three items, the cells
    // stand at 130, 250 and 370, evenly around the middle at 250.
    float x = (row->contentSize().width - width + step) / 2;
    for (const ItemCount& reward : rewards) {
        const LayoutPart cell = LayoutPart::copy(pattern, row);
        cell.root()->useAnchor(0.5f, 0.5f);
        // Uses the current x and moves it on by a step for the next cell.
        cell.root()->setPosition(std::exchange(x, x + step), room.height / 2);
        initItemIcon(cell.sprite("reward_item_icon"), reward.itemId);
        // A single item goes without a number.
        cell.show("reward_count_bg", reward.count > 1);
        if (reward.count > 1) cell.write("count_label", std::to_string(reward.count));
        rewardCells_.push_back(cell.root());
    }
    auto* list = engine::create<QzHScrollLayer>();
    list->initWithItems({QzScrollItem::create(row, row->contentSize().width, room.height)}, {{}, room},
                        {.clickable = false});
    area->addChild(list);
    // The arrow sways from the beginning but stays hidden until the last cell has landed.
    need<QzSprite>("reward_arrow")
        ->runAction(act::repeatForever(act::sequence({act::moveBy(0.5f, {10, 0}), act::moveBy(0.5f, {-10, 0})})));
}

void Rating::initRewardExpLayer()
{
    const int level = owned(ItemId::PlayerLevel), gained = result_.expGained;
    write("level_label", "Lv." + std::to_string(level));
    need<Node>("exp_txt_img")->setVisible(gained > 0);
    if (gained > 0) write("exp_num_label", "+" + std::to_string(gained));
    need<Node>("gold_icon")->setVisible(result_.gold > 0);
    if (result_.gold > 0) write("gold_num_label", "+" + std::to_string(result_.gold));

    // The owned experience already contains the gain, so the state before the level is found by
    // subtracting it.
    const int experience = owned(ItemId::Experience), before = experience - gained;
    // A newMaxStamina above 0 stands for a level-up here. Only then can the level before differ
    // from the present one and need looking up.
    const int levelBefore = result_.newMaxStamina > 0 ? ExpConfigHelper::getLevelByTotalExp(before) : level;
    experienceBar_ = barOf(need<QzSprite>("exp_bar"));
    experienceBar_->setName("EXP_PROGRESS_NAME");
    // The bar stands at the old share until playRewardsExpProgressAni moves it.
    experienceBar_->setPercentage(ExpConfigHelper::percentOfLevel(before, levelBefore));
    // After a level-up the bar begins anew and shows what was gained.
    const int atEnd = result_.newMaxStamina > 0 ? ExpConfigHelper::totalExpToLastLevel(level) + gained : experience;
    experienceAtEnd_ = ExpConfigHelper::percentOfLevel(atEnd, level);
}

void Rating::showRewardLayer()
{
    stage_ = Rewards;
    need<QzLayer>("rating_reward")->setVisible(true);
    need<QzSprite>("bg_reward")->setVisible(true);
    // The starting state for playRewardsItemAni, which shows the cells one by one and lets them
    // grow.
    for (Node* cell : rewardCells_) {
        cell->setVisible(false);
        cell->setScale(0.8f);
    }
    play(rewardsEffect_, "HuoDeJiangLi");
    if (rewardsEffect_)
        rewardsEffect_->setOnComplete([effect = rewardsEffect_](int track, int) {
            // Only the end of the opening animation on track 0 starts the lasting one; ends
            // reported for other tracks are ignored.
            if (track == 0) effect->playAnimation("HuoDeJiangLi2", true, 1);
        });
    playRewardsExpAni();
}

void Rating::playRewardsExpAni()
{
    auto* layer = need<QzLayer>("reward_exp_layer");
    layer->setOpacity(0);
    layer->setScale(0.6f);
    // Fades in while growing for 0.4 s, gives a short bounce and then hands over to the experience
    // bar.
    layer->runAction(act::sequence({act::group({act::fadeIn(0.4f), act::scaleTo(0.4f, 1)}), act::scaleTo(0.03f, 1.1f),
                                    act::scaleTo(0.03f, 1), act::call([this] { playRewardsExpProgressAni(); })}));
}

void Rating::playRewardsExpProgressAni()
{
    playSound(ExperienceSound);
    const float time = SecondsForAPercent * experienceBar_->percentage();
    // With a level-up the bar runs full, drops to 0 without taking time and fills again to its
    // share of the new level. That last part takes 0.03 s for each percent, so 1.2 s for a share
    // of 40.
    Action* fill = result_.newMaxStamina <= 0
                       ? act::progressTo(time, experienceAtEnd_)
                       : act::sequence({act::progressTo(time, 100), act::progressTo(0, 0),
                                        act::progressTo(SecondsForAPercent * experienceAtEnd_, experienceAtEnd_)});
    experienceBar_->runAction(act::sequence({fill, act::call([this] { playRewardsItemAni(); })}));
}

void Rating::playRewardsItemAni()
{
    // The sound was started with the bar and is stopped here, or by a skip.
    stopSound(ExperienceSound);
    float wait = 0;
    for (Node* cell : rewardCells_) {
        const auto land = [this, cell] {
            if (QzSkeletonAnimation* effect = effectAt(cell->findByName("reward_item_bg"), 2000)) {
                // The name lets skipAniToRewardsAniEnd find and remove an effect that is still
                // playing.
                effect->setName(CellEffect);
                play(effect, "HuoDeJiangLiJiangLi");
                // The effect goes 0.1 s after its end and not from within its own callback.
                effect->setOnComplete([effect](int, int) { effect->runActionDelayRemoveSelf(0.1f); });
            }
            playSound("Common:rating_reward_item");
            // The arrow waits for the last cell, so it doesn't point at items that haven't
            // appeared.
            if (cell == rewardCells_.back()) need<Node>("reward_arrow")->setVisible(rewardCells_.size() > CellsInView);
        };
        cell->runAction(act::sequence(
            {act::delay(wait), act::show(), act::scaleTo(0.2f, 1.2f), act::scaleTo(0.1f, 1), act::call(land)}));
        // Cells overlap in time: the fifth begins after 0.4 s and lands at 0.7 s.
        wait += 0.1f;
    }
    // Counted from the start of the first cell, not from the landing of the last.
    nextStep(rewardCells_.empty() ? 2 : 2.5f, [this] { onRewardEnd(); });
}

void Rating::skipAniToRewardsAniEnd()
{
    // First of all, so that a step already planned can't run after the skip.
    dropNextStep();
    stopSound(ExperienceSound);
    // The medal is included because its animation runs alongside the rewards.
    for (Node* node : {need<Node>("reward_exp_layer"), summary_.medal, summary_.sign, summary_.digits}) settle(node);
    for (Node* cell : rewardCells_) {
        settle(cell);
        if (Node* effect = cell->findByName(CellEffect)) effect->removeFromParent();
    }
    need<Node>("reward_arrow")->setVisible(rewardCells_.size() > CellsInView);
    experienceBar_->stopAllActions();
    experienceBar_->setPercentage(experienceAtEnd_);
    auto* bottle = need<QzSprite>("bg_bottle");
    // The bottle may still be on its way to the medal. Stopping it also cancels the hiding and the
    // call of showSummary at the end of its flight, so it is hidden here and the medal was settled
    // above.
    bottle->stopAllActions();
    bottle->setVisible(false);
    // The effect may be missing, and what follows concerns it alone.
    if (!rewardsEffect_) return;
    rewardsEffect_->stopAllAnimation();
    rewardsEffect_->setToSetupPose();
    rewardsEffect_->playAnimation("HuoDeJiangLi2", true, 1);
}

void Rating::onRewardEnd()
{
    rewardsHaveEnded_ = true;
    // Needs both a level-up and its popup; otherwise the offers come at once.
    if (result_.newMaxStamina > 0 && levelUp_)
        showExpLayer();
    else
        showOffers();
}

void Rating::showExpLayer()
{
    // A result with neither level nor event goes straight to the share and retry buttons, without
    // popup or offers.
    if (result_.levelId == 0 && result_.eventType == 0) return showShareAndRetryButton();
    stage_ = LevelUp;
    auto* rewards = need<QzLayer>("rating_reward");
    rewards->runAction(act::fadeOut(1));
    levelUp_->setBeforeCloseCallback([rewards] {
        // The popup may be closed within the second that the fade-out takes, and the two fades
        // would then work against each other.
        rewards->stopAllActions();
        rewards->runAction(act::fadeIn(0.4f));
    });
    // The offers wait until the popup is closed.
    levelUp_->setCloseCallback([this] { showOffers(); });
    levelUp_->show();
}

// The result is counted first, and then the dialogs may come; when they are through, toRewardEnd
// takes over.
void Rating::showOffers()
{
    countForPackage();
    showRewardDialog(Advice::Always, [this] { toRewardEnd(); });
}
