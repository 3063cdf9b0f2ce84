/*
 * Checks the rules that turn the game's tables and the player's results into answers: which level
 * or chapter is open, what it costs and brings, and which story, music and clothes belong to it.
 * The tests lay down table rows, play levels through a shared `Game` and then ask the static
 * helpers. Results stay for the rest of a test, so its plays mostly run from locked to open, and a
 * check may rest on a play made many lines before.
 */
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Dialogue.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/levels/RobotHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Shops.h"
#include "config/tables/Sounds.h"
#include "config/tables/Story.h"
#include "config/tables/Texts.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;
using Task = TaskConfigHelper;
using Chapter = ChapterConfigHelper;

// Chapters 1 to 10 with three main levels and two side levels each, 101 and 102 as their harder forms, two chapters of
// an event.
class LevelRules : public testing::Test {
protected:
    // Side levels begin at FirstSubline, and there are SublineNum of them: 4 and 2 make 104 and
    // 105 in chapter 1, and 10104 and 10105 in chapter 101.
    LevelRules()
    {
        std::vector<ChapterTemplate> chapters;
        for (const int id : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 101, 102})
            chapters.push_back({.Key = std::to_string(id),
                                .sublineStart = id * 100 + 2,
                                .sublinePara = 1,
                                .FirstSubline = 4,
                                .SublineNum = 2,
                                .bgmkey = "BG:map",
                                .access = 1});
        // Indexes run one behind the ids. This is chapter 2, which asks for 5 stars before the
        // next one opens; index 2 is chapter 3, with main levels 301 to 308 and side levels 309 to
        // 311.
        chapters[1].targetType = "starcollect";
        chapters[1].targetPara = 5;
        chapters[2].FirstSubline = 9;
        chapters[2].SublineNum = 3;
        game.table(chapters);
        // A level's id is its chapter times 100 plus its serial, so chapter 1000 ends with 100007
        // and 1001 begins with 100101.
        game.table<ActivityChapterTemplate>({{.Key = "1000", .levelcount = 7}, {.Key = "1001", .levelcount = 3}});
        game.table<TextTemplate>({{.Key = "1810", .texten = "A"},
                                  {.Key = "1811", .texten = "B"},
                                  {.Key = "5", .texten = "modest"},
                                  {.Key = "1", .texten = "simple"}});
    }

    // Plays the main levels only. In chapter 1 the first side level is 4, so 101, 102 and 103 are
    // played.
    void playChapter(int chapter, ScoreRank rank)
    {
        for (int serial = 1; serial < Chapter::getChapterFirstSideLevel(chapter); ++serial)
            game.play(chapter * 100 + serial, rank);
    }

    Game game;
};

TEST_F(LevelRules, FollowEachOther)
{
    // Going forward passes over side levels, so 103, 104 and 105 all lead to 201, and going back
    // does too, from 401 to 308. The first side level follows the chapter's sublineStart, which is
    // 102 for 104. Where nothing comes before, the answer is a number that is no level, such as
    // 100 for 101.
    const struct {
        int task, next, previous;
        const char* serial;
    } cases[] = {
        {101, 102, 100, "1-1"},
        {103, 201, 102, "1-3"},
        {104, 201, 102, "1-A"},
        {105, 201, 104, "1-B"},
        {201, 202, 103, "2-1"},
        {308, 401, 307, "3-8"},
        {310, 401, 309, "3-B"},
        {401, 402, 308, "4-1"},
        {10101, 10102, 10100, "1-1"},
        {10205, 10301, 10204, "2-B"},
        {100101, 100102, 100007, "1001-1"},
        {100001, 100002, 100000, "1000-1"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.task);
        EXPECT_EQ(Task::getPrevTaskId(test.task), test.previous);
        EXPECT_EQ(Task::getTaskSerial(test.task), test.serial);
        EXPECT_EQ(Task::getNextTaskId(test.task), test.next);
    }
    EXPECT_FALSE(Task::isSideTask(100105)) << "events have no side levels";
    // The second id decides what follows 308: a side level there leads to 309, a main one to 401
    // and a harder one to 10101. After 311, the last side level, chapter 4 comes next.
    EXPECT_EQ(Task::getAutoClearNextTaskId(308, 311), 309);
    EXPECT_EQ(Task::getAutoClearNextTaskId(308, 305), 401);
    EXPECT_EQ(Task::getAutoClearNextTaskId(308, 10305), 10101);
    EXPECT_EQ(Task::getAutoClearNextTaskId(311, 311), 401);
}

