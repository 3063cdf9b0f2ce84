/*
 * Builds SQL text for common table operations and runs it through SQLite. For a record, a gen
 * function writes the statement with numbered parameters; it is then prepared, bound to the cells
 * in the same order, stepped, and finalized on leaving the scope. Selected rows come back as one
 * flat list of cells, row after row. Table and column names go into the text as they are, since
 * SQLite binds values but no names, so callers must pass valid SQL there.
 */
#include "framework/db/ZvSqliteUtils.h"

#include "engine/core/Log.h"

#include <memory>
#include <span>
#include <sqlcipher/sqlite3.h>

namespace {

// noRow tells a select that ran well but found nothing from one that failed.
constexpr int success = 0, failure = -1, noRow = -4;

struct Finalizer {
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalizer>;

// Null when the text doesn't compile, which the callers check before they bind or step. Only the
// first statement of the text is compiled. The length counts the closing zero, which spares SQLite
// a copy of the text.
Statement prepare(sqlite3* db, const std::string& sql)
{
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(db, sql.c_str(), static_cast<int>(sql.size()) + 1, &statement, nullptr);
    return Statement(statement);
}

// Values go to parameters by position: the first to ?1, the second to ?2. More values than the SQL
// has parameters fail, as SQLite rejects an index beyond the last.
int run(sqlite3* db, const std::string& sql, const SqliteCells& values)
{
    const Statement statement = prepare(db, sql);
    if (!statement || ZvSqliteUtils::bindSQLParameterList(statement.get(), values) != success) return failure;
    return ZvSqliteUtils::executeSimpleSQL(statement.get());
}

int bindRow(sqlite3_stmt* statement, std::span<const SqliteCell> cells)
{
    for (std::size_t i = 0; i < cells.size(); ++i) {
        if (ZvSqliteUtils::bindSQLParameter(statement, static_cast<int>(i) + 1, cells[i]) != success) return failure;
    }
    return success;
}

SqliteCells joined(SqliteCells first, const SqliteCells& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

// Print also gets the position, counted from 0, so that items can be numbered. No items give an
// empty text.
template <class Items, class Print>
std::string join(const Items& items, const char* separator, Print print)
{
    std::string text;
    int position = 0;
    for (const auto& item : items) {
        if (position > 0) text += separator;
        text += print(item, position++);
    }
    return text;
}

std::string join(const ZvSqliteUtils::Names& names, const char* separator)
{
    return join(names, separator, [](const std::string& name, int) { return name; });
}

// "a = ?3, b = ?4"
std::string assignments(const ZvSqliteUtils::Names& columns, const char* separator, int firstParameter)
{
    return join(columns, separator, [=](const std::string& name, int position) {
        return name + " = " + ZvSqliteUtils::printParameter(firstParameter + position);
    });
}

// No key columns mean no WHERE at all: removing, updating or reading then covers the whole table.
std::string where(const ZvSqliteUtils::Names& keyColumns, int firstParameter)
{
    return keyColumns.empty() ? "" : " WHERE " + assignments(keyColumns, " AND ", firstParameter);
}

SqliteCell readCell(sqlite3_stmt* statement, int column)
{
    // Called after the text or blob was fetched, as fetching may convert the value and change its
    // length.
    const auto length = [&] { return static_cast<std::size_t>(sqlite3_column_bytes(statement, column)); };
    switch (sqlite3_column_type(statement, column)) {
    case SQLITE_INTEGER:
        return sqlite3_column_int(statement, column);
    case SQLITE_FLOAT:
        return sqlite3_column_double(statement, column);
    case SQLITE_TEXT: {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        return std::string(text, length());
    }
    case SQLITE_BLOB: {
        const void* bytes = sqlite3_column_blob(statement, column);
        return {length(), bytes};
    }
    default:
        return {};
    }
}

} // namespace

int ZvSqliteUtils::executeSimpleSQL(sqlite3* db, const std::string& sql)
{
    return executeSimpleSQL(prepare(db, sql).get());
}

// Success needs the first step to finish the statement, so one that returns a row counts as
// failed.
int ZvSqliteUtils::executeSimpleSQL(sqlite3_stmt* statement)
{
    return statement && sqlite3_step(statement) == SQLITE_DONE ? success : failure;
}

// SQLite doesn't nest these: a begin inside an open transaction fails, and so does a commit or
// rollback without one.
int ZvSqliteUtils::beginTransaction(sqlite3* db) { return executeSimpleSQL(db, "BEGIN TRANSACTION;"); }
int ZvSqliteUtils::commitTransaction(sqlite3* db) { return executeSimpleSQL(db, "COMMIT TRANSACTION;"); }
int ZvSqliteUtils::rollback(sqlite3* db) { return executeSimpleSQL(db, "ROLLBACK;"); }

// An existing table of this name also gives success and stays as it is, even when its columns
// differ.
int ZvSqliteUtils::createTable(sqlite3* db, const std::string& table, const Names& columns, const Names& keys)
{
    return executeSimpleSQL(db, genCreateTableSQL(table, columns, keys));
}

int ZvSqliteUtils::clearTable(sqlite3* db, const std::string& table)
{
    return executeSimpleSQL(db, genClearTableSQL(table));
}

// The cells must match the table's columns in number and order, as the statement names no columns.
// A row with the same primary key is replaced.
int ZvSqliteUtils::insertRecord(sqlite3* db, const std::string& table, const SqliteCells& cells)
{
    return run(db, genInsertRecordSQL(table, static_cast<int>(cells.size())), cells);
}

// One prepared statement serves all rows. Five cells at two per row write two rows, and the fifth
// cell is left out. A failure stops the work but doesn't take back the rows already written, so
// callers who want all or nothing need a transaction around it.
int ZvSqliteUtils::bulkInsertRecord(sqlite3* db, const std::string& table, int columnsPerRow, const SqliteCells& cells)
{
    const Statement statement = prepare(db, genInsertRecordSQL(table, columnsPerRow));
    if (!statement) return failure;
    const std::size_t width = columnsPerRow;
    for (std::size_t first = 0; first + width <= cells.size(); first += width) {
        // A statement that has been stepped takes new values only after a reset; on the first pass
        // this changes nothing.
        sqlite3_reset(statement.get());
        if (bindRow(statement.get(), {&cells[first], width}) != success) return failure;
        if (executeSimpleSQL(statement.get()) != success) return failure;
    }
    return success;
}

// Gives success also when no row has the key.
int ZvSqliteUtils::removeRecord(sqlite3* db, const std::string& table, const Names& keyColumns,
                                const SqliteCells& keyValues)
{
    return run(db, genRemoveRecordSQL(table, keyColumns), keyValues);
}

int ZvSqliteUtils::updateRecord(sqlite3* db, const std::string& table, const Names& keyColumns,
                                const SqliteCells& keyValues, const Names& valueColumns, const SqliteCells& values)
{
    return run(db, genUpdateRecordSQL(table, keyColumns, valueColumns), joined(values, keyValues));
}

int ZvSqliteUtils::changeRecordValue(sqlite3* db, const std::string& table, const Names& keyColumns,
                                     const SqliteCells& keyValues, const std::string& column, const SqliteCell& delta)
{
    if (delta.type() != SqliteCell::Integer && delta.type() != SqliteCell::Double) {
        engine::Log::assertionFailed(__FILE__, "changeRecordValue", __LINE__);
    }
    // The delta is ?1 and the keys follow from ?2. The database does the adding, so no value has
    // to be read first; a NULL in the column stays NULL.
    return run(db, genChangeRecordValueSQL(table, keyColumns, column), joined({delta}, keyValues));
}

int ZvSqliteUtils::getRecord(sqlite3* db, const std::string& table, const Names& keyColumns,
                             const SqliteCells& keyValues, const Names& columns, SqliteCells& cells)
{
    const Statement statement = prepare(db, genGetRecordSQL(table, keyColumns, columns));
    if (!statement || bindSQLParameterList(statement.get(), keyValues) != success) return failure;
    return executeSelectSQL(statement.get(), cells);
}

int ZvSqliteUtils::executeSelectSQL(sqlite3* db, const std::string& sql, SqliteCells& cells)
{
    return executeSelectSQL(prepare(db, sql).get(), cells);
}

// Cells are appended to what the list already holds, so comparing sizes tells whether this call
// found a row. A failure in the middle leaves the rows read so far in the list.
int ZvSqliteUtils::executeSelectSQL(sqlite3_stmt* statement, SqliteCells& cells)
{
    if (!statement) return failure;
    const std::size_t before = cells.size();
    int step = sqlite3_step(statement);
    for (; step == SQLITE_ROW; step = sqlite3_step(statement)) processRowData(statement, cells);
    if (step != SQLITE_DONE) return failure;
    return cells.size() > before ? success : noRow;
}

int ZvSqliteUtils::getTableNamesInDatabase(sqlite3* db, Names& names)
{
    SqliteCells cells;
    const int result = executeSelectSQL(db, genGetTableNamesSql(), cells);
    for (const SqliteCell& cell : cells) names.push_back(cell.asString());
    return result;
}

int ZvSqliteUtils::getColumnNamesFromTable(sqlite3* db, const std::string& table, Names& names)
{
    // A row of table_info has six columns with the name as the second, so the names are cells 1,
    // 7, 13 and so on. A table that doesn't exist gives no rows and thus noRow.
    constexpr std::size_t columns = 6, name = 1;
    SqliteCells cells;
    const int result = executeSelectSQL(db, genGetColumnNamesSql(table), cells);
    for (std::size_t i = name; i < cells.size(); i += columns) names.push_back(cells[i].asString());
    return result;
}

std::string ZvSqliteUtils::genCreateTableSQL(const std::string& table, const Names& columns, const Names& keys)
{
    const std::string key = keys.empty() ? "" : ", PRIMARY KEY ( " + join(keys, ", ") + ") ";
    return "CREATE TABLE IF NOT EXISTS " + table + " ( " + join(columns, ", ") + key + ");";
}

std::string ZvSqliteUtils::genClearTableSQL(const std::string& table) { return "DELETE FROM " + table + ";"; }

std::string ZvSqliteUtils::genInsertRecordSQL(const std::string& table, int parameters)
{
    return "INSERT OR REPLACE INTO " + table + " VALUES " + genParameterTuple(parameters) + ";";
}

std::string ZvSqliteUtils::genRemoveRecordSQL(const std::string& table, const Names& keyColumns)
{
    return "DELETE FROM " + table + where(keyColumns, 1) + ";";
}

std::string ZvSqliteUtils::genUpdateRecordSQL(const std::string& table, const Names& keyColumns,
                                              const Names& valueColumns)
{
    // With two value columns the SET part takes ?1 and ?2, so the keys start at ?3. updateRecord
    // joins its cells in this order.
    const int firstKey = static_cast<int>(valueColumns.size()) + 1;
    return "UPDATE " + table + " SET " + assignments(valueColumns, ", ", 1) + where(keyColumns, firstKey) + ";";
}

std::string ZvSqliteUtils::genChangeRecordValueSQL(const std::string& table, const Names& keyColumns,
                                                   const std::string& column)
{
    return "UPDATE " + table + " SET " + column + " = " + column + " + " + printParameter(1) + where(keyColumns, 2) +
           ";";
}

std::string ZvSqliteUtils::genGetRecordSQL(const std::string& table, const Names& keyColumns, const Names& columns)
{
    return "SELECT " + (columns.empty() ? "*" : join(columns, ", ")) + " FROM " + table + where(keyColumns, 1) + ";";
}

std::string ZvSqliteUtils::genGetTableNamesSql()
{
    return "SELECT name FROM sqlite_master WHERE type='table' ORDER BY name; ";
}

std::string ZvSqliteUtils::genGetColumnNamesSql(const std::string& table)
{
    return "PRAGMA table_info(" + table + ");";
}

std::string ZvSqliteUtils::genParameterTuple(int parameters)
{
    std::string text = " ( ";
    for (int number = 1; number <= parameters; ++number) text += (number > 1 ? ", " : "") + printParameter(number);
    return text + " ) ";
}

std::string ZvSqliteUtils::genBulkInsertRecordSQL(const std::string& table, int columnsPerRow, const SqliteCells& cells)
{
    std::vector<SqliteCells> rows;
    // Comparing the end of a row with the size drops an unfinished last row. The test of
    // columnsPerRow keeps a width of 0 from looping for ever.
    for (std::size_t end = columnsPerRow; columnsPerRow > 0 && end <= cells.size(); end += columnsPerRow) {
        rows.emplace_back(cells.begin() + (end - columnsPerRow), cells.begin() + end);
    }
    const auto tuple = [](const SqliteCells& row, int) { return genValueTuple(row); };
    return "INSERT OR REPLACE INTO " + table + " VALUES " + join(rows, ", ", tuple) + ";";
}

std::string ZvSqliteUtils::genValueTuple(const SqliteCells& cells)
{
    return " ( " + join(cells, ", ", [](const SqliteCell& cell, int) { return printValue(cell); }) + " )";
}

std::string ZvSqliteUtils::printValue(const SqliteCell& cell)
{
    switch (cell.type()) {
    case SqliteCell::Null:
        return "NULL";
    case SqliteCell::Integer:
        return std::to_string(cell.asInt());
    case SqliteCell::Double:
        return std::to_string(cell.asDouble());
    case SqliteCell::Text:
        return "'" + escapeSingleQuote(cell.asString()) + "'";
    case SqliteCell::Binary:
        break;
    }
    return "''";
}

std::string ZvSqliteUtils::escapeSingleQuote(const std::string& text)
{
    std::string result;
    // A quote inside an SQL string is written twice: it's becomes it''s.
    for (char c : text) result.append(c == '\'' ? 2 : 1, c);
    return result;
}

std::string ZvSqliteUtils::printParameter(int number) { return "?" + std::to_string(number); }

// Text and blobs are bound without a copy, so the cell must stay alive and unchanged until the
// statement has been stepped.
int ZvSqliteUtils::bindSQLParameter(sqlite3_stmt* statement, int index, const SqliteCell& cell)
{
    const int size = static_cast<int>(cell.size());
    int result = SQLITE_MISMATCH;
    switch (cell.type()) {
    case SqliteCell::Null:
        break;
    case SqliteCell::Integer:
        result = sqlite3_bind_int(statement, index, cell.asInt());
        break;
    case SqliteCell::Double:
        result = sqlite3_bind_double(statement, index, cell.asDouble());
        break;
    case SqliteCell::Text:
        result = sqlite3_bind_text(statement, index, cell.asString().data(), size, SQLITE_STATIC);
        break;
    case SqliteCell::Binary:
        // An empty vector may have a null data pointer, which SQLite would bind as NULL instead of
        // an empty blob.
        result = size == 0 ? sqlite3_bind_zeroblob(statement, index, 0)
                           : sqlite3_bind_blob(statement, index, cell.asBinary().data(), size, SQLITE_STATIC);
        break;
    }
    return result == SQLITE_OK ? success : failure;
}

int ZvSqliteUtils::bindSQLParameterList(sqlite3_stmt* statement, const SqliteCells& cells)
{
    return bindRow(statement, cells);
}

// The statement must stand on a row. Its cells are appended from left to right, so with 3 columns
// the second row starts 3 cells after the first.
void ZvSqliteUtils::processRowData(sqlite3_stmt* statement, SqliteCells& cells)
{
    for (int column = 0; column < sqlite3_column_count(statement); ++column)
        cells.push_back(readCell(statement, column));
}
