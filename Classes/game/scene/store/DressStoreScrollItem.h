#pragma once

#include "Classes/game/scene/store/StoreTable.h"
#include "Classes/game/util/store/ShopConfigHelper.h"

// A good in a shop's table; shop/good.part is its design. The selected one shows its buttons.
//
// Its record has the id by which the good is bought, the item, and any of these:
//
//   "type"           the DressStoreType; the mystery and the trophy shop have no bag
//   "currency"       0: no price            "price"          before the discount
//   "discount"       percent to pay         "issalelimit"    the discount is that of an event
//   "originalPrice"  crossed out            "saleDiscount"   percent of it to pay, for the badge
//   "unlock"         the level to clear     "opentime"       server time from which it is sold
//   "itemnum"        items a purchase
class DressStoreScrollItem : public StoreCell {
public:
    DressStoreScrollItem* clone() override { return engine::create<DressStoreScrollItem>(design()); }
    void setLoadData(gxlib::GXItemData* record) override;
    void loadItemData() override;
    void removeLoadedData() override;
    void setIsSelected(bool on) override;

    ItemBase* getItemData() const { return data ? data->item : nullptr; }
    bool isLocked() const;
    // The item at the price that is shown.
    DressStoreItemPriceStruct line() const;
    int itemsPerPurchase() const { return number("itemnum", 1); }

    // What follows may be set before the cell is loaded.

    // They hear of taps within the table's view.
    using Handler = std::function<void(DressStoreScrollItem*)>;
    void setItemEvent(Handler onBuy, Handler onAddToBag);
    // Until the next record. Its button says whether what can't be bought is hers or in her bag.
    void setBuyLayerEnabled(bool enabled);
    // These last, whatever record comes. A total of 0 is no limit.
    void setlimitTimes(int bought, int total, int shownBought = -1);
    void setDyeIconVisible(bool visible);
    void setLuckIconVisible(bool visible);
    void setItemOwnedStatus(bool owned);

    // Loads the cell.
    QzBase* getBuyButton();

private:
    void onLoad() override;
    int number(std::string_view key, int otherwise = 0) const
    {
        return data ? data->getItemInt(key, otherwise) : otherwise;
    }
    void setBaseView();
    void setPriceView();
    void setSaleView();
    void showOpeningTime();

    Handler onBuy_, onAddToBag_;
    int bought_ = 0, limit_ = 0;
    bool canBuy_ = true, hasDyeMark_ = false, hasWishMark_ = false;
};

// "-30%" for 70.
std::string discountText(int percentToPay);
// The badge of a discount in a cell: the usual one, that of an event, or none for 100.
void showDiscountBadge(const LayoutPart& cell, int percentToPay, bool isOfEvent);
