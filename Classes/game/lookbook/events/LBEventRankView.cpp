/*
 * Shows the weekly ranking of sponsors: the rewards, the player's own place, the ranked players
 * and the time until the phase ends. Everything is read from the model's ranking while init runs,
 * so the data has to be there before the page is created; the scene opens it on
 * EVENT_LBEVENT_GETSPONSORRANK. Only the countdown goes on changing afterwards.
 */
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/scene/draws/RandomBoxDialogs.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"

namespace {

const PlayerData& me() { return GameManager::getInstance()->playerData; }

std::string withLevel(const std::string& name, int level)
{
    return name + ' ' + TextHelper::translateEntryById("500012") + std::to_string(level);
}

// A light row that keeps its sponsor and the scene until fillView builds what is seen. It holds a
// copy of the record, so a later change to the model's ranking doesn't reach it.
class SponsorRow : public LazyRow {
public:
    bool init(QzLayer* pattern, const LookBookHotRankItemInfo& sponsor, LBEventScene* scene)
    {
        sponsor_ = sponsor;
        scene_ = scene;
        setName("player_" + std::to_string(sponsor.playerId));
        return LazyRow::init(pattern);
    }

private:
    void fillView() override
    {
        // Decides between two icons that exclude each other: the player's own row is marked as
        // hers, and the others offer a visit.
        const bool isOwn = sponsor_.playerId == me().userCode;
        showRank(this, {.medal = "fame_rank_icon", .plate = "-", .number = "fame_rank4_label"}, sponsor_.rank);
        // Names vary in length, so this goes through writeLine, which shrinks the text to its
        // placeholder; the score is written plainly.
        lbevent::writeLine(LayoutPart(this), "fame_name_label", withLevel(sponsor_.name, sponsor_.level));
        parts().write("fame_integral_label", std::to_string(sponsor_.score));
        parts().show("fame_myrank_icon", isOwn);
        parts().show("fame_visit_icon", !isOwn);
        onPartTap("fame_visit_icon", [this] { scene_->onVisitPlayer(sponsor_.playerId); });
    }

    LookBookHotRankItemInfo sponsor_;
    LBEventScene* scene_ = nullptr;
};

class LBEventRankView : public LBEventPage {
public:
    bool init(LBEventScene* scene)
    {
        if (!LBEventPage::init(
                scene, "lb_event_fame",
                {.top = {"i_sponsor_title_label", "lb_reward_text_layer", "lb_fame_reward_layer", "lb_fame_time_layer"},
                 .bottom = {"button_10056", "fame_rank_i_layer"},
                 .areas = {"fame_bg", "rank_list_rect"},
                 .centred = {"event_bg"}}))
            return false;
        const WeeklyRanking& ranking = model().ranking;
        putButton(10056, lbevent::guarded([this] { goToSponsorPage(); }));
        // The label's user string holds the id of its text. In phase 3 the translation is followed
        // by "(3)".
        write("tips_label", TextHelper::translateEntryById(need<QzLayer>("tips_label")->getUserString()) + '(' +
                                std::to_string(ranking.phase) + ')');
        initAward();
        showOwnPlace(ranking);
        showRows(ranking);

        lbevent::countDown(LayoutPart(this), "lb_fame_end_time_label", model().rankPhaseEndTime);
        return true;
    }

private:
    void initAward()
    {
        putScrollingText(need<QzLayer>("lb_reward_text_label"), TextHelper::translateEntryById("700256"),
                         need<Node>("rules_down_icon"));
        // Only boxes open a dialog with their contents; a tap on another item does nothing. The
        // scene is captured by itself, since the dialog needs nothing else of the page.
        const auto lookInto = [scene = scene_](int item) {
            if (isBoxItem(item)) RandomBoxDetailDialog::showView(item, scene);
        };
        WeeklyRanking::putRewards(*this, {.rewards = rank_rewards::Sponsors,
                                          .area = "reward_rect",
                                          .digit = "rank_count",
                                          .share = "rank_percent_label",
                                          .ranksByKey = true,
                                          .onItem = lookInto});
    }

    // Fills the separate line for the player herself, whether or not she is among the listed
    // sponsors. Her name comes from the player data, but her level is looked up as an owned item.
    void showOwnPlace(const WeeklyRanking& ranking)
    {
        const LayoutPart line(need<Node>("fame_rank_i_layer"));
        ranking.showOwnRank(line, "fame_rank_i_icon", "fame_rank4_i_label", "fame_rankn_i_label");
        lbevent::writeLine(line, "fame_name_i_label", withLevel(me().name, owned(ItemId::PlayerLevel)));
        line.write("fame_integral_i_label", std::to_string(ranking.ownScore));
    }

    void showRows(const WeeklyRanking& ranking)
    {
        // There is a row object for each sponsor from the start, in the order of the ranking, all
        // from the same pattern.
        std::vector<LazyRow*> rows;
        for (const LookBookHotRankItemInfo& sponsor : ranking.players)
            rows.push_back(create<SponsorRow>(need<QzLayer>("fame_rank_list_layer"), sponsor, scene_));
        Node* area = need<Node>("rank_list_rect");
        area->addChild(create<LazyRowList>(rows, Rect{{}, area->contentSize()}));
        // Without sponsors the list is still created, and this label tells the player that it is
        // empty.
        writeOwnText("rank_null_label")->setVisible(rows.empty());
    }
};

} // namespace

LBEventPage* createLBEventRankView(LBEventScene* scene) { return create<LBEventRankView>(scene); }
