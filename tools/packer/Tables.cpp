/*
 * Merges the sheets below tables/ into one table per name and writes each as a config file. Rows
 * come in through `add`, which refuses a taken key, while `set` fills single cells and overwrites.
 * `byKey_` holds row numbers, so rows are only ever appended. Columns are marked as used on the
 * way and `pack` writes just those, so it has to come after the last edit.
 */
#include "tools/packer/Tables.h"

#include "config/ConfigTable.h"
#include "config/ConfigTableWriter.h"

#include <algorithm>

namespace packer {

std::vector<std::string> keysOf(const std::string& cell)
{
    std::vector<std::string> keys;
    for (const std::string& part : split(cell, ' ')) {
        const std::size_t dots = part.find("..");
        const std::string first = part.substr(0, dots), last = dots == part.npos ? "" : part.substr(dots + 2);
        // At most nine digits, so that neither `stoi` nor the counting can overflow an int; longer
        // parts stay as they are.
        if (!isWholeNumber(first) || !isWholeNumber(last) || first.size() > 9 || last.size() > 9) {
            keys.push_back(part);
            continue;
        }
        // Both ends belong to the range, and one that runs backwards, such as 5..3, gives no keys.
        for (int key = std::stoi(first); key <= std::stoi(last); ++key) keys.push_back(std::to_string(key));
    }
    return keys;
}

Table::Table(const ConfigTable& type) : type_(type), used_(type.columns().size()) {}

const Table::Row* Table::find(std::string_view key) const
{
    const auto found = byKey_.find(key);
    return found == byKey_.end() ? nullptr : &rows_[found->second];
}

int Table::columnIndex(std::string_view name) const
{
    const ConfigColumn* column = type_.column(name);
    // The distance from the first column is the index, as `column` points into the same array.
    return column ? static_cast<int>(column - type_.columns().data()) : -1;
}

const std::string& Table::cell(const Row& row, std::string_view column) const
{
    static const std::string none;
    const int index = columnIndex(column);
    return index < 0 ? none : row.cells[index];
}

void Table::add(Row row, Complaints& complaints)
{
    // Refers into `row`, so the row may be moved only after the last use of the key.
    const std::string& key = cell(row, "Key");
    if (key.empty()) return complaints.add(row.place, "the row has no Key");
    if (isWholeNumber(key) && key.size() > 1 && key[0] == '0')
        complaints.add(row.place, "the key " + key + " begins with a zero");
    // The number is that of the row about to be appended; for a taken key the map keeps the
    // earlier row, which the complaint names.
    const auto [first, isNew] = byKey_.emplace(key, rows_.size());
    if (!isNew)
        return complaints.add(row.place, "the key " + key + " is taken by " + rows_[first->second].place.text());
    rows_.push_back(std::move(row));
}

// `column` must be one that the type has, since its index isn't checked here. `place` counts only
// for a new row.
void Table::set(const std::string& key, const std::string& column, std::string value, const Place& place)
{
    const auto [found, isNew] = byKey_.emplace(key, rows_.size());
    if (isNew) {
        rows_.push_back({place, std::vector<std::string>(type_.columns().size())});
        rows_.back().cells[columnIndex("Key")] = key;
        use(columnIndex("Key"));
    }
    rows_[found->second].cells[columnIndex(column)] = std::move(value);
    use(columnIndex(column));
}

engine::Bytes Table::pack(Complaints& complaints) const
{
    std::vector<ConfigColumn> columns;
    for (std::size_t i = 0; i < used_.size(); ++i)
        if (used_[i]) columns.push_back(type_.columns()[i]);
    ConfigTableWriter writer(columns);
    std::vector<std::string> cells;
    for (const Row& row : rows_) {
        cells.clear();
        for (std::size_t i = 0; i < used_.size(); ++i)
            if (used_[i]) cells.push_back(row.cells[i]);
        if (const auto mistake = writer.addRow(cells)) complaints.add(row.place, *mistake);
    }
    return writer.bytes();
}

Tables::Tables(const Sources& sources, Complaints& complaints)
{
    for (const std::string& file : sources.list("tables/", ".tsv")) read(file, sources, complaints);
}

void Tables::read(const std::string& file, const Sources& sources, Complaints& complaints)
{
    // "TextTemplate.map.tsv" has the stem "TextTemplate.map" and so the name "TextTemplate".
    const std::string stem = stemOf(file), name = stem.substr(0, stem.find('.'));
    if (!ConfigTable::named(name)) return complaints.add(sources.place(file), "the game has no table " + name);
    const Sheet sheet = sources.sheet(file, complaints);
    Table& table = edit(name);

    // For each column of the sheet its index in the table, or -1 for an unknown one, whose cells
    // are skipped below.
    std::vector<int> targets;
    for (const std::string& column : sheet.columns) {
        targets.push_back(table.columnIndex(column));
        if (targets.back() < 0)
            complaints.add(sheet.place, name + " has no column '" + column + "'");
        else if (std::ranges::count(targets, targets.back()) > 1)
            complaints.add(sheet.place, "there are two columns " + column);
        else
            table.use(targets.back());
    }
    const int key = sheet.columnIndex("Key");
    if (key < 0) return complaints.add(sheet.place, "the column Key is missing");

    for (const Sheet::Row& source : sheet.rows) {
        Table::Row row{source.place, std::vector<std::string>(table.type().columns().size())};
        for (std::size_t i = 0; i < targets.size(); ++i)
            if (targets[i] >= 0) row.cells[targets[i]] = source.cells[i];
        // A cell "1010..1012" adds three rows that differ only in their key.
        for (const std::string& each : keysOf(source.cells[key])) {
            row.cells[targets[key]] = each;
            table.add(row, complaints);
        }
    }
}

const Table& Tables::get(std::string_view name) const
{
    const auto found = tables_.find(name);
    if (found != tables_.end()) return found->second;
    // Kept apart from `tables_`, so that asking for a table doesn't make `pack` write it. The game
    // must have a table `name`.
    static std::map<std::string, Table, std::less<>> empty;
    return empty.try_emplace(std::string(name), *ConfigTable::named(name)).first->second;
}

Table& Tables::edit(const std::string& name)
{
    return tables_.try_emplace(name, *ConfigTable::named(name)).first->second;
}

void Tables::pack(Package& package, Complaints& complaints) const
{
    for (const auto& [name, table] : tables_) package.add(table.type().file(), table.pack(complaints));
}

} // namespace packer
