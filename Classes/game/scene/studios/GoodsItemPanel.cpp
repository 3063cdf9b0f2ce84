/*
 * Shows a list of item ids as a scrolling grid in which cells exist just for rows that have been
 * entered. A row fills itself through the panel on entering and drops its cells on leaving, so
 * whatever must last, the ids and the selection, is kept in the panel and read again at each
 * filling. The studio's two handlers add its own marks and receive the taps. Pointers to cells are
 * therefore good for the moment and not for keeping.
 */
#include "Classes/game/scene/studios/GoodsItemPanel.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

using namespace studios;

namespace {

constexpr int Columns = 4;
constexpr char Frames[] = "game/ui/common/button/design_studio_item_frame/";

} // namespace

bool GoodsItem::init(QzLayer* pattern, int itemId)
{
    itemId_ = itemId;
    setName("goods_" + std::to_string(itemId));
    // Anchored in the middle, so that bounce() grows to all sides and fill() can place the cell by
    // its centre.
    useAnchor(0.5f, 0.5f);
    setContentSize(pattern->contentSize());
    setCustomizeTouchRect({{}, contentSize()}, true);
    cloneSubNodes(pattern, this, false, true);

    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    PBase::initItemIcon(LayoutPart(this).sprite("item_icon"), item);
    LayoutPart(this).write("item_name_label", shortName(itemId));
    LayoutPart(this).writeOwnText("item_ready_label");
    ItemMarks::showEventBadge(LayoutPart(this).sprite("item_event"), item);
    return true;
}

void GoodsItem::setSelectStatus(bool selected) { showMark("item_selected", selected); }

void GoodsItem::setLockStatus(bool locked)
{
    auto* frame = LayoutPart(this).sprite("item_bg");
    const std::string picture = std::string(Frames) + (locked ? "design_frame002.png" : "design_frame.png");
    // Marks are set again at each refresh, so the texture is loaded only when it differs.
    if (frame->getSpriteFileName() != picture) frame->loadSpriteTexture(picture);
    showMark("item_locked", locked);
    showMark("item_get", locked);
}

void GoodsItem::showMark(std::string_view name, bool visible) { LayoutPart(this).show(name, visible); }

// The test is made in the cell's own coordinates. A hidden button is never hit, so a cell with
// setLockStatus(false) gives false everywhere.
bool GoodsItem::isOnGetButton(Vec2 world) const
{
    const Node* button = findByName("item_get");
    return button && button->isVisible() && button->boundingBox().contains(toNode(world));
}

// Both scales are absolute, so quick taps don't add up and the cell ends at its normal size.
void GoodsItem::bounce() { runAction(act::sequence({act::scaleTo(0.1f, 1.05f), act::scaleTo(0.05f, 1)})); }

// --- the grid ---

class GoodsItemPanel::Row : public CusScrollLayerItem {
public:
    bool init(GoodsItemPanel* panel, Size size)
    {
        panel_ = panel;
        return CusScrollLayerItem::init(nullptr, size);
    }
    // A copy needs the panel as well, as the rows ask it for their cells.
    Row* clone() override { return engine::create<Row>(panel_, cellSize); }

    // May be called more than once, by the list and by getGoodsItemById(); the flag keeps the
    // cells from being added twice.
    void onItemEnter() override
    {
        if (!std::exchange(loaded, true)) panel_->fill(*this);
    }
    // Clearing the flag makes the next entering build the cells anew, with the marks and selection
    // of that time.
    void onItemLeave() override
    {
        loaded = false;
        removeAllChildren();
    }

private:
    GoodsItemPanel* panel_ = nullptr; // which owns it
};

bool GoodsItemPanel::init(Screen* screen, Handlers handlers)
{
    handlers_ = std::move(handlers);
    pattern_ = screen->need<QzLayer>("item_entry_layer");
    auto* area = screen->need<QzLayer>("item_scroll_rect");
    // One list entry is a whole row, four patterns wide.
    const Size rowSize{pattern_->contentSize().width * Columns, pattern_->contentSize().height};
    if (!CusScrollLayer::init(CusScrollType::Vertical, {{}, area->contentSize()}, engine::create<Row>(this, rowSize),
                              true))
        return false;
    setName("goods");
    area->addChild(this);
    return true;
}

