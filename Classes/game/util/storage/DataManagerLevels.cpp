/*
 * Keeps results per level: the best record in data_, the last outfit in a personal table of
 * local_, and the levels whose one-time reward is waiting. Outfits are stored as text and rebuilt
 * by readOutfit, which serves both the best and the last one. The totals are not stored but
 * counted from best_record_table when asked for. Waiting rewards are filed by chapter, so
 * inserting and looking up must derive the chapter in the same way.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "engine/core/Log.h"
#include "framework/db/ZvSqliteUtils.h"

// --- Best and last results ---

int DataManager::saveTaskBestSet(int level, int score, const std::string& rank, const ClothesSet& outfit)
{
    // The score is not compared with the stored one here, so the caller has to decide whether this
    // result is the best.
    return ZvSqliteUtils::insertRecord(data_.get(), "best_record_table", {level, score, rank, outfit.print()});
}

int DataManager::bulkSaveTaskBestSet(const std::vector<LevelRecord>& records)
{
    SqliteCells cells;
    cells.reserve(records.size() * 4);
    // Four cells per record in the order that saveTaskBestSet uses. The outfit in a record is
    // already text, so it needs no print.
    for (const LevelRecord& record : records)
        cells.insert(cells.end(), {record.level, record.score, record.rank, record.outfit});
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), "best_record_table", 4, cells);
}

int DataManager::getTaskBestScoreAndRank(int level, int& score, std::string& rank)
{
    SqliteCells cells;
    const int result = select(data_, "best_record_table", "task_id", level, {"score", "rank"}, cells);
    // Score and rank keep the caller's values unless the row was read.
    if (result == 0) {
        score = cells[0].asInt();
        rank = cells[1].asString();
    }
    return result;
}

int DataManager::getTaskBestSet(int level, ClothesSet& outfit)
{
    return readOutfit(data_, "best_record_table", level, outfit);
}

int DataManager::saveTaskLastSet(int level, const ClothesSet& outfit)
{
    return ZvSqliteUtils::insertRecord(local_.get(), getPersonalTableName("latest_record_table"),
                                       {level, outfit.print()});
}

int DataManager::getTaskLastSet(int level, ClothesSet& outfit)
{
    // The name must come from the same call as in saveTaskLastSet, or the read would go to another
    // table.
    return readOutfit(local_, getPersonalTableName("latest_record_table"), level, outfit);
}

// Works for both tables because they share the column names task_id and clothes_set. The outfit
// stays unchanged unless the result is 0.
int DataManager::readOutfit(const Database& db, const std::string& table, int level, ClothesSet& outfit)
{
    SqliteCells cells;
    const int result = select(db, table, "task_id", level, {"clothes_set"}, cells);
    if (result == 0) outfit = ClothesSet(cells[0].asString());
    return result;
}

// --- Counts ---

namespace {

// The text ends in AND, so another condition must follow it. Scope 1 in getTotalTaskFinished gives
// "task_id < 10000 AND rank <> 'F'". Both bounds are strict, so 10000 itself is in neither scope.
std::string levelsInScope(int scope)
{
    switch (scope) {
    case 0:
        return "";
    case 1:
        return "task_id < 10000 AND ";
    case 2:
        return "task_id > 10000 AND task_id < 100000 AND ";
    default:
        engine::Log::assertionFailed(__FILE__, "levelsInScope", __LINE__);
        return "";
    }
}

} // namespace

int DataManager::getTotalTaskFinished(int scope, int& count)
{
    // A level with rank F has a row too, but it does not count as finished.
    return countRows(data_, "best_record_table", levelsInScope(scope) + "rank <> 'F'", count);
}

int DataManager::getTotalTaskFinishedWithRankNoLessThan(int scope, const std::string& rank, int& count)
{
    if (rank != "A" && rank != "S") {
        engine::Log::assertionFailed(__FILE__, "getTotalTaskFinishedWithRankNoLessThan", __LINE__);
        return -1;
    }
    // S is better than A, so asking for A has to include both. Other ranks were turned away above
    // with -1 and leave count untouched.
    return countRows(data_, "best_record_table",
                     levelsInScope(scope) + (rank == "A" ? "rank IN ('A', 'S')" : "rank = 'S'"), count);
}

int DataManager::getTotalSideTaskFinished(int chapterKind, int& count)
{
    count = 0;
    for (int level : TaskConfigHelper::getSideTaskList(chapterKind)) {
        bool played = false;
        // A row of whatever rank is enough here, even F. If a query fails, count holds the sum of
        // the levels checked before it.
        if (const int result = exists(data_, "best_record_table", "task_id", level, played); result != 0) return result;
        count += played;
    }
    return 0;
}

// --- One-time rewards that wait to be claimed ---

int DataManager::insertOnetimeRewardReadyTask(int level) { return bulkInsertOnetimeRewardReadyTask({level}); }

int DataManager::removeOnetimeRewardReadyTask(int level)
{
    return ZvSqliteUtils::removeRecord(data_.get(), "onetime_reward_table", {"task_id"}, {level});
}

int DataManager::bulkInsertOnetimeRewardReadyTask(const std::vector<int>& levels)
{
    SqliteCells cells;
    // The chapter is the level without its last two digits, so level 1203 is filed under chapter
    // 12.
    for (int level : levels) cells.insert(cells.end(), {level / 100, level});
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), "onetime_reward_table", 2, cells);
}

int DataManager::getOnetimeRewardReadyTaskListInChapter(int chapter, std::vector<int>& levels)
{
    SqliteCells cells;
    const int result = select(data_, "onetime_reward_table", "chapter", chapter, {"task_id"}, cells);
    // The levels are added behind those already in the vector.
    for (const SqliteCell& cell : cells) levels.push_back(cell.asInt());
    return result;
}

bool DataManager::isOnetimeRewardReady(int level)
{
    std::vector<int> levels;
    // Must divide as the insert does, or the level would be sought in the wrong chapter. The
    // result code is dropped, so a read that yields no levels means not ready.
    getOnetimeRewardReadyTaskListInChapter(level / 100, levels);
    return std::ranges::find(levels, level) != levels.end();
}
