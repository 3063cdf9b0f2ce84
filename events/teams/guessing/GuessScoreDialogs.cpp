/*
 * Provides two dialogs of the guessing event: one sells attempts for diamonds, the other exchanges
 * an event's tokens for its rewards. Both write their labels on opening and then listen for the
 * model's events, so a tap on buying or claiming sends a request and the dialog reacts when the
 * matching event arrives. The caller hands the exchange its event, while the sale looks up the
 * open one for itself. The dialog classes are private to this code and are reached through the
 * static view functions at the end.
 */
#include "events/teams/guessing/GuessScoreDialogs.h"

#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/pieces/EventTips.h"
#include "events/pieces/TierList.h"
#include "events/teams/TeamPieces.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

ActivityModel& model() { return *ActivityModel::getInstance(); }
std::string ownedText(int itemId) { return std::to_string(owned(itemId)); }

class AttemptsDialog : public PanelDialog {
public:
    bool init(PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_35_quiz/event_35_buytimes_popup.json",
                               "buytimes_popup_bg", scene))
            return false;
        showAttempts();
        // The title holds the daily tally, which says nothing without a limit. showAttempts()
        // fills it in either case, so it is hidden here when limit_ is -1.
        LayoutPart(layoutJson).show("buytimes_title_label", limit_ != NoLimit);
        onTap("buy_reduce_btn", [this] { step(-1); })->noClickMoveEffect();
        onTap("buy_add_btn", [this] { step(1); })->noClickMoveEffect();
        putButton(10024, [this] { buy(); });
        showCount();
        return true;
    }

    void onEnter() override
    {
        PanelDialog::onEnter();
        // The purchase's event closes the dialog, which is why buy() does not. The daily update
        // rewrites the tallies but keeps the count already chosen.
        listen("EVENT_GUESSSCORE_BUYTIMES", [this](Event&) { closeDialog(); });
        listen("99DailyUpdate", [this](Event&) { showAttempts(); });
    }

private:
    static constexpr int NoLimit = -1;

    // Attempts already bought today use up the limit: with a limit of 10 and 7 bought, a count of
    // 3 is allowed and 4 is not.
    bool isAllowed(int count) const { return limit_ == NoLimit || count + model().guessDailyBuyTime <= limit_; }

    void fillIn(const char* name, const TextHelper::Words& words)
    {
        // The pattern is taken from the label's user string and not from its shown text, so the
        // markers can be filled in again on a later refresh.
        write(name, TextHelper::fillIn(need<QzLayer>(name)->getUserString(), words));
    }

    void showAttempts()
    {
        write("gem_num_label", ownedText(ItemId::Diamonds));
        fillIn("quizzestime_label", {{"<num>", std::to_string(model().guessVoteNum)}});
        fillIn("buytimes_title_label",
               {{"<surplus_num>", std::to_string(model().guessDailyBuyTime)}, {"<total_num>", std::to_string(limit_)}});
    }

    void step(int by)
    {
        playButtonEffect();
        // Going down stops at 1, and going up is tested with the count it would reach. At either
        // bound the count stays as it is and is merely written again.
        if (by < 0 ? count_ > 1 : isAllowed(count_ + by)) count_ += by;
        showCount();
    }

    void showCount()
    {
        write("buy_count_label", std::to_string(count_));
        write("cost_gems_count_label", std::to_string(count_ * price_));
    }

    void buy()
    {
        // The key is the same as for the start button of the guessing page, so both share one
        // click interval.
        if (!QzUtils::canClick("GUESSSCOREVIEW_CLICK", 500)) return;
        playButtonEffect();
        if (!isStillOpen(ownerScene, ActivityTemplate::get(activityId_))) return;
        // The limit is tested again because the count of 1 that the dialog opens with has not
        // passed through step(), and the daily tally may have changed since the last step.
        if (!isAllowed(count_)) return ownerScene->tell("1180");
        if (affordOrShowShortage(ownerScene, ItemId::Diamonds, count_ * price_))
            model().sendGuessScoreBuyTimes(count_, activityId_);
    }

    // The event is looked up once, when the dialog is made, and is 0 if none is open then. The
    // same id serves the test for being open and the request.
    const int activityId_ = openGuessScoreEvent();
    const int limit_ = ParaConfigTemplate::get("5002").para, price_ = ParaConfigTemplate::get("5003").para;
    int count_ = 1;
};

class StallDialog : public PanelDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_35_quiz/event_35_exchang_popup.json", "exchange_bg",
                               scene))
            return false;
        // The event is kept by address, so it has to outlive the dialog: refresh() and the claim
        // buttons read it later.
        event_ = &event;
        goods_.build(event, {.grid = {.area = need<Node>("exchange_list_rect"),
                                      .pattern = need<QzLayer>("exchange_item_layer"),
                                      .topGap = 8},
                             .names = {.icon = "item_icon",
                                       .name = "item_name_label",
                                       .count = "item_count_label",
                                       .tokenCount = "exchange_count_label",
                                       .tokenIcon = "exchange_token_icon",
                                       .claimed = "soldout_icon"},
                             .fill = [this](QzLayer* row, const auto& good) { showGood(LayoutPart(row), good); }});
        refresh();
        return true;
    }

    void onEnter() override
    {
        PanelDialog::onEnter();
        // A claim changes both the state of a reward and the tokens left, so the list and the
        // token count are refreshed together.
        listen("EVENT_GETACTIVITYREWARD", [this](Event&) { refresh(); });
    }

private:
    void refresh()
    {
        goods_.refresh();
        if (PBase::initItemIcon(need<QzSprite>("token_icon"), event_->TokenType))
            write("token_count_label", ownedText(event_->TokenType));
    }

    // Runs for each row the list fills. The tap handlers copy the ids they need, because `good` is
    // only a reference passed to this call. A claimed reward loses its exchange button.
    void showGood(const LayoutPart& row, const ActivityAwardInfo& good)
    {
        ItemMarks::showStars(row.sprite("item_star_icon"), ItemTemplate::get(good.itemId).star);
        row.show("exchange_btn", good.state != RewardState::Claimed);
        onCellTap(row.find<QzLayer>("item_layer"), [this, item = good.itemId] { previewItem(ownerScene, item); });
        onCellTap(row.find<QzLayer>("exchange_btn"), [this, id = good.rewardIndex] {
            playButtonEffect();
            // Whether the reward may be claimed is decided at the tap and not when the row is
            // filled, so a token count that has changed since is taken into account.
            if (mayClaim(ownerScene, *event_, id)) ActivityModel::sendGetActivityRewardReq(*event_, id);
        });
    }

    const ActivityTemplate* event_ = nullptr;
    TierList goods_;
};

} // namespace

void GuessScoreBuyTimesView::showView(PBase* scene) { openDialog<AttemptsDialog>(scene); }

void GuessScoreExchangView::showView(const ActivityTemplate& event, PBase* scene)
{
    // The scene goes first here, although StallDialog::init() takes it last.
    openDialog<StallDialog>(scene, event);
}

int openGuessScoreEvent()
{
    // If several such events are open, the first one in the helper's list is used.
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::GuessScore);
    return events.empty() ? 0 : events.front();
}
