#pragma once

#include "Classes/common/dialogs/TipDialog.h"

class ItemBase;

// Offers one item for its price. Only backgrounds are really sold here; of one that isn't for sale it says so. It comes
// unshown, and a tap beside it doesn't close it:
//
//     if (auto* offer = BuyItemDialog::createByItemId(backgroundId, scene, [](bool isBought) { ... }))
//         offer->show(scene);
class BuyItemDialog : public TipDialog {
public:
    // True after the purchase, false when the player declines. A purchase that fails leaves the dialog open.
    using Result = std::function<void(bool)>;

    // Null without the item.
    static BuyItemDialog* createByItemBase(const ItemBase* item, PBase* scene, Result onResult);
    static BuyItemDialog* createByItemId(int itemId, PBase* scene, Result onResult);
    bool init(const ItemBase* item, PBase* scene, Result onResult);

private:
    void showOffer(const ItemBase& item);
    void showTexts(const char* title, const char* body);
    void onBuyItemReq();
    void finish(bool isBought);

    int itemId_ = 0;
    Result onResult_;
};
