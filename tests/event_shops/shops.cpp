// The two shops with a bag.
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "outside/server/events/EventShops.h"
#include "tests/event_shops/Customer.h"
#include "tests/support/Tracked.h"

namespace {

// Ids of goods. good() turns one into the name of the node that shows it, so Cardigan is found as
// good_353601.
enum Good {
    Pinafore = 323604,
    Cardigan = 353601,
    Scarf = 413601,
    Bag = 463601,
    Recipe = 1382801,
    Thread = 1002801,
    Hat = 393602,
    PassPoints = 50121
};
// The first two are outfits to wish for. Wait is the time until the offers change for nothing: 4
// hours, or 14400 seconds.
constexpr int MintHoliday = 2202, Lilac = 2201, Wait = 4 * 3600;

std::string good(int id) { return "good_" + std::to_string(id); }

// Drives both bags by the same steps, as the two shops share their node names. Which bag is meant
// depends on the shop that shows, so a test has to visit one first.
class BagShops : public Customer {
protected:
    void choose(int id)
    {
        // buy() and putIntoBag() both come through here, also for goods that are open already. The
        // icon is tapped just when the buy layer is hidden, so a second call changes nothing.
        if (!showsIn(good(id), "item_buy_layer")) tapIn(good(id), "item_icon");
    }
    void wishFor(int outfit)
    {
        tapIn("outfit_" + std::to_string(outfit), "unset_icon");
        // The yes is tapped just when a question has come, so this also serves for a wish that is
        // refused without one.
        if (player.find("button_002")) tap("button_002");
    }
    void putIntoBag(int id)
    {
        choose(id);
        tapIn(good(id), "addbag_layer");
    }
    void buy(int id)
    {
        choose(id);
        tapIn(good(id), "item_buy_mask");
        tap("button_002");
    }
    std::string inBag() const { return player.read("general_shop_count_label"); }
    static ActivityModel::RecycleOffers offers()
    {
        return ActivityModel::getInstance()->getRecycleShopItemData(Recycling);
    }
    // Needs at least one offer, since begin() is read unchecked. The id isn't known beforehand, so
    // callers keep it.
    static int anyOffer() { return offers().begin()->first; }
};

TEST_F(BagShops, SheTriesOnBuysOnePieceAndThenABagInSeveralCurrencies)
{
    arrive({.items = {{Gold, 5000}, {Diamonds, 100}, {Daisies, 30}, {Thread, 0}}, .day = 3});
    visit(Market);
    Tracked tracked(servers.journal);
    choose(Pinafore);
    EXPECT_TRUE(player.sees("Buttercup Pinafore"));
    player.wait(1);
    player.takePicture("event-shops-market");
    expectCountsOnce(
        "/buy", [this] { buy(Cardigan); }, [this] { tap("button_002"); });
    takeGoods();
    // 5000 less 900 for one Cardigan. Its limit of 2 leaves 1, which the bag below uses up.
    EXPECT_EQ(count(Gold), 4100);
    EXPECT_EQ(readIn(good(Cardigan), "item_limit_label"), "1 of 2 left");

    // Looking at the Pinafore has logged nothing, and the purchase one event. What take() has
    // returned doesn't come again, or the list after the checkout would begin with older events.
    EXPECT_EQ(tracked.take({"limitStore"}), (Tracked::Events{"limitStore 3605 2 353601 -"}));
    for (const int id : {Pinafore, Cardigan, Scarf, Thread, Thread, Bag, Recipe}) putIntoBag(id);
    EXPECT_EQ(tracked.take({"limitStore"}).back(), "limitStore 3605 3 1382801 -");
    EXPECT_EQ(inBag(), "7");
    tap("general_shop_bag_btn");
    player.takePicture("event-shops-cart");
    tapIn("line_1382801", "item_delete_btn");
    tapTwice("button_40064");
    takeGoods();
    EXPECT_FALSE(player.find("cart"));
    EXPECT_EQ(inBag(), "0");
    // The second Cardigan costs 900 again, and the other goods take 488 and 400. Two portions of
    // Thread make 10, and the deleted Recipe is neither paid for nor received.
    EXPECT_EQ(count(Gold), 4100 - 900 - 488 - 400);
    EXPECT_EQ(count(Diamonds), 40);
    EXPECT_EQ(count(Daisies), 0);
    EXPECT_EQ(count(Thread), 10);
    EXPECT_EQ(count(Recipe), 0);
    // Opening the bag, deleting the Recipe and paying leave one event each. The last ends in the
    // number of goods paid for: 7 less 1 deleted is 6.
    EXPECT_EQ(tracked.take({"limitStore"}),
              (Tracked::Events{"limitStore 3605 4 - -", "limitStore 3605 5 1382801 -", "limitStore 3605 6 - 6"}));
    expectBooksBalance();
    // The points of a pass aren't read from the item counts but from activityData, so they are put
    // there directly. 1750 more on top of the 50 leave no room for another purchase.
    GameManager::getInstance()->activityData.addActivityPlane(Pass, 50, 0);
    choose(PassPoints);
    EXPECT_EQ(player.read("item_owned_label"), "Owned: 50") << "as her pass says";
    GameManager::getInstance()->activityData.addActivityPlane(Pass, 1750, 0);
    tapIn(good(PassPoints), "item_buy_mask");
    EXPECT_TRUE(says("1222")) << "her pass has no tier left for them";

    comeAgain();
    visit(Market);
    EXPECT_TRUE(showsIn(good(Cardigan), "item_sold_icon"));
    EXPECT_FALSE(showsIn(good(Thread), "item_sold_icon"));
    player.takePicture("event-shops-market-sold");
}

TEST_F(BagShops, WhatCantBeBoughtSaysWhyAndSendsNothing)
{
    arrive({.items = {{Gold, 700}, {Diamonds, 0}, {Daisies, 29}}, .day = 3});
    visit(Market);
    tap("general_shop_bag_btn");
    EXPECT_TRUE(says("1125"));
    choose(Hat);
    EXPECT_TRUE(says("1223"));
    putIntoBag(Scarf);
    // What lies in the bag counts against the limit: one Scarf of 1 leaves 0 before anything is
    // paid, and a second is refused.
    EXPECT_EQ(readIn(good(Scarf), "item_limit_label"), "0 of 1 left");
    putIntoBag(Scarf);
    EXPECT_TRUE(says("1222"));
    EXPECT_EQ(inBag(), "1");
    buy(Bag);
    EXPECT_TRUE(player.sees("You don't have enough Daisies."));
    closePopups();
    EXPECT_EQ(sent("/buy"), 0u);

    // The Scarf in the bag doesn't stop her from buying one at once. That uses up the limit of 1,
    // so the checkout has to look at the limit again and refuse.
    buy(Scarf);
    takeGoods();
    tap("general_shop_bag_btn");
    tap("button_40064");
    EXPECT_TRUE(says("1222")) << "the bag holds one too many now";
    closePopups();
    // The event is over by now, though its page still shows. The count stays at 1 for the Scarf,
    // so neither the refused checkout nor the Thread has reached the server.
    passTime(42 * Day);
    closePopups();
    buy(Thread);
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/buy"), 1u);
}

TEST_F(BagShops, APatternThatSheHasGotElsewhereIsNoLongerForSale)
{
    arrive({.items = {{Diamonds, 100}}, .day = 3});
    visit(Market);
    for (const int id : {Recipe, Pinafore}) {
        putIntoBag(id);
        player.wait(1);
    }
    EXPECT_EQ(inBag(), "2");
    player.waitForScene<ActivityScene>()->showActivityView(Recycling);
    player.wait(1);
    // The Recipe comes in while another page shows, so Market has to notice it on its return. It
    // then drops the Recipe from the bag and keeps the Pinafore: 2 becomes 1.
    ItemDataManager::getInstance()->changeItemCount(Recipe, 1);
    player.waitForScene<ActivityScene>()->showActivityView(Market);
    player.wait(1);
    EXPECT_EQ(inBag(), "1");
    putIntoBag(Recipe);
    EXPECT_EQ(inBag(), "1");
    EXPECT_EQ(readIn(good(Recipe), "item_buy_label"), "Yours");
    player.takePicture("event-shops-pattern-owned");
}

TEST_F(BagShops, TheCartBelongsToTheShopThatShows)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 500}}, .day = 3});
    visit(Market);
    putIntoBag(Cardigan);
    player.waitForScene<ActivityScene>()->showActivityView(Recycling);
    player.wait(1);
    const int offer = anyOffer(), owned = count(offer);
    putIntoBag(offer);
    tap("general_shop_bag_btn");
    expectCountsOnce("/buyItemRecycle", [this] { tap("button_40064"); });
    takeGoods();
    EXPECT_EQ(count(offer), owned + 1);
    EXPECT_EQ(sent("/buy"), 0u);

    // The Cardigan has waited in Market's own bag. Paying in the other shop goes by another
    // request and mustn't empty this one.
    player.waitForScene<ActivityScene>()->showActivityView(Market);
    player.wait(1);
    EXPECT_EQ(inBag(), "1");
}

