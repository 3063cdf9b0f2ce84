/*
 * Fills a table with records and loads its cells late. A cell starts as a hidden, empty frame as
 * large as its design, and copies the design into itself at its first load. Each change of
 * position ends in onScrolled, which loads the rows in and around the view.
 */
#include "Classes/game/scene/store/StoreTable.h"

bool StoreCell::init(QzLayer* design)
{
    design_ = design;
    design->setVisible(false);
    auto* frame = engine::create<QzLayer>();
    frame->setContentSize(design->contentSize());
    frame->setVisible(false);
    return GXTableScrollItem::init(frame);
}

void StoreCell::loadItemData()
{
    // Later loads keep the face from the first one.
    if (!face_) face_ = LayoutPart::copy(design_, content->nodeInstance());
    GXTableScrollItem::loadItemData();
}

void StoreTable::setItems(const std::vector<gxlib::GXItemData*>& records, int selected)
{
    const auto choose = [this](Node* node, QzTouchEvent& event) {
        auto* cell = static_cast<StoreCell*>(node);
        if (onChosen && isInView(event) && !cell->selected) onChosen(cell);
    };
    refill(records.size(), [&](QzListCell* cell, std::size_t i) {
        static_cast<StoreCell*>(cell)->setLoadData(records[i]);
        cell->noClickMoveEffect();
        cell->setTouchSwallowsTouches(false);
        cell->setOnClick(choose);
    });
    setSelectedByIndex(selected);
}

void StoreTable::updateItemPos()
{
    GXTableScroll::updateItemPos();
    onScrolled();
}

void StoreTable::onScrolled()
{
    // Guards the division below.
    if (cellLength() <= 0) return;
    // Scrolled by 250 with cells of 100 and three in view, first is 2 and rows 1 to 6 get loaded.
    const int first = static_cast<int>(scrolled() / cellLength());
    for (int row = first - 1; row <= first + cellsInView() + 1; ++row)
        for (QzListCell* cell : getItemsByRow(row))
            if (!cell->loaded) static_cast<StoreCell*>(cell)->loadItemData();
}

int StoreTable::indexOf(int id) const
{
    for (const Ref<QzListCell>& cell : getItems())
        if (static_cast<const StoreCell*>(cell.get())->getItemId() == id) return cell->index;
    return -1;
}
