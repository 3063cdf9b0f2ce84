// Presents for purchases with real money: for one of a certain price, or in tiers for their number.
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RechargeBundles.h"
#include "events/ActivityHelper.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventRoads.h"
#include "events/shops/Recharges.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Shared by both pages: the button that leads to the store, and access to the event's rewards with
// their states.
class RechargeView : public ActivityViewBase {
protected:
    void putStoreButton(int style)
    {
        // The inner function switches the button off when it is called. It reads storeButton_ only
        // then, so it doesn't matter that the member is assigned after the function is made.
        storeButton_ = putButton(
            style, [this] { event_roads::toRecharge(ownerScene, [this] { storeButton_->setEnabled(false, true); }); });
    }

    // Asked for anew at each call, so that the states are current. The result is a temporary: keep
    // a copy of what is needed, not a reference into it.
    std::vector<ActivityAwardInfo> tiers() const { return ActivityHelper::getRewards(*activityTemplate); }

    TextButton* storeButton_ = nullptr; // a node of the layout
};

// Has a single reward, at index 0, and shows either the way to the store, the claim button or the
// claimed icon.
class RechargeRewardView : public RechargeView {
public:
    bool init(const PageRequest& request)
    {
        return RechargeView::init(request, "game/json/UI/System/event/event_07_recharge.json");
    }

private:
    void adaptOnResolution() override
    {
        RechargeView::adaptOnResolution();
        keepToEdge("offer_layer", {0, -1});
    }

    void initInfoLayer() override
    {
        RechargeView::initInfoLayer();
        putRichText(need<QzLayer>("activity05_txt_label"), recharges::descriptionOf(*activityTemplate));
        putStoreButton(40063);
        claimButton_ = putButton(10052, [this] { onReceiveItemClicked(0); });
    }

    void refreshRewardsLayer() override
    {
        // Needs at least one reward, as front() of an empty list is undefined. The state is copied
        // because the list is gone after this line.
        const RewardState state = tiers().front().state;
        storeButton_->setVisible(state == RewardState::NotReached);
        claimButton_->setVisible(state == RewardState::Available);
        need<Node>("claimed_icon")->setVisible(state == RewardState::Claimed);
    }

    TextButton* claimButton_ = nullptr; // a node of the layout
};

// Sets the tiers along a progress bar, each at the number of purchases it asks for. Places and
// progress use the same lastGoal, so that the filled part of the bar can be compared with the
// tiers.
class AccumulatedRechargeView : public RechargeView {
public:
    bool init(const PageRequest& request)
    {
        return RechargeView::init(request, "game/json/UI/System/event/event_22_rechargetimes.json");
    }

private:
    void adaptOnResolution() override
    {
        RechargeView::adaptOnResolution();
        keepToEdge("progress_layer", {0, -1});
    }

    void initInfoLayer() override
    {
        RechargeView::initInfoLayer();
        putStoreButton(40103);
    }

    std::string helpText() override { return TextHelper::translateEntryById("2585"); }

    void initRewardLayer() override
    {
        auto* pattern = need<QzLayer>("recharge_reward_layer");
        // The width of one purchase on the bar. With a bar of 600 and a last goal of 10 it is 60,
        // so a tier for 3 purchases sits at 180 and the last one at the end, at 600.
        const float step = need<Node>("progress_bar")->contentSize().width / static_cast<float>(lastGoal());
        for (const ActivityAwardInfo& tier : tiers()) {
            const LayoutPart cell = copyBeside(pattern, {step * static_cast<float>(tier.tokenCount), 0});
            cell.root()->setName("tier_" + std::to_string(tier.rewardIndex));
            cell.write("times_label", std::to_string(tier.tokenCount));
            // The index is copied into the function, since the tier itself goes away with the
            // temporary list.
            PBase::setDressUpButtonTouchEvents(
                cell.sprite("reward_icon"),
                [this, id = tier.rewardIndex](Node*, QzTouchEvent&) { onReceiveItemClicked(id); });
            // Cells are added in the order of the list but read by rewardIndex later. The indexes
            // must therefore run 0, 1, 2 in that same order.
            cells_.push_back(cell);
        }
    }

    void refreshModel() override { figure.dress(recharges::clothesOf(*activityTemplate)); }

    void refreshTokenData() override
    {
        write("recharge_times_label", TextHelper::fillIn("2582", {{"<num>", std::to_string(progress())}}));
    }

    void refreshCollectCountView() override
    {
        // Counts the items in the bundles, not the tiers. With bundles of 2, 3 and 5 items, of
        // which the first two are claimed, 5 of 10 are shown.
        std::ptrdiff_t claimed = 0, all = 0;
        for (const ActivityAwardInfo& tier : tiers()) {
            const std::ptrdiff_t items = std::ssize(rechargeBundle(tier.itemId));
            all += items;
            if (tier.state == RewardState::Claimed) claimed += items;
        }
        showCollected(claimed, all);
    }

    void refreshRewardsLayer() override
    {
        showProgress(need<QzSprite>("progress_bar"), progress(), lastGoal());
        for (const ActivityAwardInfo& tier : tiers()) {
            // at() throws if a reward has no cell, so initRewardLayer must have run for the same
            // tiers.
            const LayoutPart& cell = cells_.at(static_cast<std::size_t>(tier.rewardIndex));
            showTierState(cell.root(), tier.state,
                          {.claimed = "reward_claimed_icon", .available = "reward_claim_reddot"});
            showSparkles(cell.find("reward_claimed_icon"), tier.state == RewardState::Available);
        }
    }

    void onReceiveItemClicked(int rewardId) override
    {
        const ActivityAwardInfo tier = tiers().at(static_cast<std::size_t>(rewardId));
        // The base class handles the claim, and also any tap after the event is over. While it is
        // open, a tier that isn't reached or is already claimed shows the contents of its bundle
        // instead.
        if (tier.state == RewardState::Available || !ActivityHelper::isOpen(activityTemplate))
            return RechargeView::onReceiveItemClicked(rewardId);
        playButtonEffect();
        ActivityRewardDetailDialog::showView(rechargeBundle(tier.itemId), ownerScene);
    }

    // Takes the last tier as the highest, so the list must be in ascending order. The result is at
    // least 1, even without tiers, because initRewardLayer divides by it.
    int lastGoal() const { return tiers().empty() ? 1 : std::max(1, tiers().back().tokenCount); }

    std::vector<LayoutPart> cells_; // by reward
};

} // namespace

ActivityViewBase* createRechargeRewardView(const PageRequest& request) { return create<RechargeRewardView>(request); }
ActivityViewBase* createAccumulatedRechargeView(const PageRequest& request)
{
    return create<AccumulatedRechargeView>(request);
}
