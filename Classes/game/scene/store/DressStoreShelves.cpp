/*
 * Builds the three tables of the store and passes a choice down from shop to category to good.
 * Changing the shop resets the model and empties the goods; choosing a category fills them through
 * recordsOf and the filter; selecting a good puts it on the model and refreshes its buttons.
 * storeType_, category_ and filter_ say what is on the shelf, so they are set before the goods are
 * collected. initShelves has to run first, as it creates the tables. A timer compares the running
 * sales once a second, and onSalesChanged renews whatever shows a price.
 */
#include "Classes/game/scene/store/DressStore.h"

#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/dressup/menu/ClothesFilterDialog.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/DressStoreMenuItems.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/scene/store/ShopCartDialog.h"
#include "Classes/game/scene/store/StoreGestures.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/store/ShopSales.h"
#include "engine/core/Events.h"
#include "framework/bridge/QzUtils.h"

// Shops, categories and goods, and what she tries on.
namespace {

using enum SideDressType;
using gxlib::GXItemData;

constexpr DressStoreType shops[] = {DressStoreType::Boutique, DressStoreType::Mystery, DressStoreType::Crown,
                                    DressStoreType::Trophy, DressStoreType::HeartValue};
constexpr SideDressType categories[] = {Sale,  Featured, Hair,        Dress, Top,     Bottom, Coat,
                                        Socks, Shoes,    Accessories, Bag,   Special, Makeup};
constexpr int GoodsPerRow = 2, LastCategoryInView = 8;

void play(const char* sound) { AudioHelper::getInstance()->playGameEffect(sound); }

// A fingerprint of the sales, mixing ids of goods with numbers of shops. It is compared as a whole
// with an earlier one, so the fixed order of the loops matters, and the mystery shop appearing
// twice does no harm.
std::vector<int> runningSales()
{
    const ShopSales sales;
    std::vector<int> running;
    for (const auto& sale : FashionshopSaleTemplate::all())
        if (sales.inBoutique(sale.id())) running.push_back(sale.id());
    for (const auto& sale : TokenshopSaleTemplate::all())
        if (sales.forTokens(sale.id())) running.push_back(sale.id());
    for (const DressStoreType shop : shops)
        if (ShopConfigHelper::isInDiscountActivity(shop)) running.push_back(static_cast<int>(shop));
    if (GameQuestions::get().isMysteryEventOpen()) running.push_back(static_cast<int>(DressStoreType::Mystery));
    return running;
}

bool isSoldLater(int itemId)
{
    // A time of 0 means that the good has no opening time.
    const int time = TokenshopTemplate::get(itemId).time;
    return time > 0 && ScheduleManager::getServerTime() < TextHelper::configTimeToUTCTime(time);
}

} // namespace

void DressStore::initShelves()
{
    tabMenu_ = StoreTable::in<DressStoreTabItem>(need<QzLayer>("tab_rect"), need<QzLayer>("tab_shop_layer"),
                                                 GXScrollType::Horizontal);
    tabMenu_->onChosen = [this](StoreCell* tab) {
        onTabLayerClickEvent(static_cast<DressStoreType>(tab->getItemId()));
    };
    categoryMenu_ = StoreTable::in<DressStoreCategoryItem>(need<QzLayer>("menu_rect"), need<QzLayer>("menu_type_layer"),
                                                           GXScrollType::Vertical);
    categoryMenu_->onChosen = [this](StoreCell* entry) {
        onCategoryMenuClickEvent(static_cast<SideDressType>(entry->getItemId()));
    };
    itemTable_ = StoreTable::in<DressStoreScrollItem>(need<QzLayer>("item_rect"), need<QzLayer>("item_layer"),
                                                      GXScrollType::Vertical, GoodsPerRow);
    itemTable_->onChosen = [this](StoreCell* good) {
        play("Common:button3");
        selectGood(good->index);
    };
    initTabMenu();
    showFilterState();
    // Noted before the watch begins, or the first tick would take the sales already running for a
    // change.
    sales_ = runningSales();
    schedule(
        "watchSales", [this](float) { watchSales(); }, 1);
}

