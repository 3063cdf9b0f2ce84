// What the server says to requests that the dialogs would never send.
#include "tests/tasks/TaskJourney.h"

#include "config/tables/Tasks.h"
#include "tests/support/OtherTables.h"
#include "tests/support/Wire.h"

namespace {

// Sends requests by hand as a second account, so that they meet the server's checks without
// passing the game's. meet has to come before the first ask, since other is null until then.
class TaskRules : public TaskJourney {
protected:
    void meet(const Start& start)
    {
        arrive();
        other = &secondAccount(start);
    }
    // The stamina member is appended after a comma, so members must hold at least one pair and no
    // braces.
    int ask(const char* path, const std::string& members) { return other->ask(path, members + R"(,"stamina":0)"); }
    // The reply is 0 even for a refused task; what was granted stands in the list id_success,
    // which has no entry 0 when it is empty.
    bool grants(int task)
    {
        EXPECT_EQ(ask("/getdtaskreward", R"("dtask":[)" + std::to_string(task) + "]"), 0);
        return other->has("/id_success/0");
    }

    wire::Player* other = nullptr;
};

TEST_F(TaskRules, TasksMustBeOpenReachedAndUnclaimed)
{
    meet({.cleared = 104, .prepare = [](outside::Player& known) {
              known.state<outside::Tasks>().day.counts = {{80, 3}, {11, 8}};
          }});
    for (const int task : {3, 7, 8, 999}) EXPECT_FALSE(grants(task)) << task;
    // One request names the task twice and must be paid once: 15 points can't be the sum of two
    // equal whole payments.
    ASSERT_EQ(ask("/getdtaskreward", R"("dtask":[2,2])"), 0);
    EXPECT_EQ(other->number("/point"), 15);
    EXPECT_EQ(other->number("/rewards/10001"), 150);
    EXPECT_FALSE(grants(2));
    EXPECT_EQ(ask("/getwtaskreward", R"("dtask":1)"), 1);
    EXPECT_GT(ask("/receivedailytaskpointreward", R"("reward_id":1)"), 1);

    passTime(6 * Hour + 60);
    EXPECT_FALSE(grants(7)) << "tea time is over";
}

TEST_F(TaskRules, ABoxHoldsItsEventsRewardOnlyWhileThatRuns)
{
    // Needed twice, as the points belong to a day and the second box is opened nine days later.
    const auto withPoints = [](outside::Player& known) { known.state<outside::Tasks>().day.points = 85; };
    meet({.prepare = withPoints});
    ASSERT_EQ(ask("/receivedailytaskpointreward", R"("reward_id":3)"), 0);
    EXPECT_EQ(other->number("/reward/3100001"), 1);
    EXPECT_EQ(ask("/receivedailytaskpointreward", R"("reward_id":3)"), 1);
    EXPECT_GT(ask("/receivedailytaskpointreward", R"("reward_id":4)"), 1) << "that one goes by the week's points";

    passTime(9 * Day);
    other->ask("/getsave");
    onServer(withPoints, other->code);
    ASSERT_EQ(ask("/receivedailytaskpointreward", R"("reward_id":3)"), 0);
    EXPECT_FALSE(other->has("/reward/3100001"));
}

TEST_F(TaskRules, OnlyTheNextDayIsSignedOnceADay)
{
    meet({.prepare = [](outside::Player& known) { known.state<outside::Tasks>().lastSigned = 106; }});
    // After 106 only 107 may follow: the same day again, a skipped day and 0 are refused.
    for (const char* day : {"106", "108", "0"}) EXPECT_NE(ask("/dailysign", R"("sign":)" + std::string(day)), 0) << day;
    ASSERT_EQ(ask("/dailysign", R"("sign":107)"), 0);
    EXPECT_EQ(other->number("/reward/20001"), SignInTemplate::get(107).ItemNum) << "a VIP day doubles nothing";
    EXPECT_GT(other->number("/cd"), 0);
    // 108 would be next by now, so it's refused just because a day was signed already.
    EXPECT_NE(ask("/dailysign", R"("sign":108)"), 0);
    other->ask("/getsave");
    EXPECT_EQ(other->number("/save/summary/sign_cnt"), 1);
}

TEST_F(TaskRules, GoalsAreReportedFromTheirDayOnAndUntilTheWeekEnds)
{
    meet({});
    const auto report = [this](int goal) {
        return other->ask("/completebo", R"("extra":[],"boids":[)" + std::to_string(goal) + "]");
    };
    EXPECT_EQ(report(101), 0);
    EXPECT_NE(report(100), 0) << "its goals aren't claimed";
    for (const int unreached : {102, 103}) EXPECT_NE(report(unreached), 0) << unreached;
    // 201 belongs to the second day: refused at first, accepted once a day has passed.
    EXPECT_NE(report(201), 0);
    passTime(Day);
    EXPECT_EQ(report(201), 0);

    // Eight days in all, which is past the week.
    passTime(7 * Day);
    EXPECT_NE(report(202), 0);
    ASSERT_EQ(ask("/dailysign", R"("sign":101)"), 0); // brings gold
    other->ask("/getsave");
    EXPECT_FALSE(other->has("/save/seven_ext_obj/64")) << "neither her first gold counts nor what comes afterwards";
}

TEST_F(TaskRules, ALimitedTaskGoesByItsTarget)
{
    OtherTables tables;
    // Row 1 wants no target and is granted once, row 2 wants 304, which she hasn't reached, row 3
    // is a package and can't be claimed, and row 4 is left untouched until its 60 minutes are
    // over.
    tables.set<LimitTaskTemplate>({
        {.Key = "1", .TaskType = 1, .StartTime = 101, .OpenTime = 60, .para1 = "10"},
        {.Key = "2", .TaskType = 1, .StartTime = 101, .OpenTime = 60, .para1 = "10", .para2 = "304"},
        {.Key = "3", .TaskType = 2, .StartTime = 101, .OpenTime = 60, .para1 = "102301"},
        {.Key = "4",
         .TaskType = 1,
         .StartTime = 101,
         .OpenTime = 60,
         .title = "Left",
         .para1 = "10",
         .rewardId1 = ItemId::Gold,
         .rewardNum1 = 7},
    });
    meet({});
    const auto claim = [&](int task) {
        return other->askAnew("/getlimittaskreward", R"("limit_task_id":)" + std::to_string(task));
    };
    EXPECT_EQ(claim(1), 0);
    for (const int task : {1, 2, 3}) EXPECT_EQ(claim(task), 1) << task;

    passTime(2 * Hour);
    EXPECT_EQ(claim(4), 1);
    // Asking again must not send the reward again: one letter is expected.
    EXPECT_EQ(claim(4), 1);
    const auto letters = lettersCalled("Left", other->code);
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters.front().items, (outside::Items{{ItemId::Gold, 7}})) << "what she has done in time and not taken";
}

} // namespace
