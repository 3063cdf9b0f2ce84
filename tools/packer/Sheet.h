#pragma once

#include "tools/packer/Complaints.h"

#include <string>
#include <string_view>
#include <vector>

namespace packer {

// A text table: column names in the first line, then one row a line, separated by tabs.
struct Sheet {
    struct Row {
        Place place;
        std::vector<std::string> cells; // as many as there are columns
    };
    Place place; // of the column names
    std::vector<std::string> columns;
    std::vector<Row> rows;

    int columnIndex(std::string_view name) const; // -1 when there is none
};

Sheet readSheet(const std::string& file, std::string_view text, Complaints& complaints);

} // namespace packer