TEST_F(LevelRules, OpenOneAfterTheOther)
{
    EXPECT_TRUE(Task::isTaskOpen(101));
    // Neither check includes the other: 101 is open but has no shortcut, and after the failure
    // below it is the other way round for 102.
    EXPECT_FALSE(Task::isCanInTask(101));
    EXPECT_FALSE(Task::isTaskOpen(102));
    game.play(101, ScoreRank::F);
    EXPECT_FALSE(Task::isTaskOpen(102));
    EXPECT_TRUE(Task::isCanInTask(102)) << "shortcuts take any result";
    EXPECT_EQ(Chapter::isChapterOpen(2, true), Chapter::PreviousChapterUnfinished);

    playChapter(1, ScoreRank::C);
    EXPECT_EQ(Chapter::isChapterOpen(2, true), Chapter::Open);
    EXPECT_TRUE(Chapter::isNextChapterOpen(1));
    EXPECT_FALSE(Task::isTaskOpen(104)) << "side levels ask for a level with rank S";
    // One S opens one side level, so 105 stays shut.
    game.play(103, ScoreRank::S);
    EXPECT_TRUE(Task::isTaskOpen(104));
    EXPECT_FALSE(Task::isTaskOpen(105));

    // C is worth one star, so three levels give 3. An attempt at 301, even a failed one, then
    // opens chapter 3 for calls with true; calls with false go on asking for the stars until rank
    // B brings enough.
    playChapter(2, ScoreRank::C);
    EXPECT_EQ(Chapter::isChapterOpen(3, true), Chapter::PreviousGoalsUnmet) << "3 of 5 stars";
    game.play(301, ScoreRank::F);
    EXPECT_EQ(Chapter::isChapterOpen(3, true), Chapter::Open);
    EXPECT_EQ(Chapter::isChapterOpen(3, false), Chapter::PreviousGoalsUnmet);
    playChapter(2, ScoreRank::B);
    EXPECT_EQ(Chapter::isChapterOpen(3, false), Chapter::Open);
    // Chapter 11 has no row, so it can't be entered, and 10 is the last.
    EXPECT_EQ(Chapter::isChapterOpen(11, true), Chapter::NotAccessible);
    EXPECT_TRUE(Chapter::isLastChapter(10));
    EXPECT_FALSE(Chapter::isNextChapterOpen(10));
}

TEST_F(LevelRules, AdvancedChaptersFollowTheirBase)
{
    EXPECT_EQ(Chapter::isChapterOpen(101, true), Chapter::AdvancedChaptersLocked);
    // 311 is the last side level of chapter 3. Once it is played, what is missing is no longer the
    // harder chapters as a whole but the base chapter.
    game.play(311);
    EXPECT_EQ(Chapter::isChapterOpen(101, true), Chapter::BaseChapterUnfinished);
    playChapter(1, ScoreRank::A);
    EXPECT_EQ(Chapter::isChapterOpen(101, true), Chapter::Open);
    EXPECT_TRUE(Task::isTaskOpen(10101));
    // Rank S throughout chapter 101 isn't enough for 10104, which also waits for 104 to be played.
    playChapter(101, ScoreRank::S);
    EXPECT_FALSE(Task::isTaskOpen(10104)) << "the side levels of the base chapter come first";
    game.play(104);
    EXPECT_TRUE(Task::isTaskOpen(10104));

    EXPECT_EQ(Chapter::getChapterList(true), (Ids{101, 102}));
    EXPECT_EQ(Chapter::getChapterList(false), (Ids{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}));
    EXPECT_EQ(Task::getSideTaskList(2), (Ids{10104, 10105, 10204, 10205}));
}

