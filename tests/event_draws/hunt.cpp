/*
 * Plays a hunt for boxes that lie on the chapter map. She walks from the event's page to the map,
 * drags a box into view, opens it, and returns to trade the keys for goods. New boxes are free
 * after eight hours and cost diamonds before that, one for each 2400 seconds left, rounded up, so
 * 12 at the start. The tests move the clock to reach a certain price, and they lose replies to see
 * that nothing is paid or opened twice.
 */
#include "Classes/game/util/state/GameManager.h"
#include "tests/event_draws/DrawEvents.h"

namespace {

constexpr int Trail = 3406, Keys = 53406, Moth = 543401, RarePack = 3419, CoolDown = 8 * 3600;
constexpr char Refresh[] = "/refreshtreasure";
using Treasure = FindTreasureActivityData::Treasure;

class TreasureHunt : public DrawEvents {
protected:
    // Refers to the game's live data, which changes with each hunt and each box. Callers that need
    // a box later keep a copy.
    static const FindTreasureActivityData& hunt()
    {
        return GameManager::getInstance()->activityData.getFindTreasureActivityData(Trail);
    }

    void goToTheMap()
    {
        tap("chapter_icon", 0);
        ASSERT_TRUE(reaches(GameNumber::ChapterMap));
        // Popups may open over the map, and they would catch the drags and taps meant for the
        // boxes.
        closePopups();
    }

    static std::string nameOf(Treasure box) { return "treasure_" + std::to_string(box.position); }

    // Drags the map until the box lies near the middle of the screen. One drag covers at most 250
    // across and 400 down, so a box 600 to the right takes two: 600, 350, 100, and 100 is under
    // the limit of 200. After eight drags it gives up without failing, and the tap that follows
    // shows whether the box was reached.
    void bringIntoSight(Treasure box)
    {
        const Vec2 middle{384, 680};
        for (int drags = 0; drags < 8; ++drags) {
            ASSERT_TRUE(player.waitFor(nameOf(box), 2));
            const Vec2 way = middle - Player::middleOf(player.find(nameOf(box)));
            if (std::abs(way.x) < 200 && std::abs(way.y) < 380) break;
            player.drag(middle, middle + Vec2{std::clamp(way.x, -250.f, 250.f), std::clamp(way.y, -400.f, 400.f)});
            player.wait(1);
        }
    }

