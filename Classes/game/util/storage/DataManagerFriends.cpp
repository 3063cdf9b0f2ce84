/*
 * Stores friends as rows of twelve cells and turns them back into GameFriend values. One row
 * layout serves several tables, which is why some methods take the table name from the caller.
 * Writes go through toCells and bulkInsertFriend, while reads go through toFriend, directly or by
 * way of appendFriends, so the two conversions must agree cell by cell. Ids of players who were
 * sent a request are kept apart in req_friend_table, and accepted friends have to be taken out of
 * it by a separate call.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "Classes/game/friend/GameFriend.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "framework/db/ZvSqliteUtils.h"

namespace {

// The number of cells in one friend row. toCells, toFriend and the friend tables must change
// together with it, or rows would be cut at the wrong places.
constexpr std::size_t columnCount = 12;

// The cells go to the database without column names, so their order is the column order of the
// table. toFriend reads the same positions back.
SqliteCells toCells(const GameFriend& player)
{
    return {player.id,       player.type,           player.status,          player.collection,
            player.level,    player.lastPlayed,     player.staminaCooldown, player.staminaSystemTime,
            player.nickname, player.socialNickname, player.clothes,         player.greeting};
}

// The pointer must lead to at least columnCount cells, as nothing is checked here.
GameFriend toFriend(const SqliteCell* cells)
{
    return {.id = cells[0].asInt(),
            .type = cells[1].asInt(),
            .status = cells[2].asInt(),
            .collection = cells[3].asInt(),
            .level = cells[4].asInt(),
            .lastPlayed = cells[5].asInt(),
            .staminaCooldown = cells[6].asInt(),
            .staminaSystemTime = cells[7].asInt(),
            .nickname = cells[8].asString(),
            .socialNickname = cells[9].asString(),
            .clothes = cells[10].asString(),
            .greeting = cells[11].asString()};
}

// A query gives all rows as one flat list, so 24 cells become two friends that start at cells 0
// and 12. The loop condition leaves out an incomplete row at the end. Friends already in the
// vector stay there.
void appendFriends(const SqliteCells& cells, std::vector<GameFriend>& friends)
{
    for (std::size_t first = 0; first + columnCount <= cells.size(); first += columnCount) {
        friends.push_back(toFriend(&cells[first]));
    }
}

// Type 1 means game friends, 2 all other kinds, anything else every friend. Without a status it is 1.
std::string ofTypeAndStatus(int type, int status)
{
    // Type 2 with status 0, for example, gives "friend_status = 1 AND friend_type > 1".
    const char* types = type == 1 ? " AND friend_type = 1" : type == 2 ? " AND friend_type > 1" : "";
    return "friend_status = " + std::to_string(status > 0 ? status : 1) + types;
}

} // namespace

int DataManager::getFriendFetchTime(int type, int& time)
{
    // The type is part of the key, so the fetch time of one type does not overwrite that of
    // another.
    return getMiscTableIntValue(Misc::Cache, "friend_time_" + std::to_string(type), time, -1);
}

int DataManager::setFriendFetchTime(int type, int time)
{
    return setMiscTableIntValue(Misc::Cache, "friend_time_" + std::to_string(type), time);
}

int DataManager::getAutoSendStaminaSetting(int& value)
{
    return getMiscTableIntValue(Misc::User, "friend_auto_send", value, 0);
}

int DataManager::setAutoSendStaminaSetting(int value)
{
    return setMiscTableIntValue(Misc::User, "friend_auto_send", value);
}

// Taking the way of the bulk insert keeps the conversion of a friend into cells in one place.
int DataManager::insertFriend(const GameFriend& player) { return bulkInsertFriend("friend_table", {player}); }

// The rows are joined into one flat list, and columnCount tells the insert where a new row begins.
int DataManager::bulkInsertFriend(const std::string& table, const std::vector<GameFriend>& friends)
{
    SqliteCells cells;
    for (const GameFriend& player : friends) {
        const SqliteCells row = toCells(player);
        cells.insert(cells.end(), row.begin(), row.end());
    }
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), table, columnCount, cells);
}

int DataManager::removeFriend(int code)
{
    return ZvSqliteUtils::removeRecord(data_.get(), "friend_table", {"friend_id"}, {code});
}

int DataManager::bulkRemoveFriend(int type, int status)
{
    // A 0 stands for no restriction here, so two zeros empty the whole table. Other types are
    // compared exactly: type 2 removes just type 2, whereas ofTypeAndStatus takes it as all types
    // above 1.
    if (type == 0 && status == 0) return ZvSqliteUtils::clearTable(data_.get(), "friend_table");
    if (status == 0) return ZvSqliteUtils::removeRecord(data_.get(), "friend_table", {"friend_type"}, {type});
    return ZvSqliteUtils::removeRecord(data_.get(), "friend_table", {"friend_type", "friend_status"}, {type, status});
}

int DataManager::updateFriendStatus(int code, int status)
{
    return ZvSqliteUtils::updateRecord(data_.get(), "friend_table", {"friend_id"}, {code}, {"friend_status"}, {status});
}

int DataManager::updateFriendStaminaCooldown(int code, int cooldown, int systemTime)
{
    // Both columns change in one update, so a cooldown is not left beside the system time of an
    // earlier one.
    return ZvSqliteUtils::updateRecord(data_.get(), "friend_table", {"friend_id"}, {code},
                                       {"friend_stamina_cooldown", "friend_stamina_system_time"},
                                       {cooldown, systemTime});
}

int DataManager::getFriend(const std::string& table, int code, GameFriend& player)
{
    SqliteCells cells;
    // The empty column list asks for the whole row, which toFriend needs. The player is left as it
    // was unless the result is 0.
    const int result = select(data_, table, "friend_id", code, {}, cells);
    if (result == 0) player = toFriend(cells.data());
    return result;
}

int DataManager::getFriendClothesSet(const std::string& table, int code, ClothesSet& outfit)
{
    GameFriend player;
    const int result = getFriend(table, code, player);
    if (result == 0) outfit = ClothesSet(player.clothes);
    return result;
}

int DataManager::getFriendList(int type, int status, std::vector<GameFriend>& friends)
{
    SqliteCells cells;
    // toFriend goes by position, so this query depends on the column order of friend_table.
    const std::string sql = "SELECT * FROM friend_table WHERE " + ofTypeAndStatus(type, status) + ";";
    const int result = ZvSqliteUtils::executeSelectSQL(data_.get(), sql, cells);
    appendFriends(cells, friends);
    return result;
}

int DataManager::getFullFriendList(const std::string& table, std::vector<GameFriend>& friends)
{
    SqliteCells cells;
    const int result = ZvSqliteUtils::getRecord(data_.get(), table, {}, {}, {}, cells);
    appendFriends(cells, friends);
    return result;
}

int DataManager::getFriendCount(int type, int status, int& count)
{
    // The condition is the same as in getFriendList, so both methods select the same friends for
    // the same arguments.
    return countRows(data_, "friend_table", ofTypeAndStatus(type, status), count);
}

int DataManager::clearRecommendedFriendTable() { return ZvSqliteUtils::clearTable(data_.get(), "recomm_friend_table"); }
int DataManager::clearSearchFriendTable() { return ZvSqliteUtils::clearTable(data_.get(), "search_friend_table"); }

// --- Sent requests ---

int DataManager::insertRequestedFriend(int code) { return bulkInsertRequestedFriend({code}); }

int DataManager::bulkInsertRequestedFriend(const std::vector<int>& codes)
{
    return ZvSqliteUtils::bulkInsertRecord(data_.get(), "req_friend_table", 1, {codes.begin(), codes.end()});
}

int DataManager::isFriendRequested(int code, bool& requested)
{
    return exists(data_, "req_friend_table", "req_friend_id", code, requested);
}

int DataManager::removeAcceptedFriendInRequestedTable(const std::vector<GameFriend>& friends)
{
    for (const GameFriend& player : friends) {
        const int result = ZvSqliteUtils::removeRecord(data_.get(), "req_friend_table", {"req_friend_id"}, {player.id});
        // The first failure ends the loop, and requests removed before it are not restored here.
        if (result != 0) return result;
    }
    return 0;
}
