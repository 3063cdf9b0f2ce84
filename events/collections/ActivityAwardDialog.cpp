/*
 * Lists the reward tiers of an event in a dialog and claims them there. init() builds the rows
 * once and keeps them by reward index; refreshReward() then only switches what they show, at first
 * and after a claim. Other screens are told of a claim at once by
 * "EVENT_TRANSFORMATION_REFRESHVIEW", and of the changed model only when the dialog closes.
 */
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "events/collections/MakeoverDialogs.h"
#include "events/pieces/AwardRows.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/TierList.h"

namespace {

class AwardDialog : public TipDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_24_change_popup01.json", scene)) return false;
        // Only the address is kept, so the event's row must outlive the dialog.
        event_ = &event;
        setDialogTouchRect("rewards_bg");
        writeOwnText("title_text_label");

        // Cells and tiers are matched by position below, so the order is settled before the cells
        // are made.
        const std::vector<ActivityAwardInfo> tiers = sortedForDialog(ActivityHelper::getRewards(event));
        const Cells made = putCells(
            {.area = need<Node>("item_rect"), .pattern = need<QzLayer>("activity_listcontent_layer")}, tiers.size());
        for (std::size_t i = 0; i < tiers.size(); ++i) fillRow(LayoutPart(made.cells[i]), tiers[i]);
        refreshReward();
        return true;
    }

private:
    void onShow() override
    {
        setClickOutsideCloseByTipModalDialog(true);
        setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) {
            // Closing after a mere look tells nobody, since hasClaimed_ is set only by a claim.
            if (hasClaimed_) Events::get().dispatch("EVENT_TRANSFORMATION_MODELCHANGE");
        });
    }

    void fillRow(const LayoutPart& row, const ActivityAwardInfo& tier)
    {
        // Has to be filled before refreshReward(), which looks its rows up here.
        rows_[tier.rewardIndex] = row;
        row.root()->setName("award_" + std::to_string(tier.rewardIndex));
        PBase::initItemIcon(row.sprite("activity_award_icon"), tier.itemId);
        // Clothes show their name; other items show their count, such as "x5".
        row.write("activity_name_label", isDressItem(tier.itemId) ? ItemConfigHelper::getItemName(tier.itemId)
                                                                  : "x" + std::to_string(tier.itemCount));
        row.writeOwnText("activity_score_label");
        row.write("activity_number_label", std::to_string(tier.tokenCount));
        row.writeOwnText("activity_claim_label");
        // The id is copied because `tier` refers to a list that is gone when init() returns.
        onCellTap(row.sprite("activity_claim_btn"), [this, id = tier.rewardIndex] { claim(id); });
    }

    // Rows keep their places.
    void refreshReward()
    {
        // Asks for the tiers again, as their states change with a claim. Rows are found by reward
        // index, so this list may have another order than the sorted one in init().
        for (const ActivityAwardInfo& tier : ActivityHelper::getRewards(*event_)) {
            const LayoutPart& row = rows_[tier.rewardIndex];
            row.show("activity_available_layer", tier.state == RewardState::Available);
            row.show("activity_unacommpolished_layer", tier.state == RewardState::NotReached);
            row.show("activity_received_layer", tier.state == RewardState::Claimed);
            showTierState(row.root(), tier.state, {.background = "activity_list_bg"});
        }
    }

    void claim(int rewardId)
    {
        if (!mayClaim(ownerScene, *event_, rewardId)) return;
        // Only this part touches the dialog, so only this part is bound to its being shown. The
        // event in the report below goes out even if the dialog has been closed meanwhile.
        auto refresh = whileShown([this] {
            refreshReward();
            hasClaimed_ = true;
        });
        claimEventReward(*event_, rewardId, {.report = [refresh](const Receipt&) mutable {
            refresh();
            Events::get().dispatch("EVENT_TRANSFORMATION_REFRESHVIEW");
        }});
    }

    const ActivityTemplate* event_ = nullptr;
    std::map<int, LayoutPart> rows_; // by reward
    bool hasClaimed_ = false;
};

} // namespace

void ActivityAwardDialog::showView(const ActivityTemplate& event, PBase* scene)
{
    // A dialog whose layout fails to load is null here, and nothing is shown.
    if (auto* dialog = engine::create<AwardDialog>(event, scene)) dialog->show(scene);
}
