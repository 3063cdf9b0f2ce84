#pragma once

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"

// The items of the game, of which the player has these.
class Wardrobe {
public:
    explicit Wardrobe(const std::vector<ItemCount>& owned = {})
    {
        ItemDataManager::getInstance()->initConfigData();
        for (const auto& [itemId, count] : owned) ItemDataManager::getInstance()->setItemCountById(itemId, count);
    }
    ~Wardrobe() { ItemDataManager::destroyInstance(); }
};
