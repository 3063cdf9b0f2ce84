/*
 * Lays the cells of a list out in several lanes of uneven length and loads them by their distance
 * from the view. updateItemPos gives each cell a lane through laneFor, keeping the used length of
 * each lane in lanes_ and the cell's place in places_. It then runs the base layout and
 * onScrolled, which asks for content in sight and drops what is far off. contentLength reads
 * lanes_ too, so it is right only after a layout.
 */
#include "Classes/common/lists/CusNonstandardScroll.h"

#include <algorithm>

CusNonstandardScroll* CusNonstandardScroll::create(CusTableScrollType type, const Rect& view,
                                                   CusTableScrollItem* cellTemplate, int columns)
{
    return engine::create<CusNonstandardScroll>(type, view, cellTemplate, columns);
}

bool CusNonstandardScroll::init(CusTableScrollType type, const Rect& view, CusTableScrollItem* cellTemplate,
                                int columns)
{
    // Stored before the base's init, so that any layout started from there knows the lanes. The
    // base gets 1 column because the lanes are handled here.
    columns_ = columns;
    return CusTableScroll::init(type, view, cellTemplate, 1);
}

// The meaning turns with the direction. Vertical: first lies between cells of a lane, second
// between lanes, third is the left indent. Horizontal: first lies between lanes, second along
// them, and third isn't used.
void CusNonstandardScroll::setItemSpace(float first, float second, float third)
{
    firstSpace_ = first;
    secondSpace_ = second;
    thirdSpace_ = third;
    updateItemPos();
}

// Only neighbours are compared. In a horizontal list the cell must fit in without passing the lane before.
std::size_t CusNonstandardScroll::laneFor(const Size& cell) const
{
    // Runs down to lane 1, so the lowest match wins, and lane 0 is the fallback. Vertical lanes of
    // 300, 200 and 100 give lane 1, not the shortest. lanes_ must not be empty, or size() - 1
    // wraps around.
    std::size_t found = 0;
    for (std::size_t lane = lanes_.size() - 1; lane > 0; --lane) {
        const float before = lanes_[lane - 1];
        if (isHorizontal() ? lanes_[lane] + cell.width <= before : lanes_[lane] < before) found = lane;
    }
    return found;
}

void CusNonstandardScroll::updateItemPos()
{
    // At least one lane, even for a column count of 0 or less, as laneFor needs it.
    lanes_.assign(static_cast<std::size_t>(std::max(columns_, 1)), 0);
    places_.clear();
    for (const Ref<QzListCell>& cell : getItems()) {
        const Size& size = cell->cellSize;
        const std::size_t lane = laneFor(size);
        const auto before = static_cast<float>(lane);
        if (isHorizontal()) {
            places_.push_back({lanes_[lane], (size.height + firstSpace_) * before});
            lanes_[lane] += size.width + secondSpace_;
        } else {
            // Places count down from the view's length: with a view of 800, cells 200 high and a
            // space of 10, the second cell of a lane lies at 590.
            places_.push_back({(size.width + secondSpace_) * before + thirdSpace_, viewLength() - lanes_[lane]});
            lanes_[lane] += size.height + firstSpace_;
        }
    }
    QzCellList::updateItemPos();
    onScrolled();
}

// The space after the last cell is counted too: two cells of 200 with spaces of 10 make 420.
float CusNonstandardScroll::contentLength() const { return lanes_.empty() ? 0 : std::ranges::max(lanes_); }

bool CusNonstandardScroll::isFar(const QzListCell* cell) const
{
    // Distance from the view's start. With a view of 800, a cell is far if it starts beyond 1600
    // or ends before -800; cells in between keep their content, which avoids reloading on small
    // moves.
    const float start = (isHorizontal() ? cell->x() : viewLength() - cell->y()) - scrolled();
    const float length = isHorizontal() ? cell->cellSize.width : cell->cellSize.height;
    return start > 2 * viewLength() || start + length < -viewLength();
}

void CusNonstandardScroll::onScrolled()
{
    std::vector<QzListCell*> seen;
    for (const Ref<QzListCell>& cell : getItems()) {
        if (isInScreen(cell)) {
            seen.push_back(cell);
        } else if (cell->loaded && isFar(cell)) {
            leave(cell);
            static_cast<CusTableScrollItem*>(cell.get())->onItemLeave();
        }
    }
    askForContent(seen, CusTableItemLoadType::Moving);
}

// The count is ignored, since the cells in sight decide what is loaded.
void CusNonstandardScroll::loadDefItems(int) { onScrolled(); }
