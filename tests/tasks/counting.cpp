/*
 * Checks which counting systems hear of an event in the game, and what daily, weekly and returning
 * players' tasks make of it. The fixture replaces the four receivers with ones that write notes,
 * so that a whole distribution can be compared as one string, including its order. Daily, weekly
 * and return tasks aren't among those receivers; their tests look at the progress itself. Time is
 * moved by hand to reach the edges of days and periods.
 */
#include "tests/support/World.h"

#include "Classes/game/util/net/SaveReply.h"
#include "config/tables/Levels.h"
#include "config/tables/Tasks.h"
#include "engine/data/Json.h"

namespace {

using Source = GameTaskSource;
using engine::ValueList;

// Writes down what each system is told: "A58 3" means that achievements count three of type 58.
class Tasks : public World {
protected:
    // World has emptied the receivers before this runs and puts the original ones back in its
    // destructor, so these lambdas don't outlive the test.
    Tasks()
    {
        GameTaskUtils::Receivers& receivers = GameTaskUtils::receivers();
        receivers.goals = [this](int type, int amount) { note('G', type, amount); };
        receivers.achievements = [this](int type, int amount) { note('A', type, amount); };
        receivers.limitedTasks = [this](int type, int amount) { note('L', type, amount); };
        receivers.events = [this](int type, int amount, const ValueList&) { note('V', type, amount); };
    }
    // Forgets the notes of the call before, so the result holds this call alone; empty means that
    // nobody was told.
    std::string tell(Source source, int amount, const ValueList& values = {})
    {
        told_.clear();
        GameTaskUtils::addGameTaskPlane(source, amount, values);
        return told_;
    }

private:
    void note(char receiver, int type, int amount)
    {
        // A char plus a string gives a string: 'A' and 58 become "A58", then the amount follows
        // after a space.
        told_ += (told_.empty() ? "" : ", ") + (receiver + std::to_string(type)) + " " + std::to_string(amount);
    }
    std::string told_;
};

} // namespace

TEST_F(Tasks, EverySystemHearsWhatItCounts)
{
    struct Case {
        Source source;
        int amount;
        ValueList values;
        std::string told;
    };
    // The amount isn't always passed on: a purchase in the mystery shop counts once, even for 3.
    // The first value of a gold draw decides whether type 52 counts besides 66. Spent gold goes to
    // the events as a negative amount, while spent diamonds also reach the goals as a positive
    // one. For items the second value decides: 400001 counts with true and not with false. Where
    // the values are missing, an item tells nobody anything.
    const Case cases[] = {
        {Source::GoldShop, 3, {}, "A58 3, V58 3, G58 3"},
        {Source::CrownShop, 3, {}, ""},
        {Source(35), 3, {}, ""},
        {Source::MysteryShop, 3, {}, "V59 1, G59 1"},
        {Source::GoldDraw, 10, {0}, "V66 10, G66 10"},
        {Source::GoldDraw, 10, {1}, "A52 10, V52 10, G52 10, V66 10, G66 10"},
        {Source::DiamondDraw, 1, {2}, "A53 1, V53 1, G53 1, V66 1, G66 1"},
        {Source::ContestEntry, 1, {}, "G37 1, A37 1, V37 1"},
        {Source::ContestEntry, 1, {4, "red"}, "G37 1, A37 1, V37 1, V3 4, V4 1"},
        {Source::ItemCount, -500, {ItemId::Gold, false, 1}, "V62 -500"},
        {Source::ItemCount, -5, {ItemId::Diamonds, false, 1}, "V63 -5, G63 5"},
        {Source::ItemCount, 2, {400001, true}, "A32 1, V32 2, G22 1, V22 1"},
        {Source::ItemCount, 2, {400001, false}, ""},
        {Source::ItemCount, 2, {1100001, true, 3}, "V7 2, V8 2"},
        {Source::ItemCount, 2, {1000001, true, 3}, "V21 2, V88 2"},
        {Source::ItemCount, 1, {1320001, true, 3}, "A36 1, V36 1"},
        {Source::ItemCount, 1, {}, ""},
    };
    for (const Case& expected : cases)
        EXPECT_EQ(tell(expected.source, expected.amount, expected.values), expected.told)
            << static_cast<int>(expected.source) << ' ' << expected.amount;
}