    // From the page to the map and back.
    void find(Treasure box)
    {
        // The box is passed by value, because opening it changes the list that it was taken from.
        goToTheMap();
        bringIntoSight(box);
        expectCountsOnce("/gettreasure", [&] { tap(nameOf(box)); });
        takeRewards();
        ASSERT_TRUE(openEvent(Trail));
    }
};

TEST_F(TreasureHunt, KeysFromTheMapBuyGoods)
{
    ASSERT_TRUE(visit(Trail, {{Keys, 1}}));
    EXPECT_EQ(player.read("chapter_name_label"), "Chapter " + std::to_string(hunt().chapterId));
    EXPECT_FALSE(player.find("exchange_tips"));
    // Some boxes hold coins.
    for (std::size_t box = 0; box < 3 && count(Keys) == 1; ++box) find(hunt().treasures[box]);
    const int keys = count(Keys);
    // The goods bought below cost 2 keys, and the test also wants some left over.
    ASSERT_GT(keys, 2);
    EXPECT_TRUE(player.find("giftrefresh_item01_get_icon") && player.find("exchange_tips"));
    player.takePicture("draws-hunt");

    tap("exchange_btn");
    tapCell("item_layer", 0);
    EXPECT_TRUE(isTold("You don't have enough Brass Keys"));
    tapCell("item_layer", 4, "item_exchange_ok");
    lookAtRewards();
    EXPECT_EQ(count(Keys), keys - 2);
    EXPECT_EQ(player.read("activity04_giftboxes_count_name_label"), "Brass Keys :" + std::to_string(keys - 2));
    player.takePicture("draws-hunt-exchange");
    tapCell("item_layer", 4, "item_claimed_icon");
    EXPECT_TRUE(isTold("You've already had"));
    expectBooksStayBalanced();
    ASSERT_TRUE(openEvent(Trail));
    EXPECT_TRUE(player.find("giftrefresh_item01_get_icon"));
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/5");
}

TEST_F(TreasureHunt, ABoxThatWasOpenAfterAllLeavesTheMap)
{
    ASSERT_TRUE(visit(Trail));
    goToTheMap();
    // Copies, since the list is brought up to date once the first box proves to be open.
    const Treasure first = hunt().treasures[0], second = hunt().treasures[1];
    loseNextReply("/gettreasure");
    bringIntoSight(first);
    // The server has opened the box, but the answer is lost, so after five seconds it still lies
    // on the map.
    tap(nameOf(first), 5);
    ASSERT_TRUE(player.find(nameOf(first)));
    bringIntoSight(second);
    tap(nameOf(second)); // brings what is in the first
    takeRewards();
    EXPECT_FALSE(player.find(nameOf(first)));
    // The second request was spent on delivering the first box, so the second one must stay and
    // can be opened later.
    EXPECT_TRUE(player.find(nameOf(second)));
    expectBooksBalance();
}

TEST_F(TreasureHunt, DiamondsFillTheLuckBarUntilTheDayIsUsedUp)
{
    ASSERT_TRUE(visit(Trail, {{Diamonds, 200}}));
    expectCountsOnce(
        Refresh, [this] { tap("giftrefresh_button"); },
        [this] {
            player.takePicture("draws-hunt-failed");
            // The server charged 12 when the first request came, so the repeated one must not be
            // charged again at the lower price.
            passTime(2400); // it costs less by now
            tap("button_40060");
        });
    EXPECT_EQ(count(Diamonds), 188);
    EXPECT_EQ(player.read("decors_rateup_label"), "12/20");
    EXPECT_FALSE(hunt().hasRareTreasure());
    // Nine more make ten paid hunts, the limit of a day. The first of them costs 11, because the
    // server's waiting time began with the lost request 2400 seconds ago, and the other eight cost
    // 12: 188 - 11 - 96 = 81.
    for (int paid = 1; paid < 10; ++paid) tap("giftrefresh_button");
    EXPECT_EQ(player.read("decors_rateup_label"), "20/20");
    EXPECT_EQ(player.read("giftrefresh_limit_label"), "Paid hunts left today: 0/10");
    tap("giftrefresh_button", 0);
    EXPECT_TRUE(isTold("No more paid hunts today"));
    EXPECT_EQ(count(Diamonds), 188 - 11 - 8 * 12) << "the server goes by its own clock";

    passTime(CoolDown);
    player.wait(1.5);
    EXPECT_EQ(player.read("giftrefresh_button_count_label"), "0");
    const std::size_t refreshes = sent(Refresh);
    tap("giftrefresh_button");
    EXPECT_EQ(sent(Refresh), refreshes + 1) << "a free one knows no limit";
    EXPECT_EQ(count(Diamonds), 81);
    EXPECT_EQ(player.read("giftrefresh_button_count_label"), "12");

    // Must hold before the search, whose result is used without a check. A list without the rare
    // box would give its end.
    ASSERT_TRUE(hunt().hasRareTreasure());
    find(*std::ranges::find(hunt().treasures, RarePack, &Treasure::packId));
    EXPECT_EQ(count(Moth), 1);
    EXPECT_TRUE(player.find("decors_owned_icon"));
    // Finding the rare box uses up the full bar.
    EXPECT_FALSE(player.sees("20/20"));
    expectBooksStayBalanced();
}

TEST_F(TreasureHunt, HasteBuysNoSecondHunt)
{
    ASSERT_TRUE(visit(Trail, {{Diamonds, 100}}));
    expectNoHasteAfterSlowAnswer("giftrefresh_button", Refresh);
    // However often she taps during the slow answer, 12 diamonds are paid once.
    EXPECT_EQ(count(Diamonds), 88);
}

TEST_F(TreasureHunt, AfterALostReplySheGetsBoxesWhenSheThinksThatTheirTimeHasCome)
{
    ASSERT_TRUE(visit(Trail, {{Diamonds, 20}}));
    // Leaves one hour, and 3600 / 2400 = 1.5 is rounded up to 2 diamonds.
    passTime(hunt().cdTime - now() - 3600);
    loseNextReply(Refresh);
    tap("giftrefresh_button"); // for two diamonds
    // By her own clock the hour is over and the next hunt is free, while the server has started a
    // new waiting time with the lost request. The repeated request must bring the boxes already
    // paid for, and 20 - 2 leaves 18.
    passTime(3700);
    tap("button_40060");
    EXPECT_EQ(count(Diamonds), 18);
    EXPECT_TRUE(player.find("giftrefresh_item01_layer"));
    expectBooksStayBalanced();
}

TEST_F(TreasureHunt, ThePriceFallsUntilSheCanPayIt)
{
    ASSERT_TRUE(visit(Trail, {{Diamonds, 1}}));
    // 2420 seconds are just over one step, so the price is 2. Thirty seconds later 2390 are left,
    // the price is 1, and her only diamond is enough.
    passTime(hunt().cdTime - now() - 2420);
    tap("giftrefresh_button");
    EXPECT_TRUE(player.find("button_001")) << "where to get diamonds";
    closePopups();
    EXPECT_EQ(sent(Refresh), 0u);
    passTime(30);
    tap("giftrefresh_button");
    EXPECT_EQ(count(Diamonds), 0);
    expectBooksBalance();

    passTime(52 * Weeks);
    tap("giftrefresh_button", 0);
    EXPECT_TRUE(isTold("This event is over."));
    EXPECT_EQ(sent(Refresh), 1u);
}

} // namespace
