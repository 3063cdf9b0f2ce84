#pragma once

#include "Classes/game/scene/wardrobe/ItemGrid.h"

class TextButton;

// A piece of the closet, owned or not.
class ClosetRoomDressItem : public ItemGridEntry {
public:
    // `onGet` is the button of a piece that the player lacks.
    bool init(QzLayer* design, ItemTap onTap, ItemTap onGet);
    ClosetRoomDressItem* clone() override { return engine::create<ClosetRoomDressItem>(design_, onTap_, onGet_); }

private:
    void show(const ItemBase& item) override;

    ItemTap onGet_;
    TextButton* getButton_ = nullptr; // in the face
};

// Something in the bag. A coupon tells whether it is open, and for how long.
class KnapsackScrollItem : public ItemGridEntry {
public:
    KnapsackScrollItem* clone() override { return engine::create<KnapsackScrollItem>(design_, onTap_); }

private:
    void show(const ItemBase& item) override;
    void showCouponState();
};