TEST_F(BagShops, OffersChangeForDiamondsOrWhenTheirTimeIsOver)
{
    arrive({.items = {{Diamonds, 40}}, .day = 3});
    // The event is marked until she has looked at its offers: true before the visit, false after
    // it.
    EXPECT_TRUE(ActivityHelper::isHaveCanGetActivityReward(&ActivityTemplate::get(Recycling)));
    visit(Recycling);
    EXPECT_FALSE(ActivityHelper::isHaveCanGetActivityReward(&ActivityTemplate::get(Recycling)));
    EXPECT_EQ(offers().size(), 6u);
    EXPECT_EQ(player.read("refresh_cost_label"), "16");
    expectCountsOnce("/itemRecycleRefresh", [this] { tap("refresh_btn"); });
    EXPECT_EQ(count(Diamonds), 24);

    // After 1 of the 4 hours the change costs 12 instead of 16, as 24 falls to 12 below. It would
    // also take the offer out of the bag, so a question comes first: no keeps the bag, and yes
    // empties it.
    passTime(3600);
    putIntoBag(anyOffer());
    tap("refresh_btn");
    player.takePicture("event-shops-recycle-question");
    tap("button_001");
    EXPECT_EQ(inBag(), "1");
    tap("refresh_btn");
    tap("button_002");
    EXPECT_EQ(inBag(), "0");
    EXPECT_EQ(count(Diamonds), 12);
    // The paid change has begun a new wait at the full price. Her 12 Diamonds aren't enough, and
    // the count stays at 2.
    tap("refresh_btn");
    EXPECT_EQ(sent("/itemRecycleRefresh"), 2u) << "she can't pay 16";
    closePopups();

    // The free one fails: it isn't repeated by itself, and the button doesn't charge for it.
    loseNextReply("/itemRecycleRefresh");
    passTime(Wait);
    player.wait(3);
    EXPECT_EQ(sent("/itemRecycleRefresh"), 3u);
    EXPECT_EQ(player.read("refresh_time_label"), "00:00:00");
    tap("refresh_btn");
    EXPECT_EQ(player.read("refresh_cost_label"), "16");
    // The price is back at 16, so the wait runs anew. At its end the next free change goes out by
    // itself: the count rises from 3 to 4 and the Diamonds stay at 12.
    passTime(Wait);
    player.wait(1);
    EXPECT_EQ(sent("/itemRecycleRefresh"), 4u);
    EXPECT_EQ(count(Diamonds), 12);
    expectBooksBalance();
}

