/*
 * Creates sprites from an image path and gives no image for items, recipes or room backgrounds.
 * The creators for those return null, and the loaders leave their nodes alone.
 */
#include "Classes/common/PBase.h"

#include "framework/QzSprite.h"

QzSprite* PBase::createItemIcon(const ItemBase*, int) { return nullptr; }
QzSprite* PBase::createItemIcon(int, int) { return nullptr; }
bool PBase::initItemIcon(QzSprite*, const ItemBase*, int) { return false; }
// False tells that the sprite is unchanged. GetRewardsDialog doesn't look at this answer, so its
// cells keep the picture of their layout.
bool PBase::initItemIcon(QzSprite*, int, int) { return false; }
QzSprite* PBase::createItemIconByFrameName(const std::string& path) { return QzSprite::create(path); }
QzSprite* PBase::createRecipeIconSprite(const RecipeItem*) { return nullptr; }
void PBase::initRecipeIconSprite(QzSprite*, const RecipeItem*) {}
void PBase::loadRoomBgImage(const RoomBgItem*, QzSprite*) {}
void PBase::loadRoomBgImage(int, QzSprite*) {}
QzSprite* PBase::createSpriteWithHSLChange(const std::string& file, float, float, float)
{
    // The three numbers have no effect: the sprite has the colours of the file.
    return QzSprite::create(file);
}
QzSprite* PBase::createDressItemModelSprite(const DressItem*, bool, const Looks&) { return nullptr; }
QzSprite* PBase::createDressItemModelSprite(int, bool, const Looks&) { return nullptr; }
void PBase::loadDressItemImage(const ItemBase*, Node*, int, bool) {}
void PBase::loadDressItemImage(int, Node*, int, bool) {}
void PBase::loadSecondDressImage(const DressItem*, Node*, bool, int) {}
