/*
 * Copies a layout's pattern cell and lines such cells up in a scrolling list that fills a node.
 */
#include "events/stories/CellList.h"

#include "framework/lists/QzScrollLayer.h"

QzLayer* copyCell(QzLayer* pattern)
{
    auto* cell = dynamic_cast<QzLayer*>(pattern->clone(false, true));
    // From the second copy on the pattern is hidden already, so the copy is made visible
    // expressly.
    cell->setVisible(true);
    pattern->setVisible(false);
    return cell;
}

QzScrollLayer* putCellList(Node* area, const std::vector<QzLayer*>& cells, ListRuns direction, float gap)
{
    ObjectList<QzScrollItem> items;
    for (QzLayer* cell : cells) {
        cell->useAnchor(0, 0);
        cell->setPosition(0, 0);
        // Each item takes its own cell's size, which lets cells of different heights share a list.
        items.push_back(QzScrollItem::create(cell, cell->contentSize().width, cell->contentSize().height));
    }
    QzScrollLayer* list = QzScrollLayer::create(direction == ListRuns::Sideways);
    list->initWithItems(std::move(items), Rect({}, area->contentSize()), {.clickable = false, .itemSpacing = gap});
    area->addChild(list);
    return list;
}
