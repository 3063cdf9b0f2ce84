#pragma once

#include "events/dialog/ActivityLayerBase.h"

class TextButton;

// The base of the two pages of a treasure hunt: the chapter with the boxes, the boxes, and new ones. It is the map that
// asks for those; the page follows its events, and covers the area while it waits or has failed.
class TreasureAreaLayer : public ActivityLayerBase {
public:
    void onEnter() override;

protected:
    void initMapFindRefrishLayer();
    void onSwitchLayerClick() override;
    // Brings back the boxes that are still there.
    void uncoverAfterFailure();
    // Otherwise the page says why she needs no more.
    virtual bool needsBoxes() { return true; }

private:
    enum class Cover { None, Waiting, Failed };

    void refreshTreasureLayer();
    void mapFindTreasureCdUpdate();
    void onRefreshClicked();
    void onRefreshFailed(const int* code);
    void setRefreshTipsLayerView(Cover cover);

    TextButton* retryButton_ = nullptr; // a node of the layout, once the area is built
};
