/*
 * Fills a list of cloned cells bit by bit and shapes how the list moves at its ends. setItems and
 * insertItem only hand records to the cells; changeLoadItems then starts a timer that calls
 * loadItemData on one cell at a time, those nearest to the given index first, and stops when none
 * is left.
 */
#include "gxlib/GXTableScroll.h"

#include <algorithm>
#include <cmath>

namespace gxlib {

bool GXTableScrollItem::init(QzBase* shown)
{
    Node* node = shown->nodeInstance();
    if (!QzListCell::init(shown, node->contentSize())) return false;
    setAnchor(0, 0);
    setCustomizeTouchRect({{}, cellSize}, true);
    node->useAnchor(0, 0);
    node->setPosition(0, 0);
    addChild(node);
    return true;
}

void GXTableScrollItem::loadItemData()
{
    loaded = true;
    // onLoad runs at the first filling only. removeLoadedData just hides the content, so what was
    // built is still there the next time.
    if (!std::exchange(built_, true)) onLoad();
    content->nodeInstance()->setVisible(true);
}

void GXTableScrollItem::removeLoadedData()
{
    loaded = false;
    content->nodeInstance()->setVisible(false);
}

GXTableScroll* GXTableScroll::create(GXScrollType type, const Rect& view, GXTableScrollItem* cellTemplate, int perLine)
{
    return engine::create<GXTableScroll>(type, view, cellTemplate, perLine);
}

void GXTableScroll::setItems(const std::vector<GXItemData*>& records, int selected)
{
    refill(records.size(),
           [&](QzListCell* cell, std::size_t i) { static_cast<GXTableScrollItem*>(cell)->setLoadData(records[i]); });
    setSelectedByIndex(selected);
    // Without a selection, -1 becomes 0 and the filling starts at the first cell.
    changeLoadItems(std::max(selected, 0));
}

GXTableScrollItem* GXTableScroll::insertItem(GXItemData* record, int index)
{
    auto* cell = static_cast<GXTableScrollItem*>(getTemplate()->clone());
    if (!cell) return nullptr;
    cell->setLoadData(record);
    addItem(cell, index);
    changeLoadItems(cell->index);
    return cell;
}

void GXTableScroll::changeLoadItems(int index)
{
    const char* const timer = "tschangeLoadItems";
    const auto loadNext = [this, timer, index](float) {
        if (QzListCell* cell = enterNearest(index, getItemCount()))
            static_cast<GXTableScrollItem*>(cell)->loadItemData();
        else
            unschedule(timer);
    };
    schedule(timer, loadNext, 0);
}

void GXTableScroll::drag(float distance)
{
    constexpr float speed = 2 / 3.f, resistingSpeed = speed / 2;
    const float end = distance > 0 ? farEnd() : 0;
    // What the finger goes before the list reaches its end, and after.
    const float before = std::clamp((end - scrolled()) / speed, std::min(distance, 0.f), std::max(distance, 0.f));
    const float after = distance - before;
    const float reached = scrolled() + before * speed;
    // With scrolled() at 90, farEnd() at 100 and a distance of 30, before and after are 15 each
    // and reached is 100. In a view 600 long the resistance is 15 / 150 = 0.1, so the list goes to
    // 100 + 15 / 3 * 0.9 = 104.5. At a resistance of 1 or more it no longer follows the finger.
    const float resistance = std::abs(reached + after - end) / (viewLength() / 4);
    scrollTo(reached + after * resistingSpeed * std::max(1 - resistance, 0.f));
}

float GXTableScroll::returnStep(float gap) const
{
    const float step = QzCellList::returnStep(gap);
    // Steps under 1 would make the return creep, so the rest of the gap is closed at once.
    return std::abs(step) < 1 ? gap : step;
}

} // namespace gxlib
