/*
 * Shows the ranking within one camp, with the reward for each place on a tap. RankDialog copies
 * the list from ActivityModel once, while it is being built, so the ranking must have arrived
 * before showView is called. Refreshing only sends a request: the news of its arrival closes this
 * dialog, and the page listening to the same news opens a new one with the new list.
 */
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/RankMedal.h"
#include "config/RankRewards.h"
#include "config/tables/Events.h"
#include "events/ActivityModel.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/camps/CampDialogs.h"

namespace {

constexpr int Tiers = 3; // the last is for the third place and all below it

// Finds the row whose RankStr begins with the number of the tier. Any camp but Bright reads Dark's
// rows, and a tier without a row gives an empty list.
std::vector<ItemCount> rewardsOf(int camp, int tier)
{
    using namespace rank_rewards;
    for (const RankRewardTemplate* row : rowsOf(camp == ActivityModel::Bright ? BrightCamp : DarkCamp))
        if (leadingInt(row->RankStr) == tier) return itemsOf(row->RewardItemRun(), row->RewardCountRun());
    return {};
}

class RankDialog : public PanelDialog {
public:
    bool init(int activityId, int camp, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_40_top_popup.json", "top_popup_bg", scene))
            return false;
        camp_ = camp;
        need<Node>("dark_emblem")->setVisible(camp == ActivityModel::Dark);
        need<Node>("bright_emblem")->setVisible(camp == ActivityModel::Bright);
        onTap("title_refresh", [activityId, camp] {
            ActivityModel::getInstance()->sendGetCampFightRank(activityId, camp);
        })->noClickMoveEffect();
        showRankView();
        return true;
    }

    void onEnter() override
    {
        PanelDialog::onEnter();
        listen("EVENT_CAMP_FIGHT_RANK", [this](Event&) { closeDialog(); });
    }

private:
    // A place that nobody holds still shows what it would bring.
    void showRankView()
    {
        std::vector<RankRow> rows;
        for (const GuessScoreRank& entry : ActivityModel::getInstance()->campRankList)
            rows.push_back(rowOf(entry.rank, entry));
        while (rows.size() < Tiers) rows.push_back(rowOf(static_cast<int>(rows.size()) + 1, std::nullopt));
        putRankList(need<Node>("top_item_rect"), std::move(rows));
    }

    RankRow rowOf(int rank, const std::optional<GuessScoreRank>& entry)
    {
        // Places 1 and 2 have their own tier and the rest share the third: 17 gives min(17, 3) =
        // 3. The tier picks the pattern and the reward, while the row still shows 17.
        const int tier = std::min(rank, Tiers);
        // Copies the entry, because the optional passed in is a temporary that is gone before
        // putRankList gets to use this function.
        const auto fill = [this, rank, tier, entry](const LayoutPart& row) {
            showRank(row.root(), {"item_medal", "item_place_bg", "item_place_label"}, rank);
            // Without an entry the name label gets the layout's own text, and the score isn't
            // written.
            if (entry)
                row.write("item_ranking_name_label", entry->playerName);
            else
                row.writeOwnText("item_ranking_name_label");
            if (entry) row.write("item_ranking_num_label", std::to_string(entry->score));
            onCellTap(row.sprite("item_reward"),
                      [this, tier] { ActivityRewardDetailDialog::showView(rewardsOf(camp_, tier), ownerScene); });
        };
        return {need<QzLayer>("item0" + std::to_string(tier) + "_layer"), fill};
    }

    int camp_ = 0;
};

} // namespace

void CampFightRankPopView::showView(const ActivityTemplate& event, int camp, PBase* scene)
{
    openDialog<RankDialog>(scene, event.id(), camp);
}
