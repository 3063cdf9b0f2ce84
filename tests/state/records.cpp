/*
 * Checks the rules by which the player's records change: daily allowances and waits, contest
 * lists, event counters and grids, server choice and story progress. Most tests fill config tables
 * with a few rows, call the state objects and compare what those then hold. The records sit in
 * shared objects, so the steps of a test build on one another and cannot be reordered freely. Some
 * calls that look like plain questions also refill counters, and results are read after them for
 * that reason.
 */
#include "tests/support/World.h"

#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameConfig.h"
#include "config/tables/Contests.h"
#include "config/tables/Draws.h"
#include "config/tables/General.h"
#include "config/tables/Levels.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"

namespace {

// Gives these tests a suite name of their own, while config tables, clock and game state come from
// World.
class Records : public World {};

} // namespace

TEST_F(Records, FreeDrawsComeBackWhenTheWaitIsOver)
{
    tables.set<DrawTypeTemplate>({{.Key = "1", .tag2 = 3}, {.Key = "2", .tag2 = 1, .CDType = 1}});
    SummaryData& summary = game().summaryData;
    struct Case {
        int type, left, wait, expected, waitAfter;
    };
    // A wait ending at Noon still runs; one ending at Noon - 1 is over, which yields the 3 draws
    // of tag2 and clears the wait. Draws still left are not topped up, a wait of 0 brings nothing,
    // and type 9 has no row to take draws from.
    const Case cases[] = {{1, 0, Noon, 0, Noon},
                          {1, 0, Noon - 1, 3, 0},
                          {1, 2, Noon - 9, 2, Noon - 9},
                          {1, 0, 0, 0, 0},
                          {9, 0, Noon, 0, Noon}};
    for (const auto& [type, left, wait, expected, waitAfter] : cases) {
        summary.initLotteryFreeTimes(type, left, wait);
        EXPECT_EQ(summary.getLotteryFreeTimes(type), expected) << type << ' ' << left;
        EXPECT_EQ(summary.lotteryDrawInfos[type].cdTime, waitAfter);
    }
    // The last case for type 1 left no draws, so the count stays at 0 instead of falling to -1.
    EXPECT_EQ(summary.decreaseLotteryFreeTimes(1), 0);
    summary.startDay(Noon);
    // The new day refills type 2, the row with CDType 1, but not type 1; with both the sum would
    // be 4.
    EXPECT_EQ(summary.getLotteryAllFreeTimes(), 1);
}

TEST_F(Records, PassesAreThereForAdvancedLevels)
{
    tables.set<LevelScoreTemplate>({{.Key = "105", .limitTimes = 9}, {.Key = "10105", .limitTimes = 2}});
    SummaryData& summary = game().summaryData;
    summary.refreshTaskData();
    ActivityModel::getInstance()->chapterLastNum = 6;
    // Level 105 gets nothing despite its limitTimes of 9. Level 200001 has no row and takes its
    // number from chapterLastNum.
    EXPECT_EQ(summary.getTaskFreePassTimes(105), 0);
    EXPECT_EQ(summary.getTaskFreePassTimes(10105), 2);
    EXPECT_EQ(summary.getTaskFreePassTimes(200001), 6);

    save::readPasses(
        *engine::Json::parse(R"({"sd_status":{"times":{"10105":1,"105":1},"BuyTimes":{"10105":3,"105":1}}})"));
    // The reply names level 105 in both lists, and both times it must be dropped.
    EXPECT_THAT(summary.taskFreePassTimes, ElementsAre(std::pair(10105, 1)));
    EXPECT_THAT(summary.taskBuyPassTimes, ElementsAre(std::pair(10105, 3)));
}

TEST_F(Records, ANewDayBringsPassesAndItsPresent)
{
    tables.set<LevelScoreTemplate>({{.Key = "10105", .limitTimes = 2}});
    SummaryData& summary = game().summaryData;
    // Begins with a used-up day, so the 2 passes from limitTimes and the cleared purchases can
    // only come from startDay.
    summary.taskFreePassTimes[10105] = 0;
    summary.taskBuyPassTimes[10105] = 1;
    summary.setSignInRewardInfo(101, 1);
    EXPECT_FALSE(summary.isSignInRewardAvail());
    summary.startDay(Noon);
    EXPECT_TRUE(summary.isSignInRewardAvail());
    EXPECT_EQ(summary.taskFreePassTimes[10105], 2);
    EXPECT_EQ(summary.taskBuyPassTimes[10105], 0);
}

