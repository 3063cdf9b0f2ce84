/*
 * The tests fill the config tables with a few rows of their own, set the clock and ask the
 * purchase managers what is on offer, how often and at what price. Time moves only when a test
 * moves it, so the expected waits are exact. A day turns at 11:00 here and not at midnight: at
 * noon the next one is 23 hours away. Product prices reach the managers through a file that sell
 * writes.
 */
#include "tests/support/World.h"

#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "config/tables/Purchases.h"
#include "engine/core/Scheduler.h"
#include "engine/data/PropertyList.h"
#include "events/ActivityHelper.h"
#include "framework/bridge/QzUtils.h"

namespace {

class Purchases : public World {
protected:
    Purchases()
    {
        advance(Hour); // beyond the last time that another test has read the prices
        setTime(Noon);
    }
    // Counts and opened packages live in these two singletons and would otherwise carry over into
    // the next test.
    ~Purchases() override
    {
        IapCooldownManager::destroyInstance();
        IapGiftPackageManager::destroyInstance();
    }

    static IapCooldownManager& offers() { return *IapCooldownManager::getInstance(); }
    static IapGiftPackageManager& packages() { return *IapGiftPackageManager::getInstance(); }
    static IapGiftPackageItem& package(int id) { return *packages().getIapGiftPkgItemById(id); }
    static engine::Value product(const char* key, double price, const char* text = "")
    {
        return engine::ValueMap{{"productID", key}, {"productPrice", price}, {"productLocalizedPrice", text}};
    }
    // What the platform store tells.
    static void sell(const engine::ValueList& products)
    {
        engine::PropertyList::write(products, QzUtils::getCachesFolderPath("store") + "productInfo.plist");
    }
    // Moves the clock, then lets the scheduler run over the same time. advance alone changes the
    // time without an update taking place, which some tests need.
    static void wait(int seconds)
    {
        advance(seconds);
        engine::Scheduler::get().step(static_cast<float>(seconds));
    }
};

} // namespace

TEST_F(Purchases, OffersAreFoundByTheirPageTheirGoodsAndTheirProduct)
{
    tables.set<IAPTemplate>({{.Key = "1005", .IapId = "gems", .Page = "diamond", .ItemId = 20001, .Platform = 2},
                             {.Key = "205", .IapId = "gems", .Page = "diamond", .ItemId = 20001, .Platform = 3},
                             {.Key = "206", .Page = "special", .PriceType = 2, .Price = 7, .CDNum = 90, .Platform = 2},
                             {.Key = "207", .Page = "special", .Platform = 1}});
    tables.set<PackageTemplate>({{.Key = "9", .IapId1 = "trunk"}, {.Key = "10", .IapId1 = "trunk"}});
    tables.set<CouponTemplate>({{.Key = "1", .iapId = "coupon", .packId = 8}, {.Key = "2", .iapId = "trunk"}});
    // The numbers 1 and 7 stand for the pages diamond and special. Rows for platform 2 or 3 are
    // listed in the order of the table; the one for platform 1 is left out.
    EXPECT_THAT(IapConfigHelper::getIapItemList(1), ElementsAre(1005, 205));
    EXPECT_THAT(IapConfigHelper::getIapItemList(7), ElementsAre(206));
    // Rows can share a product, and one of them is chosen: gems gives 1005 and not 205, trunk
    // gives package 10 and not 9, though a coupon names it too. A coupon leads to its package,
    // here 8, and an unknown product gives 0.
    const std::pair<const char*, int> products[] = {{"gems", 1005}, {"trunk", 10}, {"coupon", 8}, {"x", 0}, {"", 0}};
    for (const auto& [product, id] : products) EXPECT_EQ(IapConfigHelper::getIapItemIdByAppStoreId(product), id);
    EXPECT_EQ(IapConfigHelper::getSelectedIapConfigIdByMoneyId(20001), 205);
    EXPECT_EQ(IapConfigHelper::getIapItemPriceInfo(206), (ItemCount{20001, 7}));
    // CDNum counts minutes: 90 * 60 = 5400.
    EXPECT_EQ(IapConfigHelper::getIapCooldownInfo(206).seconds, 5400);
}

