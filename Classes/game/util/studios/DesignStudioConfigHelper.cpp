#include "Classes/game/util/studios/DesignStudioConfigHelper.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Studios.h"

#include <algorithm>
#include <array>
#include <tuple>

namespace {

std::vector<ItemCount> materialsOf(const DesignStudioTemplate& recipe)
{
    return itemsOf(std::array{recipe.m1id, recipe.m2id, recipe.m3id, recipe.m4id},
                   std::array{recipe.m1num, recipe.m2num, recipe.m3num, recipe.m4num});
}

bool contains(const std::vector<int>& list, int id) { return std::ranges::find(list, id) != list.end(); }

} // namespace

int DesignStudioConfigHelper::getRecipeIdByOutcome(int itemId)
{
    const auto recipes = DesignStudioTemplate::all();
    const auto recipe = std::ranges::find(recipes, itemId, &DesignStudioTemplate::outcome);
    return recipe == recipes.end() ? 0 : recipe->id();
}

bool DesignStudioConfigHelper::isRecipeMaterial(int itemId)
{
    return std::ranges::any_of(DesignStudioTemplate::all(), [itemId](const DesignStudioTemplate& recipe) {
        return std::ranges::any_of(materialsOf(recipe), [itemId](ItemCount part) { return part.itemId == itemId; });
    });
}

std::vector<ItemCount> DesignStudioConfigHelper::getRecipeDetail(int recipeId)
{
    return materialsOf(DesignStudioTemplate::get(recipeId));
}

int DesignStudioConfigHelper::getRecipeOutcome(int recipeId) { return DesignStudioTemplate::get(recipeId).outcome; }

int DesignStudioConfigHelper::getRecipeGoldCost(int recipeId) { return DesignStudioTemplate::get(recipeId).cost; }

int DesignStudioConfigHelper::isRecipeExecutable(int recipeId)
{
    const GameQuestions& game = GameQuestions::get();
    if (game.itemCount(recipeId) < 1) return NoRecipe;
    if (getRecipeGoldCost(recipeId) > game.itemCount(ItemId::Gold)) return NotEnoughGold;
    for (const ItemCount& material : getRecipeDetail(recipeId))
        if (game.itemCount(material.itemId) < material.count) return material.itemId;
    return Executable;
}

bool DesignStudioConfigHelper::compareRecipe(int one, int other, const std::vector<int>& first,
                                             const std::vector<int>& second)
{
    const auto order = [&](int id) { return std::tuple(!contains(second, id), !contains(first, id), id); };
    return order(one) < order(other);
}
