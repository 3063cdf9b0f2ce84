/*
 * Searches the drop tables row by row, above all backwards: from an item to the packages that hold
 * it, and from those to a treasure chest.
 */
#include "Classes/game/util/draws/DropConfigHelper.h"

#include "config/tables/Draws.h"
#include "config/tables/Items.h"

#include <algorithm>

std::vector<int> DropConfigHelper::getDropPackagesByGoodsId(int goodsId)
{
    std::vector<int> packages;
    for (const DropTemplate& row : DropTemplate::all())
        if (row.itemID == goodsId) packages.push_back(row.dropID);
    return packages;
}

std::vector<int> DropConfigHelper::getDropTemplateIdByDropId(int dropId)
{
    std::vector<int> rows;
    for (const DropTemplate& row : DropTemplate::all())
        if (row.dropID == dropId) rows.push_back(row.id());
    return rows;
}

int SyntheticDrawConfigHelper::getTreasureChestIdByDropGoodsId(int goodsId)
{
    const auto packages = DropConfigHelper::getDropPackagesByGoodsId(goodsId);
    // The first chest in table order wins, even when several can hold the item. An item that is in
    // no package leaves the list empty, so no chest matches.
    for (const SyntheticDrawTemplate& chest : SyntheticDrawTemplate::all())
        for (const int package : {chest.drop1id, chest.drop2id, chest.drop3id})
            if (std::ranges::find(packages, package) != packages.end()) return chest.id();
    return 0;
}
