// Real money, and all that can go wrong between paying and receiving.
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "engine/core/Background.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Touch.h"
#include "framework/bridge/QzUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "outside/server/Rules.h"
#include "tests/purchases/Shopper.h"

namespace {

constexpr const char* Report = "/cashbuyreport";
constexpr int Channel = 126;

// pay() and tell() split a purchase in two: the first only leaves an order in the store, the
// second raises the store's report of it to the game. A test can thus leave a payment unheard,
// tell of it late or tell of it twice.
class Money : public Shopper {
protected:
    // Paid, while the game hears nothing of it.
    outside::Store::Purchase pay(const std::string& product, int account = 0)
    {
        // An account of 0 stands for the player now logged in. The tag ties the order to one
        // account, so another player's code makes an order that isn't hers.
        return android.store().buy(product, outside::StoreReceipt::accountTagOf(account ? account : code));
    }
    void tell(const outside::Store::Purchase& purchase) { android.raise(android.report(purchase, false)); }
    // The launch asks for open orders before anybody is logged in.
    void startAnew()
    {
        // The order matters. Requests under way still meet the test's faults during the wait, the
        // faults go before she logs in again, and reports are counted only after that, so a late
        // one isn't blamed on the check below.
        PBase::logout();
        player.wait(0.5); // what was on its way still reaches the server
        servers.game.listener().clearFaults();
        const std::size_t before = sent(Report);
        QzUtils::checkIapPurchaseFinish();
        player.wait(0.5);
        EXPECT_EQ(sent(Report), before);
        comeAgain(true);
        player.wait(1);
    }
    // Takes the sum of what was delivered so far, not the last delivery: after 60 and then 300 the
    // argument is 360, and she must hold 1360. A test that expects an order to stay open has to
    // compare the counts itself.
    void expectDelivered(int diamonds)
    {
        player.wait(1);
        EXPECT_EQ(count(Diamonds), 1000 + diamonds);
        EXPECT_EQ(openOrders(), 0);
        expectBooksBalance();
    }
};

class MoneyOnChannel : public Money, public testing::WithParamInterface<const char*> {
protected:
    MoneyOnChannel()
    {
        // The answer has to stand before the game first asks, and a name kept from an earlier test
        // has to go, or the parameter would have no effect.
        android.setAnswer(Channel, GetParam());
        forgetChannel();
    }
    ~MoneyOnChannel() override { forgetChannel(); }
    // The game asks once in the life of its process.
    static void forgetChannel() { const_cast<std::string&>(QzUtils::getOrvelChannel()).clear(); }
};

TEST_P(MoneyOnChannel, BuysAnOfferAndAPackage)
{
    arriveRich();
    enterStore();
    player.tap("offer_102");
    takeGoods();
    expectDelivered(320);
    EXPECT_EQ(tracked("pay"), 1);

    tap("tab_sale_layer");
    tap("junior_tab_layer");
    tapPackage(Trunk);
    EXPECT_TRUE(player.sees("$9.99"));
    player.takePicture("purchases-trunk");
    tap("sale_iap_button");
    takeGoods();
    expectDelivered(620);
    EXPECT_EQ(count(342402), 1);
    EXPECT_TRUE(player.find("sold_out"));
    expectAllIsBooked();
}
INSTANTIATE_TEST_SUITE_P(, MoneyOnChannel, testing::Values("GOOGLE_PLAY", "AMAZON", "NOWGG"));

TEST_F(Money, WhatWasPaidBeforeTheGameEndedComesWithTheNextStart)
{
    arriveRich();
    pay("diamonds_60");
    startAnew();
    EXPECT_TRUE(says("913000"));
    player.takePicture("purchases-delivery");
    tap("button_001");
    takeGoods();
    expectDelivered(60);
}

TEST_F(Money, WhatWasGrantedBeforeTheGameEndedIsNotGrantedAgain)
{
    arriveRich();
    // The server handles the report and only its reply is lost, so the diamonds are granted while
    // the order is still open in the store.
    servers.game.listener().addFault({.path = Report, .times = -1, .dropAfter = true});
    tell(pay("diamonds_60"));
    ASSERT_TRUE(player.waitUntil([this] { return sent(Report) > 0; }));
    startAnew();
    EXPECT_TRUE(says("1217"));
    expectDelivered(60);

    android.react(Finish, {}); // the phone never hears of the end
    tell(pay("trunk_small"));
    player.wait(1);
    // 1000, 60 and 300: the goods are booked though the order can't be closed. The next start
    // meets it again and must close it without adding another 300.
    EXPECT_EQ(count(Diamonds), 1360);
    EXPECT_EQ(openOrders(), 1);
    startAnew();
    expectDelivered(360);
}

TEST_F(Money, LostReportsAndRepliesAreMadeUpFor)
{
    arriveRich();
    enterStore();
    int diamonds = 0;
    for (const bool isReplyLost : {false, true})
        for (const int times : {1, 3}) {
            SCOPED_TRACE(std::to_string(times) + (isReplyLost ? " replies" : " reports"));
            // The report or its reply is lost, once or three times. One loss is made up for within
            // the purchase. Three end it with an error and an open order, and by then the fault is
            // used up, so the restore below gets through.
            servers.game.listener().addFault(
                {.path = Report, .times = times, .dropBefore = !isReplyLost, .dropAfter = isReplyLost});
            tapOffer(Thimble);
            if (times == 3) {
                EXPECT_TRUE(says("400001"));
                EXPECT_TRUE(says("7124050"));
                player.takePicture("purchases-unreported");
                // This holds for lost replies too, where the server has granted the diamonds
                // already: the game adds them only when an answer reaches it.
                EXPECT_EQ(count(Diamonds), 1000 + diamonds);
                EXPECT_EQ(openOrders(), 1);
                IapManager::restorePurchases();
            }
            takeGoods();
            expectDelivered(diamonds += 60);
        }
}

// She taps because it hasn't come, and not to pay twice.
TEST_F(Money, ATapOnWhatWasPaidButCouldntBeReportedBringsIt)
{
    arriveRich();
    enterStore();
    const auto loseReplies = [this] {
        servers.game.listener().addFault({.path = Report, .times = 3, .dropAfter = true});
    };
    loseReplies();
    tapOffer(Thimble);
    EXPECT_TRUE(says("7124050"));
    player.wait(1);
    // The server has booked the first payment, so this tap must fetch its goods instead of opening
    // a second payment. The count at the end proves it: four taps on two products, two payments.
    tapOffer(Thimble);
    takeGoods();
    expectDelivered(60);

    tap("tab_sale_layer");
    tap("junior_tab_layer");
    tapPackage(Trunk);
    loseReplies();
    tap("sale_iap_button");
    EXPECT_TRUE(says("7124050"));
    player.wait(1);
    tap("sale_iap_button");
    takeGoods();
    expectDelivered(360);
    EXPECT_EQ(android.count(Pay), 2);
}

TEST_F(Money, AnUnknownRefusalDoesntBarTheSameOffer)
{
    arriveRich();
    enterStore();
    // Here answers do arrive, but they refuse. The order stays open, yet unlike an order with lost
    // replies it doesn't catch the next tap, which pays anew.
    servers.game.listener().addFault({.path = Report, .times = 3, .rt = 77});
    tapOffer(Thimble);
    EXPECT_TRUE(says("7124050"));
    player.wait(1);
    tapOffer(Thimble);
    takeGoods();
    EXPECT_EQ(android.count(Pay), 2);
    EXPECT_EQ(count(Diamonds), 1060);
    EXPECT_EQ(openOrders(), 1);

    startAnew();
    EXPECT_TRUE(says("913000"));
    tap("button_001");
    takeGoods();
    expectDelivered(120);
}

TEST_F(Money, ATapOnWhatIsBeingFetchedWaitsForIt)
{
    arriveRich();
    enterStore();
    const Vec2 offer = Player::middleOf(player.waitFor("offer_101"));
    servers.game.listener().addFault({.path = Report, .hold = true});
    pay("diamonds_60");
    IapManager::restorePurchases();
    player.stepOn(3);
    // The tap must fall between the arrival of the report and its reply, so the test waits until
    // the server has the report and then sends the touch by hand.
    ASSERT_TRUE(servers.journal.wait(Report, 1));
    Input::get().touchBegan(0, offer);
    player.stepOn(3);
    Input::get().touchEnded(0, offer);
    player.stepOn(30);
    EXPECT_TRUE(PBase::getInstance()->isCovered());
    servers.game.listener().release();
    takeGoods();
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    expectDelivered(60);
    // pay() goes to the store directly and isn't counted, so 0 means that the tap asked for no
    // payment of its own.
    EXPECT_EQ(android.count(Pay), 0);
}

TEST_F(Money, NothingElseIsTappedWhileWhatWasPaidIsOnItsWay)
{
    arriveRich();
    enterStore();
    tapUnanswered("offer_101", Report);
    player.stepOn(30);
    EXPECT_TRUE(PBase::getInstance()->isCovered());
    player.takePicture("purchases-on-its-way");
    servers.game.listener().release();
    takeGoods();
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    expectDelivered(60);
}

// The save is read again at the turn of the day, and knows nothing of her payment or has it already.
TEST_F(Money, APaymentThatCrossesASaveIsCountedOnce)
{
    for (const std::string late : {"/getsave", Report}) {
        SCOPED_TRACE(late);
        arriveRich();
        const std::size_t saves = sent("/getsave"), before = sent(late);
        servers.game.listener().addFault({.path = late, .hold = true});
        Background::setHeld([&] { return sent(late) > before ? 1 : 0; });
        // When the report is the late one, it must be under way before the save is read. When the
        // save is, the payment comes only after the save has been asked for, below.
        if (late == Report) tell(pay("diamonds_60"));
        NetworkDataHelper::lbAddLogLimitReq(0, {});
        Clock::advance(static_cast<double>(outside::secondsToNextDay(now()) + 1));
        EXPECT_TRUE(player.waitUntil([&] { return sent("/getsave") > saves; }, 10));
        player.wait(1);
        if (late != Report) tell(pay("diamonds_60"));
        player.wait(1);
        // Shows that the held request did go out; otherwise nothing would have crossed.
        EXPECT_GT(sent(late), before);
        Background::setHeld({});
        servers.game.listener().release();
        tap("button_001");
        takeGoods();
        player.wait(2);
        expectDelivered(60);
    }
}

// The save may also be read again while she plays, when an answer comes after the turn of the day.
TEST_F(Money, WhatTheSaveHasBroughtIsNotBookedAgain)
{
    arriveRich();
    enterStore();
    servers.game.listener().addFault({.path = Report, .times = 3, .dropAfter = true});
    tapOffer(Thimble);
    EXPECT_TRUE(says("7124050"));
    EXPECT_EQ(count(Diamonds), 1000);
    NetworkDataHelper::lbAddLogLimitReq(0, {});
    passTime(outside::secondsToNextDay(now()) + 1);
    player.wait(2);
    // The save carries the 60 that the lost replies kept from her. The order is still open, so the
    // map reports it once more, and that must not add a second 60.
    EXPECT_EQ(count(Diamonds), 1060);
    tap("back_button");
    EXPECT_TRUE(says("1217"));
    expectDelivered(60);
}

TEST_F(Money, WhatCouldntBeReportedComesWithTheMap)
{
    arriveRich();
    enterStore();
    // The server has not seen this report, so on the map the goods are granted as new, with
    // message 913000 and not 1217 as when the server had booked them.
    servers.game.listener().addFault({.path = Report, .times = 3, .dropBefore = true});
    tapOffer(Thimble);
    EXPECT_TRUE(says("7124050"));
    tap("back_button");
    EXPECT_TRUE(says("913000"));
    tap("button_001");
    takeGoods();
    expectDelivered(60);
}

TEST_F(Money, EachOrderCountsOnceHoweverThePhoneTellsOfIt)
{
    arriveRich();
    enterStore();
    android.react(Pay, {});
    tapOffer(NeedleCase); // what she tapped last says nothing about other orders
    const auto first = pay("diamonds_60"), second = pay("trunk_small");
    // Three tellings, two orders: the repeated one is dropped before it is sent, hence two
    // reports.
    for (const auto& order : {first, first, second}) tell(order);
    expectDelivered(360);
    EXPECT_EQ(sent(Report), 2u);
    closePopups();

    // Once the order is closed the game does report it again, and the server knows it as booked.
    // This is the third report; the incomplete result after it adds none.
    tell(first);
    EXPECT_TRUE(says("1217"));
    android.raise({Pay, "diamonds_60|||order"});
    expectDelivered(360);
    EXPECT_EQ(sent(Report), 3u) << "half a result isn't reported";
}

TEST_F(Money, AReplyBetweenTwoScenesIsBookedAndShownInTheNext)
{
    arriveRich();
    // A bare scene leaves PBase without an instance, so the booking can't lean on a scene that
    // shows it. The message has to be kept until the next one opens.
    Director::get().replaceScene(create<Scene>());
    player.step(2);
    ASSERT_FALSE(PBase::getInstance());
    tell(pay("card_tea"));
    expectDelivered(30);
    SceneManager::getInstance()->showTopEntryScene(false);
    EXPECT_TRUE(says("913000"));
}

TEST_F(Money, WhatComesWhileSheIsAtSomethingElseShowsThereAtOnce)
{
    arriveRich();
    tap("task_button");
    tap("daily_task_tab_layer");
    EXPECT_FALSE(player.sees("Tea Club Card"));
    tell(pay("card_tea"));
    EXPECT_TRUE(player.seesSoon("Tea Club Card", 2)) << "its first present waits there";
}

TEST_F(Money, WhatComesDuringADrawLeavesItsCardsInReach)
{
    arriveRich();
    ASSERT_TRUE(go("lottery_button", GameNumber::Lottery));
    tap("draw_button");
    tell(pay("diamonds_60"));
    ASSERT_TRUE(says("913000"));
    player.wait(3);
    tap("button_001");
    for (int i = 0; i < 6 && !player.sees("Draw once"); ++i) {
        player.tap(Vec2{12, 20});
        player.wait(1.5);
    }
    EXPECT_TRUE(player.sees("Draw once")) << "each card can be tapped away";
    closePopups();

    tap("draw10_button");
    tap("button_002");
    ASSERT_TRUE(player.waitFor("skip_button"));
    for (const char* package : {"trunk_small", "card_tea"}) tell(pay(package));
    player.wait(3);
    for (int i = 0; i < 2; ++i) tap("button_001");
    ASSERT_TRUE(player.find("skip_button"));
    EXPECT_FALSE(player.sees("It's yours!")) << "one after the other";
    tap("skip_button");
    player.wait(2);
    player.tap(Vec2{12, 20}); // the summary
    EXPECT_TRUE(player.seesSoon("It's yours!", 3));
    closePopups();
    expectAllIsBooked();
}

TEST_F(Money, ACancelledPaymentChangesNothingAndTheNextTryAsksFirst)
{
    arriveRich();
    enterPackages("junior");
    tapPackage(Trunk);
    // One empty reaction leaves one payment without a result; the next payment is answered as
    // usual.
    android.react(Pay, {});
    const Vec2 button = Player::middleOf(player.find("sale_iap_button"));
    player.tap(button);
    player.wait(0.3);
    player.tap(button);
    expectDelivered(0);
    EXPECT_EQ(sent("/preparecashbuy"), 1u);

    tap("sale_iap_button");
    EXPECT_TRUE(says("911137"));
    EXPECT_EQ(android.count(Pay), 1);
    player.takePicture("purchases-again");
    tap("button_002");
    takeGoods();
    expectDelivered(300);
}

TEST_F(Money, WhetherToPayAgainIsNoQuestionOnceThePaymentHasCome)
{
    arriveRich();
    enterPackages("daily");
    tapPackage(TeaCard);
    android.react(Pay, {}); // the store waits for her bank
    tap("sale_iap_button", 1.5);
    tap("sale_iap_button");
    ASSERT_TRUE(says("911137"));
    tell(pay("card_tea"));
    expectDelivered(30);
    EXPECT_FALSE(player.sees("Buy it again?"));
}

TEST_F(Money, APreparationThatIsAnsweredLateAsksForNoMoney)
{
    arriveRich();
    enterPackages("junior");
    tapPackage(Trunk);
    // She has left for another package by the time the preparation is settled, and an answer for
    // the trunk must not open a payment there.
    loseNextReply("/preparecashbuy");
    tap("sale_iap_button");
    closePopups();
    tap("limit_tab_layer");
    tapPackage(MorningBasket);
    player.wait(1);
    EXPECT_EQ(android.count(Pay), 0);
    expectDelivered(0);
}

TEST_F(Money, AnOrderWaitsForTheAccountThatPaidIt)
{
    arriveRich();
    const int payer = code;
    arriveRich();
    pay("diamonds_60", payer);
    IapManager::restorePurchases();
    EXPECT_FALSE(says("400002")) << "it is nothing of hers";
    // The game does report it; it is the server that declines, and the order stays open without a
    // message.
    EXPECT_EQ(sent(Report), 1u);
    EXPECT_EQ(count(Diamonds), 1000);
    EXPECT_EQ(openOrders(), 1);

    // The other way round: hers waits while somebody else plays, and comes when she is logged in.
    pay("diamonds_320", code + 1);
    IapManager::restorePurchases();
    player.wait(1);
    EXPECT_EQ(count(Diamonds), 1000);
    // Accounts are numbered in sequence, so this arrival is the code + 1 that was paid for above.
    arriveRich();
    player.wait(1);
    EXPECT_EQ(count(Diamonds), 1320);
    // The order left is the payer's, who doesn't come back here, so expectDelivered() can't be
    // used.
    EXPECT_EQ(openOrders(), 1);
    expectBooksBalance();
}

} // namespace