TEST_F(BagShops, HasteDoesntReplaceOffersThatSheHasHardlySeen)
{
    arrive({.items = {{Diamonds, 40}}, .day = 3});
    visit(Recycling);
    expectNoHasteAfterSlowAnswer("refresh_btn", "/itemRecycleRefresh");
    // One payment of 16 from 40. If a hasty second tap got through at the same price, 8 would be
    // left.
    EXPECT_EQ(count(Diamonds), 24);
}

TEST_F(BagShops, AfterALostRefreshTheFirstRefusalBringsTheNewOffers)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 500}}, .day = 3});
    visit(Recycling);
    loseNextReply("/itemRecycleRefresh");
    tap("refresh_btn");
    static constexpr int New = 400002;
    // Set after the tap, because a change that ran later would fill the shelf anew. The page still
    // shows the old offers, as the answer was lost.
    onServer([](outside::Player& known) {
        known.state<outside::EventShopping>().shelves[Recycling].offers = {{New, {}}};
    });
    // A named copy, because the iterator below points into it and offers() returns another one on
    // each call. An id other than New is one that the server no longer sells.
    const auto old = offers();
    const auto gone = std::ranges::find_if(old, [](const auto& offer) { return offer.first != New; });
    ASSERT_NE(gone, old.end());
    putIntoBag(gone->first);
    buy(gone->first);
    player.wait(1);
    // The refusal has made the page fetch the offers again: New is the one left, and the old piece
    // has gone from the bag too.
    ASSERT_EQ(offers().size(), 1u);
    EXPECT_EQ(inBag(), "0");
    buy(New);
    takeGoods();
    EXPECT_EQ(count(New), 1);
    comeAgain();
    expectBooksBalance();
}

