// A ladder of tiers, climbed with the points of tasks. Each has a reward for everybody and one for those with the pass.
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/tasks/DailyTaskDialog.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventTips.h"
#include "events/shops/EventPass.h"
#include "events/shops/ItemCell.h"
#include "events/shops/PackageInfoDialog.h"

namespace {

// One of the two rewards of a tier.
struct Prize {
    // The template is looked up by this key at each use, so a prize is small and can be copied
    // into the taps.
    int tierKey = 0;
    bool isPaid = false;

    const PassTemplate& tier() const { return PassTemplate::get(tierKey); }
    // Free rewards count from 0 and paid ones from FirstPaidPassReward: the tier with key 3 has
    // reward 2 and reward FirstPaidPassReward + 2. A key above FirstPaidPassReward would give a
    // free reward the id of a paid one.
    int rewardId() const { return tierKey - 1 + (isPaid ? event_rules::FirstPaidPassReward : 0); }
    ItemCount item() const
    {
        return isPaid ? ItemCount{tier().ItemB1, tier().NumB1} : ItemCount{tier().ItemA1, tier().NumA1};
    }
    std::string prefix() const { return isPaid ? "pass_" : "free_"; } // of its nodes

    bool isClaimed() const { return events().isClaimActivityReward(tier().ActivityId, rewardId()); }
    // Reaching the exact number is enough: a tier at 100 is open with 100 points and not with 99.
    bool isReached() const { return events().getActivityPlane(tier().ActivityId, 0) >= tier().TokenNum; }
    // Free rewards are never locked.
    bool isLocked() const { return isPaid && !event_pass::isBought(ActivityTemplate::get(tier().ActivityId)); }

    static const ActivityData& events() { return GameManager::getInstance()->activityData; }
};

// Both the figure and the collection count use this list, so they agree on what counts as clothes.
// Recipes are included, other items are not.
std::vector<int> paidClothesOf(const PassTemplate& tier)
{
    std::vector<int> items = itemsOf(tier.ItemBRun());
    std::erase_if(items, [](int id) { return !isDressItem(id) && !isRecipe(id); });
    return items;
}

// Holds both rewards of a tier and draws them once the row has a view. fillView does what stays
// the same, refresh what changes with points, claims and the pass. A tap goes to the page through
// onTap_ with the reward it belongs to.
class TierRow : public LazyRow {
public:
    bool init(QzLayer* design, int tierKey, std::function<void(Prize)> onTap)
    {
        // The free reward must be first and the paid one last, since refresh and fillView use
        // front() and back() by that order.
        prizes_ = {{{tierKey, false}, {tierKey, true}}};
        onTap_ = std::move(onTap);
        setName("tier_" + std::to_string(tierKey));
        return LazyRow::init(design);
    }

    void refresh() const
    {
        for (const Prize& prize : prizes_) {
            parts().show(prize.prefix() + "item_claimed_icon", prize.isClaimed());
            // The lock plays no part in this, so a paid reward that is reached shows both dot and
            // lock until the pass is bought.
            parts().show(prize.prefix() + "item_claim_reddot", prize.isReached() && !prize.isClaimed());
        }
        parts().show("pass_item_locked_icon", prizes_.back().isLocked());
        // Both rewards belong to the same tier, so asking one of them is enough.
        parts().show("point_reached_bg", prizes_.front().isReached());
    }

private:
    void fillView() override
    {
        parts().write("point_count_label", std::to_string(prizes_.front().tier().TokenNum));
        for (const Prize& prize : prizes_) {
            auto* cell = parts().find<QzLayer>(prize.prefix() + "reward_layer");
            if (!cell) continue;
            // An item id of 0 means that the tier has no such reward, and its cell is hidden.
            cell->setVisible(prize.item().itemId != 0);
            if (cell->isVisible()) showItemCell(LayoutPart(cell), prize.item(), prize.prefix());
            onCellTap(cell, [this, prize] { onTap_(prize); });
        }
        // refreshRewardsLayer skips rows without a view, so a row that gets one later has to catch
        // up here.
        refresh();
    }

    std::array<Prize, 2> prizes_;
    std::function<void(Prize)> onTap_;
};

class PassAwardView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_30_pass.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Tasks give points, so the page is shown afresh once their dialog, opened by openTasks,
        // has closed.
        listen("EVENT_DAILYTASK_CLOSE", [this](Event&) { doShowEvent(); });
    }

