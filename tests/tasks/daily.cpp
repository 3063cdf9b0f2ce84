/*
 * Plays the daily tasks, the weekly page, the points boxes, the sign-in calendar and the monthly
 * card through the real dialog, against a server that the tests can prepare, delay or make fail. A
 * test usually writes its starting state into the server's player before arrival, opens the
 * dialog, taps and then collects the rewards. What came of it is read from labels, from the game's
 * own state and from the number of requests sent. Many tests close by comparing the books of both
 * sides, some also by logging in again and expecting the same progress.
 */
#include "tests/tasks/TaskJourney.h"

#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/tasks/DailyTaskDialog.h"
#include "config/tables/Tasks.h"
#include "engine/core/Clock.h"
#include "outside/server/Rules.h"
#include "outside/server/shops/Purchases.h"
#include "tests/support/OtherTables.h"

namespace {

using outside::Tasks;

const std::string Claim = buttonName(40012);
enum { SignIn = 1, OneLevel = 2, FourLevels = 3, Spend = 4, Tea = 7, EightLevels = 8, LargeCard = 2402 };
// Keys into the counts of a day or a week, unlike the task ids above. One count feeds several
// tasks: four under Levels make both OneLevel and FourLevels claimable.
constexpr int Levels = 80, GoldSpent = 62;

std::string task(int id) { return "task_entry_layer_" + std::to_string(id); }
std::string day(int id) { return "sign_entry_layer_" + std::to_string(id); }

class Daily : public TaskJourney {
protected:
    // Writes the task state into the server's player as part of arriving, so the game first learns
    // of it by logging in. Stamina is set explicitly, by default to none.
    void arriveWith(const std::function<void(Tasks&)>& prepare, int stamina = 0)
    {
        arrive({.items = {{ItemId::Stamina, stamina}},
                .prepare = [&](outside::Player& known) { prepare(known.state<Tasks>()); }});
    }
    void openTasks()
    {
        openWith("task_button");
        player.tap("daily_task_tab_layer");
        player.wait(0.6);
    }
    void tapTask(int id)
    {
        scrollTo(id);
        tapIn(task(id), Claim);
    }
    // Drags the list by 200 until the row's middle lies more than 110 above that of the collect
    // button, so that a tap on the row doesn't land on the button. It gives up after eight drags
    // without failing; the tap that follows then has to show it.
    void scrollTo(int id)
    {
        const auto isInView = [&] {
            const Node* row = player.find(task(id));
            return row && Player::middleOf(row).y > Player::middleOf(player.find("daily_click_collection_btn")).y + 110;
        };
        for (int drags = 0; drags < 8 && !isInView(); ++drags) {
            player.drag(Vec2{200, 500}, Vec2{200, 700}, 1);
            player.wait(1);
        }
    }
    // The icon is looked up below the box's own tag because the icon's name alone doesn't tell one
    // box from another. The dialog must be open, as nothing here checks for null.
    Node* box(int id) { return player.find("point_bg")->parent()->childByTag(id)->findByName("point_reward_box_icon"); }
    // The badge is a sibling of the count label and is found by its tag. A badge that is missing
    // and one that is hidden both count as none.
    bool weekHasBadge()
    {
        constexpr int BadgeTag = 24545;
        const Node* place = player.find("weekly_task_tab_layer")->findByName("weekly_task_tab_count_label");
        const Node* badge = place->parent()->childByTag(BadgeTag);
        return badge && badge->isVisible();
    }

