#pragma once

#include "config/ConfigTable.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Makes the file of a config table, row by row.
class ConfigTableWriter {
public:
    static constexpr std::string_view marker = "<!BYTE_HEAD!>";

    explicit ConfigTableWriter(std::vector<ConfigColumn> columns);

    // One cell for each column, written as people write it; an empty one is 0, false or the empty text. Answers what is
    // wrong with the row, which is then left out.
    std::optional<std::string> addRow(const std::vector<std::string>& cells);
    void addRow(const std::vector<ConfigValue>& values);
    // A record of the class that the columns belong to.
    void addRecord(const void* record);

    std::vector<unsigned char> bytes() const;

private:
    std::vector<ConfigColumn> columns_;
    std::string rows_;
    int count_ = 0;
};

// The file of a table with these rows in all their columns.
template <class Record>
std::vector<unsigned char> writeConfigTable(const std::vector<Record>& records)
{
    const auto columns = Record::table.columns();
    ConfigTableWriter writer({columns.begin(), columns.end()});
    for (const Record& record : records) writer.addRecord(&record);
    return writer.bytes();
}