TEST_F(Tasks, ALevelCountsByWhatItWasBefore)
{
    // The chapter's `FirstSubline` is 5, the number within the chapter of level 105, which most
    // cases use.
    tables.set<ChapterTemplate>({{.Key = "1", .FirstSubline = 5}});
    enum { None, F, C, B, A, S };
    struct Case {
        int level, rank, best;
        bool first;
        std::string told;
    };
    // The values are the level, the new rank, the best rank before and whether it is the first
    // time. An F counts one failure, whatever the amount. The first S at 105 reaches the
    // achievements for each rank on the way; the same S again reaches none. At 104 a C after an F
    // still counts as new for type 11, so an F was no pass. At 10103 the A after a B counts for
    // type 17.
    const Case cases[] = {
        {105, F, None, true, "A16 1, V16 1"},
        {105, S, None, true,
         "V11 2, V72 2, L87 105, V73 2, A11 2, A15 2, V15 2, A13 2, V13 2, A14 2, V14 2, G10 105, L10 105"},
        {105, S, S, false, "V11 2, V72 2, L87 105, V73 2, G10 105, L10 105"},
        {104, C, F, false, "V11 2, A11 2, G10 104, L10 104"},
        {10103, A, B, false, "V12 2, V74 2, A17 2, V17 2, G10 10103, L10 10103"},
        {100001, S, None, true, "G10 100001, L10 100001"},
    };
    for (const Case& expected : cases)
        EXPECT_EQ(tell(Source::LevelResult, 2, {expected.level, expected.rank, expected.best, expected.first}),
                  expected.told)
            << expected.level << ' ' << expected.rank;
    // With three values instead of four nobody is told anything.
    EXPECT_EQ(tell(Source::LevelResult, 2, {105, S, None}), "");
}

TEST_F(Tasks, OfTheDayAnnounceThemselvesOnce)
{
    // Task 2 has its hours in minutes after the start of the day at 11:00: 60 is 12:00 and 180 is
    // 14:00. `TaskStart` names the level that must be passed first, here 101. Task 3 belongs to
    // card 5.
    tables.set<DailyTaskTemplate>({{.Key = "1", .Para1 = "58", .Para2 = "3", .TaskStart = 101},
                                   {.Key = "2", .Para1 = "67", .Para2 = "60", .Para3 = "180", .TaskStart = 101},
                                   {.Key = "3", .Para1 = "49", .Para2 = "1", .PackageID = 5, .TaskStart = 101}});
    tables.set<WeekTaskTemplate>({{.Key = "9", .Para1 = "58", .Para2 = "50", .TaskStart = 102}});
    tables.set<DailyTaskIntegrateTemplate>({{.Key = "1", .Point = 40, .Type = 1},
                                            {.Key = "2", .Point = 80, .Type = 1},
                                            {.Key = "3", .Point = 1, .Type = 2}});
    game().initDailyTaskMaps();
    game().initWeeklyTaskMaps();
    game().initDailyTaskPointMaps();
    int notices = 0;
    // Only notices with the value 3 are counted. The listener refers to a local variable and is
    // removed below, before that goes out of scope.
    engine::EventListener* listener = engine::Events::get().on(
        "EVENT_SHOW_TOPTPIPS", [&](engine::Event& event) { notices += event.valueOr(0) == 3; });

    // The progress runs 2, 4, 6 and passes the target of 3 with the second call; the third must
    // not announce it again.
    for (int i = 0; i < 3; ++i) tell(Source::GoldShop, 2);
    EXPECT_EQ(notices, 1);
    engine::Events::get().remove(listener);
    EXPECT_EQ(game().dailyTasks[1].progress, 6);
    EXPECT_EQ(game().weeklyTasks[9].progress, 6);
    const auto status = [&](int id) { return game().getDailyTaskStatus(id, DailyTaskInfo::Daily); };
    EXPECT_EQ(status(1), GameManager::InProgress) << "its level hasn't been passed";
    EXPECT_EQ(game().getAvailDailyTaskCount(), 0);

    // The best result for level 101 opens the daily tasks, and the progress collected before that
    // is still there.
    DataManager::getInstance()->saveTaskBestSet(101, 50, "C", {});
    EXPECT_EQ(status(1), GameManager::Finished);
    EXPECT_EQ(status(2), GameManager::Finished) << "from 12:00 to 14:00, both included";
    // One second before the hours begin.
    setTime(Noon - 1);
    EXPECT_EQ(status(2), GameManager::InProgress);
    setTime(Noon + 2 * Hour);
    EXPECT_THAT(game().getCanReceiveEnergyRewardTasks(), ElementsAre(2));
    game().setDailyTaskRewardReceived(2);
    EXPECT_EQ(status(2), GameManager::Rewarded);

    // Without card 5 the task stays unavailable. Only task 1 can be claimed now, as task 2 has
    // been rewarded.
    tell(Source::MonthlyCard, 1);
    EXPECT_EQ(game().dailyTasks[3].progress, 0) << "it was another card";
    EXPECT_EQ(status(3), GameManager::Unavailable);
    EXPECT_EQ(game().getAvailDailyTaskCount(), 1);
    game().monthlyCardData.onBuyMonthlyCard(5, 30);
    // The target is 1, and the second call adds nothing to it.
    for (int cards = 0; cards < 2; ++cards) tell(Source::MonthlyCard, 1);
    EXPECT_EQ(game().dailyTasks[3].progress, 1);
    // It is 14:00, three hours into the day, and these are already gone from the 30 days.
    EXPECT_EQ(game().monthlyCardData.getCD(5), 30 * Day - 3 * Hour) << "days begin at 11:00";
    EXPECT_THAT(game().getAllCanReceiveDailyIds(), ElementsAre(1, 3));

    // 85 points reach the steps at 40 and 80, which makes four with tasks 1 and 3. The step at 1
    // point is of another type and doesn't count.
    game().dailyTaskPoints = 85;
    EXPECT_EQ(game().getAvailDailyTaskCount(), 4);
    game().setDailyTaskPointStatus(1, 1);
    // Step 3 has type 2, so marking it changes neither its status nor the count.
    game().setDailyTaskPointStatus(3, 1);
    EXPECT_EQ(game().getAvailDailyTaskCount(), 3);
    EXPECT_EQ(game().getDailyTaskPointStatus(3), 0);
}

