#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "outside/LocalServers.h"
#include "tests/support/EventJourney.h"

// A player among the events that sell something. They run from day 2 on.
class Customer : public EventJourney {
protected:
    using EventJourney::EventJourney;

    enum Event { Gown = 3601, Loyal, Parcels, TopUp, Market, Recycling, Haggling, Custom, Homecoming, Sale, Pass };
    static constexpr int Gold = ItemId::Gold, Diamonds = ItemId::Diamonds;
    static constexpr int Day = 24 * 3600;
    static constexpr int Pay = 400001; // the phone's action

    // From wherever she is, over the map and the list.
    void visit(int event);
    // Waits for what was bought, and puts it away.
    void takeGoods();
};
