/*
 * Scrolls a strip of cells by a single number, scrolled_, which counts forwards from the start and
 * which scrollTo() turns into the position of the node that holds the cells. A touch feeds both
 * drag(), which derived lists define, and the easing; after release a timer runs nextFrame(),
 * which glides on and then brings the list back between 0 and farEnd(). Whatever adds, removes or
 * reorders cells has to end in updateItemPos(), which renumbers and places them and starts the
 * return if the list is out of bounds.
 */
#include "framework/lists/QzCellList.h"

#include "framework/bridge/QzUtils.h"

#include <algorithm>
#include <cmath>

namespace {

const char* const scrollTimer = "scroll";

} // namespace

bool QzListCell::init(QzBase* shown, Size size)
{
    content = shown;
    // Keeps the content's node alive, since the content pointer itself owns nothing.
    heldContent_ = shown ? shown->nodeInstance() : nullptr;
    cellSize = size;
    loaded = false;
    setContentSize(size);
    setIgnoresAnchor(false);
    return true;
}

// Leaves out what can't be seen, with a cell to spare for what sticks out.
class QzCellList::Cells : public QzLayer {
protected:
    void visitChildren(Renderer& renderer, const Transform& toWorld, bool moved, bool behind) override
    {
        const auto* list = static_cast<const QzCellList*>(parent());
        for (const Ref<Node>& cell : children()) {
            // Each call draws one side only: cells with a z order below 0 when "behind" is set,
            // the others when it isn't.
            if ((cell->zOrder() < 0) != behind) continue;
            // A cell that is left out doesn't get the "moved" flag of this pass, so it is marked
            // to catch up when it is next drawn.
            if (list->isNear(cell, 1))
                cell->visit(renderer, toWorld, moved);
            else
                cell->markMoved();
        }
    }
};

bool QzCellList::init(QzScrollType type, const Rect& view, QzListCell* cellTemplate, int perLine, bool swallowsTouches)
{
    horizontal_ = type == QzScrollType::Horizontal;
    template_ = cellTemplate;
    if (cellTemplate) cellSize_ = cellTemplate->cellSize;
    // At least 1, because rows and columns are found by dividing by it.
    perLine_ = horizontal_ ? 1 : std::max(perLine, 1);
    // Has to exist before setRect(), which ends in scrollTo() and moves this node.
    cells_ = create<Cells>();
    cells_->setContentSize({});
    addChild(cells_);
    useAnchor(0, 0);
    setRect(view);

    touches_ = Ref<TouchListener>::adopt(new TouchListener);
    touches_->swallows = swallowsTouches;
    touches_->began = [this](const Touch& touch) { return touchBegan(touch); };
    touches_->moved = [this](const Touch& touch) { touchMoved(touch); };
    touches_->ended = touches_->cancelled = [this](const Touch& touch) { touchEnded(touch); };
    Input::get().add(touches_, this);
    return true;
}

void QzCellList::setRect(const Rect& view)
{
    view_ = view;
    setCustomizeTouchRect(view, true);
    setClipArea(view);
    setContentSize(view.size());
    scrolled_ = 0;
    updateItemPos();
}

void QzCellList::setItemSpace(float rows, float columns, float start)
{
    rowSpace_ = rows;
    columnSpace_ = columns;
    startSpace_ = start;
    updateItemPos();
}

void QzCellList::setDragEnabled(bool on) { touches_->enabled = on; }

// --- cells ---

QzListCell* QzCellList::getItem(int index) const
{
    return index >= 0 && index < getItemCount() ? items_[static_cast<std::size_t>(index)].get() : nullptr;
}

void QzCellList::insert(QzListCell* cell, std::size_t index)
{
    // The anchor fits placeOf(): upper left corner in a vertical list, lower left in a horizontal
    // one. Indexes and places are left to the caller's updateItemPos().
    cell->useAnchor(0, horizontal_ ? 0.f : 1.f);
    cells_->addChild(cell);
    items_.insert(items_.begin() + static_cast<std::ptrdiff_t>(index), cell);
}

bool QzCellList::deleteItem(int index)
{
    // The reference keeps the cell alive after the list and the parent have let go of it.
    const Ref<QzListCell> cell = getItem(index);
    if (!cell) return false;
    items_.erase(items_.begin() + index);
    if (selected_ == cell) selected_ = nullptr;
    cell->removeFromParent();
    return true;
}

void QzCellList::addItem(QzListCell* cell, int index)
{
    if (!cell) return;
    // Any index outside the list, such as the default -1, appends.
    insert(cell, index >= 0 && index < getItemCount() ? static_cast<std::size_t>(index) : items_.size());
    updateItemPos();
}

void QzCellList::removeItem(int index)
{
    if (deleteItem(index)) updateItemPos();
}