TEST_F(Tasks, OfReturningPlayersLastFiveDays)
{
    // The hundreds of the id go with the day: 101 and 102 count on the first, 201 only from the
    // second. `para2` is the target and `para3` narrows what counts: a style for designs, a number
    // for items.
    tables.set<ReturnTaskTemplate>({{.Key = "101", .para1 = "20", .para2 = "5", .para3 = "Fairy"},
                                    {.Key = "102", .para1 = "21", .para2 = "5", .para3 = "4"},
                                    {.Key = "201", .para1 = "38", .para2 = "5"},
                                    {.Key = "301", .para1 = "200", .para2 = "9"}});
    ReturnTaskData& tasks = game().activityData.getReturnTaskData();
    const auto progress = [&] {
        std::vector<int> values;
        for (const auto& [id, task] : tasks.tasks) values.push_back(task.progress);
        return values;
    };
    tell(Source::ContestVote, 1);
    EXPECT_THAT(progress(), ElementsAre(0, 0, 0, 0)) << "the server hasn't opened it";
    tasks.open = true;
    tasks.startTime = Noon;
    // A vote belongs to the second day and is lost on the first. The design matches "Fairy" and
    // adds 3, the item matches 4 and adds 2.
    tell(Source::ContestVote, 1);
    tell(Source::Design, 3, {"A1", 32, "Fairy"});
    tell(Source::ItemCount, 2, {1000001, true, 4});
    EXPECT_THAT(progress(), ElementsAre(3, 2, 0, 0));
    setTime(Noon + Day);
    // The first call takes 201 from 0 to 7, beyond its target of 5; the second finds it full and
    // changes nothing.
    tell(Source::ContestVote, 7);
    tell(Source::ContestVote, 7);
    EXPECT_THAT(progress(), ElementsAre(3, 2, 7, 0)) << "a full one counts no more";
    // The target is 3 although `para2` says 9; there are three other tasks in the table.
    EXPECT_EQ(tasks.tasks[301].target, 3);

    // The last second of the five days still belongs to them; the next one doesn't.
    setTime(Noon + 5 * Day - 1);
    EXPECT_EQ(tasks.getEndDateCD(), 1);
    EXPECT_TRUE(tasks.isOpen());
    setTime(Noon + 5 * Day);
    EXPECT_FALSE(tasks.isOpen());

    // The reply replaces what was counted here: 101 goes from 3 to 4, and tasks it doesn't name
    // fall back to 0. The unknown id 999 adds no task, so there are still four values.
    save::readEvents(*engine::Json::parse(R"({"recall_task_info": {"recall_task_flag": 1, "recall_task_begin": 5,
        "recall_task_status": {"101": {"flag": 1, "num": 4}, "999": {"flag": 1}}}})"));
    EXPECT_THAT(progress(), ElementsAre(4, 0, 0, 0)) << "what the server knows";
    EXPECT_TRUE(tasks.tasks[101].claimed);
}
