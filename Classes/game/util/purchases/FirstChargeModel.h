#pragma once

#include "framework/Singleton.h"

// The present for the first purchase with real money, while its event runs. "EVENT_FIRST_CHARGE_REFRESH" says that the
// state has changed.
class FirstChargeModel : public AccountModel<FirstChargeModel> {
public:
    // As the save counts them.
    enum State : int { Unknown = 0, Open = 1, Recharged = 2, Received = 3 };
    int state = Unknown;

    bool isOpenedFirstCharge() const;
    // The purchase is made, the present still waits.
    bool canReceiveFirstChargeReward() const;

    // A purchase with real money has been granted.
    void recharged();
    // Asks for the present and shows it.
    void receiveFirstChargeRewardReq();
};
