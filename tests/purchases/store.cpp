/*
 * Plays through the in-game store with simulated taps and checks what is on show, what is paid and
 * received, which requests go out and which events are tracked. A test arrives as a player, opens
 * the store through enterStore or enterPackages, taps an offer or package, confirms where asked
 * and takes the goods, with helpers inherited from Shopper. Balances are checked by arithmetic on
 * the starting stock, which after arriveRich is 1000 diamonds and 5000 gold. Where time is moved
 * on by passTime or nextDay, a wait often follows so that the screen can catch up.
 */
#include "Classes/common/lists/PagedList.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/purchases/IapStore.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "outside/server/shops/Purchases.h"
#include "tests/purchases/Shopper.h"
#include "tests/support/Tracked.h"

namespace {

// In seconds, the unit passTime is given and getCD is divided in.
constexpr int Hour = 3600, Day = 24 * Hour, Video = 51;

class PurchaseStore : public Shopper {
protected:
    using Shopper::Shopper;
    // The cast gives null while the current instance is no IapStore, and callers use the result
    // unchecked, so the store has to be open first.
    static IapStore* store() { return dynamic_cast<IapStore*>(PBase::getInstance()); }
    // Pages count from 0. The list is reached through the scroll node that carries it as its user
    // object, so this too needs the open store.
    int banner() { return player.find("top_scroll_rect")->userObjectAs<PagedList>()->page(); }
};

TEST_F(PurchaseStore, ShowsItsTabsAndComesBackOnTheOneSheLeft)
{
    arriveRich();
    enterStore();
    EXPECT_TRUE(player.sees("$0.99"));
    player.takePicture("purchases-diamonds");
    store()->updateEnterCommand(0);
    SceneManager::getInstance()->showTopEntryScene(false);
    player.wait(0.5);
    EXPECT_EQ(store()->tab(), IapStore::Diamond);

    tap("gold_add");
    EXPECT_EQ(store()->tab(), IapStore::Special);
    player.takePicture("purchases-supplies");
    tap("tab_sale_layer");
    EXPECT_TRUE(player.find("package_100002"));
    EXPECT_FALSE(player.find("package_100021")) << "it comes with its bargain";
    player.takePicture("purchases-outfits");
    for (const std::string tab : {"limit", "junior", "daily"}) {
        tap(tab + "_tab_layer");
        player.takePicture("purchases-" + tab);
    }
    tap("tab_diamond_layer");
    store()->showItemByGoldId(ItemId::Trophies);
    EXPECT_TRUE(player.find("package_102407"));
    // Called directly with an invented reward, so the picture of the list doesn't depend on a
    // purchase.
    store()->showIapRewardList(Thimble, {{Diamonds, 60}, {Gold, 5}}, 2999);
    player.wait(1);
    player.takePicture("purchases-reward");
}

TEST_F(PurchaseStore, ABonusOfDiamondsIsNamedOnceWhileTokensAreGivenAway)
{
    arrive({.day = 16});
    enterStore();
    EXPECT_EQ(readIn("offer_102", "item_bonus_label"), "20 more");
    EXPECT_FALSE(showsIn("offer_102", "event_token"));
    player.takePicture("purchases-diamonds-event");
}

TEST_F(PurchaseStore, HasASignForAPlayerWhoIsOfferedNoPackagesYet)
{
    arrive({.cleared = 0});
    enterStore();
    EXPECT_TRUE(player.find("shop_sign"));
    tap("tab_sale_layer");
    EXPECT_FALSE(player.find("package_100002"));
    EXPECT_TRUE(says("7124008"));
    player.takePicture("purchases-new-player");
}

TEST_F(PurchaseStore, AnOfferIsSoldUpToItsLimitAndAgainWhenItsTimeHasCome)
{
    arriveRich();
    enterStore("stamina_add");
    // One whole purchase: open the offer, confirm, collect. It is only for offers that can still
    // be bought, as a sold-out one shows no button_002.
    const auto buy = [this](int offer) {
        tapOffer(offer);
        tap("button_002");
        takeGoods();
    };
    for (int i = 0; i < 5; ++i) buy(TeaPot);
    // Five pots at 20 diamonds each take 1000 down to 900. That also uses up the limit, so the
    // next tap must not bring the confirm button.
    EXPECT_EQ(count(Diamonds), 900);
    tapOffer(TeaPot);
    EXPECT_FALSE(player.find("button_002"));
    expectBooksBalance();
    nextDay();
    player.wait(1);
    buy(TeaPot);
    // One more pot at 20 from 900 shows that the new day has really renewed the limit.
    EXPECT_EQ(count(Diamonds), 880);

    store()->showItemByGoldId(ItemId::ContestTickets);
    // The second round proves that the limit returns more than once. Two tickets at 900 gold cost
    // 1800 a period, which leaves 3200 after the first and 1400 after the second.
    for (int period = 1; period <= 2; ++period) {
        buy(Tickets);
        buy(Tickets);
        tapOffer(Tickets);
        EXPECT_FALSE(player.find("button_002"));
        EXPECT_EQ(count(Gold), 5000 - period * 1800);
        passTime(4 * Hour);
        player.wait(1);
    }
    expectAllIsBooked();
}

TEST_F(PurchaseStore, AVideoBringsGoldOnlyWithHerConsent)
{
    arriveRich();
    // Consent is withdrawn before the store opens, so the first tap on the offer must end in the
    // question and not in a video.
    GdprManager::getInstance()->setFunctionIsOpen(GdprFunction::Advertising, false);
    enterStore("gold_add");
    store()->showItemByGoldId(ItemId::Stamina);
    tapOffer(FilmGold);
    closePopups();
    EXPECT_EQ(android.count(Video), 0);

    tapOffer(FilmGold);
    // These three taps lead through the consent dialogs to acceptance. The later taps on the offer
    // go without them, since consent once given is kept.
    tap("fourth_1_btn");
    tap("third_2_btn");
    tap("third_accept_btn");
    takeGoods();
    EXPECT_EQ(count(Gold), 5300);
    EXPECT_TRUE(player.sees("Free: 2/3"));

    passTime(Hour);
    tapOffer(FilmGold);
    takeGoods();
    EXPECT_EQ(count(Gold), 5600);

    android.setAnswer(52, "");
    passTime(Hour);
    tapOffer(FilmGold);
    // The tally runs over the whole test: one video for each of the two rewards so far, and none
    // added by this third tap.
    EXPECT_EQ(android.count(Video), 2) << "none is ready";
    expectAllIsBooked();
}

TEST_F(PurchaseStore, TheFreePackageComesOnceADay)
{
    arriveRich();
    enterPackages("limit");
    tapPackage(MorningBasket);
    takeGoods();
    // The second tap on the sold-out package must stay within the client, so the number of
    // requests remains 1.
    tapPackage(MorningBasket);
    EXPECT_EQ(sent("/giftbuy"), 1u);
    EXPECT_TRUE(player.find("sold_out"));
    player.takePicture("purchases-sold-out");

    nextDay();
    player.wait(60);
    EXPECT_FALSE(player.find("sold_out"));
    EXPECT_TRUE(player.sees("Left for now: 1/1"));
    tapPackage(MorningBasket);
    takeGoods();
    // Two baskets, one on each day, at 100 gold apiece.
    EXPECT_EQ(count(Gold), 5200);
    expectAllIsBooked();
}

TEST_F(PurchaseStore, AnOpenDialogOffersAgainWhatWasSoldOutUntilTheNewDay)
{
    arriveRich();
    enterPackages("daily");
    for (int i = 0; i < 2; ++i) {
        tapPackage(TeaTime);
        tap("sale_iap_button");
        takeGoods();
    }
    tapPackage(TeaTime);
    // Reads the label anew at each call, because the dialog stays open while its text changes.
    const auto limit = [this] { return player.read("sale_weekly_label"); };
    // Position 0 means the text begins with these words. The rest depends on the hour, so it isn't
    // compared, only printed on failure.
    EXPECT_EQ(limit().find("Back in"), 0u) << limit();
    nextDay();
    player.wait(1);
    EXPECT_EQ(limit(), "Left for now: 2/2");
}

TEST_F(PurchaseStore, EachDialogSellsItsPackageAndSoDoesABanner)
{
    arriveRich();
    enterPackages("cloth");
    tapPackage(WisteriaAfternoon);
    player.takePicture("purchases-info");
    tap("content_322405");
    EXPECT_TRUE(player.find("item_detail"));
    closeByTapBeside();
    tap("sale_iap_button");
    takeGoods();
    EXPECT_EQ(count(322405), 1);
    // The dress costs 60 of 1000 diamonds. The jar bought next costs 1500 gold and brings 10
    // diamonds, hence the 950 from which the tickets are paid below.
    EXPECT_EQ(count(Diamonds), 940);

    tap("limit_tab_layer");
    tapPackage(ButtonJar);
    player.takePicture("purchases-item");
    tap("sale_iap_button");
    takeGoods();
    EXPECT_EQ(count(Gold), 3500);

    tapPackage(TwoTickets);
    tap("add_max_btn");
    EXPECT_EQ(player.read("set_count_label"), "5");
    player.takePicture("purchases-batch");
    // The count already stands at the limit of 5, so one more is refused with a message. Reducing
    // it then leaves 4 to buy.
    tap("add_btn");
    EXPECT_TRUE(says("1222"));
    tap("reduce_btn");
    tap("button_10024");
    takeGoods();
    EXPECT_EQ(count(ItemId::ContestTickets), 8);
    // Four packages at 8 diamonds cost 32 and leave 918. With two tickets in each that makes 8
    // tickets, and one of the five packages is left.
    EXPECT_EQ(count(Diamonds), 950 - 4 * 8);
    EXPECT_TRUE(player.sees("Left for now: 1/5"));

    // The banners move by themselves, so the wanted one is turned to first and then tapped through
    // the middle of the scroll area.
    turnTo("banner_102408", "top_scroll_rect");
    player.tap(middle("top_scroll_rect"));
    player.wait(1);
    player.takePicture("purchases-banner");
    tap("sale_iap_button");
    takeGoods();
    EXPECT_EQ(count(322402), 1);
    EXPECT_EQ(count(310006), 0) << "the figure only wore it";
    expectAllIsBooked();
}

TEST_F(PurchaseStore, AllPackagesOfOnePurchaseCountForTheWholeServer)
{
    arrive({.items = {{Diamonds, 500}}, .day = 7}); // when the lane collects for its bunting
    // Set on the client's own package data before the dialog opens. The count starts at 1 and two
    // taps on add_btn make it 3, so the message must name 3 * 6 = 18 and not the 6 of a single
    // package.
    IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(PurseOfTheLane)->contribution = 6;
    enterPackages("limit");
    tapPackage(PurseOfTheLane);
    tap("add_btn");
    tap("add_btn");
    tap("button_10024");
    EXPECT_TRUE(player.seesSoon("You've added 18 to everybody's goal!", 2));
}

TEST_F(PurchaseStore, AMonthlyCardIsProlongedWhileItRunsAndBeginsAnewAfterwards)
{
    arriveRich();
    // Rounded up by the + 1: a card bought a moment ago has slightly less than 30 days left, which
    // divides to 29 whole days.
    const auto daysLeft = [] { return GameManager::getInstance()->monthlyCardData.getCD(SeamstressCard) / Day + 1; };
    // isAsked says whether a question comes before the purchase, as it does while the card is
    // still running.
    const auto buy = [this](bool isAsked) {
        tapPackage(SeamstressCard);
        player.takePicture("purchases-card");
        tap("sale_iap_button");
        if (isAsked) tap("button_002");
        // An ASSERT needs a function that returns void, and a failure here leaves only this
        // lambda, not the whole test.
        ASSERT_TRUE(player.waitFor("item_detail", 5));
        tap("skip_button");
        EXPECT_FALSE(says("911020", 0)) << "she is looking at what it has brought";
        closeByTapBeside();
        EXPECT_TRUE(says("911020"));
        player.takePicture("purchases-card-ready");
        closePopups();
    };
    enterPackages("daily");
    buy(false);
    EXPECT_EQ(daysLeft(), 30);
    buy(true);
    EXPECT_EQ(daysLeft(), 60);
    expectBooksBalance();
    // Longer than the 60 days bought so far, so the card has run out. The next purchase must go
    // without the question and count from 30 again.
    passTime(70 * Day);
    comeAgain();
    enterPackages("daily");
    buy(false);
    EXPECT_EQ(daysLeft(), 30);
    EXPECT_EQ(count(Diamonds), 100);
    expectAllIsBooked();
}

TEST_F(PurchaseStore, SheIsAskedBeforeStaminaIsWastedAndLedToMoneyWhenItIsShort)
{
    arrive({.items = {{Diamonds, 20}}});
    // The limit is set relative to what she has, so just 49 more would fit whatever she starts
    // with. TeaTime brings more than that and sets off the warning.
    ItemDataManager::getInstance()->getItemById(ItemId::Stamina)->maxCount = count(ItemId::Stamina) + 49;
    enterPackages("daily");
    tapPackage(TeaTime);
    tap("sale_iap_button");
    EXPECT_TRUE(says("911126"));
    // Going on past the warning leads to the second obstacle, as 20 diamonds are too few. Going on
    // from there opens the diamond tab, and no purchase has been sent.
    tap("button_001");
    EXPECT_TRUE(says("912000"));
    tap("button_001");
    EXPECT_EQ(store()->tab(), IapStore::Diamond);
    EXPECT_FALSE(player.find("sale_iap_button"));
    EXPECT_EQ(sent("/giftbuy"), 0u);
}

TEST_F(PurchaseStore, WhatTheServerRefusesIsSaidAndCostsNothing)
{
    arriveRich();
    enterPackages("junior");
    tapPackage(WinnersShelf);
    // Changes the server's record behind the open dialog. The client still offers the button, so
    // the refusal has to come from the server's reply.
    onServer([](outside::Player& known) { known.items[Diamonds] = 79; });
    tap("sale_iap_button");
    EXPECT_TRUE(player.seesSoon(TextHelper::getItemNotEnoughFeedback(Diamonds), 2));
    onServer([](outside::Player& known) {
        known.items[Diamonds] = 1000;
        // Money is plentiful again, so the limit is now the one reason left to refuse. After that
        // an injected error code stands for a refusal of another kind.
        known.state<outside::Purchases>().packages[WinnersShelf] = {.count = 2};
    });
    tap("sale_iap_button");
    EXPECT_TRUE(says("1222"));
    servers.game.listener().addFault({.path = "/giftbuy", .rt = 5});
    tap("sale_iap_button");
    EXPECT_TRUE(says("1224"));
    // Still the full 1000 after three refusals, with nothing delivered.
    EXPECT_EQ(count(Diamonds), 1000);
    EXPECT_EQ(count(ItemId::Trophies), 0);
}

TEST_F(PurchaseStore, LostRepliesAndDoubleTapsCostNothing)
{
    arriveRich();
    enterStore("gold_add");
    // The fault has to be in place before the tap that it is meant to hit.
    servers.game.listener().addFault({.path = "/mallbuy", .dropBefore = true});
    tapOffer(Purse);
    tap("button_002");
    EXPECT_TRUE(says("400001")) << "she hears why nothing has come";
    expectCountsOnce("/mallbuy", [this] {
        tapOffer(Purse);
        tap("button_002");
    });
    takeGoods();
    tap("tab_sale_layer");
    tap("limit_tab_layer");
    tapPackage(PurseOfTheLane);
    expectCountsOnce("/giftbuy", [this] { tap("button_10024"); });
    takeGoods();

    tapPackage(PurseOfTheLane);
    // The position is taken once, before the first tap, because that tap may already remove the
    // button and a second search would find nothing.
    const Vec2 button = Player::middleOf(player.find("button_10024"));
    player.tap(button);
    player.tap(button);
    takeGoods();
    EXPECT_EQ(count(Diamonds), 1000 - 20 - 50 - 50);
    // One Purse gives 1200 gold for 20 diamonds, and the two purses of the lane give 3200 for 50
    // each. A third one from the double tap would show in both sums.
    EXPECT_EQ(count(Gold), 5000 + 1200 + 2 * 3200);
    expectAllIsBooked();
}

TEST_F(PurchaseStore, APackageThatClosesLeavesItsListWithoutCoveringAnotherTab)
{
    arriveRich();
    enterPackages("cloth");
    // The start lies near the change between these two hours, so either is accepted. Two days and
    // a minute later both lead to 4d 22h.
    EXPECT_TRUE(player.sees("Ends in 6d 22h") || player.sees("Ends in 6d 23h"));
    const auto timeOnBanner = [this] { return readIn("banner_102406", "ads_end_label"); };
    const std::string first = timeOnBanner();
    tapPackage(Winterberry);
    passTime(2 * Day);
    player.wait(60);
    EXPECT_NE(timeOnBanner(), first);
    EXPECT_TRUE(player.sees("Ends in 4d 22h"));
    EXPECT_FALSE(player.sees("Ends in 6d")) << "the dialog follows the time, too";
    EXPECT_TRUE(player.find("package_100021")) << "it has opened meanwhile";

    // With the two days before, this makes seven, more than the time the package had left. Its
    // dialog is still open, so the tap below tests a purchase that comes too late.
    passTime(5 * Day);
    player.wait(60);
    EXPECT_FALSE(player.find("banner_102406"));
    tap("sale_iap_button", 0.3);
    EXPECT_TRUE(says("1224"));
    closePopups();
    // The list was rebuilt while its tab was open. Going to the diamonds and back shows that its
    // packages are hidden with the tab and that the closed one doesn't return.
    tap("tab_diamond_layer");
    EXPECT_FALSE(player.find("package_100002"));
    tap("tab_sale_layer");
    EXPECT_TRUE(player.find("package_100002"));
    EXPECT_FALSE(player.find("package_102406"));
}

TEST_F(PurchaseStore, BannersSwingToAndFroAndRestAfterADrag)
{
    arriveRich();
    enterStore();
    std::vector<int> seen;
    for (int i = 0; i < 5; ++i) {
        // Slightly longer than the time between two moves. The surplus adds up to half a second
        // over five rounds, too little for an extra move.
        player.wait(15.1);
        seen.push_back(banner());
    }
    // Three banners, starting at 0, turn round at each end instead of jumping from the last to the
    // first.
    EXPECT_EQ(seen, (std::vector{1, 2, 1, 0, 1}));
    swipe("top_scroll_rect", -250);
    EXPECT_FALSE(player.find("sale_iap_button")) << "a drag is no tap";
    // The drag goes from page 1 to 2, the last one. There it must still rest after 17 seconds,
    // longer than the usual pause, and move back within the next 1.5.
    player.wait(17);
    EXPECT_EQ(banner(), 2);
    EXPECT_FALSE(player.find("next_button"));
    player.wait(1.5);
    EXPECT_EQ(banner(), 1);
    tap("prev_button");
    EXPECT_EQ(banner(), 0);
}

TEST_F(PurchaseStore, TimesAndLimitsAreSaidInTwoUnits)
{
    arriveRich();
    // At most two units are named, and smaller ones are dropped: 90060 is a day, an hour and a
    // minute, but reads "1d 1h". An even day has no "0h" after it.
    for (const auto& [seconds, text] :
         {std::pair(-1, ""), {59, "0h"}, {3660, "1h 1min"}, {86399, "23h 59min"}, {86400, "1d"}, {90060, "1d 1h"}})
        EXPECT_EQ(IapPackageItem::getCdToStr(seconds), text);
    IapGiftPackageItem& package = *IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(TwoTickets);
    // The waiting time counts only when nothing is left, so the 100 has no effect in the first
    // case. Unlike above, zero units are written out here, as in "1d 0h".
    for (const auto& [left, wait, text] :
         {std::tuple(2, 100, "Left for now: 2/5"), {0, 86400, "Back in 1d 0h"}, {0, 3599, "Back in 0h 59min"}}) {
        package.setBuyedCountDataByServer(left, wait);
        EXPECT_EQ(IapPackageItem::getLimitCountStr(package), text);
    }
}

class PurchaseStoreOnScreens : public PurchaseStore, public testing::WithParamInterface<std::pair<float, float>> {
protected:
    // GoogleTest sets the parameter before it constructs the fixture, so the screen size can
    // already be passed on here.
    PurchaseStoreOnScreens() : PurchaseStore({GetParam().first, GetParam().second}) {}
};

TEST_P(PurchaseStoreOnScreens, Fits)
{
    arriveRich();
    enterPackages("cloth");
    // The 720 wide screen gives the tall picture and the 1024 wide one the other, so the two runs
    // don't overwrite each other.
    player.takePicture(GetParam().first > 768 ? "purchases-wide" : "purchases-tall");
}
INSTANTIATE_TEST_SUITE_P(, PurchaseStoreOnScreens,
                         testing::Values(std::pair(720.f, 1600.f), std::pair(1024.f, 1366.f)));

TEST_F(PurchaseStore, ThePartnerHearsWhatIsBoughtAndWhatItCosts)
{
    arriveRich();
    Tracked tracked(servers.journal);
    tracked.take({});
    // Compares just the events named here that came since the last call, so each purchase is
    // checked apart from those before it.
    const auto expect = [&](const Tracked::Events& events) {
        const std::vector<std::string> names{"package", "$pay",      "ads",        "gotCoin",  "gotDiamond",
                                             "useCoin", "gotEnergy", "useDiamond", "gotTrophy"};
        player.wait(1);
        EXPECT_EQ(tracked.take(names), events);
    };
    enterStore();
    tapOffer(Thimble);
    takeGoods();
    expect({"package 0 3 - -", "$pay 60 1060 0.99.USD 1 101 1 0", "gotDiamond 60 1 1060 0"});

    tap("tab_special_layer");
    tapOffer(TeaPot);
    tap("button_002");
    takeGoods();
    expect({"gotEnergy 30 2", "useDiamond 20 2 0 20001"});
    tapOffer(FilmGold);
    takeGoods();
    expect({"ads 0 3 207 - -", "ads 0 5 207 - -", "gotCoin 300 10 5300 0", "ads 0 6 207 10001.300 -"});

    tap("tab_sale_layer");
    tap("junior_tab_layer");
    tapPackage(Trunk);
    tap("sale_iap_button");
    takeGoods();
    // The balances run on from step to step: 1060 diamonds less 20 for the pot plus 300 from the
    // trunk make 1340, and 5300 gold plus 3000 make 8300.
    expect({"package 1 - - 100004", "package 2 - - 100004", "$pay - 1340 4.99.USD 1 100004 0 0",
            "gotCoin 3000 15 8300 100004", "gotDiamond 300 13 1340 100004", "package 3 - - 100004"});
    tap("limit_tab_layer");
    tapPackage(ButtonJar);
    tap("sale_iap_button");
    takeGoods();
    expect({"package 1 - - 102405", "package 2 - - 102405", "gotDiamond 10 13 1350 102405", "useCoin 1500 6 0 10001",
            "package 3 - - 102405"});
}

} // namespace
