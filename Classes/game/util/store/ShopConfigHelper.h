#pragma once

#include "config/ItemCount.h"

#include <cstdint>
#include <vector>

enum class SideDressType : int;

enum class DressStoreType : int {
    Any,      // as an argument only
    Boutique, // for gold and diamonds
    Mystery,  // each good has its own price
    Crown,    // these three for a token of their own
    Trophy,
    HeartValue,
};

// A good as a store shows it.
struct DressStoreItemStruct {
    int goodsId = 0; // by which it is bought: the item's id, but an offer's in the mystery store
    int itemId = 0;
    int unlock = 0; // the level to be cleared first, 0 for none
    int currency = 0, price = 0;
    int originalCurrency = 0, originalPrice = 0; // without the sale
    int discount = 0;
    bool isSaleLimit = false; // only while a timed event runs
    int arrange = 0;
    int buyTimes = 0, limitTimes = 0; // bought so far, and at most (0: no limit)
    int itemNum = 0;                  // items that come with one purchase
    int64_t openTime = 0;

    // Whether this one stands before the other: what can be bought first, then what the player lacks.
    bool compare(const DressStoreItemStruct& other) const;
};

// The regular price of a good in the boutique. All 0 for what isn't sold there.
struct DressStoreItemPriceStruct {
    int itemId = 0;
    int moneyType = 0, price = 0;
    int secondMoneyType = 0, secondPrice = 0;

    bool operator==(const DressStoreItemPriceStruct&) const = default;
};

// The stores: prices, sales and what stands on which page. A store is named by its money: 10001 and 20001 are the
// boutique's, the three tokens have a store each.
class ShopConfigHelper {
public:
    static int DressStoreTypeToMoneyId(DressStoreType type);
    static DressStoreType MoneyIdToDressStoreType(int moneyId);
    static bool IsUnlockDressStoreByType(DressStoreType type);

    // --- Sales: a good must have one, and the event of all sales must run ---

    static bool isInBoutiqueDiscountActivity();
    static bool isInTokenShopDiscountActivity();
    static bool isInDiscount(int itemId);
    static bool isInTokenShopDiscount(int itemId);
    // Seconds left, 0 without a sale.
    static int getDiscountCd();
    static int getTokenShopDiscountCd();
    // The token store whose sale runs now, the boutique when there is none.
    static DressStoreType getTokenShopDiscountType();
    static bool isInDiscountActivity(DressStoreType type);

    // --- One good ---

    static ItemCount getItemPriceInfo(int moneyId, int itemId);
    static DressStoreItemPriceStruct getDressStoreItemPrice(int itemId);
    // The level that unlocks it; 0 for none, and during a sale.
    static int getShopItemLimit(int moneyId, int itemId);
    static bool isShopItemLocked(int moneyId, int itemId);
    static bool isItemRepeatable(int moneyId, int itemId);
    // Whether she may buy one more, with so many of it in her bag. Token goods that aren't repeatable are sold once,
    // and so is every recipe; she may have got it another way.
    static bool isForSaleToHer(int moneyId, int itemId, int inBag = 0);

    static int getEventStoreItemNum(int itemId);
    static int getEventStoreLimitTimes(int itemId);
    static bool isEventStoreItemOpen(int itemId);
    static std::vector<int> getCurrencyListInEventStore(int eventId);
    static int getRecycleShopLimitTimes(int itemId);

    // --- Pages (ShopConfigLists.cpp) ---

    static std::vector<DressStoreItemStruct> getItemsInStore(int moneyId, SideDressType side);
    static std::vector<DressStoreItemStruct> getItemsInEventStore(int eventId);
    static std::vector<DressStoreItemStruct> getItemsInMysteryStore();

    // The store menu of the dressing room keeps goods on sale on their pages.
    struct MenuItem {
        int itemId = 0;
        int unlock = 0;

        bool operator==(const MenuItem&) const = default;
    };
    static std::vector<MenuItem> getItemListInStore(int moneyId, SideDressType side);
    static std::vector<MenuItem> getHotItemListInStore(int moneyId);

    // What the boutique suggests for a level.
    static std::vector<int> getDisplayItemIdsForLevelInStore(int levelId);
    // Only clothes that the player lacks.
    static std::vector<int> getDisplayDressItemsForLevelInStore(int levelId);
    static bool isContainDisplayItemByLevelInStore(int levelId, int itemId);

    // Red marks: a store has new goods, until the player has seen them.
    static bool hasNewItemByShop(DressStoreType type);
    static void setNewItemByShop(DressStoreType type);

    // Nothing in the game calls this.
    static bool compareShopItem(const DressStoreItemStruct& left, const DressStoreItemStruct& right)
    {
        return left.compare(right);
    }
};
