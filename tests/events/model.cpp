/*
 * Checks which events are open, how long they last, and how the client's model of them follows the
 * clock and the player's deeds. A test fills config tables, sets the clock relative to Noon and
 * then asks ActivityHelper, ActivityModel or ActivityFixedManager. Reports from play pass through
 * GameTaskUtils to whichever receivers were hooked up, and the results show up in
 * game().activityData and in the model. No server answers here: replies are parsed from JSON and
 * handed straight to the model. Both managers are singletons, so the fixture destroys them after
 * each test.
 */
#include "tests/support/World.h"

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/levels/StageClear.h"
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Tasks.h"
#include "engine/data/Json.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"

namespace {

using engine::Json;
using enum ActivityType;

// Sums on this number work on its digits: the last two are the hour and the two before them the
// day. Today + 1 is an hour after Noon, and Today + 111 is a day and 11 hours after it.
constexpr int Today = 2026010112; // the config time of Noon
constexpr int ByCalendar = ActivityFixedManager::ByCalendar, ByLevel = ActivityFixedManager::ByLevel;

// The defaults give a listed event that the calendar opens at Noon. Tests override single fields
// afterwards, so an event opened by a level has to replace both OpenType and StartTime.
ActivityTemplate event(int id, ActivityType type, int hours = 24)
{
    ActivityTemplate row;
    row.Key = std::to_string(id);
    row.ActivityType = static_cast<int>(type);
    row.DisplayType = 1;
    row.OpenType = ByCalendar;
    row.StartTime = Today;
    row.OpenTime = hours;
    return row;
}

class EventModel : public World {
protected:
    // Without this hook, what addGameTaskPlane reports would not reach the events' counters. Item
    // changes have a receiver of their own, which the test that needs it sets itself.
    EventModel() { GameTaskUtils::receivers().events = ActivityHelper::addActivityPlane; }
    ~EventModel() override
    {
        // The singletons outlive a test, so orders, camps or start times left in them would leak
        // into the next one.
        ActivityModel::destroyInstance();
        ActivityFixedManager::destroyInstance();
    }

    static ActivityModel& model() { return *ActivityModel::getInstance(); }
    static ActivityData& progress() { return game().activityData; }
    // The template is dereferenced unchecked, so the id must have a row in the table.
    static int left(int id) { return ActivityHelper::getActivityCD(*ActivityHelper::getActivityTemplateById(id)); }
};

} // namespace

TEST_F(EventModel, TheCalendarOpensThem)
{
    tables.set<ActivityTemplate>({event(5, DayTasks), event(6, DayTasks, 0)});
    // Both ends belong to the event: it is open in its first second and still open exactly a day
    // later. The time left isn't clamped either, so a second past the end it is -1, and a second
    // before the start it is Day + 1.
    const std::pair<int, bool> times[] = {{-1, false}, {0, true}, {Day, true}, {Day + 1, false}};
    for (const auto& [after, isOpen] : times) {
        setTime(Noon + after);
        EXPECT_EQ(ActivityHelper::isOpen(5), isOpen) << after;
        EXPECT_EQ(left(5), Day - after);
    }
    EXPECT_TRUE(ActivityHelper::isOpen(6)); // has no end
    // An id without a row counts as closed and is no error.
    EXPECT_FALSE(ActivityHelper::isOpen(7));
}

TEST_F(EventModel, TheFirstClearOfALevelOpensThem)
{
    ActivityTemplate row = event(5, FirstRecharge, 1);
    row.OpenType = ByLevel;
    // For an event opened by a level, StartTime holds the id of that level and not a date.
    row.StartTime = 105;
    tables.set<ActivityTemplate>({row});
    build();
    const auto play = [](ScoreRank rank) {
        LevelResultRecord result;
        result.levelId = 105;
        result.score = {.total = 10, .rank = rank};
        handleStageClearData(ClearRoad::Played, result);
    };
    // Rank F is a failed try, so it starts nothing, and an event that hasn't begun has 0 seconds
    // left.
    play(ScoreRank::F);
    EXPECT_FALSE(ActivityHelper::isOpen(5));
    EXPECT_EQ(left(5), 0);
    play(ScoreRank::B);
    EXPECT_TRUE(ActivityHelper::isOpen(5));
    // The start is recorded one second before the clear, which is why a full hour has already lost
    // a second.
    EXPECT_EQ(left(5), Hour - 1);
    setTime(Noon + 100);
    // Clearing the level again must not restart the event: 100 seconds on the clock and the one
    // from the start make 101.
    play(ScoreRank::S);
    EXPECT_EQ(left(5), Hour - 101);
    EXPECT_EQ(ActivityFixedManager::getInstance()->getActivityTime(FirstRecharge), Noon - 1);
    // The server says when it began, but not whether this player may see it.
    DataManager::getInstance()->clearTablesInDataDB();
    EXPECT_FALSE(ActivityHelper::isOpen(5));
}

