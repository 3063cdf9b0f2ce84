// What the server allows, asked without a client; and the purchases that events begin.
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "config/ItemCount.h"
#include "config/tables/Purchases.h"
#include "engine/data/Json.h"
#include "outside/LocalServers.h"
#include "outside/Receipts.h"
#include "outside/android/Android.h"
#include "outside/server/events/EventShops.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/Purchases.h"
#include "tests/purchases/OtherTable.h"
#include "tests/purchases/Shopper.h"
#include "tests/support/Wire.h"

namespace {

using engine::jsonMember;
using outside::StoreReceipt;

// Ann is a second account that speaks to the server directly, so nothing in the game filters her
// requests first. The helpers that ask return the code of the answer, 0 for success, and the tests
// check the codes together with what she owns on the server.
class PurchaseRules : public Shopper {
protected:
    void SetUp() override
    {
        arriveRich();
        // Only the address is kept, and tests add further accounts while they still use Ann, so
        // accounts must not move when another one is added.
        ann = &secondAccount({.items = {{Diamonds, 1000}}});
    }

    // Counts up with every call, so no two of her requests carry the same id and a second try
    // isn't taken for a repeat of the first.
    std::string attempt() { return jsonMember("tranid", std::to_string(++attempts)); }
    int buy(int package, int number = 1, const std::string& indexs = "")
    {
        return ann->ask("/giftbuy", R"("channel":"","stamina":0,"gid":)" + std::to_string(package) + R"(,"num":)" +
                                        std::to_string(number) + ',' + jsonMember("indexs", indexs));
    }
    // The default 1 is an ordinary try. After a refusal with 7, because one is open already, 2
    // goes ahead nevertheless.
    int prepare(int package, const std::string& product, int preType = 1)
    {
        return ann->ask("/preparecashbuy", R"("type":3,"indexs":"","pro_id":)" + std::to_string(package) +
                                               R"(,"pre_type":)" + std::to_string(preType) + ',' +
                                               jsonMember("iap_id", product) + ',' + attempt());
    }
    // She always claims to have bought the dearest offer.
    int report(wire::Player& sender, const std::string& receipt, const std::string& signature)
    {
        // The goods and product claimed are the same whatever the receipt says, so a grant that
        // followed them would show as the wrong goods.
        return sender.ask("/cashbuyreport",
                          R"("channel":"GOOGLE_PLAY","goods":2403,"product":"diamonds_8400","order":"",)" +
                              jsonMember("info1", receipt) + ',' + jsonMember("info2", signature) + ',' + attempt());
    }
    int report(const std::string& product)
    {
        // The order takes its name from the counter before report() raises it: with a new fixture
        // the first is "order 0", the next "order 1". Two reports of one product are therefore two
        // payments and not a repeat.
        const StoreReceipt receipt{product, "order " + std::to_string(attempts), StoreReceipt::accountTagOf(ann->code)};
        return report(*ann, receipt.text(), receipt.signature());
    }
    int owns(int item, int playerCode = 0)
    {
        int number = 0;
        onServer([&](outside::Player& known) { number = known.count(item); }, playerCode ? playerCode : ann->code);
        return number;
    }

