/*
 * Keeps two maps keyed by event, one with the state of each recycle shop and one with its offers
 * by item. A full load writes both, a refresh replaces the offers and the refresh time, and
 * choosing an outfit changes a single field. Pages call a send method, wait for the event that
 * follows and then read the getters. A purchase is sent as counts per item, and
 * addRecycleShopLimitTimes lets the stored counts follow it.
 */
#include "Classes/common/GameErrorCode.h"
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
    // Offers are keyed by item, so when a reply names an item twice, the later entry replaces the
    // earlier one.
    ActivityModel::RecycleOffers offers;
    for (const Json& offer : reply.get("item")) {
        const int item = offer.getInt("item_id");
        // The last field holds purchases already made, so what is left is taken off the shop's
        // limit. With a limit of 5 and a limit_times of 3, the player has bought 2.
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

// Gives 0 both for a shop that hasn't been loaded and for an item it doesn't offer.
int ActivityModel::getRecycleShopLimitTimes(int activityId, int itemId) const
{
    const RecycleOffers* offers = lookUp(recycleShopItemMap, activityId);
    return offers ? valueOr(*offers, itemId).limitTimes : 0;
}

void ActivityModel::addRecycleShopLimitTimes(int activityId, int itemId, int amount)
{
    // The index operator would add an empty shop, or an offer with a price of 0, for an unknown
    // id, so both ids are looked up first and unknown ones are ignored.
    const auto shop = recycleShopItemMap.find(activityId);
    if (shop != recycleShopItemMap.end() && shop->second.contains(itemId)) shop->second[itemId].limitTimes += amount;
}

void ActivityModel::sendGetRecycleShopData(int activityId)
{
    const auto onShop = [this, activityId](const Json& reply) {
        // Both maps are written before the event goes out, so that its listeners read the new
        // offers.
        recycleShopItemMap[activityId] = readOffers(reply);
        recycleShopDataMap[activityId] = {reply.getInt("outfit_id"), save::timeAfter(reply.getInt("rs")),
                                          save::integers(reply.get("lucky"))};
        Events::get().dispatch("EVENT_GETITEMRECYCLE", activityId);
    };
    sendEventRequest("/itemRecycle", {{"activity_id", activityId}}, GameErrorCode::RecycleShop, onShop);
}

void ActivityModel::sendRefreshRecycleShop(int activityId, int type)
{
    constexpr int ForOtherOffers = 34; // among the destinations of what players spend
    const auto book = [this, activityId](const Json& reply, Receipt&) {
        recycleShopItemMap[activityId] = readOffers(reply);
        // Only a loaded shop gets the new time, as indexing would otherwise create a record
        // without its lucky outfits. The chosen outfit stays as it was.
        if (recycleShopDataMap.contains(activityId))
            recycleShopDataMap[activityId].refreshTime = save::timeAfter(reply.getInt("rs"));
    };
    const auto refused = [activityId](int, const Json*) {
        Events::get().dispatch("EVENT_ITEMRECYCLEREFRESH_ERROR", activityId);
        return false;
    };
    makeEventDeal("/itemRecycleRefresh", {{"activity_id", activityId}, {"type", type}},
                  {.error = GameErrorCode::RecycleRefresh,
                   .onRefused = refused,
                   .costsKey = "diamond",
                   .book = book,
                   .destination = ForOtherOffers,
                   .report = announcing("EVENT_ITEMRECYCLEREFRESH", activityId)});
}

void ActivityModel::sendSetRecycleShopLuckyOutfit(int activityId, int outfitId)
{
    // The outfit is remembered from the request, as nothing is read from the reply.
    const auto book = [this, activityId, outfitId](const Json&, Receipt&) {
        if (recycleShopDataMap.contains(activityId)) recycleShopDataMap[activityId].luckyOutfitId = outfitId;
    };
    makeEventDeal("/itemRecycleLucky", {{"activity_id", activityId}, {"outfit_id", outfitId}},
                  {.error = GameErrorCode::LuckyOutfit,
                   .book = book,
                   .report = announcing("EVENT_ITEMRECYCLELUCKY", activityId)});
}

void ActivityModel::sendBuyRecycleShopItem(const std::vector<int>& itemIds, ReplyCallback reply, int activityId)
{
    // Repeats in the list become counts: 7, 7, 9 is sent as two of item 7 and one of item 9.
    ItemCounts bag;
    for (const int item : itemIds) ++bag[item];
    countsOnce("/buyItemRecycle", {{"activity_id", activityId}, {"items", itemsParameter(bag)}})(std::move(reply));
}
