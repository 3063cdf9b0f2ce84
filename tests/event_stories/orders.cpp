/*
 * Takes an order through its life: drawn, filled with clothes put aside, started with a yes,
 * waited for, and then paid or given up. Most of the tests fix which order comes by rewriting rows
 * of the table, which has to happen before she arrives. A question or dialog can stay open while
 * the order gets ready, the day changes or the event ends, and its yes must not act on the new
 * state. The last test asks the server without a page and checks the same rules there.
 */
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityModel.h"
#include "tests/event_stories/Stories.h"
#include "tests/support/Wire.h"

namespace {

constexpr int OrderBook = 3444, Thread = 1002801;
constexpr int RoseDress = 320001, SailorDress = 320003, StrawHat = 390001, Pinafore = 320007, Nightwear = 320000;
constexpr char No[] = "button_001", Yes[] = "button_002";

class Orders : public StoryJourney {
protected:
    // Follows the model's pointer on each call, so it gives the order of the moment. It needs one
    // to be there, so the event has to be opened first.
    static const LimitOrderInfo& order() { return *ActivityModel::getInstance()->limitOrderInfo; }

    // The only free order: the second and third kind of clothes, with a gap before them.
    void offerRegatta(const std::string& first = "Sailor", const std::string& second = "Garden")
    {
        std::vector<LimitOrderTemplate> rows{LimitOrderTemplate::get(3404), LimitOrderTemplate::get(3405)};
        rows[0].Cloth1Num = 0;
        rows[0].Cloth2 = first, rows[0].Cloth2Star = 0, rows[0].Cloth2Num = 1;
        rows[0].Cloth3 = second, rows[0].Cloth3Star = 2, rows[0].Cloth3Num = 2;
        // The first row can't be drawn by paying and the second can't be drawn free. So the free
        // order is known beforehand, and an exchange surely brings the other row.
        rows[0].PaidWeight = rows[1].FreeWeight = 0;
        tables.set(rows);
    }
    void readLetter()
    {
        ASSERT_TRUE(player.waitFor("letter_layer"));
        // The first tap opens the envelope and the second puts the letter away. Each needs the
        // wait before it, as the letter is still moving.
        for (int taps = 0; taps < 2; ++taps) {
            player.wait(3);
            if (taps == 1) player.takePicture("stories-envelope");
            player.tap(Vec2{384, 700});
        }
        player.wait(3);
        EXPECT_FALSE(player.find("letter_layer"));
    }
    void add(int piece) { tapIn("piece_" + std::to_string(piece), "popup_object_add02_btn", 0.3); }
    // The gap in the row closes on the page: button 01 stands for Cloth2, which wants 1 piece, and
    // button 02 for Cloth3, which wants 2. exchange_btn keeps the choice, so each dialog has to
    // end with it.
    void putClothesAside()
    {
        tap("activity_items_add01_btn");
        add(SailorDress);
        tap("exchange_btn");
        tap("activity_items_add02_btn");
        add(RoseDress);
        add(RoseDress);
        tap("exchange_btn");
    }
    // A question and its yes.
    std::function<void()> agreeTo(const std::string& button)
    {
        // Returns the two taps as a function, so that expectCountsOnce() can run them itself. The
        // name is held as a copy, since the argument is gone by then. Callers that want the taps
        // at once add a second pair of brackets.
        return [this, button] {
            tap(button);
            player.tap(Yes);
        };
    }
};

TEST_F(Orders, AreFilledWaitedForAndPaid)
{
    offerRegatta();
    arrive({.items = {{SailorDress, 2}, {RoseDress, 4}, {StrawHat, 1}, {Thread, 5}, {ItemId::Diamonds, 0}}});
    openEvent(OrderBook);
    readLetter();
    EXPECT_EQ(player.read("activity_contribution_number_label"), "2");
    expectTip("start_btn", "401032");

    tap("activity_items_add02_btn");
    EXPECT_FALSE(player.find("piece_320003")) << "no garden piece";
    add(RoseDress);
    add(RoseDress);
    player.takePicture("stories-hand-in");
    // The order wants 2, so a third is refused although she owns 4.
    add(RoseDress);
    EXPECT_TRUE(player.sees(TextHelper::translateEntryById("600072")));
    EXPECT_EQ(readIn("piece_320001", "popup_object_number_label"), "2/4");
    tap("popup_close_icon", 4);
    EXPECT_EQ(player.read("activity_items_amount02_label"), "0/2") << "only the button keeps them";

    putClothesAside();
    player.takePicture("stories-order");
    expectCountsOnce("/receiveOrder", agreeTo("start_btn"));
    // The clothes leave her at the start, not at the end: 4 less 2. The order also takes 2 of her
    // 5 Thread.
    EXPECT_EQ(count(RoseDress), 2);
    EXPECT_EQ(count(Thread), 3);
    player.wait(1);
    EXPECT_FALSE(player.find("start_btn"));
    player.takePicture("stories-order-running");

    comeAgain();
    openEvent(OrderBook);
    player.wait(1);
    EXPECT_FALSE(player.find("letter_layer")) << "it comes once";
    // The order needs 180 minutes. The same button then collects, this time without a question,
    // and brings 30 Diamonds.
    passTime(180 * 60);
    player.wait(1);
    expectCountsOnce("/receiveOrder", [this] { player.tap("start_btn"); });
    takeRewards();
    player.wait(1);
    EXPECT_EQ(count(ItemId::Diamonds), 30);
    EXPECT_EQ(player.read("activity_contribution_number_label"), "1");

    // She has just enough left for a second order: 1 SailorDress, 2 RoseDress and 3 Thread. Giving
    // it up draws the next order but returns nothing.
    putClothesAside();
    agreeTo("start_btn")();
    player.wait(1);
    expectCountsOnce("/receiveOrder", agreeTo("off_icon"));
    player.wait(1);
    EXPECT_EQ(count(RoseDress), 0) << "nothing comes back";
    EXPECT_EQ(order().status, LimitOrderInfo::Drawn);
    expectBooksStayBalanced();
}

TEST_F(Orders, ClothesForYesterdaysOrderAreNotPutAsideForToday)
{
    offerRegatta();
    arrive({.items = {{RoseDress, 4}}});
    openEvent(OrderBook);
    readLetter();
    tap("activity_items_add02_btn");
    add(RoseDress);
    const int yesterday = order().orderId;
    nextDay();
    player.wait(2);
    ASSERT_NE(order().orderId, yesterday);
    // The dialog was opened for yesterday's order. Its button must close it without carrying the
    // piece over, or today's order would start with a choice made for another.
    tap("exchange_btn");
    EXPECT_FALSE(player.find("exchange_btn"));
    EXPECT_EQ(ActivityModel::getInstance()->getOrderItemCount(2), 0);
}

TEST_F(Orders, DontComeTwiceInARow)
{
    arrive();
    openEvent(OrderBook);
    readLetter();
    // The draw is left to chance, so eight days are tried, each compared with the day before.
    for (int days = 0; days < 8; ++days) {
        const int yesterday = order().orderTaskId;
        nextDay();
        player.wait(2);
        EXPECT_NE(order().orderTaskId, yesterday);
    }
}

TEST_F(Orders, AreExchangedAndBoughtForDiamondsAndRenewedWithTheDay)
{
    offerRegatta();
    arrive({.items = {{ItemId::Diamonds, 128}}});
    openEvent(OrderBook);
    readLetter();
    expectCountsOnce("/obtainOrder", agreeTo("activity_refresh_btn"));
    player.wait(1);
    EXPECT_TRUE(player.sees("The Mayor's Window"));
    player.takePicture("stories-order-paid");

    expectCountsOnce("/purchaseOrder", agreeTo("activity_contribution_add_icon"));
    for (int more = 0; more < 4; ++more) {
        player.wait(1);
        agreeTo("activity_contribution_add_icon")();
    }
    player.wait(1);
    // The exchange costs 5. Orders cost 10, 20 and then 30 each, 120 for five, so 3 Diamonds are
    // left. The number to come rises from 2 to 7.
    EXPECT_EQ(count(ItemId::Diamonds), 128 - 5 - (10 + 20 + 30 + 30 + 30));
    EXPECT_EQ(player.read("activity_contribution_number_label"), "7");
    tap("activity_contribution_add_icon");
    EXPECT_TRUE(player.sees("No more orders"));
    tap(No);

    const std::size_t exchanges = sent("/obtainOrder");
    agreeTo("activity_refresh_btn")();
    player.wait(1);
    EXPECT_EQ(sent("/obtainOrder"), exchanges) << "she has 3 of 10 diamonds";
    closePopups();

    nextDay();
    player.wait(4);
    EXPECT_EQ(order().buyNum, 0);
    // The prices start again with the day, as buyNum is 0, but the 5 bought orders are added to
    // the day's 3.
    EXPECT_EQ(order().next, 3 + 5) << "what she has paid for stays";
    expectBooksBalance();

    passTime(366 * Day);
    closePopups();
    expectTip("activity_contribution_add_icon", "2412");
}

TEST_F(Orders, AYesIsForTheOrderThatSheWasAskedAbout)
{
    offerRegatta();
    arrive({.items = {{SailorDress, 2}, {RoseDress, 4}, {Thread, 5}, {ItemId::Diamonds, 100}}});
    openEvent(OrderBook);
    readLetter();
    putClothesAside();
    agreeTo("start_btn")();
    player.wait(1);
    tap("off_icon");
    passTime(180 * 60);
    player.wait(1);
    // The question was whether to give up a running order. It has become ready since, so this yes
    // must leave it alone and she can still collect: 100 and 30 make 130.
    tap(Yes);
    ASSERT_EQ(order().status, LimitOrderInfo::Finished) << "it has got ready while she was asked whether to give up";
    tap("start_btn");
    takeRewards();
    EXPECT_EQ(count(ItemId::Diamonds), 130);

    player.wait(1);
    tap("activity_refresh_btn");
    // The question about the exchange stays open over midnight. Her yes meant yesterday's order,
    // so no request may go out for the new one.
    nextDay();
    player.wait(3);
    tap(Yes);
    EXPECT_EQ(sent("/obtainOrder"), 0u) << "the day has brought another order";
    expectBooksBalance();
}

TEST_F(Orders, AYesAfterTheEndSendsNothing)
{
    arrive({.items = {{ItemId::Diamonds, 100}}});
    openEvent(OrderBook);
    readLetter();
    tap("activity_refresh_btn");
    passTime(366 * Day);
    player.tap(Yes);
    EXPECT_TRUE(player.seesSoon(TextHelper::translateEntryById("2412"), 2));
    EXPECT_EQ(sent("/obtainOrder"), 0u);
}

TEST_F(Orders, WithoutAnyThePageCountsDownToTheNextDay)
{
    tables.set(std::vector{LimitOrderTemplate::get(3401)});
    arrive({.items = {{Thread, 3}}});
    openEvent(OrderBook);
    readLetter();
    // Three orders are all that a day brings. Each takes 1 Thread of her 3 and 60 seconds.
    for (int done = 0; done < 3; ++done) {
        agreeTo("start_btn")();
        player.wait(1);
        passTime(60);
        player.wait(1);
        player.tap("start_btn");
        takeRewards();
        player.wait(1);
    }
    EXPECT_FALSE(player.find("start_btn"));
    // Compared without the last minute digit and the seconds, as the waits above take some time
    // themselves.
    EXPECT_TRUE(player.read("activity_refresh_time_label").starts_with("22:5"));
    player.takePicture("stories-no-order");
    nextDay();
    EXPECT_TRUE(player.seesSoon("A Loose Button", 5));
    expectBooksStayBalanced();
}

TEST_F(Orders, TheServerTakesOnlyWhatFitsExactly)
{
    // A copy made before the table is rewritten, for use at the very end.
    const LimitOrderTemplate loose = LimitOrderTemplate::get(3401);
    offerRegatta("Homely", "A2");
    arrive();
    wire::Player& other =
        secondAccount({.items = {{RoseDress, 3}, {Pinafore, 3}, {SailorDress, 3}, {Nightwear, 1}, {Thread, 2}}});
    ASSERT_EQ(other.ask("/getOrder", R"("activity_id":3444)"), 0);
    const int64_t id = other.number("/limit_order_info/id");
    // Status 1 starts an order with the given clothes and status 2 collects it. The server answers
    // 0 when it agrees.
    const auto step = [&](int64_t order, int status, const std::string& clothes = "") {
        return other.askAnew("/receiveOrder", R"("activity_id":3444,"oid":)" + std::to_string(order) + R"(,"status":)" +
                                                  std::to_string(status) + R"(,"cloth":{)" + clothes + "}");
    };
    const std::string fitting = R"("320007":1,"320001":2)";
    // The order wants 1 of the first kind and 2 of the second. Refused are too few, too many, the
    // right total of 3 wrongly divided, pieces that don't fit, and one that she doesn't own. The
    // last text adds 3 and -1 to reach 2, so the sum alone can't be trusted.
    for (const char* clothes : {R"("320007":1,"320001":1)", R"("320007":1,"320001":3)", R"("320001":3)",
                                R"("320007":2,"320001":1)", R"("320003":1,"320001":2)", R"("320000":1,"320001":2)",
                                R"("320007":1,"320002":2)", R"("320007":1,"320001":3,"320002":-1)"})
        EXPECT_NE(step(id, 1, clothes), 0) << clothes;
    EXPECT_NE(step(id + 1, 1, fitting), 0);
    EXPECT_NE(step(id, 2), 0) << "not started";
    ASSERT_EQ(step(id, 1, fitting), 0);
    EXPECT_NE(step(id, 2), 0) << "not ready";
    EXPECT_NE(other.ask("/obtainOrder", R"("activity_id":3444,"tranid":"x")"), 0) << "started";

    nextDay();
    EXPECT_EQ(step(id, 2), 0) << "it outlasts the day";
    EXPECT_NE(step(id, 2), 0) << "once";

    tables.set(std::vector{loose});
    // The collected order came from a row that is no longer there. The server has to draw the next
    // one without looking that row up, and 3401 is all it can find.
    ASSERT_EQ(other.ask("/getOrder", R"("activity_id":3444)"), 0);
    EXPECT_EQ(other.number("/limit_order_info/task_id"), 3401) << "the former row has left the table";
}

} // namespace
