/*
 * Shows long lists of rows whose views are copied from a model only when they are needed. A row
 * has its full size from init on, so the list can lay out and scroll all rows before any view
 * exists. In each frame update finds the rows near the window and calls loadView, which copies the
 * model and lets fillView fill it.
 */
#include "Classes/common/lists/LazyRowList.h"

#include "Classes/common/lists/Scrolling.h"

#include "framework/nodes/QzSprite.h"

namespace {

// Views are built this far outside the list's window.
constexpr float LoadMargin = 400;

} // namespace

// --- a row ---

bool LazyRow::init(QzLayer* model)
{
    if (!model || !MenuItemBase::init()) return false;
    model_ = model;
    useAnchor(0, 0);
    setContentSize(model->contentSize());
    return true;
}

bool LazyRow::loadView()
{
    if (view_) return false;
    view_ = dynamic_cast<QzLayer*>(model_->clone(false, false)->nodeInstance());
    view_->setVisible(true);
    view_->setPosition(0, 0);
    addChild(view_);
    // Comes after view_ is set, since parts() reads it and would find nothing to fill.
    fillView();
    return true;
}

void LazyRow::onPartTap(std::string_view name, std::function<void()> action) const
{
    if (auto* button = parts().sprite(name)) onCellButton(button, std::move(action));
}

void LazyRow::onRowTap(std::function<void(const Touch&)> action)
{
    setCustomizeTouchRect({{}, contentSize()}, true);
    setOnClick([action = std::move(action)](Node*, QzTouchEvent& event) { action(event.touch); });
}

// --- the list ---

bool LazyRowList::init(const std::vector<LazyRow*>& rows, const Rect& view, float spacing)
{
    if (!QzVScrollLayer::init()) return false;
    ObjectList<QzScrollItem> items;
    // Null rows are skipped and take up no index, so later indexes count only the rows that were
    // put in.
    for (LazyRow* row : rows)
        if (row) items.emplace_back(QzScrollItem::create(row, row->contentSize().width, row->contentSize().height));
    initWithItems(std::move(items), view, {.clickable = false, .itemSpacing = spacing});
    scheduleUpdate();
    return true;
}

void LazyRowList::scrollToRow(int index)
{
    // A scroll that is still running would go on changing the position after setY.
    stopActionsByTag(ScrollActionTag);
    setY(getItemScrollPosition(index - 1));
}

void LazyRowList::removeRows(const std::function<bool(const LazyRow*)>& leaves)
{
    ObjectList<QzScrollItem> staying;
    ObjectList<Node> leaving;
    // The rows are sorted first and taken out afterwards, so the indexes hold while the loop runs.
    for (int i = 0; i < getItemCount(); ++i) {
        if (auto* row = rowAt<LazyRow>(i); leaves(row))
            leaving.emplace_back(row);
        else
            staying.emplace_back(getItem(i));
    }
    reorderItems(std::move(staying));
    for (Node* row : leaving) row->removeFromParent();
    refreshScrollContent();
}

void LazyRowList::update(float)
{
    // The window's edges in the rows' own coordinates, with y growing upwards. A window from 0 to
    // 600 and a list at y 200 give 400 and -200.
    const float top = getScrollRect().top() - y(), bottom = getScrollRect().bottom() - y();
    const auto isAbove = [top](const Ref<QzScrollItem>& item) {
        return item->getContentNode()->boundingBox().bottom() > top + LoadMargin;
    };
    LazyRow* neighbour = nullptr;
    bool hasLoaded = false;
    // The binary search relies on rows that are ordered from the top downwards. A neighbour gets
    // its view only in a frame in which no row in view needed one.
    for (auto item = std::ranges::partition_point(getItems(), isAbove); item != getItems().end(); ++item) {
        auto* row = static_cast<LazyRow*>((*item)->getContentNode());
        const Rect place = row->boundingBox();
        if (place.top() < bottom - LoadMargin) break;
        if (place.bottom() < top && place.top() > bottom)
            hasLoaded |= row->loadView();
        else if (!neighbour && !row->hasView())
            neighbour = row;
    }
    if (neighbour && !hasLoaded) neighbour->loadView();
}
