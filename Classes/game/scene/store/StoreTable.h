#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "gxlib/GXTableScroll.h"

#include <functional>

// A cell that costs next to nothing until it is first loaded: only then it gets its face, a copy of its design.
class StoreCell : public gxlib::GXTableScrollItem {
public:
    // The design is a part of a layout; it is hidden.
    bool init(QzLayer* design);
    void onClone() override {}
    void onLoad() override {}
    void loadItemData() override;

    // That of its record, -1 without one.
    int getItemId() const { return data ? data->id : -1; }
    // Without nodes before the first load.
    const LayoutPart& face() const { return face_; }

protected:
    QzLayer* design() const { return design_; }

private:
    Ref<QzLayer> design_;
    LayoutPart face_;
};

// A table of such cells, of any length: those in and near the view are loaded at once, all others when they come near.
class StoreTable : public gxlib::GXTableScroll {
public:
    // Fills a layer of a layout, and is added to it.
    template <class Cell>
    static StoreTable* in(QzLayer* area, QzLayer* design, GXScrollType type, int perLine = 1)
    {
        auto* table =
            engine::create<StoreTable>(type, Rect({}, area->contentSize()), engine::create<Cell>(design), perLine);
        area->addChild(table);
        return table;
    }

    void setItems(const std::vector<gxlib::GXItemData*>& records, int selected) override;
    void updateItemPos() override;

    // The first one with that id, or null.
    template <class Cell = StoreCell>
    Cell* getItemById(int id) const
    {
        return getItem<Cell>(indexOf(id));
    }
    template <class Cell = StoreCell>
    Cell* getSelectedItem() const
    {
        return getItem<Cell>(getSelectedIndex());
    }
    // -1 for none.
    int indexOf(int id) const;
    // Cells reach beyond the view, and take touches there.
    bool isInView(const QzTouchEvent& event) const { return getViewRect().contains(toNode(event.touch.location())); }

    // A tap on a cell in view that isn't the selected one. It is up to this to select it.
    std::function<void(StoreCell*)> onChosen;

protected:
    void onScrolled() override;
};
