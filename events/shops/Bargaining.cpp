/*
 * Keeps the client's copy of what players have paid into a bargain and turns it into steps and
 * prices. A payment goes out through bargainItem(), and its reply reaches bookContributions(),
 * which stores the numbers in the shared ActivityData. standingOf() later reads them from there,
 * so a page should ask for the standing again after each booking. The store's package prices
 * follow the same numbers, but from one bargain only.
 */
#include "events/shops/Bargaining.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/Bargains.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"

using engine::Json;

namespace {

// Two bargains may run at once. The packages cost what the one says that began last.
bool setsPrices(int activityId)
{
    const auto beginning = [](int id) {
        const ActivityTemplate& event = ActivityTemplate::get(id);
        // Seconds left minus the full duration gives the start relative to now: with 5 hours left
        // of 72 it is 18000 - 259200 = -241200, and a later start gives a greater number. The id
        // decides between equal starts.
        return std::pair(ActivityHelper::getActivityCD(event) - event.OpenTime * 3600, id);
    };
    // The bargain may be in this list itself, but is not greater than itself, so it does not rule
    // itself out.
    return std::ranges::none_of(ActivityHelper::getOpenActivitysByType(ActivityType::Bargain),
                                [&](int other) { return beginning(other) > beginning(activityId); });
}

} // namespace

bargaining::Standing bargaining::standingOf(int activityId, int outfit)
{
    const ActivityData& events = GameManager::getInstance()->activityData;
    const DiscountTemplate& row = DiscountTemplate::get(outfit);
    const int total = events.getActivityPlane(activityId, outfit);
    // Discount and price are worked out anew from the total on each call, so they cannot drift
    // from what was booked.
    return {.total = total,
            .own = events.getActivitySelfPlane(activityId, outfit),
            .discount = bargainedDiscount(row, total),
            .price = bargainedPrice(row, total),
            .isAtTopStep = total >= bargainThresholds(row).back()};
}

bool bargaining::isFinalPhase(const ActivityTemplate& event)
{
    // The leading number of `Para` counts hours: 24 makes this true from 86399 seconds left.
    return ActivityHelper::getActivityCD(event) < leadingInt(event.Para) * 3600;
}

void bargaining::bargainItem(const ActivityTemplate& event, int outfit, int amount,
                             std::function<void(bool)> onAnswered)
{
    // The callbacks run after the reply, so they hold the id and not the reference to the event.
    const int id = event.id();
    const auto refused = [id, onAnswered](int code, const Json* reply) {
        // False leaves the refusal to the usual error tip.
        if (code != BargainIsAtTopStep) return false;
        // The totals are booked before `onAnswered`, so that the page redraws with what the others
        // have paid. A refusal may come without a reply body.
        if (reply) bookContributions(id, *reply);
        onAnswered(false);
        return true;
    };
    makeEventDeal(
        id, {.send = [=](ReplyCallback reply) { NetworkDataHelper::bargainItem(id, outfit, amount, std::move(reply)); },
             .error = GameErrorCode::Bargain,
             .price = {{event.TokenType, amount}},
             .onRefused = refused,
             .book = [id](const Json& reply, Receipt&) { bookContributions(id, reply); },
             .onGranted = [onAnswered](const Receipt&) { onAnswered(true); }});
}

void bargaining::bookContributions(int activityId, const Json& reply)
{
    ActivityData& events = GameManager::getInstance()->activityData;
    const bool isForStore = setsPrices(activityId);
    // Both lists are keyed by outfit, and their values are handed on as they are, not added to the
    // earlier ones.
    save::forEachId(reply.get("contribution_self"), [&](int outfit, const Json& own) {
        events.setActivitySelfPlane(activityId, bounded::amount(own.asInt()), outfit);
    });
    save::forEachId(reply.get("contribution"), [&](int outfit, const Json& all) {
        events.setActivityPlane(activityId, bounded::amount(all.asInt()), outfit);
        // Only the shared total moves a price, so the player's own part above never goes to the
        // store.
        if (isForStore) IapGiftPackageManager::getInstance()->setBargain(outfit, bounded::amount(all.asInt()));
    });
}
