#pragma once

#include "Classes/game/scene/studios/StudioScene.h"

class StoreCategoryMenu;

// Raises a piece to the next one of its chain, as many at once as the player likes and can pay.
class UpgradeScene : public StudioScene {
public:
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::UpgradeScene; }

    // Opens its tab. Nothing happens for a piece without an upgrade; one that isn't listed yet isn't selected.
    void selectUpgradeItem(int itemId);

    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void onEnter() override;

private:
    void initCategoryMenu();
    void initStudioMenu(SideDressType tab, int itemId);
    void select(int itemId);
    void markItem(GoodsItem& cell) override;
    void onItemClick(GoodsItem& cell, bool isOnGetButton) override;
    void refreshCounts() override;

    void wireBench();
    void refershUpgradeItem();
    void setCount(int count);
    int mostUpgrades() const;
    void onCostClick(std::size_t row);
    void onUpgradeClick();

    StoreCategoryMenu* strip_ = nullptr; // child
    int itemId_ = 0, count_ = 1;
};
