#pragma once

#include "outside/server/World.h"

#include <memory>
#include <span>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace outside {

// The progress file: a database with a row for each player and each shared thing.
class Progress {
public:
    explicit Progress(std::string path) : path_(std::move(path)) {}

    // Opens the file and reads its world. A missing file is an empty world. A damaged one is set aside under a name of
    // its own, never overwritten.
    World open();
    // False when the file can't be used at all; the log says why.
    bool isOpen() const { return database_ != nullptr; }

    // All of it is on the disk afterwards, or nothing has changed.
    bool write(std::span<const StoredRow> rows) { return transact(rows, false); }
    // The same, and all other rows are gone.
    bool replace(std::span<const StoredRow> rows) { return transact(rows, true); }

private:
    struct Close {
        void operator()(sqlite3* database) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Close>;

    // These answer SQLite's result codes.
    int connect();
    int read(World& world);
    int prepare(const char* sql, Statement& statement);
    int execute(const char* sql);
    int store(const StoredRow& row);

    void disconnect();
    bool transact(std::span<const StoredRow> rows, bool alone);

    const std::string path_;
    std::unique_ptr<sqlite3, Close> database_;
    Statement put_, remove_;
};

} // namespace outside
