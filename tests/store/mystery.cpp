/*
 * Plays the mystery store on its screen against a game server that the tests can change: buying
 * offers, getting new ones for Diamonds or a video, and letting their time run out. `visit`
 * prepares the server's record and opens the page; the tests then tap, move the clock, or have
 * replies lost or refused. Afterwards they compare the game's own shop data and item counts with
 * what the server should have booked. The price rule is also checked alone, without a screen.
 */
#include "tests/store/Shopping.h"

#include "Classes/game/scene/store/StoreMenus.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/layouts/QzLayerJson.h"
#include "outside/server/Rules.h"
#include "outside/server/shops/Store.h"

using ItemId::Gold, ItemId::Diamonds;

class Mystery : public Shopping {
protected:
    static constexpr int Scraps = 2203, Trousers = 2205; // offers

    // With offers that stay for so many seconds more.
    void visit(int seconds, int day = 0)
    {
        arrive({.items = {{Gold, 5000}, {Diamonds, 50}}, .day = day});
        // The record must be written before the store is entered, so that the page opens with
        // these six offers and this end.
        onServer([&](outside::Player& known) {
            auto& shop = known.state<outside::StoreRecord>();
            shop.offers = {2201, 2202, Scraps, Trousers, 2207, 2208};
            shop.offersUntil = now() + seconds;
        });
        ASSERT_TRUE(enterStore());
        goTo(DressStoreType::Mystery);
    }
    // The game's own copy, as against the StoreRecord on the server. After a lost reply the two
    // can differ until the game asks again.
    static MysteryShopData& shop() { return GameManager::getInstance()->mysteryShopData; }
};

TEST_F(Mystery, OffersCostWhatTheyShow)
{
    visit(3600);
    select(Trousers);
    EXPECT_TRUE(player.sees("1692")) << "85 percent of 1990, and the half goes up";
    player.takePicture("store-mystery");
    askFor(Trousers);
    expectCountsOnce("/mysbuy", [this] { tap("button_002"); });
    closePopups();
    EXPECT_EQ(count(Gold), 5000 - 1692);
    EXPECT_TRUE(showsIn(good(Trousers), "item_owned_icon"));

    select(Scraps);
    EXPECT_FALSE(player.sees("Cotton")) << "nothing of the trousers stays on the panel";
    buy(Scraps);
    buy(Scraps);
    EXPECT_EQ(count(CrownFragment), 20);
    EXPECT_EQ(count(Diamonds), 50 - 2 * 13);

    askFor(2208);
    tap("button_002");
    // The three are one purchase of the trousers and two of the scraps. Agreeing to 2208 adds
    // none, because the price is checked before anything is sent.
    EXPECT_EQ(sent("/mysbuy"), 3u) << "that one is too dear";
    expectBooksStayBalanced();
}

TEST_F(Mystery, AnEventHasDiscountsOfItsOwn)
{
    visit(3600, 22);
    EXPECT_TRUE(showsIn(good(Trousers), "limit_sale_discount_bg"));
    buy(Trousers);
    // On day 22 the event's discount replaces the usual one: 60 percent of 1990 is 1194, not 1692.
    EXPECT_EQ(count(Gold), 5000 - 1194);
    expectBooksBalance();
}

TEST_F(Mystery, DiamondsAndVideosBringNewOffers)
{
    visit(3600);
    // An hour is one full stretch of forty minutes and a started second one, so 2 Diamonds. Fresh
    // offers last four hours, which makes six stretches and the 6 below.
    EXPECT_EQ(player.read("mysteryshop_price_label"), "2");
    expectCountsOnce(
        "/refreshmys", [this] { tap("mysteryshop_offers_button"); }, [this] { tap("button_001"); });
    EXPECT_EQ(count(Diamonds), 48);
    EXPECT_EQ(player.read("mysteryshop_price_label"), "6");

    const int before = shop().nextRefreshTime;
    player.wait(1);
    tap("mysteryshop_advert_button");
    ASSERT_TRUE(player.waitUntil([] { return shop().adsRefreshTimes == 4; }));
    // A video brings new offers too, but takes 1800 seconds off the time that was left instead of
    // starting four hours anew. The tolerance covers the seconds that the steps themselves take.
    EXPECT_NEAR(shop().nextRefreshTime, before - 1800, 10);
    player.wait(20);
    // 14400 - 1800 seconds are 3h 30min, and the waits since then have taken it just below that.
    EXPECT_EQ(player.read("mysteryshop_newoffers_time_label"), "3h 29min");
    EXPECT_TRUE(player.find(good(shop().itemIds.front())));
    expectBooksStayBalanced();
}

