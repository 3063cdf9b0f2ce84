#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

using namespace engine;

namespace {

// The server tells how many more may be bought.
ActivityModel::RecycleOffers readOffers(const Json& reply)
{
    ActivityModel::RecycleOffers offers;
    for (const Json& offer : reply.get("item")) {
        const int item = offer.getInt("item_id");
        offers[item] = {item, bounded::amount(offer.getInt("price")), bounded::amount(offer.getInt("limit_sale")),
                        ShopConfigHelper::getRecycleShopLimitTimes(item) -
                            bounded::amount(offer.getInt("limit_times"))};
    }
    return offers;
}

} // namespace

const RecycleShopData* ActivityModel::getRecycleShopData(int activityId) const
{
    return lookUp(recycleShopDataMap, activityId);
}

ActivityModel::RecycleOffers ActivityModel::getRecycleShopItemData(int activityId) const
{
    return valueOr(recycleShopItemMap, activityId);
}

int ActivityModel::getRecycleShopLimitTimes(int activityId, int itemId) const
{
    const RecycleOffers* offers = lookUp(recycleShopItemMap, activityId);
    return offers ? valueOr(*offers, itemId).limitTimes : 0;
}

void ActivityModel::addRecycleShopLimitTimes(int activityId, int itemId, int amount)
{
    const auto shop = recycleShopItemMap.find(activityId);
    if (shop != recycleShopItemMap.end() && shop->second.contains(itemId)) shop->second[itemId].limitTimes += amount;
}

void ActivityModel::sendGetRecycleShopData(int activityId)
{
    const auto onShop = [this, activityId](const Json& reply) {
        recycleShopItemMap[activityId] = readOffers(reply);
        recycleShopDataMap[activityId] = {reply.getInt("outfit_id"), save::timeAfter(reply.getInt("rs")),
                                          save::integers(reply.get("lucky"))};
        Events::get().dispatch("EVENT_GETITEMRECYCLE", activityId);
    };
    sendEventRequest("/itemRecycle", {{"activity_id", activityId}}, GameErrorCode::RecycleShop, onShop);
}

void ActivityModel::sendRefreshRecycleShop(int activityId, int type)
{
    const auto onRefreshed = [this, activityId](const Json& reply) {
        constexpr int ForOtherOffers = 34; // among the destinations of what players spend
        recycleShopItemMap[activityId] = readOffers(reply);
        if (recycleShopDataMap.contains(activityId))
            recycleShopDataMap[activityId].refreshTime = save::timeAfter(reply.getInt("rs"));
        EventBooking booking;
        if (const int diamonds = bounded::amount(reply.getInt("diamond")); diamonds > 0)
            booking.pay({{ItemId::Diamonds, diamonds}}, ForOtherOffers);
        booking.track();
        Events::get().dispatch("EVENT_ITEMRECYCLEREFRESH", activityId);
    };
    const auto onRefused = [activityId](int) {
        Events::get().dispatch("EVENT_ITEMRECYCLEREFRESH_ERROR", activityId);
        return std::string();
    };
    sendEventRequest("/itemRecycleRefresh", {{"activity_id", activityId}, {"type", type}},
                     GameErrorCode::RecycleRefresh, onRefreshed, EventRequestOptions, onRefused);
}

void ActivityModel::sendSetRecycleShopLuckyOutfit(int activityId, int outfitId)
{
    const auto onChosen = [this, activityId, outfitId](const Json&) {
        if (recycleShopDataMap.contains(activityId)) recycleShopDataMap[activityId].luckyOutfitId = outfitId;
        Events::get().dispatch("EVENT_ITEMRECYCLELUCKY", activityId);
    };
    sendEventRequest("/itemRecycleLucky", {{"activity_id", activityId}, {"outfit_id", outfitId}},
                     GameErrorCode::LuckyOutfit, onChosen);
}

void ActivityModel::sendBuyRecycleShopItem(const std::vector<int>& itemIds, ReplyCallback reply, int activityId)
{
    ItemCounts bag;
    for (const int item : itemIds) ++bag[item];
    NetworkDataHelper::sendMessage("/buyItemRecycle", {{"activity_id", activityId}, {"items", itemsParameter(bag)}},
                                   std::move(reply), EventRequestOptions);
}
