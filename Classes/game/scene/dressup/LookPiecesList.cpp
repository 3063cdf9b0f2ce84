/*
 * Shows pieces of clothing as a scroll list inside a given place and answers taps on its entries.
 * init keeps the scene and an entry template and adds the list to the place; after that showLook
 * or showPieces fills it. showLook goes through showPieces first and then sets variants on the
 * entries this made. showPieces also connects the hearts to onFavoriteClick.
 */
#include "Classes/game/scene/dressup/LookPiecesList.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/FavoritesModel.h"
#include "Classes/game/util/items/ItemDataManager.h"

namespace {

constexpr int FavoritesFullPopup = 1030;

} // namespace

LookPiecesList* LookPiecesList::create(PBase* scene, QzLayer* entry, Node* place)
{
    return engine::create<LookPiecesList>(scene, entry, place);
}

bool LookPiecesList::init(PBase* scene, QzLayer* entry, Node* place)
{
    if (!place || !RoomScrollLayer::init(RoomScrollType{})) return false;
    scene_ = scene;
    entryTemplate_ = engine::create<RoomDressScrollItem>(entry);
    setItemTouchEvents({.ended = [this](RoomScrollItem* piece, QzTouchEvent& event) {
        // Touches that don't count as a click open nothing.
        if (event.isClick()) scene_->showItemAccess(piece->itemId());
    }});
    keepMarksTrue();
    place->addChild(this);
    return true;
}

void LookPiecesList::showLook(const ClothesSet& look)
{
    showPieces(look.itemIds(), ItemSortMethod::ByStar);
    // Only the three default ids carry a variant. A stored 0 becomes 1, while 3 stays 3; a default
    // that has no entry in the list is passed over.
    for (const auto& [itemId, variant] : {std::pair(ClothesSet::defaultHair, look.hairType),
                                          {ClothesSet::defaultDress, look.dressType},
                                          {ClothesSet::defaultMakeup, look.makeupType}})
        if (RoomScrollItem* piece = getRoomItemByItemId(itemId)) piece->setVariant(std::max(variant, 1));
}

void LookPiecesList::showPieces(const std::vector<int>& itemIds, ItemSortMethod order)
{
    std::vector<ItemBase*> pieces;
    for (const int itemId : itemIds)
        if (DressItem* piece = ItemDataManager::getInstance()->getDressById(itemId)) pieces.push_back(piece);
    // The view takes its size from the parent, so the list must already be in its place, as it is
    // after init.
    setViewData(std::move(pieces), entryTemplate_, {{}, parent()->contentSize()}, order);
    setSpaces(0, 0);
    setItemFavoriteClickEvent([this](RoomScrollItem* piece, QzTouchEvent&) { onFavoriteClick(scene_, piece); });
}

void LookPiecesList::onFavoriteClick(PBase* scene, const RoomScrollItem* entry)
{
    Screen::playButtonEffect();
    // A toggle that succeeds ends here; only a refused one leads to the popup.
    if (FavoritesModel::toggle(*entry->getItemBase())) return;
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(FavoritesFullPopup, scene)) {
        popup->show(scene);
        popup->setClickOutsideCloseByTipModalDialog(true);
    }
}
