/*
 * Holds the layout of the tables in both databases and creates or clears them from three lists.
 * The cache list belongs to data_, while the device and personal lists belong to local_. Personal
 * tables get the app code in their real names, so each user on the device has a separate set and
 * the code must be stored before they are created. The methods run a step over a list with
 * forEach, which reports failure as -1.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "framework/db/ZvSqliteUtils.h"

namespace {

// Each column is a name with its SQL type, while keys holds bare column names. The keys together
// identify a row.
struct Table {
    std::string name;
    std::vector<std::string> columns;
    std::vector<std::string> keys;
};

// Objects at this level are built from top to bottom, so the shared column lists must stand above
// the tables that copy them.
const std::vector<std::string> keyAndValue{"key TEXT", "value TEXT"};
// The three friend tables share these columns, so a column added here changes all of them.
const std::vector<std::string> friendColumns{"friend_id INTEGER",
                                             "friend_type INTEGER",
                                             "friend_status INTEGER",
                                             "friend_collection INTEGER",
                                             "friend_level INTEGER",
                                             "friend_last_played INTEGER",
                                             "friend_stamina_cooldown INTEGER",
                                             "friend_stamina_system_time INTEGER",
                                             "friend_nickname TEXT",
                                             "friend_social_nickname TEXT",
                                             "friend_clothes TEXT",
                                             "friend_greeting TEXT"};

const std::vector<Table> cacheTables{
    {"data_misc_table", keyAndValue, {"key"}},
    {"item_table", {"item_id INTEGER", "part INTEGER", "num INTEGER"}, {"item_id"}},
    {"best_record_table", {"task_id INTEGER", "score INTEGER", "rank TEXT", "clothes_set TEXT"}, {"task_id"}},
    {"onetime_reward_table", {"chapter INTEGER", "task_id INTEGER"}, {"task_id"}},
    {"advanced_times_table", {"task_id INTEGER", "remain INTEGER"}, {"task_id"}},
    {"achievement_count_table",
     {"achievement_category INTEGER", "achievement_count INTEGER"},
     {"achievement_category"}},
    {"achievement_progress_table",
     {"achievement_category INTEGER", "achievement_level INTEGER"},
     {"achievement_category"}},
    {"friend_table", friendColumns, {"friend_id"}},
    {"recomm_friend_table", friendColumns, {"friend_id"}},
    {"search_friend_table", friendColumns, {"friend_id"}},
    {"req_friend_table", {"req_friend_id INTEGER"}, {"req_friend_id"}},
    {"outfit_status_table",
     {"outfit_id INTEGER", "outfit_page INTEGER", "outfit_target INTEGER", "outfit_collection INTEGER",
      "outfit_claim_status INTEGER"},
     {"outfit_id"}},
    {"contest_commit_table",
     {"contest_id INTEGER", "contest_commit_status INTEGER", "contest_commit_set TEXT"},
     {"contest_id"}},
    {"contest_used_dress_table", {"used_dress_id INTEGER"}, {"used_dress_id"}},
};

// These tables have fixed names and can be created before an app code is known. Accounts are keyed
// by app code, server and account type, so a user has one account of each type.
const std::vector<Table> deviceTables{
    {"global_misc_table", keyAndValue, {"key"}},
    {"formal_login_info_table",
     {"login_info_key TEXT", "server_id TEXT", "login_info_value TEXT"},
     {"login_info_key", "server_id"}},
    {"formal_login_account_table",
     {"app_code INTEGER", "server_id TEXT", "account_type INTEGER", "account_id TEXT", "account_info TEXT"},
     {"app_code", "server_id", "account_type"}},
    {"contest_hit_table",
     {"contest_id INTEGER", "contest_reddot_refresh_time INTEGER", "contest_ivalue_ex1 INTEGER",
      "contest_ivalue_ex2 INTEGER", "contest_svalue_ex1 TEXT", "contest_svalue_ex2 TEXT"},
     {"contest_id"}},
};

// These are base names only; use getPersonalTableName to reach the real tables.
const std::vector<Table> personalTables{
    {"local_misc_table", keyAndValue, {"key"}},
    {"latest_record_table", {"task_id INTEGER", "clothes_set TEXT"}, {"task_id"}},
    {"newtag_table", {"item_id INTEGER"}, {"item_id"}},
    {"achievement_flag_table", {"ach_id INTEGER"}, {"ach_id"}},
    {"outfit_showed_table", {"outfit_id INTEGER"}, {"outfit_id"}},
    {"index_table", {"item_id INTEGER", "item_index INTEGER"}, {"item_id"}},
};

// Goes on after a failure, so that one bad table costs no other.
template <class Step>
int forEach(const std::vector<Table>& tables, Step step)
{
    // The code of the failing step is lost: one failure or several, the result is -1.
    int result = 0;
    for (const Table& table : tables) {
        if (step(table) != 0) result = -1;
    }
    return result;
}

} // namespace

int DataManager::createDataDBTables()
{
    return forEach(cacheTables, [this](const Table& table) {
        return ZvSqliteUtils::createTable(data_.get(), table.name, table.columns, table.keys);
    });
}

int DataManager::clearTablesInDataDB()
{
    return forEach(cacheTables, [this](const Table& table) {
        // The 0 counts as success, so the rows of req_friend_table survive while the other cache
        // tables are emptied.
        return table.name == "req_friend_table" ? 0 : ZvSqliteUtils::clearTable(data_.get(), table.name);
    });
}

int DataManager::createFormalLoginInfoTablesInLocalDB()
{
    return inLocalTransaction([this] {
        return forEach(deviceTables, [this](const Table& table) {
            return ZvSqliteUtils::createTable(local_.get(), table.name, table.columns, table.keys);
        });
    });
}

// Creates the current user's tables and then their first settings, all in one call to
// inLocalTransaction. It needs a readable app code, since the table names are built from it.
int DataManager::createPersonalTablesInLocalDB()
{
    return inLocalTransaction([this] {
        const int result = forEach(personalTables, [this](const Table& table) {
            return ZvSqliteUtils::createTable(local_.get(), getPersonalTableName(table.name), table.columns,
                                              table.keys);
        });
        // The first settings go into local_misc_table, so they are written only when every table
        // was created.
        return result == 0 ? insertInitDataInLocalDB() : result;
    });
}

int DataManager::insertInitDataInLocalDB()
{
    for (const auto& [key, value] : {std::pair{"sort_method", "1"}, {"game_first_clear", "0"}}) {
        std::string stored;
        // Only a missing row is filled, so running this again for a returning user keeps their own
        // choices. A read that fails in another way is skipped too.
        if (getMiscTableValue(Misc::User, key, stored) != rowMissing) continue;
        if (const int result = setMiscTableValue(Misc::User, key, value); result != 0) return result;
    }
    return 0;
}

int DataManager::clearPersonalTablesInLocalDB()
{
    // The stored app code is in a device table that isn't cleared here, so the table names below
    // can still be built after this call.
    forgetUser();
    return forEach(personalTables, [this](const Table& table) {
        return ZvSqliteUtils::clearTable(local_.get(), getPersonalTableName(table.name));
    });
}

// With app code 42, "newtag_table" becomes "newtag_table_42". An unreadable code gives an empty
// name, not the bare one, so no user's rows land in a shared table.
std::string DataManager::getPersonalTableName(const std::string& name)
{
    int code = 0;
    return getFormalAppCode(code) == 0 ? name + "_" + std::to_string(code) : "";
}
