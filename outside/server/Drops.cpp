#include "outside/server/Drops.h"

#include "config/tables/Items.h"
#include "config/tables/Levels.h"

namespace outside {

void drawFromGroup(World& world, int group, Items& items)
{
    std::vector<const DropTemplate*> rows;
    int weights = 0;
    for (const DropTemplate& row : DropTemplate::all()) {
        if (row.dropID != group || row.weight <= 0) continue;
        rows.push_back(&row);
        weights += row.weight;
    }
    int place = world.draw(weights);
    for (const DropTemplate* row : rows) {
        place -= row->weight;
        if (place >= 0) continue;
        items[row->itemID] += row->itemNum;
        return;
    }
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
