/*
 * Builds the pages of the stores from the config tables and decides when a store gets its red
 * mark. A page is made by walking one table, leaving out what isn't shown to the player, filling
 * an entry for each good that is left, and sorting the entries; the mystery page alone keeps the
 * order of its offers. Regular and sale pages share one sort key, which compare uses too. The
 * dressing room's menu is made from the same pages, cut down to id and level. The marks depend on
 * a batch number from the config and on flags kept in UserDefaults.
 */
#include "Classes/game/util/store/ShopConfigHelper.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/store/ShopSales.h"
#include "config/tables/General.h"
#include "engine/data/UserDefaults.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {

using Entries = std::vector<DressStoreItemStruct>;

// Both moneys of the boutique lead to the same page: there moneyId only picks the table, while in
// the token table it also picks the goods.
bool isBoutique(int moneyId) { return ShopConfigHelper::MoneyIdToDressStoreType(moneyId) == DressStoreType::Boutique; }

// What can be bought now comes first: what the player lacks, then by the table. The rest in the order of its levels.
auto storeOrder(const DressStoreItemStruct& good)
{
    // Tuples compare from left to right, and false stands before true. A good she lacks with
    // arrange 5 gives (0, false, 5), one she owns with arrange 1 gives (0, true, 1), one locked
    // until level 12 gives (12, false, 0), and they stand in that order. Goods locked by the same
    // level tie, so the pages need a stable sort to keep them in table order.
    return good.unlock != 0 ? std::tuple(good.unlock, false, 0) : std::tuple(0, owns(good.itemId), good.arrange);
}

// A level that is already cleared counts as none, so unlock names only what still stands in her
// way.
int levelToClear(int level) { return level == 0 || TaskConfigHelper::isCleared(level) ? 0 : level; }

// Leaves unlock at 0, since a sale lifts the level limit. The sale has a money of its own, which
// may differ from the regular one, so both pairs are kept.
template <class Sale, class Good>
void addSale(Entries& page, const Sale* sale, const Good& good)
{
    // Null is an ordinary case: salePage passes each row of the sale table, and those whose sale
    // isn't running arrive as null.
    if (!sale || !GameQuestions::get().isItemShown(sale->id())) return;
    page.push_back({.goodsId = sale->id(),
                    .itemId = sale->id(),
                    .currency = sale->moneytype,
                    .price = sale->price,
                    .originalCurrency = good.moneytype,
                    .originalPrice = good.price,
                    .arrange = sale->arrange});
}

// The sale page of a token store shows the sales of all three.
Entries salePage(int moneyId, const ShopSales& sales)
{
    Entries page;
    if (isBoutique(moneyId)) {
        for (const auto& sale : FashionshopSaleTemplate::all())
            addSale(page, sales.inBoutique(sale.id()), FashionshopTemplate::get(sale.Key));
    } else {
        for (const auto& sale : TokenshopSaleTemplate::all())
            addSale(page, sales.forTokens(sale.id()), TokenshopTemplate::get(sale.Key));
    }
    // With unlock at 0 throughout, this puts what she lacks first and then goes by arrange.
    std::ranges::stable_sort(page, {}, storeOrder);
    return page;
}

template <class Good>
void addGood(Entries& page, const Good& good, SideDressType side, bool isOnSale)
{
    // The featured page goes by tag2 and the others by tag1, so one good can stand on both.
    const bool isOnPage =
        side == SideDressType::Featured ? good.tag2 == "hot" : good.tag1 == getSideEntryNameBySideDressType(side);
    if (!isOnPage || !GameQuestions::get().isItemShown(good.id())) return;
    // isOnSale can be true only for the menu, because the store skips such goods before it gets
    // here.
    page.push_back({.goodsId = good.id(),
                    .itemId = good.id(),
                    .unlock = isOnSale ? 0 : levelToClear(good.levellimit),
                    .currency = good.moneytype,
                    .price = good.price,
                    .arrange = good.arrange});
}

