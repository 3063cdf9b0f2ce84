#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/Rewards.h"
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
    ActivityModel::ItemCounts totals;
    for (const auto& [slot, items] : slots)
        for (const auto& [item, count] : items)
            if (count > 0) totals[item] += count;
    return totals;
}

bool owns(const ActivityModel::ItemCounts& items)
{
    return std::ranges::all_of(items, [](const auto& item) {
        return ItemDataManager::getInstance()->getItemCountById(item.first) >= item.second;
    });
}

LimitOrderInfo heldOrder() { return ActivityModel::getInstance()->limitOrderInfo.value_or(LimitOrderInfo()); }

ValueMap stepParameters(int activityId, Step step)
{
    const LimitOrderInfo order = heldOrder();
    return {{"activity_id", activityId}, {"oid", order.orderId}, {"task_id", order.orderTaskId}, {"status", int{step}}};
}

// Tells analytics what has become of the order that was held, and takes the one that the reply brings.
void conclude(EventBooking& booking, int activityId, Report report, const Json& reply)
{
    const int task = heldOrder().orderTaskId;
    ValueList parameters{activityId, int{report}};
    if (report != BoughtMore) parameters.insert(parameters.end(), {task, LimitOrderTemplate::get(task).Star});
    booking.report("limitOrder", std::move(parameters));
    booking.track();
    ActivityModel::getInstance()->initOderData(reply.find("limit_order_info"));
}

void showNextOrder() { Events::get().dispatch("EVENT_REFRESH_ORDER_ANI"); }

} // namespace

void ActivityModel::initOderData(const Json* order)
{
    if (!order) return;
    const int id = order->getInt("id"), now = ScheduleManager::getServerTime();
    const bool keepsExpiry = id == 0 && limitOrderInfo;
    if (!limitOrderInfo || limitOrderInfo->orderId != id) orderItemMap.clear();
    limitOrderInfo = {.orderId = id,
                      .orderTaskId = order->getInt("task_id"),
                      .finishTime = now + bounded::amount(order->getInt("gcd")),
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

ActivityModel::ItemCounts ActivityModel::getOrderItemMap(int slot) const { return valueOr(orderItemMap, slot); }

void ActivityModel::checkOrderItemMap()
{
    if (!owns(totalsOf(orderItemMap))) orderItemMap.clear();
}

int ActivityModel::getOtherUsedItemCount(int itemId, int slot) const
{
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
    const ItemCounts clothes = totalsOf(orderItemMap);
    if (!owns(clothes)) {
        orderItemMap.clear();
        return Events::get().dispatch("EVENT_REFRESH_ORDERITEM");
    }
    const auto onStarted = [activityId, clothes](const Json& reply) {
        EventBooking booking;
        booking.pay(readItems(reply.find("cost")), SpentInEvent);
        for (const auto& [item, count] : clothes) booking.pay({{item, count}}, SpentInEvent);
        conclude(booking, activityId, Started, reply);
        Events::get().dispatch("EVENT_GETORDERINFO");
    };
    ValueMap parameters = stepParameters(activityId, Start);
    parameters["cloth"] = itemsParameter(clothes);
    sendEventRequest("/receiveOrder", std::move(parameters), GameErrorCode::SubmitOrder, onStarted);
}

void ActivityModel::sendGetOrderAward(int activityId)
{
    const auto onClaimed = [activityId](const Json& reply) {
        EventBooking booking;
        const std::vector<ItemCount> rewards = booking.receive(reply.find("reward"));
        conclude(booking, activityId, Claimed, reply);
        Events::get().dispatch("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA",
                               GetRewardEvnetData{.onFinished = showNextOrder, .rewards = rewards});
    };
    sendEventRequest("/receiveOrder", stepParameters(activityId, Claim), GameErrorCode::OrderReward, onClaimed);
}

void ActivityModel::sendAbandonOrder(int activityId)
{
    const auto onAbandoned = [activityId](const Json& reply) {
        EventBooking booking;
        conclude(booking, activityId, Abandoned, reply);
        showNextOrder();
    };
    sendEventRequest("/receiveOrder", stepParameters(activityId, Abandon), GameErrorCode::RefreshOrder, onAbandoned);
}

void ActivityModel::sendRefreshOrder(int activityId)
{
    const auto onExchanged = [activityId](const Json& reply) {
        EventBooking booking;
        booking.pay({{ItemId::Diamonds, bounded::amount(reply.get("limit_order_info").getInt("diamond"))}},
                    ForAnotherOrder);
        conclude(booking, activityId, Exchanged, reply);
        showNextOrder();
    };
    sendEventRequest("/obtainOrder", {{"activity_id", activityId}}, GameErrorCode::RefreshOrder, onExchanged);
}

void ActivityModel::sendByOrderTimes(int activityId, int num)
{
    const auto onBought = [activityId](const Json& reply) {
        EventBooking booking;
        booking.pay(readItems(reply.find("cost")), ForMoreOrders);
        conclude(booking, activityId, BoughtMore, reply);
        Events::get().dispatch("EVENT_GETORDERINFO");
    };
    sendEventRequest("/purchaseOrder", {{"activity_id", activityId}, {"num", num}}, GameErrorCode::BuyOrders, onBought);
}
