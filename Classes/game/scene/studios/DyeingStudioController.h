#pragma once

#include <vector>

class ColorBlockNode;
class Screen;

// The workbench of the dyeing studio: the colours of the chosen piece as swatches, the selected one as it will look
// (the target), and what dyeing takes: materials, and a piece in another colour (the source).
class DyeingStudioController {
public:
    explicit DyeingStudioController(Screen& screen) : screen_(screen) {}

    // The undyed piece; 0 empties the bench.
    void setViewByGoodsId(int dressId);
    // As a tap on its swatch. Nothing happens without one that is on show.
    void chooseColor(int goodsId);
    void setSource(int itemId);
    // 0 while the bench is empty.
    int targetId() const { return targetId_; }
    int sourceId() const { return sourceId_; }

    // What the player owns has changed. When the last other colour is gone there is nothing to dye back, and the first
    // one becomes the target again.
    void refreshCounts();

    // For guides: the counts as they would be with their samples.
    void setGuideOriginalMaterialLabelView(int itemId);
    void setGuideMaterialLayerViewByGoodsId(int goodsId);

private:
    void setColorBlockView();
    ColorBlockNode* getColorBlockNodeByGoodsId(int goodsId) const;
    void setTarget(int goodsId);
    void showCounts();
    void setAttributeView();
    void showMaterials(int goodsId, bool withSamples);
    int mostOwnedColor() const;

    Screen& screen_;
    std::vector<ColorBlockNode*> swatches_; // children of the layout
    int dressId_ = 0, targetId_ = 0, sourceId_ = 0;
};