    wire::Player* ann = nullptr;
    int attempts = 0;
};

// Where the store sells all that is in it by itself, too.
TEST_F(PurchaseRules, AReducedPackageCostsLessThanItsParts)
{
    enum { InGold = 1, InDiamonds = 2 };
    std::map<int, double> single{{Diamonds, 1}}; // the lowest price in diamonds. Those for gold need that of gold
    // Diamonds have to come first: the second pass converts gold through single.at(Gold), which
    // throws if no price for gold has been found.
    for (const auto& [priceType, money] : {std::pair(InDiamonds, Diamonds), {InGold, Gold}})
        for (const IAPTemplate& offer : IAPTemplate::all()) {
            if (offer.PriceType != priceType) continue;
            // The price of one piece in diamonds. With gold at 0.1, ten pieces for 500 gold cost
            // 500 * 0.1 / 10 = 5 each.
            const double price = offer.Price * single.at(money) / offer.ItemNum;
            single[offer.ItemId] = single.contains(offer.ItemId) ? std::min(single[offer.ItemId], price) : price;
        }
    int compared = 0;
    for (const PackageTemplate& package : PackageTemplate::all()) {
        const auto goods = itemsOf(package.ItemIdRun(), package.ItemNumRun());
        const auto isSoldByItself = [&](const ItemCount& good) { return single.contains(good.itemId); };
        // Left out are packages not paid in diamonds, those whose Original is 0, and those with
        // something that has no price of its own, as their parts can't be added up.
        if (package.PriceType != InDiamonds || package.Original == 0 || !std::ranges::all_of(goods, isSoldByItself))
            continue;
        double parts = 0;
        for (const auto& [item, number] : goods) parts += single[item] * number;
        EXPECT_LT(package.Price, parts) << package.PackageName;
        ++compared;
    }
    // Without this, a table in which nothing qualifies would pass.
    EXPECT_GT(compared, 0);
}

TEST_F(PurchaseRules, PackagesAreRefusedWithTheirReason)
{
    struct Case {
        int package, number;
        const char* indexs;
        int code;
    };
    // A huge number must end in the same refusal as 21, and 0 or less must not go through as a
    // purchase. None of the refusals may cost a diamond.
    for (const auto& [package, number, indexs, refusal] : std::initializer_list<Case>{{PurseOfTheLane, 21, "", 1},
                                                                                      {PurseOfTheLane, 85899346, "", 1},
                                                                                      {TwoTickets, 6, "", 2},
                                                                                      {HelpingHand, 1, "", 4},
                                                                                      {Trunk, 1, "", 9},
                                                                                      {199999, 1, "", 9},
                                                                                      {TeaTime, 0, "", 9},
                                                                                      {TeaTime, -1, "", 9},
                                                                                      {TeaTime, 1, "100002", 9}})
        EXPECT_EQ(buy(package, number, indexs), refusal) << package << " x " << number;
    EXPECT_EQ(owns(Diamonds), 1000);

    EXPECT_EQ(ann->ask("/giftactivate", R"("gid":102406)"), 9);
    EXPECT_EQ(secondAccount({.cleared = 0}).ask("/giftactivate", R"("gid":100005)"), 9) << "she hasn't met its level";
    EXPECT_EQ(ann->ask("/giftactivate", R"("gid":100005)"), 0);
    // Five are allowed in a day: six at once were refused above, five use up the day, and a day
    // later one can be bought again.
    EXPECT_EQ(buy(TwoTickets, 5), 0);
    EXPECT_EQ(buy(TwoTickets), 2);
    servers.game.shiftClock(24 * 3600);
    EXPECT_EQ(buy(TwoTickets), 0);
    // Refused with 4 before its activation and with 5 a day after it: not yet open and open no
    // longer are told apart.
    EXPECT_EQ(buy(HelpingHand), 5);

    EXPECT_EQ(buy(100021), 4) << "it comes with its bargain";
    servers.game.shiftClock(24 * 3600);
    // The bargain's total is raised on the server by hand. With it the package that was refused
    // with 4 can be bought, at the 72 read from the answer.
    servers.game.change([](outside::World& world) { world.rows<outside::Bargain>()[3607].totals[1] = 1000000; });
    EXPECT_EQ(buy(100021), 0);
    EXPECT_EQ(ann->number("/costs/20001"), 72);
}

TEST_F(PurchaseRules, OnlyHerOwnSignedReceiptCountsAndOnlyForWhatItNames)
{
    const StoreReceipt cheap{"diamonds_60", "order", StoreReceipt::accountTagOf(ann->code)};
    // A copy that differs in the product alone. Sent with the signature of the cheap one it must
    // fail, although the account and the order are right.
    StoreReceipt dear = cheap;
    dear.product = "diamonds_8400";
    wire::Player& thief = secondAccount({.items = {{Diamonds, 0}}});

    EXPECT_EQ(report(*ann, dear.text(), cheap.signature()), 1);
    EXPECT_EQ(report(*ann, dear.text(), ""), 1);
    EXPECT_EQ(report(thief, cheap.text(), cheap.signature()), 9);
    EXPECT_EQ(owns(Diamonds), 1000);
    EXPECT_EQ(report(*ann, cheap.text(), cheap.signature()), 0);
    EXPECT_EQ(report(*ann, cheap.text(), cheap.signature()), 3);
    // The receipt is booked by now, yet the other account gets 9 and not 3: whose receipt it is
    // gets decided before whether it was used.
    EXPECT_EQ(report(thief, cheap.text(), cheap.signature()), 9);
    EXPECT_EQ(owns(Diamonds), 1060);
    EXPECT_EQ(owns(Diamonds, thief.code), 0);
}

TEST_F(PurchaseRules, WhatIsPaidIsGivenEvenWhenItHasClosedSince)
{
    EXPECT_EQ(prepare(Winterberry, "card_tea"), 9);
    EXPECT_EQ(prepare(TeaTime, ""), 9);
    EXPECT_EQ(prepare(Winterberry, "snow_queen"), 0);
    EXPECT_EQ(prepare(Winterberry, "snow_queen"), 7);
    EXPECT_EQ(prepare(Winterberry, "snow_queen", 2), 0);
    servers.game.shiftClock(8 * 24 * 3600);
    EXPECT_EQ(prepare(Winterberry, "snow_queen", 2), 5);
    // Eight days later the package can't be prepared any more, but a payment made for it is still
    // honoured. The limit works the same way: the second trunk is refused at the preparation and
    // granted once paid, which makes 1000 + 2 * 300.
    EXPECT_EQ(report("snow_queen"), 0);
    EXPECT_EQ(owns(322401), 1);

    EXPECT_EQ(report("trunk_small"), 0);
    EXPECT_EQ(prepare(Trunk, "trunk_small"), 2);
    EXPECT_EQ(report("trunk_small"), 0);
    EXPECT_EQ(owns(Diamonds), 1600);
}

TEST_F(PurchaseRules, APassThatComesAfterItsEventBringsWhatItsPointsHadReached)
{
    constexpr int Event = 3611, Pass = 103604, Day = 24 * 3600;
    servers.game.shiftClock(3 * Day);
    // Points are given while the event runs and the pass is prepared in time; only the report
    // comes late, 60 days on.
    onServer([](outside::Player& known) { known.state<outside::EventProgress>().add(Event, 60); }, ann->code);
    ASSERT_EQ(prepare(Pass, "golden_pass"), 0);
    servers.game.shiftClock(60 * Day);
    ASSERT_EQ(report("golden_pass"), 0);
    const auto letters = lettersCalled("The Golden Pass is over", ann->code);
    ASSERT_EQ(letters.size(), 2u);
    EXPECT_EQ(letters.front().items, (outside::Items{{Gold, 300}}));
    EXPECT_EQ(letters.back().items, (outside::Items{{Diamonds, 30}, {383604, 1}}));
}

TEST_F(PurchaseRules, PresentsAndGiftsComeInTheirTimeAndOnce)
{
    const auto present = [this] { return ann->ask("/getfirstcashbuyreward", R"("stamina":0,)" + attempt()); };
    EXPECT_EQ(present(), 2);
    report("diamonds_60");
    std::map<int, int64_t> events;
    // The swap empties her events into the local map, so the present is refused with 3. The same
    // swap again puts them back, and the claim succeeds.
    onServer([&](outside::Player& known) { events.swap(known.eventStarts); }, ann->code);
    EXPECT_EQ(present(), 3);
    onServer([&](outside::Player& known) { events.swap(known.eventStarts); }, ann->code);
    EXPECT_EQ(present(), 0);
    report("diamonds_60");
    EXPECT_EQ(present(), 1);

    // Answers 1 where there is no gift to claim, before it is given and after it is taken, and 2
    // while its time hasn't come.
    const auto gift = [this] { return ann->ask("/gettimerewardgift", R"("stamina":0,"reward_id":2401)"); };
    EXPECT_EQ(gift(), 1);
    onServer([this](outside::Player& known) { known.state<outside::Purchases>().gifts[2401] = {now() + 60}; },
             ann->code);
    EXPECT_EQ(gift(), 2);
    servers.game.shiftClock(60);
    EXPECT_EQ(gift(), 0);
    EXPECT_EQ(ann->number("/time_reward_ids/2402/cd"), 7200);
    EXPECT_EQ(gift(), 1);
}

// Two packages come with a choice of two out of three others, and the opening coupon is one for the Winterberry Queen.
class EventPurchases : public Shopper {
protected:
    static constexpr int Coupon = 72702;

