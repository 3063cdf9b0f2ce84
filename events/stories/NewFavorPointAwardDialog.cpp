/*
 * Shows the rewards of one character in a list, lets the player claim those that are available,
 * and dresses a figure in the reward items. Opening builds a row per reward once, then
 * refreshReward() paints the states; a successful claim comes back to refreshReward() and doesn't
 * rebuild the list. Rows are found by reward index, so fillRow() has to run for a reward before
 * its state can be drawn. The dialog keeps a pointer to the event, which must outlive it.
 */
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityHelper.h"
#include "events/pieces/AwardRows.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/EventFigure.h"
#include "events/stories/FavourDialogs.h"
#include "events/stories/Favours.h"
#include "events/stories/Flourish.h"

namespace {

class FavourAwardDialog : public TipDialog {
public:
    bool init(const ActivityTemplate& event, int character, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/activity/activity20_popup/activity20_rewards_popup.json", scene))
            return false;
        event_ = &event;
        character_ = character;
        write("title_text_label", TextHelper::translateEntryById("2593"));

        const std::vector<ActivityAwardInfo> rewards = favours::rewardsOf(event, character);
        // One cell is made per reward, so the sorted list below must hold exactly as many rewards
        // as this one, or the cell iterator runs past the end.
        const Cells made = putCells({.area = need<Node>("item_list_rect"), .pattern = need<QzLayer>("item_list_layer")},
                                    rewards.size());
        for (auto cell = made.cells.begin(); const ActivityAwardInfo& reward : sortedForDialog(rewards))
            fillRow(LayoutPart(*cell++), reward);
        refreshReward();

        // The figure gets the items in the order of favours::rewardsOf(), not in the sorted order
        // of the rows.
        std::vector<int> items;
        for (const ActivityAwardInfo& reward : rewards) items.push_back(reward.itemId);
        EventFigure::dress(EventFigure::putModel(need<Node>("model")), items);
        return true;
    }

private:
    void fillRow(const LayoutPart& row, const ActivityAwardInfo& reward)
    {
        // The key is the reward's own index and not its place in the list, because the list is
        // sorted differently.
        rows_[reward.rewardIndex] = row;
        row.root()->setName("award_" + std::to_string(reward.rewardIndex));
        PBase::initItemIcon(row.sprite("item_icon"), reward.itemId);
        row.write("lovepoint_label", TextHelper::translateEntryById("2499"));
        row.write("lovpoint_num_label", std::to_string(reward.tokenCount));
        if (isDressItem(reward.itemId))
            row.write("item_name_label", ItemConfigHelper::getItemName(reward.itemId));
        else
            row.write("item_num_label", "x" + std::to_string(reward.itemCount));
        // The id is copied into the callback, since the reward itself belongs to a vector that is
        // gone when init() returns.
        onCellTap(row.sprite("item_list_bg"), [this, id = reward.rewardIndex] { claim(id); });
    }

    // Rows keep their places.
    void refreshReward()
    {
        // States are read afresh here, as the vector that init() used is a snapshot from before
        // any claim.
        for (const ActivityAwardInfo& reward : favours::rewardsOf(*event_, character_)) {
            const LayoutPart& row = rows_[reward.rewardIndex];
            // Claimed takes frame 3 and Available frame 2; whatever else the state may be falls to
            // frame 1 with neither icon.
            const bool isClaimed = reward.state == RewardState::Claimed, waits = reward.state == RewardState::Available;
            row.showPicture("item_list_bg", std::string("game/ui/system/activity/template20/20_reward_list_frame_0") +
                                                (isClaimed ? "3"
                                                 : waits   ? "2"
                                                           : "1") +
                                                ".png");
            row.show("claimed_icon", isClaimed);
            row.show("claim_notice_icon", waits);
        }
    }

    void claim(int rewardId)
    {
        // The state is looked up at the moment of the tap, so a tap on a claimed or still locked
        // row ends here without a request.
        const auto reward = ActivityHelper::getReward(*event_, rewardId);
        if (!reward || reward->state != RewardState::Available) return;
        auto celebrate = whileShown([this] {
            refreshReward();
            const Node* figure = need<Node>("model");
            playFlourish("game/skeleton/Reward/Reward", "Reward", figure->parent(), figure->position(),
                         figure->zOrder() + 1);
        });
        claimEventReward(*event_, rewardId, {.report = [celebrate](const Receipt&) mutable {
            celebrate();
            // Sent after the rows of this dialog are redrawn, so that other listeners come second.
            Events::get().dispatch(favours::Changed);
        }});
    }

    const ActivityTemplate* event_ = nullptr;
    int character_ = 0;
    std::map<int, LayoutPart> rows_; // by reward
};

} // namespace

void NewFavorPointAwardDialog::showView(const ActivityTemplate& event, int character, PBase* scene)
{
    if (auto* dialog = engine::create<FavourAwardDialog>(event, character, scene)) dialog->show(scene);
}
