/*
 * Encodes rows in the layout that ConfigTable::load() reads. Each added row is appended to one
 * string and counted; bytes() puts the header, the column list and the count in front of it. It
 * changes nothing, so more rows may follow and bytes() may be called again.
 */
#include "config/ConfigTableWriter.h"

#include <charconv>

namespace {

// Highest byte first: 258 in two bytes becomes 1, 2.
void writeNumber(std::string& out, uint32_t number, int size)
{
    for (int shift = 8 * (size - 1); shift >= 0; shift -= 8) out += static_cast<char>(number >> shift);
}

void writeShortString(std::string& out, std::string_view text)
{
    // The length has only two bytes, so the text is cut to what it can tell; otherwise a reader
    // would lose its place.
    text = text.substr(0, 0xffff);
    writeNumber(out, static_cast<uint32_t>(text.size()), 2);
    out += text;
}

struct WriteValue {
    std::string& out;

    void operator()(int value) const { writeNumber(out, static_cast<uint32_t>(value), 4); }
    void operator()(const std::string& value) const { writeShortString(out, value); }
    void operator()(bool value) const { out += value ? '\1' : '\0'; }
    void operator()(float value) const
    {
        char text[32];
        const auto end = std::to_chars(std::begin(text), std::end(text), value).ptr;
        // Zero becomes the empty text, which leadingNumber() reads as 0. Other values get the
        // shortest text that gives the same float again.
        writeShortString(out, value == 0 ? std::string_view() : std::string_view(text, end - text));
    }
};

template <class Number>
std::optional<ConfigValue> parseNumber(const std::string& cell)
{
    Number number = 0;
    const auto end = cell.data() + cell.size();
    const auto [stop, error] = std::from_chars(cell.data(), end, number);
    // The number must fill the cell: "12a" is refused. An empty cell is let through, although
    // from_chars reports an error for it, and stays 0.
    if (!cell.empty() && (error != std::errc() || stop != end)) return std::nullopt;
    return number;
}

std::optional<ConfigValue> parse(const std::string& cell, ConfigType type)
{
    switch (type) {
    case ConfigType::Int:
        return parseNumber<int>(cell);
    case ConfigType::Float:
        return parseNumber<float>(cell);
    case ConfigType::String:
        return cell.size() <= 0xffff ? std::optional<ConfigValue>(cell) : std::nullopt;
    case ConfigType::Bool:
        break;
    }
    if (!cell.empty() && cell != "true" && cell != "false") return std::nullopt;
    return cell == "true";
}

} // namespace

ConfigTableWriter::ConfigTableWriter(std::vector<ConfigColumn> columns) : columns_(std::move(columns)) {}

std::optional<std::string> ConfigTableWriter::addRow(const std::vector<std::string>& cells)
{
    if (cells.size() != columns_.size())
        return std::to_string(cells.size()) + " cells for " + std::to_string(columns_.size()) + " columns";
    // All cells are parsed before one is written, so a refused row leaves no bytes behind.
    std::vector<ConfigValue> values;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const auto value = parse(cells[i], columns_[i].type);
        if (!value)
            return std::string(columns_[i].name) + ": \"" + cells[i].substr(0, 40) + "\" is no " +
                   std::string(nameOf(columns_[i].type));
        values.push_back(*value);
    }
    addRow(values);
    return std::nullopt;
}

// Values are written as they come: they must match the columns in number, order and type, or all
// that follows is misread.
void ConfigTableWriter::addRow(const std::vector<ConfigValue>& values)
{
    for (const auto& value : values) std::visit(WriteValue{rows_}, value);
    ++count_;
}

void ConfigTableWriter::addRecord(const void* record)
{
    for (const auto& column : columns_) std::visit(WriteValue{rows_}, column.valueIn(record));
    ++count_;
}

std::vector<unsigned char> ConfigTableWriter::bytes() const
{
    std::string out;
    writeNumber(out, 0, 4);
    writeShortString(out, marker);
    writeNumber(out, static_cast<uint32_t>(columns_.size()), 2);
    for (const auto& column : columns_) {
        writeShortString(out, column.name);
        writeShortString(out, nameOf(column.type));
    }
    // The count goes before the rows, which is why they are collected apart.
    writeNumber(out, static_cast<uint32_t>(count_), 4);
    out += rows_;
    return {out.begin(), out.end()};
}
