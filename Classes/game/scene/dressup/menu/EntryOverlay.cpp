/*
 * Holds copied parts that are shown over one list entry at a time. The entry is read from the
 * parent instead of being stored, so it can't differ from where the overlay really hangs.
 */
#include "Classes/game/scene/dressup/menu/EntryOverlay.h"

#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"

namespace {

constexpr int OverlayZOrder = 500;

} // namespace

bool EntryOverlay::init(QzLayer* source)
{
    if (!QzLayer::init() || !source) return false;
    source_ = source;
    setContentSize(source->contentSize());
    useAnchor(0.5f, 0.5f);
    return true;
}

Node* EntryOverlay::copyPart(const char* name)
{
    QzBase* original = convertToQzBase(source_->childByName(name));
    QzBase* copy = original ? original->clone(false, true) : nullptr;
    if (!copy) return nullptr;
    copy->noClickMoveEffect();
    // The copy takes over the original's z order, so that the parts overlap as they do in the
    // layout.
    addChild(copy->nodeInstance(), original->nodeInstance()->zOrder());
    return copy->nodeInstance();
}

void EntryOverlay::layOver(RoomScrollItem* entry)
{
    // It may still hang on the entry that it covered before.
    removeFromParent();
    setEnabled(true, true); // it may have left with a list that slid away
    setPosition(entry->contentSize().width / 2, entry->contentSize().height / 2);
    entry->addChild(this, OverlayZOrder);
}

RoomScrollItem* EntryOverlay::entry() const { return dynamic_cast<RoomScrollItem*>(parent()); }