    // Weekly ids go in negated, since both kinds use the same numbers: daily task 1 is kept under
    // 1, weekly task 1 under -1.
    static std::map<int, int> progress()
    {
        std::map<int, int> all;
        for (const auto& [id, each] : game().dailyTasks) all[id] = each.progress;
        for (const auto& [id, each] : game().weeklyTasks) all[-id] = each.progress;
        return all;
    }
    void expectSameAfterLogin()
    {
        expectBooksBalance();
        // A copy, so it stays as it was while the new login replaces the game's tasks.
        const auto before = progress();
        comeAgain();
        EXPECT_EQ(progress(), before);
    }
};

TEST_F(Daily, LevelsAndSweepsFinishTasksWhosePointsOpenBoxes)
{
    arrive({.items = {{ItemId::Stamina, 60}}, .cleared = 102, .prepare = [](outside::Player& known) {
                // The week starts at 120, and the label must read 160 at the end: the daily tasks
                // claimed here add 40 to the week as well as to the day.
                known.state<Tasks>().week.points = 120;
            }});
    play(101, outside::A);
    closePopups();
    map()->showLevelSummaryByLevel(101);
    player.wait(1);
    player.tap("button_40097");
    player.wait(2);
    player.tap(Vec2{20, 20}); // her new level
    player.wait(5);
    closePopups();
    // One clear by playing and five from the button on the level's summary. Progress isn't cut off
    // at the target, hence "6/4" below.
    EXPECT_EQ(game().dailyTasks[FourLevels].progress, 6);
    EXPECT_EQ(game().dailyTasks[EightLevels].progress, 6) << "a task counts before it opens";

    openWith("task_button");
    player.takePicture("tasks-daily");
    EXPECT_FALSE(player.find(task(EightLevels)));
    EXPECT_EQ(readIn(task(FourLevels), "task_entry_progress_label"), "6/4");
    // Counted after the levels, so that the differences below come from claims alone.
    const int gold = count(ItemId::Gold), diamonds = count(ItemId::Diamonds);
    tapTask(OneLevel);
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 150);
    EXPECT_EQ(player.read("integral_num_label"), "15");

    // The box isn't earned yet, so the tap opens a preview of its contents and sends nothing. The
    // same tap further down, after more points, claims it.
    player.tap(box(1));
    player.wait(0.6);
    player.takePicture("tasks-box-preview");
    EXPECT_TRUE(player.sees("x200"));
    EXPECT_EQ(sent("/receivedailytaskpointreward"), 0);
    player.tap(Vec2{384, 200});
    player.wait(0.8);

    player.tap("daily_click_collection_btn");
    takeRewards();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 3);
    player.takePicture("tasks-boxes-wait");
    player.tap(box(1));
    takeRewards();
    EXPECT_TRUE(weekHasBadge());
    player.tap("weekly_reward01_layer");
    takeRewards();
    EXPECT_FALSE(weekHasBadge());
    // 150 from OneLevel, 200 from the box, as its preview said, and 1000 from the weekly reward.
    // Collecting the remaining tasks brought diamonds but no gold.
    EXPECT_EQ(count(ItemId::Gold), gold + 150 + 200 + 1000);
    EXPECT_EQ(player.read("point_cumulative_label"), "160");

    player.tap("daily_click_collection_btn");
    EXPECT_TRUE(says("401020"));
    // One request for OneLevel and one for all that the collect button gathered. The last tap on
    // that button found nothing left, so it only showed the tip.
    EXPECT_EQ(sent("/getdtaskreward"), 2);
    expectSameAfterLogin();
}

TEST_F(Daily, FreeStaminaComesOnlyInItsWindowAndAsksBeyondTheLimit)
{
    // She starts 15 below the limit, so that the reward can go beyond it. The game then asks
    // first, and after a yes she ends at exactly MostStamina.
    arriveWith([](Tasks&) {}, MostStamina - 15);
    // POSIX turns the sign round: "HERS-2" is two hours ahead of UTC, so her 17:00 is 15:00 there.
    // The C library takes up a changed TZ only with tzset(), which is why it follows both changes.
    setenv("TZ", "HERS-2", 1);
    tzset();
    openTasks();
    scrollTo(Tea);
    EXPECT_TRUE(player.sees("from 17:00 to 20:00")) << "by her own clock, two hours ahead of UTC";
    player.takePicture("tasks-tea");
    unsetenv("TZ");
    tzset();
    // Outside the window the tap must not even lead to the question.
    tapTask(Tea);
    player.wait(1);
    EXPECT_FALSE(player.find("button_001"));
    closePopups();

    openTasks();
    passTime(3 * Hour + 60); // with the tasks open
    player.wait(1.1);
    tapTask(Tea);
    player.wait(0.8);
    player.tap("title_close");
    player.wait(0.8);
    EXPECT_EQ(sent("/getdtaskreward"), 0) << "she has declined";

    tapTask(Tea);
    player.wait(0.8);
    player.tap("button_001");
    takeRewards();
    EXPECT_EQ(count(ItemId::Stamina), MostStamina);
    expectSameAfterLogin();
    EXPECT_FALSE(game().canReceiveEnergyReward());
}

