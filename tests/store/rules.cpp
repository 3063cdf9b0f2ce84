/*
 * Checks the rules behind the shops, such as prices, sales, locks, page order and marks for new
 * goods, by calling ShopConfigHelper directly, without a screen. The fixture fills small config
 * tables and sets the clock to the start of the sale. Each test then changes what the rules look
 * at, namely owned items, played levels, running events, the time or a whole table, and asks
 * again. The expected ids and numbers follow from the rows in the constructor unless a test puts
 * in its own table.
 */
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "config/tables/Levels.h"
#include "config/tables/Shops.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;
using Shop = ShopConfigHelper;

// The last two digits of such a time are the hour: "2021031501" in the event table opens 3600
// seconds after `saleDay`.
constexpr int gold = 10001, crown = 50001, trophy = 50002, heart = 50003, saleDay = 2021031500;
// Event types that have to run before the rows of the boutique's or the token shops' sale table
// take effect.
constexpr int boutiqueSale = 21, tokenSale = 27;
constexpr SideDressType dresses{32};

// Three dresses in the boutique, one of them on sale for a day; trophy goods with and without a sale.
class Shops : public testing::Test {
protected:
    Shops()
    {
        game.table<FashionshopTemplate>(
            {{.Key = "320001", .moneytype = gold, .price = 100, .tag1 = "dress", .arrange = 5},
             {.Key = "320002", .moneytype = 20001, .price = 20, .tag1 = "dress", .tag2 = "hot", .arrange = 1},
             {.Key = "320003", .moneytype = gold, .price = 300, .tag1 = "dress", .levellimit = 203},
             {.Key = "320004", .moneytype = gold, .tag1 = "dress", .levellimit = 105, .levelshow = ";101;205;"}});
        // Despite its name, `endtime` is a length in hours, counted from `startime`: 24 means
        // 86400 seconds.
        game.table<FashionshopSaleTemplate>(
            {{.Key = "320003", .moneytype = gold, .price = 200, .startime = saleDay, .endtime = 24}});
        game.table<TokenshopTemplate>(
            {{.Key = "330001", .moneytype = trophy, .price = 7, .tag1 = "top", .levellimit = 105},
             {.Key = "330002", .moneytype = trophy, .price = 8, .tag1 = "top", .time = 2099010100},
             {.Key = "330003", .moneytype = trophy, .price = 9, .tag1 = "top", .Repetition = true},
             {.Key = "330004", .moneytype = crown, .tag1 = "top", .additem = 3}});
        game.table<TokenshopSaleTemplate>(
            {{.Key = "330001", .moneytype = trophy, .price = 5, .startime = saleDay, .endtime = 24}});
        game.table<FunctionTemplate>(
            {{.Key = "3", .level = 301}, {.Key = "6", .level = 302}, {.Key = "15", .level = 303}});
        // Zero means that she owns none; tests set 1 for goods she has.
        for (const int id : {320001, 320002, 320003, 320004, 330001, 330002, 330003, 330004}) game.items[id] = 0;
        game.clock.set(start);
    }

    static Ids itemsOf(const std::vector<DressStoreItemStruct>& page)
    {
        Ids ids;
        for (const auto& good : page) ids.push_back(good.itemId);
        return ids;
    }

    const int64_t start = TextHelper::configTimeToUTCTime(saleDay);
    Game game;
};

TEST_F(Shops, SalesNeedTheirEventAndTheirTime)
{
    EXPECT_FALSE(Shop::isInDiscount(320003));
    EXPECT_EQ(Shop::getItemPriceInfo(gold, 320003), (ItemCount{gold, 300}));
    game.eventTypes = {boutiqueSale, tokenSale};
    // Both ends belong to the sale: it is on at second 0 and still at 86400, and off one second
    // before and after.
    for (const auto& [time, isOn] : std::map<int64_t, bool>{{-1, false}, {0, true}, {86400, true}, {86401, false}}) {
        game.clock.set(start + time);
        EXPECT_EQ(Shop::isInDiscount(320003), isOn) << time;
    }
    game.clock.set(start + 100);
    EXPECT_EQ(Shop::getItemPriceInfo(gold, 320003), (ItemCount{gold, 200}));
    EXPECT_EQ(Shop::getItemPriceInfo(trophy, 330001), (ItemCount{trophy, 5}));
    EXPECT_EQ(Shop::getDiscountCd(), 86300);
    // This one keeps giving the full price during a sale, and an empty struct for an unknown id.
    EXPECT_EQ(Shop::getDressStoreItemPrice(320003), (DressStoreItemPriceStruct{320003, gold, 300}));
    EXPECT_EQ(Shop::getDressStoreItemPrice(9), DressStoreItemPriceStruct{});
    EXPECT_EQ(Shop::getTokenShopDiscountType(), DressStoreType::Trophy);
    EXPECT_FALSE(Shop::isInDiscountActivity(DressStoreType::Trophy)) << "that store is still closed";
    // Level 302 opens the trophy store, by key "6" of the function table. A running sale alone
    // isn't enough for an activity.
    game.play(302);
    EXPECT_TRUE(Shop::isInDiscountActivity(DressStoreType::Trophy));
    EXPECT_FALSE(Shop::isInDiscountActivity(DressStoreType::Mystery));
}