// --- shops ---

void DressStore::initTabMenu()
{
    Records tabs;
    for (const DressStoreType shop : shops)
        if (ShopConfigHelper::IsUnlockDressStoreByType(shop))
            tabs.push_back(GXItemData::create(static_cast<int>(shop)));
    tabMenu_->setItems(tabs, -1);
    // Filling the menu drops its selection, so the current shop is selected again. onSalesChanged
    // relies on this as well.
    tabMenu_->setSelectedByIndex(tabMenu_->indexOf(static_cast<int>(storeType_)));
}

// All but its goods.
void DressStore::changeShop(DressStoreType shop)
{
    // Set first: the category menu and the bag count further down both read it.
    storeType_ = shop;
    // The shop must have a tab, so it has to be unlocked.
    auto* tab = tabMenu_->getItemById<DressStoreTabItem>(static_cast<int>(shop));
    tab->hideReddot();
    tabMenu_->setSelectedByIndex(tab->index);
    // Leaving the mystery shop ends its countdown; openMysteryShop starts it again when that shop
    // is entered.
    stopMysteryTimer();
    previewModel_->resetToDefault();

    const bool isMystery = shop == DressStoreType::Mystery;
    need<Node>("general_store_layer")->setVisible(!isMystery);
    need<Node>("mysteryshop_offers")->setVisible(isMystery);
    // One table serves all the shops. It is emptied, then moved and resized to the frame of the
    // layout in use.
    const auto* shelf = need<Node>(isMystery ? "mysteryshop_item_rect" : "general_item_rect");
    setDressItemScrollData({}, 0, false);
    need<Node>("item_rect")->setPosition(shelf->position());
    itemTable_->setRect({{}, shelf->contentSize()});
    // The mystery shop has no categories. The old entries and their selection stay behind the
    // scenes, which lets her return to the category she left.
    if (!isMystery) initCategoryMenu();

    write("title_text_label", DressStoreTabItem::getDressStoreTitle(shop));
    showMoney();
    initShopCartCount();
}

void DressStore::onTabLayerClickEvent(DressStoreType shop)
{
    play("Common:button2");
    // Read before changeShop, which fills the category menu anew and drops the selection. From
    // dresses in one shop she comes to dresses in the next; from a sale she comes to the featured
    // goods, as the next shop may have no sale.
    const bool keepsCategory = category_ != Sale && categoryMenu_->getSelectedItem();
    changeShop(shop);
    if (shop == DressStoreType::Mystery) return openMysteryShop();
    setDressStoreItemsByType(keepsCategory ? category_ : Featured);
}

// --- categories ---

void DressStore::initCategoryMenu()
{
    Records entries;
    for (const SideDressType category : categories) {
        if (category == Sale && !ShopConfigHelper::isInDiscountActivity(storeType_)) continue;
        // The sale's button needs the shop to know which countdown to show.
        entries.emplace_back(GXItemData::create(static_cast<int>(category)))
            ->setItem("type", static_cast<int>(storeType_));
    }
    categoryMenu_->setItems(entries, -1);
}

void DressStore::onCategoryMenuClickEvent(SideDressType category)
{
    // Taps closer together than the given interval are dropped, but not while the guide has a
    // command running.
    if (!guideCommand() && !QzUtils::canClick("store_category_entry", 500)) return;
    play("Common:button2");
    setDressStoreItemsByType(category);
}

void DressStore::setSelectedItemByItemId(int itemId)
{
    if (storeType_ == DressStoreType::Mystery) return initMysteryStoreScrollItems();
    const DressItem* dress = ItemMarks::dressOf(ItemDataManager::getInstance()->getItemById(itemId));
    const bool isOnSale = ShopConfigHelper::isInDiscount(itemId) || ShopConfigHelper::isInTokenShopDiscount(itemId);
    // Something that isn't a dress has no category of its own and goes to the featured goods, or
    // to the sale if the shop has one.
    SideDressType category = dress ? DressTypeToSideDressType(ItemTypeToDressType(dress->type)) : Featured;
    // During the shop's sale a reduced dress is looked for there. One at its usual price keeps the
    // category of its type.
    if (ShopConfigHelper::isInDiscountActivity(storeType_) && (!dress || isOnSale)) category = Sale;
    // She is told that it is sold later, and the category still opens.
    if (dress && !isOnSale && isSoldLater(itemId)) tell("1338");
    setDressStoreItemsByType(category, itemId);
}

