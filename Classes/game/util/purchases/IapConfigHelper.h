#pragma once

#include "config/ItemCount.h"

#include <string>
#include <vector>

// The offers of the purchase store, each a row of IAPTemplate: what they give, what they cost and how often. For an id
// that isn't there all answers are 0 or empty.
class IapConfigHelper {
public:
    enum Page : int { Diamonds = 1, Special = 2 };
    // The offers of a page, in the order of the table.
    static std::vector<int> getIapItemList(int page);

    // What a product of the platform store stands for: an offer, a package, or the package of a coupon; 0 for nothing.
    static int getIapItemIdByAppStoreId(const std::string& productId);
    // The offer to show to somebody who needs this item; 0 for none.
    static int getSelectedIapConfigIdByMoneyId(int itemId);

    static ItemCount getIapItemReward(int id);
    static ItemCount getIapItemBonus(int id);
    // The currency and how much of it. An offer for real money names no item.
    static ItemCount getIapItemPriceInfo(int id);
    static std::string getIapItemAppStoreId(int id);

    // How often within a period of the cooldown; 0 for as often as one likes, or never for free.
    static int getIapItemFreeTimes(int id);
    static int getIapItemLimitTimes(int id);
    struct Cooldown {
        int type = 0;
        int seconds = 0;

        bool operator==(const Cooldown&) const = default;
    };
    static Cooldown getIapCooldownInfo(int id);

    // --- how the store shows it ---

    static std::string getIapItemPage(int id);
    static int getIapItemArrange(int id);
    static std::string getIapItemName(int id);
    static std::string getIapItemBonusDespcription(int id);
    static std::string getIapItemDiscountDescription(int id);
    static bool isShowRewardNum(int id);
    static std::string getIapItemIconFilename(int id);
    // The large picture, if need be that of what it gives.
    static std::string getIapItemImageFilename(int id);
};
