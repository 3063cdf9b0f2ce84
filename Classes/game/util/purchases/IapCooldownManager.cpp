/*
 * Counts down what is left of each limited offer and fills it up again. The constructor loads
 * offers_ from the table, and from then on purchases, the server's values and the timer all change
 * the same entries. Fixed and Periodic offers come back through fillUpWhenDue, which runs on each
 * tick of the timer and before a purchase is counted; Daily ones wait for dailyUpdate. The timer
 * runs only after startCooldownUpdate.
 */
#include "Classes/game/util/purchases/IapCooldownManager.h"

#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "config/tables/Purchases.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr const char* UpdateKey = "iap_item_cd";
constexpr int Day = 86400;

// Returns a reference, so callers change the offer itself. Any kind other than FreeClaims means
// purchases.
int& countOf(IapCooldownInfo& offer, int kind)
{
    return kind == IapCooldownManager::FreeClaims ? offer.freeTimes : offer.limitTimes;
}

void startCooldown(IapCooldownInfo& offer, int seconds)
{
    offer.cdStartTime = save::timeAfter(0);
    offer.cdDuration = seconds;
}

// Both counts of an offer share one cooldown, so filling up either of them ends it.
void fillUp(IapCooldownInfo& offer, int kind)
{
    offer.cdStartTime = offer.cdDuration = -1;
    countOf(offer, kind) = kind == IapCooldownManager::FreeClaims ? offer.configFreeTimes : offer.configLimitTimes;
}

// Periods are laid over the day so that one of them begins with the daily reset.
int secondsToNextPeriod(int period)
{
    const int now = save::timeAfter(0) % Day, reset = ScheduleManager::getUTCRefreshTime();
    if (period <= 0) return reset - now;
    // With a reset at 28800 and a period of 21600, first is 7200. At 3600 there are 3600 seconds
    // to go; at 30000 it is 21600 - 22800 % 21600 = 20400, which leads to 50400. On a boundary the
    // answer is a whole period, not 0.
    const int first = reset % period;
    return now < first ? first - now : period - (now - first) % period;
}

} // namespace

// The scheduled function holds a bare pointer to this object and must not outlive it.
IapCooldownManager::~IapCooldownManager() { stopCooldownUpdate(); }

void IapCooldownManager::initInfoMap()
{
    for (const IAPTemplate& row : IAPTemplate::all()) {
        if (row.LimitTimes == 0 && row.FreeTimes == 0) continue;
        const bool isLimited = row.LimitTimes > 0 || row.FreeTimes > 0;
        // A row with a positive count but no cooldown type is treated as Daily, since otherwise
        // nothing would bring its count back.
        const int type = row.CDType == 0 && isLimited ? IapCooldownInfo::Daily : row.CDType;
        offers_.try_emplace(row.id(), IapCooldownInfo{.id = row.id(),
                                                      .configFreeTimes = row.FreeTimes,
                                                      .freeTimes = row.FreeTimes,
                                                      .configLimitTimes = row.LimitTimes,
                                                      .limitTimes = row.LimitTimes,
                                                      .cdType = type});
    }
}

IapCooldownInfo* IapCooldownManager::find(int id) { return lookUp(offers_, id); }

// --- what is left ---

int IapCooldownManager::getIapFreeTimes(int id)
{
    const IapCooldownInfo* offer = find(id);
    // The configured count decides whether there is a limit, so an offer that is used up gives 0
    // and not -1.
    return offer && offer->configFreeTimes > 0 ? offer->freeTimes : -1;
}

int IapCooldownManager::getIapLimitTimes(int id)
{
    const IapCooldownInfo* offer = find(id);
    return offer && offer->configLimitTimes > 0 ? offer->limitTimes : -1;
}

int IapCooldownManager::getIapCDType(int id)
{
    const IapCooldownInfo* offer = find(id);
    return offer ? offer->cdType : IapCooldownInfo::Daily;
}

int IapCooldownManager::getIapCooldown(int id)
{
    const IapCooldownInfo* offer = find(id);
    if (!offer) return -1;
    if (offer->cdStartTime < 0 || offer->cdDuration < 0) return 0;
    // Started at 1000 for 600 seconds, it has 400 left at 1200; once over, it stays at 0.
    return std::max(0, offer->cdStartTime + offer->cdDuration - ScheduleManager::getServerTime());
}

