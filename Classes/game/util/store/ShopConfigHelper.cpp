/*
 * Answers what the shops need to know about a good: its price, currency, level limit, whether it
 * is on sale and whether she may still buy it. The currency picks the table: gold and diamonds
 * mean the boutique, others the token shop. Sale rows, found through ShopSales, come before the
 * regular ones and lift the level limit. Sale windows and opening times are measured against the
 * server's time.
 */
#include "Classes/game/util/store/ShopConfigHelper.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/store/ShopSales.h"

#include <algorithm>

namespace {

constexpr int mysteryMoney = 4;

bool isBoutique(int moneyId) { return moneyId == ItemId::Gold || moneyId == ItemId::Diamonds; }

// Takes the first sale whose window holds the present moment: with now at 1000 and an end at 1600
// it gives 600. A closed event or no running window gives 0.
template <class Sale>
int secondsLeft(bool isEventOpen)
{
    if (!isEventOpen) return 0;
    const int64_t now = ScheduleManager::getServerTime();
    for (const Sale& sale : Sale::all())
        if (const auto window = ShopSales::windowOf(sale); window.contains(now))
            return static_cast<int>(window.end - now);
    return 0;
}

} // namespace

// The boutique takes two currencies but only gold is returned, so going from diamonds to a store
// and back ends at gold. Stores without a currency give 0.
int ShopConfigHelper::DressStoreTypeToMoneyId(DressStoreType type)
{
    switch (type) {
    case DressStoreType::Boutique:
        return ItemId::Gold;
    case DressStoreType::Mystery:
        return mysteryMoney;
    case DressStoreType::Crown:
        return ItemId::Crowns;
    case DressStoreType::Trophy:
        return ItemId::Trophies;
    case DressStoreType::HeartValue:
        return ItemId::HeartValue;
    default:
        return 0;
    }
}

DressStoreType ShopConfigHelper::MoneyIdToDressStoreType(int moneyId)
{
    switch (moneyId) {
    case ItemId::Gold:
    case ItemId::Diamonds:
        return DressStoreType::Boutique;
    case mysteryMoney:
        return DressStoreType::Mystery;
    case ItemId::Crowns:
        return DressStoreType::Crown;
    case ItemId::Trophies:
        return DressStoreType::Trophy;
    case ItemId::HeartValue:
        return DressStoreType::HeartValue;
    default:
        return DressStoreType::Any;
    }
}

bool ShopConfigHelper::IsUnlockDressStoreByType(DressStoreType type)
{
    switch (type) {
    case DressStoreType::Crown:
        return FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::CrownStore);
    case DressStoreType::Trophy:
        return FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::TrophyStore);
    case DressStoreType::HeartValue:
        return FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::LookBook);
    // Stores not named above, such as the boutique and the mystery store, have no lock.
    default:
        return true;
    }
}

// --- Sales ---

bool ShopConfigHelper::isInBoutiqueDiscountActivity() { return ShopSales::isEventOpen(ShopSales::boutiqueEvent); }
bool ShopConfigHelper::isInTokenShopDiscountActivity() { return ShopSales::isEventOpen(ShopSales::tokenEvent); }

bool ShopConfigHelper::isInDiscount(int itemId) { return ShopSales().inBoutique(itemId) != nullptr; }
bool ShopConfigHelper::isInTokenShopDiscount(int itemId) { return ShopSales().forTokens(itemId) != nullptr; }

int ShopConfigHelper::getDiscountCd() { return secondsLeft<FashionshopSaleTemplate>(isInBoutiqueDiscountActivity()); }

int ShopConfigHelper::getTokenShopDiscountCd()
{
    return secondsLeft<TokenshopSaleTemplate>(isInTokenShopDiscountActivity());
}

DressStoreType ShopConfigHelper::getTokenShopDiscountType()
{
    const int64_t now = ScheduleManager::getServerTime();
    for (const TokenshopSaleTemplate& sale : TokenshopSaleTemplate::all()) {
        const DressStoreType store = MoneyIdToDressStoreType(sale.moneytype);
        // The comparison leans on the order of the DressStoreType values, so reordering them
        // changes which stores count. The first matching row in the table wins, and Boutique below
        // means that none was found.
        if (store >= DressStoreType::Crown && ShopSales::windowOf(sale).contains(now)) return store;
    }
    return DressStoreType::Boutique;
}