// A page of regular goods. The store leaves out what is on sale or not sold yet, the menu of the dressing room keeps
// it.
Entries regularPage(int moneyId, SideDressType side, bool inMenu)
{
    // Made once for the whole page, so all goods are judged by the same moment even if a sale ends
    // meanwhile.
    const ShopSales sales;
    Entries page;
    if (isBoutique(moneyId)) {
        for (const FashionshopTemplate& good : FashionshopTemplate::all()) {
            const bool isOnSale = sales.inBoutique(good.id());
            if (inMenu || !isOnSale) addGood(page, good, side, isOnSale);
        }
    } else {
        for (const TokenshopTemplate& good : TokenshopTemplate::all()) {
            // The table holds the goods of several token stores, hence the test of the money. An
            // owned good that can't be bought again leaves the page altogether, whereas the
            // boutique keeps it behind those she lacks.
            if (good.moneytype != moneyId || (owns(good.id()) && !good.Repetition)) continue;
            const bool isOnSale = sales.forTokens(good.id());
            // A time of 0 or less means no opening date, and isn't converted.
            const bool isSoldYet = good.time <= 0 || sales.now >= TextHelper::configTimeToUTCTime(good.time);
            if (inMenu || (!isOnSale && isSoldYet)) addGood(page, good, side, isOnSale);
        }
    }
    std::ranges::stable_sort(page, {}, storeOrder);
    return page;
}

std::vector<ShopConfigHelper::MenuItem> menuOf(const Entries& page)
{
    std::vector<ShopConfigHelper::MenuItem> menu;
    for (const auto& good : page) menu.push_back({good.itemId, good.unlock});
    return menu;
}

// The level is sought with a semicolon on either side, so in ";12;30;" level 12 is found but level
// 2 isn't. The list must therefore begin and end with a semicolon, or its outer levels are missed.
bool isSuggestedFor(const FashionshopTemplate& good, int levelId)
{
    return good.levelshow.find(";" + std::to_string(levelId) + ";") != std::string::npos;
}

// --- New goods ---

struct StoreMark {
    DressStoreType store;
    const char* name;
};
// The names become part of the stored keys: after a change here, marks already seen would show
// again. A store without a row, such as the mystery store, never gets a mark.
constexpr StoreMark storeMarks[] = {{DressStoreType::Boutique, "Boutique"},
                                    {DressStoreType::Crown, "CrownShop"},
                                    {DressStoreType::Trophy, "TrophyShop"},
                                    {DressStoreType::HeartValue, "HeartValueShop"}};

// Goods come in numbered batches; this row names the newest one.
const ParaConfigTemplate* newestBatch() { return ParaConfigTemplate::find(1002); }

// For player 7 and batch 12 this gives "7_CrownShop_12". Players on one device keep separate
// marks, and a new batch starts unseen without any clearing.
std::string seenKey(const StoreMark& mark, int batch)
{
    return std::to_string(GameQuestions::get().playerId()) + "_" + mark.name + "_" + std::to_string(batch);
}

bool sellsBatch(DressStoreType store, int batch)
{
    if (store == DressStoreType::Boutique)
        return std::ranges::any_of(FashionshopTemplate::all(), [&](const auto& good) { return good.additem == batch; });
    const int money = ShopConfigHelper::DressStoreTypeToMoneyId(store);
    return std::ranges::any_of(TokenshopTemplate::all(),
                               [&](const auto& good) { return good.additem == batch && good.moneytype == money; });
}

} // namespace

// Goods with equal keys stand before each other in neither direction, as a sort requires.
bool DressStoreItemStruct::compare(const DressStoreItemStruct& other) const
{
    return storeOrder(*this) < storeOrder(other);
}

// Goods on sale stand only on the sale page here; the last argument keeps them off the regular
// ones.
std::vector<DressStoreItemStruct> ShopConfigHelper::getItemsInStore(int moneyId, SideDressType side)
{
    return side == SideDressType::Sale ? salePage(moneyId, ShopSales()) : regularPage(moneyId, side, false);
}

std::vector<ShopConfigHelper::MenuItem> ShopConfigHelper::getItemListInStore(int moneyId, SideDressType side)
{
    return menuOf(side == SideDressType::Sale ? salePage(moneyId, ShopSales()) : regularPage(moneyId, side, true));
}

std::vector<ShopConfigHelper::MenuItem> ShopConfigHelper::getHotItemListInStore(int moneyId)
{
    return menuOf(regularPage(moneyId, SideDressType::Featured, true));
}

