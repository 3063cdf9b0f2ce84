/*
 * Opens the two databases and holds the helpers for transactions and reads. The constructor
 * deletes the old cache and makes a new one under a fresh random key, then opens the lasting
 * database and checks it before making its tables. The helpers hand back the status they get from
 * ZvSqliteUtils, so callers can tell a missing row from a failed statement. The app code and
 * clothes marks kept in memory belong to one user, and a rollback of the local database drops
 * them.
 */
#include "Classes/game/util/storage/DataManager.h"

#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/db/ZvSqliteUtils.h"

#include <random>
#include <sqlcipher/sqlite3.h>

using namespace engine;

namespace {

// SQLite notices a wrong key or a damaged page only when it reads.
bool isDamaged(sqlite3* db)
{
    // Stays true when the check delivers no row; then the status alone decides.
    bool sound = true;
    const auto row = [](void* sound, int, char** cells, char**) {
        *static_cast<bool*>(sound) = cells[0] == std::string("ok");
        // Any other value would make sqlite3_exec stop with SQLITE_ABORT.
        return 0;
    };
    const int status = sqlite3_exec(db, "PRAGMA quick_check(1);", row, &sound, nullptr);
    // Other errors, such as a busy file, don't count as damage, so the user's data isn't set aside
    // for a passing trouble.
    return status == SQLITE_NOTADB || status == SQLITE_CORRUPT || !sound;
}

} // namespace

DataManager::DataManager()
{
    const std::string folder = Files::get().writablePath();

    // The old file was written under another random key, which was not kept, so it can't be read
    // with the new one.
    Files::get().removeFile(folder + "data.db");
    data_ = open(folder, "data.db", generateRandomKey(16));
    // A random key needs no stretching. A file that only this run knows needs no locks and no hurry to reach the disk.
    sqlite3_exec(data_.get(), "PRAGMA kdf_iter = 1; PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = OFF;",
                 nullptr, nullptr, nullptr);
    // Only now, since kdf_iter has to be set before the database is first read or written.
    createDataDBTables();

    local_ = open(folder, "local.db", settings().keys.localDatabase);
    if (isDamaged(local_.get())) {
        // Closes the file before it is renamed.
        local_.reset();
        setAside(folder, "local.db");
        local_ = open(folder, "local.db", settings().keys.localDatabase);
    }
    createFormalLoginInfoTablesInLocalDB();
}

DataManager::~DataManager() = default;

void DataManager::Closer::operator()(sqlite3* db) const { sqlite3_close(db); }

DataManager::Database DataManager::open(const std::string& folder, const std::string& name, const std::string& key)
{
    constexpr int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX;
    sqlite3* handle = nullptr;
    int status = sqlite3_open_v2((folder + name).c_str(), &handle, flags, nullptr);
    // Owned before the status is looked at, because SQLite usually hands out a handle even when
    // opening fails, and that one must be closed too.
    Database db(handle);
    if (status == SQLITE_OK) status = sqlite3_key(handle, key.data(), static_cast<int>(key.size()));
    if (status == SQLITE_OK) return db;
    Log::print(Log::Error, "DataManager", "%s can't be opened (%d)", name.c_str(), status);
    return nullptr;
}

void DataManager::setAside(const std::string& folder, const std::string& name)
{
    // The time keeps an earlier damaged copy from being overwritten. The journal gets the same new
    // name plus "-journal", so it still fits its database.
    const std::string aside = name + ".damaged-" + std::to_string(Clock::seconds());
    // A journal that stayed behind would be played back into the new file.
    for (const char* part : {"", "-journal"}) Files::get().rename(folder + name + part, folder + aside + part);
    Log::print(Log::Error, "DataManager", "%s is damaged: kept as %s, a new one begins", name.c_str(), aside.c_str());
}

std::string DataManager::generateRandomKey(unsigned long length)
{
    static constexpr std::string_view characters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::random_device system;
    // Both bounds are included: 0 to 61 for the 62 characters.
    std::uniform_int_distribution<std::size_t> any(0, characters.size() - 1);
    std::string key;
    while (key.size() < length) key += characters[any(system)];
    return key;
}

int DataManager::beginDataTransaction() { return ZvSqliteUtils::beginTransaction(data_.get()); }
int DataManager::commitDataTransaction() { return ZvSqliteUtils::commitTransaction(data_.get()); }
int DataManager::rollbackDataTransaction() { return ZvSqliteUtils::rollback(data_.get()); }
int DataManager::beginLocalTransaction() { return ZvSqliteUtils::beginTransaction(local_.get()); }
int DataManager::commitLocalTransaction() { return ZvSqliteUtils::commitTransaction(local_.get()); }

int DataManager::rollbackLocalTransaction()
{
    // What was read or noted during the transaction may describe rows that are now undone, so it
    // has to be read again.
    forgetUser();
    return ZvSqliteUtils::rollback(local_.get());
}

void DataManager::forgetUser()
{
    appCode_.reset();
    marks_.reset();
}

int DataManager::inLocalTransaction(const std::function<int()>& steps)
{
    // If the transaction can't begin, the steps don't run and there is nothing to roll back.
    if (const int result = beginLocalTransaction(); result != 0) return result;
    int result = steps();
    if (result == 0) result = commitLocalTransaction();
    // A failed commit is rolled back as well. The caller gets the first failure, not the result of
    // the rollback.
    if (result != 0) rollbackLocalTransaction();
    return result;
}

int DataManager::select(const Database& db, const std::string& table, const std::string& keyColumn,
                        const SqliteCell& key, const Names& columns, SqliteCells& cells)
{
    if (table.empty()) return rowMissing;
    return ZvSqliteUtils::getRecord(db.get(), table, {keyColumn}, {key}, columns, cells);
}

int DataManager::exists(const Database& db, const std::string& table, const std::string& keyColumn,
                        const SqliteCell& key, bool& found)
{
    SqliteCells cells;
    const int result = select(db, table, keyColumn, key, {keyColumn}, cells);
    // A missing row is a valid answer here: found becomes false and the result is 0. After other
    // errors found stays as it was.
    if (result != 0 && result != rowMissing) return result;
    found = result == 0;
    return 0;
}

int DataManager::countRows(const Database& db, const std::string& table, const std::string& condition, int& count)
{
    SqliteCells cells;
    // The condition goes into the statement as it stands, so it must be a complete SQL expression
    // and can't be empty.
    const std::string sql = "SELECT COUNT(*) FROM " + table + " WHERE " + condition + ";";
    const int result = ZvSqliteUtils::executeSelectSQL(db.get(), sql, cells);
    // COUNT(*) gives one row even when nothing matches, so there is a first cell to read.
    if (result == 0) count = cells[0].asInt();
    return result;
}

int DataManager::readUserRows(const std::string& table, const Names& columns, std::vector<int>& values)
{
    const std::string name = getPersonalTableName(table);
    if (name.empty()) return rowMissing;
    SqliteCells cells;
    const int result = ZvSqliteUtils::getRecord(local_.get(), name, {}, {}, columns, cells);
    if (result == 0) {
        // The cells lie flat: two columns and three rows add six numbers, so the caller steps by
        // the number of columns. Earlier contents of values stay in front.
        for (const SqliteCell& cell : cells) values.push_back(cell.asInt());
    }
    return result;
}