TEST_F(Purchases, OffersComeBackEachInItsOwnWay)
{
    tables.set<IAPTemplate>({{.Key = "1", .FreeTimes = 1},
                             {.Key = "2", .LimitTimes = 2, .CDType = 2, .CDNum = 30},
                             {.Key = "3", .LimitTimes = 1, .CDType = 3, .CDNum = 240},
                             {.Key = "4"}});
    offers().startCooldownUpdate();
    // -1 means that the offer has no count at all, and so nothing to wait for.
    EXPECT_EQ(offers().getIapFreeTimes(4), -1);
    EXPECT_EQ(offers().getIapCooldown(4), -1);
    EXPECT_EQ(offers().consumeFreeTimes(2), 0) << "it is never free";

    // Until the next morning
    EXPECT_EQ(offers().consumeFreeTimes(1), 1);
    EXPECT_EQ(offers().consumeFreeTimes(1), 0);
    EXPECT_EQ(offers().getIapCooldown(1), Day - Hour);

    // Half an hour after the last one
    offers().consumeLimitTimes(2);
    // One of the two is left, so there is no wait yet; it starts with the last one.
    EXPECT_EQ(offers().getIapCooldown(2), 0);
    offers().consumeLimitTimes(2);
    EXPECT_EQ(offers().getIapCooldown(2), 1800);

    // At 15:00, and again every four hours
    offers().consumeLimitTimes(3);
    EXPECT_EQ(offers().getIapCooldown(3), 3 * Hour);

    wait(1799);
    EXPECT_EQ(offers().getIapLimitTimes(2), 0);
    wait(1);
    EXPECT_EQ(offers().getIapLimitTimes(2), 2);
    EXPECT_EQ(offers().getIapLimitTimes(3), 0);
    // Half an hour has gone by already, so this ends at 15:00 exactly. The time to the next
    // boundary is told even though the offer is back.
    wait(3 * Hour - 1800);
    EXPECT_EQ(offers().getIapLimitTimes(3), 1);
    EXPECT_EQ(offers().getIapCooldown(3), 4 * Hour);

    // The first boundary after midnight is one like any other.
    setTime(Noon + 15 * Hour);
    offers().consumeLimitTimes(3);
    // It is 03:00, a boundary itself in the row 11, 15, 19, 23, 3, 7, so the next one is four
    // hours off.
    EXPECT_EQ(offers().getIapCooldown(3), 4 * Hour);

    EXPECT_EQ(offers().getIapFreeTimes(1), 0);
    // The day that began at 11:00 still lasts at 03:00, so the free one comes back through this
    // call and not through the clock.
    offers().dailyUpdate();
    EXPECT_EQ(offers().getIapFreeTimes(1), 1);
    EXPECT_EQ(offers().getIapCooldown(1), 0);
}

TEST_F(Purchases, AnOfferThatIsUsedAsItsNextPeriodBeginsCountsForThatOne)
{
    tables.set<IAPTemplate>({{.Key = "3", .FreeTimes = 3, .CDType = 3, .CDNum = 240}});
    offers().consumeFreeTimes(3);
    advance(offers().getIapCooldown(3)); // during a film
    // The clock has reached the boundary without an update, so this call has to renew the count
    // itself before it takes one: 3 - 1 = 2. Taken from the old period, 1 would be left.
    offers().consumeFreeTimes(3);
    EXPECT_EQ(offers().getIapFreeTimes(3), 2);
}

TEST_F(Purchases, TheServersCountHolds)
{
    tables.set<IAPTemplate>({{.Key = "2", .FreeTimes = 3, .CDType = 2}, {.Key = "3", .LimitTimes = 1, .CDType = 3}});
    // For free claims the third argument is how many are left, the last one the seconds until they
    // come back. For this offer that time shows only once none are left.
    offers().setIapCooldownInfoFromServer(2, IapCooldownManager::FreeClaims, 2, 500);
    EXPECT_EQ(offers().getIapCooldown(2), 0) << "there are still some";
    offers().setIapCooldownInfoFromServer(2, IapCooldownManager::FreeClaims, 0, 500);
    offers().setIapCooldownInfoFromServer(3, IapCooldownManager::Purchases, 1, 60);
    EXPECT_EQ(offers().getIapFreeTimes(2), 0);
    EXPECT_EQ(offers().getIapCooldown(2), 500);
    EXPECT_EQ(offers().getIapCooldown(3), 60);
}

