#pragma once

#include "tools/packer/Mentions.h"
#include "tools/packer/Package.h"
#include "tools/packer/Sources.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class ConfigTable;

namespace packer {

// A config table as its sources tell it.
class Table {
public:
    struct Row {
        Place place;
        std::vector<std::string> cells; // one for each column that the table has in the game, in that order
    };

    explicit Table(const ConfigTable& type);

    const ConfigTable& type() const { return type_; }
    const std::vector<Row>& rows() const { return rows_; }
    const Row* find(std::string_view key) const;
    // The cell of a column; "" when there is no such column.
    const std::string& cell(const Row& row, std::string_view column) const;
    int columnIndex(std::string_view name) const;

    // Adds a row unless its key is missing or taken, which is a complaint.
    void add(Row row, Complaints& complaints);
    void use(std::size_t column) { used_[column] = true; }
    // Fills one cell; a row that isn't there yet is added.
    void set(const std::string& key, const std::string& column, std::string value, const Place& place);
    engine::Bytes pack(Complaints& complaints) const;

private:
    const ConfigTable& type_;
    std::vector<bool> used_; // columns that a source has; the others are left out of the file
    std::vector<Row> rows_;
    std::map<std::string, std::size_t, std::less<>> byKey_;
};

// "1001 1003 1010..1012" as 1001, 1003, 1010, 1011 and 1012
std::vector<std::string> keysOf(const std::string& cell);

// All tables of the sources. Several files make one table: "TextTemplate.tsv", "TextTemplate.map.tsv".
class Tables {
public:
    Tables(const Sources& sources, Complaints& complaints);

    // An empty table when the sources have none.
    const Table& get(std::string_view name) const;
    Table& edit(const std::string& name);
    void pack(Package& package, Complaints& complaints) const;
    // What the rows name: other rows, pictures, layouts, files.
    Mentions mentions() const;

private:
    void read(const std::string& file, const Sources& sources, Complaints& complaints);

    std::map<std::string, Table, std::less<>> tables_;
};

} // namespace packer
