#pragma once

#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"

class PBase;

// The pieces of somebody's look. A tap on one tells where it can be got; its heart makes it a favourite.
class LookPiecesList : public RoomScrollLayer {
public:
    // Fills the place and is added to it. `entry` is a layer like "scroll_item_layer" of the dressing room.
    static LookPiecesList* create(PBase* scene, QzLayer* entry, Node* place);
    bool init(PBase* scene, QzLayer* entry, Node* place);

    // Pieces that the catalogue doesn't know are left out.
    void showLook(const ClothesSet& look);
    void showPieces(const std::vector<int>& itemIds, ItemSortMethod order);

    // What the heart of an entry does outside the dressing rooms.
    static void onFavoriteClick(PBase* scene, const RoomScrollItem* entry);

private:
    PBase* scene_ = nullptr; // holds the list
    Ref<RoomScrollItem> entryTemplate_;
};
