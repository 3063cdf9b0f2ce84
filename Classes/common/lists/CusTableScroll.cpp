/*
 * Fills a table row by row around the first row in view. loadAround does the asking for every
 * path: at once after setItems, loadDefItems or a released finger, and with Moving while the list
 * scrolls. It also records activeRow_, against which onScrolled measures the next move.
 */
#include "Classes/common/lists/CusTableScroll.h"

#include <algorithm>
#include <cmath>

CusTableScroll* CusTableScroll::create(CusTableScrollType type, const Rect& view, CusTableScrollItem* cellTemplate,
                                       int perLine)
{
    return engine::create<CusTableScroll>(type, view, cellTemplate, perLine);
}

void CusTableScroll::setItems(const std::vector<CusTableLoadData>& records, int selected)
{
    refill(records.size(),
           [&](QzListCell* cell, std::size_t i) { static_cast<CusTableScrollItem*>(cell)->setLoadData(records[i]); });
    setSelectedByIndex(selected);
    // Row 0 has to be asked last: each call moves activeRow_, and the list stands at its start.
    if (selected > 0) loadDefItems(selected);
    loadDefItems(0);
}

CusTableScrollItem* CusTableScroll::insertItem(const CusTableLoadData& record, int index)
{
    auto* cell = static_cast<CusTableScrollItem*>(getTemplate()->clone());
    if (!cell) return nullptr;
    cell->setLoadData(record);
    addItem(cell, index);
    return cell;
}

void CusTableScroll::askForContent(const std::vector<QzListCell*>& cells, CusTableItemLoadType type)
{
    // A cell that is loaded doesn't mind; while the list moves there is no time for it.
    for (QzListCell* cell : cells)
        if (enter(cell) || type == CusTableItemLoadType::Now) static_cast<CusTableScrollItem*>(cell)->onItemEnter(type);
}

void CusTableScroll::loadDefItems(int index)
{
    loadAround(getRowByIndex(std::max(index, 0)), CusTableItemLoadType::Now);
}

void CusTableScroll::loadAround(int row, CusTableItemLoadType type)
{
    activeRow_ = row;
    askForContent(getItemsByRow(row), type);
    for (int distance = 1; distance <= window(); ++distance) {
        askForContent(getItemsByRow(row - distance), type);
        askForContent(getItemsByRow(row + distance), type);
    }
}

void CusTableScroll::drag(float distance)
{
    // The slowest finger still moves the list.
    const float least = distance == 0 ? 0.f : std::copysign(1.f, distance);
    // A drag of 0.4 becomes 1 and one of -0.4 becomes -1, while 2.5 stays as it is. Zero is kept
    // apart because copysign would turn it into a full step.
    scrollTo(scrolled() + (std::abs(distance) < 1 ? least : distance));
}

void CusTableScroll::onScrolled()
{
    const int row = firstRow();
    if (row < 0 || row == activeRow_) return;
    // Worked out before loadAround, which overwrites activeRow_. With a window of 6, going from
    // row 9 to row 10 gives row 4.
    const int behind = row > activeRow_ ? row - window() : row + window();
    loadAround(row, CusTableItemLoadType::Moving);
    if (row <= window() || row >= getMaxRowCount() - window()) return;
    for (QzListCell* cell : getItemsByRow(behind)) {
        leave(cell);
        static_cast<CusTableScrollItem*>(cell)->onItemLeave();
    }
}

void CusTableScroll::onReleased()
{
    constexpr float pulled = 50;
    // loadDefItems takes the index of a cell, not a row: row 4 with 3 cells in each becomes index
    // 12.
    loadDefItems(activeRow_ * perLine());
    if (endReachedCallback && scrolled() - farEnd() > pulled) endReachedCallback();
}
