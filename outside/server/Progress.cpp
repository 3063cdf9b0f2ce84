/*
 * Keeps the game's world in an SQLite database with one table, where each row carries a checksum
 * over its own words. open() comes first: it connects, prepares the two statements that store()
 * uses again and again, and reads all rows into a World. Damage found on the way moves the file
 * aside and starts an empty one. Later writes go through transact(), which puts all their rows
 * into one transaction. When opening fails, the database is closed again, and transact() then
 * refuses.
 */
#include "outside/server/Progress.h"

#include "engine/core/Log.h"

#include <filesystem>
#include <functional>
#include <sqlite3.h>

#include <fcntl.h>
#include <unistd.h>

namespace outside {

namespace {

namespace fs = std::filesystem;

constexpr const char* damagedEnding = ".damaged";

void complain(const fs::path& path, const std::string& what)
{
    engine::Log::write(engine::Log::Error, "server", path.filename().string() + ' ' + what);
}

bool isThere(const fs::path& path)
{
    std::error_code error;
    return fs::exists(path, error);
}

// With the log of its last transactions, if it has one. They are copied first, for to close a database writes to it.
bool setAside(const std::string& path, const std::function<void()>& close)
{
    std::string aside = path + damagedEnding;
    // The first damaged file ends in ".damaged", the next in ".damaged2", then ".damaged3", so an
    // earlier one is never replaced.
    for (int number = 2; isThere(aside); ++number) aside = path + damagedEnding + std::to_string(number);
    std::error_code error;
    fs::copy_file(path, aside, error);
    if (!error && isThere(path + "-wal")) fs::copy_file(path + "-wal", aside + "-wal", error);
    close();
    // Only a complete copy lets the originals go; after a failed one they stay where they are.
    // Closing may have removed the log already, which is no error here.
    if (!error) fs::remove(path + "-wal", error);
    if (!error) fs::remove(path, error);
    complain(path, error ? "is damaged" : "is damaged and was set aside as " + fs::path(aside).filename().string());
    return !error;
}

// SQLite checks its own structure, but not what the rows say.
int64_t checksumOf(std::string_view table, std::string_view key, std::string_view text)
{
    uint64_t sum = 0xcbf29ce484222325; // FNV-1a
    for (const std::string_view part : {table, key, text})
        for (const unsigned char byte : part) sum = (sum ^ byte) * 0x100000001b3;
    // SQLite's integers are signed, so the same 64 bits are stored as such and read() compares
    // them as such.
    return static_cast<int64_t>(sum);
}

// The view points into SQLite's own memory and holds only until the statement steps again, is
// reset or finalized. NULL reads as empty text.
std::string_view textAt(sqlite3_stmt* row, int column)
{
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return text ? std::string_view(text, sqlite3_column_bytes(row, column)) : "";
}

// SQLITE_STATIC means that SQLite makes no copy: the text must live until the statement has run,
// as the row does in store().
void bindText(sqlite3_stmt* statement, int place, std::string_view text)
{
    sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
}

// A full disk or a missing right is no damage.
bool isDamage(int result) { return result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR; }

} // namespace

void Progress::Close::operator()(sqlite3* database) const { sqlite3_close(database); }

void Progress::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

World Progress::open()
{
    World world;
    int result = connect();
    if (result == SQLITE_OK) result = read(world);
    if (isDamage(result)) {
        // read() may have loaded good rows before it met the bad one; they must not stay.
        world = {};
        // If the file can't be set aside, the result still names the damage, and the branch below
        // gives up instead of writing over it.
        if (setAside(path_, [this] { disconnect(); })) result = connect();
    }
    if (result != SQLITE_OK) {
        complain(path_, std::string("can't be used: ") + sqlite3_errstr(result));
        disconnect();
        return {};
    }
    return world;
}

int Progress::connect()
{
    // It names accounts and devices: only its owner may read it.
    if (const int file = ::open(path_.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600); file >= 0) close(file);
    sqlite3* database = nullptr;
    // Without SQLITE_OPEN_CREATE, SQLite can't make the file itself with wider rights than the
    // 0600 above.
    int result = sqlite3_open_v2(path_.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr);
    // SQLite can hand out a handle even when opening fails, and that too has to be closed; so it
    // is owned before the result is looked at.
    database_.reset(database);
    if (result != SQLITE_OK) return result;
    // SQLite quietly falls back to reading only when it may not write. That is found here, not at
    // the first transaction.
    if (sqlite3_db_readonly(database, "main")) return SQLITE_READONLY;

    Statement tables;
    // FULL syncs the log at each commit, which write() relies on for its promise. Exclusive
    // locking is set before WAL, so that SQLite needs no shared memory file.
    result = execute("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
    if (result == SQLITE_OK) result = prepare("SELECT 1 FROM sqlite_master", tables);
    if (result != SQLITE_OK) return result;
    // A file just created has no schema, so the query ends without a row.
    const bool isNew = sqlite3_step(tables.get()) == SQLITE_DONE;
    tables = nullptr;
    if (isNew) result = execute("CREATE TABLE world (kind, key, text, checksum, PRIMARY KEY (kind, key))");
    if (result == SQLITE_OK)
        result = prepare("REPLACE INTO world (kind, key, text, checksum) VALUES (?, ?, ?, ?)", put_);
    if (result == SQLITE_OK) result = prepare("DELETE FROM world WHERE kind = ? AND key = ?", remove_);
    return result;
}

void Progress::disconnect()
{
    // sqlite3_close() refuses while statements are left, so they go first.
    put_ = nullptr;
    remove_ = nullptr;
    database_ = nullptr;
}

int Progress::read(World& world)
{
    Statement check, rows;
    int result = prepare("PRAGMA integrity_check(1)", check);
    if (result == SQLITE_OK) result = sqlite3_step(check.get());
    // Even a sound database answers with a row, the word "ok"; the 1 stops the check at its first
    // finding.
    if (result != SQLITE_ROW) return result;
    if (textAt(check.get(), 0) != "ok") return SQLITE_CORRUPT;

    result = prepare("SELECT kind, key, text, checksum FROM world", rows);
    if (result != SQLITE_OK) return result;
    while ((result = sqlite3_step(rows.get())) == SQLITE_ROW) {
        const std::string_view table = textAt(rows.get(), 0), key = textAt(rows.get(), 1), text = textAt(rows.get(), 2);
        // One row that doesn't match its checksum or doesn't load condemns the whole file, since a
        // world with gaps would be taken for a complete one.
        if (checksumOf(table, key, text) != sqlite3_column_int64(rows.get(), 3) || !world.load(table, key, text))
            return SQLITE_CORRUPT;
    }
    return result == SQLITE_DONE ? SQLITE_OK : result;
}

int Progress::prepare(const char* sql, Statement& statement)
{
    sqlite3_stmt* prepared = nullptr;
    const int result = sqlite3_prepare_v2(database_.get(), sql, -1, &prepared, nullptr);
    statement.reset(prepared);
    return result;
}

int Progress::execute(const char* sql) { return sqlite3_exec(database_.get(), sql, nullptr, nullptr, nullptr); }

int Progress::store(const StoredRow& row)
{
    // A row without text is deleted. Deleting one that isn't there succeeds as well.
    sqlite3_stmt* statement = row.text ? put_.get() : remove_.get();
    bindText(statement, 1, row.table);
    bindText(statement, 2, row.key);
    if (row.text) {
        bindText(statement, 3, *row.text);
        sqlite3_bind_int64(statement, 4, checksumOf(row.table, row.key, *row.text));
    }
    sqlite3_step(statement);
    // The reset repeats the error of the step before it, so that one result is enough, and it
    // readies the statement for the next row.
    return sqlite3_reset(statement);
}

bool Progress::transact(std::span<const StoredRow> rows, bool alone)
{
    if (!isOpen()) return false;
    // Nothing to write is a success, but replacing all rows by none still has to empty the table.
    if (rows.empty() && !alone) return true;
    // The deletion belongs to the transaction, so a failure further on brings the old rows back.
    int result = execute(alone ? "BEGIN; DELETE FROM world" : "BEGIN");
    for (const StoredRow& row : rows)
        if (result == SQLITE_OK) result = store(row);
    if (result == SQLITE_OK) result = execute("COMMIT");
    if (result == SQLITE_OK) return true;
    execute("ROLLBACK"); // unless SQLite has done so already
    complain(path_, std::string("can't be written: ") + sqlite3_errstr(result));
    return false;
}

} // namespace outside
