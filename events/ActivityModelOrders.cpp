/*
 * Keeps the event order a player holds and the clothes she has set aside for it, slot by slot.
 * Submitting, claiming, abandoning, exchanging and buying orders go through one helper, which
 * reports the step to analytics and stores the order that comes back. A changed order id empties
 * the slots, so they belong to one order only. Before clothes are sent, the totals of all slots
 * are checked against what she owns.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/StoryRules.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

#include <numeric>

using namespace engine;

namespace {

enum Step { Start = 1, Claim = 2, Abandon = 3 };                                        // of "/receiveOrder"
enum Report { Started = 1, Abandoned = 2, Claimed = 3, BoughtMore = 4, Exchanged = 5 }; // for analytics
constexpr int ForAnotherOrder = 146, ForMoreOrders = 147; // destinations of what players spend

ActivityModel::ItemCounts totalsOf(const std::map<int, ActivityModel::ItemCounts>& slots)
{
    // Adds up each item over all slots: 2 of item 501 in one slot and 1 in another give 3. Counts
    // of zero or less are left out.
    ActivityModel::ItemCounts totals;
    for (const auto& [slot, items] : slots)
        for (const auto& [item, count] : items)
            if (count > 0) totals[item] += count;
    return totals;
}

bool owns(const ActivityModel::ItemCounts& items)
{
    // Meant for totals: two slots may each ask for one piece of an item she owns once, and only
    // the sum shows that one is lacking. An empty map passes.
    return std::ranges::all_of(items, [](const auto& item) { return owned(item.first) >= item.second; });
}

// A blank order stands in when none is held, so callers can read its fields without a test.
LimitOrderInfo heldOrder() { return ActivityModel::getInstance()->limitOrderInfo.value_or(LimitOrderInfo()); }

ValueMap stepParameters(int activityId, Step step)
{
    const LimitOrderInfo order = heldOrder();
    return {{"activity_id", activityId}, {"oid", order.orderId}, {"task_id", order.orderTaskId}, {"status", int{step}}};
}

// A deal about the order that is held: analytics hear what has become of it, and the reply brings the next one.
void makeOrderDeal(const std::string& path, ValueMap parameters, Report what, Deal deal)
{
    // The task is read before sending, because the reply puts the next order in place of this one,
    // while analytics must name the old one.
    const int activityId = valueOr(parameters, "activity_id").asInt(), task = heldOrder().orderTaskId;
    // This replaces any analytics the caller has set, so the deals below don't bring their own.
    deal.analytics = [=](const Receipt&) {
        ValueList values{activityId, int{what}};
        // Buying more orders isn't about a particular task, so the task and its stars are left
        // out.
        if (what != BoughtMore) values.insert(values.end(), {task, LimitOrderTemplate::get(task).Star});
        return std::vector{BrightmereEvent("limitOrder", std::move(values))};
    };
    // The caller's own book is moved into the new one and runs first, so it fills the receipt
    // before the held order is replaced.
    deal.book = [addCosts = std::move(deal.book)](const Json& reply, Receipt& receipt) {
        if (addCosts) addCosts(reply, receipt);
        ActivityModel::getInstance()->initOderData(reply.find("limit_order_info"));
    };
    makeEventDeal(path, std::move(parameters), std::move(deal));
}

} // namespace

void ActivityModel::initOderData(const Json* order)
{
    // A reply without an order entry leaves both the order and the slots untouched.
    if (!order) return;
    const int id = order->getInt("id"), now = ScheduleManager::getServerTime();
    // Id 0 means that no order is held. The expiry known from before then stays, and in other
    // cases it is set to the next daily change: at time 1000 with 500 seconds to go, it becomes
    // 1500.
    const bool keepsExpiry = id == 0 && limitOrderInfo;
    // Compared before limitOrderInfo is overwritten. The same id keeps the chosen clothes, so
    // merely reloading an order doesn't empty the slots.
    if (!limitOrderInfo || limitOrderInfo->orderId != id) orderItemMap.clear();
    limitOrderInfo = {.orderId = id,
                      .orderTaskId = order->getInt("task_id"),
                      .finishTime = save::timeAfter(bounded::amount(order->getInt("gcd"))),
                      .next = bounded::amount(order->getInt("next")),
                      .status = order->getInt("status"),
                      .refreshNum = bounded::amount(order->getInt("refresh_num")),
                      .buyNum = bounded::amount(order->getInt("buy_num")),
                      .expireTime = keepsExpiry ? limitOrderInfo->expireTime
                                                : now + ScheduleManager::getInstance()->getNextDailyTimesCD()};
}

int ActivityModel::getOrderItemCount(int slot) const
{
    const ItemCounts items = getOrderItemMap(slot);
    return std::accumulate(items.begin(), items.end(), 0, [](int sum, const auto& item) { return sum + item.second; });
}

// Returns a copy, and an empty map for a slot that has none, so asking never creates a slot.
ActivityModel::ItemCounts ActivityModel::getOrderItemMap(int slot) const { return valueOr(orderItemMap, slot); }

void ActivityModel::checkOrderItemMap()
{
    // One item falling short empties every slot, not only those that use it.
    if (!owns(totalsOf(orderItemMap))) orderItemMap.clear();
}

int ActivityModel::getOtherUsedItemCount(int itemId, int slot) const
{
    // Tells how many pieces the other slots already claim, so the slot being filled can be left
    // out: with 2 in slot 1 and 1 in slot 2, asking for slot 1 gives 1.
    int count = 0;
    for (const auto& [other, items] : orderItemMap)
        if (other != slot) count += getUsedItemCount(itemId, other);
    return count;
}

int ActivityModel::getUsedItemCount(int itemId, int slot) const
{
    const ItemCounts items = getOrderItemMap(slot);
    return valueOr(items, itemId);
}

// --- requests ---

void ActivityModel::sendGetOrderInfo(int activityId)
{
    sendEventRequest("/getOrder", {{"activity_id", activityId}}, GameErrorCode::OrderInfo, [this](const Json& reply) {
        initOderData(reply.find("limit_order_info"));
        Events::get().dispatch("EVENT_GETORDERINFO");
    });
}

void ActivityModel::sendSubmitOrder(int activityId)
{
    // This copy serves for the check, the request and the receipt, so all three agree even if the
    // slots change before the reply comes.
    const ItemCounts clothes = totalsOf(orderItemMap);
    if (!owns(clothes)) {
        // Clothes may have gone since they were chosen. Nothing is sent then, and the page is told
        // to draw the emptied slots.
        orderItemMap.clear();
        return Events::get().dispatch("EVENT_REFRESH_ORDERITEM");
    }
    // The clothes are appended, so costs already in the receipt stay beside them.
    const auto takeClothes = [clothes](const Json&, Receipt& receipt) {
        std::ranges::move(itemsOf(clothes), std::back_inserter(receipt.costs));
    };
    ValueMap parameters = stepParameters(activityId, Start);
    // The clothes go out as totals for each item; the slots they came from aren't sent.
    parameters["cloth"] = itemsParameter(clothes);
    makeOrderDeal("/receiveOrder", std::move(parameters), Started,
                  {.error = GameErrorCode::SubmitOrder,
                   .costsKey = "cost",
                   .book = takeClothes,
                   .destination = SpentInEvent,
                   .report = announcing("EVENT_GETORDERINFO")});
}

void ActivityModel::sendGetOrderAward(int activityId)
{
    makeOrderDeal("/receiveOrder", stepParameters(activityId, Claim), Claimed,
                  {.error = GameErrorCode::OrderReward,
                   .promised = story_rules::rewardsOf(LimitOrderTemplate::get(heldOrder().orderTaskId)),
                   .rewardsKey = "reward",
                   .source = BrightmereSource::Event,
                   .reportShown = [] { Events::get().dispatch("EVENT_REFRESH_ORDER_ANI"); }});
}

void ActivityModel::sendAbandonOrder(int activityId)
{
    // Uses the same path as submitting and claiming; the status alone tells the server which step
    // is meant.
    makeOrderDeal("/receiveOrder", stepParameters(activityId, Abandon), Abandoned,
                  {.error = GameErrorCode::RefreshOrder, .report = announcing("EVENT_REFRESH_ORDER_ANI")});
}

void ActivityModel::sendRefreshOrder(int activityId)
{
    const auto takeDiamonds = [](const Json& reply, Receipt& receipt) {
        // The price lies inside the order entry of the reply, not beside it, so it is read here by
        // hand.
        receipt.costs = {{ItemId::Diamonds, bounded::amount(reply.get("limit_order_info").getInt("diamond"))}};
    };
    makeOrderDeal("/obtainOrder", {{"activity_id", activityId}}, Exchanged,
                  {.error = GameErrorCode::RefreshOrder,
                   .book = takeDiamonds,
                   .destination = ForAnotherOrder,
                   .report = announcing("EVENT_REFRESH_ORDER_ANI")});
}

void ActivityModel::sendByOrderTimes(int activityId, int num)
{
    // BoughtMore makes the helper send analytics without a task. The reply's order entry also
    // brings the new counts, so nothing is added up here.
    makeOrderDeal("/purchaseOrder", {{"activity_id", activityId}, {"num", num}}, BoughtMore,
                  {.error = GameErrorCode::BuyOrders,
                   .costsKey = "cost",
                   .destination = ForMoreOrders,
                   .report = announcing("EVENT_GETORDERINFO")});
}