// --- purchases ---

int IapCooldownManager::consumeCooldownTimes(int id, int kind)
{
    IapCooldownInfo* offer = find(id);
    if (!offer) return 0;
    fillUpWhenDue(*offer); // a film may have run over that moment
    if (countOf(*offer, kind) < 1) return 0;
    const bool wasLast = --countOf(*offer, kind) == 0;
    const int length = IapConfigHelper::getIapCooldownInfo(id).seconds;
    // Periods end at set times however much was used, so each use sets the time again. The other
    // types start their cooldown when the last one is gone.
    if (offer->cdType == IapCooldownInfo::Periodic)
        startCooldown(*offer, secondsToNextPeriod(length));
    else if (wasLast && offer->cdType == IapCooldownInfo::Fixed)
        startCooldown(*offer, length);
    else if (wasLast && offer->cdType == IapCooldownInfo::Daily)
        startCooldown(*offer, secondsToNextPeriod(Day));
    return 1;
}

void IapCooldownManager::setIapCooldownInfoFromServer(int id, int kind, int count, int cd)
{
    IapCooldownInfo* offer = find(id);
    if (!offer) return;
    countOf(*offer, kind) = count;
    // The server's cd serves Fixed and Periodic offers; for Daily ones the time to the reset is
    // worked out here instead. A Fixed offer with some left keeps whatever cooldown it had.
    if (offer->cdType == IapCooldownInfo::Periodic || (count == 0 && offer->cdType == IapCooldownInfo::Fixed))
        startCooldown(*offer, cd);
    else if (count == 0 && offer->cdType == IapCooldownInfo::Daily)
        startCooldown(*offer, secondsToNextPeriod(Day));
}

void IapCooldownManager::resetCooldownStatus(int id, int kind)
{
    if (IapCooldownInfo* offer = find(id)) fillUp(*offer, kind);
}

void IapCooldownManager::setIapFreeTimes(int id, int count)
{
    IapCooldownInfo* offer = find(id);
    if (!offer) return Log::assertionFailed(__FILE__, "setIapFreeTimes", __LINE__);
    offer->freeTimes = count;
}

void IapCooldownManager::setIapLimitTimes(int id, int count)
{
    IapCooldownInfo* offer = find(id);
    if (!offer) return Log::assertionFailed(__FILE__, "setIapLimitTimes", __LINE__);
    offer->limitTimes = count;
}

// --- time ---

void IapCooldownManager::startCooldownUpdate()
{
    Scheduler::get().schedule(
        this, UpdateKey, [this](float) { updateCooldown(); }, 1);
}

void IapCooldownManager::stopCooldownUpdate() { Scheduler::get().unschedule(this, UpdateKey); }

void IapCooldownManager::updateCooldown()
{
    for (auto& [id, offer] : offers_) fillUpWhenDue(offer);
}

void IapCooldownManager::fillUpWhenDue(IapCooldownInfo& offer)
{
    const bool isTimed = offer.cdType == IapCooldownInfo::Fixed || offer.cdType == IapCooldownInfo::Periodic;
    // getIapCooldown also gives 0 when no cooldown runs. Without the test of cdDuration, a Fixed
    // offer with one of three left would be filled up on the next tick.
    if (!isTimed || offer.cdDuration <= 0 || getIapCooldown(offer.id) > 0) return;
    fillUp(offer, offer.configFreeTimes > 0 ? FreeClaims : Purchases);
    // fillUp has just cleared the cooldown, so a Periodic offer needs a new one to reach its next
    // boundary even if nobody buys.
    if (offer.cdType == IapCooldownInfo::Periodic)
        startCooldown(offer, secondsToNextPeriod(IapConfigHelper::getIapCooldownInfo(offer.id).seconds));
}

void IapCooldownManager::dailyUpdate()
{
    for (auto& [id, offer] : offers_) {
        if (offer.cdType != IapCooldownInfo::Daily) continue;
        // The configured counts are read anew before fillUp, which copies them into what is left.
        offer.configFreeTimes = IapConfigHelper::getIapItemFreeTimes(id);
        offer.configLimitTimes = IapConfigHelper::getIapItemLimitTimes(id);
        fillUp(offer, FreeClaims);
        fillUp(offer, Purchases);
    }
}
