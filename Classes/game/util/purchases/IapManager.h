#pragma once

#include "config/ItemCount.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {
class Json;
}

// An offer or package that is sold for real money, with what the platform store says of it.
struct IapProductEntry {
    int goodsId = 0;
    std::string productKey;
    float storePrice = 0;
    std::string localizedPrice, currencyCode;
    // The product at the former price, which is crossed out.
    std::string oldProductKey, oldLocalizedPrice;
};

// Purchases: what there is for real money and at which price, and the purchase that is going on.
//
// Goods are known by an id, offers of the purchase store below 100001 and gift packages from there on, or by the key of
// their product in the platform store.
class IapManager {
public:
    static IapManager* getInstance();

    // --- prices of the platform store (IapManager.cpp) ---

    // Asks the platform store for its prices. They are there some time later.
    static void syncIapInfo();

    // "" and -1 for what isn't sold for real money, "" and 0 for what the platform store hasn't told yet.
    std::string getIapItemPrice(int id);
    float getIapItemPriceByIapId(int id);
    std::string getIapItemOldPrice(int id);
    std::string getIapItemStringPriceByIapKey(const std::string& productKey);
    float getIapItemPriceByIapKey(const std::string& productKey);
    std::string getIapItemCurrencyCodeByIapKey(const std::string& productKey);
    // Of any product that the platform store knows, sold here or not.
    static std::string getIapItemPrice(const std::string& productKey);
    static float getIapItemPriceNum(const std::string& productKey);

    // The currency in front of a price, and the rest; both empty for a text without digits.
    static std::pair<std::string, std::string> splitCurrencyStr(const std::string& text);

    // --- the purchase that is going on ---

    // Where it was begun.
    enum Source : int { Store = 1, PushedOffer = 2 };
    int m_purchaseSource = Store;
    // The offer that the last rewarded video was watched for.
    static inline int s_lastGetFreeIapId = 0;

    // --- offers for the game's own money, and free ones (IapManagerOffers.cpp) ---

    // Buys an offer at the game server and shows what it brought.
    void internalPurchaseRequest(int offerId);

private:
    IapManager() { readIapInfo(); }

    void readIapInfo();
    const IapProductEntry& product(int id);
    const IapProductEntry& product(const std::string& productKey);

    void onInternalPurchaseCallback(int code, const engine::Json* data, int offerId);

    std::map<int, IapProductEntry> m_iapProductMap; // by goods id
    std::optional<int64_t> m_readTime;
};