void DressStore::setDressStoreItemsByType(SideDressType category, int itemId)
{
    // A category that isn't in the menu falls back to the first entry. If a sale has just ended,
    // Sale isn't found and index 0 is Featured.
    const int index = std::max(categoryMenu_->indexOf(static_cast<int>(category)), 0);
    const bool wasInSight = categoryMenu_->isInScreen(categoryMenu_->getItem(index));
    categoryMenu_->setSelectedByIndex(index);
    // Entries up to index 8 don't cause scrolling, nor do later ones that were in sight already.
    if (index > LastCategoryInView && !wasInSight) categoryMenu_->scrollToItemByIndex(index);
    // Read back from the entry that was really selected, which may not be the one asked for.
    // recordsOf depends on it.
    category_ = categoryMenu_->getSelectedItem<DressStoreCategoryItem>()->category();
    const auto goods = ShopConfigHelper::getItemsInStore(money(), category_);
    // hasGoods is about the list before filtering, so an empty shelf can tell a filter without
    // matches from a category without goods.
    setDressItemScrollData(recordsOf(goods, filter_), itemId, !goods.empty());
}

// --- goods ---

DressStore::Records DressStore::recordsOf(const std::vector<DressStoreItemStruct>& goods,
                                          const ItemDataManager::Filter& filter) const
{
    Records records;
    for (const DressStoreItemStruct& good : goods) {
        ItemBase* item = ItemDataManager::getInstance()->getItemById(good.itemId);
        const DressItem* dress = ItemMarks::dressOf(item);
        // Goods that aren't dresses are left out even if the filter is empty.
        if (!dress || !dressIsInFilter(*dress, filter)) continue;
        GXItemData* record = records.emplace_back(GXItemData::create(good.itemId));
        record->item = item;
        record->setItem("type", static_cast<int>(storeType_));
        record->setItem("currency", good.currency);
        record->setItem("price", good.price);
        record->setItem("unlock", good.unlock);
        // The former price and its percentage are given only in the sale category, so elsewhere
        // the cell crosses nothing out.
        if (category_ != Sale) continue;
        record->setItem("originalPrice", good.originalPrice);
        record->setItem("saleDiscount", storeType_ == DressStoreType::Boutique
                                            ? FashionshopSaleTemplate::get(good.itemId).sale
                                            : TokenshopSaleTemplate::get(good.itemId).sale);
    }
    return records;
}

void DressStore::setDressItemScrollData(const Records& records, int itemId, bool hasGoods)
{
    itemTable_->setItems(records, -1);
    // The handlers are given to the cells after each filling, as setItems has just put the new
    // records in place.
    for (int i = 0; auto* cell = itemTable_->getItem<DressStoreScrollItem>(i); ++i)
        cell->setItemEvent([this](auto* good) { onItemBuyEvent(good); },
                           [this](auto* good) { onItemAddBagEvent(good); });
    // The good that the tips describe may no longer be on the shelf.
    tipsHelper_.setItemView(nullptr);
    // Looks for the record's id, which is the item's id in the shops with categories. An id that
    // isn't found leaves everything unselected.
    if (const int index = itemTable_->indexOf(itemId); index >= 0) {
        itemTable_->scrollToItemByIndex(index);
        selectGood(index);
    }
    need<Node>("all_get_layer")->setVisible(records.empty() && storeType_ != DressStoreType::Mystery);
    if (!records.empty()) return;
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("comment_area"),
                                      TextHelper::translateEntryById(hasGoods ? "1128" : "1116"))
        ->setHAlign(HAlign::Center);
}

