/*
 * Books one result from the server in the player's local data. handleStageClearData() reads the
 * former best, hands it to saveBestResult(), counts the play for tasks, takes off passes and books
 * stamina, experience and items, all between the begin and commit of one transaction. The
 * analytics event and the last outfit follow after the commit. The order matters: the former best
 * must be read before it is overwritten, and raiseLevel() works from the experience that
 * takeRewards() has just booked. The steps share the record, and saveBestResult() may raise its
 * score, which the analytics event then reports.
 */
#include "Classes/game/util/levels/StageClear.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityModel.h"

namespace {

// Normal levels can be played as often as the stamina allows.
void usePasses(const LevelResultRecord& result, int clears)
{
    // A failed play costs no pass, whatever the number of clears.
    if (result.score.rank == ScoreRank::F) return;
    if (TaskConfigHelper::isAdvancedTask(result.levelId))
        GameManager::getInstance()->summaryData.taskFreePassTimes[result.levelId] -= clears;
    if (TaskConfigHelper::isEventTask(result.levelId) && !TaskConfigHelper::isStoryOnly(result.levelId))
        ActivityModel::getInstance()->chapterLastNum -= clears;
}

// The level follows from the total experience, so the gain has to be booked before. Without a new
// maximum of stamina nothing changes here: the stored level stays behind, and a later call that
// brings one counts all the steps at once. From 7 to 9 the task gets 2.
void raiseLevel(int maxStamina)
{
    ItemDataManager* items = ItemDataManager::getInstance();
    const int before = owned(ItemId::PlayerLevel);
    const int level = ExpConfigHelper::getLevelByTotalExp(owned(ItemId::Experience));
    if (level <= before || maxStamina <= 0) return;
    items->setItemCountById(ItemId::PlayerLevel, level);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::PlayerLevel, level - before);
    items->setMaxStamina(maxStamina);
    AppsflyerHelper::trackLevelUpEvent(level);
}

void takeRewards(const LevelResultRecord& result)
{
    // In the server's order: if a present of stamina came first, it could fill her up for a moment, and the wait for
    // the next point would begin anew.
    payItems({{ItemId::Stamina, result.staminaCost}});
    receiveItems({{ItemId::Experience, result.expGained}});
    raiseLevel(result.newMaxStamina);
    receiveItems({{ItemId::Gold, result.gold}});
    for (const EarnedItem& reward : result.rewardItems) receiveItems({{reward.itemId, reward.count}});
}

int secondsSinceFirstAttempt(int level)
{
    const SummaryData& summary = GameManager::getInstance()->summaryData;
    // The entry time belongs to a single level. For another one it would measure nothing, so the
    // answer is 0.
    return summary.roomEnterTaskId == level ? ScheduleManager::getServerTime() - summary.roomEnterTime : 0;
}

void saveBestResult(LevelResultRecord& result, ScoreRank former, int formerScore)
{
    DataManager& data = *DataManager::getInstance();
    const int level = result.levelId;
    const ScoreRank rank = result.score.rank;
    // Rank goes before score. After an A with 9000 points, an S with 8000 is saved, with 9000 as
    // its score; an A with 8500, or with 9000 again, changes nothing.
    if (rank < former || (rank == former && result.score.total <= formerScore)) return;
    result.score.total = std::max(result.score.total, formerScore);
    data.saveTaskBestSet(level, result.score.total, Scorer::rankToString(rank), result.outfit);

    // A level that was failed before still counts: F to C is a first clear, though isFirst in
    // handleStageClearData() is then false because a row exists.
    const bool isFirstClear = former <= ScoreRank::F && rank > ScoreRank::F;
    if (isFirstClear && !TaskConfigHelper::isEventTask(level) && !TaskConfigHelper::isWorldBossTask(level)) {
        ActivityFixedManager::getInstance()->checkOpenActivity(ActivityFixedManager::ByLevel, level);
        LimitTaskModel::getInstance()->checkOpenTask(level);
        data.setTaskFirstCleared(1);
        GameManager::getInstance()->setMaxMainTask(level);
        if (TaskConfigHelper::isAdvancedTask(level))
            data.setLastAdvancedTaskEntered(level);
        else
            data.setLastNormalTaskEntered(level);
    }

    // An event's story brings its present along.
    if (TaskConfigHelper::isEventTask(level) && TaskConfigHelper::isStoryOnly(level)) return;
    const ScoreRank needed = TaskConfigHelper::getTaskOneTimeRewardRank(level);
    // The present becomes ready when the best rank crosses the needed one. With C needed, F to B
    // marks the level; a later B to S doesn't, as the former rank is no longer below C.
    if (former < needed && rank >= needed && !TaskConfigHelper::getTaskOneTimeRewardInfo(level).empty()) {
        BrightmereHelper::trackSingleEvent("mapGift", {std::to_string(level / 100), std::to_string(level), "0"});
        data.insertOnetimeRewardReadyTask(level);
    }
}

} // namespace

void handleStageClearData(ClearRoad road, LevelResultRecord& result, int clears)
{
    DataManager& data = *DataManager::getInstance();
    const int level = result.levelId;
    int formerScore = -1;
    std::string formerLetter;
    data.beginDataTransaction();
    const int found = data.getTaskBestScoreAndRank(level, formerScore, formerLetter);
    const ScoreRank former = Scorer::stringToRank(formerLetter);
    const bool isFirst = found == DataManager::rowMissing;
    // With any other code the former best isn't known, so the best result stays as it is. Tasks,
    // passes and rewards are booked all the same.
    if (found == 0 || isFirst) saveBestResult(result, former, formerScore);

    if (!TaskConfigHelper::isWorldBossTask(level))
        GameTaskUtils::addGameTaskPlane(
            GameTaskSource::LevelResult, clears,
            {level, static_cast<int>(result.score.rank), static_cast<int>(former), isFirst});
    usePasses(result, clears);
    takeRewards(result);
    data.commitDataTransaction();

    AppsflyerHelper::trackEvent(
        "stage_clear", {{"stage", level},
                        {"score", result.score.total},
                        {"rank", Scorer::rankToString(result.score.rank)},
                        {"route", static_cast<int>(road)},
                        {"first_pass", isFirst ? 1 : 0},
                        {"first_time", isFirst && road == ClearRoad::Played ? secondsSinceFirstAttempt(level) : 0}});
    // Unlike the best outfit, this one is saved whatever the rank.
    data.saveTaskLastSet(level, result.outfit);
}
