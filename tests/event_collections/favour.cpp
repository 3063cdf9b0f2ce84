/*
 * Plays one event in the client against a local server: gifts are sent for points, points reach
 * tiers with rewards, and clearing an episode brings gifts and opens the next one. enter() begins
 * a journey anew on the event's page. The last test goes past the pages and asks the server
 * directly, to see that it refuses by itself what it must not grant.
 */
#include "events/collections/FavorPoints.h"
#include "outside/server/events/Events.h"
#include "tests/event_collections/Collecting.h"

namespace {

constexpr int Captain = 35, Marmalade = 53501;

class Favour : public Collecting {
protected:
    // The points are put into the server's state for her arrival, so a test can begin close to the
    // last tier.
    void enter(int gifts, int points = 0)
    {
        arrive({.items = {{Marmalade, gifts}}, .day = FirstDay, .prepare = [points](outside::Player& her) {
                    her.state<outside::EventProgress>().add(Captain, points);
                }});
        ASSERT_TRUE(openEvent(Captain));
    }
};

TEST_F(Favour, AnEpisodeBringsGiftsAndOpensTheNext)
{
    enter(0);
    player.takePicture("favour-new");
    tap("send_gift_btn_layer");
    EXPECT_TRUE(says("2516"));
    player.wait(3);
    tap("episode_02");
    EXPECT_TRUE(says("401000"));
    tapIn("tier_0", "reward_icon");
    EXPECT_TRUE(player.find("view_bg")) << "it tells what it is";
    closePopups();

    tap("episode_01");
    player.takePicture("favour-summary");
    tap("button_40001");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    EXPECT_TRUE(player.seesSoon("Captain Finn"));
    player.wait(3);
    player.takePicture("favour-story");
    player.tap("skip_button");
    putOnADress();
    player.tap("submit_button");
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
    goOnToThePage();
    const int gifts = count(Marmalade);
    ASSERT_GE(gifts, 3);
    tap("episode_02");
    EXPECT_TRUE(player.find("button_40001"));
    closePopups();
    tap("episode_03");
    EXPECT_FALSE(player.find("button_40001"));
    player.wait(3);

    expectCountsOnce("/atvcopygivegift", [this] { tap("send_gift_btn_layer"); });
    // One sending takes all the gifts that she has, at ten points each.
    EXPECT_EQ(player.read("lovepoint_txt_label"), "Favour: " + std::to_string(10 * gifts));
    const int gold = count(Gold);
    tapIn("tier_0", "reward_icon");
    takeRewards();
    EXPECT_EQ(count(Gold), gold + 500);
    player.takePicture("favour-claimed");
    expectBooksBalance();

    comeAgain();
    ASSERT_TRUE(openEvent(Captain));
    EXPECT_TRUE(player.read("collect_label").ends_with("1/5"));
    // Index 1 is the second episode, which is open but not yet played.
    EXPECT_TRUE(favor_points::episodesOf(Captain).at(1).isNew);
    expectBooksBalance();
}

TEST_F(Favour, NoMoreGiftsGoThanTheLastTierNeeds)
{
    enter(7, 485);
    // The bar isn't linear in points: 485 of 500 would be 97 %.
    EXPECT_NEAR(favor_points::barPercentage(ActivityTemplate::get(Captain)), 98.5, 0.01);
    servers.game.listener().addFault({.path = "/atvcopygivegift", .rt = 9});
    tap("send_gift_btn_layer");
    EXPECT_TRUE(says("400002"));
    // After the refused sending, two taps in a row may cause one request, which makes two in all.
    // Fifteen points are missing, so two gifts go, five of the seven stay, and 485 + 20 is shown
    // as 500.
    player.tap("send_gift_btn_layer");
    player.tap("send_gift_btn_layer");
    EXPECT_TRUE(player.seesSoon("Favour +20"));
    player.wait(0.3);
    player.takePicture("favour-won");
    EXPECT_EQ(count(Marmalade), 5);
    EXPECT_EQ(player.read("lovepoint_txt_label"), "Favour: 500");
    tap("send_gift_btn_layer");
    EXPECT_TRUE(says("401001"));
    EXPECT_EQ(sent("/atvcopygivegift"), 2u);
    expectBooksBalance();

    passTime(UntilTheEnd);
    tapIn("tier_4", "reward_icon");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(claimsSent(), 0u);
}

TEST_F(Favour, NoEpisodeIsBegunOrJudgedOnceItIsOver)
{
    enter(0);
    tap("episode_01");
    // The page is already open when the event ends, so the time has to be looked at again on the
    // tap. The second journey lets it end between dressing and submitting.
    passTime(UntilTheEnd);
    player.tap("button_40001");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(shown(), GameNumber::ActivityScene);

    enter(0);
    tap("episode_01");
    tap("button_40001");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    player.wait(3);
    player.tap("skip_button");
    putOnADress();
    passTime(UntilTheEnd);
    player.tap("submit_button");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/stageclear"), 0u);
}

TEST_F(Favour, TheServerTakesOnlyGiftsThatAreOwnedAndWanted)
{
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Marmalade, 60}}});
    // A row is event, gifts and answer, and the order counts: 61 is one more than she owns, 50
    // bring the 500 points of the last tier, and after that even one gift is refused.
    for (const auto& [event, gifts, answer] : std::vector<std::array<int, 3>>{
             {Captain, 0, 9}, {Captain, -1, 9}, {3501, 1, 9}, {Captain, 61, 1}, {Captain, 50, 0}, {Captain, 1, 2}})
        EXPECT_EQ(ask(other, "/atvcopygivegift", {{"activity_id", event}, {"num", gifts}}), answer) << gifts;
    const std::map<std::string, int> locked{{"stage", 350002}, {"stamina", 30}};
    EXPECT_EQ(ask(other, "/stageclear", locked), 9);
}

} // namespace