TEST_F(LevelRules, ChaptersHaveGoals)
{
    // Two parts are set, with a gap between them, so the outfit counts 2 pieces.
    game.table<OutfitsTemplate>({{.Key = "50", .part1 = 320001, .part3 = 380001}});
    // Chapter 1 has a number but no kind for its first goal; chapter 2 has two goals of one kind,
    // 4 and 9.
    game.table<ChapterTemplate>(
        {{.Key = "1", .targetPara = 9, .FirstSubline = 3, .targetType2 = "suitcollect", .targetPara2 = 50},
         {.Key = "2", .targetType = "clothnum", .targetPara = 4, .targetType2 = "clothnum", .targetPara2 = 9}});
    game.outfitPieces = 1;
    game.dresses = 4;
    EXPECT_EQ(Chapter::getChapterLimitVec(1),
              (std::vector<Chapter::Goal>{{Chapter::NoGoal, 9}, {Chapter::OutfitGoal, 50}}));
    // Needed, owned and the outfit's id. The goal without a kind is missing here, although
    // getChapterLimitVec lists it.
    const std::map<int, Chapter::GoalProgress> progress = {{Chapter::OutfitGoal, {2, 1, 50}}};
    EXPECT_EQ(Chapter::getChapterTaskPlane(1), progress);
    EXPECT_FALSE(Chapter::isChapterSpecialConditionFinished(1));
    game.outfitPieces = 2;
    EXPECT_TRUE(Chapter::isChapterSpecialConditionFinished(1));
    EXPECT_FALSE(Chapter::chapterTaskPlaneIsDone(1)) << "a goal of no kind is never met";
    EXPECT_TRUE(Chapter::isChapterSpecialConditionFinished(2)) << "the first goal of a kind counts";
    // Four dresses satisfy isChapterSpecialConditionFinished but not this check, so the two can't
    // be exchanged.
    EXPECT_FALSE(Chapter::chapterTaskPlaneIsDone(2));

    game.play(101, ScoreRank::A);
    game.play(102, ScoreRank::A);
    EXPECT_EQ(Chapter::getChapterTaskTotalStar(1), 5);
}

TEST_F(LevelRules, MusicChangesWithTheStory)
{
    // The row for 305 takes over once that level is passed, not merely tried, and lasts until 401
    // has a result, even a failure. With true as second argument the chapter's own music is given
    // even then.
    game.table<BgmTemplate>({{.Key = "1", .bgmtype = 2, .bgmpara = "304", .bgmkey = "BG:other"},
                             {.Key = "2", .bgmtype = 1, .bgmpara = "305", .bgmkey = "BG:late"}});
    EXPECT_EQ(Chapter::getChapterBgMusic(3), "BG:map");
    game.play(305, ScoreRank::F);
    EXPECT_EQ(Chapter::getChapterBgMusic(3), "BG:map");
    game.play(305, ScoreRank::C);
    EXPECT_EQ(Chapter::getChapterBgMusic(3), "BG:late");
    EXPECT_EQ(Chapter::getChapterBgMusic(3, true), "BG:map");
    game.play(401, ScoreRank::F);
    EXPECT_EQ(Chapter::getChapterBgMusic(3), "BG:map");
}

TEST_F(LevelRules, ExtraPlaysHavePrices)
{
    // A key is the kind of level times 100 plus the number of the purchase: the second for 305 is
    // "102", the first for an event level "301". How many an event allows is counted from the two
    // rows of type 5, so a second is allowed though no "302" gives it a price.
    game.table<StepChargeTemplate>({{.Key = "102", .type = 1, .priceType = 20001, .priceNum = 5},
                                    {.Key = "202", .type = 1, .priceType = 20001, .priceNum = 9},
                                    {.Key = "301", .type = 3, .priceType = 20001, .priceNum = 7},
                                    {.Key = "501", .type = 5},
                                    {.Key = "502", .type = 5}});
    EXPECT_EQ(Task::getTaskBuyPriceByTimes(2, 305), (ItemCount{20001, 5}));
    EXPECT_EQ(Task::getTaskBuyPriceByTimes(1, 100101), (ItemCount{20001, 7}));
    EXPECT_EQ(Task::getMaxBuyCount(100101), 2);
    EXPECT_EQ(Task::getTaskBuyPriceByTimes(2, 100101), std::nullopt) << "counted, but not for sale";
    // 305 has a limit of its own, while the event level takes the general 6 from entry 1204.
    game.table<LevelScoreTemplate>({{.Key = "305", .limitTimes = 3}});
    game.table<ParaConfigTemplate>({{.Key = "1204", .para = 6}});
    EXPECT_EQ(Task::getTaskDailyFreeTimes(305), 3);
    EXPECT_EQ(Task::getTaskDailyFreeTimes(100101), 6);
}

