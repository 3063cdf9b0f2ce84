/*
 * Answers questions about design recipes from the config table and from what the player owns.
 * Lookups by outcome or material go through an index built over the recipe table, while cost,
 * outcome and materials are read from the recipe's own row. isRecipeExecutable() combines these
 * with the player's stock.
 */
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/ConfigIndex.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"
#include "engine/core/Lookup.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

namespace {

struct RecipeIndex {
    std::unordered_map<int, int> byOutcome;
    std::unordered_set<int> materials;

    void add(const DesignStudioTemplate& recipe)
    {
        // emplace() keeps the first entry, so when two recipes make the same item the earlier one
        // added is found.
        byOutcome.emplace(recipe.outcome, recipe.id());
        for (const ItemCount& material : studio_rules::materialsOf(recipe)) materials.insert(material.itemId);
    }
};
const RecipeIndex& recipes() { return indexOf<DesignStudioTemplate, RecipeIndex>(); }

bool contains(const std::vector<int>& list, int id) { return std::ranges::find(list, id) != list.end(); }

} // namespace

int DesignStudioConfigHelper::getRecipeIdByOutcome(int itemId) { return engine::valueOr(recipes().byOutcome, itemId); }

bool DesignStudioConfigHelper::isRecipeMaterial(int itemId) { return recipes().materials.contains(itemId); }

std::vector<ItemCount> DesignStudioConfigHelper::getRecipeDetail(int recipeId)
{
    return studio_rules::materialsOf(DesignStudioTemplate::get(recipeId));
}

int DesignStudioConfigHelper::getRecipeOutcome(int recipeId) { return DesignStudioTemplate::get(recipeId).outcome; }

int DesignStudioConfigHelper::getRecipeGoldCost(int recipeId) { return DesignStudioTemplate::get(recipeId).cost; }

// The checks run in the order recipe, gold, materials, and the first that fails decides the
// answer. Material ids share the return value with the constants 0 to 2, so no material may have
// such an id.
int DesignStudioConfigHelper::isRecipeExecutable(int recipeId)
{
    if (!owns(recipeId)) return NoRecipe;
    if (getRecipeGoldCost(recipeId) > owned(ItemId::Gold)) return NotEnoughGold;
    for (const ItemCount& material : getRecipeDetail(recipeId))
        if (owned(material.itemId) < material.count) return material.itemId;
    return Executable;
}

bool DesignStudioConfigHelper::compareRecipe(int one, int other, const std::vector<int>& first,
                                             const std::vector<int>& second)
{
    // False sorts before true, hence the negations. With 5 in the first list and 9 in the second,
    // the recipes 3, 5 and 9 stand as 9, 5, 3. The id breaks ties, which keeps this a strict order
    // fit for sorting.
    const auto order = [&](int id) { return std::tuple(!contains(second, id), !contains(first, id), id); };
    return order(one) < order(other);
}
