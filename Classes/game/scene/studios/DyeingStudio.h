#pragma once

#include "Classes/game/scene/studios/DyeingStudioController.h"
#include "Classes/game/scene/studios/StudioScene.h"

class StoreCategoryMenu;

// Turns a piece into another colour of its group. The grid lists the undyed pieces of one kind.
class DyeingStudio : public StudioScene {
public:
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::DyeingStudio; }

    DyeingStudioController& bench() { return bench_; }
    // A colour stands for its undyed piece, and any other id that isn't listed for the first entry.
    void initStudioMenu(SideDressType kind, int goodsId);
    // Sends the request for the target, whatever is short.
    void dye(bool isFree);

    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void onEntered() override;

    // For guides; null for what isn't there.
    QzBase* getCategoryBtn(const std::string& dressType) const;
    QzBase* getDyeBtn() const;
    QzBase* getMaterialLayer();
    QzBase* getDyeItem(const std::string& itemId) const;
    // Shows the samples that dyeing this colour takes.
    QzBase* createClaimDyeItem(const std::string& goodsId);
    // Its scripted guides (StudioGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

private:
    static constexpr int GuideShoes = 380011, GuideColor = 385001;
    bool isGuided() const;
    void showSamples(int targetId, int sourceId);

    void chooseDress(int dressId);
    void markItem(GoodsItem& cell) override;
    void onItemClick(GoodsItem& cell, bool isOnGetButton) override;
    void refreshCounts() override;
    void onMaterialClick(std::size_t row);
    void onDyeButtonClick();

    DyeingStudioController bench_{*this};
    StoreCategoryMenu* strip_ = nullptr; // children
    TextButton* dyeButton_ = nullptr;
};