TEST_F(BagShops, NewOffersAlsoComeWhenTheirTimeIsUpBeforeALostPurchaseIsKnown)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 500}}, .day = 3});
    visit(Recycling);
    const int bought = anyOffer();
    const int before = count(bought);
    loseNextReply("/buyItemRecycle");
    buy(bought);
    closePopups();
    // The piece was paid for unseen. When the wait is over, both must come in: one more of the
    // piece, and new offers that start the clock again.
    passTime(Wait);
    player.wait(2);
    EXPECT_EQ(count(bought), before + 1);
    EXPECT_NE(player.read("refresh_time_label"), "00:00:00");
}

TEST_F(BagShops, ARefusalLeavesTheBag)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 500}}, .day = 3});
    visit(Recycling);
    putIntoBag(anyOffer());
    servers.game.listener().addFault({.path = "/buyItemRecycle", .rt = 9});
    tap("general_shop_bag_btn");
    tap("button_40064");
    EXPECT_TRUE(says("400002"));
    // Once for the visit and once after the refusal. The same offers come back, so the one in the
    // bag is still for sale and stays.
    EXPECT_EQ(sent("/itemRecycle"), 2u) << "perhaps the offers are others";
    closePopups();
    EXPECT_EQ(inBag(), "1");
}

TEST_F(BagShops, ALatePurchaseLeavesWhatSheHasPutIntoTheBagSince)
{
    arrive({.items = {{Gold, 5000}}, .day = 3});
    visit(Market);
    const auto buyBag = [this] {
        tap("general_shop_bag_btn");
        tap("button_40064");
    };
    putIntoBag(Cardigan);
    loseNextReply("/buy");
    buyBag();
    player.wait(5);
    closePopups();
    putIntoBag(Scarf);
    // The bag holds both, but this checkout brings the answer to the first try, which paid for the
    // Cardigan alone. Just that one is taken out, and the third checkout pays for the Scarf.
    buyBag();
    takeGoods();
    EXPECT_EQ(count(Cardigan), 1);
    EXPECT_EQ(count(Scarf), 0) << "the first try has worked after all";
    EXPECT_EQ(inBag(), "1");
    buyBag();
    takeGoods();
    EXPECT_EQ(count(Scarf), 1);

    putIntoBag(Thread);
    loseNextReply("/buy");
    buyBag();
    visit(Market);
    // Two goods go in, and the earlier try turns out to have paid for the Thread: 2 less 1 leaves
    // the Cardigan.
    for (const int id : {Thread, Cardigan}) putIntoBag(id);
    buyBag();
    takeGoods();
    EXPECT_EQ(inBag(), "1") << "the page is a new one, and follows all the same";
    expectBooksBalance();
}

TEST_F(BagShops, APieceThatTwoShopsSellIsPaidForInOneOfThem)
{
    // Four runs: either shop first, then the other one by its bag or at once. Each arrives anew,
    // so that a piece bought in one run isn't owned in the next.
    for (const bool beginsInBoutique : {true, false})
        for (const bool triesByBag : {true, false}) {
            arrive({.items = {{Gold, 9000}}, .day = 3});
            visit(Recycling);
            const auto offered = offers();
            // The piece needs a price in the boutique too and mustn't be owned yet, or it couldn't
            // be bought in either shop.
            const auto isInBoutique = [](const auto& offer) {
                return ShopConfigHelper::getDressStoreItemPrice(offer.first).price > 0 && count(offer.first) == 0;
            };
            const auto both = std::ranges::find_if(offered, isInBoutique);
            ASSERT_NE(both, offered.end());
            const int piece = both->first;
            // A failed ASSERT_TRUE leaves just this lambda, and needs it to return void, as
            // visit() does.
            const auto goToShop = [&](bool isBoutique) {
                if (!isBoutique) return visit(Recycling);
                ASSERT_TRUE(open(GameNumber::DressStore, DressStoreCommand::create(1, piece)));
                player.wait(1);
            };

            goToShop(beginsInBoutique);
            loseNextReply(beginsInBoutique ? "/buy" : "/buyItemRecycle");
            buy(piece);
            closePopups();
            goToShop(!beginsInBoutique);
            if (triesByBag) {
                putIntoBag(piece);
                player.wait(1);
                tap("general_shop_bag_btn");
                tap("button_40064");
            } else {
                buy(piece);
            }
            takeGoods();
            EXPECT_EQ(count(piece), 1);
            EXPECT_EQ(inBag(), "0");
            EXPECT_FALSE(player.find("button_002")) << "she is still asked whether she wants it";
            expectBooksBalance();
        }
}