private:
    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        for (const char* name : {"pass_layer", "pass_point_layer", "point_reward_layer"}) keepToEdge(name, {1, 0});
    }

    std::string helpText() override { return TextHelper::translateEntryById("2631"); }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        onTap("pass_point_add", [this] { openTasks(); })->noClickMoveEffect();
        onTap("pass_icon", [this] { offerPass(); })->noClickMoveEffect();
    }

    void initRewardLayer() override
    {
        auto* design = need<QzLayer>("reward_layer");
        auto* area = need<Node>("reward_rect");
        std::vector<LazyRow*> rows;
        // Each tier gets its row now, in the order of tiersOf. The rows share one design, which is
        // itself hidden afterwards.
        for (const PassTemplate* tier : event_pass::tiersOf(activityId))
            rows.push_back(create<TierRow>(design, tier->id(), [this](Prize prize) { onItemClicked(prize); }));
        design->setVisible(false);
        list_ = create<LazyRowList>(rows, Rect({}, area->contentSize()));
        area->addChild(list_);
        pointOnwards(list_, need<Node>("reward_down_tips"), design->contentSize().height);
    }

    void refreshModel() override
    {
        // The figure wears the clothes of the paid rewards from all tiers together, whether they
        // have been claimed or not.
        std::vector<int> clothes;
        for (const PassTemplate& tier : PassTemplate::all())
            if (tier.ActivityId == activityId) std::ranges::copy(paidClothesOf(tier), std::back_inserter(clothes));
        figure.dress(clothes);
    }

    // --- refreshing ---

    void refreshTokenData() override { write("pass_point_label", std::to_string(progress())); }

    void refreshCollectCountView() override
    {
        // Counts pieces and not tiers. If one tier has three pieces and another has one, claiming
        // the first gives 3 of 4. A tier without clothes adds nothing to either number.
        std::ptrdiff_t claimed = 0, all = 0;
        for (const PassTemplate* tier : event_pass::tiersOf(activityId)) {
            const std::ptrdiff_t pieces = std::ssize(paidClothesOf(*tier));
            all += pieces;
            // Only the paid reward matters here, because the pieces come from that side alone.
            if (Prize{tier->id(), true}.isClaimed()) claimed += pieces;
        }
        showCollected(claimed, all);
    }

    void refreshRewardsLayer() override
    {
        const bool isBought = event_pass::isBought(*activityTemplate);
        need<Node>("pass_coupon_hint_img")->setVisible(!event_pass::couponProductOf(*activityTemplate).empty());
        need<Node>("pass_unlock_icon")->setVisible(!isBought);
        need<Node>("pass_activated_icon")->setVisible(isBought);
        // Rows that have no view yet have no nodes to change. They read the current state when
        // their view is filled.
        for (const TierRow* row : list_->rows<TierRow>())
            if (row->hasView()) row->refresh();
    }

    // --- taps ---

    void openTasks()
    {
        if (!ownerScene->onLockFunctionButtonClick(features::Tasks)) return;
        // The closing is announced by an event instead of a call to this page. The function
        // captures nothing, so it does no harm if the page is gone before the dialog.
        if (TipDialog* dialog = DailyTaskDialog::showView(ownerScene, DailyTaskPage::Daily))
            dialog->setOnDialogCloseByTipModalDialog(
                [](ZvModalDialog*) { Events::get().dispatch("EVENT_DAILYTASK_CLOSE"); });
    }

    void offerPass()
    {
        // The icon stays tappable, but does nothing once the pass is bought or if its package
        // can't be found.
        if (packageById(event_pass::packageOf(*activityTemplate)) && !event_pass::isBought(*activityTemplate))
            PassAwardBuyView::showView(*activityTemplate, ownerScene);
    }

    void onItemClicked(Prize prize)
    {
        playButtonEffect();
        // The event may have ended while the page was open.
        if (!isStillOpen(ownerScene, *activityTemplate)) return;
        // All three must hold for a claim. In every other case the tap shows the item: too few
        // points, already claimed, or a paid reward without the pass. Nothing is marked as claimed
        // here, since the rows read that from the activity data at their next refresh.
        if (prize.isReached() && !prize.isClaimed() && !prize.isLocked())
            return ActivityModel::sendGetActivityRewardReq(*activityTemplate, prize.rewardId());
        const auto [itemId, count] = prize.item();
        ownerScene->showItemDetail(itemId, count, PBase::ItemZ, PBase::PopsIn, RibbonType::Rarity, ButtonType::None);
    }

    LazyRowList* list_ = nullptr; // a node of the layout
};

} // namespace

ActivityViewBase* createPassAwardView(const PageRequest& request) { return create<PassAwardView>(request); }
