/*
 * Takes a good from the shelf to the purchase, either at once through a confirming popup or
 * collected in the bag and paid for in the cart. Both ways meet in buyItems, except for the
 * mystery shop's offers, which go to buyMysteryItem. A successful answer comes back to onBought,
 * which closes the popup and the cart, cleans the bag and redraws what is owned. The bag label and
 * the buy buttons are worked out from shopBag_, so code that changes the bag has to refresh them
 * afterwards.
 */
#include "Classes/game/scene/store/DressStore.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/scene/store/ShopCartDialog.h"
#include "Classes/game/scene/store/StoreGestures.h"

// Buying a good at once, and by the bag.
namespace {

// The cart that shows the store's bag itself.
class DressStoreShopCartDialog : public ShopCartDialog {
public:
    bool init(DressStore* store)
    {
        // Set before the base init, because the overrides below all reach the bag through store_.
        store_ = store;
        return ShopCartDialog::init(store);
    }

private:
    const PurchaseLines& linesOf(DressStoreType shop) const override { return store_->shopBag().linesOf(shop); }
    void removeLine(DressStoreType shop, int itemId) override { store_->deleteShopBagData(shop, itemId); }
    void buy(DressStoreType shop, const PurchaseLines& lines) override { store_->buyItems(lines, shop, true); }

    // The shop's own money always comes first.
    std::vector<ItemCount> priceSlots(DressStoreType shop) const override
    {
        // Starting the shop's own money at 0 keeps its slot even if no line costs any. Lines of
        // 300 in own money and 50 in another give {own 300, other 50}; lines of just the other
        // give {own 0, other 50}.
        std::vector<ItemCount> slots{{ShopConfigHelper::DressStoreTypeToMoneyId(shop), 0}};
        for (const auto& [currency, total] : getAllPrice(linesOf(shop))) {
            if (currency == slots.front().itemId)
                slots.front().count = total;
            else
                slots.push_back({currency, total});
        }
        return slots;
    }

    DressStore* store_ = nullptr;
};

} // namespace

// --- the till ---

// The popup holds the good as it is now: its cell may show another one by the time she agrees.
void DressStore::onItemBuyEvent(DressStoreScrollItem* cell)
{
    const DressStoreItemPriceStruct line = cell->line();
    PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(this, line.itemId, cell->itemsPerPurchase(),
                                                                 line.moneyType, line.price);
    if (!popup) return;
    // Shop and offer are captured too, since storeType_ and the cell's record may have changed by
    // the time the button is pressed. The offer id is the record's id, which in the mystery shop
    // is not the item's id.
    popup->setButtonEvent(2, [this, line, shop = storeType_, offerId = cell->getItemId()](TipDialog*) {
        if (shop == DressStoreType::Mystery)
            buyMysteryItem(offerId, line);
        else
            buyItems({line}, shop, false);
    });
    popup->show(this);
    popup->setClickOutsideCloseByTipModalDialog(true);
    buyPopup_ = popup;
}

void DressStore::closeBuyPopup()
{
    if (buyPopup_) buyPopup_->closeDialog();
}

void DressStore::buyItems(const PurchaseLines& lines, DressStoreType shop, bool fromBag)
{
    const SceneEntry* below = SceneManager::getInstance()->lastEntry();
    // The success callback captures its own copy of the lines: the popup passes a temporary list
    // that is gone once this call returns.
    buyClothes({.shop = shop,
                .lines = lines,
                .isForRoom = below && below->number() == GameNumber::Room,
                .isBag = fromBag,
                .onBought = whileShown([this, lines] { onBought(lines); }),
                .onRefused = whileShown([this] { tellGuideOfPurchase(false); })});
}