TEST_F(BagShops, AWishBringsItsPiecesUntilItHasComeTrue)
{
    arrive({.items = {{Gold, 9000}, {Diamonds, 500}}, .day = 3});
    visit(Recycling);
    tap("unset_layer");
    player.wait(1);
    player.takePicture("event-shops-wishes");
    servers.game.listener().addFault({.path = "/itemRecycleLucky", .rt = 9});
    wishFor(MintHoliday);
    EXPECT_FALSE(showsIn("outfit_2202", "sat_icon"));
    wishFor(MintHoliday);
    EXPECT_TRUE(showsIn("outfit_2202", "sat_icon"));
    wishFor(Lilac);
    EXPECT_TRUE(says("401040"));
    closePopups();

    const auto parts = [] { return ItemDataManager::getInstance()->getOutfitById(MintHoliday)->parts; };
    for (int bought = 0; bought < 3; ++bought) {
        EXPECT_EQ(player.read("sat_label"), "Your wish: " + std::to_string(bought) + "/3");
        const int diamonds = count(Diamonds);
        // Two quick taps make one change for 16 Diamonds, so the three rounds take 48 of her 500.
        tapTwice("refresh_btn");
        EXPECT_EQ(count(Diamonds), diamonds - 16);
        // The wish has to bring a piece that she lacks. When no offer is one, piece stays 0 and
        // the check for its icon fails.
        int piece = 0;
        for (const ItemBase* part : parts())
            if (part->count == 0 && offers().contains(part->id)) piece = part->id;
        ASSERT_TRUE(showsIn(good(piece), "wish_icon"));
        buy(piece);
        // The last piece makes the wish come true, and that is tapped through below instead of by
        // takeGoods().
        if (bought == 2) break;
        takeGoods();
        if (bought == 1) continue;
        player.takePicture("event-shops-recycle");
        comeAgain();
        visit(Recycling);
        EXPECT_EQ(offers().at(piece).limitTimes, 1);
        tap("sat_layer");
        EXPECT_EQ(player.read("outfit_collection_label"), "1/3");
        player.takePicture("event-shops-wish");
        closePopups();
    }
    for (int taps = 0; taps < 5 && !player.find("button_40168"); ++taps) {
        player.tap(Vec2{10, 10});
        player.wait(1.2);
    }
    player.takePicture("event-shops-wish-true");
    tap("button_40168");
    player.wait(1);
    wishFor(Lilac);
    EXPECT_TRUE(showsIn("outfit_2201", "sat_icon"));
    expectBooksBalance();
}

TEST_F(BagShops, AWishWhoseAnswerIsLostIsToldBeforeAnother)
{
    arrive({.day = 3});
    visit(Recycling);
    tap("unset_layer");
    loseNextReply("/itemRecycleLucky");
    wishFor(MintHoliday);
    player.wait(5);
    // The server has taken the first wish, though its answer was lost. The next try tells her so,
    // and MintHoliday is marked instead of Lilac.
    wishFor(Lilac);
    EXPECT_TRUE(says("7124051"));
    EXPECT_TRUE(showsIn("outfit_2202", "sat_icon"));
}

TEST_F(BagShops, AWishThatCameTrueElsewhereMakesRoomForTheNext)
{
    arrive({.day = 3});
    visit(Recycling);
    ActivityModel::getInstance()->sendSetRecycleShopLuckyOutfit(Recycling, MintHoliday);
    player.wait(1);
    EXPECT_EQ(player.read("sat_label"), "Your wish: 0/3");
    player.waitForScene<ActivityScene>()->showActivityView(Market);
    for (const ItemBase* part : ItemDataManager::getInstance()->getOutfitById(MintHoliday)->parts) {
        // The pieces are given on the server and the client alike, so that both agree. On its
        // return the page has to find by itself that the wish is complete.
        onServer([this, id = part->id](outside::Player& known) { known.change(id, 1, now()); });
        ItemDataManager::getInstance()->changeItemCount(part->id, 1);
    }
    player.waitForScene<ActivityScene>()->showActivityView(Recycling);
    player.wait(1);
    tap("button_40168");
    player.wait(1);

    passTime(365 * Day);
    tapIn("outfit_2201", "unset_icon");
    EXPECT_TRUE(says("2412")) << "the event has ended meanwhile";
}

} // namespace