TEST_F(EventModel, PlayersFindTheListedOnes)
{
    std::vector<ActivityTemplate> rows{event(120, FullServer), event(30, PassAward, 90), event(9, MysteryShop, 2),
                                       event(31, FullServer), event(4, RecallPackage)};
    // Equal values of arrange are settled by the id, so 30 is listed before 120 although its row
    // comes later.
    rows[0].arrange = rows[1].arrange = 5;
    rows[2].arrange = 1;
    // DisplayType 0 keeps 31 off the list, but looking it up by its type still finds it.
    rows[3].DisplayType = 0;
    tables.set(rows);
    EXPECT_THAT(ActivityHelper::getOpenActivitys(), ElementsAre(9, 30, 120));
    EXPECT_THAT(ActivityHelper::getOpenActivitysByType(FullServer), ElementsAre(120, 31));
    EXPECT_EQ(ActivityHelper::getOpenFullServerActivityId(), 120);
    EXPECT_EQ(ActivityHelper::getLimitMysteryActivityCD(), 2 * Hour);
    // The pass with its 90 hours outlasts the others. Once the season set below covers the
    // present, the pass drops out and the longest left is a plain day.
    EXPECT_EQ(ActivityHelper::getMaxActivityCD(), 90 * Hour);
    // In the season that has a page of its own, the pass isn't one of the list.
    tables.set<ParaConfigTemplate>({{.Key = "401", .para = Today}, {.Key = "402", .para = Today + 1}});
    EXPECT_EQ(ActivityHelper::getMaxActivityCD(), Day);
    // The offer for players who are back has an end of its own.
    model().recallBuyEndTime = Noon;
    EXPECT_FALSE(ActivityHelper::isOpen(4));
    // The end of the offer is exclusive, unlike that of the calendar: at Noon an end of Noon is
    // already past, and one second more opens it.
    model().recallBuyEndTime = Noon + 1;
    EXPECT_TRUE(ActivityHelper::isOpen(4));
}

