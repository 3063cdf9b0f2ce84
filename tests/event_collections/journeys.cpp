/*
 * Walks through the events of collecting and tasks: an exchange, a calendar, days of tasks, a grid
 * and goals of the whole server. A journey arrives on a day of the event, opens its page, taps,
 * and compares what she owns with what pages and requests show. Some change the server's state
 * behind the client, which learns of it by coming again. The tests of the server send requests
 * from a second account, past the pages. The last test checks on two screen shapes that buttons
 * are in sight.
 */
#include "Classes/game/util/state/GameManager.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Events.h"
#include "tests/event_collections/Collecting.h"
#include "tests/support/Tracked.h"

namespace {

constexpr int Market = 3501, Mornings = 3502, Apprentice = 3503, Quilt = 3504, Bunting = 3505;
constexpr int Favour = 35, Makeover = 3506, Rosettes = 3507, Bouquet = 3508;

class Collections : public Collecting {
protected:
    void tapLine(int line)
    {
        const Node* prize = player.find("line_reward_" + std::to_string(line));
        ASSERT_TRUE(prize);
        player.tap(prize->findByName(line < 3 ? "horizontal_reward_icon" : "vertical_reward_icon"));
        player.wait(0.7);
    }
    void finishGrid()
    {
        // Raises the counters that the grid has on the server to more than its tasks ask. The
        // client sees it after coming again, so the caller has to open the event anew.
        onServer([](outside::Player& her) {
            for (auto& [task, done] : her.state<outside::EventProgress>().counters[Quilt]) done = 5000;
        });
        comeAgain();
    }
    // Needs the page of a grid whose tasks are done. A new grid can be bought once all six lines
    // are claimed.
    void claimAllLines()
    {
        for (int line = 0; line < 6; ++line) {
            tapLine(line);
            takeRewards();
        }
    }
    // Tells which grid is on: the first begins with task 3501, the next one nine tasks later with
    // 3510.
    static int firstTaskOfGrid() { return ActivityHelper::getTask9BoxConfigByActivityId(Quilt).at(0)->id(); }
};

TEST_F(Collections, OnlyTheOwnCampGivesADiscount)
{
    arrive({.items = {{Seashells, 30}}, .day = FirstDay, .prepare = [](outside::Player& her) {
                her.state<outside::EventProgress>().camp = ActivityModel::Dark;
            }});
    ASSERT_TRUE(openEvent(Market));
    tap("gift_switch_layer");
    player.takePicture("collections-camp");
    tapReward(102);
    takeRewards();
    EXPECT_EQ(count(383502), 1);
    EXPECT_EQ(count(Seashells), 20) << "80 % of 12, rounded up";
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/3");

    tap("B_btn");
    EXPECT_EQ(player.read("collect_label"), "Collected: 0/3");
    EXPECT_FALSE(player.find("activity01_exchange_item_price_old"));
    // The other camp gives no discount, so this costs its full 7: 20 - 7 = 13.
    tapReward(2);
    takeRewards();
    EXPECT_EQ(count(Seashells), 13);
    player.takePicture("collections-other-camp");
    // This one costs 45 and 13 are left, so no third claim is sent.
    tapReward(0);
    EXPECT_EQ(claimsSent(), 2u);
    expectBooksBalance();

    const auto firstPrice = [this] {
        // Looks the cell up at each call, because the page may have built its cells again in
        // between.
        const Node* good = player.waitForScene<ActivityScene>()->currentView()->tierList().cell(0);
        return std::string(good->findByName("activity01_exchange_item_num_label")->userObjectAs<Label>()->text());
    };
    EXPECT_EQ(firstPrice(), "45");
    // Joins on the client alone; the event then makes the open page show its prices anew. 80 % of
    // 45 is 36.
    ActivityModel::getInstance()->selectedCamp = ActivityModel::Bright;
    engine::Events::get().dispatch("EVENT_GETACTIVITYREWARD");
    EXPECT_EQ(firstPrice(), "36") << "she has joined that camp while the page was there";
}

TEST_F(Collections, TheCalendarGivesOnePresentADay)
{
    arrive({.day = FirstDay});
    const int gold = count(Gold);
    Tracked tracked(servers.journal);
    ASSERT_TRUE(openEvent(Mornings));
    EXPECT_TRUE(player.find("activity07_reward_list_today_tips"));
    expectCountsOnce("/rcvactivityreward", [this] { tapReward(0); });
    takeRewards();
    EXPECT_EQ(count(Gold), gold + 300);
    EXPECT_FALSE(player.find("activity07_reward_list_today_tips"));
    EXPECT_TRUE(player.find("activity07_reward_list_next_tips"));
    player.wait(4);
    player.takePicture("collections-calendar");
    // The claim above may have taken more than one try, so the later taps are compared with the
    // count as it stands now.
    const std::size_t sent = claimsSent();
    tapReward(1);
    tapReward(0);
    EXPECT_EQ(claimsSent(), sent);

    nextDay();
    EXPECT_TRUE(player.waitFor("activity07_reward_list_today_tips", 1)) << "she hasn't left the page";
    tapReward(1);
    takeRewards();
    EXPECT_EQ(player.read("collect_label"), "Collected: 2/7");
    EXPECT_EQ(tracked.take({"dailySign"}), (Tracked::Events{"dailySign 3502 0", "dailySign 3502 1"}));
    expectBooksBalance();
}

TEST_F(Collections, ADayOfTasksOpensOnItsDate)
{
    arrive({.day = FirstDay});
    ASSERT_TRUE(openEvent(Apprentice));
    EXPECT_EQ(std::ranges::count(player.texts(), "0/2"), 1);
    player.takePicture("collections-days");
    tap("view_btn");
    EXPECT_FALSE(player.find("all_task_layer"));
    player.takePicture("collections-days-about");
    tap("view_btn");
    tap("claim_101");
    EXPECT_EQ(claimsSent(), 0u);
    backToMap();
    // Clearing two levels finishes both tasks of the first day, on which the three claims below
    // rest.
    clearLevel(101, {{Gold, 150}});
    clearLevel(102, {{Gold, 150}});
    comeAgain();

    ASSERT_TRUE(openEvent(Apprentice));
    const int diamonds = count(Diamonds);
    Tracked tracked(servers.journal);
    tracked.take({});
    for (const char* button : {"claim_101", "claim_102", "claim_whole_day"}) {
        expectCountsOnce("/rcvactivityreward", [&] { tap(button); });
        takeRewards();
    }
    EXPECT_EQ(count(Diamonds), diamonds + 10);
    EXPECT_TRUE(player.find("day_completed_icon"));
    EXPECT_EQ(
        tracked.take({"activityReward", "limitedTask"}),
        (Tracked::Events{"activityReward 3503 101", "limitedTask 3503 3 101 10001", "activityReward 3503 102",
                         "limitedTask 3503 3 102 30001", "activityReward 3503 100", "limitedTask 3503 3 100 20001"}));
    expectBooksBalance();

    comeAgain();
    ASSERT_TRUE(openEvent(Apprentice));
    EXPECT_TRUE(player.find("task_locker_icon")) << "it shows day 2, which hasn't come";
    nextDay();
    player.wait(2);
    closePopups();
    EXPECT_FALSE(player.find("task_locker_icon")) << "it opens before her eyes";
    EXPECT_EQ(player.read("all_task_num_label"), "0/3");
    expectBooksBalance();
    // Day 1 is chosen by hand before leaving. The page opened at day 2 by itself, so staying there
    // couldn't tell whether it remembers.
    tap("day_1");
    open(GameNumber::DressStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    EXPECT_TRUE(player.find("reward_claimed_icon")) << "it shows the day that she has left";
    tap("day_2");
    tap("go_201");
    EXPECT_TRUE(reaches(GameNumber::DressStore));
}

TEST_F(Collections, AGridIsFinishedAndRedrawn)
{
    arrive({.items = {{Diamonds, 100}}, .day = FirstDay});
    clearLevel(101, {{Gold, 400}});
    comeAgain();
    ASSERT_TRUE(openEvent(Quilt));
    EXPECT_FALSE(player.find("sudoku_refresh_layer"));
    player.takePicture("collections-grid");
    tap("sudoku_task_1");
    EXPECT_EQ(player.read("task_progress_label"), "1/3");
    tap("title_close");
    tap("sudoku_task_3");
    player.takePicture("collections-grid-task");
    tap("button_40077");
    tapLine(0);
    EXPECT_TRUE(player.find("view_bg")) << "it tells what is inside";
    EXPECT_EQ(claimsSent(), 0u);

    finishGrid();
    ASSERT_TRUE(openEvent(Quilt));
    player.takePicture("collections-grid-done");
    tap("offers_button");
    // This button turns the offer down and button_002 takes it, as the requests show.
    tap("button_001");
    EXPECT_EQ(servers.journal.count("/refreshsudoku"), 0u);
    claimAllLines();
    const int diamonds = count(Diamonds);
    Tracked tracked(servers.journal);
    tracked.take({});
    // The step opens the offer itself, because it can run for more than one try. The diamonds must
    // go once all the same: 20 for one new grid.
    expectCountsOnce("/refreshsudoku", [this] {
        player.wait(2.5);
        tap("offers_button");
        player.tap("button_002");
    });
    player.wait(1);
    EXPECT_EQ(count(Diamonds), diamonds - 20);
    EXPECT_EQ(firstTaskOfGrid(), 3510);
    EXPECT_EQ(tracked.take({"Sudoku"}), (Tracked::Events{"Sudoku 3504 3", "Sudoku 3504 3"})) << "one for each try";
    // The count of finished tasks outlasts the redraw, so its reward can still be claimed with the
    // new grid on the page.
    EXPECT_EQ(player.read("sudoku_reward_count_label"), "9/9");
    tap("sudoku_reward_icon");
    takeRewards();
    EXPECT_EQ(count(323502), 1);
    expectBooksBalance();

    finishGrid();
    ASSERT_TRUE(openEvent(Quilt));
    // The label counts the day's redraws, one of two so far. The new day sets it back to 0 but
    // leaves a grid with unclaimed lines alone.
    EXPECT_TRUE(player.read("refresh_label").ends_with("(1/2)"));
    nextDay();
    EXPECT_TRUE(player.read("refresh_label").ends_with("(0/2)")) << "its lines aren't claimed, so it stays";
    claimAllLines();
    player.wait(2.5);
    // The offer is open when the day changes. By now all lines are claimed, so the day brings the
    // first grid again by itself, and agreeing must not pay for another.
    tap("offers_button");
    nextDay();
    EXPECT_EQ(firstTaskOfGrid(), 3501);
    const std::size_t redrawn = sent("/refreshsudoku");
    tap("button_002");
    EXPECT_EQ(sent("/refreshsudoku"), redrawn) << "the day has brought a new grid while she was asked";
    expectBooksBalance();
}

TEST_F(Collections, TheLastDayPromisesNothingForTomorrow)
{
    // The event lasts 21 days, so this is its last.
    arrive({.day = FirstDay + 20});
    ASSERT_TRUE(openEvent(Mornings));
    tapReward(0);
    takeRewards();
    EXPECT_FALSE(player.find("activity07_reward_list_next_tips"));
    player.takePicture("collections-calendar-last-day");
    backToMap();
    ASSERT_TRUE(openEvent(Quilt));
    finishGrid();
    ASSERT_TRUE(openEvent(Quilt));
    EXPECT_EQ(player.read("refresh_time_label"), "Today is the last day!") << "no other grid will come by itself";
    player.takePicture("collections-grid-last-day");

    // Para1 begins with a number that tells what a task counts. One that counts once a day
    // couldn't be finished on a grid bought on the last day, so the table must hold none.
    constexpr int SignIn = 54; // once a day
    for (const ActivityTaskTemplate& task : ActivityTaskTemplate::all())
        EXPECT_NE(leadingInt(task.Para1), SignIn) << "she can buy a new grid today, but not finish it: " << task.id();
}

TEST_F(Collections, TheServerSellsOnlyTheNextGridAfterAFinishedOne)
{
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Diamonds, 70}}, .day = FirstDay});
    const auto buy = [&](int event, int row) {
        return ask(other, "/refreshsudoku", {{"activity_id", event}, {"buy_id", row}});
    };
    // Writes the six claims straight into the second account's state, so no task has to be done. A
    // redraw takes them away, hence they are written again for the next grid.
    const auto claimLines = [&] {
        onServer(
            [](outside::Player& her) {
                for (int line = 0; line < 6; ++line) her.state<outside::EventProgress>().claims[Quilt][line] = 1;
            },
            other.code);
    };
    // The first try comes before the lines are claimed. After that the wrong event is refused, and
    // so is row 402 before 401: rows sell in order, and after two of them a third isn't sold.
    EXPECT_EQ(buy(Quilt, 401), 2);
    claimLines();
    EXPECT_EQ(buy(Mornings, 401), 9);
    EXPECT_EQ(buy(Quilt, 402), 9);
    EXPECT_EQ(buy(Quilt, 401), 0);
    claimLines();
    EXPECT_EQ(buy(Quilt, 402), 0);
    EXPECT_EQ(other.number("/diamond"), 40);
    claimLines();
    EXPECT_EQ(buy(Quilt, 403), 9);
}

