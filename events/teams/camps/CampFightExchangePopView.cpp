/*
 * Lets a player hand in up to two kinds of items for her camp. HandInDialog keeps a chosen count
 * for each item; the row buttons change it and refreshToken caps and writes it. On confirming, the
 * counts are collected, and if another open event still takes one of the items,
 * ExchangeTipsPopView asks first. With or without that question the path ends in send, which
 * checks once more that scoring is still on. EVENT_CAMP_EXCHANGE_SCORE then sets the counts back
 * to 0 and redraws.
 */
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/data/UserDefaults.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/LatticeConfig.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/camps/CampDialogs.h"
#include "framework/nodes/QzSprite.h"

namespace {

// The second may be 0.
std::array<int, 2> itemsTaken()
{
    return {ParaConfigTemplate::get("34006").para, ParaConfigTemplate::get("34007").para};
}

// One key for each event: 12 gives EXCHANGE_TIPS_12, so silencing the warning in one event leaves
// it on in the next. ExchangeTipsPopView writes it and warningAbout reads it, both with the id of
// the camp event, not of the one warned about.
std::string noWarningKey(int event) { return "EXCHANGE_TIPS_" + std::to_string(event); }

bool isUnfinished(const ActivityTemplate& event)
{
    const ActivityData& progress = GameManager::getInstance()->activityData;
    switch (ActivityType{event.ActivityType}) {
    case ActivityType::NineGrid:
        // One board with something left to collect is enough: 8 of 9 counts as unfinished, 9 of 9
        // doesn't. An event without boards counts as finished, since any_of is false for an empty
        // range.
        return std::ranges::any_of(LatticeConfig::getLatticeIdsByActivityId(event.id()), [&](int board) {
            return progress.getJiugonggeCollectedNum(board) < progress.getJiugonggeCollectedTotleNum(board);
        });
    case ActivityType::CampExchange:
        return std::ranges::any_of(ActivityHelper::getRewards(event),
                                   [](const ActivityAwardInfo& good) { return good.state != RewardState::Claimed; });
    // Other kinds of events never cause a warning, even if they take the same item.
    default:
        return false;
    }
}

// Another event still takes what she is about to hand in.
class ExchangeTipsPopView : public PanelDialog {
public:
    bool init(int activityId, const std::string& warning, std::function<void()> onOk, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_40_repeat_hinnt.json", "popup_tips_bg", scene))
            return false;
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("popup_tips_label"), warning);
        // The tick's visibility is the setting itself; no other variable holds it. It is stored
        // only on OK, so cancelling forgets it.
        Node* tick = need<Node>("tick_icon");
        onTap("frame_bg", [tick] { tick->setVisible(!tick->isVisible()); })->noClickMoveEffect();
        takeTapsOn(need<Node>("tips_label"), need<QzSprite>("frame_bg"));
        onTap("cancel_btn", [this] { closeDialog(); })->noClickMoveEffect();
        onTap("ok_btn", [this, tick, activityId, onOk = std::move(onOk)] {
            if (tick->isVisible()) engine::UserDefaults::setInt(noWarningKey(activityId), 1);
            // Hands in before closing, as the callback belongs to this dialog and closing comes
            // last.
            onOk();
            closeDialog();
        })->noClickMoveEffect();
        return true;
    }
};

class HandInDialog : public PanelDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_40_buy_contribution_popup.json", "popup_bg", scene))
            return false;
        // Only the address is kept, so the template must outlive the dialog. It has to be set
        // before refreshToken, which reads it.
        event_ = &event;
        onTap("popup_close_icon", [this] { closeDialog(); })->noClickMoveEffect();
        onTap("exchange_btn", [this] { handIn(); })->noClickMoveEffect();
        PBase::initItemIcon(need<QzSprite>("popup_token_icon"), event.TokenType);
        const auto [first, second] = itemsTaken();
        addOffer(first, need<Node>("popup_contribution_quantity01_layer"));
        addOffer(second, need<Node>("popup_contribution_quantity02_layer"));
        refreshToken();
        return true;
    }

    void onEnter() override
    {
        PanelDialog::onEnter();
        listen("EVENT_CAMP_EXCHANGE_SCORE", [this](Event&) {
            // What was chosen has been handed in, so the counts start again from 0. The refresh
            // then reads the new contribution and what is left of the items.
            for (auto& [item, offer] : offers_) offer.count = 0;
            refreshToken();
        });
    }

