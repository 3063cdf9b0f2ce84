/*
 * Dates the contests one day apart and appends copies of the themes, the first contests of the
 * series, until the count is reached. The single row of the sheet gives first id, themes, count
 * and first date. An empty sheet changes nothing; a malformed one is complained about before a
 * table is touched.
 */
#include "tools/packer/ContestCalendar.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace packer {

namespace {

// Of a config time, YYYYMMDDHH.
std::string daysAfter(int time, int later)
{
    using namespace std::chrono;
    // 2024013112 splits into 2024, 01, 31 and the hour 12. Going through sys_days carries over the
    // ends of months, so one day later is 2024020112.
    const year_month_day first(year(time / 1000000), month(time / 10000 % 100), day(time / 100 % 100));
    const year_month_day date(sys_days(first) + days(later));
    return std::to_string(int{date.year()} * 1000000LL + unsigned{date.month()} * 10000 + unsigned{date.day()} * 100 +
                          time % 100);
}

bool isNumber(const std::string& text)
{
    // Ten characters at most can't overflow stoll; in_range then turns away what is too large for
    // int, such as 9999999999.
    return isWholeNumber(text) && text.size() <= 10 && std::in_range<int>(std::stoll(text));
}

} // namespace

void repeatContests(const Sheet& series, int least, Tables& tables, Complaints& complaints)
{
    if (series.rows.empty()) return;
    const Sheet::Row& order = series.rows.front();
    if (series.rows.size() > 1 || order.cells.size() != 4 || !std::ranges::all_of(order.cells, isNumber))
        return complaints.add(order.place, "there is one row of numbers: first, themes, contests, date");
    const int first = std::stoi(order.cells[0]), themes = std::stoi(order.cells[1]);
    const int count = std::max(least, std::stoi(order.cells[2])), date = std::stoi(order.cells[3]);

    Table &contests = tables.edit("CompetitionTemplate"), &requirements = tables.edit("CompetitionLimitTemplate");
    // A copy from before the loop, since the loop adds rows to the same table.
    const std::vector<Table::Row> written = requirements.rows();
    for (int i = 0; i < count && themes > 0; ++i) {
        // With first 1 and themes 3, i = 4 makes contest 5 from theme 1 + 4 % 3 = 2.
        const std::string id = std::to_string(first + i), theme = std::to_string(first + i % themes);
        if (!contests.find(theme)) return complaints.add(order.place, "CompetitionTemplate has no theme " + theme);
        if (i >= themes) {
            Table::Row again = *contests.find(theme);
            again.cells[contests.columnIndex("Key")] = id;
            contests.add(std::move(again), complaints);
            int number = 0;
            for (Table::Row row : written) {
                if (requirements.cell(row, "CompetitionId") != theme) continue;
                row.cells[requirements.columnIndex("Key")] = id + std::to_string(++number);
                row.cells[requirements.columnIndex("CompetitionId")] = id;
                requirements.add(std::move(row), complaints);
            }
        }
        contests.set(id, "date", daysAfter(date, i), order.place);
    }
}

} // namespace packer
