/*
 * Puts scrolling lists, cells and rich text into nodes of a layout. The builders collect rows as
 * scroll items, make a list the size of the area and hand it to replaceContent, which removes what
 * an earlier call put there. Lists with an arrow go on to pointOnwards, which checks the scroll
 * position in every frame.
 */
#include "Classes/common/lists/Scrolling.h"

#include "Classes/common/widgets/Arrows.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/menu/MenuItemBase.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Texts.h"
#include "framework/lists/QzScrollLayer.h"

namespace {

constexpr char ContentName[] = "scrolling content";
constexpr float NearEnd = 10;

void replaceContent(Node* area, Node* content)
{
    // The name is how a later call recognises its predecessor, so whatever these functions place
    // has to carry it. Other children of the area stay.
    if (Node* former = area->childByName(ContentName)) former->removeFromParent();
    content->setName(ContentName);
    area->addChild(content);
}

// The row is returned empty and its size is fixed here, so the caller has to know the height
// before adding content.
QzLayer* addRow(ObjectList<QzScrollItem>& rows, Size size)
{
    auto* row = create<QzLayer>();
    row->useAnchor(0, 0);
    row->setContentSize(size);
    rows.push_back(QzScrollItem::create(row, size.width, size.height));
    return row;
}

QzScrollLayer* putList(Node* area, ObjectList<QzScrollItem> rows, const QzScrollLayer::ListOptions& options,
                       Node* arrow, float slack)
{
    QzScrollLayer* list = QzScrollLayer::create(false);
    list->initWithItems(std::move(rows), Rect({}, area->contentSize()), options);
    list->setScrollFirstLastSpace(0, options.startOffset);
    replaceContent(area, list);
    if (arrow) pointOnwards(list, arrow, slack);
    return list;
}

CusTomRichText* textFor(const QzLayer* place, const std::string& markup, RichTextAlign align)
{
    const UILabelTemplate& style = UILabelTemplate::get(UILabelHelper::getLabelFontId(place));
    CusTomRichText* text = CusTomRichText::create(place->contentSize().width, 0, align);
    text->setString(markup, style.font, style.fontSize, TextHelper::convertStringToColor4B(style.fontColor));
    text->useAnchor(0, 0);
    return text;
}

} // namespace

void pointOnwards(QzScrollLayer* list, Node* arrow, float slack)
{
    const auto showArrow = [list, arrow, slack](float) {
        // With a range of 300 and a slack of 10, the arrow shows until 290 have passed. If the
        // slack exceeds the range, the limit is 0 and the arrow shows only at the very start. A
        // range of 10 or less never shows it.
        const float low = list->getMinPosition(), high = list->getMaxPosition();
        const float passed = list->isHorizontal() ? high - list->x() : list->y() - low;
        arrow->setVisible(high - low > NearEnd && passed <= std::max(0.f, high - low - slack));
    };
    // Called once directly, so the arrow is right before the timer first runs. The timer keeps a
    // plain pointer, so the arrow has to live as long as the list.
    showArrow(0);
    list->schedule("arrow", showArrow, 0);
    bob(arrow);
}

