#include "outside/server/Drops.h"

#include "config/tables/Items.h"
#include "config/tables/Levels.h"

namespace outside {

void drawFromGroup(World& world, int group, Items& items)
{
    std::vector<const DropTemplate*> rows;
    for (const DropTemplate& row : DropTemplate::all())
        if (row.dropID == group && row.weight > 0) rows.push_back(&row);
    if (rows.empty()) return;
    const DropTemplate* row = *drawByWeight(world, rows, &DropTemplate::weight);
    items[row->itemID] += row->itemNum;
}

Items presentOf(int level)
{
    const auto& present = LevelRewardTemplate::get(level);
    Items items;
    items[leadingInt(present.Onetime1id)] += present.Onetime1amounts;
    items[leadingInt(present.Onetime2id)] += present.Onetime2amounts;
    items.erase(0);
    return items;
}

} // namespace outside