TEST_F(Mystery, HasteDoesntReplaceOffersThatSheHasHardlySeen)
{
    visit(3600);
    expectNoHasteAfterSlowAnswer("mysteryshop_offers_button", "/refreshmys");
    // However hurried the taps, only one refresh is paid: 50 - 2.
    EXPECT_EQ(count(Diamonds), 48);
}

TEST_F(Mystery, AnotherTryAfterTheFirstHasComeIsNeitherSentNorPaidFor)
{
    visit(3600);
    loseNextReply("/refreshmys");
    tap("mysteryshop_offers_button");
    ASSERT_TRUE(player.waitFor("button_001"));
    // This unrelated request makes the game learn what became of the lost refresh while the popup
    // with the second try is still open. The 2 Diamonds are therefore gone before `button_001` is
    // tapped, and that tap must find nothing left to send.
    NetworkDataHelper::getOnetimeReward(0, {}); // begins with the question
    player.wait(1);
    EXPECT_EQ(count(Diamonds), 48);
    const auto before = sent("/refreshmys");
    tap("button_001");
    player.wait(1);
    EXPECT_EQ(sent("/refreshmys"), before);
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    expectBooksBalance();
}

TEST_F(Mystery, WhenTheTimeIsUpSheCantAgreeToAnOfferThatHasGone)
{
    visit(60);
    askFor(Trousers);
    // The question about the trousers is still open when the 60 seconds run out. The refresh has
    // to close it, or she could agree to an offer that is no longer there.
    passTime(80);
    player.wait(2);
    EXPECT_EQ(sent("/refreshmys"), 2u);
    EXPECT_FALSE(player.find("button_002"));
    EXPECT_GT(shop().getNextRefrshCD(), 4 * 3600 - 5);
    // A refresh because the time is up is free, unlike one from the button.
    EXPECT_EQ(count(Diamonds), 50);
}

TEST_F(Mystery, NewOffersAlsoComeWhenTheirTimeIsUpBeforeALostPurchaseIsKnown)
{
    visit(60);
    loseNextReply("/mysbuy");
    buy(Trousers);
    // The purchase is still unsettled when the offers end. Both must come out right: the trousers
    // are paid once, and the new offers arrive with nearly their full four hours.
    passTime(80);
    player.wait(2);
    EXPECT_EQ(count(Gold), 5000 - 1692);
    EXPECT_GT(shop().getNextRefrshCD(), 4 * 3600 - 10);
}

// Of the paid refresh she hears nothing, and closes the popup that offers another try.
TEST_F(Mystery, AfterALostReplyTheShopGoesOnWhenSheThinksThatItsTimeHasCome)
{
    for (const bool turnsDay : {false, true}) {
        visit(3600, turnsDay ? 1 : 0);
        // Stops ten minutes before the day changes, so that the 3700 seconds passed below reach
        // 3100 seconds into the next day.
        if (turnsDay) passTime(outside::secondsToNextDay(now()) - 600);
        // Moving the clock may have used up the offers' hour, so server and game both get the same
        // new end. Otherwise a free refresh could come before the paid one.
        onServer([&](outside::Player& known) { known.state<outside::StoreRecord>().offersUntil = now() + 3600; });
        shop().nextRefreshTime = static_cast<int>(now()) + 3600;
        player.wait(1.1);
        loseNextReply("/refreshmys");
        tap("mysteryshop_offers_button");
        closePopups();
        goTo(DressStoreType::Boutique);
        passTime(3700);
        goTo(DressStoreType::Mystery);
        // The paid offers would have 14400 - 3700 = 10700 seconds left, well over this limit. The
        // old ones, with their single hour, would have run out.
        EXPECT_GT(shop().getNextRefrshCD(), 2 * 3600);
        onServer([](outside::Player& known) {
            EXPECT_EQ(shop().itemIds, known.state<outside::StoreRecord>().offers);
            EXPECT_EQ(known.count(Diamonds), 48) << "paid once";
        });
        expectBooksBalance();
    }
}

