// Presents for purchases with real money: for one of a certain price, or in tiers for their number.
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Purchases.h"
#include "engine/nodes/Particles.h"
#include "events/ActivityHelper.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/Bar.h"
#include "framework/nodes/QzSprite.h"

namespace {

class RechargeView : public ActivityViewBase {
protected:
    TextButton* putStoreButton(int style)
    {
        return putButton(style, [this] {
            constexpr int RechargeTask = 82;
            playButtonEffect();
            roadOfTask(RechargeTask)->take(ownerScene);
        });
    }

    std::vector<ActivityAwardInfo> tiers() const { return ActivityHelper::getRewards(*activityTemplate); }
};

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
        std::string text = activityTemplate->info1;
        TextHelper::replacePattern(text, "<iapid>",
                                   IapManager::getInstance()->getIapItemStringPriceByIapKey(activityTemplate->Para));
        putRichText(need<QzLayer>("activity05_txt_label"), text);
        storeButton_ = putStoreButton(40063);
        claimButton_ = putButton(10052, [this] { onReceiveItemClicked(0); });
    }

    void refreshRewardsLayer() override
    {
        const RewardState state = tiers().front().state;
        storeButton_->setVisible(state == RewardState::NotReached);
        claimButton_->setVisible(state == RewardState::Available);
        need<Node>("claimed_icon")->setVisible(state == RewardState::Claimed);
    }

    TextButton *storeButton_ = nullptr, *claimButton_ = nullptr; // nodes of the layout
};

// The slots of this event name bundles in place of items.
std::vector<ItemCount> bundleOf(const ActivityAwardInfo& tier)
{
    const RechargeReward& row = RechargeReward::get(tier.itemId);
    std::vector<ItemCount> items{{row.item1ID, row.item1Num},
                                 {row.item2ID, row.item2Num},
                                 {row.item3ID, row.item3Num},
                                 {row.item4ID, row.item4Num},
                                 {row.item5ID, row.item5Num}};
    std::erase_if(items, [](const ItemCount& item) { return item.count <= 0; });
    return items;
}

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
        const float step = need<Node>("progress_bar")->contentSize().width / static_cast<float>(lastGoal());
        for (const ActivityAwardInfo& tier : tiers()) {
            Node* cell = pattern->clone(false, true)->nodeInstance();
            cell->setName("tier_" + std::to_string(tier.rewardIndex));
            cell->setX(pattern->x() + step * static_cast<float>(tier.tokenCount));
            pattern->parent()->addChild(cell, pattern->zOrder());
            UILabelHelper::writeIn(cell, "times_label", std::to_string(tier.tokenCount));
            PBase::setDressUpButtonTouchEvents(
                dynamic_cast<QzSprite*>(cell->findByName("reward_icon")),
                [this, id = tier.rewardIndex](Node*, QzTouchEvent&) { onReceiveItemClicked(id); });
            addSparkle(cell->findByName("reward_claimed_icon"));
            cells_.push_back(cell);
        }
        pattern->setVisible(false);
    }

    static void addSparkle(const Node* mark)
    {
        auto* sparkle = engine::create<engine::Particles>("particles/swap.plist");
        if (!sparkle) return;
        sparkle->setName("reward_sparkle");
        sparkle->setPosition(mark->position());
        mark->parent()->addChild(sparkle, mark->zOrder() + 1);
    }

    // Of each bundle, the clothes that it begins with.
    void refreshModel() override
    {
        std::vector<int> clothes;
        for (const ActivityAwardInfo& tier : tiers())
            for (const ItemCount& item : bundleOf(tier)) {
                if (!isRecipe(item.itemId) && !isDressItem(item.itemId)) break;
                clothes.push_back(item.itemId);
            }
        figure.dress(clothes);
    }

    void refreshTokenData() override
    {
        write("recharge_times_label", TextHelper::fillIn("2582", {{"<num>", std::to_string(progress())}}));
    }

    void refreshCollectCountView() override
    {
        std::size_t claimed = 0, all = 0;
        for (const ActivityAwardInfo& tier : tiers()) {
            all += bundleOf(tier).size();
            if (tier.state == RewardState::Claimed) claimed += bundleOf(tier).size();
        }
        write("collect_label",
              TextHelper::translateEntryById("2403") + std::to_string(claimed) + "/" + std::to_string(all));
    }

    void refreshRewardsLayer() override
    {
        showProgress(need<QzSprite>("progress_bar"), progress(), lastGoal());
        for (const ActivityAwardInfo& tier : tiers()) {
            const Node* cell = cells_.at(static_cast<std::size_t>(tier.rewardIndex));
            showTierState(cell, tier.state, {.claimed = "reward_claimed_icon", .available = "reward_claim_reddot"});
            if (Node* sparkle = cell->findByName("reward_sparkle"))
                sparkle->setVisible(tier.state == RewardState::Available);
        }
    }

    void onReceiveItemClicked(int rewardId) override
    {
        const ActivityAwardInfo tier = tiers().at(static_cast<std::size_t>(rewardId));
        if (tier.state == RewardState::Available || !ActivityHelper::isOpen(activityTemplate))
            return RechargeView::onReceiveItemClicked(rewardId);
        playButtonEffect();
        ActivityRewardDetailDialog::showView(bundleOf(tier), ownerScene);
    }

    int lastGoal() const { return tiers().empty() ? 1 : std::max(1, tiers().back().tokenCount); }

    std::vector<Node*> cells_; // nodes of the layout, by reward
};

} // namespace

ActivityViewBase* createRechargeRewardView(const PageRequest& request) { return create<RechargeRewardView>(request); }
ActivityViewBase* createAccumulatedRechargeView(const PageRequest& request)
{
    return create<AccumulatedRechargeView>(request);
}