TEST_F(Collections, AGoalOfTheWholeServerNeedsAnOwnShare)
{
    constexpr int WithEvents = 104; // a player whom they have just opened for can join in
    arrive({.cleared = WithEvents, .day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Diamonds, 1000}}, .day = FirstDay});
    // Two boxes add 12 to the 36 of the residents, which makes 48. Six, the yield of one box, is
    // also the share that she is given below.
    ASSERT_EQ(other.ask("/giftbuy", R"("channel":"","gid":103501,"num":2,"indexs":"","stamina":30)"), 0);
    comeAgain();
    ASSERT_TRUE(openEvent(Bunting));
    EXPECT_EQ(GameManager::getInstance()->activityData.getActivityPlane(Bunting, 0), 48) << "six residents have 36";
    // The layer has one child for each digit: two for 48, three once ten more boxes lift the total
    // past 100.
    EXPECT_EQ(player.find("total_num_layer")->children().size(), 2u);
    player.takePicture("collections-server-about");
    tap("gift_switch_layer");
    // She has no share of her own yet, so the page refuses by itself and sends no claim.
    tapReward(0);
    EXPECT_TRUE(says("2586"));
    EXPECT_EQ(claimsSent(), 0u);

    onServer([](outside::Player& her) { her.state<outside::EventProgress>().shares[Bunting] = 6; });
    comeAgain();
    ASSERT_TRUE(openEvent(Bunting));
    EXPECT_EQ(player.read("total_mine_label"), "Your share: 6");
    tap("gift_switch_layer");
    tapReward(1);
    takeRewards();
    player.takePicture("collections-server");
    tapReward(2);
    EXPECT_EQ(claimsSent(), 1u);
    expectBooksBalance();
    ASSERT_EQ(other.ask("/giftbuy", R"("channel":"","gid":103501,"num":10,"indexs":"","stamina":30)"), 0);
    // The page asks for the total again while it is open; five minutes and a second are enough for
    // that.
    passTime(301);
    EXPECT_EQ(player.find("total_num_layer")->children().size(), 3u) << "the page hears of the others";
    player.wait(3);
    tap("button_40085");
    EXPECT_TRUE(reaches(GameNumber::IapStore));
    EXPECT_TRUE(player.seesSoon("Box of Bunting")) << "she has to look for it";
}

