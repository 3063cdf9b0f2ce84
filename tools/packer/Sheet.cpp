/*
 * Reads a tab-separated text into a Sheet, whose first line that is neither blank nor a remark
 * names the columns. Lines are cut into cells before escapes are resolved, so an escaped tab or
 * line break can stand inside a cell. Each row ends up as wide as the column names, so an index
 * from columnIndex fits any row.
 */
#include "tools/packer/Sheet.h"

#include "tools/packer/Outline.h"

#include <algorithm>

namespace packer {

namespace {

// Unknown escapes and a backslash at the very end stay as written.
std::string unescape(std::string_view cell)
{
    std::string text;
    for (std::size_t i = 0; i < cell.size(); ++i) {
        if (cell[i] != '\\' || i + 1 == cell.size()) {
            text += cell[i];
            continue;
        }
        // Stepping over both characters at once keeps an escaped backslash from starting another
        // escape.
        const char next = cell[++i];
        if (next == 'n')
            text += '\n';
        else if (next == 't')
            text += '\t';
        else if (next == '\\')
            text += '\\';
        else
            (text += '\\') += next;
    }
    return text;
}

} // namespace

// The first column wins when a name occurs twice.
int Sheet::columnIndex(std::string_view name) const
{
    const auto found = std::ranges::find(columns, name);
    return found == columns.end() ? -1 : static_cast<int>(found - columns.begin());
}

Sheet readSheet(const std::string& file, std::string_view text, Complaints& complaints)
{
    Sheet sheet{{file}, {}, {}};
    int number = 0;
    for (std::string& line : split(text, '\n')) {
        // Counts skipped lines as well, so that places match the text.
        const Place place{file, ++number};
        // Must come before the test for blank lines, which doesn't count '\r' as blank.
        if (line.ends_with('\r')) line.pop_back();
        if (line.starts_with('#') || line.find_first_not_of(" \t") == line.npos) continue;

        std::vector<std::string> cells = split(line, '\t');
        std::ranges::transform(cells, cells.begin(), [](const std::string& cell) { return unescape(cell); });
        if (sheet.columns.empty()) {
            sheet.place = place;
            sheet.columns = std::move(cells);
            continue;
        }
        if (cells.size() > sheet.columns.size())
            complaints.add(place, "the row has " + std::to_string(cells.size()) + " cells, but there are only " +
                                      std::to_string(sheet.columns.size()) + " columns");
        // Short rows are filled up with empty cells, long ones lose what was reported above.
        cells.resize(sheet.columns.size());
        sheet.rows.push_back({place, std::move(cells)});
    }
    return sheet;
}

} // namespace packer