void DressStore::selectGood(int index)
{
    // Selected first, because refreshBuyButtons works on the table's selected cell. The index must
    // belong to a cell.
    itemTable_->setSelectedByIndex(index);
    const ItemBase* item = itemTable_->getItem<DressStoreScrollItem>(index)->getItemData();
    tipsHelper_.setItemView(item);
    setModelDress(item, true);
    refreshBuyButtons();
}

void DressStore::setModelDress(const ItemBase* item, bool wear)
{
    if (wear) return tryOn(*previewModel_, item);
    const DressItem* dress = ItemMarks::dressOf(item);
    if (!dress) return;
    const DressType slot = ItemTypeToDressType(dress->type);
    // Taking off: makeup goes back to the default, other slots are set to 0, and the default hair
    // stays on.
    if (slot == DressType::Makeup) {
        previewModel_->onModelItemChange(slot, ClothesSet::defaultMakeup, false, true);
    } else if (dress->id != ClothesSet::defaultHair) {
        previewModel_->onModelItemChange(slot, 0, slot <= DressType::Coat, true);
    }
}

void DressStore::onResertButtonEvent()
{
    previewModel_->resetToDefault();
    tipsHelper_.setItemView(nullptr);
    // An index of -1 selects nothing, so refreshBuyButtons then finds no cell to change.
    itemTable_->setSelectedByIndex(-1);
}

// --- the filter ---

bool DressStore::setFilter(const ItemDataManager::Filter& filter)
{
    if (storeType_ == DressStoreType::Mystery) return false;
    // The new filter is tried out before it is kept. If nothing would be left, false is returned
    // and the shelf and the former filter stay as they are.
    const Records records = recordsOf(ShopConfigHelper::getItemsInStore(money(), category_), filter);
    if (records.empty()) return false;
    filter_ = filter;
    setDressItemScrollData(records, 0, true);
    showFilterState();
    return true;
}

void DressStore::onDressFilterBtnClicked()
{
    if (!QzUtils::canClick("DressStoreFilterBtn", 500)) return;
    // With a filter set, the button removes it and fills the category again; without one, it opens
    // the dialog.
    if (!filter_.empty()) {
        filter_.clear();
        showFilterState();
        return setDressStoreItemsByType(category_);
    }
    if (auto* dialog = ClothesFilterDialog::create(this, [this](const auto& filter) { return setFilter(filter); }))
        dialog->show(this);
}

void DressStore::showFilterState()
{
    // The picture follows what a tap would do: "filteron" while there is no filter, "filteroff"
    // while there is one to remove.
    need<QzSprite>("fliter_btn")
        ->loadSpriteTexture(filter_.empty() ? "game/ui/system/fashionShop/shop_btn_filteron.png"
                                            : "game/ui/system/fashionShop/shop_btn_filteroff.png");
    writeOwnText("filter_label")->setVisible(filter_.empty());
    writeOwnText("filter_off_label")->setVisible(!filter_.empty());
}

// --- sales ---

bool DressStore::watchSales()
{
    std::vector<int> running = runningSales();
    if (running == sales_) return false;
    // Stored before the event goes out, so that a check made by a listener, or the next tick,
    // doesn't report the same change twice.
    sales_ = std::move(running);
    Events::get().dispatch("EVENT_REFRESH_STOREITEM");
    return true;
}

// No price that was shown before may be trusted.
void DressStore::onSalesChanged()
{
    // Noted here too, so that a change which got here in another way isn't reported again by the
    // next tick.
    sales_ = runningSales();
    closeBuyPopup();
    // The bag gets its new prices before the count and the cart are drawn from it.
    shopBag_.reprice();
    initShopCartCount();
    if (ShopCartDialog* cart = openCart()) cart->reload(cart->currentTab());
    initTabMenu();
    if (storeType_ == DressStoreType::Mystery) return initMysteryStoreScrollItems();
    // The sale's entry may have come or gone, so the menu is rebuilt before a category is selected
    // in it. If the current one is gone, the first entry takes its place.
    initCategoryMenu();
    setDressStoreItemsByType(category_);
}
