/*
 * Keeps a scrolling table in which a cell is only an empty frame until the table reports that it
 * comes near the view. put() makes one model cell, which the table can clone, and show() gives a
 * record to each id, with the id as its key. On entering, a cell copies the pattern and has the
 * callback fill the copy. Lookups by id go through the cells one by one.
 */
#include "Classes/game/scene/tasks/TaskList.h"

#include <memory>
#include <numeric>

namespace {

class Cell : public CusTableScrollItem {
public:
    bool init(QzLayer* pattern, std::shared_ptr<const TaskList::Fill> fill)
    {
        pattern_ = pattern;
        fill_ = std::move(fill);
        return QzListCell::init(nullptr, pattern->contentSize());
    }
    // The clones share one fill function through the pointer, so what it has captured isn't copied
    // for every cell.
    Cell* clone() override { return engine::create<Cell>(pattern_.get(), fill_); }

    void onItemEnter(CusTableItemLoadType) override
    {
        // A cell that enters again keeps its contents and isn't filled twice.
        if (shown) return;
        const TaskPart part = TaskPart::copyOf(pattern_, this);
        shown = part.layer();
        shown->setName(pattern_->name() + "_" + std::to_string(loadData.key));
        shown->useAnchor(0, 0);
        shown->setPosition(0, 0);
        (*fill_)(part, loadData.key);
    }
    void removeLoadedData() override
    {
        // Reset along with the removal, or onItemEnter() would take the cell for filled and leave
        // it empty.
        if (shown) std::exchange(shown, nullptr)->removeFromParent();
    }

    QzLayer* shown = nullptr; // child

private:
    Ref<QzLayer> pattern_;
    std::shared_ptr<const TaskList::Fill> fill_;
};

Cell* find(const TaskList& list, int id)
{
    for (int i = 0; i < list.getItemCount(); ++i)
        if (auto* cell = list.getItem<Cell>(i); cell->loadData.key == id) return cell;
    return nullptr;
}

} // namespace

TaskList* TaskList::put(QzLayer* frame, QzLayer* pattern, const Arrangement& arrangement, Fill fill)
{
    pattern->setVisible(false);
    auto* cell = engine::create<Cell>(pattern, std::make_shared<const Fill>(std::move(fill)));
    auto* list =
        engine::create<TaskList>(arrangement.direction, Rect({}, frame->contentSize()), cell, arrangement.perLine);
    list->setItemSpace(arrangement.lineSpace, arrangement.cellSpace, 0);
    frame->addChild(list);
    return list;
}

void TaskList::show(const std::vector<int>& ids)
{
    std::vector<CusTableLoadData> records(ids.size());
    for (std::size_t i = 0; i < ids.size(); ++i) records[i].key = ids[i];
    setItems(records, -1);
}

void TaskList::showPlaces(std::size_t count)
{
    std::vector<int> places(count);
    std::iota(places.begin(), places.end(), 0);
    show(places);
}

void TaskList::refresh()
{
    for (int i = 0; i < getItemCount(); ++i) {
        auto* cell = getItem<Cell>(i);
        cell->removeLoadedData();
        // Emptied cells have to leave before the loading below can let them enter and be filled
        // again.
        leave(cell);
    }
    // Loading starts at the first cell of the first row in view: row 2 with 3 cells in a line
    // gives index 6. A negative row counts as 0.
    loadDefItems(std::max(firstRow(), 0) * perLine());
}

void TaskList::scrollToId(int id)
{
    // The table scrolls by index, so the id is translated first. An unknown id leaves the list
    // where it is.
    const Cell* cell = find(*this, id);
    if (!cell) return;
    scrollToItemByIndex(cell->index);
    loadDefItems(cell->index);
}

int TaskList::idOnTop() const
{
    for (int i = 0; i < getItemCount(); ++i)
        if (auto* cell = getItem<Cell>(i); isInScreen(cell)) return cell->loadData.key;
    return 0;
}

QzLayer* TaskList::cellOf(int id) const
{
    const Cell* cell = find(*this, id);
    return cell ? cell->shown : nullptr;
}

std::vector<QzLayer*> TaskList::cellsOnScreen() const
{
    std::vector<QzLayer*> cells;
    for (int i = 0; i < getItemCount(); ++i)
        if (auto* cell = getItem<Cell>(i); cell->shown && isInScreen(cell)) cells.push_back(cell->shown);
    return cells;
}
