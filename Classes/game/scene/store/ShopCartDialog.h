#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/util/store/ShoppingBag.h"

#include <functional>
#include <map>

class StoreTable;

// The checkout: a tab for each shop, its lines with a button to take each out, the totals, and the button that buys
// them. Where the lines are kept and what buying does is up to its kinds.
class ShopCartDialog : public TipDialog {
public:
    // Shows the lines of a shop as they are now.
    void reload(DressStoreType shop);
    DressStoreType currentTab() const { return tab_; }
    // Some of it was bought late and has left all bags.
    void showWhatIsLeft();

protected:
    bool init(PBase* scene);

    virtual bool hasTab(DressStoreType shop) const;
    virtual const PurchaseLines& linesOf(DressStoreType shop) const = 0;
    virtual void removeLine(DressStoreType shop, int itemId) = 0;
    virtual void buy(DressStoreType shop, const PurchaseLines& lines) = 0;
    // The totals in the order in which they are shown; there is room for three.
    virtual std::vector<ItemCount> priceSlots(DressStoreType shop) const = 0;
    // How many items one line brings.
    virtual int countOf(int) const { return 1; }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
    void onTabLayerClickEvent(DressStoreType shop);
    void onDeleteButtonEvent(int index, int itemId);
    void initPriceView();

    DressStoreType tab_ = DressStoreType::Any;
    StoreTable* table_ = nullptr; // children
    TextButton* buyButton_ = nullptr;
};

// A cart with a copy of lines, for the dressing room and the shops of events. It tells its owner by events:
//
//   EVENT_SHOPCART_BUY_DRESS_ITEM       PurchaseLines    the player wants these
//   EVENT_SHOPCART_DELETE_DRESS_ITEM    int: item id     she has taken one out
//
// and closes at "EVENT_ROOM_BUY_DRESS_ITEM_SUCCESSED", or when its prices have changed.
class CommonShopCartDialog : public ShopCartDialog {
public:
    using Cart = std::map<DressStoreType, PurchaseLines>;
    using CountOf = std::function<int(int itemId)>; // for shops that sell several items as one good

    // On the scene on stage. Null for an empty cart.
    static CommonShopCartDialog* showView(Cart cart, CountOf countOf = {});
    bool init(PBase* scene, Cart cart, CountOf countOf);
    void onEnter() override;

private:
    bool hasTab(DressStoreType shop) const override;
    const PurchaseLines& linesOf(DressStoreType shop) const override { return cart_.linesOf(shop); }
    void removeLine(DressStoreType shop, int itemId) override;
    void buy(DressStoreType shop, const PurchaseLines& lines) override;
    std::vector<ItemCount> priceSlots(DressStoreType shop) const override;
    int countOf(int itemId) const override { return countOf_ ? countOf_(itemId) : 1; }

    ShoppingBag cart_;
    CountOf countOf_;
};
