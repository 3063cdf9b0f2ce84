/*
 * Shows a list of items of any length through a small, fixed set of entries. Each scroll works out
 * which indexes are near the view, moves the entries there and gives a new item only to those
 * whose item differs, while a refresh fills them all again. An entry keeps just the id of its item
 * and leaves the drawing to the show of its subclass.
 */
#include "Classes/game/scene/wardrobe/ItemGrid.h"

#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/ItemDataManager.h"

#include <algorithm>

// --- an entry ---

bool ItemGridEntry::init(QzLayer* design, ItemTap onTap)
{
    if (!QzListCell::init(design, design->contentSize())) return false;
    design_ = design;
    onTap_ = std::move(onTap);
    face_ = LayoutPart::copy(design, this);
    setVisible(false);
    noClickMoveEffect();
    setTouchSwallowsTouches(false);
    setCustomizeTouchRect({{}, cellSize}, true);
    setOnClick([this](Node*, QzTouchEvent&) { onTap_(itemId_); });
    keepTouchesInView(this);
    return true;
}

void ItemGridEntry::keepTouchesInView(QzBase* node)
{
    // The grid is looked up at each touch as the parent of the entry's parent. An entry that is
    // not in a grid takes no touches.
    node->setOnTouchAble([this](Node*, QzTouchEvent& event) {
        const auto* grid = parent() ? dynamic_cast<const ItemGrid*>(parent()->parent()) : nullptr;
        return grid && grid->getViewRect().contains(grid->toNode(event.touch.location()));
    });
}

void ItemGridEntry::setItem(const ItemBase* item)
{
    // Set before show is called, since a subclass may ask for itemId() while it draws.
    itemId_ = item ? item->id : 0;
    setName("entry_" + std::to_string(itemId_));
    setVisible(item);
    if (item) show(*item);
}

// --- the grid ---

bool ItemGrid::init(Node* area, ItemGridEntry* entryTemplate, int columns)
{
    if (!QzCellList::init(QzScrollType::Vertical, {{}, area->contentSize()}, entryTemplate, columns)) return false;
    for (int i = 0; i < (cellsInView() + 1) * columns; ++i) addItem(entryTemplate->clone());
    area->addChild(this);
    return true;
}

void ItemGrid::setItems(std::vector<int> itemIds, int firstItemId)
{
    itemIds_ = std::move(itemIds);
    const auto first = std::ranges::find(itemIds_, firstItemId);
    // An item that is not in the list leaves the grid at its first row.
    const int row = first == itemIds_.end() ? 0 : getRowByIndex(static_cast<int>(first - itemIds_.begin()));
    refill(getItems().size(), [](QzListCell*, std::size_t) {}); // ends a glide
    // Not beyond the far end, even if the item is in one of the last rows.
    scrollTo(std::min(static_cast<float>(row) * cellLength(), farEnd()));
    refresh();
}

float ItemGrid::contentLength() const
{
    // Rounded up to whole rows: 10 items at 3 to a row give (10 + 2) / 3 = 4.
    return static_cast<float>((std::ssize(itemIds_) + perLine() - 1) / perLine()) * cellLength();
}

void ItemGrid::refresh() { fillEntries(true); }

void ItemGrid::onScrolled() { fillEntries(false); }

void ItemGrid::fillEntries(bool all)
{
    constexpr int IconsKept = 100;
    const int first = std::max(static_cast<int>(scrolled() / cellLength()), 0) * perLine();
    for (int index = first; index < first + getItemCount(); ++index) {
        // The remainder ties an index to the same entry for as long as it is in range. With 15
        // entries in 3 columns, scrolling down by a row makes the range 3 to 17: entries 0 to 2
        // take indexes 15 to 17, and the others stay as they are.
        auto* entry = getItem<ItemGridEntry>(index % getItemCount());
        // Past the end of the list the id is 0, which is also the id of an entry without an item.
        const int itemId = index < std::ssize(itemIds_) ? itemIds_[static_cast<std::size_t>(index)] : 0;
        entry->setPosition(placeOf(index));
        if (!all && entry->itemId() == itemId) continue;
        entry->setItem(ItemDataManager::getInstance()->getItemById(itemId));
        ++fills_;
    }
    if (fills_ < IconsKept) return;
    fills_ = 0;
    CustomTextureManager::getInstance()->removeUnusedTextures();
}