TEST_F(Records, ThePrizeWheelTurnsInBatches)
{
    tables.set<AdsTemplate>({{.Key = "1", .Times = 2, .PlayCd = 10, .DailyLimit = 6}});
    AdsDrawStatus wheel{.playTimes = 0, .nextPlayTime = Noon + 5, .dailyTimes = 3};
    EXPECT_FALSE(wheel.isCanDraw());
    EXPECT_EQ(wheel.getNextRefrishTime(), Noon + 5);
    setTime(Noon + 5);
    EXPECT_TRUE(wheel.isCanDraw());
    // Asking isCanDraw hands out the batch: once nextPlayTime is reached, playTimes becomes Times
    // = 2 and the next wait is PlayCd = 10 minutes, or 600 seconds.
    EXPECT_EQ(wheel.playTimes, 2);
    EXPECT_EQ(wheel.nextPlayTime, Noon + 5 + 600);
    EXPECT_EQ(wheel.getNextRefrishTime(), 0);

    // Without daily draws the wheel waits for nextDailyTime. At that second dailyTimes returns to
    // DailyLimit = 6 and the next refill moves one Day on.
    wheel = {.nextDailyTime = Noon + 6};
    EXPECT_FALSE(wheel.isCanDraw());
    setTime(Noon + 6);
    EXPECT_TRUE(wheel.isCanDraw());
    EXPECT_EQ(wheel.dailyTimes, 6);
    EXPECT_EQ(wheel.nextDailyTime, Noon + 6 + Day);
}

TEST_F(Records, ContestsAreSortedByWhereTheyStand)
{
    const auto contest = [](const char* key, int date, int kind = 0) {
        return CompetitionTemplate{.Key = key, .date = date, .openTime = 24, .voteTime = 24, .reconmmend = kind};
    };
    // Contest 1 begins an hour after contest 2; contests 3, 4 and 5 begin two, three and four days
    // before it. Contest 6 shares its date with 3, but its kind must keep it out of that list.
    tables.set<CompetitionTemplate>({contest("1", 2026010313), contest("2", 2026010312), contest("3", 2026010112),
                                     contest("4", 2025123112), contest("5", 2025123012), contest("6", 2026010112, 3)});
    ContestData& contests = game().contestData;
    contests.initContestListInStatus();
    for (int id = 1; id <= 5; ++id) EXPECT_THAT(contests.contestLists[ContestType(id)], ElementsAre(id));

    for (int user = 1; user <= 11; ++user) contests.insertVotedUser(user);
    // The list holds ten users at most: the eleventh pushes out user 1, the oldest.
    EXPECT_THAT(contests.votedUsers, ElementsAre(2, 3, 4, 5, 6, 7, 8, 9, 10, 11));
    contests.addContestUsedDressData(5, 100);
    contests.addContestUsedDressData(5, 200);
    // A contest remembers one dress, so 200 has replaced 100.
    EXPECT_TRUE(contests.dressIsUsedInContest(5, 200));
    EXPECT_FALSE(contests.dressIsUsedInContest(5, 100));
    EXPECT_FALSE(contests.dressIsUsedInContest(6, 100));
    contests.removeContestUsedDressData(100);
    EXPECT_FALSE(contests.dressIsUsedInContest(5, 200));
}

TEST_F(Records, EventsCountWhatMakesSense)
{
    ActivityData& events = game().activityData;
    events.addActivityPlane(7, 5, 2);
    events.addActivityPlane(7, 5, 2);
    events.addActivityPlane(7, -1, 2);
    events.addActivityPlane(7, 3, -2);
    // Only the two valid calls count, 5 + 5 = 10. A negative amount or a negative third argument
    // changes nothing.
    EXPECT_EQ(events.getActivityPlane(7, 2), 10);
    EXPECT_EQ(events.getActivityPlane(8, 2), 0);
    // Reading an unknown event must not create an entry for it.
    EXPECT_FALSE(events.activityPlanes.contains(8));
    events.setActivitySelfPlane(7, 0, 1);
    events.setActivitySelfPlane(7, 4, 2);
    EXPECT_EQ(events.getActivitySelfTotal(7), 1);
    events.setActivityRewardCount(7, 0, 1);
    events.changeActivityRewardCount(7, 3, 2);
    events.changeActivityRewardCount(7, 3, -5);
    // 2 - 5 stops at 0, so a count never turns negative here.
    EXPECT_EQ(events.getRewardClaimCount(7, 3), 0);
    // The result is one past index 3, the highest reward index written, even though its count is
    // back at 0.
    EXPECT_EQ(events.getClaimedRewardMaxIdx(7), 4);
    EXPECT_EQ(events.getClaimedRewardMaxIdx(8), 0);
    events.greetingCardsActivityDatas = {{1, {10, 3}}, {2, {10, 2}}};
    events.onAddGreetingCardActivityPlane();
    EXPECT_EQ(events.greetingCardsActivityDatas[1].allTime, 10);
    EXPECT_EQ(events.greetingCardsActivityDatas[2].allTime, 11);
}

