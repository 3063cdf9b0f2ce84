/*
 * Offers a choice between two ways of wearing an outfit, laid over its list entry. The buttons are
 * copied in init and get their callbacks independently of the entry: a click passes on whichever
 * entry the overlay lies on at that moment, so one overlay can serve many entries. The other
 * methods use the buttons unchecked and need an init that returned true.
 */
#include "Classes/game/scene/dressup/menu/RoomScrollSelectModelLayer.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/util/items/ItemBase.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "framework/nodes/QzSprite.h"

bool RoomScrollSelectModelLayer::init(QzLayer* source)
{
    if (!EntryOverlay::init(source)) return false;
    defaultButton_ = copyPart<QzSprite>("default_icon_bg");
    specialButton_ = copyPart<QzSprite>("special_icon_bg");
    return defaultButton_ && specialButton_;
}

void RoomScrollSelectModelLayer::setSelectBtnEvent(Select defaultModel, Select specialModel)
{
    const auto wire = [this](QzSprite* button, Select select) {
        button->setOnClick([this, select = std::move(select)](Node*, QzTouchEvent&) {
            Screen::playButtonEffect();
            // Called without a check, so neither callback may be empty.
            select(entry());
        });
    };
    wire(defaultButton_, std::move(defaultModel));
    wire(specialButton_, std::move(specialModel));
}

bool RoomScrollSelectModelLayer::hasSpecialModel(const RoomScrollItem* entry)
{
    return entry->getItemBase()->type == ItemBase::OutfitType &&
           (OutfitConfigHelper::haveSpecailModel(entry->itemId()) ||
            OutfitConfigHelper::haveSpecailModelDyeing(entry->itemId()));
}

void RoomScrollSelectModelLayer::setRoomScrollItemItem(RoomScrollItem* entry)
{
    const int specialItem = OutfitConfigHelper::getSepcialModelItemId(entry->itemId());
    if (auto* icon = dynamic_cast<QzSprite*>(defaultButton_->findByName("default_icon")))
        PBase::initItemIcon(icon, entry->getItemBase());
    if (auto* icon = dynamic_cast<QzSprite*>(specialButton_->findByName("special_icon"))) {
        // Without an id above 0 for the special model, both buttons show the outfit's own icon.
        if (specialItem > 0)
            PBase::initItemIcon(icon, specialItem);
        else
            PBase::initItemIcon(icon, entry->getItemBase());
    }
    layOver(entry);
}
