/*
 * Keeps the items around the first one in view filled and lets those further off go. New records,
 * a scroll and a released finger all lead to startLoading, whose timer asks one more item in each
 * frame until enterNearest finds none. activeIndex_ is the centre for all of this, so it is set
 * before the timer starts.
 */
#include "Classes/common/lists/CusScrollLayer.h"

#include <algorithm>

CusScrollLayer* CusScrollLayer::create(CusScrollType type, const Rect& view, CusScrollLayerItem* itemTemplate,
                                       bool swallow)
{
    return engine::create<CusScrollLayer>(type, view, itemTemplate, swallow);
}

bool CusScrollLayer::init(CusScrollType type, const Rect& view, CusScrollLayerItem* itemTemplate, bool swallow)
{
    return QzCellList::init(type, view, itemTemplate, 1, swallow);
}

void CusScrollLayer::setItems(const std::vector<CusLoadData>& records)
{
    clear();
    refill(records.size(),
           [&](QzListCell* item, std::size_t i) { static_cast<CusScrollLayerItem*>(item)->setLoadData(records[i]); });
    setItemEnd();
}

void CusScrollLayer::setItemEnd()
{
    // No item has index -1, so setActive(0) can't return early as if item 0 were active already.
    activeIndex_ = -1;
    loadAround(0);
}

// --- filling ---

void CusScrollLayer::setActive(int index)
{
    if (index == activeIndex_) return;
    // Needs the old activeIndex_, so it comes before the assignment. With a window of 3, going
    // from item 4 to item 5 makes item 8 enter.
    const int ahead = index > activeIndex_ ? window() : -window();
    activeIndex_ = index;
    auto* entering = getItem<CusScrollLayerItem>(index + ahead);
    if (entering && enter(entering)) entering->onItemEnter();
    if (index <= window() || index >= getItemCount() - window()) return;
    if (auto* leaving = getItem<CusScrollLayerItem>(index - ahead)) {
        leave(leaving);
        leaving->onItemLeave();
    }
}

void CusScrollLayer::loadAround(int index)
{
    // An item that is loaded doesn't mind being asked again.
    for (int near = index - window(); near <= index + window(); ++near)
        if (QzListCell* item = getItem(near)) leave(item);
    setActive(index);
    startLoading();
}

void CusScrollLayer::startLoading()
{
    const char* const timer = "initItemUpdate";
    // activeIndex_ is read on each run, so a list that has scrolled on in the meantime loads
    // around its new place.
    const auto loadNext = [this, timer](float) {
        if (QzListCell* item = enterNearest(activeIndex_, window()))
            static_cast<CusScrollLayerItem*>(item)->onItemEnter();
        else
            unschedule(timer);
    };
    schedule(timer, loadNext, 0);
}

void CusScrollLayer::onScrolled()
{
    const int first = firstRow();
    if (first < 0 || first == activeIndex_) return;
    setActive(first);
    startLoading();
}

// --- positions and touches ---

void CusScrollLayer::setScrollToPosByIndex(int index)
{
    if (!getItem(index)) return;
    scrollToItemByIndex(index);
    loadAround(index);
}

int CusScrollLayer::getItemIndex(Vec2 world) const
{
    // The point is converted into each item's own space, so the scrolled distance needs no extra
    // sum.
    const auto found = std::ranges::find_if(getItems(), [&](const Ref<QzListCell>& item) {
        return Rect({}, item->cellSize).contains(item->toNode(world));
    });
    return found == getItems().end() ? -1 : (*found)->index;
}

void CusScrollLayer::setScrollEnabled(bool enabled)
{
    if (enabled)
        Input::get().unblockTouches(this);
    else
        Input::get().blockTouches(this);
}