TEST_F(Collections, TheLaneReachesAllGoalsOfTheWholeServerButForHerShare)
{
    arrive({.day = FirstDay});
    wire::Player& she = secondAccount();
    // The sum is read from the answer to the request just before, so the two belong together.
    const auto total = [&](const char* path, int event) {
        EXPECT_EQ(ask(she, path, {{"atv_id", event}}), 0);
        return she.number("/sum");
    };
    EXPECT_EQ(total("/getbuyserver", Bunting), 36);
    EXPECT_EQ(total("/getflowerserver", Bouquet), 12);
    // The total grows as the days pass, without anyone buying. Near the end it must stop short of
    // the last goal by one share, 6 for Bunting and 2 for Bouquet, which is left to her.
    passTime(10 * 86400);
    EXPECT_THAT(total("/getbuyserver", Bunting), testing::AllOf(testing::Gt(80), testing::Lt(110)));
    passTime(9 * 86400);
    EXPECT_EQ(total("/getbuyserver", Bunting), 150) << "of 156: one share is missing";
    EXPECT_EQ(total("/getflowerserver", Bouquet), 70) << "of 72";
}

TEST_F(Collections, WhatPresentsInTheLookbookHaveEarnedIsClaimed)
{
    constexpr int Rosette = 53502;
    arrive({.items = {{Rosette, 4}}, .day = FirstDay, .prepare = [](outside::Player& her) {
                her.state<outside::EventProgress>().shares[Bouquet] = 2;
            }});
    const int gold = count(Gold);
    ASSERT_TRUE(openEvent(Rosettes));
    tap("gift_switch_layer");
    tapReward(0);
    takeRewards();
    // Two rosettes are left, as many as the reward took, so this is refused because it is claimed
    // and not for lack of them.
    tapReward(0);
    EXPECT_TRUE(says("2413"));
    EXPECT_EQ(count(Rosette), 2);

    // Leads on to Bouquet, where the two shares written for her arrival reach reward 0 but not
    // reward 1.
    tap("next_btn");
    tap("gift_switch_layer");
    tapReward(0);
    takeRewards();
    tapReward(1);
    EXPECT_TRUE(says("2586"));
    EXPECT_EQ(count(Gold), gold + 600 + 800);
    expectBooksBalance();
    tap("button_40085");
    EXPECT_TRUE(reaches(GameNumber::LookBookHomePage));
}

