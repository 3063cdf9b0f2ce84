#pragma once

#include "config/ItemCount.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class TipDialog;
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

// A purchase that has been paid in the platform store, as the phone tells of it.
struct IapStoreResult {
    std::string productKey, orderId;
    std::string storeInfo1, storeInfo2; // what proves it to the game server
    bool isRecover = false;             // it was paid earlier, and never finished
};

// Purchases: what there is for real money and at which price, and the purchase that is going on.
//
// Goods are known by an id, offers of the purchase store below 100001 and gift packages from there on, or by the key of
// their product in the platform store.
class IapManager {
public:
    static IapManager* getInstance();
    static bool isPackage(int goodsId) { return goodsId >= 100001; }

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
    // The purchase store is on stage, and the offer for the first purchase has sent the player there.
    bool m_storeFromFirstCharge = false;
    // The offer that the last rewarded video was watched for.
    static inline int s_lastGetFreeIapId = 0;

    // --- for real money (IapManagerOrders.cpp) ---
    //
    // The platform store takes the money and keeps the order until it is finished. The game server grants each order
    // once, and only then is it finished; so an order that gets stuck anywhere comes back with the next tap on
    // the same goods, with the map or with the next launch.

    void purchaseIap(int offerId);
    // Packages are announced to the game server first. An optional one comes with the packages chosen for it.
    enum PurchaseType : int { OptionalPackage = 1, GiftPackage = 3 };
    void purchasePackageIap(int type, int goodsId, const std::string& productKey, const std::string& indexs);
    // Asks the phone for all that was paid and not finished.
    static void restorePurchases();
    void onInAppPurchaseSuccess(const IapStoreResult& result);

    // After each loading of a save. Orders wait for that and for the map, and again after a log-out.
    void start();
    void onMapShown();
    void stop();

    // --- for the game's own money, for a video or for nothing (IapManagerCurrency.cpp) ---

    void internalPurchaseRequest(int offerId);
    // `indexs` are the packages that were chosen with it, joined by ";".
    void internalPackagePurchaseRequest(int packageId, int count, const std::string& indexs);

private:
    struct Order : IapStoreResult {
        int goodsId = 0;
        std::string transactionId; // with the same one the server repeats its answer
        int retries = 0;
        bool isAwaited = false; // she looks at the busy cover until it is there
        enum { Waiting, UnderWay, GivenUp } state = Waiting;
    };
    struct Preparation {
        int type, goodsId;
        std::string productKey, indexs;
    };
    // What the server has granted.
    struct Goods {
        int id = 0, count = 1;
        bool isPackage = false, isForRealMoney = false, isForVideo = false;
        std::vector<ItemCount> items;
    };

    IapManager() { readIapInfo(); }

    void readIapInfo();
    const IapProductEntry& product(int id);
    const IapProductEntry& product(const std::string& productKey);

    void openPlatformStore(int goodsId, const std::string& productKey);
    void sendPrepareBuy(const Preparation& purchase, int preType);
    void onPrepareBuy(int code, const Preparation& purchase);
    // True when she has paid and it isn't there yet: she taps to get it, not to pay a second time.
    bool reportPaid(const std::string& productKey);
    void reportGivenUp();
    void reportWaitingOrders();
    void report(Order& order);
    void onReportAnswered(const std::string& orderId, int code, const engine::Json* data);
    void onServerValidationCallback(const Order& order, const engine::Json& reply);
    void onPackageServerValidationCallback(const Order& order, const engine::Json& reply);
    void trackRevenue(const Order& order, const Goods& goods, bool isFirst);

    // Books and shows what a success has brought. An answer that comes late is granted, too.
    using Grant = std::function<void(const engine::Json& reply)>;
    void onInternalPurchaseCallback(int code, const engine::Json* data, int offerId, const Grant& grant);
    void onInternalPackagePurchaseCallback(int code, const engine::Json* data, int packageId, const Grant& grant);
    void grantOffer(const engine::Json& reply, int offerId, bool isForVideo);
    void grantPackage(const engine::Json& reply, int packageId, int count, const std::string& indexs);

    // What both roads do with a reply (IapManagerGoods.cpp). Booking needs no scene; showing waits for one.
    static std::vector<ItemCount> receive(const engine::Json& reply, const char* furtherItems);
    static void countOffer(int offerId);
    static void countPackage(int packageId, int count, const std::string& indexs);
    void showGoods(const Goods& goods);
    static void showTip(const std::string& text);

    std::map<int, IapProductEntry> m_iapProductMap; // by goods id
    std::optional<int64_t> m_readTime;

    // What the platform store was asked for last.
    int m_lastBuyIapGoodsId = 0;
    std::string m_lastBuyProductKey;
    // Whether she wants to pay once more, while nothing was heard of an earlier payment.
    engine::Weak<TipDialog> m_question;
    std::map<std::string, Order> m_orders; // by order id, until the server has answered
    bool m_started = false, m_mapShown = false;
    bool m_leftOrdersOpen = false; // they may belong to whoever logs in next
};
