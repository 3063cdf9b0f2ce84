#pragma once

#include "framework/Singleton.h"

#include <map>

// How often an offer of the purchase store can still be had, and when it comes back.
struct IapCooldownInfo {
    // Daily counts come back with the day; those of Fixed when a time has passed since the last one was used; Periodic
    // ones at fixed times of the day.
    enum Type : int { Daily = 1, Fixed = 2, Periodic = 3 };

    int id = 0;
    int configFreeTimes = 0, freeTimes = 0;   // claims without a price: all, and those left
    int configLimitTimes = 0, limitTimes = 0; // purchases
    int cdType = 0;
    int cdStartTime = -1, cdDuration = -1; // seconds; negative while no cooldown runs
};

// The limits of the store's offers while a player is logged in. They begin as the table says, the save corrects them,
// purchases count them down and time fills them up. Offers that are neither free nor limited aren't known here.
class IapCooldownManager : public AccountModel<IapCooldownManager> {
public:
    enum Kind : int { FreeClaims = 1, Purchases = 2 };

    ~IapCooldownManager();

    // Once a second from then on, offers whose time has come are filled up.
    void startCooldownUpdate();
    void stopCooldownUpdate();
    // What the server counts: how often it can still be had, and the seconds until it comes back.
    void setIapCooldownInfoFromServer(int id, int kind, int count, int cd);

    // How often it can still be had; -1 for an offer without such a limit.
    int getIapFreeTimes(int id);
    int getIapLimitTimes(int id);
    int getIapCDType(int id);
    // Seconds until it comes back, 0 when it needn't; -1 for an offer that isn't known.
    int getIapCooldown(int id);

    // 1 when it was counted, 0 when none was left.
    int consumeFreeTimes(int id) { return consumeCooldownTimes(id, FreeClaims); }
    int consumeLimitTimes(int id) { return consumeCooldownTimes(id, Purchases); }

    // A new day.
    void dailyUpdate();

    // Nothing in the game calls these.

    // Fills it up at once.
    void resetCooldownStatus(int id, int kind);
    void setIapFreeTimes(int id, int count);
    void setIapLimitTimes(int id, int count);

private:
    friend Singleton;
    IapCooldownManager() { initInfoMap(); }

    void initInfoMap();
    void updateCooldown();
    void fillUpWhenDue(IapCooldownInfo& offer);
    int consumeCooldownTimes(int id, int kind);
    IapCooldownInfo* find(int id);

    std::map<int, IapCooldownInfo> offers_;
};