Cells putCells(const CellGrid& grid, std::size_t count)
{
    const Size size = grid.pattern->contentSize() * grid.pattern->scaleX();
    const float width = grid.area->contentSize().width, step = size.width + grid.columnGap;
    // The last column has no gap behind it, so one gap is added back. In a width of 400, three
    // cells of 100 with gaps of 20 give a step of 120 and a left of 30: they stand at 30, 150 and
    // 270, and end at 370.
    const float left = (width - step * static_cast<float>(grid.columns) + grid.columnGap) / 2;
    Cells made;
    ObjectList<QzScrollItem> rows;
    QzLayer* row = nullptr;
    for (std::size_t i = 0; i < count; ++i) {
        // grid.columns has to be at least 1, as it divides here. With 3 columns, cell 7 is the
        // second in the third row.
        const std::size_t column = i % static_cast<std::size_t>(grid.columns);
        if (column == 0) row = addRow(rows, {width, size.height});
        auto* cell = dynamic_cast<QzLayer*>(grid.pattern->clone(false, true));
        cell->useAnchor(0, 0);
        cell->setPosition(left + step * static_cast<float>(column), 0);
        // The pattern may be hidden already from an earlier call, and its copies have to be seen.
        cell->setVisible(true);
        row->addChild(cell);
        made.cells.push_back(cell);
    }
    grid.pattern->setVisible(false);
    made.list = putList(grid.area, std::move(rows),
                        {.clickable = false, .itemSpacing = grid.rowGap, .startOffset = grid.topGap}, grid.arrow,
                        size.height - NearEnd);
    return made;
}

Cells putCellsSideways(const CellGrid& grid, std::size_t count)
{
    const Size size = grid.pattern->contentSize(), room = grid.area->contentSize();
    const auto cells = static_cast<float>(count);
    // Three cells of 100 with gaps of 20 leave 60 in a room of 400, so the row starts at 30 and
    // stands still. In a room of 300 it is -40, so the row starts at 0 and scrolls. The max keeps
    // an empty row from counting a gap of -1.
    const float spare = room.width - size.width * cells - grid.columnGap * std::max(0.f, cells - 1);
    Cells made{.list = QzScrollLayer::create(true)};
    ObjectList<QzScrollItem> columns;
    for (std::size_t i = 0; i < count; ++i)
        made.cells.push_back(static_cast<QzLayer*>(LayoutPart::copy(grid.pattern, addRow(columns, size)).root()));
    grid.pattern->setVisible(false);
    made.list->initWithItems(
        std::move(columns), Rect({}, room),
        {.clickable = false, .itemSpacing = grid.columnGap, .startOffset = std::max(0.f, spare / 2)});
    made.list->setTouchSwallowsTouches(false); // it may lie in a list that scrolls upwards
    replaceContent(grid.area, made.list);
    if (spare >= 0) made.list->pauseScroll();
    // Hidden first, because pointOnwards takes charge of it only when the cells don't fit.
    if (grid.arrow) grid.arrow->setVisible(false);
    if (grid.arrow && spare < 0) pointOnwards(made.list, grid.arrow, size.width - NearEnd);
    return made;
}

void onCellTap(QzBase* cell, std::function<void()> action)
{
    cell->noClickMoveEffect();
    // Lets the list below receive the same touch, so a drag can begin on a cell.
    cell->setTouchSwallowsTouches(false);
    cell->setOnClick([action = std::move(action)](Node*, QzTouchEvent&) { action(); });
}

void onCellButton(QzSprite* button, std::function<void()> action)
{
    MenuItemBase::initButtonClickEvent(button, [action = std::move(action)](Node*, QzTouchEvent&) { action(); });
}

CusTomRichText* putRichText(QzLayer* place, const std::string& markup, RichTextAlign align)
{
    CusTomRichText* text = textFor(place, markup, align);
    // The text is placed by its lower edge. In a place of 100, a text of 60 gets y 40, and one of
    // 140 gets -40 and hangs out below.
    text->setY(place->contentSize().height - text->contentSize().height);
    replaceContent(place, text);
    return text;
}

QzScrollLayer* putScrollingText(QzLayer* place, const std::string& markup, Node* arrow, RichTextAlign align)
{
    return putScrolling(place, textFor(place, markup, align), arrow);
}

QzScrollLayer* putScrolling(Node* area, Node* content, Node* arrow)
{
    ObjectList<QzScrollItem> rows;
    // The content's height is read once, here, so it has to be final before the call.
    addRow(rows, {area->contentSize().width, content->contentSize().height})->addChild(content);
    return putList(area, std::move(rows), {.clickable = false}, arrow, NearEnd);
}