TEST_F(LevelRules, LimitsNameTypesAndGroups)
{
    // 200 is a group of slots, here 34 and 38. Level 101 names 33 and this group, so its limit
    // comes to 33, 34 and 38; empty columns are passed over.
    game.table<LevelTagTemplate>({{.Key = "200", .tag1 = "34", .tag3 = "38"}});
    game.table<LevelLimitTemplate>({{.Key = "101", .LimitType = 1, .part1 = 33, .part4 = 200, .dress2 = 330005},
                                    {.Key = "102", .LimitType = 2, .part1 = 33},
                                    {.Key = "103", .LimitType = 2, .part1 = 40}});
    const auto limit = Task::getTaskLimit(101);
    EXPECT_EQ(limit.dressTypes, (std::vector{DressType::Top, DressType::Bottom, DressType::Shoes}));
    EXPECT_EQ(limit.itemIds, (Ids{330005}));
    // With LimitType 1 the entry stays although no accessory is named. With type 2 the slots
    // decide: 33 alone shuts it, 40 opens it.
    EXPECT_TRUE(Task::isAccEntryAvailableInTaskLimit(limit));
    EXPECT_FALSE(Task::isAccEntryAvailableInTaskLimit(Task::getTaskLimit(102)));
    EXPECT_TRUE(Task::isAccEntryAvailableInTaskLimit(Task::getTaskLimit(103)));

    // Four columns give three names: "0" means no parameter and is dropped, while one without a
    // name stays in the list as param_error.
    game.table<LevelScoreTemplate>(
        {{.Key = "101", .mainpara1 = "C1", .mainpara2 = "F1", .subpara1 = "A1", .subpara2 = "0"}});
    EXPECT_EQ(Task::getTaskParameterList(101), (std::vector<std::string>{"param_error", "simple", "modest"}));

    // Row 8 names no level and is left out; row 7 passes over its empty second tag.
    game.table<LevelConditionTemplate>(
        {{.Key = "7", .CompetitionId = 101, .num = 2, .tag1 = "x", .tag3 = "y"}, {.Key = "8"}});
    const auto conditions = LevelLimitConfig::getDressLimitByTaskId(101);
    ASSERT_EQ(conditions.size(), 1u);
    EXPECT_EQ(conditions[0].id, 7);
    EXPECT_EQ(conditions[0].styleTags, (std::vector<std::string>{"x", "y"}));
}

TEST_F(LevelRules, FriendsAreRankedWithThePlayer)
{
    game.table<RobotTemplate>({{.Key = "1003", .robotId = 1003, .robotName = "now"},
                               {.Key = "903", .robotId = 100},
                               {.Key = "101", .robotScore = 100, .robotName = "Robot"},
                               {.Key = "1004", .robotScore = 100}});
    for (int chapter = 1; chapter <= 10; ++chapter) playChapter(chapter, ScoreRank::A);
    // Levels have to be compared as numbers here, since as text "903" comes after "1003".
    EXPECT_EQ(RobotHelper::getCurRobotConfig()->robotName, "now") << "chapter 10 is further than chapter 9";
    game.robot = true;
    game.friends = {{5, "Bea", 100}, {6, "Cleo", 200}};
    // The highest score comes first. Three share 100, and among them the player precedes the
    // friend and the friend the robot.
    const std::vector<Task::RankInfo> expected = {
        {6, "Cleo", 200}, {0, "Ann", 100}, {5, "Bea", 100}, {Task::robotFriendId, "Robot", 100}};
    EXPECT_EQ(Task::getTaskPlayerRankInfo(101), expected);
    EXPECT_EQ(Task::getTaskPlayerRankInfo(1004).size(), 2u) << "the robot hasn't come that far";
}

