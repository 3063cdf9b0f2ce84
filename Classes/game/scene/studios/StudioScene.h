#pragma once

#include "Classes/common/scene/PBase.h"

class GoodsItem;
class GoodsItemPanel;
enum class SideDressType : int;

// What the four studios have in common: the title, a workbench that hangs from the upper edge of the screen ("studio"),
// and a grid of items that takes the room below it.
class StudioScene : public PBase {
public:
    GoodsItemPanel* grid() const { return grid_; }

    void onEnter() override;
    void onLeave() override;
    void onTopDisplayUpdated(int itemId) override;

protected:
    // Guides know the scene by that name; null for one that has no guide.
    bool initStudio(const std::string& layout, const char* guideName);

    virtual void markItem(GoodsItem& cell) = 0;
    virtual void onItemClick(GoodsItem& cell, bool isOnGetButton) = 0;
    // What the player owns has changed while the studio was on stage.
    virtual void refreshCounts() = 0;

    static SideDressType kindOf(int pieceId);
    // The popup of a piece that was just made.
    void showNewPiece(int itemId);
    // Hands samples to the player, for a guide: a popup, then the items one by one. Gives the popup's button.
    QzBase* offerSamples(const std::vector<ItemCount>& items, std::function<void()> onTaken);

private:
    void adaptOnResolution();

    GoodsItemPanel* grid_ = nullptr; // child
    const char* guideName_ = nullptr;
};
