#pragma once

#include "Classes/common/scene/CusLoadData.h"
#include "framework/lists/QzCellList.h"

#include <vector>

using CusScrollType = QzScrollType;

class CusScrollLayerItem : public QzListCell {
public:
    CusScrollLayerItem* clone() override = 0;
    virtual void setLoadData(const CusLoadData& data) { loadData = data; }
    // The item comes near the view: it shows its content unless it is loaded. When it is far again, it may drop it.
    virtual void onItemEnter() = 0;
    virtual void onItemLeave() {}

    CusLoadData loadData;
};

// Items of one size in a single line, filled one in each frame, those in view first.
class CusScrollLayer : public QzCellList {
public:
    static CusScrollLayer* create(CusScrollType type, const Rect& view, CusScrollLayerItem* itemTemplate, bool swallow);
    bool init(CusScrollType type, const Rect& view, CusScrollLayerItem* itemTemplate, bool swallow);

    virtual void setItems(const std::vector<CusLoadData>& records);
    // After items were added one by one: begins to fill them.
    void setItemEnd();
    void setScrollToPosByIndex(int index);
    // The item at this point of the screen, or -1.
    int getItemIndex(Vec2 world) const;
    // Off: no touch reaches anything, for as long as the items come in with an animation. Everything else goes on.
    void setScrollEnabled(bool enabled);

protected:
    void drag(float distance) override { scrollTo(scrolled() + distance); }
    float returnStep(float gap) const override { return gap * 0.1f; }
    void onScrolled() override;
    void onReleased() override { loadAround(activeIndex_); }

private:
    void loadAround(int index);
    void setActive(int index);
    void startLoading();
    // Items that are kept loaded on both sides.
    int window() const { return cellsInView(); }

    int activeIndex_ = -1;
};