TEST_F(Daily, TheCalendarOpensByItselfAndGoesOnWithTheDays)
{
    arrive({.day = 4, .popups = true, .prepare = [](outside::Player& known) { // a Friday
                // Ids are made of the page and the day on it: after 128 come 129 and 130, the last
                // of page 1, and then 201. Signing on Friday, Saturday and Sunday thus crosses the
                // page.
                known.state<Tasks>().lastSigned = 128;
            }});
    // Other offers may come before the calendar. Each round waits up to 1.5 seconds for it and
    // otherwise closes what is in front with the back button.
    for (int offers = 0; offers < 5 && !player.waitUntil([this] { return player.find("sign_layer"); }, 1.5); ++offers)
        player.pressBack();
    ASSERT_TRUE(player.find(day(129)));
    player.wait(1);
    player.takePicture("tasks-calendar");
    // Tomorrow's entry can be tapped but sends nothing.
    player.tap(day(130));
    player.wait(0.5);
    EXPECT_EQ(sent("/dailysign"), 0);
    const int gold = count(ItemId::Gold);
    player.tap(day(129));
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 400);
    EXPECT_TRUE(partOf(day(129), "sign_entry_claimed"));
    EXPECT_FALSE(partOf(day(130), "sign_entry_choose"));

    player.tap("daily_task_tab_layer");
    player.wait(0.6);
    EXPECT_TRUE(isMarked("task_button"));
    tapTask(SignIn);
    takeRewards();
    EXPECT_FALSE(isMarked("task_button"));

    nextDay();
    // Midnight clears the day's points, while the week keeps the 10 from SignIn until Sunday
    // begins a new one.
    EXPECT_EQ(player.read("integral_num_label"), "0");
    EXPECT_EQ(player.read("point_cumulative_label"), "10");
    player.tap("sign_tab_layer");
    player.tap(day(130));
    takeRewards();
    EXPECT_EQ(count(322301), 1);
    // Page 2 must not show on the day that finishes page 1, only from the next day on.
    EXPECT_FALSE(player.find(day(201)));
    expectBooksBalance();

    nextDay(); // Sunday
    EXPECT_TRUE(partOf(day(201), "sign_entry_choose"));
    EXPECT_EQ(game().weeklyTaskPoints, 0);
    player.takePicture("tasks-calendar-page-2");
    player.tap(day(201));
    takeRewards();
    expectSameAfterLogin();
    EXPECT_FALSE(game().summaryData.isSignInRewardAvail());
}

TEST_F(Daily, MonthlyCardsGiveTheirPackageEachDayOrLeadToTheStore)
{
    arrive({.items = {{ItemId::Stamina, 0}}, .prepare = [this](outside::Player& known) {
                // Thirty hours reach into the next day but not into the one after. That makes two
                // claims, one in each round of the loop below, and then the row offers the store
                // instead.
                known.state<outside::Purchases>().cards[102402] = now() + 30 * Hour;
            }});
    openTasks();
    player.takePicture("tasks-cards");
    tapIn(task(LargeCard), "card_gift");
    player.wait(0.8);
    player.takePicture("tasks-card-rewards");
    EXPECT_TRUE(player.find("gift_item_layer_4"));
    player.tap("button_001");
    player.wait(0.8);

    for (int days = 0; days < 2; ++days) {
        tapIn(task(LargeCard), Claim);
        takeRewards();
        expectBooksBalance();
        nextDay();
    }
    EXPECT_FALSE(partOf(task(LargeCard), Claim)) << "it has run out";

    tapIn(task(LargeCard), buttonName(40061));
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    PBase::getInstance()->onBackButtonClick();
    EXPECT_TRUE(player.waitFor(task(LargeCard)));
}

