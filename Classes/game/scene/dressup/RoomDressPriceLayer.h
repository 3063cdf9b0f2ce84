#pragma once

#include "Classes/game/scene/dressup/menu/EntryOverlay.h"

#include <functional>

class QzSprite;

// Lies on a piece that isn't owned but can be bought: a button, which turns into the price, which buys.
class RoomDressPriceLayer : public EntryOverlay {
public:
    // What the source calls them.
    struct Parts {
        const char *button, *panel, *price;
    };
    // False when the button or the panel is missing.
    bool init(QzLayer* source, const Parts& parts = {"unget_btn", "item_price_layer", "item_price_label"});

    // Currency 0 shows the number alone.
    void setPrice(int currencyId, int price);
    // Back to the button.
    void initState();
    void setComfirmBtnEvent(std::function<void(RoomScrollItem*)> onConfirm);

    QzSprite* buyButton() const { return buyButton_; }
    QzLayer* pricePanel() const { return pricePanel_; }

private:
    void onBuyButtonClicked();

    QzSprite* buyButton_ = nullptr; // children
    QzLayer* pricePanel_ = nullptr;
    const char* priceName_ = "";
};
