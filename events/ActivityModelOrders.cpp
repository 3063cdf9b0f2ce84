#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"

#include <numeric>

using namespace engine;

void ActivityModel::initOderData(const Json* order)
{
    if (!order) return;
    const int id = order->getInt("id"), now = ScheduleManager::getServerTime();
    const bool keepsExpiry = id == 0 && limitOrderInfo;
    if (!limitOrderInfo || limitOrderInfo->orderId != id) orderItemMap.clear();
    limitOrderInfo = {.orderId = id,
                      .orderTaskId = order->getInt("task_id"),
                      .finishTime = now + order->getInt("gcd"),
                      .next = order->getInt("next"),
                      .status = order->getInt("status"),
                      .refreshNum = order->getInt("refresh_num"),
                      .buyNum = order->getInt("buy_num"),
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
    ItemCounts needed;
    for (const auto& [slot, items] : orderItemMap)
        for (const auto& [item, count] : items) needed[item] += count;
    const auto isMissing = [](const auto& item) {
        return item.second > 0 && ItemDataManager::getInstance()->getItemCountById(item.first) < item.second;
    };
    if (std::ranges::any_of(needed, isMissing)) orderItemMap.clear();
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