TEST_F(Daily, TheWeeklyPageGivesPointsToTheWeekOnly)
{
    arriveWith([](Tasks& tasks) { tasks.week.counts[Levels] = 20; });
    openTasks();
    player.tap("weekly_task_tab_layer");
    player.wait(1.2);
    player.takePicture("tasks-weekly");
    EXPECT_FALSE(player.read("weekly_notice_label_001").empty());
    // Only the chosen page exists, so the other's rows, which have the same names, can't be found
    // by mistake.
    EXPECT_FALSE(player.find("daily_task_layer"));
    expectCountsOnce("/getwtaskreward", [this] { tapIn(task(1), Claim); });
    takeRewards();
    EXPECT_EQ(player.read("integral_num_label"), "40");
    EXPECT_EQ(game().dailyTaskPoints, 0);
    player.tap("daily_task_tab_layer");
    EXPECT_FALSE(player.find("weekly_task_layer"));
}

TEST_F(Daily, LostRepliesAndDoubleTapsGiveOnce)
{
    arriveWith([](Tasks& tasks) { tasks.day.counts = {{Levels, 4}, {GoldSpent, 500}}; });
    openTasks();
    expectCountsOnce("/getdtaskreward", [this] { tapTask(FourLevels); });
    takeRewards();
    expectCountsOnce("/receivedailytaskpointreward", [this] { player.tap(box(1)); });
    takeRewards();

    const int gold = count(ItemId::Gold);
    scrollTo(OneLevel);
    // The spot is kept because the row may change with the first tap. Both taps then hit the same
    // place with no wait between them.
    const Vec2 button = Player::middleOf(partOf(task(OneLevel), Claim));
    player.tap(button);
    player.tap(button);
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 150);
    // One request for each of the two tasks, so the second of the double taps sent none.
    EXPECT_EQ(sent("/getdtaskreward"), 2);

    player.tap("sign_tab_layer");
    expectCountsOnce("/dailysign", [this] { player.tap(day(101)); });
    takeRewards();
    expectSameAfterLogin();
}

TEST_F(Daily, WhatCameLateIsNoLongerOnOffer)
{
    arriveWith([](Tasks& tasks) { tasks.day.counts = {{Levels, 4}}; });
    openTasks();
    // The server gives the reward, but the game doesn't hear of it and still takes the task as
    // open.
    loseNextReply("/getdtaskreward");
    tapTask(FourLevels);
    EXPECT_TRUE(says("400002"));
    closePopups();
    openTasks();
    tapTask(OneLevel); // which begins with the question about the other one
    takeRewards();
    player.wait(1);
    EXPECT_EQ(player.read("point_cumulative_label"), "25");
    scrollTo(FourLevels);
    EXPECT_TRUE(partOf(task(FourLevels), "task_entry_reward_claimed"));
    expectBooksBalance();
}

TEST_F(Daily, YesterdaysLostClaimIsNotTodays)
{
    arriveWith([](Tasks& tasks) { tasks.day.counts[Levels] = 1; });
    const int gold = count(ItemId::Gold);
    openTasks();
    loseNextReply("/getdtaskreward");
    tapTask(OneLevel);
    EXPECT_TRUE(says("400002"));

    passTime(outside::secondsToNextDay(now()) + 600); // the server meets her on the new day
    closePopups();
    // No level is played on the new day, so the game and the server are each told of one.
    game().changeDailyTaskProgress(Levels, 1);
    onServer([](outside::Player& known) { known.state<Tasks>().day.counts[Levels] = 1; });
    openTasks();
    // Yesterday's claim did reach the server and gave 150. The first tap today only settles that
    // one, so the server stands at 150 more; the second claims today's and makes it 300.
    for (int claims = 1; claims <= 2; ++claims) {
        tapTask(OneLevel);
        takeRewards();
        onServer([&](outside::Player& known) { EXPECT_EQ(known.count(ItemId::Gold), gold + claims * 150); });
    }
}

