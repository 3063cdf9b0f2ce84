#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>

class QzSprite;

// A row of equal dots, one for each page, with a mark over that of the present page. Placed by its middle; takes no
// touches.
class QzTrackBar : public QzLayer {
public:
    static QzTrackBar* create();
    bool init();

    void setSpriteFile(const std::string& normalFile, const std::string& selectedFile, float scale, float spacing);
    // Counts below 1 are ignored.
    void setCount(int count);
    // Indices outside the row are ignored.
    void setSelectIndex(int index);
    int getSelectedIndex() const { return selectedIndex_; }
    void recreateSprites();
    QzBase* clone(bool withTouch, bool cloneOthers) override;

    // Nothing in the game calls this.
    int getCount() const { return count_; }

private:
    std::string normalFile_, selectedFile_;
    float scale_ = 1, spacing_ = 0;
    int count_ = 0, selectedIndex_ = -1;
    Ref<QzSprite> mark_;
};
