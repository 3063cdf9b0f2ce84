/*
 * Lists the options of each kind and keeps the values that are ticked. The table of kinds serves
 * both: optionsOf learns from it which rows belong to a kind, toggle how many values it takes and
 * which text refuses more. toggle keeps values sorted and drops a kind when its last value goes.
 */
#include "Classes/game/scene/dressup/menu/FilterChoice.h"

#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"

#include <algorithm>
#include <cctype>

namespace {

using enum ItemDataManager::FilterKey;

struct Kind {
    int rows = 0; // its type in the table of options; 0 for options that aren't there
    int most = 1;
    const char* tooMany = nullptr;
};
// Colors, for example, come from rows of type 3, and a fourth one is refused with text 2325.
// Lookups use at(), which throws for a kind that isn't listed here.
const std::map<int, Kind> kinds = {{Parameters, {0, 4, "2311"}}, {Styles, {1, 2, "2312"}},
                                   {Stars, {0, 3, "2324"}},      {Colors, {3, 3, "2325"}},
                                   {Materials, {4, 2, "2329"}},  {FilterChoice::Slots, {}}};

constexpr int Traits = 10, HighestStar = 6;
const std::string icons = "game/ui/common/icon/";

std::string pictureOf(int kind, std::string value)
{
    // The file names are in lower case: a color Red leads to color_icon/red_icon.png.
    std::ranges::transform(value, value.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (kind == Colors) return icons + "color_icon/" + value + "_icon.png";
    return kind == Materials ? icons + "material_icon/" + value + ".png" : "";
}

// Traits are paired as 1 and 2, 3 and 4, up to 9 and 10: 3 gives 4, and 4 gives 3.
std::string oppositeOf(const std::string& trait)
{
    const int type = static_cast<int>(stringToParaType(trait));
    return paraTypeToString(ParaType(type % 2 == 1 ? type + 1 : type - 1));
}

} // namespace

std::vector<FilterChoice::Option> FilterChoice::optionsOf(int kind)
{
    std::vector<Option> options;
    if (kind == Parameters)
        for (int type = 1; type <= Traits; ++type)
            options.push_back({paraTypeToString(ParaType(type)), ItemConfigHelper::paramIndexToName(type),
                               getParaIconFileByParaType(ParaType(type))});
    if (kind == Stars)
        for (int star = 1; star <= HighestStar; ++star)
            options.push_back({std::to_string(star), "", icons + "star_rank_00" + std::to_string(star) + ".png"});
    std::vector<const NewFilterTemplate*> rows;
    for (const NewFilterTemplate& row : NewFilterTemplate::all())
        if (row.FilterType == kinds.at(kind).rows) rows.push_back(&row);
    std::ranges::sort(rows, {}, &NewFilterTemplate::id);
    for (const auto* row : rows) options.push_back({row->TextId, row->TextId, pictureOf(kind, row->TextId)});
    return options;
}

const char* FilterChoice::toggle(int kind, const std::string& value)
{
    std::vector<std::string>& chosen = filter_[kind];
    // Ticking a chosen value again removes it. An emptied kind is erased too, because filter()
    // promises only kinds with a choice.
    if (std::erase(chosen, value) > 0) {
        if (chosen.empty()) filter_.erase(kind);
        return nullptr;
    }
    // Both removals must come before the limit is checked. With four traits chosen, 3 among them,
    // ticking 4 replaces 3 instead of being refused. A slot always finds room after the clearing,
    // so its missing text, which would read as success, is never returned.
    if (kind == Parameters) std::erase(chosen, oppositeOf(value));
    if (kind == Slots) chosen.clear();
    if (std::ssize(chosen) >= kinds.at(kind).most) return kinds.at(kind).tooMany;
    chosen.insert(std::ranges::upper_bound(chosen, value), value);
    return nullptr;
}

bool FilterChoice::has(int kind, const std::string& value) const
{
    return std::ranges::count(engine::valueOr(filter_, kind), value) > 0;
}

int FilterChoice::count(int kind) const { return static_cast<int>(engine::valueOr(filter_, kind).size()); }