TEST_F(Purchases, PackagesOpenAndCloseByTheirTimes)
{
    // StartTime is a date written as year, month, day and hour, or else the id of a task, as
    // 1000000000 is for package 3. OpenTime counts hours, and without it a package stays open. A
    // row without Show is not taken in.
    tables.set<PackageTemplate>({{.Key = "1", .Original = 99.9f, .StartTime = 2026010112, .OpenTime = 48, .Show = true},
                                 {.Key = "2", .StartTime = 2026010112, .Show = true},
                                 {.Key = "3", .StartTime = 1000000000, .Show = true},
                                 {.Key = "4", .StartTime = 2026010112}});
    packages().initWithPackageTemplateConfig();
    EXPECT_FALSE(packages().getIapGiftPkgItemById(4));
    EXPECT_EQ(packages().getIapTaskGiftPkgItemByTaskId(1000000000), &package(3));
    // The fraction of 99.9 is cut off, not rounded.
    EXPECT_EQ(package(1).originalPrice, 99);
    EXPECT_EQ(package(1).iconFile + package(1).modelFile, ".png");

    struct Case {
        int since, openId1, openId2, left;
    };
    // At the very second of its start a package is still closed, though its whole 48 hours are
    // left. It is open from one second later, and closed again as the 48 hours are up.
    for (const auto& [since, first, second, left] :
         {Case{0, 0, 0, 48 * Hour}, {1, 1, 1, 48 * Hour - 1}, {48 * Hour - 1, 1, 1, 1}, {48 * Hour, 0, 1, 0}}) {
        setTime(Noon + since);
        EXPECT_EQ(package(1).isOpen(), first) << since;
        EXPECT_EQ(package(2).isOpen(), second) << since;
        EXPECT_EQ(package(1).getCooldownTime(), left);
    }
}

TEST_F(Purchases, PackagesCanBeBoughtAgainTheNextDayOrWeek)
{
    constexpr int Morning = 2026010111;
    const auto limited = [](const char* key, int type, int times) {
        return PackageTemplate{.Key = key, .StartTime = Morning, .LimitType = type, .LimitTimes = times, .Show = true};
    };
    // Type 1 never comes back, type 2 does by the day and type 3 by the week; type 0 has no limit.
    tables.set<PackageTemplate>({limited("1", 1, 1), limited("2", 2, 1), limited("3", 3, 8), limited("4", 0, 0)});
    packages().initWithPackageTemplateConfig();
    for (int id = 1; id <= 4; ++id) package(id).buyedCount = package(id).getBuyedCount() + 1;
    EXPECT_FALSE(package(1).isHavaBuyCount());
    EXPECT_FALSE(package(2).isHavaBuyCount());
    EXPECT_TRUE(package(3).isHavaBuyCount());
    EXPECT_TRUE(package(4).isHavaBuyCount());
    EXPECT_EQ(package(2).getRefreshCountCooldownTime(), Day - Hour);

    // However long nobody has looked, the count ends with the present day.
    setTime(Noon + 3 * Day);
    EXPECT_TRUE(package(2).isHavaBuyCount());
    EXPECT_EQ(package(2).getRefreshCountCooldownTime(), Day - Hour);
    // The week is not over after these three days, so the weekly count stands while the daily one
    // is gone.
    EXPECT_EQ(package(3).getBuyedCount(), 1);
    EXPECT_FALSE(package(1).isHavaBuyCount());

    package(3).setBuyedCountDataByServer(5, Hour);
    EXPECT_EQ(package(3).getBuyedCount(), 3);
    EXPECT_EQ(package(3).getRefreshCountCooldownTime(), Hour);
}