void GoodsItemPanel::setGoods(std::vector<int> itemIds)
{
    goods_ = std::move(itemIds);
    // Ids and selection must be settled before setItems(), since a row that is filled reads both.
    selectedId_ = 0;
    // Rounded up: 9 items make (9 + 3) / 4 = 3 rows, 8 make 2, and none make none.
    setItems(std::vector<CusLoadData>((goods_.size() + Columns - 1) / Columns));
}

void GoodsItemPanel::fill(Row& row)
{
    // Row 2 starts at item 8. With 9 items it holds a single cell, and the loop ends at the end of
    // the list.
    const auto first = static_cast<std::size_t>(row.index * Columns);
    const Size size = pattern_->contentSize();
    for (std::size_t column = 0; column < Columns && first + column < goods_.size(); ++column) {
        auto* cell = engine::create<GoodsItem>(pattern_, goods_[first + column]);
        // The centre of the column: with cells 100 wide, column 1 lies at 150.
        cell->setPosition(size.width * (static_cast<float>(column) + 0.5f), size.height / 2);
        cell->setSelectStatus(cell->itemId() == selectedId_);
        cell->noClickMoveEffect();
        // Touches are passed on, so that a drag which starts on a cell can still move the list.
        cell->setTouchSwallowsTouches(false);
        cell->setOnClick([this, cell](Node*, QzTouchEvent& event) {
            handlers_.onClick(*cell, cell->isOnGetButton(event.touch.location()));
        });
        // The cell isn't in its row yet, so a mark handler can't rely on its parent.
        handlers_.mark(*cell);
        row.addChild(cell);
    }
}

int GoodsItemPanel::indexOf(int itemId) const
{
    const auto found = std::ranges::find(goods_, itemId);
    return found == goods_.end() ? -1 : static_cast<int>(found - goods_.begin());
}

GoodsItem* GoodsItemPanel::getGoodsItemById(int itemId)
{
    const int index = indexOf(itemId);
    if (index < 0) return nullptr;
    Row* row = getItem<Row>(index / Columns);
    row->onItemEnter();
    // The cells are a row's only children and were added from left to right, so the position among
    // them is the column: index 6 is child 2 of row 1. The pointer is good until the row leaves or
    // the goods change.
    return dynamic_cast<GoodsItem*>(row->children()[static_cast<std::size_t>(index % Columns)].get());
}

// A row without cells has no children and adds nothing.
std::vector<GoodsItem*> GoodsItemPanel::getAllItems() const
{
    std::vector<GoodsItem*> cells;
    for (const Ref<QzListCell>& row : getItems())
        for (const Ref<Node>& cell : row->children()) cells.push_back(dynamic_cast<GoodsItem*>(cell.get()));
    return cells;
}

void GoodsItemPanel::refreshItems()
{
    for (GoodsItem* cell : getAllItems()) handlers_.mark(*cell);
}

void GoodsItemPanel::setSelectItem(int itemId)
{
    // Kept for rows without cells as well, which look it up when they are filled. The effect below
    // can only play on a cell that exists.
    selectedId_ = has(itemId) ? itemId : 0;
    for (GoodsItem* cell : getAllItems()) {
        cell->setSelectStatus(cell->itemId() == itemId);
        if (cell->itemId() == itemId) PBase::showSelectEffect(LayoutPart(cell).sprite("item_selected"));
    }
}

void GoodsItemPanel::scrollToItem(int itemId)
{
    // Without the test an unlisted item would scroll to the start, since -1 / 4 is 0.
    if (has(itemId)) setScrollToPosByIndex(indexOf(itemId) / Columns);
}

// Counts from the first row and stops at the first one out of view, so it is meant for a list at
// its start. Three rows appear after 0, 0.15 and 0.3 seconds, and dragging is possible again after
// 0.45.
void GoodsItemPanel::playEnterAni()
{
    constexpr float PerRow = 0.15f;
    float delay = 0;
    setScrollEnabled(false);
    for (const Ref<QzListCell>& row : getItems()) {
        if (!isInScreen(row)) break;
        row->setVisible(false);
        row->runAction(act::sequence({act::delay(delay), act::show()}));
        delay += PerRow;
    }
    runActionDelay(delay, [this] { setScrollEnabled(true); });
}
