/*
 * Builds the events that frame a session: a batch when it ends and a login event when it starts.
 * The batch joins the session's length, the time measured by ten timers and the currencies held.
 * Those timers restart as they are read, so each duration can be sent only once.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "framework/bridge/QzUtils.h"

namespace {

std::string staminaAndGold(int stamina) { return std::to_string(stamina) + '.' + std::to_string(owned(ItemId::Gold)); }

// Both ends are included, and the durations are appended in the order of the timer numbers.
void addDurations(BrightmereEvent& event, int firstTimer, int lastTimer)
{
    for (int timer = firstTimer; timer <= lastTimer; ++timer)
        event.addParam(GameTimerManager::getInstance()->getDurationAndReset(static_cast<GameTimerType>(timer)));
}

} // namespace

bool BrightmereHelper::trackSessionEnd()
{
    const int session = getBrightmereSessionTime();
    // Leaves before the timers are read, so they aren't reset when nothing is sent.
    if (session <= 0) return false;
    BrightmereEvent summary("background", {staminaAndGold(owned(ItemId::Stamina)), owned(ItemId::Diamonds), session});
    addDurations(summary, 7, 10);
    BrightmereEvent details("backgroundDetail");
    addDurations(details, 1, 6);
    trackEvent({summary, BrightmereEvent("sessionRecord", {session, s_sessionId}), details, genCurrencyEvent()});
    return true;
}

BrightmereEvent BrightmereHelper::genCurrencyEvent()
{
    return BrightmereEvent("currency",
                           {owned(ItemId::Gold), owned(ItemId::Diamonds), owned(ItemId::Crowns),
                            owned(ItemId::Trophies), owned(ItemId::HeartValue), owned(ItemId::ContestTickets)});
}

BrightmereEvent BrightmereHelper::genLoginEvent(int regainedStamina, bool newDay)
{
    // The regained stamina is added here: 20 owned and 5 regained are sent as 25. A caller that
    // has already credited it would count it twice.
    return BrightmereEvent("login", {staminaAndGold(owned(ItemId::Stamina) + regainedStamina), owned(ItemId::Diamonds),
                                     regainedStamina, int{newDay}, "", QzUtils::isWifiNetworkAvailable() ? 1 : 2});
}
