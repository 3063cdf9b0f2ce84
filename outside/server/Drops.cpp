/*
 * Picks items from the tables: one row of a package by lot, or the two presents that a level gives
 * once.
 */
#include "outside/server/Drops.h"

#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "outside/server/shops/Store.h"

#include <algorithm>

namespace outside {

void drawFromGroup(World& world, int group, Items& items, const Player* her)
{
    std::vector<const DropTemplate*> rows;
    for (const DropTemplate& row : DropTemplate::all())
        if (row.dropID == group && row.weight > 0) rows.push_back(&row);
    // With nobody to ask about, each row fits.
    const auto fits = [her](const DropTemplate* row) { return !her || hasRoomFor(*her, row->itemID, row->itemNum); };
    // If she has room for none of them, the rows all stay and one is drawn regardless.
    if (std::ranges::any_of(rows, fits)) std::erase_if(rows, std::not_fn(fits));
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
    // Both presents may name the same item, and then their amounts add up. Whatever was booked
    // under id 0 is taken out again.
    items.erase(0);
    return items;
}

} // namespace outside