void DressStore::onBought(const PurchaseLines& lines)
{
    // Needs at least one line.
    lastBoughtItemId_ = lines.front().itemId;
    closeBuyPopup();
    if (ShopCartDialog* cart = openCart()) cart->closeDialog();
    // The bag is cleaned before the label is written, or the label would still count what she has
    // just bought.
    shopBag_.dropWhatIsHers();
    initShopCartCount();

    // The trophy shelf is filled anew before showOwned, which walks the cells that are in the
    // table at that moment.
    if (storeType_ == DressStoreType::Trophy) setDressStoreItemsByType(category_);
    showOwned();
    tellGuideOfPurchase(true);
}

// Another shop sells some of the same pieces: what was bought there late is taken out of the bag here.
void DressStore::onLateAnswer()
{
    shopBag_.dropWhatIsHers();
    initShopCartCount();
    // Unlike onBought, this passes on the good she is looking at, so that it stays selected, and
    // the cart stays open with what is left in it.
    if (storeType_ == DressStoreType::Trophy) setDressStoreItemsByType(category_, tipsHelper_.itemId());
    showOwned();
    if (ShopCartDialog* cart = openCart()) cart->showWhatIsLeft();
    showLateOffers();
}

void DressStore::showOwned()
{
    // The loop ends at the first index without a cell. Cells without an item count as not owned.
    for (int i = 0; auto* cell = itemTable_->getItem<DressStoreScrollItem>(i); ++i)
        cell->setItemOwnedStatus(cell->getItemData() && cell->getItemData()->count > 0);
    if (const int shown = tipsHelper_.itemId())
        tipsHelper_.updateItemCount(ItemDataManager::getInstance()->getItemById(shown));
    refreshBuyButtons();
}

// Only the selected good shows its buttons.
void DressStore::refreshBuyButtons()
{
    auto* cell = itemTable_->getSelectedItem<DressStoreScrollItem>();
    if (!cell) return;
    const int itemId = cell->line().itemId;
    // What already lies in this shop's bag is part of the question, so the answer can change with
    // each add or removal.
    cell->setBuyLayerEnabled(ShopConfigHelper::isForSaleToHer(money(), itemId, shopBag_.count(storeType_, itemId)));
}

// --- the bag ---

void DressStore::onItemAddBagEvent(DressStoreScrollItem* cell)
{
    // The flag holds back further taps until flyToBag calls its second callback. The bag itself
    // changes at once; the label follows with the first callback.
    if (addingToBag_ || cell->isLocked()) return;
    playButtonEffect();
    shopBag_.add(storeType_, cell->line());
    refreshBuyButtons();
    addingToBag_ = true;
    flyToBag(
        *this, *cell, [this] { initShopCartCount(); }, [this] { addingToBag_ = false; });
}

void DressStore::initShopCartCount()
{
    write("general_shop_count_label", std::to_string(shopBag_.linesOf(storeType_).size()));
}

void DressStore::deleteShopBagData(DressStoreType shop, int itemId)
{
    // The cart may remove a line of another shop than the one on show. The label and the buttons
    // still follow storeType_.
    shopBag_.remove(shop, itemId);
    initShopCartCount();
    refreshBuyButtons();
}

void DressStore::onShopBagButtonEvent()
{
    // Just the bag of the shop on show is looked at; goods kept for another shop don't open the
    // cart from here.
    if (shopBag_.linesOf(storeType_).empty()) return tell("1125");
    showShopCartDialog(storeType_);
}

void DressStore::showShopCartDialog(DressStoreType shop)
{
    auto* cart = engine::create<DressStoreShopCartDialog>(this);
    if (!cart) return;
    cart->show(this);
    cart->reload(shop);
    // Clearing cartDialog_ on closing is what makes openCart return null afterwards.
    cart->setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) { cartDialog_ = nullptr; });
    cartDialog_ = cart;
}

// The cast relies on showShopCartDialog storing a ShopCartDialog here. Null stays null.
ShopCartDialog* DressStore::openCart() const { return static_cast<ShopCartDialog*>(cartDialog_.get()); }
