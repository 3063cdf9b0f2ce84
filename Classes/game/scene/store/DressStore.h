#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/store/DressStoreTipsLayerHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/store/ShoppingBag.h"

class DressStoreScrollItem;
class RoomModel;
class ShopCartDialog;
class StoreTable;
namespace gxlib {
class GXItemData;
}

// The clothes store: a tab for each shop, categories, a table of goods, and a figure who tries on the selected one. A
// DressStoreCommand says which shop and good to open, and what is in the bag.
class DressStore : public PBase {
public:
    bool init(const DressStoreCommand* command);
    GameNumber getGameNumber() const override { return GameNumber::DressStore; }

    void executeEnterCommand() override;
    void updateEnterCommand(int hint) override;
    void onBackButtonClick() override;
    void onTopDisplayUpdated(int itemId) override;
    void trackShareEvent(int step) override;
    void onEntered() override;
    void onLeave() override;

    // Nothing in the game calls these.
    DressStoreType storeType() const { return storeType_; }
    RoomModel* previewModel() const { return previewModel_; }

    // --- what guides point at; null for what isn't there ---

    QzBase* getCategoryBtn(const std::string& dressTypeName) const;
    QzBase* getDressBtn(const std::string& itemId) const;
    QzBase* getDressBuyBtn(const std::string& itemId) const;
    QzBase* getBackBtn() const;
    // Its scripted guides (StoreGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    // --- the shelves (DressStoreShelves.cpp) ---

    // Opens its category and selects it. Without an item the sale, or else what is hot.
    void setSelectedItemByItemId(int itemId);
    // Of a recipe its piece; other things aren't worn.
    void setModelDress(const ItemBase* item, bool wear);
    // False, and nothing changes, when no good of the open category passes it.
    bool setFilter(const ItemDataManager::Filter& filter);

    // --- the bag and the till (DressStoreBuying.cpp) ---

    void onItemBuyEvent(DressStoreScrollItem* cell);
    void buyItems(const PurchaseLines& lines, DressStoreType shop, bool fromBag);
    void deleteShopBagData(DressStoreType shop, int itemId);
    void onBought(const PurchaseLines& lines);
    const ShoppingBag& shopBag() const { return shopBag_; }

    // --- the mystery shop (DressStoreMystery.cpp) ---

    void onGetFreeVideoUnlocked(const std::string& key) override;

protected:
    void defEnterEvent() override;

private:
    using Records = std::vector<gxlib::GXItemData*>;

    void adaptOnResolution();
    void initPreviewModel();
    void initTokenLayer();
    void showMoney();
    void onTokenAddBtnClickEvent();
    void leaveStore();

    void initShelves();
    void initTabMenu();
    void initCategoryMenu();
    void changeShop(DressStoreType shop);
    void onTabLayerClickEvent(DressStoreType shop);
    void onCategoryMenuClickEvent(SideDressType category);
    // One that the menu lacks gives way to its first.
    void setDressStoreItemsByType(SideDressType category, int itemId = 0);
    Records recordsOf(const std::vector<DressStoreItemStruct>& goods, const ItemDataManager::Filter& filter) const;
    void setDressItemScrollData(const Records& records, int itemId, bool hasGoods);
    void selectGood(int index);
    void onResertButtonEvent();
    void onDressFilterBtnClicked();
    void showFilterState();
    // Lists again when a sale has begun or ended since the last call. True then.
    bool watchSales();
    void onSalesChanged();

    int money() const { return ShopConfigHelper::DressStoreTypeToMoneyId(storeType_); }
    void onLateAnswer();
    void showOwned();
    void tellGuideOfPurchase(bool isBought);
    void onItemAddBagEvent(DressStoreScrollItem* cell);
    void initShopCartCount();
    void refreshBuyButtons();
    void onShopBagButtonEvent();
    void showShopCartDialog(DressStoreType shop);
    ShopCartDialog* openCart() const;
    void closeBuyPopup();

    void initMysteryViews();
    void openMysteryShop();
    void initMysteryStoreScrollItems();
    void showLateOffers();
    void startMysteryTimer();
    void stopMysteryTimer();
    void onMysteryRefreshUpdate();
    void loadingAdsUpdate(int countdown);
    void onMysteryRefreshReq(MysteryStore::Refresh kind);
    void playRefreshTimeAni(int formerRefreshTime);
    bool hasVideosLeft();
    void buyMysteryItem(int offerId, const DressStoreItemPriceStruct& line);

    DressStoreType storeType_ = DressStoreType::Any;
    SideDressType category_ = SideDressType::Hair;
    ItemDataManager::Filter filter_;
    std::vector<int> sales_; // the goods on sale, and the shops that have one
    ShoppingBag shopBag_;
    bool addingToBag_ = false;
    int lastBoughtItemId_ = 0;
    int waitingDots_ = 0; // behind the words of the video's button

    RoomModel* previewModel_ = nullptr; // children
    StoreTable *tabMenu_ = nullptr, *categoryMenu_ = nullptr, *itemTable_ = nullptr;
    DressStoreTipsLayerHelper tipsHelper_;
    Weak<TipDialog> buyPopup_, cartDialog_;
};
