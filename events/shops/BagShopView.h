#pragma once

#include "Classes/brightmere/BrightmereEvent.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/scene/store/DressStoreTipsLayerHelper.h"
#include "Classes/game/util/store/ShoppingBag.h"
#include "events/ActivityViewBase.h"
#include "events/EventRequest.h"

// A page that sells goods one by one or by the bag (event/shop.part): a table, a figure who tries on, and the panel
// that describes. Its kinds say what is on sale, how often, and how it is paid for. The bag lasts as long as the page.
class BagShopView : public ActivityViewBase {
public:
    void doShowEvent() override;
    void onEnter() override;

protected:
    struct Limit {
        int bought = 0;
        int total = 0; // 0: there is none

        bool allows(int more) const { return total == 0 || bought + more <= total; }
    };
    virtual Limit limitOf(int itemId) const = 0;
    virtual bool isOnSale(int) const { return true; }
    virtual int itemsPerLine(int) const { return 1; }
    // The kind's own part of a purchase: `send`, `book`, and what else differs.
    virtual Deal dealFor(const std::vector<int>& itemIds) = 0;
    // What money is spent on here, in analytics.
    virtual int destination() const = 0;
    // Null when nothing is selected any more.
    virtual void showSelected(const ItemBase* item) { tipsHelper_.setItemView(item); }
    virtual void showMarks(DressStoreScrollItem&) const {}
    virtual void onBought();
    // The page is in sight, perhaps again: on other pages she may have got what is on sale here.
    virtual void onShown() { refreshGoods(); }

    void initInfoLayer() override;
    void initModelLayer() override;

    // A new table in this layer of the layout, in the place of the former one.
    void showGoods(const std::string& area, const std::vector<DressStoreItemStruct>& goods);
    void refreshGoods();
    const PurchaseLines& bagLines() const { return bag_.linesOf(Shop); }
    // Closes the question and the cart, whose goods are gone or bought.
    void closeTill();
    void emptyBag();

private:
    static constexpr DressStoreType Shop = DressStoreType::Boutique;

    void onDressStoreItemMenuClickEvent(DressStoreScrollItem* cell);
    void onResertButtonEvent();
    // False, and the player is told, when the good can't be had so many more times.
    bool mayTake(int itemId, int count);
    void onItemBuyEvent(DressStoreScrollItem* cell);
    void buyItems(const PurchaseLines& lines, bool isWholeBag);

    void onItemAddBagEvent(DressStoreScrollItem* cell);
    void onShopBagButtonEvent();
    void deleteShopBagData(int itemId);
    void initShopCartCount();
    int linesInBag(int itemId) const;

    RoomModel* model_ = nullptr; // nodes of the layout
    StoreTable* table_ = nullptr;
    DressStoreTipsLayerHelper tipsHelper_;
    ShoppingBag bag_;
    Weak<TipDialog> buyPopup_;
    bool isFlying_ = false; // a good, to the bag
};

// What the player does in such a shop, for analytics.
enum class ShopStep { Bought = 2, PutIntoBag, OpenedBag, TookOut, BoughtBag, OpenedWishes, AskedForWish, Confirmed };
BrightmereEvent shopStepEvent(int activityId, ShopStep step, int subject = 0, int lines = 0);
void trackShopStep(int activityId, ShopStep step, int subject = 0);