TEST_F(Collections, AnEventThatHasEndedGivesNothing)
{
    for (const int event : {Market, Mornings, Bunting}) {
        SCOPED_TRACE(event);
        // She comes on the last day, and it passes with the page open. 100 shells cover the price
        // of 45, so a refusal at the Market comes from the date.
        arrive({.items = {{Seashells, 100}}, .day = FirstDay + 20});
        ASSERT_TRUE(openEvent(event));
        if (event != Mornings) tap("gift_switch_layer");
        passTime(86400);
        tapReward(0);
        EXPECT_TRUE(says("2412"));
    }
    EXPECT_EQ(claimsSent(), 0u);
}

TEST_F(Collections, TheServerRefusesWhatThePagesRefuse)
{
    enum { Granted = 0, TooFewTokens = 1, NotReached = 2, ClaimedAlready = 3, Failed = 9 };
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Seashells, 30}}});
    // The rows below are asked in order on one account. With 30 shells the reward at 45 is
    // refused, while the one at 7 is granted and then refused as claimed. The calendar's second
    // present stays closed even after the first is taken, since the day is still the same.
    const auto claim = [&](int event, int reward) {
        return ask(other, "/rcvactivityreward", {{"activity_id", event}, {"reward_id", reward}});
    };
    // clang-format off
    for (const auto& [event, reward, answer] : std::vector<std::array<int, 3>>{
             {Market, 0, TooFewTokens},     {Market, 2, Granted},          {Market, 2, ClaimedAlready},
             {Mornings, 1, NotReached},     {Mornings, 0, Granted},        {Mornings, 1, NotReached},
             {Apprentice, 101, NotReached}, {Apprentice, 100, NotReached}, {Apprentice, 201, NotReached},
             {Quilt, 0, NotReached},        {Quilt, 6, NotReached},        {Rosettes, 0, TooFewTokens},
             {Bunting, 0, NotReached},      {Bouquet, 0, NotReached},
             {Favour, 0, NotReached},       {Makeover, 0, NotReached}})
        EXPECT_EQ(claim(event, reward), answer) << "reward " << reward << " of " << event;
    // clang-format on
    for (const int event : {Market, Mornings, Apprentice, Quilt, Bunting, Favour, Makeover, Rosettes, Bouquet})
        for (const int unknown : {-1, 77}) EXPECT_EQ(claim(event, unknown), Failed) << unknown << " of " << event;
    EXPECT_EQ(ask(other, "/getflowerserver", {{"atv_id", Bunting}}), Failed);
    EXPECT_EQ(ask(other, "/getflowerserver", {{"atv_id", Bouquet}}), Granted);

    passTime(UntilTheEnd);
    // 23 shells are left, more than the 12 that this costs, so it is the end of the event that
    // makes the claim fail.
    EXPECT_EQ(claim(Market, 102), Failed);
    EXPECT_EQ(ask(other, "/getflowerserver", {{"atv_id", Bouquet}}), Failed);
}