void QzCellList::removeAllItems()
{
    scrolled_ = 0;
    // Ends when the list is empty, as deleteItem(-1) then gives false.
    while (deleteItem(getItemCount() - 1)) {
    }
    updateItemPos();
}

void QzCellList::sortItem(const std::function<bool(const QzListCell*, const QzListCell*)>& comesBefore)
{
    // Cells that compare equal keep their order. The selection is a pointer, so it stays with its
    // cell.
    std::ranges::stable_sort(items_, [&](const auto& one, const auto& other) { return comesBefore(one, other); });
    updateItemPos();
}

void QzCellList::refill(std::size_t count, const std::function<void(QzListCell*, std::size_t)>& setData)
{
    setSelectedByIndex(-1);
    easing_.stopMoving();
    scrolled_ = 0;
    while (items_.size() > count) deleteItem(getItemCount() - 1);
    for (std::size_t i = 0; i < count; ++i) {
        // A used cell forgets its old content and counts as not entered before it gets new data,
        // so that enter() accepts it again. Cells beyond the existing ones need a template to
        // clone.
        if (i < items_.size()) {
            items_[i]->removeLoadedData();
            leave(items_[i]);
            setData(items_[i], i);
        } else if (QzListCell* cell = template_->clone()) {
            setData(cell, i);
            insert(cell, i);
        }
    }
    updateItemPos();
}

std::vector<QzListCell*> QzCellList::getItemsByRow(int row) const
{
    std::vector<QzListCell*> cells;
    // The last row may be short: with 3 to a row and 8 cells, row 2 looks at 6, 7 and 8 and gives
    // two cells.
    for (int column = 0; column < perLine_; ++column)
        if (QzListCell* cell = getItem(row * perLine_ + column)) cells.push_back(cell);
    return cells;
}

void QzCellList::setSelectedByIndex(int index)
{
    QzListCell* next = getItem(index);
    if (next == selected_ || index >= getItemCount()) return;
    // selected_ changes before either cell is told, so code in setIsSelected() already sees the
    // new selection.
    if (QzListCell* former = std::exchange(selected_, next)) former->setIsSelected(false);
    if (next) next->setIsSelected(true);
}

QzListCell* QzCellList::enterNearest(int index, int reach)
{
    // Searches outwards and enters one cell per call: index 5 with reach 2 tries 5, 4, 6, 3, 7.
    for (int distance = 0; distance <= reach; ++distance)
        for (const int near : {index - distance, index + distance})
            if (QzListCell* cell = getItem(near); cell && enter(cell)) return cell;
    return nullptr;
}

// --- positions ---

Vec2 QzCellList::placeOf(int index) const
{
    const float start = cellLength() + rowSpace_;
    const auto row = static_cast<float>(getRowByIndex(index)), column = static_cast<float>(getColByIndex(index));
    if (horizontal_) return {start * row + startSpace_, 0};
    // The y axis points up, so rows count down from the top of the view. With a view of 300, cells
    // of 100, a gap of 10 and 5 before the first, row 2 stands at 300 - 220 - 5 = 75.
    return {(cellSize_.width + columnSpace_) * column, view_.height - start * row - startSpace_};
}

float QzCellList::contentLength() const
{
    if (items_.empty()) return 0;
    // No gap follows the last row: three rows of 100 with gaps of 10 and 5 in front take 330 - 10
    // + 5 = 325.
    return (cellLength() + rowSpace_) * static_cast<float>(getMaxRowCount()) - rowSpace_ + startSpace_;
}

// Whole, so that the list can rest exactly on it, and 0 when everything fits. A length of 325 in a
// view of 300 gives 25.
float QzCellList::farEnd() const { return std::max(std::floor(contentLength() - viewLength()), 0.f); }

int QzCellList::cellsInView() const
{
    // Gaps don't count: a view of 300 with cells of 120 gives 3. The check avoids dividing by 0
    // without a cell size.
    return cellLength() > 0 ? static_cast<int>(std::ceil(viewLength() / cellLength())) : 0;
}

int QzCellList::firstRow() const
{
    // Rounds up to the first row that starts at or after the view's start. With cells of 100, a
    // gap of 10 and 5 in front, 130 gives row 2, which starts 95 into the view; at 120 it would
    // start at 105, a full cell or more away, so the result is -1.
    const float row = std::max(std::ceil((scrolled_ - startSpace_) / (cellLength() + rowSpace_)), 0.f);
    const float start = row * (cellLength() + rowSpace_) + startSpace_ - scrolled_;
    return row < static_cast<float>(getMaxRowCount()) && start < cellLength() ? static_cast<int>(row) : -1;
}

