/*
 * Prepares the encrypted storage for tests and lets them run SQL on it directly.
 */
#include "tests/storage/Device.h"

#include "config/Settings.h"
#include "engine/data/Files.h"

#include <sqlcipher/sqlite3.h>

Device::Device()
{
    // Stretching the key takes most of a restart's time, and even more in a checked build.
    sqlite3* db = nullptr;
    sqlite3_open(":memory:", &db);
    // Sets SQLCipher's default for the whole process, so it outlives this connection and applies
    // to databases opened later.
    sqlite3_exec(db, "PRAGMA cipher_default_kdf_iter = 1;", nullptr, nullptr, nullptr);
    sqlite3_close(db);
}

std::vector<std::string> Device::tamper(const std::string& sql)
{
    // Closes the game's own connection first; its next use opens the changed file.
    DataManager::destroyInstance();
    const std::string& key = settings().keys.localDatabase;
    std::vector<std::string> cells;
    const auto keep = [](void* to, int, char** row, char**) {
        static_cast<std::vector<std::string>*>(to)->emplace_back(row[0]);
        return 0;
    };
    sqlite3* db = nullptr;
    sqlite3_open((engine::Files::get().writablePath() + "local.db").c_str(), &db);
    // The key must be set before the first statement reads the file.
    sqlite3_key(db, key.data(), static_cast<int>(key.size()));
    EXPECT_EQ(sqlite3_exec(db, sql.c_str(), keep, &cells, nullptr), SQLITE_OK) << sqlite3_errmsg(db);
    sqlite3_close(db);
    return cells;
}