std::vector<DressStoreItemStruct> ShopConfigHelper::getItemsInEventStore(int eventId)
{
    const GameQuestions& game = GameQuestions::get();
    Entries page;
    for (const EventshopLimitTemplate& good : EventshopLimitTemplate::all()) {
        const int id = good.id();
        if (good.ActivityId != eventId || !game.isItemShown(id)) continue;
        // The field sale is the percentage still to be paid: 95 at 70 makes 66.5, which is rounded
        // to 67. An openTime of 0 means open from the start.
        page.push_back(
            {.goodsId = id,
             .itemId = id,
             .currency = good.moneytype,
             .price = static_cast<int>(std::lround(static_cast<float>(good.price) * good.sale / 100)),
             .originalCurrency = good.moneytype,
             .originalPrice = good.price,
             .discount = good.sale,
             .arrange = good.arrange,
             .buyTimes = game.eventShopPurchases(eventId, id),
             .limitTimes = good.limitTimes,
             .itemNum = good.num,
             .openTime = good.OpenTime.empty() ? 0 : TextHelper::configTimeToUTCTime(leadingInt(good.OpenTime))});
    }
    // The time is taken once, so the order can't change while the sort runs. The first flag weighs
    // most: a good that isn't open yet stands even behind one that is sold out.
    std::ranges::stable_sort(page, {}, [now = ScheduleManager::getServerTime()](const DressStoreItemStruct& good) {
        const bool isSoldOut = good.limitTimes > 0 && good.buyTimes >= good.limitTimes;
        // Special items don't count as held, so owning them doesn't move them back.
        const bool isHeld = owns(good.itemId) && !isSpecialItem(good.itemId);
        return std::tuple(good.openTime > now, isSoldOut, isHeld, good.arrange);
    });
    return page;
}

std::vector<DressStoreItemStruct> ShopConfigHelper::getItemsInMysteryStore()
{
    const GameQuestions& game = GameQuestions::get();
    const bool isEventOpen = game.isMysteryEventOpen();
    Entries page;
    // An offer and its item have different ids: the table is searched by the offer, but whether it
    // is shown depends on the item. Offers without a row are skipped.
    for (const int offer : game.mysteryOffers()) {
        const auto* good = MysteryshopTemplate::find(offer);
        if (!good || !game.isItemShown(good->itemID)) continue;
        page.push_back({.goodsId = offer,
                        .itemId = good->itemID,
                        .currency = good->tokenType,
                        .price = good->Price,
                        .discount = isEventOpen ? good->discountT : good->discount,
                        .isSaleLimit = isEventOpen});
    }
    return page;
}

std::vector<int> ShopConfigHelper::getDisplayItemIdsForLevelInStore(int levelId)
{
    std::vector<int> items;
    for (const FashionshopTemplate& good : FashionshopTemplate::all())
        if (isSuggestedFor(good, levelId)) items.push_back(good.id());
    return items;
}

std::vector<int> ShopConfigHelper::getDisplayDressItemsForLevelInStore(int levelId)
{
    auto items = getDisplayItemIdsForLevelInStore(levelId);
    // Strikes out of the full list, so what is left stays in table order.
    std::erase_if(items, [](int id) { return !GameQuestions::get().isItemKnown(id) || owns(id); });
    return items;
}

bool ShopConfigHelper::isContainDisplayItemByLevelInStore(int levelId, int itemId)
{
    return isSuggestedFor(FashionshopTemplate::get(itemId), levelId);
}

bool ShopConfigHelper::hasNewItemByShop(DressStoreType type)
{
    const auto* batch = newestBatch();
    // The scan of the goods comes last, after the cheap tests. A store that is still locked shows
    // no mark but isn't noted as seen either, so the mark can appear once it opens.
    return batch && std::ranges::any_of(storeMarks, [&](const StoreMark& mark) {
               return (type == DressStoreType::Any || type == mark.store) && IsUnlockDressStoreByType(mark.store) &&
                      engine::UserDefaults::getInt(seenKey(mark, batch->para)) == 0 &&
                      sellsBatch(mark.store, batch->para);
           });
}

// Marks one store for the newest batch. Any has no row in storeMarks, so passing it changes
// nothing.
void ShopConfigHelper::setNewItemByShop(DressStoreType type)
{
    const auto* batch = newestBatch();
    const auto mark = std::ranges::find(storeMarks, type, &StoreMark::store);
    if (batch && mark != std::end(storeMarks)) engine::UserDefaults::setInt(seenKey(*mark, batch->para), 1);
}
