/*
 * Translates style parameters between enum value, table code and icon path, all through one array.
 */
#include "Classes/game/util/items/ParaType.h"

#include <algorithm>
#include <array>

namespace {

struct Row {
    const char *code, *icon;
};

// The order must be that of ParaType, since the place in the array gives the enum value.
constexpr std::array<Row, 10> rows{{
    {"A1", "simple"},
    {"A2", "complex"},
    {"B1", "cool"},
    {"B2", "warm"},
    {"C1", "modest"},
    {"C2", "sexy"},
    {"D1", "cute"},
    {"D2", "mature"},
    {"E1", "casual"},
    {"E2", "formal"},
}};

const Row* rowOf(ParaType type)
{
    // None becomes -1, which wraps to a huge unsigned number, so one comparison rejects it along
    // with values past the end.
    const auto index = static_cast<std::size_t>(type) - 1;
    return index < rows.size() ? &rows[index] : nullptr;
}

auto find(const std::string& code)
{
    return std::ranges::find_if(rows, [&](const Row& row) { return code == row.code; });
}

} // namespace

ParaType stringToParaType(const std::string& code)
{
    const auto row = find(code);
    // "B1" stands at place 2 and gives 3, ParaType::B1.
    return row == rows.end() ? ParaType::A1 : static_cast<ParaType>(row - rows.begin() + 1);
}

std::string paraTypeToString(ParaType type)
{
    const Row* row = rowOf(type);
    return row ? row->code : "A1";
}

bool isParaString(const std::string& code) { return find(code) != rows.end(); }

std::string getParaIconFileByParaType(ParaType type)
{
    const Row* row = rowOf(type);
    return row ? std::string("game/ui/common/icon/common_") + row->icon + ".png" : "";
}
