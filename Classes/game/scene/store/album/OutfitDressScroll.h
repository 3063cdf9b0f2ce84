#pragma once

#include "Classes/game/menu/MultiItemRowMenu.h"

class DressItem;

// A piece of an outfit. One that the player never had is locked.
class OutfitDressItem : public MenuItemBase {
public:
    bool init(QzLayer* design, const DressItem& piece);
    int itemId() const { return itemId_; }
    void setLockStatus(bool locked) override;

private:
    int itemId_ = 0;
};

// The pieces of an outfit, two in a row.
class OutfitDressScroll : public MultiItemRowMenu<OutfitDressItem> {
public:
    static OutfitDressScroll* create(const std::vector<DressItem*>& pieces, const Rect& view, QzLayer* design);

    // Null for a piece that isn't there.
    // Nothing in the game calls this.
    OutfitDressItem* getOutfitDressById(int itemId) const;
};
