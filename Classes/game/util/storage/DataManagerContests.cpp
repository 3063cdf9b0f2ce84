/*
 * Keeps the player's contest state in three places: submitted outfits and used clothes in tables
 * of data_, red dot times in a table of local_, and votes and entry marks as named integers among
 * the User values. Most methods make a single database call, pass its result code on and hand
 * values back through reference parameters. getContestStatus and getContestReddotRefreshTime
 * return the value itself instead and so drop the result code.
 */
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/storage/DataManager.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "framework/db/ZvSqliteUtils.h"

// --- Drafts and entries ---

int DataManager::setContestCommitInfo(int contestId, int status, const ClothesSet& outfit)
{
    return ZvSqliteUtils::insertRecord(data_.get(), "contest_commit_table", {contestId, status, outfit.print()});
}

// Both outputs are written only when the result is 0, so otherwise the caller's own values stay in
// them.
int DataManager::getContestCommitInfo(int contestId, int& status, ClothesSet& outfit)
{
    SqliteCells cells;
    const int result = select(data_, "contest_commit_table", "contest_id", contestId,
                              {"contest_commit_status", "contest_commit_set"}, cells);
    if (result == 0) {
        status = cells[0].asInt();
        outfit = ClothesSet(cells[1].asString());
    }
    return result;
}

int DataManager::getContestStatus(int contestId)
{
    // This start value is also the answer when the row is missing or the read fails, because
    // getContestCommitInfo then leaves status alone.
    int status = 0;
    ClothesSet outfit;
    getContestCommitInfo(contestId, status, outfit);
    return status;
}

int DataManager::clearContestCommitInfoTable()
{
    // Only rows with this status are removed. Rows with another status stay in the table.
    constexpr int entered = 2;
    return ZvSqliteUtils::removeRecord(data_.get(), "contest_commit_table", {"contest_commit_status"}, {entered});
}

int DataManager::insertUsedDressInContest(const std::vector<int>& itemIds)
{
    // With one column per row, the flat list of ids already is the list of rows: {5, 7} becomes
    // two rows.
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), "contest_used_dress_table", 1,
                                           {itemIds.begin(), itemIds.end()});
}

int DataManager::isDressUsedInContest(int itemId, bool& used)
{
    return exists(data_, "contest_used_dress_table", "used_dress_id", itemId, used);
}

// --- Red dots ---

int DataManager::setContestReddotRefreshTime(int contestId)
{
    // No column names are given, so the order of these six cells has to match the table.
    return ZvSqliteUtils::insertRecord(local_.get(), "contest_hit_table",
                                       {contestId, ScheduleManager::getServerTime(), 0, 0, "", ""});
}

int DataManager::getContestReddotRefreshTime(int contestId)
{
    SqliteCells cells;
    const int result =
        select(local_, "contest_hit_table", "contest_id", contestId, {"contest_reddot_refresh_time"}, cells);
    // A result of 0 can mean that no time is stored or that the read failed.
    return result == 0 ? cells[0].asInt() : 0;
}

// --- Votes and visits ---

int DataManager::getVoteContest(int& contestId)
{
    return getMiscTableIntValue(Misc::User, "vote_contest", contestId, 0);
}

int DataManager::setVoteContest(int contestId) { return setMiscTableIntValue(Misc::User, "vote_contest", contestId); }

int DataManager::getVoteContestTimes(int& times)
{
    return getMiscTableIntValue(Misc::User, "vote_contest_times", times, 0);
}

int DataManager::setVoteContestTimes(int times)
{
    return setMiscTableIntValue(Misc::User, "vote_contest_times", times);
}

int DataManager::increaseVoteContestTimes(int delta)
{
    return changeMiscTableIntValue(Misc::User, "vote_contest_times", delta, 0);
}

int DataManager::isContestEntered(int contestId, int& entered)
{
    // The contest id is part of the key, so contest 12 has its mark under com_enter_12.
    // setContestEntered has to build exactly the same key.
    return getMiscTableIntValue(Misc::User, "com_enter_" + std::to_string(contestId), entered, 0);
}

int DataManager::setContestEntered(int contestId)
{
    return setMiscTableIntValue(Misc::User, "com_enter_" + std::to_string(contestId), 1);
}
