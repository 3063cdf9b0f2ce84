/*
 * Checks the SQLite helpers on a small table in memory that is made anew for each test. Values go
 * in and come back as flat lists of cells, row after row, and the calls report 0, -4 for nothing
 * found or -1 for a failure. The tests cover single rows, bulk writes and SQL that is written out
 * as text.
 */
#include "framework/db/ZvSqliteUtils.h"

#include <gmock/gmock.h>
#include <sqlcipher/sqlite3.h>

using testing::ElementsAre;

namespace {

class Sql : public testing::Test {
protected:
    Sql()
    {
        sqlite3_open(":memory:", &db);
        // The value column has no declared type, so SQLite stores each cell in the type it was
        // given. A typed column could convert it, and the comparison after reading would fail.
        ZvSqliteUtils::createTable(db, "t", {"id INTEGER", "value"}, {"id"});
    }
    ~Sql() override { sqlite3_close(db); }

    int read(const ZvSqliteUtils::Names& keyColumns, const SqliteCells& keys, const ZvSqliteUtils::Names& columns)
    {
        cells.clear();
        return ZvSqliteUtils::getRecord(db, "t", keyColumns, keys, columns, cells);
    }

    sqlite3* db = nullptr;
    SqliteCells cells;
};

TEST_F(Sql, givesEveryKindOfValueBack)
{
    const std::string zeroInside("a\0b", 3);
    int id = 0;
    for (const SqliteCell& value : SqliteCells{-7, 1.5, "it's", zeroInside, "", {3, "x\0y"}, {0, nullptr}}) {
        EXPECT_EQ(ZvSqliteUtils::insertRecord(db, "t", {++id, value}), 0);
        EXPECT_EQ(read({"id"}, {id}, {"value"}), 0);
        EXPECT_THAT(cells, ElementsAre(value)) << id;
    }
    // Text and bytes stay apart even when they hold the same character. A cell without any value,
    // as in the next check, can't be written at all.
    EXPECT_NE(SqliteCell("x"), SqliteCell(1, "x"));
    EXPECT_EQ(ZvSqliteUtils::insertRecord(db, "t", {1, SqliteCell()}), -1);
}

TEST_F(Sql, tellsMissingRowsFromFailures)
{
    EXPECT_EQ(read({"id"}, {1}, {}), -4);
    EXPECT_EQ(read({"other"}, {1}, {}), -1);
    EXPECT_EQ(ZvSqliteUtils::removeRecord(db, "t", {"id"}, {1}), 0);
    EXPECT_EQ(ZvSqliteUtils::insertRecord(db, "t", {}), -1);
    // A statement that yields a row counts as a failure here, so queries have to go through
    // getRecord.
    EXPECT_EQ(ZvSqliteUtils::executeSimpleSQL(db, "SELECT 1;"), -1);
    EXPECT_EQ(ZvSqliteUtils::commitTransaction(db), -1);
    EXPECT_EQ(ZvSqliteUtils::insertRecord(nullptr, "t", {1, 2}), -1);
}

TEST_F(Sql, changesTheRowsOfItsKeysOnly)
{
    // Rows are two cells wide, so five cells make (1, 10) and (2, 20), and the lone 3 is dropped.
    // The update then sets 11, while changeRecordValue adds: 20 + 5 = 25.
    EXPECT_EQ(ZvSqliteUtils::bulkInsertRecord(db, "t", 2, {1, 10, 2, 20, 3}), 0);
    EXPECT_EQ(ZvSqliteUtils::updateRecord(db, "t", {"id"}, {1}, {"value"}, {11}), 0);
    EXPECT_EQ(ZvSqliteUtils::changeRecordValue(db, "t", {"id"}, {2}, "value", 5), 0);
    EXPECT_EQ(read({}, {}, {}), 0);
    EXPECT_THAT(cells, ElementsAre(1, 11, 2, 25));

    EXPECT_EQ(ZvSqliteUtils::removeRecord(db, "t", {"id", "value"}, {1, 11}), 0);
    EXPECT_EQ(read({}, {}, {"id"}), 0);
    EXPECT_THAT(cells, ElementsAre(2));
}

TEST_F(Sql, keepsTheRowsBeforeAFailingOne)
{
    // The second row fails on its empty cell. Row 1 stays and row 3 isn't written, so a caller who
    // wants all or nothing needs a transaction around the call.
    EXPECT_EQ(ZvSqliteUtils::bulkInsertRecord(db, "t", 2, {1, 10, 2, SqliteCell(), 3, 30}), -1);
    EXPECT_EQ(read({}, {}, {"id"}), 0);
    EXPECT_THAT(cells, ElementsAre(1));
    EXPECT_EQ(ZvSqliteUtils::bulkInsertRecord(db, "t", 2, {}), 0);
    EXPECT_EQ(ZvSqliteUtils::bulkInsertRecord(db, "t", 0, {1, 2}), -1);
}

TEST_F(Sql, writesValuesOutAsSqlReadsThem)
{
    const std::string sql = ZvSqliteUtils::genBulkInsertRecordSQL("t", 2, {1, "it's", 2, 1.5, 3, -4, 5});
    EXPECT_EQ(sql, "INSERT OR REPLACE INTO t VALUES  ( 1, 'it''s' ),  ( 2, 1.500000 ),  ( 3, -4 );");
    EXPECT_EQ(ZvSqliteUtils::executeSimpleSQL(db, sql), 0);
    EXPECT_EQ(read({"id"}, {1}, {"value"}), 0);
    EXPECT_THAT(cells, ElementsAre("it's"));
}

TEST_F(Sql, listsTablesAndColumns)
{
    ZvSqliteUtils::Names tables, columns;
    EXPECT_EQ(ZvSqliteUtils::getTableNamesInDatabase(db, tables), 0);
    EXPECT_EQ(ZvSqliteUtils::getColumnNamesFromTable(db, "t", columns), 0);
    EXPECT_THAT(tables, ElementsAre("t"));
    EXPECT_THAT(columns, ElementsAre("id", "value"));
    EXPECT_EQ(ZvSqliteUtils::getColumnNamesFromTable(db, "none", columns), -4);
}

} // namespace
