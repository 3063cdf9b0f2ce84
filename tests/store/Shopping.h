#pragma once

#include "Classes/game/scene/store/DressStore.h"
#include "Classes/game/util/items/ItemIds.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"

// A player on her way through the store and the album.
class Shopping : public Journey {
protected:
    using Journey::Journey;

    static constexpr int Lilac = 320002, Coral = 320004, Mint = 322201; // dresses of the boutique
    static constexpr int Basket = 462201;                               // on sale there
    static constexpr int Gown = 322202, Locket = 412201;                // for crowns; the locket again and again
    static constexpr int Day = 86400;

    DressStore* enterStore();
    void goTo(DressStoreType shop) { tap("shop_" + std::to_string(static_cast<int>(shop))); }
    void goTo(SideDressType category) { tap("category_" + std::to_string(static_cast<int>(category))); }

    static std::string good(int id) { return "good_" + std::to_string(id); }
    void select(int id) { tapIn(good(id), "item_icon"); }
    // Up to the popup that asks.
    void askFor(int id);
    void buy(int id);
    void putInBag(int id);
};
