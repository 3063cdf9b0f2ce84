// Presents for purchases with real money: for one of a certain price, or in tiers for their number.
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RechargeBundles.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventRoads.h"
#include "events/shops/Recharges.h"

namespace {

// The page has a single reward, with index 0, and its state decides whether the store button, the
// claim button or the claimed mark is shown.
class RechargeRewardOfOneActivityLayer : public ActivityLayerBase {
    void doFristShowEvent() override
    {
        putRichText(need<QzLayer>(named("$_txt_label")), recharges::descriptionOf(*activityTemplate));
        // The inner callback reads storeButton_ through this when it runs, by which time the
        // assignment is done. Capturing the pointer by value here would take the null it held
        // before.
        storeButton_ = putButton(
            40063, [this] { event_roads::toRecharge(scene(), [this] { storeButton_->setEnabled(false, true); }); });
        claimButton = putButton(40016, [this] { onRewardClicked(0); });
    }

    // Uses both buttons without a null check, so doFristShowEvent must have created them first.
    void refreshRewardsLayer() override
    {
        const RewardState state = reward(0).state;
        storeButton_->setVisible(state == RewardState::NotReached);
        claimButton->setVisible(state == RewardState::Available);
        show("$_claim", state == RewardState::Claimed);
    }

    TextButton *storeButton_ = nullptr, *claimButton = nullptr; // nodes of the layout
};

// initRewardLayer builds a row for each tier and stores its claim button by reward index; the mark
// function finds the button there when it shows a tier's state.
class AccumulatedRechargeActivityLayer : public ActivityLayerBase {
    void initRewardLayer() override
    {
        // at() throws for a tier without a button, so this may run only after buildRow has stored
        // one for that tier.
        const auto mark = [this](QzLayer* row, const ActivityAwardInfo& tier) {
            TextButton* button = claimButtons_.at(tier.rewardIndex);
            // A claimed tier swaps its button for the claimed icon. One not yet reached keeps the
            // button, but it takes no touches.
            button->setVisible(tier.state != RewardState::Claimed);
            button->setTouchEnabledGrayEffect(tier.state == RewardState::Available);
            LayoutPart(row).show("claimed_icon", tier.state == RewardState::Claimed);
        };
        rewardItems.build(*activityTemplate,
                          {.grid = {need<Node>("reward_list_rect"), need<QzLayer>("reward_layer")}, .fill = mark});
        for (const ActivityAwardInfo& tier : rewardItems.tiers())
            buildRow(LayoutPart(rewardItems.cell(tier.rewardIndex)), tier);
    }

    void buildRow(const LayoutPart& row, const ActivityAwardInfo& tier)
    {
        putRichText(row.find<QzLayer>("get_condition_label"),
                    TextHelper::fillIn("2581", {{"<num>", std::to_string(tier.tokenCount)}}), RichTextAlign::Left);
        // The handler copies the reward index, because the tier is a reference that belongs to the
        // caller's loop.
        claimButtons_[tier.rewardIndex] =
            putButtonIn(row, 40102, [this, id = tier.rewardIndex] { sendGetActivityAward(id); });
        // The layout's own item serves as a pattern and stays hidden. The items of the bundle get
        // copies of it in one row, at places 0, 1, 2 and so on.
        auto* pattern = row.find<QzLayer>("item_layer");
        pattern->setVisible(false);
        for (int place = 0; const auto& [item, count] : rechargeBundle(tier.itemId)) {
            const LayoutPart slot = copyBeside(pattern, place++, 0);
            PBase::initItemIcon(slot.sprite("item_icon"), item);
            // A single item shows no number; a count of 5 shows "5".
            slot.write("price_label", count > 1 ? std::to_string(count) : "");
        }
    }

    std::vector<int> clothes() const override { return recharges::clothesOf(*activityTemplate); }

    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2585");
        putButton(40103, [this] { event_roads::toRecharge(scene()); });
        fold_.init(rewardItems.list(), need<Node>("turn_layer"), need<QzSprite>("list_turn_btn"),
                   ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
    }

    void refreshTokenData() override
    {
        write(named(nodes->tokenCount), TextHelper::fillIn("2582", {{"<num>", std::to_string(progress())}}));
    }

    // mayClaim decides first, and claim runs only if it agrees. The tips given here replace the
    // text for a tier that is not reached yet.
    void sendGetActivityAward(int rewardId)
    {
        playButtonEffect();
        const TierTips tips{.notReached = [](const ActivityAwardInfo&) { return text("2450"); }};
        if (mayClaim(scene(), *activityTemplate, rewardId, tips)) claim(rewardId);
    }

    // Filled in buildRow. The pointers do not own the buttons.
    std::map<int, TextButton*> claimButtons_; // nodes of the layout, by reward
    FoldingList fold_;
};

} // namespace

ActivityLayerBase* createRechargeRewardOfOneActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<RechargeRewardOfOneActivityLayer>(layout, row);
}

ActivityLayerBase* createAccumulatedRechargeActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<AccumulatedRechargeActivityLayer>(layout, row);
}
