/*
 * Puts a buy button over a wardrobe entry and asks for a second tap before buying: the first tap
 * swaps the button for a price panel, a tap on that calls the confirm handler. initState returns
 * to the button.
 */
#include "Classes/game/scene/dressup/RoomDressPriceLayer.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

bool RoomDressPriceLayer::init(QzLayer* source, const Parts& parts)
{
    if (!EntryOverlay::init(source)) return false;
    buyButton_ = copyPart<QzSprite>(parts.button);
    pricePanel_ = copyPart<QzLayer>(parts.panel);
    priceName_ = parts.price;
    // Both parts are needed, as the other methods use them directly.
    if (!buyButton_ || !pricePanel_) return false;
    buyButton_->setOnClick([this](Node*, QzTouchEvent&) { onBuyButtonClicked(); });
    return true;
}

void RoomDressPriceLayer::setPrice(int currencyId, int price)
{
    if (auto* icon = dynamic_cast<QzSprite*>(pricePanel_->findByName("item_price_icon"))) {
        // Currency 0 hides the icon; the price is written all the same.
        icon->setVisible(currencyId != 0);
        PBase::initItemIcon(icon, currencyId);
    }
    LayoutPart(pricePanel_).write(priceName_, std::to_string(price));
}

void RoomDressPriceLayer::initState()
{
    buyButton_->setVisible(true);
    pricePanel_->setVisible(false);
}

void RoomDressPriceLayer::setComfirmBtnEvent(std::function<void(RoomScrollItem*)> onConfirm)
{
    // The entry is asked for at the tap, not when the handler is set.
    pricePanel_->setOnClick([this, onConfirm = std::move(onConfirm)](Node*, QzTouchEvent&) { onConfirm(entry()); });
}

void RoomDressPriceLayer::onBuyButtonClicked()
{
    Screen::playButtonEffect();
    buyButton_->setVisible(false);
    pricePanel_->setVisible(true);
    pricePanel_->setScale(0);
    pricePanel_->runAction(act::scaleTo(0.2f, 1));
}