    // Starts at the purchase itself, past the shop's dialogs, and closes what it opens. Where a
    // question has to be answered, the tests call buyPackage() themselves, because this would
    // close it.
    void buy(const PackagePurchase& purchase)
    {
        buyPackage(PBase::getInstance(), purchase);
        player.wait(1.1);
        closePopups();
    }

    // The rows are put in with the fixture, before the body of a test brings the player in.
    // Choices and candidates meet through equal activityNum and GearType, and RangeNum asks for
    // two.
    const OtherTable<DesirePurchaseTemplate> choices{
        {{.Key = "100004", .activityNum = 3001, .GearType = 1, .RangeNum = 2},
         {.Key = "100003", .activityNum = 3001, .GearType = 1, .RangeNum = 2}}};
    const OtherTable<DesireSupplyTemplate> candidates{
        {{.Key = "1", .PackageId = TwoTickets, .activityNum = 3001, .GearType = 1},
         {.Key = "2", .PackageId = WinnersShelf, .activityNum = 3001, .GearType = 1},
         {.Key = "3", .PackageId = ButtonJar, .activityNum = 3001, .GearType = 1}}};
    const OtherTable<CouponTemplate> coupons{
        {{.Key = std::to_string(Coupon), .iapId = "snow_coupon", .packId = Winterberry}}};
};

TEST_F(EventPurchases, ChosenPackagesAreGivenAndCounted)
{
    arriveRich();
    // None, too few, one twice, one that isn't a candidate, one that is no number, and too many.
    for (const char* wrong : {"", "102403", "102403;102403", "102403;100002", "102403;x", "102403;102405;102407"}) {
        buy({.packageId = PurseOfTheLane, .indexs = wrong});
        EXPECT_EQ(count(Diamonds), 1000) << wrong;
    }
    buy({.packageId = PurseOfTheLane, .indexs = "102403;102405;"});
    EXPECT_EQ(count(ItemId::ContestTickets), 2);
    // The purchase before used up the jar, so this choice has to be refused before any payment is
    // reported.
    buy({.packageId = Trunk, .indexs = "102403;102405"});
    EXPECT_EQ(sent("/cashbuyreport"), 0u) << "the jar is sold out";
    buy({.packageId = Trunk, .indexs = "102403;102407"});
    EXPECT_EQ(count(ItemId::Trophies), 40);
    EXPECT_EQ(IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(TwoTickets)->getBuyedCount(), 2);
    expectAllIsBooked();
}

// Neither payment is heard of before the game has ended. Each brings what was chosen for it; the coupon goes once.
TEST_F(EventPurchases, TwoPaymentsForOneProductBringWhatEachWasMadeFor)
{
    arriveRich();
    onServer([](outside::Player& known) { known.items[Coupon] = 1; });
    comeAgain();
    const auto pay = [this](const std::string& product) {
        android.store().buy(product, StoreReceipt::accountTagOf(code));
    };
    const auto buyTwice = [&](const PackagePurchase& first, const PackagePurchase& second) {
        const std::string product =
            first.productKey.empty() ? PackageTemplate::get(first.packageId).IapId1 : first.productKey;
        // One empty reaction for each of the two payments, so that the game hears of neither;
        // pay() then leaves the orders in the store.
        for (int i = 0; i < 2; ++i) android.react(Pay, {});
        buy(first);
        pay(product);
        buyPackage(PBase::getInstance(), second);
        player.wait(1.1);
        tap("button_002"); // an earlier one is open
        player.wait(1);
        pay(product);
    };
    buyTwice({.packageId = Trunk, .indexs = "102403;102405"}, {.packageId = Trunk, .indexs = "102403;102407"});
    buyTwice({.packageId = Winterberry, .productKey = "snow_coupon"},
             {.packageId = Winterberry, .productKey = "snow_coupon"});
    EXPECT_EQ(openOrders(), 4);
    EXPECT_EQ(count(Diamonds), 1000);

    IapManager::restorePurchases();
    player.wait(1);
    closePopups();
    EXPECT_EQ(openOrders(), 0);
    EXPECT_EQ(count(Diamonds), 1610);
    EXPECT_EQ(count(ItemId::ContestTickets), 6);
    // Only one of the two trunks was paid for with 102407, and its 40 trophies show that the
    // orders kept their own choices.
    EXPECT_EQ(count(ItemId::Trophies), 40);
    EXPECT_EQ(count(322401), 2);
    // Two orders were made with one coupon. Both bring their goods, and the number ends at 0 and
    // not below.
    EXPECT_EQ(count(Coupon), 0);
    expectAllIsBooked();
}

TEST_F(EventPurchases, ACouponsProductNeedsTheCouponAndUsesItUp)
{
    arriveRich();
    buy({.packageId = Winterberry, .productKey = "snow_coupon"});
    EXPECT_EQ(sent("/cashbuyreport"), 0u);
    onServer([](outside::Player& known) { known.items[Coupon] = 1; });
    comeAgain();
    android.react(Pay, {});
    buy({.packageId = Winterberry});
    // The open order is for another product but for the same package, so the question must come.
    buyPackage(PBase::getInstance(), {.packageId = Winterberry, .productKey = "snow_coupon"});
    EXPECT_TRUE(says("911137")) << "the usual price may have been paid";
    tap("button_002");
    player.wait(1.1);
    closePopups();
    EXPECT_EQ(count(322401), 1);
    EXPECT_EQ(count(Coupon), 0);
    expectAllIsBooked();
}

} // namespace
