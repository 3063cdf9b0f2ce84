/*
 * Turns the pages of an anniversary album and checks that its figures come from what the player
 * has really done. The past is written straight into the server's world before the event is
 * opened, and each page is then read through its labels. Other stories cover a player with no
 * past, an event that ends while its page is open, and a player who hasn't got far enough. Rewards
 * are claimed by tapping and also by direct requests, to show that they are paid once.
 */
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "outside/server/events/Contests.h"
#include "outside/server/friends/Friends.h"
#include "tests/event_stories/Stories.h"
#include "tests/support/Wire.h"

namespace {

constexpr int Album = 3447;

class Review : public StoryJourney {
protected:
    // The long wait lets the page play to its end, since a tap that comes too early is ignored.
    void turnPage(const std::string& layer)
    {
        player.tap(Vec2{384, 100});
        player.wait(12);
        ASSERT_TRUE(player.find(layer + "_layer"));
    }
    // Joins labels that hold one digit each: "days" with 4 reads days01_label to days04_label. The
    // fixed "0" in the name limits count to 9.
    std::string digits(const std::string& prefix, int count)
    {
        std::string all;
        for (int i = 1; i <= count; ++i) all += player.read(prefix + "0" + std::to_string(i) + "_label");
        return all;
    }
    void takePart(int contest)
    {
        // One change supplies both the contest page and the friends page. The friendship is dated
        // now, so this must run before the clock is moved.
        servers.game.change([&](outside::World& world) {
            world.players.at(code).state<outside::Contestant>().entered.insert(contest);
            world.rows<outside::ContestEntry>()[{contest, code}] = {.outfit = world.players.at(code).image};
            outside::befriend(world.players.at(code), world.players.at(200001), now());
        });
    }
};

TEST_F(Review, ShowsFivePagesOfHerOwnFiguresAndGivesFourRewards)
{
    arrive({.items = {{320005, 1}, {320006, 2}}});
    takePart(31011);
    passTime(11 * Day);
    comeAgain();
    openEvent(Album);
    player.takePicture("stories-album");
    // The first tap on start meets the refusal and the second goes through, so a failure must
    // leave the button usable.
    refuseNext("/anniversary", 9);
    tap("tips01_start_icon", 4);
    tap("tips01_start_icon", 2);

    tap("content_bg", 0.1);
    EXPECT_TRUE(player.find("cover_layer")) << "a tap before the arrow is lost";
    player.wait(5);
    EXPECT_EQ(player.read("time_century1_label") + player.read("time_century2_label"), "20");
    // After the century "20" come two digits each for year, month and day: 30, 01 and a day below
    // 10. The last digit is left open.
    EXPECT_TRUE(digits("time", 6).starts_with("30010")) << digits("time", 6);
    // Eleven days have passed and the first day counts too, which makes 12.
    EXPECT_EQ(digits("days", 4), "0012");
    player.takePicture("stories-album-1");
    turnPage("second");
    EXPECT_EQ(player.read("star_num_label2"), "2");
    player.takePicture("stories-album-2");
    turnPage("third");
    EXPECT_EQ(player.read("title_label"), "1");
    player.takePicture("stories-album-3");
    turnPage("fourth");
    EXPECT_EQ(player.read("friends_num_label"), "1");
    EXPECT_TRUE(player.read("date_added_label").starts_with("2030-01-0"));
    player.takePicture("stories-album-4");
    turnPage("fifth");
    player.takePicture("stories-album-5");

    const int tickets = count(ItemId::ContestTickets);
    for (const std::string card : {"card_1", "card_2", "card_3", "card_4"}) {
        // The last two cards lie to the right and must be dragged into view before they can be
        // tapped.
        if (card == "card_3") player.drag(Vec2{700, 700}, Vec2{100, 700}, 1);
        player.wait(1);
        expectCountsOnce("/receive_anniversary", [&] { tapIn(card, "receive_icon", 0); });
        takeRewards();
        EXPECT_TRUE(findIn(card, "collected_claimed_icon")) << card;
    }
    EXPECT_EQ(count(ItemId::ContestTickets), tickets + 3) << "the highest row that she has reached";
    EXPECT_EQ(count(463401), 1);
    player.tap(Vec2{384, 100});
    player.wait(1);
    EXPECT_FALSE(player.find("fifth_layer"));
    EXPECT_FALSE(player.find("tips01_reddot_icon"));
    expectBooksStayBalanced();
}

TEST_F(Review, LeavesOutTheContestsOfAPlayerWithoutAny)
{
    arrive();
    openEvent(Album);
    tap("tips01_start_icon", 6);
    // The third page is skipped because she has entered no contest, so the next turn leads
    // straight to the fourth.
    turnPage("second");
    turnPage("fourth");
    EXPECT_FALSE(player.find("second_layer"));
    EXPECT_EQ(player.read("date_added_label"), "----");
}

TEST_F(Review, DoesNotWaitForFiguresOfAnEventThatIsOver)
{
    arrive();
    openEvent(Album);
    // The event ends while its page is already open, so the tap itself has to find out. She must
    // stay on the first layer and not be left on the one that waits.
    passTime(400 * Day);
    tap("tips01_start_icon");
    EXPECT_TRUE(says("2412"));
    EXPECT_TRUE(player.find("tips01_layer"));
    EXPECT_FALSE(player.find("tips02_layer"));
}

TEST_F(Review, WaitsForItsLevelAndPaysOnce)
{
    arrive({.cleared = 104});
    openEvent(Album);
    EXPECT_FALSE(player.find("tips01_layer"));
    EXPECT_FALSE(ActivityHelper::isHaveCanGetActivityReward(&ActivityTemplate::get(Album)));
    player.takePicture("stories-album-locked");
    player.tap("tips03_goto_icon");
    EXPECT_TRUE(reaches(GameNumber::ChapterMap));

    // The two attempts of the same player carry different tranid values, so the second is a new
    // claim and not a repeat of the first, and it must be refused on its own account.
    const auto claim = [](wire::Player& who, const std::string& attempt) {
        return who.ask("/receive_anniversary", R"("activity_id":3447,"type":1,"tranid":")" + attempt + "\"");
    };
    EXPECT_NE(claim(secondAccount({.cleared = 104}), "a"), 0);
    wire::Player& further = secondAccount();
    EXPECT_EQ(claim(further, "a"), 0);
    EXPECT_NE(claim(further, "b"), 0);
}

} // namespace
