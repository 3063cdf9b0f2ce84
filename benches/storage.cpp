/*
 * Compares an import through DataManager with the same amount of rows written by bare SQLite
 * statements, then times the lookup of marks and numbers. Both sides write 10 000 items, 1000
 * level records and 100 rewards in one transaction that first clears the tables, so repeated runs
 * do equal work.
 */
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/storage/DataManager.h"
#include "benches/Bench.h"
#include "config/tables/Items.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/WritableFolder.h"

#include <sqlcipher/sqlite3.h>

namespace {

constexpr int itemCount = 10'000, levelCount = 1'000, rewardCount = 100;

std::vector<std::pair<int, int>> ownedItems()
{
    std::vector<std::pair<int, int>> items;
    // Ids run from 310000 to 509980 without repeats, and counts go 1, 2, 3, 1.
    for (int i = 0; i < itemCount; ++i) items.emplace_back(310'000 + i * 20, 1 + i % 3);
    return items;
}

// Twenty levels to a hundred: 0 gives 101, 20 gives 201 and 999 gives 5020.
int levelId(int number) { return (1 + number / 20) * 100 + 1 + number % 20; }

// The rows of the same save, written as plainly as SQLite allows.
class BareDatabase {
public:
    explicit BareDatabase(const std::string& path)
    {
        sqlite3_open(path.c_str(), &db_);
        // SQLCipher needs the key before the first statement that touches the file.
        sqlite3_key(db_, "0123456789abcdef", 16);
        // One round of key derivation, a lock that is kept and no waiting for the disk keep fixed
        // costs low. With synchronous off a power cut can damage the file, which only suits data
        // that can be made again.
        run("PRAGMA kdf_iter = 1; PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = OFF;"
            "CREATE TABLE items (item_id INTEGER PRIMARY KEY, part INTEGER, num INTEGER);"
            "CREATE TABLE records (task_id INTEGER PRIMARY KEY, score INTEGER, rank TEXT, clothes_set TEXT);"
            "CREATE TABLE rewards (chapter INTEGER, task_id INTEGER PRIMARY KEY);");
    }
    ~BareDatabase() { sqlite3_close(db_); }

    void write(const std::vector<std::pair<int, int>>& items, const std::string& outfit)
    {
        run("BEGIN; DELETE FROM items; DELETE FROM records; DELETE FROM rewards;");
        sqlite3_stmt* insert = prepare("INSERT OR REPLACE INTO items VALUES (?1, ?2, ?3);");
        for (const auto& [itemId, count] : items) {
            sqlite3_bind_int(insert, 1, itemId);
            // The part is the id without its last four digits: 310020 gives 31.
            sqlite3_bind_int(insert, 2, itemId / 10000);
            sqlite3_bind_int(insert, 3, count);
            finishRow(insert);
        }
        sqlite3_finalize(insert);

        insert = prepare("INSERT OR REPLACE INTO records VALUES (?1, ?2, ?3, ?4);");
        for (int i = 0; i < levelCount; ++i) {
            sqlite3_bind_int(insert, 1, levelId(i));
            sqlite3_bind_int(insert, 2, 1000 + i);
            sqlite3_bind_text(insert, 3, "S", 1, SQLITE_STATIC);
            // SQLITE_STATIC makes SQLite read the caller's bytes without a copy, so outfit must
            // stay unchanged while it is bound.
            sqlite3_bind_text(insert, 4, outfit.data(), static_cast<int>(outfit.size()), SQLITE_STATIC);
            finishRow(insert);
        }
        sqlite3_finalize(insert);

        insert = prepare("INSERT OR REPLACE INTO rewards VALUES (?1, ?2);");
        for (int i = 0; i < rewardCount; ++i) {
            // The chapter is the level without its last two digits: 520 gives 5.
            sqlite3_bind_int(insert, 1, levelId(i) / 100);
            sqlite3_bind_int(insert, 2, levelId(i));
            finishRow(insert);
        }
        sqlite3_finalize(insert);
        run("COMMIT;");
    }

private:
    void run(const char* sql) { sqlite3_exec(db_, sql, nullptr, nullptr, nullptr); }
    // The caller has to finalize the statement, or sqlite3_close will refuse to close the
    // database. SQL that doesn't compile gives null.
    sqlite3_stmt* prepare(const char* sql)
    {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(db_, sql, -1, &statement, nullptr);
        return statement;
    }
    // Reset readies the statement for the next row but keeps its bindings, so a value that differs
    // has to be bound again.
    static void finishRow(sqlite3_stmt* insert)
    {
        sqlite3_step(insert);
        sqlite3_reset(insert);
    }

    sqlite3* db_ = nullptr;
};

} // namespace

BENCH(storage)
{
    ConfigWorld world;
    // Outlives bare, which is declared later and therefore closes its file first.
    const WritableFolder folder;
    const auto items = ownedItems();
    std::vector<ItemTemplate> rows;
    for (const auto& [itemId, count] : items) rows.push_back({.Key = std::to_string(itemId)});
    world.set(rows);

    const ClothesSet outfit("31:310002;32:320005;36:360001;38:380004;39:390007;51:510001;");
    std::vector<int> rewards;
    for (int i = 0; i < rewardCount; ++i) rewards.push_back(levelId(i));

    DataManager& data = *DataManager::getInstance();
    BareDatabase bare(folder.path() + "bare.db");
    const auto import = [&] {
        data.beginDataTransaction();
        data.clearTablesInDataDB();
        data.bulkInsertItem(items);
        for (int i = 0; i < levelCount; ++i) data.saveTaskBestSet(levelId(i), 1000 + i, "S", outfit);
        data.bulkInsertOnetimeRewardReadyTask(rewards);
        data.commitDataTransaction();
    };
    // The outfit is printed once, when the lambda is made, so the bare side isn't timed for it.
    ratio("Import of a save with 10 000 items, against bare prepared statements", 2, import,
          [&, text = outfit.print()] { bare.write(items, text); });

    data.setFormalAppCode(1);
    data.createPersonalTablesInLocalDB();
    data.beginLocalTransaction();
    for (const auto& [itemId, count] : items) data.setItemDBIndex(itemId);
    data.commitLocalTransaction();
    milliseconds("New marks and numbers of 10 000 clothes, as each save asks for them", 5, [&] {
        // Two lookups for each of 10 000 items in 5 ms leave a quarter of a microsecond per
        // lookup.
        for (const auto& [itemId, count] : items) data.isNewTagItem(itemId), data.getItemDBIndex(itemId);
    });
    DataManager::destroyInstance();
}