TEST_F(Purchases, PoorResultsActivateThePackageOfALevel)
{
    const auto offer = [](const char* key, int package) {
        return PackagePopupTemplate{.Key = key, .packageId = package, .type = 1, .levelPara = 203};
    };
    // A StartTime of 203 ties package 1 to that level, so results open it and not a date. Two
    // results of C or worse are needed: F is the first, B does not count, C is the second.
    tables.set<PackageTemplate>({{.Key = "1", .StartTime = 203, .OpenTime = 24, .Show = true},
                                 {.Key = "2", .StartTime = 2020010100, .Show = true}});
    tables.set<LevelSuggestionTemplate>({{.Key = "203", .package = 1, .times = 2, .rankType = "c"}});
    tables.set<PackagePopupTemplate>({offer("1", 1), offer("2", 2)});
    packages().initWithPackageTemplateConfig();
    const auto play = [](ScoreRank rank) { return packages().addTaskIapGiftPkgPlane(203, 1, rank); };
    EXPECT_FALSE(play(ScoreRank::F));
    EXPECT_FALSE(play(ScoreRank::B)) << "well done";
    EXPECT_FALSE(packages().isActivateTaskGiftPush(203));
    EXPECT_TRUE(play(ScoreRank::C));
    EXPECT_FALSE(play(ScoreRank::F)) << "it is open already";
    // The 24 hours run from the moment of opening.
    EXPECT_EQ(package(1).getCooldownTime(), Day);
    EXPECT_EQ(packages().getOpenTaskGiftPkg().size(), 1u);

    // The answer is the id of the package to offer: the level's own, and once that has been shown,
    // the second. When the first has closed nothing is offered, although package 2 is still open.
    EXPECT_EQ(packages().isActivateTaskGiftPush(203), 1);
    DataManager::getInstance()->setShowGiftPkgPopuped(1);
    EXPECT_EQ(packages().isActivateTaskGiftPush(203), 2);
    setTime(Noon + Day);
    EXPECT_FALSE(packages().isActivateTaskGiftPush(203)) << "the first one has closed";
}

TEST_F(Purchases, OpenPackagesAreListedAsTheStoreShowsThem)
{
    const auto row = [](const char* key, int arrange, int tab, int item, int level = 101) {
        return PackageTemplate{.Key = key,
                               .StartTime = 2020010100,
                               .arrange = arrange,
                               .TaskStart = level,
                               .Show = true,
                               .ItemId1 = item,
                               .ItemNum1 = 1,
                               .page = tab};
    };
    tables.set<PackageTemplate>(
        {row("1", 9, 2, 50002), row("3", 5, 1, 50002), row("7", 5, 1, 50002), row("8", 5, 1, 10001, 102)});
    DataManager::getInstance()->saveTaskBestSet(101, 9, "C", ClothesSet(""));
    packages().initWithPackageTemplateConfig();
    EXPECT_THAT(idsOf(packages().getOpenedGiftPkgItems(false)), ElementsAre(1, 3, 7, 8));
    // Sorted, the greater arrange comes first and, among equals, the greater id.
    EXPECT_THAT(idsOf(packages().getOpenedGiftPkgItems(true)), ElementsAre(1, 8, 7, 3));
    EXPECT_THAT(idsOf(packages().getOpenedGiftPkgItems(true, true)), ElementsAre(1));
    EXPECT_THAT(idsOf(packages().getOpenedGiftPkgItemsByTagType(PackageTagType::Clothes, true)), ElementsAre(7, 3));
    // This list has an order of its own: the two with arrange 5 stand before the one with 9.
    EXPECT_THAT(idsOf(packages().getOpenedGiftPkgItemsByRewardId(50002, true)), ElementsAre(7, 3, 1));
    EXPECT_THAT(IapGiftPackageHelper::getGiftPackageRewardItems(8), ElementsAre(ItemCount{10001, 1}));
    EXPECT_THAT(IapGiftPackageHelper::getGiftPackageRewardItems(9), IsEmpty());
}

