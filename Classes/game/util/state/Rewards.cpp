#include "Classes/game/util/state/Rewards.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/SaveReply.h"

std::vector<ItemCount> receiveItems(const engine::Json* items)
{
    std::vector<ItemCount> received;
    if (!items) return received;
    const bool isList = items->kind() == engine::Json::Kind::Array;
    for (const engine::Json& entry : *items) {
        const ItemCount item = isList ? ItemCount{entry.getInt("item"), entry.getInt("num", 1)}
                                      : ItemCount{save::idOf(entry), entry.asInt()};
        if (item.itemId <= 0 || item.count <= 0) continue;
        if (item.itemId == ItemId::Stamina)
            ItemDataManager::getInstance()->changeStamina(item.count, true);
        else
            ItemDataManager::getInstance()->changeItemCount(item.itemId, item.count);
        received.push_back(item);
    }
    return received;
}
