/*
 * Holds the chosen pieces as a plain list of item ids, in which an id stands once for each copy.
 * add() is the one way in and checks both the free slots and the spare copies, so fillFrom()
 * relies on it for both limits.
 */
#include "Classes/game/util/studios/ExchangeSlots.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "config/StudioRules.h"

#include <algorithm>
#include <tuple>

std::vector<int> ExchangeSlots::getItemListByStar(int star)
{
    // Sorted from left to right: pieces that dyeing gives and recipe materials go last, then
    // larger stocks come first, then lower ids. The count is negated for that.
    std::vector<std::tuple<bool, bool, int, int>> ranked;
    for (const DressItem* piece : ItemDataManager::getInstance()->getDressByStar(star, true))
        if (piece->count >= 2)
            ranked.emplace_back(piece->accessMap.contains(ItemBaseAccess::Dyeing),
                                DesignStudioConfigHelper::isRecipeMaterial(piece->id), -piece->count, piece->id);
    std::ranges::sort(ranked);
    std::vector<int> ids;
    for (const auto& [isDyed, isMaterial, fewness, id] : ranked) ids.push_back(id);
    return ids;
}

bool ExchangeSlots::isFull() const { return pieces_.size() == studio_rules::ExchangeSlots; }

int ExchangeSlots::getCurUseCount(int itemId) const
{
    const auto inSlots = static_cast<int>(std::ranges::count(pieces_, itemId));
    // One copy is held back. Owning 4 with 2 in slots leaves 1; owning none would give -1, which
    // becomes 0.
    return std::max(0, owned(itemId) - 1 - inSlots);
}

bool ExchangeSlots::add(int itemId)
{
    if (isFull() || getCurUseCount(itemId) == 0) return false;
    pieces_.push_back(itemId);
    return true;
}

void ExchangeSlots::fillFrom(const std::vector<int>& itemIds)
{
    // The iterator moves on just when add() fails, so one id is put in until its spare copies run
    // out.
    for (auto next = itemIds.begin(); next != itemIds.end() && !isFull();)
        if (!add(*next)) ++next;
}

void ExchangeSlots::takeOut(const std::vector<int>& given)
{
    // One slot is emptied for each given copy: with 5, 5, 7 in slots, giving 5 leaves 5, 7.
    for (const int piece : given)
        if (const auto slot = std::ranges::find(pieces_, piece); slot != pieces_.end()) pieces_.erase(slot);
}

void ExchangeSlots::remove(std::size_t slot)
{
    if (slot < pieces_.size()) pieces_.erase(pieces_.begin() + static_cast<std::ptrdiff_t>(slot));
}
