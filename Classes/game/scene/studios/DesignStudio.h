#pragma once

#include "Classes/game/scene/studios/StudioScene.h"

class StoreCategoryMenu;

// Makes clothes from recipes: the recipes of one kind, what the selected one makes, and what that takes.
class DesignStudio : public StudioScene {
public:
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::DesignStudio; }

    // 0 for a kind without recipes.
    int getDisplayRecipeId() const;
    // Sends the request for the selected recipe, whatever is short.
    void make(bool isFree);

    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void onBackButtonClick() override;
    void onEntered() override;

    // For guides; null for what isn't there.
    QzBase* getDesignCategoryBtn(const std::string& dressType) const;
    QzBase* getDesignDressBtn(const std::string& recipeId) const;
    QzBase* getDesignBackBtn() const;
    QzBase* getDesignMakeBtn() const;
    // Its scripted guides (StudioGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

private:
    void initStudioMenu(SideDressType kind, int recipeId);
    void resetStudioMenuItemNewTag();
    void markItem(GoodsItem& cell) override;
    void onItemClick(GoodsItem& cell, bool isOnGetButton) override;
    void refreshCounts() override;
    void countReadyRecipes();

    const RecipeItem* selectedRecipe() const;
    void showSelection();
    void initOutcomeLayer(const RecipeItem& recipe);
    void initRecipeLayer(const RecipeItem& recipe);
    void onMakeButtonClick();

    StoreCategoryMenu* strip_ = nullptr; // children
    TextButton* makeButton_ = nullptr;
    int lastMadeItemId_ = 0;
};