TEST_F(EventModel, ADaysTasksCountWhenTheDayBeforeIsDone)
{
    ActivityTemplate row = event(5, DayTasks, 200);
    row.OpenType = ByLevel; // its days are counted from when it began
    row.StartTime = 105;
    tables.set<ActivityTemplate>({row});
    // Sets the start directly instead of playing the level. Day 1 therefore runs from Noon, and
    // Noon + Day begins day 2.
    ActivityFixedManager::getInstance()->setActivityTime(5, Noon);
    // The hundreds of a key are the day and the rest is the task. 101 wants two votes, 102 an
    // entry with at least 5 dyed pieces, and 103 is done when the other tasks of its day are.
    tables.set<EventTaskTemplate>({{.Key = "101", .para1 = "38", .para3 = "2"},
                                   {.Key = "102", .para1 = "3", .para2 = "5", .para3 = "1"},
                                   {.Key = "103", .para1 = "200"},
                                   {.Key = "201", .para1 = "38", .para3 = "1"},
                                   {.Key = "301", .para1 = "38", .para3 = "1"}});
    build();
    // A known start isn't enough: the event also needs the player's own record of clearing level
    // 105.
    DataManager::getInstance()->saveTaskBestSet(105, 1, "S", {});
    int notices = 0;
    // The callback writes to a local by reference, so it has to be removed before the test
    // returns.
    const engine::Ref<engine::EventListener> listener =
        engine::Events::get().on("EVENT_SHOW_TOPTPIPS", [&](engine::Event& event) { notices += event.valueOr(0); });
    // Gives one digit for each task in the order of the keys, 101 to 301: 0 is unfinished, 1 is
    // finished and 2 is taken.
    const auto states = [] {
        std::string text;
        for (const auto& [task, state] : ActivityHelper::getEventActivityStatus(5)) text += std::to_string(state);
        return text;
    };
    const auto vote = [](int times) { GameTaskUtils::addGameTaskPlane(GameTaskSource::ContestVote, times); };
    setTime(Noon + Day); // the second day
    // Day 1 can still be finished on day 2, but until it is, votes go to 101 alone and 201 stays
    // at 0.
    vote(1);
    EXPECT_EQ(states(), "00000");
    vote(1);
    EXPECT_EQ(states(), "10000");
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ContestEntry, 1, {4}); // with too few dyed pieces
    EXPECT_EQ(states(), "10000");
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ContestEntry, 1, {5});
    // One entry finishes 102 and with it 103, which had waited for the rest of its day. Two tasks
    // change, yet the notice comes once.
    EXPECT_EQ(states(), "11100");
    EXPECT_EQ(notices, 2); // one for each report
    // With day 1 done, day 2 starts counting from here. The two earlier votes were not saved up
    // for 201, so it takes this one.
    vote(1);
    EXPECT_EQ(states(), "11110");
    vote(1);
    EXPECT_EQ(states(), "11110") << "the third day has yet to begin";
    progress().setActivityRewardCount(5, 103, 1);
    EXPECT_EQ(states(), "11210");
    engine::Events::get().remove(listener.get());
}

TEST_F(EventModel, TheGridShowsTheNextNineTasks)
{
    tables.set<ActivityTemplate>({event(5, TaskGrid)});
    std::vector<ActivityTaskTemplate> tasks;
    // Twelve tasks for nine cells leave three over, so the second grid has to reuse some of the
    // first.
    for (int id = 1; id <= 12; ++id)
        tasks.push_back({.Key = std::to_string(id),
                         .Para1 = "8",
                         .Para2 = std::to_string(1100000 + id),
                         .Para3 = "2",
                         .Index = id,
                         .ActivityId = 5});
    tables.set(tasks);
    const auto cells = [] {
        std::vector<int> ids;
        for (const ActivityTaskTemplate* task : ActivityHelper::getTask9BoxConfigByActivityId(5))
            ids.push_back(task->id());
        return ids;
    };
    model().refreshTask9Box(5);
    EXPECT_THAT(cells(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9));
    EXPECT_EQ(model().task9BoxGrandStatus, 0);

    // Materials of which the second task wants two.
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ItemCount, 2, {1100002, false, 1});
    EXPECT_EQ(ActivityHelper::getTask9BoxStatus(5).at(2), ActivityHelper::Done);
    EXPECT_EQ(ActivityHelper::getTask9BoxStatus(5).at(3), ActivityHelper::InProgress);

    // Three rows and three columns make six lines, with rewards 0 to 5. The check comes before
    // each claim, so even with five taken the grid can't be exchanged.
    for (int line = 0; line < 6; ++line) {
        EXPECT_FALSE(model().canRefreshTask9Box(5));
        progress().setActivityRewardCount(5, line, 1);
    }
    model().task9BoxRefreshCount = 3;
    // The daily update deals the next grid once all six lines are taken, and clears the count of
    // paid refreshes.
    ActivityHelper::onActivityDailyUpdate();
    EXPECT_EQ(model().task9BoxRefreshCount, 0);
    EXPECT_EQ(model().task9BoxGrandStatus, 1);
    // The next nine go on from 10 to 12 and wrap round to 1 to 6, and they are listed by id, so
    // the old tasks come first.
    EXPECT_THAT(cells(), ElementsAre(1, 2, 3, 4, 5, 6, 10, 11, 12));
    EXPECT_FALSE(model().canRefreshTask9Box(5));
}

