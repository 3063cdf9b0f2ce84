/*
 * Sells clothes from within the dressing room. lineOf turns an item id into a purchase line at the
 * present price, and an id without a price counts as not for sale. One piece is confirmed in a
 * popup, while the unowned pieces of an outfit go to the shopping cart together; both ways end in
 * buyDressItems, the cart's through the event that defEnterEvent listens to. After the purchase
 * the menu and the requirements are brought up to date.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/ShopCartDialog.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "engine/core/Events.h"

// Clothes that the level suggests are bought on the spot.
namespace {

// At what it costs now. None for what the boutique doesn't sell.
std::optional<DressStoreItemPriceStruct> lineOf(int itemId)
{
    const ItemCount price = ShopConfigHelper::getItemPriceInfo(ItemId::Gold, itemId);
    if (price.itemId == 0) return std::nullopt;
    return DressStoreItemPriceStruct{itemId, price.itemId, price.count};
}

} // namespace

bool Room::isForSale(int itemId) { return lineOf(itemId).has_value(); }

void Room::buyDressItem(int itemId)
{
    const auto line = lineOf(itemId);
    if (!line || !affordOrShowShortage(this, {*line})) return;
    PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(this, itemId, 1, line->moneyType, line->price);
    if (!popup) return;
    // The line is copied, as the callback runs after this method has returned. What is bought is
    // thus the price that the popup showed.
    popup->setButtonEvent(2, [this, line](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        buyDressItems({*line});
    });
    popup->show(this);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

bool Room::offerMissingItems()
{
    PurchaseLines missing;
    for (const auto& [slot, itemId] : m_pRoomModel->outfit().clothesMap()) {
        const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
        // Of three pieces that are all for sale, one owned, one lent by the level and one with
        // count 0, just the last goes into the cart.
        if (const auto line = lineOf(itemId); line && item && item->count < 1 && !isLent(itemId))
            missing.push_back(*line);
    }
    // True means that the cart is open, and the submit button then stops there. With nothing to
    // buy, or when the cart doesn't show, the outfit goes on to stageClear.
    return !missing.empty() && CommonShopCartDialog::showView({{DressStoreType::Boutique, missing}});
}

void Room::buyDressItems(const PurchaseLines& lines)
{
    // Takes its own copy of the lines, because the reference may point into an event or a popup's
    // callback that is gone when the purchase is done.
    const auto onBought = [this, lines] {
        std::vector<int> bought;
        for (const DressStoreItemPriceStruct& line : lines) {
            bought.push_back(line.itemId);
            if (DressItem* dress = ItemDataManager::getInstance()->getDressById(line.itemId))
                dress->setIsNewItem(false, true);
        }
        m_pRoomMenu->showBought(bought);
        reloadRequirementSatisfiedStatus();
        Events::get().dispatch("EVENT_ROOM_BUY_DRESS_ITEM_SUCCESSED");
    };
    buyClothes({.lines = lines, .isForRoom = true, .onBought = whileShown(onBought)});
}

void Room::onDressStoreButtonClick()
{
    track("4");
    playButtonEffect();
    openScene(GameNumber::DressStore, DressStoreCommand::create(static_cast<int>(DressStoreType::Boutique), -1));
}