void QzCellList::updateItemPos()
{
    for (int i = 0; const Ref<QzListCell>& cell : items_) {
        cell->index = i;
        cell->setContentSize(cell->cellSize);
        cell->setPosition(placeOf(i++));
    }
    scrollTo(scrolled_);
    // A list under a finger is left alone, as touchEnded() starts the return itself.
    if (isOverSize() && !held_) startMoving(); // the end came nearer
}

float QzCellList::getOffset() const
{
    // Only the shown position is cut to whole units; scrolled_ keeps its fraction, so slow moves
    // still add up. Subtracting from 0 avoids a negative zero.
    const float whole = std::trunc(scrolled_);
    return horizontal_ ? 0 - whole : whole;
}

void QzCellList::scrollTo(float scrolled)
{
    scrolled_ = scrolled;
    cells_->setPosition(view_.origin() + (horizontal_ ? Vec2{getOffset(), 0} : Vec2{0, getOffset()}));
    if (prevIndicator) prevIndicator->setVisible(isInTop());
    if (nextIndicator) nextIndicator->setVisible(isInBotton());
}

void QzCellList::scrollToItemByIndex(int index)
{
    if (!getItem(index)) return;
    easing_.stopMoving();
    const float start = startOf(placeOf(index));
    // The first row goes to 0 rather than to its own start, so the room before it is seen too.
    scrollTo(start <= startSpace_ ? 0 : std::min(start, farEnd()));
    onScrolled();
}

Vec2 QzCellList::getItemPos(int index) const { return placeOf(index) + cells_->position(); }

bool QzCellList::isNear(const Node* cell, float spare) const
{
    const float length = horizontal_ ? cell->contentSize().width : cell->contentSize().height;
    const float start = startOf(cell->position()) - scrolled_;
    // The spare counts in cell lengths on both sides. With a view of 300 and cells of 100, a spare
    // of 1 accepts starts between -200 and 400, a spare of 0 those between -100 and 300.
    return start - spare * length < viewLength() && start + (1 + spare) * length > 0;
}

bool QzCellList::isInScreen(const QzListCell* cell) const { return isNear(cell, 0); }

// --- moving ---

float QzCellList::along(const Touch& touch) const
{
    // Measured in the list, not in the moving strip, so scrolling doesn't change the reading. The
    // sign makes a finger going left count as forwards.
    const Vec2 point = toNode(touch.location());
    return horizontal_ ? -point.x : point.y;
}

bool QzCellList::touchBegan(const Touch& touch)
{
    if (!isEnabled() || !QzUtils::isVisibleInParent(this)) return false;
    const bool inside = view_.contains(toNode(touch.location()));
    if (inside) {
        // Neither glide nor return may move the list while a finger holds it.
        unschedule(scrollTimer);
        held_ = true;
        lastTouch_ = along(touch);
        easing_.onTouchBegan(lastTouch_);
    } else if (easing_.isMoving()) {
        endGesture(); // a touch anywhere stops a gliding list
    }
    return inside;
}

void QzCellList::touchMoved(const Touch& touch)
{
    const float position = along(touch);
    // Passes on only the way since the last event: 100 and then 112 gives 12.
    drag(position - std::exchange(lastTouch_, position));
    easing_.onTouchMoved(position);
    onScrolled();
    if (moveCallback) moveCallback();
}

void QzCellList::touchEnded(const Touch& touch)
{
    held_ = false;
    easing_.onTouchEnded(along(touch));
    startMoving();
    // Without a glide, or already out of bounds, the gesture ends here; otherwise nextFrame() ends
    // it later. The timer started above runs on either way and does the return.
    if (!easing_.isMoving() || isOverSize()) endGesture();
}

void QzCellList::endGesture()
{
    easing_.stopMoving();
    onReleased();
}

void QzCellList::startMoving()
{
    schedule(
        scrollTimer, [this](float) { nextFrame(); }, 0);
}

// Glides on first, then eases back into its bounds.
void QzCellList::nextFrame()
{
    if (easing_.isMoving()) {
        if (const auto distance = easing_.step()) drag(*distance);
        if (!easing_.isMoving() || isOverSize()) endGesture();
    } else {
        // Negative beyond the far end, positive before the start, 0 within bounds, where the timer
        // stops without another callback.
        const float gap = std::clamp(scrolled_, 0.f, farEnd()) - scrolled_;
        if (gap == 0) return unschedule(scrollTimer);
        // Cutting towards 0 closes the last fraction at both ends. With the end at 25 and the
        // default step, 40 goes to 37 and then 34, and 26 goes to 25.8, cut to 25; at the start,
        // -1 becomes -0.8 and then 0.
        scrollTo(std::trunc(scrolled_ + returnStep(gap)));
    }
    onScrolled();
    if (moveCallback) moveCallback();
}