// Hands the shape under test to the base, so that the journey runs on a screen of that size.
class CollectionsOnScreens : public Collecting, public testing::WithParamInterface<engine::Size> {
protected:
    CollectionsOnScreens() : Collecting(GetParam()) {}
};

TEST_P(CollectionsOnScreens, WhatTakesTapsIsInSight)
{
    arrive({.day = FirstDay});
    ActivityScene* scene = openEvent(Apprentice);
    ASSERT_TRUE(scene);
    // Goes into the picture names, so that the two shapes don't overwrite each other's pictures.
    const std::string shape = GetParam().width > 768 ? "wide" : "tall";
    for (const auto& [event, button] : std::map<int, std::string>{{Favour, "send_gift_btn_layer"},
                                                                  {Market, "A_btn"},
                                                                  {Apprentice, "claim_whole_day"},
                                                                  {Quilt, "sudoku_reward_icon"},
                                                                  {Makeover, "activity_challenge_btn"},
                                                                  {Rosettes, "gift_switch_layer"},
                                                                  {Bouquet, "button_40085"}}) {
        scene->showActivityView(event);
        player.wait(1);
        player.takePicture("collections-" + shape + "-" + std::to_string(event));
        const Node* node = player.find(button);
        ASSERT_TRUE(node) << button;
        // A button beyond the edge would still be found by name, so its middle is compared with
        // the bounds of the scene.
        EXPECT_TRUE(Rect({}, scene->contentSize()).contains(Player::middleOf(node))) << button;
    }
}

INSTANTIATE_TEST_SUITE_P(Shapes, CollectionsOnScreens,
                         testing::Values(engine::Size{768, 1664}, engine::Size{1024, 1363}));

} // namespace
