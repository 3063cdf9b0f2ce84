// Orders that take clothes, materials and time, one after the other.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/data/UserDefaults.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventTips.h"
#include "events/stories/EnvelopeAniView.h"
#include "events/stories/LimitOrderPopView.h"
#include "framework/nodes/QzSprite.h"

using namespace story_rules;

namespace {

// The values are the ids under which createCommonTipsDialog finds the questions, so they can't be
// renumbered freely.
enum Popup { NoMoreToday = 1046, Exchange = 1152, BuyMore = 1153, Abandon = 1154, Start = 1155, StartTooLate = 1156 };
// The notice of a shortage comes up while the question that led to it is still closing, and so
// lies above it.
constexpr int PopupZ = 2001, ShortageZ = 2500;
constexpr int Rows = 2, MostStars = 6;
constexpr float RowHeight = 90, HalfFlip = 0.25f;

ActivityModel& model() { return *ActivityModel::getInstance(); }
int secondsOf(const LimitOrderTemplate& order) { return order.Time * 60; }

// "activity_items_list0#_icon" in the second row is "activity_items_list02_icon".
std::string inRow(std::string name, int row) { return name.replace(name.find('#'), 1, std::to_string(row)); }

// The predicate counts the requirements itself, from 1 as ActivityModel does, and so depends on
// being called in their order. An order without clothes or without materials passes that half of
// the test.
bool canStart(const LimitOrderTemplate& order)
{
    int index = 0;
    const auto isPutAside = [&](const Requirement& asked) {
        return model().getOrderItemCount(++index) >= asked.pieces;
    };
    const auto isOwned = [](const ItemCount& material) { return owned(material.itemId) >= material.count; };
    return std::ranges::all_of(requirementsOf(order), isPutAside) && std::ranges::all_of(materialsOf(order), isOwned);
}

// The state of the order lives in ActivityModel, and the page draws it from there. Taps send
// requests through the model, and its events bring the page up to date: "EVENT_GETORDERINFO"
// redraws at once, "EVENT_REFRESH_ORDER_ANI" behind turning panels. An order is Drawn, then
// Running, then Finished. The step from Running to Finished is made here by countDown(), which
// also asks for new orders when the day turns.
class LimitOrderView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_44_order.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_GETORDERINFO", [this](Event&) { refreshAll(); });
        listen("EVENT_REFRESH_ORDER_ANI", [this](Event&) { refreshViewForAni(); });
        for (const char* event : {"EVENT_REFRESH_ORDERITEM", "EVENT_FASTTASKCLEAR"})
            listen(event, [this](Event&) { refreshRequireView(); });
        const auto& order = model().limitOrderInfo;
        // What the model holds is used again until it expires, so coming back to the page needn't
        // cost a request.
        if (!order || order->expireTime < ScheduleManager::getServerTime()) model().sendGetOrderInfo(activityId);
        runActionDelay(0.1f, [this] { showEnvelopeOnce(); });
        schedule(
            "END_TIME_SCHEDULE", [this](float) { countDown(); }, 0);
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("start_layer", {1, -1});
        keepToEdge("event_layer", {1, 0});
        keepToEdge("event_order_detail", {-1, -1});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        onOrderTap("activity_contribution_add_icon", [this] { buyOrder(); });
        onOrderTap("activity_refresh_btn", [this] { exchangeOrder(); });
        // One button for two duties. While an order is Running, refreshTaskStatus hides it, so a
        // started order here is a finished one whose reward is due.
        onOrderTap("start_btn", [this] {
            if (isStarted())
                model().sendGetOrderAward(activityId);
            else
                startOrder();
        });
        onOrderTap("off_icon", [this] { ask(Abandon, {}, [this] { model().sendAbandonOrder(activityId); }); });
        takeTapsOn(need<Node>("off_text_label"), need<QzSprite>("off_icon"));
        for (int row = 1; row <= Rows; ++row) {
            // These two send nothing to the server, so they go without the check that onOrderTap
            // makes.
            onIdleTap(inRow("activity_items_add0#_btn", row), [this, row] { putClothesAside(row); });
            onIdleTap(inRow("activity_items_object0#_add_btn", row), [this, row] { showWaysToMaterial(row); });
        }
        refreshAll();
    }

    void showEnvelopeOnce()
    {
        // The key holds event and player, as in "SHOWENVELOPEANIVIEW_44_1001", so each account on
        // a device sees the envelope once for each event.
        const std::string key =
            "SHOWENVELOPEANIVIEW_" + std::to_string(activityId) + "_" + std::to_string(NetworkHelper::getAppUserCode());
        if (UserDefaults::getInt(key) != 0) return;
        UserDefaults::setInt(key, 1);
        EnvelopeAniView::showView(ownerScene);
    }

    // --- the panels ---

    static LimitOrderInfo state() { return model().limitOrderInfo.value_or(LimitOrderInfo()); }
    // True for Running and Finished alike.
    static bool isStarted() { return state().status != LimitOrderInfo::Drawn; }
    LayoutPart parts() const { return LayoutPart(layout); }
    void refreshTokenData() override { refreshRequireView(); }

    void refreshAll()
    {
        refreshTaskView();
        refreshRequireView();
        refreshTaskStatus();
        refreshRewardView();
    }

    void refreshTaskView()
    {
        const LimitOrderTemplate* order = currentOrder();
        showWhenNewOrdersCome();
        write("activity_contribution_number_label", std::to_string(state().next));
        // Only an order that hasn't been started can be exchanged.
        parts().show("activity_refresh_btn", !isStarted());
        parts().show("activity_completion_layer", order);
        parts().show("event_order_detail", order);
        parts().show("activity_refresh_layer", !order);
        if (!order) return;
        write("activity_text_label", order->Name);
        write("activity_time02_label", TextHelper::formatDuring2(secondsOf(*order)));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("activity_description_text_label"), order->detail);
        // For an order of 4 stars, nodes 1 to 4 get star_01.png, and 5 and 6 get star_02.png.
        for (int star = 1; star <= MostStars; ++star)
            parts().showPicture(inRow("activity_star0#_icon", star),
                                inRow("game/ui/system/activity/44_order/star_0#.png", star <= order->Star ? 1 : 2));
    }

    // Keeps the moment and not the seconds left, so that countDown only has to subtract the
    // server's time. On the last day there is no such moment: the 0 silences that countdown, and a
    // fixed text takes its place.
    void showWhenNewOrdersCome()
    {
        const bool goesOn = ActivityHelper::isOpenTomorrow(*activityTemplate);
        const int wait = ScheduleManager::getInstance()->getNextDailyTimesCD();
        newOrdersAt_ = goesOn ? ScheduleManager::getServerTime() + wait : 0;
        if (!goesOn) write("activity_refresh_label", TextHelper::translateEntryById("7134042"));
        parts().show("activity_refresh_time_label", goesOn);
    }

    void refreshRequireView()
    {
        const LimitOrderTemplate* order = currentOrder();
        parts().show("activity_items_layer", order);
        if (!order) return;
        // Must come before showClothes and canStart read the counts, so that they see what it
        // leaves.
        model().checkOrderItemMap();
        const std::vector<Requirement> clothes = requirementsOf(*order);
        const std::vector<ItemCount> materials = materialsOf(*order);
        // A layout has two rows of each kind. What an order doesn't use is hidden, as the order
        // before may have used it.
        for (int row = 1; row <= Rows; ++row) {
            const auto place = static_cast<std::size_t>(row - 1);
            parts().show(inRow("activity_items_list0#_layer", row), place < clothes.size());
            parts().show(inRow("activity_items_object0#_layer", row), place < materials.size());
            if (place < clothes.size()) showClothes(row, clothes[place]);
            if (place < materials.size()) showMaterial(row, materials[place]);
        }
        parts().show("activity_items_string_item", !clothes.empty() && !materials.empty());
        // The materials move up into the room of missing clothes: one requirement leaves one row
        // free and lifts them by 90, none lifts them by 180.
        const float lift = RowHeight * static_cast<float>(std::max<std::ptrdiff_t>(0, Rows - std::ssize(clothes)));
        // Starts from the saved position. Adding to the present one would push the nodes further
        // with each refresh.
        for (const char* name :
             {"activity_items_string_item", "activity_items_object01_layer", "activity_items_object02_layer"})
            need<QzLayer>(name)->setY(need<QzLayer>(name)->getSavedPosition().y + lift);
        // The grey is a hint for an order that can't be started yet; startOrder tests canStart
        // again. A finished order keeps the button bright for its claim.
        need<QzSprite>("start_btn")->setGrayEnabled(!isStarted() && !canStart(*order));
    }

    void showClothes(int row, const Requirement& asked)
    {
        // The names go in the order of RequirementNames: tag icon, tag label, parameter icon, star
        // icon.
        showRequirement(parts(), asked,
                        {inRow("activity_items_list0#_icon", row), inRow("activity_items_list0#_label", row),
                         inRow("activity_items_glamor0#_icon", row), inRow("activity_items_list0#_star_icon", row)});
        showAmount(inRow("activity_items_amount0#_label", row), inRow("item_0#_ok", row),
                   model().getOrderItemCount(row), asked.pieces);
        parts().show(inRow("activity_items_add0#_btn", row), !isStarted());
    }

    void showMaterial(int row, ItemCount material)
    {
        PBase::initItemIcon(need<QzSprite>(inRow("activity_items_object0#_icon", row)), material.itemId);
        // The marks are numbered through both kinds: 1 and 2 belong to the clothes, so the first
        // material has "item_03_ok".
        showAmount(inRow("activity_items_object0#_label", row), inRow("item_0#_ok", Rows + row), owned(material.itemId),
                   material.count);
        parts().show(inRow("activity_items_object0#_add_btn", row), !isStarted());
    }

    // Once the order is started, what she still owns no longer matters: the label shows the full
    // amount, as 3 out of 3, and the mark goes.
    void showAmount(const std::string& label, const std::string& mark, int ready, int needed)
    {
        write(label, outOf(isStarted() ? needed : ready, needed));
        parts().show(mark, !isStarted() && ready >= needed);
    }

    void refreshRewardView()
    {
        const LimitOrderTemplate* order = currentOrder();
        parts().show("activity_rewards_layer", order);
        const std::vector<ItemCount> rewards = order ? rewardsOf(*order) : std::vector<ItemCount>();
        for (int row = 1; row <= Rows; ++row) {
            parts().show(inRow("activity_rewards_object0#_layer", row), row <= std::ssize(rewards));
            if (row > std::ssize(rewards)) continue;
            const ItemCount reward = rewards[static_cast<std::size_t>(row - 1)];
            PBase::initItemIcon(need<QzSprite>(inRow("activity_rewards_object0#_icon", row)), reward.itemId);
            write(inRow("activity_rewards_amount0#_label", row), std::to_string(reward.count));
        }
    }

    // The button stays for a Drawn and for a Finished order, with a text for each; a Running one
    // shows its time instead.
    void refreshTaskStatus()
    {
        const int status = state().status;
        parts().show("start_layer", currentOrder());
        parts().show("start_btn", status != LimitOrderInfo::Running);
        parts().show("start_text_layer", status == LimitOrderInfo::Drawn);
        parts().show("claim_text_layer", status == LimitOrderInfo::Finished);
        parts().show("running_layer", status == LimitOrderInfo::Running);
    }

    void countDown()
    {
        const int now = ScheduleManager::getServerTime();
        // A reference and not state(), which returns a copy: the new status has to reach the
        // model.
        auto& order = model().limitOrderInfo;
        if (order && order->status == LimitOrderInfo::Running) {
            write("time_text_label", TextHelper::formatDuring2(std::max(0, order->finishTime - now)));
            if (order->finishTime <= now) {
                // Set here without waiting for the server, so that the claim button appears the
                // moment the time is up. It also keeps this branch from running again.
                order->status = LimitOrderInfo::Finished;
                refreshTaskStatus();
            }
        }
        if (newOrdersAt_ == 0) return;
        write("activity_refresh_time_label", TextHelper::formatDuring2(std::max(0, newOrdersAt_ - now)));
        if (newOrdersAt_ > now) return;
        // Cleared before the delayed request, or each further call within those two seconds would
        // add another.
        newOrdersAt_ = 0;
        // By then the server's day has surely turned too.
        runActionDelay(2, [this] {
            // The event may have closed during the delay.
            if (ActivityHelper::isOpen(activityTemplate)) model().sendGetOrderInfo(activityId);
        });
    }

    // The panels turn around, and show the next order on their backs.
    void refreshViewForAni()
    {
        // Taps are ignored for the whole half second. The new order is drawn after 0.25 seconds,
        // when the panels have shrunk to no width, so the change itself isn't seen.
        isBusy_ = true;
        runActionDelay(HalfFlip, [this] { refreshAll(); });
        runActionDelay(2 * HalfFlip, [this] { isBusy_ = false; });
        for (const char* panel :
             {"activity_time_layer", "event_order_detail", "activity_items_layer", "activity_rewards_layer"})
            need<Node>(panel)->runAction(act::sequence({act::scaleTo(HalfFlip, 0, 1), act::scaleTo(HalfFlip, 1, 1)}));
    }

    // --- what the player does ---

    void onIdleTap(const std::string& name, std::function<void()> action)
    {
        onTap(name, [this, action = std::move(action)] {
            // Also stops taps before the first order information has come, when there is nothing
            // to act on.
            if (!isBusy_ && model().limitOrderInfo) action();
        })->noClickMoveEffect();
    }

    // For what goes to the server.
    void onOrderTap(const std::string& name, std::function<void()> action)
    {
        onIdleTap(name, [this, action = std::move(action)] {
            if (isStillOpen(ownerScene, *activityTemplate)) action();
        });
    }

    // More orders can be had whatever becomes of the one she holds.
    static auto subjectOf(Popup question)
    {
        const LimitOrderInfo now = state();
        // When countDown finishes an order while Abandon is being asked, its status changes and
        // with it the subject. For BuyMore both places stay 0, so the same change makes no
        // difference.
        const bool isAboutHers = question != BuyMore;
        return std::tuple(now.next, now.buyNum, isAboutHers ? now.orderId : 0, isAboutHers ? now.status : 0);
    }

    // Puts a question and runs `onYes` only if she agrees while the event is still open; that is
    // tested again on her answer, as the question may have stood for long. If the popup can't be
    // made, nothing happens.
    void ask(Popup id, const TextHelper::Words& words, std::function<void()> onYes)
    {
        const auto agree = whileShown([this, onYes = std::move(onYes)](TipDialog* dialog) {
            dialog->closeAndPlayCloseEffect();
            if (isStillOpen(ownerScene, *activityTemplate)) onYes();
        });
        PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(id, ownerScene, {}, agree);
        if (!popup) return;
        popup->fillIn(words);
        popup->asksAbout([id] { return subjectOf(id); });
        popup->show(ownerScene, PopupZ);
        popup->setClickOutsideCloseByTipModalDialog(true);
    }

    // Whether she can pay is decided on her answer and not when the question appears, so diamonds
    // won or spent in between count. With too few, `send` doesn't run.
    void askToPay(Popup id, int diamonds, std::function<void()> send)
    {
        ask(id, {{"<count>", std::to_string(diamonds)}}, [this, diamonds, send = std::move(send)] {
            if (affordOrShowShortage(ownerScene, ItemId::Diamonds, diamonds, ShortageZ)) send();
        });
    }

    void putClothesAside(int row)
    {
        LimitOrderPopView::showView(row, activityId, ownerScene);
        BrightmereHelper::trackSingleEvent("limitOrder", {std::to_string(activityId), "6"});
    }

    void showWaysToMaterial(int row)
    {
        const LimitOrderTemplate* order = currentOrder();
        const std::vector<ItemCount> materials = order ? materialsOf(*order) : std::vector<ItemCount>();
        // A row without a material does nothing.
        if (row <= std::ssize(materials))
            ownerScene->showItemAccess(materials[static_cast<std::size_t>(row - 1)].itemId);
    }

    void startOrder()
    {
        const LimitOrderTemplate* order = currentOrder();
        if (!order || !canStart(*order)) return ownerScene->tell("401032");
        // An order with a Time of 120 takes 7200 seconds. If the event ends sooner, she gets the
        // other question, but may start the order all the same.
        const bool isInTime = ActivityHelper::outlasts(*activityTemplate, secondsOf(*order));
        ask(isInTime ? Start : StartTooLate, {{"<time>", TextHelper::formatDuring2(secondsOf(*order))}},
            [this] { model().sendSubmitOrder(activityId); });
    }

    void exchangeOrder()
    {
        // The price follows from how often she has exchanged before; that of buyOrder follows from
        // how many she has bought.
        askToPay(Exchange, orderPrice(ForAnotherOrder, state().refreshNum),
                 [this] { model().sendRefreshOrder(activityId); });
    }

    void buyOrder()
    {
        // This question only informs her, so agreeing to it does nothing.
        if (state().buyNum >= ordersForSale()) return ask(NoMoreToday, {}, [] {});
        askToPay(BuyMore, orderPrice(ForMoreOrders, state().buyNum),
                 [this] { model().sendByOrderTimes(activityId, 1); });
    }

    int newOrdersAt_ = 0; // the turn of the day; 0 on the last one, and once the new ones are asked for
    bool isBusy_ = false; // while the panels turn
};

} // namespace

ActivityViewBase* createLimitOrderView(const PageRequest& request) { return create<LimitOrderView>(request); }
