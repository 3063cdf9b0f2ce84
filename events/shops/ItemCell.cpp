/*
 * Fills the nodes of one cell with an item, its count and its badge, for the reward lists of
 * several pages.
 */
#include "events/shops/ItemCell.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemDataManager.h"

void showItemCell(const LayoutPart& cell, const ItemCount& item, const std::string& prefix)
{
    PBase::initItemIcon(cell.sprite(prefix + "item_icon"), item.itemId);
    cell.show(prefix + "item_count_bg", item.count > 1);
    // Written even for a single item, so that no text of the pattern remains.
    cell.write(prefix + "item_count_label", item.count > 1 ? std::to_string(item.count) : "");
    // The badge's node takes no prefix.
    ItemMarks::showEventBadge(cell.sprite("item_event"), ItemDataManager::getInstance()->getItemById(item.itemId));
}
