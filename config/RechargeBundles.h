#pragma once

#include "config/ItemCount.h"
#include "config/tables/Events.h"
#include "config/tables/Purchases.h"

// The slots of the event that counts purchases name rows of RechargeReward in place of items.
inline std::vector<ItemCount> rechargeBundle(int key)
{
    const RechargeReward& row = RechargeReward::get(key);
    std::vector<ItemCount> items{{row.item1ID, row.item1Num},
                                 {row.item2ID, row.item2Num},
                                 {row.item3ID, row.item3Num},
                                 {row.item4ID, row.item4Num},
                                 {row.item5ID, row.item5Num}};
    std::erase_if(items, [](const ItemCount& item) { return item.count <= 0; });
    return items;
}
