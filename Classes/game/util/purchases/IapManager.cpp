/*
 * Joins the goods of the game's tables with the platform store's records by product key, and
 * answers price questions from the result. Lookups of goods go through product(), which first lets
 * readIapInfo() rebuild the map if the last read is old enough. The two static getters pass by the
 * map and search the store's records directly. syncIapInfo() only asks for prices; new ones show
 * with a later read.
 */
#include "Classes/game/util/purchases/IapManager.h"

#include "Classes/common/Common.h"
#include "Classes/game/util/purchases/IapCallbackHandler.h"
#include "config/tables/Purchases.h"
#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int64_t ReadPeriod = 5000; // milliseconds
// product() returns references to it, so it has to live as long as the program.
const IapProductEntry NotSold{.storePrice = -1};

// What the platform store says of a product.
struct StoreProduct {
    std::string key, price, currency;
    float amount = 0;
};

std::vector<StoreProduct> storeProducts()
{
    std::vector<StoreProduct> products;
    for (const Value& record : Common::getProductInfoArray()) {
        const auto member = [&map = record.map()](const char* name) { return valueOr(map, name); };
        products.push_back({.key = member("productID").asText(),
                            .price = member("productLocalizedPrice").asText(),
                            .currency = member("productCurrencyCode").asText(),
                            .amount = member("productPrice").asFloat()});
    }
    return products;
}

// The last one counts.
StoreProduct storeProduct(const std::string& key)
{
    const std::vector<StoreProduct> products = storeProducts();
    // Searched from the back, so that a later record wins, as in readIapInfo(), where it
    // overwrites the earlier one.
    const auto found = std::find_if(products.rbegin(), products.rend(),
                                    [&key](const StoreProduct& product) { return product.key == key; });
    return found == products.rend() ? StoreProduct() : *found;
}

} // namespace

IapManager* IapManager::getInstance()
{
    static IapManager manager;
    return &manager;
}

void IapManager::syncIapInfo() { IapCallbackHandler::iap_call_action_void(IapCallbackHandler::FetchPrices, ""); }

void IapManager::readIapInfo()
{
    const int64_t now = Clock::milliseconds();
    // The first call finds no time and reads. After a read at 10000, calls up to 14999 keep the
    // map; one at 15000 builds it anew.
    if (m_readTime && now - *m_readTime < ReadPeriod) return;
    m_readTime = now;

    // Ends the references that product() has given out, which is why the getters copy their field
    // at once.
    m_iapProductMap.clear();
    const auto add = [this](int id, const std::string& key, const std::string& oldKey) {
        // Goods without a key stay out and count as not sold. The first entry of an id stays, so
        // an offer would win over a package.
        if (!key.empty())
            m_iapProductMap.try_emplace(id, IapProductEntry{.goodsId = id, .productKey = key, .oldProductKey = oldKey});
    };
    enum PriceType { RealMoney = 3, Free = 5 };
    for (const IAPTemplate& offer : IAPTemplate::all()) add(offer.id(), offer.IapId, {});
    for (const PackageTemplate& package : PackageTemplate::all())
        if (package.PriceType == RealMoney || package.PriceType == Free)
            add(package.id(), package.IapId1, package.IapId2);

    for (const StoreProduct& known : storeProducts()) {
        // Offers have an empty oldProductKey: a record without a key would match it and become
        // their former price.
        if (known.key.empty()) continue;
        // No early end, since goods may share a product. The former price is checked before the
        // `continue` that skips entries with another current key.
        for (auto& [id, entry] : m_iapProductMap) {
            if (entry.oldProductKey == known.key) entry.oldLocalizedPrice = known.price;
            if (entry.productKey != known.key) continue;
            entry.storePrice = known.amount;
            entry.localizedPrice = known.price;
            entry.currencyCode = known.currency;
        }
    }
}

const IapProductEntry& IapManager::product(int id)
{
    readIapInfo();
    const IapProductEntry* entry = lookUp(m_iapProductMap, id);
    return entry ? *entry : NotSold;
}

const IapProductEntry& IapManager::product(const std::string& productKey)
{
    readIapInfo();
    // Goes by rising id, so among goods that share a key the lowest id answers.
    for (const auto& [id, entry] : m_iapProductMap)
        if (entry.productKey == productKey) return entry;
    return NotSold;
}

std::string IapManager::getIapItemPrice(int id) { return product(id).localizedPrice; }
float IapManager::getIapItemPriceByIapId(int id) { return product(id).storePrice; }
std::string IapManager::getIapItemOldPrice(int id) { return product(id).oldLocalizedPrice; }
std::string IapManager::getIapItemStringPriceByIapKey(const std::string& key) { return product(key).localizedPrice; }
float IapManager::getIapItemPriceByIapKey(const std::string& key) { return product(key).storePrice; }
std::string IapManager::getIapItemCurrencyCodeByIapKey(const std::string& key) { return product(key).currencyCode; }

std::string IapManager::getIapItemPrice(const std::string& productKey) { return storeProduct(productKey).price; }
float IapManager::getIapItemPriceNum(const std::string& productKey) { return storeProduct(productKey).amount; }

// "US$4.99" gives "US$" and "4.99". In "4,99 €" the first part is empty and the currency stays in
// the second.
std::pair<std::string, std::string> IapManager::splitCurrencyStr(const std::string& text)
{
    const std::size_t digit = text.find_first_of("0123456789");
    if (digit == std::string::npos) return {};
    return {text.substr(0, digit), text.substr(digit)};
}
