#pragma once

#include "config/ItemCount.h"

#include <functional>

struct SpinResult {
    ItemCount prize{};
    bool overflowsStamina = false;
};

// The wheel opens with a level.
bool isPrizeWheelOpen();
// Whether it would turn now.
bool isSpinLeft();

// Asks the server for a prize. Prize, play and next prizes are booked with the reply, so that nothing is lost when the
// player leaves while the wheel turns.
void spinPrizeWheel(std::function<void(const SpinResult&)> onWon, std::function<void()> onRefused);
