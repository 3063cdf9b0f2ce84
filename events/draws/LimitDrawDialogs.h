#pragma once

#include "config/ItemCount.h"

class PBase;

// Sells tickets of the limited lottery; it opens on so many. "EVENT_ACTIVITY_BUY_TOKEN" follows a purchase.
class LimitDrawBuyDialog {
public:
    // Nothing opens for an item without a row in LotteryTemplate: the scene says that it is short.
    static void showView(int ticketId, int count, PBase* scene);
};

// Tells that surplus points of the limited lottery have been exchanged.
class LimitDrawChangeDialog {
public:
    static void showView(ItemCount given, ItemCount received, PBase* scene);
};
