/*
 * Turns the item lists of replies into ItemCount entries and books them on the player's stock.
 * Giving and paying share change(), which sends stamina by its own way and everything else through
 * the item counts. The sign is set here and not by the caller's numbers.
 */
#include "Classes/game/util/state/Rewards.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"

namespace {

void change(int itemId, int by)
{
    if (itemId == ItemId::Stamina)
        ItemDataManager::getInstance()->changeStamina(by, true);
    else if (by != 0)
        ItemDataManager::getInstance()->changeItemCount(itemId, by);
}

} // namespace

std::vector<ItemCount> readItems(const engine::Json* items)
{
    std::vector<ItemCount> named;
    if (!items) return named;
    const bool isList = items->kind() == engine::Json::Kind::Array;
    for (const engine::Json& entry : *items) {
        // In a list, {"item": 10001} without "num" means one piece. In the other form the key is
        // the id and the value the count.
        const ItemCount item = isList ? ItemCount{entry.getInt("item"), bounded::amount(entry.getInt("num", 1))}
                                      : ItemCount{save::idOf(entry), bounded::amount(entry.asInt())};
        // An entry without a positive id and count is dropped, so {"10001": 0} yields nothing.
        if (item.itemId > 0 && item.count > 0) named.push_back(item);
    }
    return named;
}

std::vector<ItemCount> itemsOf(const std::map<int, int>& counts)
{
    std::vector<ItemCount> items;
    for (const auto& [itemId, count] : counts) items.push_back({itemId, count});
    return items;
}

void receiveItems(const std::vector<ItemCount>& items)
{
    // What comes twice at once is no less new.
    std::vector<ItemBase*> firsts;
    for (const auto& [itemId, count] : items) {
        change(itemId, std::max(count, 0));
        ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
        // Looked at right after the change, since a second entry for the same item may clear the
        // mark. The loop below sets it again once all are booked.
        if (item && item->isNewlyActivated) firsts.push_back(item);
    }
    for (ItemBase* item : firsts) item->isNewlyActivated = true;
}

void payItems(const std::vector<ItemCount>& items)
{
    for (const auto& [itemId, count] : items) change(itemId, -std::max(count, 0));
}

std::vector<ItemCount> receiveItems(const engine::Json* items)
{
    // What is returned is the filtered list, so dropped entries aren't reported as received.
    const std::vector<ItemCount> received = readItems(items);
    receiveItems(received);
    return received;
}
