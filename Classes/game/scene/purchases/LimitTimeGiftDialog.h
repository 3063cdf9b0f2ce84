#pragma once

#include <functional>

class PBase;

// The timed gifts that wait for the player, a page each. It opens at this one; for 0 at the first that can be had.
//
// A claim may bring another gift, whose dialog follows the rewards. The callback runs when the last of them closes.
void openLimitTimeGiftDialog(PBase* scene, int giftId, std::function<void()> onClosed);
