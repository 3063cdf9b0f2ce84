#pragma once

#include "config/ItemCount.h"

#include <vector>

// Recipes: items that turn materials and gold into a piece of clothing.
class DesignStudioConfigHelper {
public:
    // A recipe that makes the item; 0 when none does.
    static int getRecipeIdByOutcome(int itemId);
    static bool isRecipeMaterial(int itemId);
    static std::vector<ItemCount> getRecipeDetail(int recipeId);
    static int getRecipeOutcome(int recipeId);
    static int getRecipeGoldCost(int recipeId);

    // What keeps the player from using a recipe: one of these, or else the first material that is short.
    static constexpr int Executable = 0, NoRecipe = 1, NotEnoughGold = 2;
    static int isRecipeExecutable(int recipeId);

    // Whether one recipe stands before another: those in the second list first, then those in the first.
    // Nothing in the game calls this.
    static bool compareRecipe(int one, int other, const std::vector<int>& first, const std::vector<int>& second);
};