TEST_F(Shops, TheFirstSaleByKeyCounts)
{
    game.eventTypes = {tokenSale};
    // Keys are compared as text, so "10" comes before "9" and the heart sale wins: 20 hours are
    // 72000 seconds.
    game.table<TokenshopSaleTemplate>({{.Key = "9", .moneytype = crown, .startime = saleDay, .endtime = 10},
                                       {.Key = "10", .moneytype = heart, .startime = saleDay, .endtime = 20}});
    EXPECT_EQ(Shop::getTokenShopDiscountType(), DressStoreType::HeartValue);
    EXPECT_EQ(Shop::getTokenShopDiscountCd(), 72000);
    // A million hours are 3.6 billion seconds, more than a 32-bit int holds, so the end has to be
    // worked out in 64 bits.
    game.table<TokenshopSaleTemplate>({{.Key = "9", .moneytype = crown, .startime = saleDay, .endtime = 1'000'000}});
    EXPECT_TRUE(Shop::isInTokenShopDiscount(9)) << "a hundred years from now";
}

TEST_F(Shops, GoodsAreLockedByLevels)
{
    // Having played the level isn't enough: rank F leaves the lock in place, and rank A lifts it.
    game.play(105, ScoreRank::F);
    EXPECT_TRUE(Shop::isShopItemLocked(trophy, 330001));
    game.eventTypes = {tokenSale};
    EXPECT_FALSE(Shop::isShopItemLocked(trophy, 330001)) << "never during a sale";
    game.eventTypes = {};
    game.play(105, ScoreRank::A);
    EXPECT_FALSE(Shop::isShopItemLocked(trophy, 330001));
    // Goods for Gold count as repeatable even with an id that no table has; token goods need
    // `Repetition` in their row.
    EXPECT_TRUE(Shop::isItemRepeatable(gold, 1));
    EXPECT_FALSE(Shop::isItemRepeatable(trophy, 330001));
    EXPECT_TRUE(Shop::isItemRepeatable(trophy, 330003));
}

TEST_F(Shops, PagesShowFirstWhatCanBeBought)
{
    game.items[320002] = 1;
    // 320001 leads in spite of its arrange of 5, because it is the only one she can buy now. The
    // owned 320002 follows, then the locked ones, level 105 before 203.
    EXPECT_EQ(itemsOf(Shop::getItemsInStore(gold, dresses)), (Ids{320001, 320002, 320004, 320003}));
    EXPECT_EQ(itemsOf(Shop::getItemsInStore(gold, SideDressType::Featured)), Ids{320002});

    game.eventTypes = {boutiqueSale};
    // Gold and Diamonds lead to the same boutique, so asking with 20001 also finds goods for Gold.
    // During the sale 320003 leaves this page for the Sale page.
    EXPECT_EQ(itemsOf(Shop::getItemsInStore(20001, dresses)), (Ids{320001, 320002, 320004}));
    const auto sales = Shop::getItemsInStore(gold, SideDressType::Sale);
    ASSERT_EQ(itemsOf(sales), Ids{320003});
    EXPECT_EQ(sales[0].price, 200);
    EXPECT_EQ(sales[0].originalPrice, 300);
    // The second number is the level that still locks the good. The sale lifts the lock of 320003,
    // so it has 0 here instead of 203.
    const std::vector<Shop::MenuItem> menu = {{320003, 0}, {320001, 0}, {320002, 0}, {320004, 105}};
    EXPECT_EQ(Shop::getItemListInStore(gold, dresses), menu) << "the room keeps goods on sale on their page";

    game.items.erase(320001);
    game.hidden.insert(320001);
    EXPECT_EQ(itemsOf(Shop::getItemsInStore(gold, dresses)), (Ids{320002, 320004}));
}

TEST_F(Shops, TokenGoodsCanBeBoughtOnceOrAgain)
{
    game.items[330001] = game.items[330003] = 1;
    // 330001 is owned and can't be bought twice, while 330003 can. 330002 is still waiting for its
    // `time`, and 330004 belongs to the crown store.
    EXPECT_EQ(itemsOf(Shop::getItemsInStore(trophy, SideDressType{33})), Ids{330003});
    EXPECT_EQ(Shop::getItemListInStore(trophy, SideDressType{33}).size(), 2u) << "with the one that comes later";
    EXPECT_TRUE(Shop::getItemsInStore(4, SideDressType{33}).empty());
}

