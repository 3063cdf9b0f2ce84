#include "tests/storage/Device.h"

#include "config/Settings.h"

#include <sqlcipher/sqlite3.h>

Device::Device()
{
    // Stretching the key takes most of a restart's time, and even more in a checked build.
    sqlite3* db = nullptr;
    sqlite3_open(":memory:", &db);
    sqlite3_exec(db, "PRAGMA cipher_default_kdf_iter = 1;", nullptr, nullptr, nullptr);
    sqlite3_close(db);
}

void Device::tamper(const std::string& sql) const
{
    sqlite3* db = nullptr;
    const std::string& key = settings().keys.localDatabase;
    ASSERT_EQ(sqlite3_open((folder.path() + "local.db").c_str(), &db), SQLITE_OK);
    ASSERT_EQ(sqlite3_key(db, key.data(), static_cast<int>(key.size())), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(db, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(db);
    sqlite3_close(db);
}
