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

    // Taps, and waits until the screen has answered.
    void tap(const std::string& name, double seconds = 0.8);
    // Of several nodes with one name, that within another.
    void tapIn(const std::string& owner, const std::string& name, double seconds = 0.8);
    bool showsIn(const std::string& owner, const std::string& name) const;

    // By its button in the map's lower bar.
    PBase* enterFromMap(const std::string& button, GameNumber number);
    DressStore* enterStore();
    void goTo(DressStoreType shop) { tap("shop_" + std::to_string(static_cast<int>(shop))); }
    void goTo(SideDressType category) { tap("category_" + std::to_string(static_cast<int>(category))); }

    static std::string good(int id) { return "good_" + std::to_string(id); }
    void select(int id) { tapIn(good(id), "item_icon"); }
    // Up to the popup that asks.
    void askFor(int id);
    void buy(int id);
    void putInBag(int id);

    std::size_t sent(const std::string& path) const { return servers.journal.count(path); }
    void refuseNext(const std::string& path, int code);
    // Now, and after a new start.
    void expectBooksStayBalanced();
};