TEST_F(EventModel, TokensAndNewClothesCount)
{
    std::vector<ActivityTemplate> rows{event(1, SpentTokens), event(2, GainedTokens), event(3, ClothesPoints)};
    rows[0].TokenType = rows[1].TokenType = 50121;
    rows[2].Para = "Sea";
    rows[2].ScoreIcon = "shell";
    tables.set(rows);
    // The fixture hooks up task reports only, and without this the item changes below would count
    // for no event.
    GameTaskUtils::receivers().eventItems = ActivityHelper::addActivityPlaneByItems;
    addDress({.Key = "320005", .style1 = "Sea"}, {.star = 4});
    addDress({.Key = "320006"}, {.star = 4});
    build();
    items().changeItemCount(50121, 30);
    // Gains and losses are kept apart: the first event counts 10 spent as a positive number, and
    // the second keeps its 30 instead of the balance of 20.
    items().changeItemCount(50121, -10);
    items().changeItemCount(320005, 1);
    EXPECT_EQ(ActivityHelper::getPointActivityPointByItemId(320005), (ActivityHelper::Points{4, "shell.png"}));
    // A second copy of the same dress earns nothing, so the points stay at 4 and don't become 8.
    items().changeItemCount(320005, 1);
    // This dress has the stars but not the style named in Para, so it is worth no points.
    items().changeItemCount(320006, 1);
    EXPECT_EQ(ActivityHelper::getPointActivityPointByItemId(320006), ActivityHelper::Points());
    EXPECT_EQ(progress().getActivityPlane(1, 0), 10);
    EXPECT_EQ(progress().getActivityPlane(2, 0), 30);
    EXPECT_EQ(progress().getActivityPlane(3, 0), 4);
}

TEST_F(EventModel, ANewDayBringsNewAttempts)
{
    tables.set<ActivityTemplate>(
        {event(1, EventChapter), event(2, GuessScore), event(3, LoginRewards, 1), event(4, GreetingCards, 1)});
    tables.set<ParaConfigTemplate>({{.Key = "1204", .para = 5}, {.Key = "5001", .para = 10}});
    setTime(Noon + 2 * Hour); // the calendar and the cards are over
    // The sum checks two things at once. From 2 left and 2 bought, the day ends with 5 left and 0
    // bought; had the bought count survived, the sum would be 7.
    const auto startDay = [](int attemptsLeft) {
        model().chapterLastNum = attemptsLeft;
        model().chapterBuyNum = 2;
        ActivityHelper::onActivityDailyUpdate();
        return model().chapterLastNum + model().chapterBuyNum;
    };
    progress().getLoginRewardActivityData(3).flag = true;
    progress().getGreetingCardsActivityData(4).dailyTime = 2;
    EXPECT_EQ(startDay(2), 5);
    EXPECT_EQ(startDay(7), 7); // bought ones stay
    // The update ran twice and gave 10 votes each time, so votes left over are added to and not
    // replaced.
    EXPECT_EQ(model().guessVoteNum, 20);
    // The login flag is cleared even though its event is over, while the cards of an event that is
    // over keep their count.
    EXPECT_FALSE(progress().getLoginRewardActivityData(3).flag);
    EXPECT_EQ(progress().getGreetingCardsActivityData(4).dailyTime, 2);
}

TEST_F(EventModel, AnOrderKeepsTheClothesPutAsideForIt)
{
    build();
    const auto receive = [](const char* order) { model().initOderData(Json::parse(order).get()); };
    receive(R"({"id":7,"task_id":3,"gcd":600,"status":1})");
    EXPECT_EQ(model().limitOrderInfo->finishTime, Noon + 600);
    const int expiry = model().limitOrderInfo->expireTime;
    // The order lapses at the next eleven o'clock, 23 hours from Noon, whatever its own 600
    // seconds say.
    EXPECT_EQ(expiry, Noon - Hour + Day);

    items().setItemCountById(3000001, 3);
    model().setOrderItemMap(1, {{3000001, 1}});
    model().setOrderItemMap(2, {{3000001, 2}});
    // The same id comes back with another status, so what was put aside for it must stay.
    receive(R"({"id":7,"task_id":3,"status":2})");
    model().checkOrderItemMap();
    EXPECT_EQ(model().getOrderItemCount(2), 2);
    // Counts what the other places of the order hold: place 1 sees the two of place 2, and place
    // 3, which holds nothing, sees all three.
    EXPECT_EQ(model().getOtherUsedItemCount(3000001, 1), 2);
    EXPECT_EQ(model().getOtherUsedItemCount(3000001, 3), 3);
    items().setItemCountById(3000001, 2); // enough for each, not for both
    // The places together want 3 and she has 2. No place is favoured: the whole map is emptied.
    model().checkOrderItemMap();
    EXPECT_THAT(model().orderItemMap, IsEmpty());

    model().setOrderItemMap(1, {{3000001, 1}});
    setTime(Noon + 2 * Day);
    receive(R"({"id":0})"); // nothing new: it's still to be asked for
    EXPECT_EQ(model().limitOrderInfo->expireTime, expiry);
    EXPECT_THAT(model().orderItemMap, IsEmpty());
}

