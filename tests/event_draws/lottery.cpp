/*
 * Plays a limited lottery in which tickets pay for draws, and each prize also brings stardust that
 * counts towards milestones. The tests buy tickets, draw once or ten times, claim milestones, and
 * check what happens at the limits: stardust above 40 turns into coins, and the buttons lock. A
 * second account sends the same requests past the page to see that the server refuses them by
 * itself. The sums rest on three numbers: a ticket costs 25 diamonds, ten draws cost 9 tickets,
 * and a prize brings 2 stardust.
 */
#include "events/ActivityScene.h"
#include "tests/event_draws/DrawEvents.h"

namespace {

constexpr int Starlight = 3701, Sunset = 2901;
constexpr int Ticket = 53701, Stardust = 53702, Gown = 323701, Hair = 313701, Crown = 393701;
constexpr char Draw[] = "/timelimitdrawactivity";

class LimitedLottery : public DrawEvents {};

TEST_F(LimitedLottery, SheBuysWhatIsMissingDrawsAndClaimsAMilestone)
{
    ASSERT_TRUE(visit(Starlight, {{Diamonds, 300}, {Ticket, 4}}));
    player.takePicture("draws-lottery");
    tap("button_10063");
    EXPECT_EQ(sent(Draw), 0u);
    // Ten draws take 9 tickets and she has 4, so the shop proposes the 5 that she lacks instead of
    // sending the draw.
    EXPECT_EQ(player.read("count_label"), "5");
    tap("add_icon");
    tap("add_icon");
    tap("reduce_icon");
    // Two more and one less make 6 tickets, at 25 each. With the 4 she had, that is 10: one for a
    // single draw and 9 for ten.
    EXPECT_EQ(player.read("price_label"), "150");
    player.takePicture("draws-tickets");
    expectCountsOnce("/buytoken", [this] { tap("button_40113"); });
    lookAtRewards();
    EXPECT_FALSE(player.find("button_40113"));
    EXPECT_EQ(count(Diamonds), 150);
    EXPECT_EQ(player.read("drawitem_label"), "10");

    expectCountsOnce(Draw, [this] { tap("button_10012"); });
    takeRewards();
    EXPECT_EQ(player.read("activity08_consumption_01_num_label"), "2");
    // 2 stardust don't reach the first milestone, so there is no dot yet.
    EXPECT_FALSE(player.find("exchange_btn_reddot"));
    Tracked tracked(servers.journal);
    tracked.take({});
    tap("button_10063");
    takeRewards();
    const Tracked::Events ofDraw = tracked.take({"limitedLottery"});
    // One entry for the draw, ten for the prizes, one for the stardust and one for the milestone
    // make 13.
    ASSERT_EQ(ofDraw.size(), 13u) << "ten prizes and the stardust";
    EXPECT_EQ(ofDraw.front(), "limitedLottery 3701 2 10");
    EXPECT_EQ(ofDraw.back(), "limitedLottery 3701 4 - 10001") << "a milestone waits";
    EXPECT_EQ(count(Ticket), 0);
    EXPECT_EQ(count(Stardust), 22);
    // The prizes are random, so the expected label is worked out from what she owns. A piece
    // counts once, however many copies there are.
    const int inAlbum = (count(Gown) > 0) + (count(Hair) > 0) + (count(Crown) > 0);
    EXPECT_EQ(player.read("collection_label"), "Album  " + std::to_string(inAlbum) + "/3");
    tap("collection_btn");
    EXPECT_TRUE(player.sees("Comet Hair"));
    closePopups();

    EXPECT_TRUE(player.find("exchange_btn_reddot"));
    tap("activity08_consumption_01_bg");
    tapCell("item_layer", 1);
    EXPECT_TRUE(isTold("You don't have enough Stardust"));
    // A tap on the picture of a milestone only shows its prize, so it works before the goal is
    // reached.
    tapCell("item_layer", 1, "item_show_layer");
    lookAtRewards();
    const int gold = count(Gold);
    tapCell("item_layer", 0);
    lookAtRewards();
    EXPECT_EQ(count(Gold), gold + 2000);
    EXPECT_EQ(tracked.take({"limitedLottery"}), Tracked::Events{"limitedLottery 3701 5 - 10001"});
    EXPECT_EQ(count(Stardust), 22) << "milestones take nothing";
    EXPECT_TRUE(cellShows("item_layer", 0, "item_claimed_icon"));
    player.takePicture("draws-milestones");
    tapCell("item_layer", 0);
    EXPECT_TRUE(isTold("You've already had"));
    EXPECT_EQ(sent("/rcvactivityreward"), 1u);
    closePopups();
    EXPECT_FALSE(player.find("exchange_btn_reddot"));
    expectBooksStayBalanced();
}

TEST_F(LimitedLottery, SurplusBecomesCoinsAndAFullAlbumLocksTheButtons)
{
    ASSERT_TRUE(visit(Starlight, {{Ticket, 500}, {Stardust, 39}, {Gown, 1}, {Hair, 1}}));
    const int gold = count(Gold);
    // Two taps without a pause between them, the second at the button's position, must lead to a
    // single draw and take one ticket.
    player.tap("button_10012");
    player.tap(Player::middleOf(player.find("button_10012")));
    player.wait(0.5);
    EXPECT_EQ(count(Ticket), 499) << "a double tap";
    EXPECT_FALSE(player.find("limit_icon")) << "not before the prizes have been seen";
    lookAtRewards();
    // 39 and the 2 of this draw make 41, one above the limit of 40. That one is exchanged for 30
    // coins.
    EXPECT_EQ(player.read("limit_num_label"), "1");
    EXPECT_EQ(player.read("exchange_num_label"), "30");
    player.takePicture("draws-surplus");
    tap("button_40106");
    EXPECT_EQ(count(Stardust), 40);
    EXPECT_EQ(count(Gold), gold + 30);

    // Gown and Hair are there already, so the Crown completes the album. Twenty rounds use at most
    // 180 of the 499 tickets, so the loop can't end for lack of them.
    for (int draws = 0; draws < 20 && count(Crown) == 0; ++draws) {
        tap("button_10063");
        takeRewards();
    }
    ASSERT_GT(count(Crown), 0);
    const std::size_t draws = sent(Draw);
    tap("button_10012");
    tap("button_10063");
    // Tickets are left, so it is the lock that stops the draws: the album is full and the stardust
    // stands at its limit.
    EXPECT_EQ(sent(Draw), draws);
    player.takePicture("draws-lottery-locked");
    expectBooksStayBalanced();
}

TEST_F(LimitedLottery, WhatStopsHerChangesNothing)
{
    // 24 diamonds are one less than a single ticket costs. The album is full, but she has no
    // stardust yet, which is why the draw below is still sent.
    ASSERT_TRUE(visit(Starlight, {{Diamonds, 24}, {Ticket, 1}, {Gown, 1}, {Hair, 1}, {Crown, 1}}));
    tap("add_btn");
    tap("reduce_icon");
    EXPECT_EQ(player.read("count_label"), "1");
    tap("button_40113");
    EXPECT_TRUE(player.find("button_001")) << "where to get diamonds";
    closePopups();
    EXPECT_EQ(sent("/buytoken"), 0u);

    refuseNext(Draw);
    tap("button_10012");
    EXPECT_EQ(sent(Draw), 1u) << "a full album alone locks nothing";
    // After a refusal the page must be free again, or she could tap nothing more.
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    outstay();
    tap("button_10012", 0);
    EXPECT_TRUE(isTold("This event is over."));
    EXPECT_EQ(sent(Draw), 1u);
    EXPECT_EQ(count(Ticket), 1);
    player.wait(3);
    tap("add_btn");
    tap("button_40113", 0);
    EXPECT_TRUE(isTold("This event is over."));
}

TEST_F(LimitedLottery, TheServerRefusesTheSame)
{
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Ticket, 8}, {Diamonds, 100}, {Stardust, 9}}});
    // Type 1 is a single draw and type 2 is ten, for which 8 tickets are one too few. Five tickets
    // would cost 125 of her 100 diamonds.
    expectRefused(other, {{"too few tickets", Draw, R"("activity_id":3701,"type":2)"},
                          {"no such draw", Draw, R"("activity_id":3701,"type":3)"},
                          {"another event", Draw, R"("activity_id":3702,"type":1)"},
                          {"past the event", "/draw", R"("drawid":4,"drawtype":1)"},
                          {"too few diamonds", "/buytoken", R"("item_id":53701,"item_num":5)"},
                          {"no tickets", "/buytoken", R"("item_id":53701,"item_num":0)"},
                          {"a total that wraps to 4", "/buytoken", R"("item_id":53701,"item_num":171798692)"},
                          {"not for sale", "/buytoken", R"("item_id":53702,"item_num":1)"},
                          {"short of the milestone", "/rcvactivityreward", R"("activity_id":3701,"reward_id":0)"}});
    // The same account may draw once, which shows that the refusals above came from their own
    // reasons and not from the account or the event.
    EXPECT_EQ(other.askAnew(Draw, R"("activity_id":3701,"type":1)"), 0);
    outstay();
    ASSERT_EQ(other.logIn(), 0);
    // She still has 7 tickets and 100 diamonds, so only the end of the event can be the reason.
    expectRefused(other, {{"over", Draw, R"("activity_id":3701,"type":1)"},
                          {"over", "/buytoken", R"("item_id":53701,"item_num":1)"}});
}

TEST_F(LimitedLottery, TheRateUpPageLeadsToItsPool)
{
    arrive({.day = 7});
    ASSERT_TRUE(openEvent(Sunset));
    player.takePicture("draws-rate-up-page");
    // The first tap is refused and must leave her on the page with a button that still works. The
    // second one goes through to the lottery.
    refuseNext("/getdrawstatus");
    tap("lottery_btn");
    ASSERT_EQ(shown(), GameNumber::ActivityScene);
    tap("lottery_btn", 0);
    ASSERT_TRUE(reaches(GameNumber::Lottery));
    EXPECT_TRUE(player.seesSoon("180", 2)) << "the reduced price of ten in that pool";
}

} // namespace
