#pragma once

#include "Classes/common/lists/CusTableScroll.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/menu/MultiItemRowMenu.h"
#include "Classes/game/util/store/ShopConfigHelper.h"

class ItemBase;

// Three compact lists of goods, four in a row, without buttons. Their designs are in shop/store_menus.layout.

// A good of the boutique or a token shop, after the design "item_layer".
class StoreMenuItem : public MenuItemBase {
public:
    bool init(QzLayer* design, int storeCurrencyId, const ShopConfigHelper::MenuItem& good);
    void setSelectStatus(bool selected) override;
    void setItemOwnedStatus();
    const ItemBase* getItemBase() const { return item_; }

private:
    const ItemBase* item_ = nullptr;
    LayoutPart face_;
};

class StoreMenu : public MultiItemRowMenu<StoreMenuItem> {
public:
    static StoreMenu* create(int storeCurrencyId, SideDressType category, const Rect& view, QzLayer* design);

    // Nothing in the game calls this.
    StoreMenuItem* getMenuItemById(int itemId) const;
};

// An offer of the mystery shop, after the design "mysteryshop_item_layer".
class StoreMysteryShopItem : public MenuItemBase {
public:
    bool init(QzLayer* design, const DressStoreItemStruct& offer);
    void setPrice(int price, int discount, bool limited);
    void setSelectStatus(bool selected) override;
    void setItemOwnedStatus();
    const ItemBase* getItemBase() const { return item_; }
    // Of the offer.
    int getItemId() const { return offer_.goodsId; }

private:
    DressStoreItemStruct offer_;
    const ItemBase* item_ = nullptr;
    LayoutPart face_;
};

class StoreMysteryShopMenu : public MultiItemRowMenu<StoreMysteryShopItem> {
public:
    static StoreMysteryShopMenu* create(const Rect& view, QzLayer* design);

    // Nothing in the game calls these.
    StoreMysteryShopItem* getMenuItemById(int itemId) const;
    // The event is over: all offers have their usual discounts again.
    void reloadAllDisPrice();
};

// As StoreMenuItem, but filled when it comes near the view. Its record is a ShopConfigHelper::MenuItem, and the
// record's value the shop's currency.
class StoreScrollMenuItem : public CusTableScrollItem {
public:
    bool init(QzLayer* design);
    StoreScrollMenuItem* clone() override { return engine::create<StoreScrollMenuItem>(design_.get()); }
    void onItemEnter(CusTableItemLoadType type) override;
    void loadItemData() override;
    void removeLoadedData() override;
    void setIsSelected(bool on) override;
    void setItemOwnedStatus(bool owned) { face_.show("item_owned_icon", owned); }
    void setItemEvent(TouchCallback onClick);
    const ItemBase* getItemBase() const;

private:
    Ref<QzLayer> design_;
    LayoutPart face_;
};

class StoreScrollMenu : public CusTableScroll {
public:
    static StoreScrollMenu* create(const Rect& view, QzLayer* design);
    StoreScrollMenuItem* getSelectedItem() const { return getItem<StoreScrollMenuItem>(getSelectedIndex()); }

    // It can't be dragged from its leaving until it is back.
    void playEnterAni();

    // Nothing in the game calls these.
    StoreScrollMenuItem* getMenuItemById(int itemId) const;
    void playMoveToBottonAni(std::function<void()> onGone);
    bool isAnimating() const { return isAnimating_; }

private:
    void setAnimating(bool animating);

    bool isAnimating_ = false;
};