TEST_F(EventModel, TheWinningCampIsRewardedWhenTheFightIsClosed)
{
    // The row is passed to the model directly, so it needn't be in the tables.
    const ActivityTemplate fight = event(5, CampFight, 168);
    // The last 24 of the 168 hours are for the rewards, so claiming starts after hour 144: at 144
    // it is still refused, and at 145 it works.
    tables.set<ParaConfigTemplate>({{.Key = "34008", .para = 24}});
    struct Case {
        const char* status;
        int camp, hours;
        bool canClaim;
    };
    // A tie rewards both camps, while a single point less loses. Whoever contributed nothing, has
    // taken the reward already or chose no camp gets none, even when the time is right.
    const Case cases[] = {
        {R"({"campbright":500,"campdark":500,"mycon":10})", ActivityModel::Bright, 145, true},
        {R"({"campbright":500,"campdark":500,"mycon":10})", ActivityModel::Dark, 145, true},
        {R"({"campbright":500,"campdark":500,"mycon":10})", ActivityModel::Bright, 144, false},
        {R"({"campbright":500,"campdark":501,"mycon":10})", ActivityModel::Bright, 145, false},
        {R"({"campbright":500,"mycon":0})", ActivityModel::Bright, 145, false},
        {R"({"campbright":500,"mycon":10,"awardstatus":1})", ActivityModel::Bright, 145, false},
        {"{}", ActivityModel::NoCamp, 145, false},
    };
    for (const Case& test : cases) {
        setTime(Noon + test.hours * Hour);
        model().selectedCamp = test.camp;
        model().initCampFightData(Json::parse(test.status).get());
        EXPECT_EQ(model().canClaimCampFightAward(fight), test.canClaim) << test.status << test.camp << test.hours;
    }
}

TEST_F(EventModel, ACompetitionCountsContestsThatBeganBeforeItsLastPhase)
{
    std::vector<ActivityTemplate> rows{event(5, Competition, 48)};
    // Para is the hour at which the last phase starts, here halfway through the 48.
    rows[0].Para = "24";
    tables.set(rows);
    tables.set<CompetitionTemplate>({{.Key = "1", .date = Today + 1}, {.Key = "2", .date = Today + 111}});
    using enum ActivityModel::CompetitionPhase;
    const auto phase = [](int hours) {
        setTime(Noon + hours * Hour);
        return ActivityModel::getCompetitionEventState(5);
    };
    EXPECT_EQ(phase(-1), NotStarted);
    EXPECT_EQ(phase(23), Running);
    EXPECT_EQ(phase(24), Closing);
    EXPECT_EQ(ActivityModel::getOpenCompetitionEvent(0), 0);
    EXPECT_EQ(ActivityModel::getOpenCompetitionEvent(1), 5);
    // The first contest is open until hour 19 and votes until hour 29; the second began too late to count, and
    // the tutorial's never counts.
    tables.set<CompetitionTemplate>({{.Key = "1", .date = Today + 1, .openTime = 18, .voteTime = 10},
                                     {.Key = "2", .date = Today + 113, .openTime = 30},
                                     {.Key = "3", .date = Today + 1, .openTime = 48, .reconmmend = 3}});
    // At hour 24 the first contest has closed but its votes run on until 1 + 18 + 10 = 29, so the
    // results can't be final.
    EXPECT_EQ(phase(24), Counting);
    // The tutorial's contest would run until hour 49 and the second starts at hour 37, after the
    // limit of 24. If either counted, this would still be Counting.
    EXPECT_EQ(phase(30), Closing);
    EXPECT_EQ(phase(49), Over);
}