TEST_F(Purchases, PricesAreThoseOfThePlatformStore)
{
    const auto tell = [](double price, const char* text) {
        sell({product("gems", price, text), product("old", 9.5, "€9.50"), product("", 1, "€1")});
    };
    tables.set<IAPTemplate>({{.Key = "7", .IapId = "gems"}, {.Key = "8"}});
    tables.set<PackageTemplate>({{.Key = "7", .IapId1 = "trunk", .PriceType = 3},
                                 {.Key = "9", .IapId1 = "gems", .IapId2 = "old", .PriceType = 3},
                                 {.Key = "10", .IapId1 = "gems", .PriceType = 1}});
    IapManager& prices = *IapManager::getInstance();
    tell(2.5, "€2.50");
    advance(5);
    // Id 7 is an offer and a package at once. The offer's product gems decides, not the package's
    // trunk, which the store doesn't list.
    EXPECT_EQ(prices.getIapItemPrice(7), "€2.50");
    EXPECT_EQ(prices.getIapItemPriceByIapId(9), 2.5f);
    EXPECT_EQ(prices.getIapItemOldPrice(9), "€9.50");
    EXPECT_EQ(prices.getIapItemOldPrice(7), "");
    // -1 stands for no price: 8 has no product, 10 has a listed one but another PriceType than 9,
    // and trunk is not in the store's list.
    EXPECT_EQ(prices.getIapItemPriceByIapId(8), -1);
    EXPECT_EQ(prices.getIapItemPriceByIapId(10), -1);
    EXPECT_EQ(prices.getIapItemPriceByIapKey("trunk"), -1);
    EXPECT_EQ(IapManager::getIapItemPriceNum("old"), 9.5f);

    tell(3.5, "€3.50");
    // Prices are read again 5 seconds after the last reading at the earliest, so the new ones stay
    // unseen at 4.999.
    advance(4.999);
    EXPECT_EQ(prices.getIapItemPrice(7), "€2.50");
    advance(0.001);
    EXPECT_EQ(prices.getIapItemPrice(7), "€3.50");

    using Parts = std::pair<std::string, std::string>;
    // What stands before the first digit is split off as the currency. A text that begins with a
    // digit stays whole, and without digits both parts are empty.
    for (const auto& [text, parts] : {std::pair("€1.50", Parts("€", "1.50")), {"7 zł", Parts("", "7 zł")}, {"-", {}}})
        EXPECT_EQ(IapManager::splitCurrencyStr(text), parts);
}

TEST_F(Purchases, CountInEventsThatAskForThem)
{
    const auto event = [](const char* key, ActivityType type, const char* product) {
        ActivityTemplate row;
        row.Key = key;
        row.ActivityType = static_cast<int>(type);
        row.OpenType = 1;
        row.StartTime = 2026010100;
        row.Para = product;
        return row;
    };
    tables.set<ActivityTemplate>(
        {event("5", ActivityType::AccumulatedRecharge, ""), event("6", ActivityType::RechargeReward, "gems")});
    tables.set<IAPTemplate>({{.Key = "1", .IapId = "coins"}, {.Key = "2", .IapId = "gems"}, {.Key = "3"}});
    sell({product("coins", 0.99), product("gems", 4.99)});
    advance(60);
    // Purchases reported to GameTaskUtils reach the events through this hook.
    GameTaskUtils::receivers().eventRecharges = ActivityHelper::addRechargeActivityPlane;
    const auto buy = [](int id) {
        GameTaskUtils::addGameTaskPlane(GameTaskSource::Recharge, id);
        // Event 5 counts each purchase, whatever it costs; event 6 counts those that cost at least
        // as much as its product, 4.99, and stops once its reward is claimed.
        return std::pair(game().activityData.getActivityPlane(5, 0), game().activityData.getActivityPlane(6, 0));
    };
    EXPECT_EQ(buy(1), std::pair(1, 0)) << "too cheap for one of them";
    EXPECT_EQ(buy(3), std::pair(2, 0)) << "has no price";
    EXPECT_EQ(buy(2), std::pair(3, 1));
    game().activityData.setActivityRewardCount(6, 0, 1);
    EXPECT_EQ(buy(2), std::pair(4, 1)) << "the reward is claimed";
}

TEST_F(Purchases, TheFirstOneIsNoticedOnce)
{
    int told = 0;
    engine::Ref<engine::EventListener> listener =
        engine::Events::get().on("EVENT_FIRST_CHARGE_REFRESH", [&told](engine::Event&) { ++told; });
    FirstChargeModel& model = *FirstChargeModel::getInstance();
    // Only state 1 moves on, to 2, and tells the listeners. The other three stay as they are, so
    // told ends at 1.
    for (const auto& [before, after] : {std::pair(0, 0), {1, 2}, {2, 2}, {3, 3}}) {
        model.state = before;
        model.recharged();
        EXPECT_EQ(model.state, after);
    }
    EXPECT_EQ(told, 1);
    engine::Events::get().remove(listener);
}
