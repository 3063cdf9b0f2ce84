/*
 * Keeps what the player has bought in limited shops, lets one package of several be chosen and
 * loads the contributions to a bargain. The shop counts are filled from one block of data and then
 * raised in place. Claims and questions go to the server, and their results are stored before the
 * pages are told.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "config/tables/Purchases.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"
#include "events/shops/Bargaining.h"

using namespace engine;

void ActivityModel::initLimitShopData(const Json& purchases)
{
    // The data replaces everything known, so a shop that is missing from it falls back to counts
    // of 0.
    limitShopLimitTimesMap.clear();
    save::forEachId(purchases, [this](int event, const Json& items) {
        ItemCounts& counts = limitShopLimitTimesMap[event] = {};
        save::forEachId(items, [&](int item, const Json& count) { counts[item] = bounded::amount(count.asInt()); });
    });
}

// An unknown shop and an item never bought both give 0.
int ActivityModel::getLimitShopLimitTimes(int activityId, int itemId) const
{
    const ItemCounts* shop = lookUp(limitShopLimitTimesMap, activityId);
    return shop ? valueOr(*shop, itemId) : 0;
}

void ActivityModel::addLimitShopLimitTimes(int activityId, int itemId, int amount)
{
    // Indexing is wanted here: the first purchase creates the shop and the item at 0 and then adds
    // to it.
    limitShopLimitTimesMap[activityId][itemId] += amount;
}

// --- one package of several ---

int ActivityModel::getChooseStatus(int package) const { return valueOr(chooseMap, package, NotChosen); }

bool ActivityModel::canClaimChoose(int activityId) const
{
    // One chosen package closes the choice for its whole event. The map holds packages of all
    // events, so each is matched through its template, and one without a template blocks nothing.
    return std::ranges::none_of(chooseMap, [activityId](const auto& choice) {
        const ChooseTemplate* package = ChooseTemplate::find(choice.first);
        return choice.second != NotChosen && package && package->activityID == activityId;
    });
}

void ActivityModel::sendClaimChoosePkg(int activityId, int package)
{
    constexpr int ForPackage = 32; // among the destinations of what players spend
    const auto book = [this, package](const Json&, const Receipt& receipt) {
        // The receipt decides the status: a package that cost nothing is noted as ChosenForFree,
        // one with costs as Bought.
        setChooseStatus(package, receipt.costs.empty() ? ChosenForFree : Bought);
    };
    makeEventDeal("/activitychoose", {{"activity_id", activityId}, {"pack_id", package}},
                  {.error = GameErrorCode::EventExchange,
                   .rewardsKey = "rewards",
                   .costsKey = "cost",
                   .book = book,
                   .source = BrightmereSource::Event,
                   .destination = ForPackage,
                   .extra = package,
                   .report = announcing("EVENT_CHOOSE_CLAIM_PKG")});
}

// --- the bargain ---

void ActivityModel::sendGetBargainInfo(int activityId)
{
    const auto onInfo = [activityId](const Json& reply) {
        // Contributions are booked before the event, which carries no data, so listeners have to
        // read them from where they were stored.
        bargaining::bookContributions(activityId, reply);
        Events::get().dispatch("EVENT_GET_BARGAIN_INFO");
    };
    const auto ask = [activityId](ReplyCallback reply) {
        NetworkDataHelper::getBargainActivityInfo(activityId, std::move(reply));
    };
    sendEventRequest(ask, activityId, GameErrorCode::BargainInfo, onInfo);
}
