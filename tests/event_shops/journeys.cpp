/*
 * Plays through event pages as a customer: she taps buttons, and the tests check labels, item
 * counts and the requests the server has noted. Each test begins with arrive, which sets the day
 * and what she owns, and then visits an event. Where a purchase must last, comeAgain follows and
 * the page is opened once more, so that the result comes from what was kept and not from the old
 * page.
 */
#include "Classes/game/scene/store/DressStore.h"
#include "config/Settings.h"
#include "config/tables/Shops.h"
#include "outside/android/Android.h"
#include "tests/event_shops/Customer.h"
#include "tests/support/Tracked.h"

namespace {

class EventShops : public Customer {
protected:
    // The purchase starts on an event's page and leads into the money store, so a caller that
    // needs the event's page afterwards visits it again.
    void buyOffer(const std::string& storeButton, int offer)
    {
        tap(storeButton);
        ASSERT_TRUE(reaches(GameNumber::IapStore));
        tap("offer_" + std::to_string(offer));
        takeGoods();
    }
    void tapTier(int tier) { tapIn("tier_" + std::to_string(tier), "reward_icon"); }
};

TEST_F(EventShops, EveryPurchaseCountsForTheTiersButOnlyADearOneForTheGown)
{
    arrive({.day = 3});
    visit(Gown);
    player.takePicture("event-shops-gown");
    buyOffer("button_40063", 101);
    expectBooksBalance();

    visit(Loyal);
    EXPECT_EQ(player.read("recharge_times_label"), "Purchases so far: 1");
    player.takePicture("event-shops-loyal");
    // One purchase doesn't reach tier 1: its icon opens a view and sends no request. Tier 0 is
    // reached, and is claimed below.
    tapTier(1);
    EXPECT_TRUE(player.find("view_bg"));
    EXPECT_EQ(servers.journal.count("/rcvactivityreward"), 0u);
    closePopups();
    expectCountsOnce("/rcvactivityreward", [this] { tapTier(0); });
    takeRewards();
    EXPECT_EQ(count(313601), 1);
    EXPECT_EQ(player.read("collect_label"), "Collected: 2/7");

    visit(Gown);
    // The gown is claimed only after this second purchase, offer 102 instead of 101. It brings two
    // items, one of each.
    buyOffer("button_40063", 102);
    visit(Gown);
    tap("button_10052");
    takeRewards();
    EXPECT_EQ(count(323601), 1);
    EXPECT_EQ(count(383601), 1);
    expectBooksBalance();

    comeAgain();
    visit(Gown);
    EXPECT_TRUE(player.find("claimed_icon"));
}

TEST_F(EventShops, TheFirstParcelIsFreeAndTheNextHasItsPrice)
{
    // Her 100 diamonds show both prices: the first parcel leaves them at 100, the second takes 90
    // and leaves 10.
    arrive({.items = {{Diamonds, 100}}, .day = 3});
    Tracked tracked(servers.journal);
    visit(Parcels);
    tap("package_3602");
    tap("button_10105");
    tap("button_002");
    takeRewards();
    EXPECT_EQ(count(323603), 1);
    EXPECT_EQ(count(Diamonds), 100);

    tap("package_3601");
    player.takePicture("event-shops-parcels");
    expectCountsOnce("/activitychoose", [this] {
        tap("buy_btn_layer");
        player.takePicture("event-shops-parcel-question");
        tap("button_002");
    });
    takeRewards();
    EXPECT_EQ(count(323602), 1);
    EXPECT_EQ(count(Diamonds), 10);
    EXPECT_EQ(tracked.take({"freeSketchs"}),
              (Tracked::Events{"freeSketchs 0", "freeSketchs 1 3602", "freeSketchs 2 3601", "freeSketchs 2 3601"}))
        << "one for each try";
    expectBooksBalance();

    comeAgain();
    visit(Parcels);
    EXPECT_EQ(player.read("package_name_label"), "Mint Sorbet");
    // The two requests belong to the parcels she already has. This tap must buy nothing, so item
    // 333602 stays at 0.
    tap("buy_btn_layer");
    EXPECT_EQ(sent("/activitychoose"), 2u);
    EXPECT_EQ(count(333602), 0);

    // The third choice is written straight into the server's record, so she has to come again
    // before the client knows of it.
    onServer([](outside::Player& known) { known.packagesChosen[3603] = 2; });
    comeAgain();
    visit(Parcels);
    EXPECT_FALSE(player.find("package01_btn_choose"));
    player.takePicture("event-shops-parcels-all");
    tap("package_3602");
    EXPECT_EQ(player.read("package_name_label"), "Forget-Me-Not");
}

TEST_F(EventShops, TheBoutiquesSaleLeadsToTheBoutique)
{
    arrive({.day = 16}); // the Crown Shop has a sale, too
    visit(2201);
    tap("button_40090");
    // The cast gives null when another scene is shown, and the assertion then ends the test before
    // the pointer is used.
    const auto* store = dynamic_cast<DressStore*>(reaches(GameNumber::DressStore));
    ASSERT_TRUE(store);
    EXPECT_EQ(store->storeType(), DressStoreType::Boutique);
}

TEST_F(EventShops, ATokenShopThatIsLockedStaysShut)
{
    arrive({.cleared = 104, .day = 22});
    tables.set(std::vector<TokenshopSaleTemplate>{
        {.Key = "320002", .moneytype = ItemId::Trophies, .price = 1, .startime = 2030012111, .endtime = 336}});
    visit(2202);
    tap("button_40090");
    EXPECT_EQ(shown(), GameNumber::ActivityScene);
}

TEST_F(EventShops, EntryPagesLeadToTheStoreOrTheBrowser)
{
    arrive({.day = 22});
    // The last number is the store's type as an integer: 2202 must lead to type 3, and 2203 to
    // type 2.
    for (const auto& [event, button, shop] : {std::tuple{2202, "button_40090", 3}, {2203, "button_40057", 2}}) {
        visit(event);
        player.takePicture("event-shops-entry-" + std::to_string(event));
        tap(button);
        const auto* store = dynamic_cast<DressStore*>(reaches(GameNumber::DressStore));
        ASSERT_TRUE(store);
        EXPECT_EQ(static_cast<int>(store->storeType()), shop);
    }
    visit(TopUp);
    player.takePicture("event-shops-top-up");
    tap("event_jump_btn");
    // The name stays empty, uid is her account's code, and level is the count of the item
    // PlayerLevel.
    EXPECT_EQ(android.last(1).text, settings().addresses.topUp + "#/?name=&uid=" + std::to_string(code) +
                                        "&server=2&level=" + std::to_string(count(ItemId::PlayerLevel)));
}

} // namespace