bool ShopConfigHelper::isInDiscountActivity(DressStoreType type)
{
    if (type == DressStoreType::Mystery) return false;
    // Types up to Boutique are settled by the boutique event alone. If it is closed they go on to
    // the token sales, where Any accepts every store and Boutique only rows in its own currencies.
    if (type <= DressStoreType::Boutique && isInBoutiqueDiscountActivity()) return true;
    if (!isInTokenShopDiscountActivity()) return false;
    const int64_t now = ScheduleManager::getServerTime();
    return std::ranges::any_of(TokenshopSaleTemplate::all(), [&](const TokenshopSaleTemplate& sale) {
        const DressStoreType store = MoneyIdToDressStoreType(sale.moneytype);
        return (type == DressStoreType::Any || type == store) && ShopSales::windowOf(sale).contains(now) &&
               IsUnlockDressStoreByType(store);
    });
}

// --- One good ---

ItemCount ShopConfigHelper::getItemPriceInfo(int moneyId, int itemId)
{
    // The lambda is generic because the sale and regular rows are different types that share these
    // two fields. The currency comes from the row, so asking with gold can return a price in
    // diamonds.
    const auto priceOf = [](const auto& row) { return ItemCount{row.moneytype, row.price}; };
    const ShopSales sales;
    if (isBoutique(moneyId)) {
        const auto* sale = sales.inBoutique(itemId);
        return sale ? priceOf(*sale) : priceOf(FashionshopTemplate::get(itemId));
    }
    const auto* sale = sales.forTokens(itemId);
    return sale ? priceOf(*sale) : priceOf(TokenshopTemplate::get(itemId));
}

// Gives the regular boutique price even during a sale; an item the boutique doesn't list gets an
// empty struct.
DressStoreItemPriceStruct ShopConfigHelper::getDressStoreItemPrice(int itemId)
{
    const auto* good = FashionshopTemplate::find(itemId);
    return good ? DressStoreItemPriceStruct{itemId, good->moneytype, good->price} : DressStoreItemPriceStruct();
}

int ShopConfigHelper::getShopItemLimit(int moneyId, int itemId)
{
    const ShopSales sales;
    // A sale in either shop lifts the limit, whichever currency was asked about. The 0 is read as
    // "no limit" by isShopItemLocked.
    if (sales.inBoutique(itemId) || sales.forTokens(itemId)) return 0;
    return isBoutique(moneyId) ? FashionshopTemplate::get(itemId).levellimit
                               : TokenshopTemplate::get(itemId).levellimit;
}

bool ShopConfigHelper::isShopItemLocked(int moneyId, int itemId)
{
    const int level = getShopItemLimit(moneyId, itemId);
    return level != 0 && !TaskConfigHelper::isCleared(level);
}

bool ShopConfigHelper::isItemRepeatable(int moneyId, int itemId)
{
    // Boutique goods can be bought again and again, and the token table isn't read for them.
    return isBoutique(moneyId) || TokenshopTemplate::get(itemId).Repetition;
}

// Goods sold once are refused as soon as she owns one or has one in the bag: 0 owned and 1 in the
// bag gives false. Recipes are sold once in every shop. The mystery currency is tested first, so
// its goods are never looked up in the token table.
bool ShopConfigHelper::isForSaleToHer(int moneyId, int itemId, int inBag)
{
    const bool isSoldOnce = isRecipe(itemId) || (moneyId != mysteryMoney && !isItemRepeatable(moneyId, itemId));
    return !isSoldOnce || owned(itemId) + inBag == 0;
}

int ShopConfigHelper::getEventStoreItemNum(int itemId)
{
    const auto* good = EventshopLimitTemplate::find(itemId);
    // Items without a row of their own are sold one at a time.
    return good ? good->num : 1;
}

int ShopConfigHelper::getEventStoreLimitTimes(int itemId) { return EventshopLimitTemplate::get(itemId).limitTimes; }

bool ShopConfigHelper::isEventStoreItemOpen(int itemId)
{
    const std::string& time = EventshopLimitTemplate::get(itemId).OpenTime;
    // An empty time means open from the start. Otherwise the good opens at that moment and stays
    // open, as no end is checked.
    return time.empty() || ScheduleManager::getServerTime() >= TextHelper::configTimeToUTCTime(leadingInt(time));
}

std::vector<int> ShopConfigHelper::getCurrencyListInEventStore(int eventId)
{
    std::vector<int> currencies;
    for (const EventshopLimitTemplate& good : EventshopLimitTemplate::all())
        if (good.ActivityId == eventId && GameQuestions::get().isItemShown(good.id()))
            currencies.push_back(good.moneytype);
    // unique drops only equal neighbours, so the list must be sorted first: 5, 3, 5 becomes 3, 5,
    // 5 and then 3, 5.
    std::ranges::sort(currencies);
    currencies.erase(std::ranges::unique(currencies).begin(), currencies.end());
    return currencies;
}

int ShopConfigHelper::getRecycleShopLimitTimes(int itemId) { return ItemRecycleLibTemplate::get(itemId).LimtTimes; }
