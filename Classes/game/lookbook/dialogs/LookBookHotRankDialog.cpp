/*
 * Shows three weekly rankings from a single server reply as tabs of one dialog. The tabs table
 * drives it: a tab's name begins the names of its nodes, and its keys tell WeeklyRanking::read
 * which fields of the reply to take. onShow asks the server, the reply fills rankings_, and
 * createRankLayer draws the open tab from there, so changing tabs sends no request. A countdown
 * asks again once the period is over.
 */
#include "Classes/game/lookbook/dialogs/LookBookHotRankDialog.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/dialogs/WeeklyRanking.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/UserDefaults.h"
#include "engine/text/Label.h"

#include <array>

namespace {

struct Tab {
    const char *name, *tips, *help; // its nodes begin with the name
    WeeklyRanking::Keys keys;
};
// The order matters: the code tests for index 0 as the tab that has rewards and no badge. Its
// empty braces leave the keys at their defaults. The other keys have to match the reply letter for
// letter, whatever their spelling.
const Tab tabs[] = {
    {"pop_rank_tab", "700081", "700079", {}},
    {"new_rank_tab", "700311", "700309", {"phasenew", "hotnewnum", "hotnewrank", "hotnewplayers"}},
    {"send_rank_tab", "700311", "700314", {"phasealms", "hotalmsnum", "hotamlsrank", "hotalmsplayers"}},
};

constexpr int Week = 7 * 24 * 3600, HelpOrder = 10000;
constexpr char Countdown[] = "cdUpdate";

std::string badgeOf(const Tab& tab) { return tab.name + std::string("_new"); }
// The user code is part of the key, so that two accounts on one device keep separate badges. For
// user 12 the second tab gives "new_rank_tab_new_12".
std::string badgeKeyOf(const Tab& tab)
{
    return badgeOf(tab) + '_' + std::to_string(GameManager::getInstance()->playerData.userCode);
}

class LookBookHotRankDialog : public TipDialog {
public:
    bool init(LookBookPageBase* page)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_hotrank_popup.json", page)) return false;
        page_ = page;
        setDialogTouchRect("bg");
        for (const char* name : {"title_text_label", "tips_time_text_label", "rank_rules_text_label"})
            writeOwnText(name);
        for (std::size_t i = 0; i < std::size(tabs); ++i) {
            writeOwnText(tabs[i].name + std::string("_title"));
            onTap(tabs[i].name + std::string("_layer"), [this, i] { openTab(i); })->noClickMoveEffect();
            // A badge shows while the stored number is 0; openTab stores 1 when the tab is first
            // opened.
            if (i > 0) need<Node>(badgeOf(tabs[i]))->setVisible(UserDefaults::getInt(badgeKeyOf(tabs[i])) == 0);
        }
        onTap("tips_help_icon", [this] {
            page_->showHelpTipsLayer(TextHelper::translateEntryById(tabs[tab_].help), HelpOrder);
        })->noClickMoveEffect();
        // createRankLayer places the tips relative to this saved position, so it has to be saved
        // before openTab(0) draws for the first time.
        need<QzLayer>("tips_layer")->saveCurrentPosition();
        WeeklyRanking::putRewards(*this, {rank_rewards::Popularity});
        openTab(0);
        return true;
    }

private:
    void onShow() override
    {
        setClickOutsideCloseByTipModalDialog(true);
        onGetHotRankReq();
    }

    void onGetHotRankReq()
    {
        const auto show = whileShown([this](const Json& reply) {
            setCdView(bounded::amount(reply.getInt64("cd", Week)));
            // A "phase" of 0 empties all three rankings, even if the reply has fields for the
            // other two.
            for (std::size_t i = 0; i < std::size(tabs); ++i)
                rankings_[i] = reply.getInt("phase") != 0 ? WeeklyRanking::read(reply, tabs[i].keys) : WeeklyRanking{};
            hasReply_ = true;
            createRankLayer();
        });
        NetworkDataHelper::lbGetHotRank(
            awaitReply(page_, {.error = GameErrorCode::SponsorRanking, .otherwise = "700090"}, show));
    }

    void setCdView(int seconds)
    {
        write("tips_time_label", TextHelper::formatDuring(seconds));
        // The time left is worked out from a fixed end in server time, not counted down, so late
        // or skipped ticks add no error. With 90 seconds at server time 1000 the end is 1090: at
        // 1090 the label shows zero, and at 1091 left is -1 and the ranking is asked for again.
        const auto count = [this, end = int64_t{ScheduleManager::getServerTime()} + seconds](float) {
            const int64_t left = end - ScheduleManager::getServerTime();
            if (left >= 0) return void(write("tips_time_label", TextHelper::formatDuring(left)));
            onGetHotRankReq();
            unschedule(Countdown);
        };
        // A repeated reply comes here too, so the earlier countdown goes before the new one
        // starts.
        unschedule(Countdown);
        schedule(Countdown, count, 1);
    }

    void openTab(std::size_t chosen)
    {
        tab_ = chosen;
        for (std::size_t i = 0; i < std::size(tabs); ++i) {
            need<Node>(tabs[i].name + std::string("_choose_bg"))->setVisible(i == chosen);
            need<Node>(tabs[i].name + std::string("_bg"))->setVisible(i != chosen);
        }
        if (chosen > 0) {
            need<Node>(badgeOf(tabs[chosen]))->setVisible(false);
            // Stored at once, so the badge stays away the next time the dialog is made.
            UserDefaults::setInt(badgeKeyOf(tabs[chosen]), 1);
        }
        createRankLayer();
    }

    // Only the first ranking has rewards; the others' lists take their room.
    void createRankLayer()
    {
        const WeeklyRanking& ranking = rankings_[tab_];
        const bool hasRewards = tab_ == 0;
        Node *low = need<Node>("rank_list_bg"), *high = need<Node>("rank_list01_bg");
        low->setVisible(hasRewards);
        high->setVisible(!hasRewards);
        need<Node>("rank_rules_layer")->setVisible(hasRewards);
        auto* tips = need<QzLayer>("tips_layer");
        // Counted from the saved position and not from the present one, or repeated tab changes
        // would add up. With backgrounds 700 and 400 high, the tips stand 300 further along y on
        // the tabs without rewards.
        tips->setY(tips->getSavedPosition().y +
                   (hasRewards ? 0 : high->contentSize().height - low->contentSize().height));
        write("tips_label",
              TextHelper::translateEntryById(tabs[tab_].tips) + " (" + std::to_string(ranking.phase) + ')')
            ->setVisible(ranking.phase != 0);

        ranking.showOwnLine(*this);
        // The old list is still a child of the layout and would stay below the new one.
        if (list_) list_->removeFromParent();
        list_ = ranking.putRows(*this, need<Node>(hasRewards ? "rank_list_rect" : "rank_list01_rect"),
                                [page = page_](int playerId) { page->onVisitPlayer(playerId); });
        writeOwnText("rank_list_norecord_label")->setVisible(hasReply_ && ranking.players.empty());
    }

    LookBookPageBase* page_ = nullptr; // holds the dialog
    std::array<WeeklyRanking, std::size(tabs)> rankings_;
    std::size_t tab_ = 0;
    // Tells an empty ranking from one that has not come yet, so "no record" stays hidden while the
    // first request is under way.
    bool hasReply_ = false;
    Node* list_ = nullptr; // in the layout
};

} // namespace

void showLookBookHotRankDialog(LookBookPageBase* page)
{
    if (auto* dialog = create<LookBookHotRankDialog>(page)) dialog->show(page);
}