TEST_F(LevelRules, RewardsComeWithRanksAndTimes)
{
    // A rate is the lowest rank that brings the reward: B gets only the one with F, and S gets
    // those with A and S too. A drop of 10000 is certain, or the exact lists below couldn't be
    // expected from a single draw. Item id "0" is an empty place.
    game.table<LevelRewardTemplate>({{.Key = "101",
                                      .Agold = 200,
                                      .Item1id = "330001",
                                      .Item1drop = 10000,
                                      .Item1rate = "A",
                                      .Item2id = "0",
                                      .Item3id = "330003",
                                      .Item3drop = 10000,
                                      .Item3rate = "F",
                                      .StartTime = 2019061510,
                                      .OpenTime = 48,
                                      .Package1id = 9,
                                      .Package1drop = 10000,
                                      .Package1rate = "S",
                                      .Onetime1id = "20001",
                                      .Onetime1amounts = 10}});
    // Only the second row has a weight, so a draw from package 9 has to give item 2.
    game.table<DropTemplate>(
        {{.Key = "1", .dropID = 9, .itemID = 1, .icon = "box"}, {.Key = "2", .dropID = 9, .itemID = 2, .weight = 5}});
    const int64_t start = TextHelper::configTimeToUTCTime(2019061510);
    // 48 hours are 172800 seconds, and both ends belong to the offer: a second before the start or
    // after the end, one reward fewer is shown.
    for (const auto& [time, rewards] :
         std::map<int64_t, std::size_t>{{start - 1, 2}, {start, 3}, {start + 172800, 3}, {start + 172801, 2}}) {
        game.clock.set(time);
        EXPECT_EQ(Task::getTaskRewardInfo(101).size(), rewards) << time - start;
    }
    game.clock.set(start);
    EXPECT_EQ(Task::getTaskRewardItems(101, ScoreRank::B), (std::vector<ItemCount>{{330003, 1}}));
    EXPECT_EQ(Task::getTaskRewardItems(101, ScoreRank::S), (std::vector<ItemCount>{{330001, 1}, {330003, 1}, {2, 1}}));
    // The gold varies by up to 5 percent around 200, so one draw would prove little.
    for (int i = 0; i < 50; ++i) {
        const int gold = Task::getTaskRewardGold(101, ScoreRank::A);
        EXPECT_TRUE(gold >= 190 && gold <= 210) << gold;
    }
    // Package 8 has no rows: drawing from it gives 0, and its icon is a general one.
    EXPECT_EQ(Task::randItemFromRewardPackage(8), 0);
    EXPECT_EQ(Task::getRewardPackageIconFilename(9), "game/ui/common/icon/dropicon/box.png");
    EXPECT_EQ(Task::getRewardPackageIconFilename(8), "game/ui/common/icon/dropicon/random_dress.png");
    // The one-time reward names no rate, so C is enough. The chapter's list holds serials, not
    // ids: 1 for 101.
    EXPECT_EQ(Task::getTaskOneTimeRewardRank(101), ScoreRank::C);
    EXPECT_EQ(Chapter::getTaskWithOnetimeRewardInChapter(1), Ids{1});
}

