#pragma once

#include <vector>

// Which items come in which packages.
class DropConfigHelper {
public:
    // Once for each row that holds the item.
    static std::vector<int> getDropPackagesByGoodsId(int goodsId);

    // The rows of a package.
    // Nothing in the game calls this.
    static std::vector<int> getDropTemplateIdByDropId(int dropId);
};

class SyntheticDrawConfigHelper {
public:
    // A treasure chest that can hold the item; 0 when none can.
    static int getTreasureChestIdByDropGoodsId(int goodsId);
};
