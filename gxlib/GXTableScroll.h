#pragma once

#include "framework/lists/QzCellList.h"
#include "gxlib/GXItemData.h"

#include <vector>

using GXScrollType = QzScrollType;

namespace gxlib {

// Its content is a child of the cell and hidden until the list comes to fill it.
class GXTableScrollItem : public QzListCell {
public:
    bool init(QzBase* shown);
    GXTableScrollItem* clone() override = 0;
    // Finds the parts of the content, in each new clone.
    virtual void onClone() = 0;
    // Builds what doesn't change with the data, once.
    virtual void onLoad() = 0;

    virtual void setLoadData(GXItemData* record) { data = record; }
    virtual void loadItemData();
    void removeLoadedData() override;

    Ref<GXItemData> data;

protected:
    // Makes clone() a single line: a cell of this class around a copy of the content.
    template <class Cell>
    Cell* cloneAs() const
    {
        auto* copy = engine::create<Cell>(content->clone(true, true));
        if (copy) copy->onClone();
        return copy;
    }

private:
    bool built_ = false;
};

// A grid of equal cells. All of them are filled, one in each frame, the selected one and its neighbours first. Past an
// end it follows the finger against a growing resistance.
class GXTableScroll : public QzCellList {
public:
    static GXTableScroll* create(GXScrollType type, const Rect& view, GXTableScrollItem* cellTemplate, int perLine = 1);

    // -1 selects none. The list is at its start.
    virtual void setItems(const std::vector<GXItemData*>& records, int selected);
    // At the end without an index.
    GXTableScrollItem* insertItem(GXItemData* record, int index = -1);

protected:
    void drag(float distance) override;
    float returnStep(float gap) const override;

private:
    void changeLoadItems(int index);
};

} // namespace gxlib
