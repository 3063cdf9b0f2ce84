/*
 * Plays the goals of the first week through their dialog: finishing and claiming them, the reward
 * for the whole day, the tabs of days to come and the buttons that lead to other scenes. Some
 * tests use the real tables, others put in small ones made by goalOf(), so that one kind of goal
 * stands alone. For the roads to other scenes, GoalRoads exchanges rows of the scene table for
 * empty scenes and puts the real ones back at the end. Time is moved by whole days to open tabs or
 * to end the week.
 */
#include "tests/tasks/TaskJourney.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "config/tables/Levels.h"
#include "config/tables/Tasks.h"
#include "outside/server/friends/Friends.h"
#include "tests/support/OtherTables.h"
#include "tests/support/Wire.h"

namespace {

const std::string Claim = buttonName(40007), GoTo = buttonName(40009);

std::string goal(int id) { return "goal_frame_layer_" + std::to_string(id); }
// The 1 belongs to the name of every tab: day 3 is "day1_layer_3".
std::string tab(int day) { return "day1_layer_" + std::to_string(day); }
DailyGoalTaskManager& goals() { return *DailyGoalTaskManager::getInstance(); }

// The id is made of the day and the goal's number in it: 101 is the first of day 1, and 100, given
// type 200 in these tables, is the day itself. Each pays 10 gold.
DailyGoalTemplate goalOf(int id, int type, int target)
{
    return {.Key = std::to_string(id),
            .title = "A goal",
            .para1 = std::to_string(type),
            .para2 = std::to_string(target),
            .rewardId = ItemId::Gold,
            .rewardNum = 10,
            .Icon = "level"};
}

class FirstWeek : public TaskJourney {
protected:
    void claim(int id)
    {
        tapIn(goal(id), Claim);
        takeRewards();
    }
};

TEST_F(FirstWeek, ADaysGoalsAreFinishedAndClaimedAndThenTheDay)
{
    arrive({.items = {{ItemId::Stamina, 10}, {ItemId::PlayerLevel, 2}, {320001, 1}, {360001, 1}, {400001, 1}},
            .cleared = 101});
    EXPECT_FALSE(player.find("daily_goal_button"));
    play(102, outside::A);
    closePopups();
    EXPECT_TRUE(isMarked("daily_goal_button"));
    openWith("daily_goal_button");
    player.takePicture("tasks-goals");
    // With its goals unclaimed the day gives only a tip. The same button pays 500 gold once the
    // count stands at 3/3.
    player.tap("button_40010");
    EXPECT_TRUE(says("1956"));

    expectCountsOnce("/getboreward", [this] { tapIn(goal(101), Claim); });
    takeRewards();
    EXPECT_TRUE(partOf(goal(101), "goal_claimed"));
    claim(102);
    claim(103);
    EXPECT_EQ(player.read("fulfil_goals_today_count"), "3/3");
    const int gold = count(ItemId::Gold);
    player.tap("button_40010");
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 500);
    EXPECT_TRUE(partOf(tab(1), "clear"));
    EXPECT_FALSE(isMarked("daily_goal_button"));

    player.tap(tab(3));
    player.wait(0.3);
    player.takePicture("tasks-goals-to-come");
    // Day 3 is two days away; a little of that has passed, so it shows the last full hour.
    EXPECT_EQ(player.read("fulfil_time_limit_label"), "1d 23h");
    EXPECT_FALSE(partOf(goal(301), GoTo));
    expectBooksBalance();

    // What she has spent and earned so far counts for later days, with a new login or without.
    closePopups();
    passTime(2 * Day);
    // Goals of days 2 and 3 exist only once their day has come. This reads them without a check
    // for null, so it may be called only after the two days have passed.
    const auto later = [] { return std::pair(goals().getTaskById(202)->progress, goals().getTaskById(302)->progress); };
    const auto counted = later();
    EXPECT_GT(counted.first, 0);
    comeAgain();
    EXPECT_EQ(later(), counted);
    EXPECT_TRUE(goals().validateTaskAllGetedByDay(1));

    openWith("daily_goal_button");
    EXPECT_TRUE(partOf(tab(4), "side_block_locked"));
    passTime(Day);
    // The dialog stays open over the change of day and has to unlock the tab by itself.
    player.wait(1.1);
    EXPECT_FALSE(partOf(tab(4), "side_block_locked"));
    closePopups();

