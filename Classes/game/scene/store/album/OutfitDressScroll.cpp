/*
 * Builds the list of an outfit's pieces from one design, which is hidden and copied for every
 * entry. Each entry takes its icon, badge, name, count and lock from its piece once, at creation,
 * so a change of the piece needs a new list.
 */
#include "Classes/game/scene/store/album/OutfitDressScroll.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/DressItem.h"

bool OutfitDressItem::init(QzLayer* design, const DressItem& piece)
{
    itemId_ = piece.id;
    setName("piece_" + std::to_string(piece.id));
    useAnchor(0, 0);
    setContentSize(design->contentSize());
    const LayoutPart face = LayoutPart::copy(design, this);
    PBase::initItemIcon(face.sprite("item_entry_icon"), &piece);
    ItemMarks::showEventBadge(face.sprite("item_event"), &piece);
    face.write("item_entry_name_label", ItemMarks::shortName(piece));
    face.write("item_count_label", piece.count > 0 ? "x" + std::to_string(piece.count) : "");
    // Has to follow the copy of the design, since the lock is looked up among the entry's own
    // nodes.
    setLockStatus(!piece.isActivated);
    return true;
}

void OutfitDressItem::setLockStatus(bool locked)
{
    MenuItemBase::setLockStatus(locked);
    LayoutPart(this).show("item_entry_locked", locked);
}

OutfitDressScroll* OutfitDressScroll::create(const std::vector<DressItem*>& pieces, const Rect& view, QzLayer* design)
{
    constexpr float Space = 5;
    design->setVisible(false);
    std::vector<OutfitDressItem*> entries;
    // Null pieces are left out, so an entry's index can be lower than that of its piece.
    for (const DressItem* piece : pieces)
        if (piece) entries.push_back(engine::create<OutfitDressItem>(design, *piece));
    return engine::create<OutfitDressScroll>(view, entries, ScrollRowInfo{2}, Space, Space);
}

OutfitDressItem* OutfitDressScroll::getOutfitDressById(int itemId) const
{
    // Ends at the first index without an entry, where the menu gives null.
    for (int i = 0; OutfitDressItem* entry = getMenuItemByIndex(i); ++i)
        if (entry->itemId() == itemId) return entry;
    return nullptr;
}