TEST_F(LevelRules, StoriesAreToldInOrder)
{
    // Index sets the order. The missing 3 leaves an empty line without a next step, and the rows
    // with index 0 and two thousand million are dropped, so the list can't simply be as long as
    // the greatest index.
    game.table<DialogueTemplate>({{.Key = "11", .Level = "101", .Index = 1, .Text = "one", .SpeakPre = true},
                                  {.Key = "12", .Level = "101", .Index = 2, .Text = "two", .SpeakPre = true},
                                  {.Key = "13", .Level = "101", .Index = 4, .Text = "four", .SpeakPre = true},
                                  {.Key = "14", .Level = "101", .Index = 0, .SpeakPre = true},
                                  {.Key = "15", .Level = "101", .Index = 2'000'000'000, .SpeakPre = true},
                                  {.Key = "16", .Level = "102", .Index = 1}});
    std::string story;
    for (const auto& line : Task::getTaskDialogue(101, 1))
        story += line.text + ">" + std::to_string(line.nextStep) + " ";
    EXPECT_EQ(story, "one>12 two>13 >0 four>0 ");
    // The lines of 101 all have SpeakPre set, while 102 has one without it, and that makes a
    // finale.
    EXPECT_FALSE(Task::isFinaleExistInTask(101));
    EXPECT_TRUE(Task::isFinaleExistInTask(102));

    // Event lines are ordered by nextStep with 0 at the end: 3, 5 and 0 belong to the keys 3, 1
    // and 2. A branch with a text but no target is dropped, so "yes" is left alone.
    game.table<DialogueEventTemplate>(
        {{.Key = "1", .Level = "100101", .nextStep = 5},
         {.Key = "2", .Level = "100101", .nextStep = 0},
         {.Key = "3", .Level = "100101", .nextStep = 3, .branch1Text = "no", .branch2 = 8, .branch2Text = "yes"}});
    const auto event = Task::getTaskDialogue(100101, 2);
    ASSERT_EQ(event.size(), 3u);
    EXPECT_EQ(event[0].key + event[1].key + event[2].key, "312");
    ASSERT_EQ(event[0].branches.size(), 1u);
    EXPECT_EQ(event[0].branches[0].text, "yes");

    // Index decides and not the key, so the second row comes first.
    game.table<CGTemplate>(
        {{.Key = "1", .CG = "11", .Index = 2}, {.Key = "2", .CG = "11", .Index = 1}, {.Key = "3", .CG = "12"}});
    const auto steps = Task::getTaskCGDetail("11");
    ASSERT_EQ(steps.size(), 2u);
    EXPECT_EQ(steps[0].key, "2");
}

TEST_F(LevelRules, StoriesKnowWhatTheHeroineWears)
{
    // Levels of type 1 have no dressing room, so 305 looks back past 304 to the outfit of 303. For
    // 302 there is none to find, and the default clothes are used.
    game.table<LevelInfoTemplate>({{.Key = "304", .type = 1}, {.Key = "305", .type = 1}});
    ClothesSet submitted;
    submitted.setItem(DressType::Dress, 320007);
    game.outfits[303] = submitted;
    EXPECT_EQ(Task::getStoryClothesSet(305, 1).getItem(DressType::Dress), 320007) << "from the last level with a room";
    EXPECT_EQ(Task::getStoryClothesSet(302, 1).getItem(DressType::Shoes), 380005);
    EXPECT_EQ(Task::getStoryClothesSet(302, 1).skin, 2);

    // A row for the level itself wins over what was worn before.
    game.table<StoryOutifitTemplate>({{.Key = "305", .Dress2 = 330001}});
    EXPECT_EQ(Task::getStoryClothesSet(305, 1).getItem(DressType::Top), 330001);

    // The suggestion names just a dress; the other two items are filled in as defaults.
    game.table<LevelSuggestionTemplate>({{.Key = "101", .dress1 = 320009}});
    EXPECT_EQ(Task::getAutoClearTaskSuggestion(101).itemIds(), (Ids{310001, 510001, 320009}));

    // A level whose side levels open after themselves.
    game.table<ChapterTemplate>({{.Key = "6", .sublineStart = 604, .FirstSubline = 4, .SublineNum = 1}});
    // sublineStart makes 604 its own predecessor, so a plain search backwards for a level with a
    // room would go round for ever. It has to stop and end with the default hair.
    game.table<LevelInfoTemplate>({{.Key = "604", .type = 1}});
    EXPECT_EQ(Task::getStoryClothesSet(604, 1).getItem(DressType::Hair), 310001);
}

TEST_F(LevelRules, PlayersGrow)
{
    // exp is what it takes to leave a level, so the rows add up: 100 reaches level 2 and 300,
    // which is 100 + 200, level 3. The table ends there, so 600 changes nothing.
    game.table<ExplvTemplate>({{.Key = "1", .exp = 100, .energyBonus = 1},
                               {.Key = "2", .exp = 200, .energyBonus = 1},
                               {.Key = "3", .exp = 300, .energyBonus = 2}});
    const std::pair<int, int> levels[] = {{0, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 3}, {600, 3}, {9999, 3}};
    for (const auto& [exp, level] : levels) EXPECT_EQ(ExpConfigHelper::getLevelByTotalExp(exp), level) << exp;
    EXPECT_EQ(ExpConfigHelper::totalExpToLastLevel(3), 300);
    // The sum ends with the table, so level 10 gives 100 + 200 + 300. Past the table a level up
    // asks for the greatest int.
    EXPECT_EQ(ExpConfigHelper::totalExpToLastLevel(10), 600);
    EXPECT_EQ(ExpConfigHelper::getLevelUpExp(3), 300);
    EXPECT_EQ(ExpConfigHelper::getLevelUpExp(4), 2147483647);
    // Counts from 2 up to but not including 5: 1 for level 2, 2 for level 3, and level 4 has no
    // row.
    EXPECT_EQ(ExpConfigHelper::getAddMaxStamina(2, 5), 3);
    EXPECT_EQ(ExpConfigHelper::getAddMaxStamina(5, 5), 0);

    game.table<FunctionTemplate>({{.Key = "2", .level = 105}});
    game.play(105, ScoreRank::F);
    // Trying the level isn't enough; the function opens once it is passed with C.
    EXPECT_FALSE(FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::Lottery));
    game.play(105, ScoreRank::C);
    EXPECT_TRUE(FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::Lottery));
}

} // namespace