    // Nothing counts for a week that has ended while she was elsewhere.
    open(GameNumber::FreeSpin);
    // With the two days and the one before, this makes eight since the week began, and she isn't
    // on the map to see it end.
    passTime(5 * Day);
    // A copy, taken after the week's end. The five diamonds spent next must leave the counts as
    // they are.
    const auto counts = game().summaryData.dailyGoalTaskCounts;
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ItemCount, -5, {ItemId::Diamonds, false, 1});
    EXPECT_EQ(game().summaryData.dailyGoalTaskCounts, counts);
    backToMap();
    EXPECT_FALSE(player.find("daily_goal_button"));
}

TEST_F(FirstWeek, TheClearThatOpensTheWeekCountsOnBothSides)
{
    arrive({.cleared = 0});
    play(101, outside::A);
    const auto counted = game().summaryData.dailyGoalTaskCounts;
    comeAgain();
    // Makes sure that something was counted, or the comparison below could pass with zero on both
    // sides.
    EXPECT_GT(counted.at(86), 0);
    for (const int type : {64, 86}) EXPECT_EQ(game().summaryData.getDailyGoalTaskCount(type), counted.at(type)) << type;
}

TEST_F(FirstWeek, WhatTheServerHasMissedIsReportedWithTheClaim)
{
    OtherTables tables;
    tables.set<DailyGoalTemplate>({goalOf(100, 200, 0), goalOf(101, 10, 101), goalOf(102, 10, 102)});
    // The reports of finished goals fail from her arrival on, so the game knows of them and the
    // server doesn't. A claim has to send the report first: the first one still fails with a tip,
    // and the next gets through.
    servers.game.listener().addFault({.path = "/completebo", .times = 3, .rt = 9});
    arrive();
    openWith("daily_goal_button");
    tapIn(goal(101), Claim);
    EXPECT_TRUE(says("400002"));
    EXPECT_FALSE(map()->isCovered());
    claim(101);

    tapIn(goal(102), Claim);
    // Added after the tap on goal 102, for the report that follows once the day's last goal is
    // claimed. The day therefore stays in progress until the tap on its own button reports it
    // again and brings the 10 gold.
    servers.game.listener().addFault({.path = "/completebo", .rt = 9}); // the day's
    takeRewards();
    ASSERT_EQ(goals().getServerTaskState(100), DailyGoalTaskManager::Task::InProgress);
    const int gold = count(ItemId::Gold);
    player.tap("button_40010");
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 10);
    expectBooksBalance();
}

TEST_F(FirstWeek, WhoeverSaysYesToHerCountsAsAFriend)
{
    constexpr int Friends = 47;
    OtherTables tables;
    tables.set<DailyGoalTemplate>({goalOf(100, 200, 0), goalOf(101, Friends, 1)});
    arrive();
    const int neighbour = secondAccount().code;
    // The friendship is made on the server alone. The game learns of it when the friends' scene
    // opens, and must then finish the goal and report it.
    servers.game.change(
        [&](outside::World& world) { outside::befriend(world.players.at(code), world.players.at(neighbour), now()); });
    passTime(3600);
    open(GameNumber::FriendScene);
    const auto isDone = [] { return goals().getServerTaskState(101) == DailyGoalTaskManager::Task::Done; };
    EXPECT_TRUE(player.waitUntil(isDone, 3));
    expectBooksBalance();
}

TEST_F(FirstWeek, LevelGoalsLeadToTheirLevelOnceItIsOpen)
{
    // Enough for the level of goal 201 but not for that of goal 301, which therefore gives a tip
    // and leaves the dialog open.
    arrive({.cleared = 103});
    passTime(2 * Day);
    openWith("daily_goal_button");
    tapIn(goal(301), GoTo);
    EXPECT_TRUE(says("1961"));
    player.wait(0.6);
    player.tap(tab(2));
    tapIn(goal(201), GoTo);
    player.wait(1);
    EXPECT_TRUE(player.find("button_40001"));
    EXPECT_FALSE(player.find("goal_layer_bg"));
}