// The server counts by its own clock, which can be a second ahead of hers.
TEST_F(Daily, ASignInWhileTheDayTurnsCountsForTheDayOnWhichTheServerGotIt)
{
    for (const int ahead : {0, 1}) {
        SCOPED_TRACE(ahead);
        arrive({.hour = 10});
        openTasks();
        player.tap("sign_tab_layer");
        player.wait(1);
        // Waits for a second to begin, so that nearly all of the last second before midnight is
        // left for the tap.
        player.waitUntil([this, second = now()] { return now() > second; });
        engine::Clock::advance(outside::secondsToNextDay(now()) - 1);
        servers.game.shiftClock(ahead);
        tapUnanswered(day(101), "/dailysign");
        // With ahead at 0 the server got the request a second before midnight, and the game passes
        // midnight before the reply is let go. With ahead at 1 the server was already in the new
        // day, so today's sign-in is used up.
        engine::Clock::advance(1 - ahead);
        servers.game.listener().release();
        player.wait(5);
        EXPECT_EQ(game().summaryData.isSignInRewardAvail(), ahead == 0);
        closePopups();
        expectBooksBalance();
    }
}

TEST_F(Daily, WhatIsAnsweredBeforeTheGameHasSeenTheNewDayCountsForIt)
{
    arrive();
    PBase::getInstance()->showShareLayer(nullptr, "", 0);
    player.wait(2);
    player.tap("share_facebook");
    // The clock jumps before another frame has run, so the answer comes after midnight while the
    // game still holds the old day.
    engine::Clock::advance(static_cast<double>(outside::secondsToNextDay(now()) + 1));
    player.wait(3);
    expectBooksBalance();
}

TEST_F(Daily, ARefusalShowsItsTipAndChangesNothing)
{
    arriveWith([](Tasks& tasks) { tasks.day = {.counts = {{Levels, 1}}, .points = 30}; });
    openTasks();
    servers.game.listener().addFault({.path = "/getdtaskreward", .rt = 9});
    tapTask(OneLevel);
    EXPECT_TRUE(says("400002"));
    EXPECT_FALSE(map()->isCovered());
    EXPECT_TRUE(partOf(task(OneLevel), Claim));
    expectBooksBalance();

    // Another phone was quicker.
    onServer([](outside::Player& known) {
        known.state<Tasks>().day.received = {OneLevel};
        known.state<Tasks>().day.boxes = {1};
    });
    const int gold = count(ItemId::Gold);
    player.wait(4);
    // The game still offers the claim, as it hasn't heard of the other one. The server's answer
    // must mark task and box as received without adding gold.
    tapTask(OneLevel);
    EXPECT_TRUE(says("401020"));
    player.wait(4);
    player.tap(box(1));
    EXPECT_TRUE(player.waitUntil([] { return game().getDailyTaskPointStatus(1) == 1; }, 2));
    EXPECT_EQ(count(ItemId::Gold), gold);
}

TEST_F(Daily, TablesWithoutBoxesOrTargetsAndAReplyWithoutItem)
{
    OtherTables tables;
    // The first task has no target, so it can be claimed at once without a level played. The
    // second has no start either and must not appear.
    tables.set<DailyTaskTemplate>({{.Key = "1", .Para1 = "80", .Description = "Nothing", .Point = 5, .TaskStart = 101},
                                   {.Key = "2", .Para1 = "80", .Description = "Never"}});
    tables.set<DailyTaskIntegrateTemplate>({});
    // Without a number of items the day is still marked as signed, but no reward window opens.
    tables.set<SignInTemplate>({{.Key = "101", .Page = 1, .ItemId = ItemId::Gold}});
    arrive();
    DailyTaskDialog* dialog = DailyTaskDialog::showView(map(), DailyTaskPage::Daily);
    player.wait(1);
    EXPECT_FALSE(player.sees("Never"));
    player.tap(dialog->getFristClaimButton());
    EXPECT_TRUE(player.waitUntil([this] { return player.read("integral_num_label") == "5"; }, 2));

    player.tap("sign_tab_layer");
    player.tap(day(101));
    EXPECT_TRUE(player.waitUntil([this] { return partOf(day(101), "sign_entry_claimed"); }, 2));
    EXPECT_FALSE(player.find("item_detail"));
    expectBooksBalance();
}

} // namespace
