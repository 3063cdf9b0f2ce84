#pragma once

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/store/StoreDeals.h"

#include <map>

// What the player has put aside in each shop, a line for each piece. Nothing keeps it but the store's enter command.
class ShoppingBag {
public:
    ShoppingBag();
    ~ShoppingBag();
    ShoppingBag(const ShoppingBag&) = delete;
    ShoppingBag& operator=(const ShoppingBag&) = delete;

    // A line for each of these leaves every bag there is, on stage or kept for her return. What was paid late may wait
    // in any of them by then, since other shops sell the same piece, and she would pay once more.
    static void takeOutOfAll(const std::vector<ItemCount>& bought);

    const PurchaseLines& linesOf(DressStoreType shop) const;
    int count(DressStoreType shop, int itemId) const;
    bool isEmpty() const;

    void add(DressStoreType shop, const DressStoreItemPriceStruct& line) { lines_[shop].push_back(line); }
    // The first line of that item, if there is one.
    void remove(DressStoreType shop, int itemId);
    void clear(DressStoreType shop) { lines_.erase(shop); }
    // Takes out what is sold once and has become hers.
    void dropWhatIsHers();
    // After a sale has begun or ended. What only the sale had unlocked falls out.
    void reprice();

    using Stored = std::map<int, std::vector<BagLine>>;
    Stored stored() const;
    // Shops that it doesn't name keep their lines.
    void restore(const Stored& stored);

private:
    std::map<DressStoreType, PurchaseLines> lines_;
};
