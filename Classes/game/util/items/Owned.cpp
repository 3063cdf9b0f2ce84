#include "Classes/game/util/items/Owned.h"

#include "Classes/game/util/items/ItemDataManager.h"

int owned(int itemId) { return ItemDataManager::getInstance()->getItemCountById(itemId); }
