#pragma once

#include "framework/db/SqliteCell.h"

#include <string>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// Builds and runs the common SQL statements from table and column names. Values always travel as bound parameters.
//
// Running operations return 0 for success, -1 for a statement that could not be prepared, bound or completed, and -4
// for a query that found no row. Results are appended row after row: the cell of row r and column c is number r *
// columns + c. The helper keeps nothing between calls and opens no transaction unless it is asked to.
class ZvSqliteUtils {
public:
    using Names = std::vector<std::string>;

    // One statement that gives no rows. The caller keeps a prepared one.
    static int executeSimpleSQL(sqlite3* db, const std::string& sql);
    static int executeSimpleSQL(sqlite3_stmt* statement);

    static int beginTransaction(sqlite3* db);
    static int commitTransaction(sqlite3* db);
    static int rollback(sqlite3* db);

    // Each column is a name and a type, "item_id INTEGER". Leaves an existing table as it is.
    static int createTable(sqlite3* db, const std::string& table, const Names& columns, const Names& keys);
    static int clearTable(sqlite3* db, const std::string& table);

    // A row with the same primary key is replaced.
    static int insertRecord(sqlite3* db, const std::string& table, const SqliteCells& cells);
    // Stops at the first row that fails; the rows before it stay. Cells beyond the last whole row are ignored.
    static int bulkInsertRecord(sqlite3* db, const std::string& table, int columnsPerRow, const SqliteCells& cells);

    // Key columns choose the rows; without any, every row is meant.
    static int removeRecord(sqlite3* db, const std::string& table, const Names& keyColumns,
                            const SqliteCells& keyValues);
    static int updateRecord(sqlite3* db, const std::string& table, const Names& keyColumns,
                            const SqliteCells& keyValues, const Names& valueColumns, const SqliteCells& values);
    // Without columns it reads all of them.
    static int getRecord(sqlite3* db, const std::string& table, const Names& keyColumns, const SqliteCells& keyValues,
                         const Names& columns, SqliteCells& cells);

    static int executeSelectSQL(sqlite3* db, const std::string& sql, SqliteCells& cells);
    static int executeSelectSQL(sqlite3_stmt* statement, SqliteCells& cells);

    static int getTableNamesInDatabase(sqlite3* db, Names& names);

    static std::string genCreateTableSQL(const std::string& table, const Names& columns, const Names& keys);
    static std::string genClearTableSQL(const std::string& table);
    static std::string genInsertRecordSQL(const std::string& table, int parameters);
    static std::string genRemoveRecordSQL(const std::string& table, const Names& keyColumns);
    static std::string genUpdateRecordSQL(const std::string& table, const Names& keyColumns, const Names& valueColumns);
    static std::string genChangeRecordValueSQL(const std::string& table, const Names& keyColumns,
                                               const std::string& column);
    static std::string genGetRecordSQL(const std::string& table, const Names& keyColumns, const Names& columns);
    static std::string genGetTableNamesSql();
    static std::string genGetColumnNamesSql(const std::string& table);
    // " ( ?1, ?2 ) "
    static std::string genParameterTuple(int parameters);

    static std::string genValueTuple(const SqliteCells& cells);
    static std::string printValue(const SqliteCell& cell);
    static std::string escapeSingleQuote(const std::string& text);
    static std::string printParameter(int number);

    // Bound bytes are not copied: the cells must live until the statement has run. A null cell can't be bound.
    static int bindSQLParameter(sqlite3_stmt* statement, int index, const SqliteCell& cell);
    static int bindSQLParameterList(sqlite3_stmt* statement, const SqliteCells& cells);
    // Appends the current row's cells.
    static void processRowData(sqlite3_stmt* statement, SqliteCells& cells);

    // Nothing in the game calls these.
    static int changeRecordValue(sqlite3* db, const std::string& table, const Names& keyColumns,
                                 const SqliteCells& keyValues, const std::string& column, const SqliteCell& delta);
    static int getColumnNamesFromTable(sqlite3* db, const std::string& table, Names& names);
    // The same insert with its values written out, for scripts that are run elsewhere.
    static std::string genBulkInsertRecordSQL(const std::string& table, int columnsPerRow, const SqliteCells& cells);
};