private:
    struct Offer {
        LayoutPart row;
        int count = 0;
    };

    void addOffer(int item, Node* layer)
    {
        layer->setVisible(item > 0);
        // An item of 0 gets no entry in offers_, so refreshing and handing in pass over it without
        // a check of their own.
        if (item <= 0) return;
        const LayoutPart row = offers_[item].row = LayoutPart(layer);
        PBase::initItemIcon(row.sprite("token_icon"), item);
        const auto onButton = [&](const char* name, auto change) {
            row.onClick(
                name, [change](Node*, QzTouchEvent&) { change(); }, true);
        };
        // Minus stops at 1: from 3 it gives 2, from 1 it gives max(1, 0) = 1. If she owns none,
        // refreshToken brings that down to 0.
        onButton("reduce_icon", [this, item] { choose(item, std::max(1, offers_[item].count - 1)); });
        onButton("plus_icon", [this, item] { raise(item, offers_[item].count + 1); });
        onButton("max_icon", [this, item] { raise(item, owned(item)); });
    }

    // Plus and max come through here so that a player without the item learns why nothing happens.
    // Asking for too many is allowed: with 5 owned and 5 chosen, plus asks for 6 and refreshToken
    // cuts it back to 5.
    void raise(int item, int count)
    {
        if (owns(item)) return choose(item, count);
        ownerScene->showTextTip(TextHelper::fillIn("2745", {{"<token_name>", ItemConfigHelper::getItemName(item)}}));
    }

    void choose(int item, int count)
    {
        offers_[item].count = count;
        refreshToken();
    }

    void refreshToken()
    {
        write("popup_num_label", ActivityHelper::getTokenName(*event_) + ":" +
                                     std::to_string(ActivityModel::getInstance()->campContribution));
        for (auto& [item, offer] : offers_) {
            // The one place that caps the counts. It works on the stored value, not just on the
            // label, so handIn sees the same number as the player.
            offer.count = std::min(offer.count, owned(item));
            offer.row.write("quantity_label", outOf(offer.count, owned(item)));
        }
    }

    // Empty when there is nothing to warn of, or she doesn't want to hear it.
    std::string warningAbout(const ActivityModel::ItemCounts& items) const
    {
        if (engine::UserDefaults::getInt(noWarningKey(event_->id())) != 0) return {};
        // The first item that another event still takes decides the text; she gets one warning
        // even if both items are wanted elsewhere.
        for (const auto& [item, count] : items)
            if (const ActivityTemplate* other = CampFightExchangePopView::getUndoneActivity(item))
                return TextHelper::fillIn("2728", {{"<event_name>", other->Name},
                                                   {"<token_name>", ItemConfigHelper::getItemName(item)},
                                                   {"<contribution_name>", ActivityHelper::getTokenName(*event_)}});
        return {};
    }

    void handIn()
    {
        ActivityModel::ItemCounts items;
        // Rows left at 0 are dropped, so the map may end up empty.
        for (const auto& [item, offer] : offers_)
            if (offer.count > 0 && owns(item)) items[item] = offer.count;
        // With nothing chosen or scoring over there is no point in a warning, and send deals with
        // both cases.
        const std::string warning = items.empty() || isOver() ? "" : warningAbout(items);
        if (warning.empty()) return send(items);
        // The items are copied, so what is sent is what she was warned about, whatever happens to
        // offers_ in the meantime.
        openDialog<ExchangeTipsPopView>(ownerScene, event_->id(), warning, whileShown([this, items] { send(items); }));
    }

    // Scoring may end while she reads the warning.
    void send(const ActivityModel::ItemCounts& items)
    {
        if (isOver()) return ownerScene->tell(texts::EventIsOver);
        // With nothing chosen the tap has no effect: no request and no message.
        if (!items.empty()) ActivityModel::getInstance()->sendExchangeScore(event_->id(), items);
    }

    bool isOver() const { return ActivityModel::isCloseCampFight(*event_); }

    const ActivityTemplate* event_ = nullptr;
    std::map<int, Offer> offers_; // by item
};

} // namespace

void CampFightExchangePopView::showView(const ActivityTemplate& event, PBase* scene)
{
    openDialog<HandInDialog>(scene, event);
}

// One of the two items is enough. CampFightView uses this for the mark on its hand-in icon.
bool CampFightExchangePopView::hasSomethingToHandIn() { return std::ranges::any_of(itemsTaken(), owns); }

const ActivityTemplate* CampFightExchangePopView::getUndoneActivity(int itemId)
{
    // Goes through the table in its own order and stops at the first match. The item is compared
    // first, so progress is looked up only for open events that take it.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (event.TokenType == itemId && ActivityHelper::isOpen(&event) && isUnfinished(event)) return &event;
    return nullptr;
}