TEST_F(Records, GridsOpenWhenTheLastOneIsFull)
{
    tables.set<LatticeTemplat>({{.Key = "9", .ItemId = "101;102;", .LatticeNum = 3, .EventID = 7},
                                {.Key = "10", .ItemId = "", .LatticeNum = 1, .EventID = 7},
                                {.Key = "11", .LatticeNum = 1, .EventID = 7}});
    ActivityData& events = game().activityData;
    events.initJiugonggeMap();
    EXPECT_TRUE(events.isJiugonggeUnlock(9)) << "the first by number, not by text";
    EXPECT_FALSE(events.isJiugonggeUnlock(10));
    events.setJiugonggeData(9, 0, {101, 1});
    // Grid 9 has LatticeNum = 3, so its cells are 0 to 2 and cell 3 is refused. Item 102 is
    // therefore still missing and grid 10 stays shut.
    events.setJiugonggeData(9, 3, {102, 1});
    events.checkUnlock(10);
    EXPECT_FALSE(events.isJiugonggeUnlock(10));
    events.setJiugonggeData(9, 2, {102, 1});
    events.checkUnlock(10);
    EXPECT_TRUE(events.isJiugonggeUnlock(10));
    events.checkUnlock(11);
    EXPECT_TRUE(events.isJiugonggeUnlock(11)) << "nothing is asked for";
    EXPECT_EQ(events.getJiugonggeCollectedNum(9), 2);
    EXPECT_FALSE(events.isJiugonggeAllColltected(7));
    events.setJiugonggeData(9, 1, {5, 1});
    events.setJiugonggeData(10, 0, {5, 1});
    events.setJiugonggeData(11, 0, {5, 1});
    EXPECT_TRUE(events.isJiugonggeAllColltected(7));
    // An event without grids counts as not collected, rather than as complete because nothing is
    // missing.
    EXPECT_FALSE(events.isJiugonggeAllColltected(8));

    save::readEvents(*engine::Json::parse(
        R"({"lattice_drop_info": {"9": {"1": {"0": {"101": 1}, "2": {"102": 1}, "3": {"102": 1}}}}})"));
    // The reply brings items 101 and 102 for grid 9, which opens grid 10. Grid 11 was open before,
    // so reading replaces the old state instead of adding to it.
    EXPECT_TRUE(events.isJiugonggeUnlock(10));
    EXPECT_FALSE(events.isJiugonggeUnlock(11));
}

TEST_F(Records, TheServerIsChosenAmongThoseWithAnAddress)
{
    GameConfig& config = *GameConfig::getInstance();
    const std::string servers = R"("ServerInfos":[{"ServerUrl":"A"},{"ServerUrl":""},{},{"ServerUrl":"B"}]})";
    // CurServer counts from 1 among the servers with an address, here A and B, so 2 means B. A
    // number beyond them or a missing one falls back to the first, and without servers the address
    // of the previous load must not linger.
    const std::pair<std::string, std::string> cases[] = {{R"({"CurServer":2,)" + servers, "B"},
                                                         {R"({"CurServer":3,)" + servers, "A"},
                                                         {"{" + servers, "A"},
                                                         {R"({"CurServer":1})", ""},
                                                         {"", ""}};
    for (const auto& [text, url] : cases) {
        tables.setFile("version/game_config.json", text);
        config.load();
        EXPECT_EQ(config.getServerUrl(), url) << text;
    }
}

TEST_F(Records, RememberHowFarThePlayerCame)
{
    tables.set<ChapterTemplate>({{.Key = "2", .FirstSubline = 9, .SublineNum = 2}});
    tables.set<LevelRewardTemplate>({{.Key = "203", .Onetime2rate = "A"}});
    game().setMaxMainTask(203);
    for (const int level : {201, 209, 100001}) game().setMaxMainTask(level); // earlier, a side level, an event's
    game().setMaxMainTask(10203);
    EXPECT_EQ(game().maxMainTask, 203);
    EXPECT_EQ(game().maxOtherTask, 10203);

    // Ranks rise from case to case, so each save is a new best. B passes the level, but the reward
    // asks for the A in Onetime2rate.
    const std::tuple<const char*, bool, bool> cases[] = {{"F", false, false}, {"B", true, false}, {"A", true, true}};
    EXPECT_FALSE(game().isPassChapterTask(203));
    for (const auto& [rank, passed, claimable] : cases) {
        DataManager::getInstance()->saveTaskBestSet(203, 10, rank, {});
        EXPECT_EQ(game().isPassChapterTask(203), passed) << rank;
        EXPECT_EQ(game().canClaimTaskReward(203), claimable) << rank;
    }
}
