/*
 * Checks what clearing a level changes on the client: best score and rank, waiting one-time
 * rewards, items, stamina, passes and the player's level. The tests go through play(), which fills
 * a shared record, hands it to handleStageClearData and reads back what is kept. Gold, rewards and
 * outfit stay in that record from one play to the next, so the order of plays matters.
 */
#include "tests/support/World.h"

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/levels/StageClear.h"
#include "config/tables/Levels.h"

namespace {

class ClearedLevels : public World {
protected:
    ClearedLevels()
    {
        tables.set<ChapterTemplate>({{.Key = "2", .FirstSubline = 9}});
        tables.set<LevelRewardTemplate>(
            {{.Key = "203", .Onetime1id = "10001", .Onetime1amounts = 5, .Onetime2rate = "A"}});
        // The 30 experience of the second test are 10 + 20, just enough for level 3.
        tables.set<ExplvTemplate>({{.Key = "1", .exp = 10}, {.Key = "2", .exp = 20}, {.Key = "3", .exp = 900}});
        build();
        items().setItemCountById(ItemId::PlayerLevel, 1);
        // Type 10 is counted by the call and type 45 by its amount, so a rise of two levels counts
        // as 2 even in one report.
        GameTaskUtils::receivers().goals = [this](int type, int amount) {
            if (type == 10) ++counted;
            if (type == 45) levelsRisen += amount;
        };
    }
    // What is known as the best result afterwards.
    std::string play(int level, ScoreRank rank, int total, ClearRoad road = ClearRoad::Played, int clears = 1)
    {
        result.levelId = level;
        result.score = {.total = total, .rank = rank};
        result.staminaCost = 6;
        handleStageClearData(road, result, clears);
        int score = 0;
        std::string letter;
        DataManager::getInstance()->getTaskBestScoreAndRank(level, score, letter);
        // Letter and score can come from different plays: F with 9000 and then B with 8000 give
        // "B9000".
        return letter + std::to_string(score);
    }
    static std::vector<int> waitingRewards()
    {
        std::vector<int> levels;
        DataManager::getInstance()->getOnetimeRewardReadyTaskListInChapter(2, levels);
        return levels;
    }

    LevelResultRecord result;
    int counted = 0, levelsRisen = 0;
};

} // namespace

TEST_F(ClearedLevels, KeepTheirBestResult)
{
    EXPECT_EQ(play(203, ScoreRank::F, 9000), "F9000");
    EXPECT_EQ(game().maxMainTask, 0) << "a failure opens nothing";
    EXPECT_EQ(play(203, ScoreRank::B, 8000), "B9000");
    EXPECT_EQ(result.score.total, 9000) << "players see what is kept";
    EXPECT_EQ(game().maxMainTask, 203);
    EXPECT_THAT(waitingRewards(), IsEmpty());
    EXPECT_EQ(play(203, ScoreRank::B, 9000), "B9000");
    EXPECT_EQ(play(203, ScoreRank::F, 9900), "B9000") << "a later failure takes nothing away";
    EXPECT_EQ(play(203, ScoreRank::A, 9500), "A9500");
    EXPECT_THAT(waitingRewards(), ElementsAre(203));
    // The S that follows must not bring the reward back, as the level had reached A before.
    DataManager::getInstance()->removeOnetimeRewardReadyTask(203);
    EXPECT_EQ(play(203, ScoreRank::S, 9999), "S9999");
    EXPECT_THAT(waitingRewards(), IsEmpty()) << "it is earned once";

    EXPECT_EQ(play(9000001, ScoreRank::S, 5), "S5");
    EXPECT_EQ(game().maxOtherTask, 0);
    // Of seven plays, B, B, A and S on 203 count; two failures and level 9000001 don't.
    EXPECT_EQ(counted, 4) << "neither failures nor a world boss";
}

TEST_F(ClearedLevels, BringAndCostWhatTheServerSays)
{
    items().setMaxStamina(100);
    items().setItemCountById(ItemId::Stamina, 4);
    result.gold = 50;
    result.expGained = 30;
    result.rewardItems = {{ItemId::Diamonds, 3, true}, {999, 1, true}};
    // Five clears take an entry that was never set from 0 to -5. Stamina stops at 0, although 4
    // doesn't cover the cost.
    play(10105, ScoreRank::C, 10, ClearRoad::FastPass, 5);
    EXPECT_EQ(game().summaryData.taskFreePassTimes[10105], -5);
    EXPECT_EQ(items().getItemCountById(ItemId::Gold), 50);
    EXPECT_EQ(items().getItemCountById(ItemId::Diamonds), 3);
    EXPECT_EQ(items().getItemCountById(ItemId::Stamina), 0);
    EXPECT_EQ(items().getItemCountById(ItemId::PlayerLevel), 1) << "the server knows of no new level";

    result.expGained = 0;
    // With a new maximum given, the 30 experience from the first play lift her from level 1 to 3.
    // 100 stamina would fill the old maximum of 100 but not 104, so the new one has to count.
    result.newMaxStamina = 104;
    result.rewardItems = {{ItemId::Stamina, 100}};
    ScheduleManager::getInstance()->setStaminaTime(7);
    play(10105, ScoreRank::C, 10);
    EXPECT_EQ(ScheduleManager::getInstance()->staminaTime(), 7) << "she was never full, so the wait goes on";
    EXPECT_EQ(items().getItemCountById(ItemId::PlayerLevel), 3);
    EXPECT_EQ(levelsRisen, 2);
    EXPECT_EQ(items().getItemCountById(ItemId::MaxStamina), 104);
    result.outfit = ClothesSet("32:320007;");
    play(10105, ScoreRank::F, 10);
    EXPECT_EQ(game().summaryData.taskFreePassTimes[10105], -6) << "a failure uses no pass";
    ClothesSet last;
    EXPECT_EQ(DataManager::getInstance()->getTaskLastSet(10105, last), 0);
    EXPECT_EQ(last, result.outfit) << "the next try can begin in it";
}