TEST_F(Mystery, ARefusedFreeRefreshWaitsForTheNextVisit)
{
    visit(60);
    // More refusals are prepared than get used: after five seconds the count is still two, so the
    // timer doesn't keep asking. Leaving the page and coming back is what starts the next request.
    refuseNext("/refreshmys", 3);
    passTime(80);
    player.wait(5);
    EXPECT_EQ(sent("/refreshmys"), 2u);

    goTo(DressStoreType::Boutique);
    servers.game.listener().addFault({.path = "/refreshmys", .without = "/data/ref_ids"});
    goTo(DressStoreType::Mystery);
    EXPECT_GT(shop().getNextRefrshCD(), 0) << "she asks again what a reply without offers was";
    EXPECT_TRUE(player.find(good(shop().itemIds.front())));
}

TEST(MysteryPrice, IsADiamondForEachStartedFortyMinutes)
{
    // The first ten seconds are free, and each started 2400 after them costs one: 2410 still gives
    // 1, 2411 gives 2, and 14410 gives exactly 6. A countdown below zero costs nothing.
    for (const auto& [countdown, price] : {std::pair(-1, 0), {10, 0}, {11, 1}, {2410, 1}, {2411, 2}, {14410, 6}})
        EXPECT_EQ(MysteryStore::getNextMysteryRefreshPrice(countdown), price) << countdown;
}

TEST_F(Mystery, TheCompactListsShowTheSameGoods)
{
    visit(3600, 22);
    QzLayerJson* designs = QzLayerJson::create("game/json/UI/System/shop/store_menus.json");
    ASSERT_TRUE(designs);
    auto* sheet = engine::create<ColorLayer>(Color4(255, 246, 238, 255));
    PBase::getInstance()->addChild(sheet, 100);
    QzLayer* design = designs->getSubLayer("item_layer");
    auto* goods = StoreMenu::create(Gold, SideDressType::Featured, {30, 900, 700, 440}, design);
    auto* offers = StoreMysteryShopMenu::create({30, 450, 700, 440}, designs->getSubLayer("mysteryshop_item_layer"));
    auto* table = StoreScrollMenu::create({30, 0, 700, 440}, design);
    for (Node* list : std::initializer_list<Node*>{goods, offers, table}) sheet->addChild(list);
    using Good = ShopConfigHelper::MenuItem;
    // The second number of a Good is the level that locks it: 201 is shown as "2-1", while 0 means
    // no lock. The last argument selects by position, here Lilac.
    table->setItems({{.record = Good{Lilac, 0}, .value = Gold}, {.record = Good{352201, 201}, .value = Gold}}, 0);
    table->playEnterAni();
    goods->setSelectMenuItem(1);
    player.wait(1);
    player.takePicture("store-compact-lists");

    EXPECT_TRUE(goods->getMenuItemById(Mint));
    EXPECT_FALSE(goods->getMenuItemById(Basket));
    EXPECT_EQ(table->getSelectedItem(), table->getMenuItemById(Lilac));
    EXPECT_FALSE(table->isAnimating());
    EXPECT_TRUE(player.sees("2-1"));
    const auto priceShown = [&] {
        return offers->getMenuItemById(340007)
            ->findByName("mysteryshop_item_price_label")
            ->userObjectAs<Label>()
            ->text();
    };
    // 1194 is the event's price and 1692 the usual one, so the reload can be seen on the label.
    EXPECT_EQ(priceShown(), "1194");
    offers->reloadAllDisPrice();
    EXPECT_EQ(priceShown(), "1692");
}
