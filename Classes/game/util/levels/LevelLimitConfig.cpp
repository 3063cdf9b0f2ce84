/*
 * Collects the rows of the condition table that belong to one level or contest and turns each into
 * a requirement.
 */
#include "Classes/game/util/levels/LevelLimitConfig.h"

#include "config/tables/Levels.h"

namespace {

// Keeps the order of the columns but closes the gaps: "x", "" and "y" give a list of two, so a
// position doesn't tell the column.
template <class... Texts>
std::vector<std::string> filled(const Texts&... texts)
{
    std::vector<std::string> list;
    ((texts.empty() ? void() : list.push_back(texts)), ...);
    return list;
}

} // namespace

std::vector<DressLimitStruct> LevelLimitConfig::getDressLimitByTaskId(int taskId)
{
    std::vector<DressLimitStruct> limits;
    // Goes through the whole table on each call. Without a matching row the list is empty.
    for (const LevelConditionTemplate& row : LevelConditionTemplate::all()) {
        if (row.CompetitionId != taskId) continue;
        limits.push_back({.id = row.id(),
                          .taskId = taskId,
                          .count = row.num,
                          .part = row.part,
                          .styleParameters = filled(row.para1, row.para2),
                          .styleTags = filled(row.tag1, row.tag2, row.tag3),
                          .partTags = filled(row.type1, row.type2),
                          .colors = filled(row.color1, row.color2),
                          .materials = filled(row.Material1, row.Material2),
                          .text = row.limitInfo});
    }
    return limits;
}
