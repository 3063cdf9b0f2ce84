#pragma once

#include "framework/QzLayer.h"

#include <functional>

class QzSprite;
class RoomScrollItem;

// Lies on a wardrobe entry that isn't owned but can be bought: a button, which turns into the price, which buys.
// Its menu keeps one and moves it from entry to entry.
class RoomDressPriceLayer : public QzLayer {
public:
    // Copies the children "unget_btn" and "item_price_layer" of a layout's layer; false when one is missing.
    bool init(QzLayer* source);

    // Currency 0 shows the number alone.
    void setPrice(int currencyId, int price);
    // Back to the button.
    void initState(RoomScrollItem* owner);
    void setComfirmBtnEvent(std::function<void(RoomScrollItem*)> onConfirm);

    QzSprite* buyButton() const { return buyButton_; }
    QzLayer* pricePanel() const { return pricePanel_; }

private:
    void onBuyButtonClicked();

    QzSprite* buyButton_ = nullptr; // children
    QzLayer* pricePanel_ = nullptr;
    RoomScrollItem* owner_ = nullptr; // the parent
};
