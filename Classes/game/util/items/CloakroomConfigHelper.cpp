/*
 * Counts and lists the player's clothes and other items from the item tables, and orders clothes
 * for display. It keeps no state; ownership and rank are asked for on each call.
 */
#include "Classes/game/util/items/CloakroomConfigHelper.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Items.h"

#include <algorithm>
#include <tuple>

int CloakroomConfigHelper::getTotalItemCountInCloset()
{
    const auto dresses = DressTemplate::all();
    return static_cast<int>(std::ranges::count_if(dresses, [](const DressTemplate& dress) {
        // Placeholders fill a slot without being clothes, so they don't count.
        return !ClothesSet::isPlaceholder(dress.id()) && GameQuestions::get().isItemShown(dress.id());
    }));
}

int CloakroomConfigHelper::getTotalOwnedItemCountInCloset() { return GameQuestions::get().ownedDresses(); }

std::vector<int> CloakroomConfigHelper::getItemListInKnapsack(int itemType)
{
    constexpr int recipes = 131, lastRecipe = 156;
    // Type 131 covers the range from 131 to 156, both included. Another type covers just itself,
    // so 132 gives only items of type 132.
    const int last = itemType == recipes ? lastRecipe : itemType;
    std::vector<int> items;
    for (const ItemTemplate& item : ItemTemplate::all())
        if (item.type >= itemType && item.type <= last && owns(item.id())) items.push_back(item.id());
    return items;
}

bool CloakroomConfigHelper::compareClosetItem(int one, int other, const std::vector<int>& list)
{
    const auto order = [&](int id) {
        // False sorts before true, so items found in the list come first. Their position in the
        // list doesn't matter; within both halves the rank decides.
        return std::tuple(std::ranges::find(list, id) == list.end(), GameQuestions::get().dressRankOrder(id));
    };
    return order(one) < order(other);
}
