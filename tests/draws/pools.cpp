/*
 * Plays through drawing prizes from the pools: what a draw costs, what it shows and what is left
 * when a reply is refused, lost or incomplete. Most tests enter the lottery at the first pool,
 * draw, tap the prizes away with watchPrizes and compare counts, labels and the number of
 * requests. Where whole seconds or large numbers matter, a second account asks the server directly
 * instead. Tests that need a certain prize replace the draw table with a single row before they
 * enter.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "engine/core/Clock.h"
#include "outside/LocalServers.h"
#include "outside/server/Rules.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Tracked.h"
#include "tests/support/Wire.h"

namespace {

constexpr int Fragments = 3000001, BronzeCard = 3100001;

class Pools : public Journey {
protected:
    void enter(const Start& start)
    {
        arrive(start);
        ASSERT_TRUE(go("lottery_button", GameNumber::Lottery));
        player.wait(1.2);
        tap("page_01_bg");
    }
    // Gives the number of popups that it took.
    int watchPrizes()
    {
        int popups = 0;
        for (int i = 0; i < 40 && !player.find("draw_button"); ++i) {
            player.wait(1);
            // In the first three turns nothing but a prize card is tapped. Later turns also tap
            // away whatever else hides the button, which is how the summary goes. After a skip,
            // the turns with i from 0 to 2 pass, the next one taps, and the result is 1.
            if (!player.find("item_detail") && (i < 3 || player.find("draw_button"))) continue;
            player.tap(engine::Vec2{10, 300});
            ++popups;
        }
        EXPECT_TRUE(player.find("draw_button"));
        player.wait(0.6); // the buttons rest for a moment
        return popups;
    }
    void drawOnce()
    {
        tap("draw_button");
        watchPrizes();
    }
    // Answers the question that follows, but leaves the prizes on the screen, so a test can look
    // at them before it calls watchPrizes.
    void drawTen()
    {
        tap("draw10_button");
        tap("button_002");
    }
};

TEST_F(Pools, FreeDrawsComeFirstThenCardsThenGold)
{
    enter({.items = {{ItemId::Gold, 600}, {BronzeCard, 1}}});
    player.takePicture("draws-free");
    // Three draws are free, the fourth takes the card, and the fifth takes 500 of the 600 gold.
    // Each brings 3 fragments, 15 in all. The sixth can't be paid, so the requests stay at 5.
    for (int i = 0; i < 3; ++i) drawOnce();
    EXPECT_EQ(count(BronzeCard), 1);
    EXPECT_TRUE(player.sees("Costs 1"));
    drawOnce();
    EXPECT_EQ(count(BronzeCard), 0);
    EXPECT_EQ(count(ItemId::Gold), 600);
    drawOnce();
    EXPECT_EQ(count(ItemId::Gold), 100);
    EXPECT_EQ(count(Fragments), 15);

    tap("draw_button");
    EXPECT_EQ(sent("/draw"), 5u);
    closePopups();
    expectBooksBalance();
    nextDay();
    EXPECT_TRUE(player.seesSoon("Free draws  3/3"));
    expectBooksStayBalanced();
}

TEST_F(Pools, OneTapTooManyOnThePrizesPaysForNothing)
{
    enter({.items = {{ItemId::Gold, 600}}});
    // The place is kept now, because the button is gone while the prizes show.
    const engine::Vec2 place = Player::middleOf(player.find("draw_button"));
    tap("draw_button");
    const auto isReady = [this] { return player.find("draw_button") != nullptr; };
    // Taps go on at that place until the button is back, and one more follows at once. It lands on
    // the button itself and must not start a second draw.
    for (int i = 0; i < 20 && !player.waitUntil(isReady, 1); ++i) player.tap(place);
    player.tap(place);
    player.wait(0.5);
    EXPECT_EQ(sent("/draw"), 1u);
}

TEST_F(Pools, ThePurseTellsNothingBeforeThePrizeIsShown)
{
    OwnTables tables;
    // As the only row it makes the prize certain: one diamond, so 7 become 8. The count says so
    // after half a second, while the label has to wait for the card.
    tables.set<DressDrawTemplate>({{.Key = "101", .dropID = 1, .itemID = ItemId::Diamonds, .weight = 1}});
    enter({.items = {{ItemId::Diamonds, 7}}});
    player.tap("draw_button");
    player.wait(0.5);
    EXPECT_EQ(count(ItemId::Diamonds), 8);
    EXPECT_EQ(player.read("diamond_label"), "7");
    ASSERT_TRUE(player.waitFor("item_detail"));
    EXPECT_EQ(player.read("diamond_label"), "8");
}

TEST_F(Pools, TenDrawsAreShownOneByOne)
{
    enter({.items = {{ItemId::Gold, 4500}}});
    drawTen();
    player.takePicture("draws-animation");
    // None of these three may lead away from the animation, or watchPrizes would not find its
    // prizes.
    player.tap("back_button");
    player.tap("diamond_add");
    player.pressBack();
    EXPECT_GE(watchPrizes(), 12); // ten prizes, the fragments and the summary
    EXPECT_EQ(count(ItemId::Gold), 0);
    EXPECT_EQ(count(Fragments), 30);
    expectBooksStayBalanced();
}

TEST_F(Pools, ANewPieceThatComesTenTimesIsNew)
{
    OwnTables tables;
    tables.set<DressDrawTemplate>({{.Key = "101", .dropID = 1, .itemID = 322902, .weight = 1}});
    enter({.items = {{BronzeCard, 20}}});
    // Both tens bring the same piece ten times. The first card of the first ten must call it new,
    // though the whole ten has arrived by then; the second ten must not.
    for (const bool isNew : {true, false}) {
        drawTen();
        ASSERT_TRUE(player.waitFor("item_detail"));
        EXPECT_EQ(player.find("tips_new") != nullptr, isNew);
        watchPrizes();
    }
}

TEST_F(Pools, TheReducedPriceEndsWithItsEvent)
{
    enter({.items = {{ItemId::Diamonds, 500}}, .day = 8});
    tap("page_02_bg");
    player.takePicture("draws-rate-up");
    tap("collection_btn");
    EXPECT_TRUE(player.find("rateup_icon_1"));
    player.takePicture("draws-collection");
    closePopups();
    drawTen();
    watchPrizes();
    // Ten draws cost 180 during the event and 270 after it, so 500 diamonds become 320.
    EXPECT_EQ(count(ItemId::Diamonds), 320);
    passTime(7 * 86400);
    EXPECT_TRUE(player.seesSoon("Costs 270"));
    expectBooksStayBalanced();
}

TEST_F(Pools, TheServerKeepsTheReducedPriceForAClockThatIsBehind)
{
    arrive({.day = 14, .hour = 10});
    wire::Player& other = secondAccount({.items = {{ItemId::Diamonds, 900}}});
    const auto pay = [&] {
        EXPECT_EQ(other.askAnew("/draw", R"("drawid":2,"drawtype":2)"), 0);
        return other.number("/summary/cvalue");
    };
    const ActivityTemplate& sunset = ActivityTemplate::get(2901);
    // OpenTime is in hours. The server still takes 180 just after this moment, and the full 270 a
    // second later.
    const int64_t end = TextHelper::configTimeToUTCTime(sunset.StartTime) + sunset.OpenTime * 3600;
    passTime(end - now()); // and a second, in which the game looks at its clock
    EXPECT_EQ(pay(), 180);
    passTime(1);
    EXPECT_EQ(pay(), 270);
}

TEST_F(Pools, ASwipeLeadsToAPoolWhoseFreeDrawReturnsAfterAWait)
{
    enter({});
    player.drag(engine::Vec2{600, 700}, engine::Vec2{200, 700}, 0.2);
    player.wait(0.5);
    EXPECT_TRUE(player.sees("Costs 540"));
    drawOnce();
    player.takePicture("draws-countdown");
    // The free draw returns after 72 hours. One hour before that, a single draw still has its
    // price of 60.
    passTime(71 * 3600);
    player.wait(1.5);
    EXPECT_TRUE(player.sees("Costs 60"));
    expectBooksBalance();
    passTime(3600);
    EXPECT_TRUE(player.seesSoon("Free draws  1/1"));
    expectBooksStayBalanced();
}

// The clocks of phone and server count whole seconds, which begin at different moments.
TEST_F(Pools, WhatAClockThatIsAheadShowsAsFreeIsFreeOnce)
{
    constexpr int Refused = 9;
    arrive({.hour = 10});
    // With neither gold nor diamonds, a single draw is accepted here only when the server counts
    // it as free.
    wire::Player& other = secondAccount({.items = {{ItemId::Gold, 0}, {ItemId::Diamonds, 0}}});
    const auto draw = [&](int pool) {
        return other.askAnew("/draw", R"("drawtype":1,"drawid":)" + std::to_string(pool));
    };
    const auto waitUntil = [&](int64_t moment) { engine::Clock::advance(static_cast<double>(moment - now())); };
    const int64_t turn = now() + outside::secondsToNextDay(now());
    for (int i = 0; i < 3; ++i) EXPECT_EQ(draw(1), 0);
    waitUntil(turn - 2);
    EXPECT_EQ(draw(1), Refused);
    EXPECT_EQ(draw(2), 0);
    // One second before the day turns, the server already grants the next day's three draws. They
    // are used up by that, so the turn itself brings no more.
    waitUntil(turn - 1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(draw(1), 0);
    EXPECT_EQ(draw(1), Refused);
    waitUntil(turn);
    EXPECT_EQ(draw(1), Refused);

    // The second pool's free draw was taken at turn - 2 and returns after 24 hours. Here too the
    // server allows one second less.
    const int64_t end = turn - 2 + 24 * 3600;
    waitUntil(end - 2);
    EXPECT_EQ(draw(2), Refused);
    waitUntil(end - 1);
    EXPECT_EQ(draw(2), 0);
}

TEST_F(Pools, WhoComesBackFromTheStoreFindsTheSamePool)
{
    enter({});
    // Entering chooses page_01, so page_02 comes first: it shows that the choice is kept and not
    // merely set anew.
    for (const std::string page : {"page_02", "page_01"}) {
        tap(page + "_bg");
        tap("diamond_add", 2);
        ASSERT_EQ(shown(), GameNumber::IapStore);
        player.pressBack();
        player.wait(2);
        ASSERT_EQ(shown(), GameNumber::Lottery);
        EXPECT_TRUE(player.find(page + "_choose_frame"));
    }
}

TEST_F(Pools, ADrawWhoseReplyDoesntSayWhatItBroughtIsPaidOnce)
{
    enter({.items = {{ItemId::Gold, 1000}}});
    for (int i = 0; i < 3; ++i) drawOnce();
    // The free draws are used up, so the damaged reply belongs to a paid one. The gold must fall
    // by 500 once, from 1000 to 500.
    servers.game.listener().addFault({.path = "/draw", .without = "/data/summary"});
    drawOnce();
    EXPECT_EQ(count(ItemId::Gold), 500);
    expectBooksStayBalanced();
}

TEST_F(Pools, ARefusalALostReplyAndLeavingEarlyLoseNothing)
{
    enter({});
    refuseNext("/draw", 9);
    tap("draw_button", 3);
    EXPECT_EQ(count(Fragments), 0);
    expectCountsOnce(
        "/draw", [this] { tap("draw_button"); }, [this] { tap("button_001", 1); });
    // She leaves before the prizes are tapped away, and the 3 fragments of the one draw must be
    // there all the same.
    player.pressBack();
    EXPECT_EQ(count(Fragments), 3);
    expectBooksStayBalanced();
}

TEST_F(Pools, ASkipLeadsStraightToTheSummary)
{
    enter({.items = {{BronzeCard, 10}}});
    const int gold = count(ItemId::Gold);
    drawTen();
    ASSERT_TRUE(player.waitFor("item_detail"));
    player.wait(1);
    player.takePicture("draws-prize");
    PBase::getInstance()->onSharePhotoComplete();
    player.wait(1);
    player.tap(engine::Vec2{20, 700}); // the card of what the share has brought
    player.wait(1);
    tap("skip_button");
    player.wait(2);
    player.takePicture("draws-summary");
    EXPECT_FALSE(player.find("item_detail"));
    EXPECT_EQ(watchPrizes(), 1);
    EXPECT_EQ(count(BronzeCard), 0);
    EXPECT_EQ(count(ItemId::Gold), gold);
    expectBooksStayBalanced();
}

TEST_F(Pools, ThePartnerHearsOfEachDrawAndWhetherItsPieceIsNew)
{
    OwnTables tables;
    tables.set<DressDrawTemplate>({{.Key = "101", .dropID = 1, .itemID = 322902, .weight = 1}});
    enter({.items = {{ItemId::Gold, 600}, {BronzeCard, 1}}});
    Tracked tracked(servers.journal);
    // Takes away what was told while she arrived, so that the first draw's list holds its own
    // events alone.
    tracked.take({});
    const auto draw = [&] {
        drawOnce();
        return tracked.take({"lottery", "gotClothing", "useItem", "useCoin"});
    };
    EXPECT_EQ(draw(), (Tracked::Events{"lottery 1 1 0", "gotClothing 32 322902 10 1"}));
    for (int i = 0; i < 2; ++i) EXPECT_EQ(draw(), (Tracked::Events{"lottery 1 1 0", "gotClothing 32 322902 10 0"}));
    // The last number of the lottery event tells how the draw was paid: 0 free, 2 with a card, 1
    // with gold. The last number of gotClothing is 1 for the first copy of the piece and 0 for
    // later ones.
    EXPECT_EQ(draw(), (Tracked::Events{"lottery 1 1 2", "useItem 1 10 0 3100001", "gotClothing 32 322902 10 0"}));
    EXPECT_EQ(draw(), (Tracked::Events{"lottery 1 1 1", "useCoin 500 10 0 10001", "gotClothing 32 322902 10 0"}));
}

TEST_F(Pools, ADrawForDiamondsMarksItsPieceInTheCollection)
{
    OwnTables tables;
    tables.set<DressDrawTemplate>({{.Key = "201", .dropID = 2, .itemID = 322902, .weight = 1}});
    enter({.items = {{ItemId::Diamonds, 45}}});
    tap("page_02_bg");
    tap("collection_btn");
    EXPECT_FALSE(player.find("item_get_1"));
    closePopups();
    // The first draw is free and the second costs 30, so 45 diamonds become 15, too few for either
    // button below.
    drawOnce();
    drawOnce();
    EXPECT_EQ(count(ItemId::Diamonds), 15);
    tap("collection_btn");
    EXPECT_TRUE(player.find("item_get_1"));
    closePopups();

    for (const char* button : {"draw_button", "draw10_button"}) {
        tap(button);
        EXPECT_TRUE(player.find("button_001")) << "it tells where to get diamonds";
        closePopups();
    }
    EXPECT_EQ(sent("/draw"), 2u);
    expectBooksStayBalanced();
}

TEST_F(Pools, ManyDrawsComeOutAsTheWeightsSay)
{
    constexpr int Rounds = 200;
    arrive();
    wire::Player& other = secondAccount({.items = {{BronzeCard, 10 * Rounds}}});
    servers.game.change([](outside::World& world) { world.random.seed(29); });
    std::map<int64_t, int> won;
    for (int round = 0; round < Rounds; ++round) {
        ASSERT_EQ(other.askAnew("/draw", R"("drawid":1,"drawtype":2)"), 0);
        for (int i = 0; i < 10; ++i) ++won[other.number("/summary/items/" + std::to_string(i) + "/item")];
    }
    for (const DressDrawTemplate& row : DressDrawTemplate::all())
        if (row.dropID == 1) { // its weights are percentages
            // Of 2000 draws, 400 wins give 400 * 10 / 200 = 20 percent. Wins are counted by item,
            // so an item may stand in just one row of this pool.
            EXPECT_NEAR(won[row.itemID] * 10. / Rounds, row.weight, 2.5) << row.itemID;
        }
}

} // namespace
