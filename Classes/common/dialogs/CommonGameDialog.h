#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <vector>

class PBase;
class PopupDialog;
class TipDialog;

// The popups that every feature needs. They come unshown, so that the caller can still change them:
//
//     if (PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(scene, itemId, 1, ItemId::Diamonds, 20)) {
//         popup->setButtonEvent(2, [this](TipDialog*) { buy(); });
//         popup->show(scene);
//     }
class CommonGameDialog {
public:
    using Answer = std::function<void(TipDialog*)>;

    // Says or asks something. Without a first answer the first button closes it.
    static PopupDialog* createCommonTipsDialog(int popupId, PBase* scene, Answer first = {}, Answer second = {});
    static PopupDialog* createCommonBuyDialog(PBase* scene, int itemId, int count, int currencyItemId, int price);
    // Shows up to three items that the player got.
    static PopupDialog* createGetItemDialog(const std::vector<ItemCount>& items, PBase* scene);
    // The player has too little of a currency: the popup says where to get more, and leads there. `onButton` is told
    // the number of each button pressed. Null for items that have no such popup. (CommonGameDialogShop.cpp)
    static PopupDialog* createCommonShopItemDialog(int itemId, PBase* scene, std::function<void(int)> onButton = {});
    // Shows that popup, which a tap beside it closes. False when there is none.
    static bool showShortage(PBase* scene, int itemId, int zOrder = 2000, std::function<void(int)> onButton = {});

    // Shows that the network failed. The only way out is to try again, so many seconds after the tap.
    static void showNetRetryDialog(PBase* scene, std::function<void()> retry, bool showCover = true, int zOrder = 2000,
                                   float delay = 0.5f);
};