TEST_F(Shops, EventGoodsAreOrderedByWhatIsLeft)
{
    game.table<EventshopLimitTemplate>(
        {{.Key = "320001",
          .moneytype = trophy,
          .price = 99,
          .arrange = 1,
          .sale = 50,
          .ActivityId = 4,
          .OpenTime = "2021031501"},
         {.Key = "320002", .moneytype = gold, .price = 99, .arrange = 2, .sale = 30, .limitTimes = 2, .ActivityId = 4},
         {.Key = "320003", .moneytype = trophy, .arrange = 3, .ActivityId = 4, .num = 5},
         {.Key = "10001", .moneytype = gold, .arrange = 4, .ActivityId = 4},
         {.Key = "320004", .moneytype = crown, .ActivityId = 5}});
    game.items[320003] = game.items[10001] = 1;
    game.purchases[320002] = 2;
    const auto page = Shop::getItemsInEventStore(4);
    // 10001 comes first although its arrange is the highest. After it come the owned 320003, then
    // 320002 with both its purchases used up, and last 320001, which opens an hour later.
    EXPECT_EQ(itemsOf(page), (Ids{10001, 320003, 320002, 320001}));
    EXPECT_EQ(page[3].price, 50);
    EXPECT_EQ(page[2].price, 30);
    // Each currency is listed once, though two rows use trophy. Crown is missing because its row
    // belongs to activity 5.
    EXPECT_EQ(Shop::getCurrencyListInEventStore(4), (Ids{gold, trophy}));
    EXPECT_FALSE(Shop::isEventStoreItemOpen(320001));
    game.clock.pass(3600);
    EXPECT_TRUE(Shop::isEventStoreItemOpen(320001));
    EXPECT_EQ(Shop::getEventStoreItemNum(320003), 5);
    // An item without a row counts as a single piece, and as open.
    EXPECT_EQ(Shop::getEventStoreItemNum(1), 1);
    EXPECT_TRUE(Shop::isEventStoreItemOpen(1));
}

TEST_F(Shops, MysteryOffersKeepTheirOrder)
{
    game.table<MysteryshopTemplate>(
        {{.Key = "7", .itemID = 320001, .Price = 10, .discount = 90, .discountT = 50}, {.Key = "8", .itemID = 320002}});
    // 9 has no row and is left out without disturbing the order of the others. The offers are keys
    // of the table, kept as `goodsId`, and not item ids.
    game.offers = {8, 9, 7};
    auto offers = Shop::getItemsInMysteryStore();
    ASSERT_EQ(itemsOf(offers), (Ids{320002, 320001}));
    EXPECT_EQ(offers[1].goodsId, 7);
    EXPECT_EQ(offers[1].discount, 90);
    // While this event type runs, `discountT` takes the place of `discount`.
    game.eventTypes = {3};
    EXPECT_EQ(Shop::getItemsInMysteryStore()[1].discount, 50);
}

TEST_F(Shops, NewGoodsAreMarkedUntilSeen)
{
    game.table<ParaConfigTemplate>({{.Key = "1002", .para = 3}});
    EXPECT_FALSE(Shop::hasNewItemByShop(DressStoreType::Any)) << "the crown store is closed";
    game.play(301);
    // The mark comes from 330004, the only row with an `additem`, here equal to the configured 3.
    // It is sold for crown, so it shows only once level 301 has opened that store.
    EXPECT_TRUE(Shop::hasNewItemByShop(DressStoreType::Any));
    EXPECT_TRUE(Shop::hasNewItemByShop(DressStoreType::Crown));
    EXPECT_FALSE(Shop::hasNewItemByShop(DressStoreType::Boutique));
    // Any only sums up the stores, so marking it as seen clears nothing; the crown store itself
    // has to be seen.
    Shop::setNewItemByShop(DressStoreType::Any);
    EXPECT_TRUE(Shop::hasNewItemByShop(DressStoreType::Any));
    Shop::setNewItemByShop(DressStoreType::Crown);
    EXPECT_FALSE(Shop::hasNewItemByShop(DressStoreType::Any));
}

TEST_F(Shops, LevelsAreSuggestedGoods)
{
    EXPECT_EQ(Shop::getDisplayDressItemsForLevelInStore(205), Ids{320004});
    // Levels are matched as whole entries between the semicolons: 20 must not be found inside
    // "205".
    EXPECT_TRUE(Shop::getDisplayItemIdsForLevelInStore(20).empty());
    EXPECT_TRUE(Shop::isContainDisplayItemByLevelInStore(101, 320004));
    EXPECT_FALSE(Shop::isContainDisplayItemByLevelInStore(101, 1));
}

} // namespace
