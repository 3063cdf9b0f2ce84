/*
 * Checks the static helpers that read rewards and targets out of the config tables. Each test sets
 * its rows before it asks a helper about them; event tasks also go by game.progress.
 */
#include "Classes/game/util/tasks/AchievementHelper.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "events/EventTaskHelper.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;
using Items = std::vector<ItemCount>;

class TaskTables : public testing::Test {
protected:
    Game game;
};

TEST_F(TaskTables, TheCalendarGoesFromPageToPage)
{
    // The rows stand out of order, yet the page's list has to come back sorted.
    game.table<SignInTemplate>(
        {{.Key = "205", .Page = 2}, {.Key = "201", .Page = 2, .ItemId = 5, .ItemNum = 6}, {.Key = "230", .Page = 2}});
    // 0 starts at 101, 130 ends the first page and leads to 201, and -1 means that no day follows,
    // as after 230.
    const std::pair<int, int> days[] = {{0, 101}, {115, 116}, {129, 130}, {130, 201}, {131, -1}, {199, -1}, {230, -1}};
    for (const auto& [last, next] : days) EXPECT_EQ(DailyTaskConfigHelper::getNextSignInRewardId(last), next) << last;
    EXPECT_EQ(DailyTaskConfigHelper::getSignInRewardListInPage(2), (Ids{201, 205, 230}));
    EXPECT_EQ(DailyTaskConfigHelper::getSignInRewardInfo(201), (ItemCount{5, 6}));

    // Card 9 leads to package 70 and that to its items; card 8 has no row and gives an empty list.
    game.table<DailyTaskTemplate>({{.Key = "9", .PackageID = 70, .CycleTime = 30}});
    game.table<PackageTemplate>({{.Key = "70", .ItemId2 = 20001, .ItemNum2 = 100}});
    EXPECT_EQ(DailyTaskConfigHelper::getMonthlyCaldRewardInfo(9), (Items{{20001, 100}}));
    EXPECT_EQ(DailyTaskConfigHelper::getMonthlyCardDays(9), 30);
    EXPECT_TRUE(DailyTaskConfigHelper::getMonthlyCaldRewardInfo(8).empty());
}

TEST_F(TaskTables, TasksHaveTargets)
{
    // 10005 is the last of its type because 10006 has no row, while 10006 is followed by 10007.
    // The target is the number that the text begins with.
    game.table<AchievementTemplate>({{.Key = "10005", .Para2 = "12 times"}, {.Key = "10007"}});
    EXPECT_TRUE(AchievementHelper::isLastLevelInAchievementType(10005));
    EXPECT_FALSE(AchievementHelper::isLastLevelInAchievementType(10006));
    EXPECT_EQ(AchievementHelper::getAchievementTargetCount(10005), 12);

    game.table<EventTaskTemplate>(
        {{.Key = "101", .para1 = "5", .para3 = "2"}, {.Key = "102", .para1 = "200", .para3 = "9"}, {.Key = "201"}});
    EXPECT_EQ(EventTaskHelper::getEventTasks().at(1).size(), 2u);
    EXPECT_FALSE(EventTaskHelper::isCompleteEventTasks(1, 1));
    // Progress 2 meets para3 of 101. Task 102 is still short of its 9, so one finished task is
    // enough here.
    game.progress[101] = 2;
    EXPECT_TRUE(EventTaskHelper::isCompleteEventTasks(1, 1));
}

} // namespace
