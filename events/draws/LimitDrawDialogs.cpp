/*
 * Builds two popups for the limited lottery: one sells tickets, the other only shows an exchange
 * and sends nothing. The ticket popup keeps the table row and the chosen count, and works out the
 * price from them each time it is needed. A purchase passes the checks in buy, goes out through
 * sendBuyItem and is announced as an event. The popup closes on that event and not on the tap, so
 * it stays open when no purchase is announced.
 */
#include "events/draws/LimitDrawDialogs.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Draws.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"
#include "framework/nodes/QzSprite.h"

namespace {

std::string about(const char* textId, int itemId)
{
    return TextHelper::fillIn(textId, {{"<item>", ItemConfigHelper::getItemName(itemId)}});
}

void sendBuyItem(ItemCount tickets)
{
    // The name announced here has to match the one TicketDialog listens for, or the popup would
    // stay open after a purchase.
    makeEventDeal(
        "/buytoken", {{"item_id", tickets.itemId}, {"item_num", tickets.count}, {"repeat", 0}},
        {.error = GameErrorCode::BuyLimitedDraw, .goods = {tickets}, .report = announcing("EVENT_ACTIVITY_BUY_TOKEN")});
}

class TicketDialog : public TipDialog {
public:
    bool init(const LotteryTemplate& ticket, int count, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_12_buy_popup.json", scene)) return false;
        // Set ahead of setCount, which reads the price through this pointer. The row isn't copied,
        // so it has to outlive the dialog.
        ticket_ = &ticket;
        setDialogTouchRect("popup_bg");
        writeOwnText("title_text_label");
        putRichText(need<QzLayer>("buy_txt_label"), about("2601", ticket.id()));
        PBase::initItemIcon(need<QzSprite>("item_icon"), ticket.id());
        PBase::initItemIcon(need<QzSprite>("money_icon"), ticket.currency);
        // Both buttons go through setCount, which keeps the lower limit and rewrites the labels.
        // No upper limit is set here.
        onTap("reduce_icon", [this] { setCount(count_ - 1); });
        onTap("add_icon", [this] { setCount(count_ + 1); });
        putButton(40112, [this] { closeDialog(); });
        putButton(40113, [this] { buy(); });
        setCount(count);
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_ACTIVITY_BUY_TOKEN", [this](Event&) { closeDialog(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // One factor is widened before the multiplication, since the product may not fit an int: 50000
    // tickets at 50000 each come to 2500000000.
    int64_t price() const { return int64_t{ticket_->price} * count_; }

    void setCount(int count)
    {
        // The count never falls below 1: reducing from 1 asks for 0 and gets 1 again, and an
        // opening count of 0 or less is raised likewise.
        count_ = std::max(count, 1);
        write("count_label", std::to_string(count_));
        write("price_label", std::to_string(price()));
    }

    void buy()
    {
        // The event may end while the popup is open, so this is asked at the tap. Only then is the
        // price compared with what the player has, and the request goes out if both checks pass.
        if (!ActivityHelper::isOpen(ActivityType::LimitedLottery)) return ownerScene->tell(texts::EventIsOver);
        if (affordOrShowShortage(ownerScene, ticket_->currency, price())) sendBuyItem({ticket_->id(), count_});
    }

    const LotteryTemplate* ticket_ = nullptr;
    int count_ = 1;
};

class SurplusDialog : public TipDialog {
public:
    // The text names the item that was given away; the icons and counts show both sides of the
    // exchange.
    bool init(ItemCount given, ItemCount received, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_12_limitdraw_popup.json", scene)) return false;
        setDialogTouchRect("popup_bg");
        writeOwnText("title_text_label");
        putRichText(need<QzLayer>("popup_txt_label"), about("1581", given.itemId));
        PBase::initItemIcon(need<QzSprite>("limit_icon"), given.itemId);
        PBase::initItemIcon(need<QzSprite>("exchange_icon"), received.itemId);
        write("limit_num_label", std::to_string(given.count));
        write("exchange_num_label", std::to_string(received.count));
        putButton(40106, [this] { closeDialog(); });
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

void LimitDrawBuyDialog::showView(int ticketId, int count, PBase* scene)
{
    const LotteryTemplate* ticket = LotteryTemplate::find(ticketId);
    if (!ticket) return scene->showTextTip(TextHelper::getItemNotEnoughFeedback(ticketId));
    if (auto* dialog = engine::create<TicketDialog>(*ticket, count, scene)) dialog->show(scene);
}

void LimitDrawChangeDialog::showView(ItemCount given, ItemCount received, PBase* scene)
{
    if (auto* dialog = engine::create<SurplusDialog>(given, received, scene)) dialog->show(scene);
}