// Stands in for any place.
template <GameNumber Number>
class Place : public PBase {
public:
    GameNumber getGameNumber() const override { return Number; }
    // Keeps the real row's number and other settings and replaces only how the scene is made and
    // what it loads beforehand.
    static SceneRow row()
    {
        SceneRow row = sceneRow(Number);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<Place>(); };
        row.preload = nullptr;
        return row;
    }
};

class GoalRoads : public FirstWeek {
protected:
    ~GoalRoads() override
    {
        for (const SceneRow& row : real_) exchangeSceneRow(row);
    }
    // The row that was there before goes to the front, so the destructor restores the latest
    // exchange first. If a scene is replaced twice, its real row is thus the last one written.
    void standIn(const SceneRow& row) { real_.insert(real_.begin(), exchangeSceneRow(row)); }
    void arriveOnSecondDay(int type, int unlockedBy)
    {
        std::vector<FunctionTemplate> functions;
        for (const FunctionTemplate& function : FunctionTemplate::all()) {
            functions.push_back(function);
            // Sets the level that unlocks these functions: 101 opens them for the player who
            // arrives here, 304 keeps them locked.
            if (function.id() <= 15 && function.id() != 4) functions.back().level = unlockedBy;
        }
        tables_.set(functions);
        // A target of 9999 keeps goal 101 unfinished, so it offers the way to its place instead of
        // the claim. Goal 200 is there to give the week a second day.
        tables_.set<DailyGoalTemplate>({goalOf(100, 200, 0), goalOf(101, type, 9999), goalOf(200, 200, 0)});
        arrive();
        passTime(Day);
        openWith("daily_goal_button");
        // Day 2 is the current one, so day 1 is chosen on purpose: coming back must lead to the
        // day she left, not to today.
        player.tap(tab(1));
    }
    static int mapEnterType()
    {
        return commandAs<ChapterMapCommand>(SceneManager::getInstance()->topSceneEntry()->command())->enterType;
    }

private:
    OtherTables tables_;
    std::vector<SceneRow> real_;
};

TEST_F(GoalRoads, EachLeadsToItsPlaceAndTheWayBackToItsDay)
{
    using enum GameNumber;
    const std::pair<int, SceneRow> places[] = {
        {1, Place<DyeingStudio>::row()},      {19, Place<DesignStudio>::row()},
        {22, Place<Cloakroom>::row()},        {23, Place<OutfitPortal>::row()},
        {38, Place<ContestPortal>::row()},    {41, Place<SyntheticDrawStudio>::row()},
        {42, Place<LookBookHomePage>::row()}, {46, Place<GameSettings>::row()},
        {57, Place<FriendScene>::row()},      {52, Place<Lottery>::row()},
        {59, Place<DressStore>::row()},       {84, Place<IapStore>::row()},
    };
    // Each round arrives anew, with goal 101 set to the next type. Finding it again after the way
    // back shows that the dialog reopened on day 1.
    for (const auto& [type, place] : places) {
        SCOPED_TRACE(type);
        standIn(place);
        arriveOnSecondDay(type, 101);
        tapIn(goal(101), GoTo);
        ASSERT_TRUE(reaches(place.number));
        PBase::getInstance()->onBackButtonClick();
        ASSERT_TRUE(reaches(ChapterMap));
        ASSERT_TRUE(player.waitFor(goal(101), 3));
    }
}

TEST_F(GoalRoads, WhatStopsHerLeavesTheMapAsItWas)
{
    const auto expectToStay = [this](const char* why) {
        tapIn(goal(101), GoTo);
        player.wait(1);
        // Ends only this lambda, which is enough to keep the lines below from using a map that
        // isn't there.
        ASSERT_TRUE(map()) << why;
        EXPECT_TRUE(map()->isEnabled() && !map()->isCovered()) << why;
        // Zero shows that the map wasn't entered again and holds no request to reopen the goals.
        EXPECT_EQ(mapEnterType(), 0) << why;
    };
    standIn(Place<GameNumber::Lottery>::row());
    arriveOnSecondDay(52, 304);
    expectToStay("locked");

    arriveOnSecondDay(52, 101);
    // The place is unlocked this time, but the question sent before entering it is refused.
    servers.game.listener().addFault({.path = "/getdrawstatus", .rt = 9});
    expectToStay("the server fails");
    EXPECT_TRUE(player.sees("Please try again"));
}

} // namespace
