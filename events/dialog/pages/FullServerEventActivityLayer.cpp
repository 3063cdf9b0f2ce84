// Goals that all players reach together.
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "events/dialog/pages/Pages.h"
#include "events/draws/DrawPieces.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventRoads.h"
#include "framework/bridge/QzUtils.h"

namespace {

// Shows a goal page with the common total from progress() and the player's own part from share(),
// both read again at each token refresh. The rewards refresh updates the cells, then puts up the
// first unclaimed tier as the goal. A tap on a cell claims its reward if that is available;
// otherwise it makes that tier the goal on show until the next rewards refresh picks one again.
const std::string Pictures = "game/ui/system/activity/template13/";

void showPulse(QzSprite* gift, bool pulses)
{
    constexpr float Rest = 0.5f;
    // Running actions serve as the record of whether the gift pulses already. Without this check
    // each refresh would start the pulse again from its beginning.
    if (pulses == (gift->runningActionCount() > 0)) return;
    gift->stopAllActions();
    // A pulse can be stopped halfway through a beat, so the scale is put back before anything else
    // happens.
    gift->setScale(Rest);
    // Two quick beats of 0.2 seconds each and a pause of one second make a round of 1.4 seconds.
    // It ends at the resting scale, so the rounds join without a jump.
    if (pulses)
        gift->runAction(
            act::repeatForever(act::sequence({act::scaleTo(0.1f, 0.6f), act::scaleTo(0.1f, Rest),
                                              act::scaleTo(0.1f, 0.55f), act::scaleTo(0.1f, Rest), act::delay(1)})));
}

void markTier(QzLayer* node, const ActivityAwardInfo& tier)
{
    const LayoutPart cell(node);
    const bool isClaimed = tier.state == RewardState::Claimed;
    setFramePicture(cell, "reward_frame", Pictures + (isClaimed ? "reward_open_frame.png" : "reward_frame.png"));
    cell.showPicture("reward_gift_icon", Pictures + (isClaimed ? "reward_open.png" : "reward.png"));
    // Both a claimed tier and one not yet reached pass false here, which also ends the pulse that
    // ran until the claim.
    showPulse(cell.sprite("reward_gift_icon"), tier.state == RewardState::Available);
}

class FullServerEventActivityLayer : public ActivityLayerBase {
    void initInfoLayer() override
    {
        putScrollingText(need<QzLayer>("info_text_label"), activityTemplate->info1, need<Node>("info_dropdown"),
                         RichTextAlign::Center);
    }

    void initRewardLayer() override
    {
        onRewardClicked = [this](int rewardId) { onItemClicked(rewardId); };
        buildRewards("reward_icon_layer",
                     {.grid = {.columns = 2, .columnGap = 4},
                      .names = {.tokenCount = "reward_num_text_label", .claimed = "reward_claimed_icon"},
                      .fill = markTier});
    }

    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2522");
        write("total_text_label", text("2519"));
        write("mine_title_label", text("2520"));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("0point_label"), text("2587"));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("getpoint_tips_label"), text("2588"));
        putButton(40085, [this] { event_roads::toContribute(scene(), activityType); });
    }

    int share() const { return GameManager::getInstance()->activityData.getFullActivityPlane(activityId); }

    void refreshTokenData() override
    {
        showDigits(need<Node>("total_num_layer"), progress(), Pictures);
        write("mine_num_label", std::to_string(share()));
    }

    void refreshRewardsLayer() override
    {
        rewardItems.refresh();
        // Only this one type of event asks the player to take part first, and only while the share
        // is 0. The two layers exclude each other, so one of them is always on show.
        const bool asksToJoin = activityType == ActivityType::FullServerPackages && share() == 0;
        show("$_show_layer", !asksToJoin);
        show("$_0point_layer", asksToJoin);

        const std::vector<ActivityAwardInfo> tiers = rewardItems.tiers();
        // The first unclaimed tier in list order wins. With the first claimed and the second and
        // third not, the second is shown. When all are claimed, next is the end of the list and
        // must not be read, so the goal nodes are hidden and showGoal is skipped.
        const auto next =
            std::ranges::find_if(tiers, [](const auto& tier) { return tier.state != RewardState::Claimed; });
        for (const char* name : {"show_title_label", "show_item_layer"}) show(name, next != tiers.end());
        show("allclaimed_img", next == tiers.end());
        if (next != tiers.end()) showGoal(*next);
    }

    void showGoal(const ActivityAwardInfo& tier)
    {
        putCentredText(need<QzLayer>("show_title_label"),
                       TextHelper::fillIn("2521", {{"<num>", std::to_string(tier.tokenCount)}}));
        PBase::initItemIcon(need<QzSprite>("item_icon"), tier.itemId);
        // A single item goes without a number.
        write("item_count_label", countOf(tier))->setVisible(tier.itemCount > 1);
    }

    void onItemClicked(int rewardId)
    {
        // The key is the same for every cell, so taps on different cells are checked together.
        if (!QzUtils::canClick("FULLSERVER_ITEM", 500)) return;
        playButtonEffect();
        // The tier is looked up at the moment of the tap, since its state may have changed after
        // the cell was built.
        const ActivityAwardInfo tier = reward(rewardId);
        if (!isStillOpen(scene(), *activityTemplate) || tier.state == RewardState::Claimed) return;
        if (tier.state == RewardState::Available) return claim(rewardId);
        showGoal(tier);
        // This point is reached only when the reward cannot be claimed. If no tokens are missing
        // all the same, the total is not what holds it back, and a tip is shown besides the goal.
        if (tier.missing() == 0) scene()->showTextTip(text("2586"));
    }
};

} // namespace

ActivityLayerBase* createFullServerEventActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<FullServerEventActivityLayer>(layout, row);
}
