/*
 * Checks the model of limited offers without a dialog, on a table of five rows and a clock that
 * the tests move. checkOpenTask opens the rows whose StartTime is the given number, addTaskPlane
 * and onBuyPackage bring them forward, and the getters are read along the way.
 */
#include "tests/support/World.h"

#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "config/tables/Tasks.h"

namespace {

enum Kind { Task = 1, Package = 2 };

class LimitedTasks : public World {
protected:
    LimitedTasks()
    {
        // OpenTime counts minutes. Rows 4 and 5 sell the same 7, so one purchase has two
        // candidates.
        tables.set<LimitTaskTemplate>(
            {{.Key = "1", .TaskType = Task, .StartTime = 101, .OpenTime = 10, .para1 = "10", .para2 = "305"},
             {.Key = "2", .TaskType = Task, .StartTime = 101, .OpenTime = 20, .para1 = "58", .para2 = "3"},
             {.Key = "3", .TaskType = Task, .StartTime = 102, .OpenTime = 20, .para1 = "58"},
             {.Key = "4", .TaskType = Package, .StartTime = 103, .OpenTime = 5, .para1 = "7"},
             {.Key = "5", .TaskType = Package, .StartTime = 103, .OpenTime = 5, .para1 = "7"}});
    }
    LimitTaskModel& offers = *LimitTaskModel::getInstance();
};

} // namespace

TEST_F(LimitedTasks, AreOpenForAWhile)
{
    std::vector<int> told;
    // The listener writes to a local vector, so it has to be removed before the test returns.
    const engine::Ref<engine::EventListener> listener = engine::Events::get().on(
        "EVENT_GETLIMITTASKREWARD", [&](engine::Event& event) { told.push_back(event.valueOr(0)); });
    offers.checkOpenTask(101);
    EXPECT_THAT(told, ElementsAre(1, 2));
    EXPECT_EQ(offers.getNewTask(101), 1);
    EXPECT_EQ(offers.getNewTask(102), 0);
    // The later end counts: of 12:10 and 12:20 it is 12:20, also once the first offer is over.
    EXPECT_EQ(offers.hasLimitTask(), Noon + 20 * 60);
    advance(10 * 60 + 1);
    EXPECT_EQ(offers.hasLimitTask(), Noon + 20 * 60);
    EXPECT_EQ(offers.getTaskById(1), nullptr);
    engine::Events::get().remove(listener);
}

TEST_F(LimitedTasks, WantALevelOrAnAmount)
{
    offers.checkOpenTask(101);
    // Row 1 wants exactly 305, and a higher number doesn't do. Amounts add up: 2 and 2 reach the 3
    // of row 2.
    offers.addTaskPlane(TaskType::Level, 306);
    offers.addTaskPlane(58, 2);
    EXPECT_FALSE(offers.canGetAward());
    EXPECT_EQ(offers.getCompleteTask(305), 0);
    offers.addTaskPlane(TaskType::Level, 305);
    EXPECT_EQ(offers.getCompleteTask(305), 1);
    EXPECT_TRUE(offers.canGetAward());
    offers.addTaskPlane(58, 2);
    EXPECT_TRUE(offers.getTaskById(2)->isReached());

    advance(10 * 60 + 1);
    EXPECT_EQ(offers.getCompleteTask(305), 0) << "its time ran out";

    offers.checkOpenTask(102);
    EXPECT_TRUE(offers.getTaskById(3)->isReached()) << "it wants nothing";
}

TEST_F(LimitedTasks, SellAPackageOnce)
{
    offers.checkOpenTask(103);
    EXPECT_TRUE(offers.canGetAward());
    // 8 belongs to no row; 7 fits two, and just the first is marked as done.
    offers.onBuyPackage(8);
    offers.onBuyPackage(7);
    EXPECT_TRUE(offers.getTaskById(4)->done);
    EXPECT_FALSE(offers.getTaskById(5)->done);
}
