/*
 * Shows the goods of the shops in three forms: a grid of goods, a grid of mystery shop offers, and
 * a scrolling table of goods. Each entry copies a design layer into itself and is drawn by the
 * same few helpers, which tell the two designs apart by the prefix of their node names. The grids
 * build all their entries when they are created. The table fills a cell when it enters and empties
 * it when its data is removed, so drawing has to overwrite whatever the cell showed before.
 */
#include "Classes/game/scene/store/StoreMenus.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Prices.h"
#include "config/tables/Shops.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int PerRow = 4;
constexpr float BetweenGoods = 16, BetweenRows = 7, Slide = 0.01f, Fade = 0.15f;
constexpr std::size_t LongestName = 7;
constexpr char LoadTimer[] = "LoadDressStoreItemData";
// The nodes of the two designs differ only in how their names begin.
const std::string Good = "item_", Offer = "mysteryshop_item_";

const ItemBase* itemOf(int id) { return ItemDataManager::getInstance()->getItemById(id); }

// The design is only a pattern: it is hidden, and the entry takes over its size and gets a copy of
// its nodes.
LayoutPart faceOf(QzLayer* entry, QzLayer* design)
{
    design->setVisible(false);
    entry->useAnchor(0, 0);
    entry->setContentSize(design->contentSize());
    return LayoutPart::copy(design, entry);
}

void showItem(const LayoutPart& face, const std::string& prefix, const ItemBase& item)
{
    QzSprite* icon = face.sprite(prefix + "icon");
    // Recipes are drawn larger and slightly tilted. Scale and rotation are set for other items
    // too, because a cell may have shown a recipe before.
    if (PBase::initItemIcon(icon, &item)) {
        icon->setScale(isRecipe(item.id) ? 1.2f : 0.8f);
        icon->setRotation(isRecipe(item.id) ? 5 : 0);
    }
    face.write(prefix + "name_label", TextHelper::subLongString(item.name, LongestName));
    face.show(prefix + "owned_icon", item.count > 0);
}

// Here the ItemCount is a sum of money: its itemId is the currency, its count the amount.
void showPrice(const LayoutPart& face, const std::string& prefix, ItemCount price)
{
    PBase::initItemIcon(face.sprite(prefix + "price_icon"), price.itemId);
    face.write(prefix + "price_label", std::to_string(price.count));
}

void showGood(const LayoutPart& face, int storeCurrencyId, const ItemBase& item, int level)
{
    showItem(face, Good, item);
    showPrice(face, Good, ShopConfigHelper::getItemPriceInfo(storeCurrencyId, item.id));
    // A level of 0 means that there is nothing to unlock. The marks are then hidden and the text
    // emptied, which also clears a reused cell.
    for (const char* mark : {"item_lock_icon", "item_unlock_icon", "item_level_normal"}) face.show(mark, level > 0);
    face.write("item_unlock_level", level > 0 ? TaskConfigHelper::getTaskSerial(level) : "");
    face.showPicture("item_level_normal", TaskConfigHelper::isAdvancedTask(level)
                                              ? "game/ui/common/icon/shop_master_icon.png"
                                              : "game/ui/common/icon/shop_nomal_icon.png");
}

void showSelection(const LayoutPart& face, const std::string& prefix, bool selected, bool locked)
{
    // Locked wins over selected: a locked good that is selected keeps the locked frame, but its
    // selected mark is shown.
    const char* frame = locked ? "cloth_frame002" : selected ? "cloth_frame_choose001" : "cloth_frame";
    face.show(prefix + "selected", selected);
    face.showPicture(prefix + "bg", std::string("game/ui/common/button/fashion_shop_item_frame/") + frame + ".png");
}

template <class Menu>
auto* entryOf(const Menu& menu, int itemId)
{
    // If no entry matches, the index ends one past the last, and the result is what the menu
    // returns there. reloadAllDisPrice() counts on that being null.
    int index = 0;
    while (index < menu.getMenuItemCount() && menu.getMenuItemByIndex(index)->getItemBase()->id != itemId) ++index;
    return menu.getMenuItemByIndex(index);
}

} // namespace

// --- the grid of goods ---

bool StoreMenuItem::init(QzLayer* design, int storeCurrencyId, const ShopConfigHelper::MenuItem& good)
{
    item_ = itemOf(good.itemId);
    // An item that the catalogue doesn't know makes init() fail, and the menu leaves this good
    // out.
    if (!item_) return false;
    face_ = faceOf(this, design);
    showGood(face_, storeCurrencyId, *item_, good.unlock);
    // Before the selection, whose frame depends on the lock.
    setLockStatus(good.unlock > 0);
    setSelectStatus(false);
    return true;
}

void StoreMenuItem::setSelectStatus(bool selected)
{
    MenuItemBase::setSelectStatus(selected);
    showSelection(face_, Good, selected, getLockStatus());
}

// Reads the stock again, so calling it after a purchase brings the mark up to date without
// redrawing the rest.
void StoreMenuItem::setItemOwnedStatus() { face_.show("item_owned_icon", item_->count > 0); }

StoreMenu* StoreMenu::create(int storeCurrencyId, SideDressType category, const Rect& view, QzLayer* design)
{
    std::vector<StoreMenuItem*> entries;
    // The featured category isn't a type of clothing and has a list of its own.
    for (const auto& good : category == SideDressType::Featured
                                ? ShopConfigHelper::getHotItemListInStore(storeCurrencyId)
                                : ShopConfigHelper::getItemListInStore(storeCurrencyId, category))
        if (auto* entry = engine::create<StoreMenuItem>(design, storeCurrencyId, good)) entries.push_back(entry);
    return engine::create<StoreMenu>(view, entries, ScrollRowInfo{PerRow, BetweenGoods}, BetweenRows, 0.f);
}

StoreMenuItem* StoreMenu::getMenuItemById(int itemId) const { return entryOf(*this, itemId); }

// --- the grid of offers ---

bool StoreMysteryShopItem::init(QzLayer* design, const DressStoreItemStruct& offer)
{
    // Kept first, as setPrice() takes the currency from it.
    offer_ = offer;
    item_ = itemOf(offer.itemId);
    if (!item_) return false;
    face_ = faceOf(this, design);
    showItem(face_, Offer, *item_);
    setPrice(offer.price, offer.discount, offer.isSaleLimit);
    setSelectStatus(false);
    return true;
}

// Takes the full price and works out the discounted one itself, so don't pass a price that is
// already reduced. The currency stays that of the offer.
void StoreMysteryShopItem::setPrice(int price, int discount, bool limited)
{
    showPrice(face_, Offer, {offer_.currency, discountedPrice(price, discount)});
    showDiscountBadge(face_, discount, limited);
}

void StoreMysteryShopItem::setSelectStatus(bool selected)
{
    MenuItemBase::setSelectStatus(selected);
    // Offers have no lock, so only the selection decides the frame.
    showSelection(face_, Offer, selected, false);
}

void StoreMysteryShopItem::setItemOwnedStatus() { face_.show("mysteryshop_item_owned_icon", item_->count > 0); }

StoreMysteryShopMenu* StoreMysteryShopMenu::create(const Rect& view, QzLayer* design)
{
    std::vector<StoreMysteryShopItem*> entries;
    for (const DressStoreItemStruct& offer : ShopConfigHelper::getItemsInMysteryStore())
        if (auto* entry = engine::create<StoreMysteryShopItem>(design, offer)) entries.push_back(entry);
    return engine::create<StoreMysteryShopMenu>(view, entries, ScrollRowInfo{PerRow}, BetweenRows, 0.f);
}

StoreMysteryShopItem* StoreMysteryShopMenu::getMenuItemById(int itemId) const { return entryOf(*this, itemId); }

void StoreMysteryShopMenu::reloadAllDisPrice()
{
    for (int i = 0; StoreMysteryShopItem* entry = getMenuItemByIndex(i); ++i) {
        // Price and discount come from the table, not from the offer that the entry was made with,
        // and the sale is no longer shown as limited.
        const MysteryshopTemplate& offer = MysteryshopTemplate::get(entry->getItemId());
        entry->setPrice(offer.Price, offer.discount, false);
    }
}

// --- the table ---

bool StoreScrollMenuItem::init(QzLayer* design)
{
    design_ = design;
    face_ = faceOf(this, design);
    // Stays hidden until loadItemData() has filled it, so the bare design isn't seen.
    face_.root()->setVisible(false);
    return QzListCell::init(convertToQzBase(face_.root()), design->contentSize());
}

const ItemBase* StoreScrollMenuItem::getItemBase() const
{
    return itemOf(loadData.as<ShopConfigHelper::MenuItem>().itemId);
}

void StoreScrollMenuItem::onItemEnter(CusTableItemLoadType type)
{
    // Entering again does nothing until removeLoadedData() has reset the flag.
    if (std::exchange(loaded, true)) return;
    if (type == CusTableItemLoadType::Now) return loadItemData();
    // Unless the data is wanted now, it is loaded a frame later, so the work isn't done while the
    // cell is entering.
    scheduleOnce(
        LoadTimer, [this](float) { loadItemData(); }, 1 / 60.f);
}

void StoreScrollMenuItem::loadItemData()
{
    const ItemBase* item = getItemBase();
    // The cell of an unknown item stays hidden.
    if (!item) return;
    // The record's value is the shop's currency, and its data is the good.
    showGood(face_, loadData.value, *item, loadData.as<ShopConfigHelper::MenuItem>().unlock);
    // showGood() leaves the frame alone, so the selection is drawn here. It may have been set
    // before the cell was loaded.
    setIsSelected(selected);
    face_.root()->setVisible(true);
}

void StoreScrollMenuItem::removeLoadedData()
{
    // The selection is cleared as well, or the next good in this cell would inherit it.
    loaded = selected = false;
    // A load still waiting would otherwise fill and show the cell after it was emptied.
    unschedule(LoadTimer);
    face_.root()->setVisible(false);
}

void StoreScrollMenuItem::setIsSelected(bool on)
{
    selected = on;
    showSelection(face_, Good, on, loadData.as<ShopConfigHelper::MenuItem>().unlock > 0);
}

void StoreScrollMenuItem::setItemEvent(TouchCallback onClick)
{
    noClickMoveEffect();
    // Touches go on to the table beneath, so it can be dragged by its cells.
    setTouchSwallowsTouches(false);
    setOnClick(std::move(onClick));
}

StoreScrollMenu* StoreScrollMenu::create(const Rect& view, QzLayer* design)
{
    return engine::create<StoreScrollMenu>(CusTableScrollType::Vertical, view,
                                           engine::create<StoreScrollMenuItem>(design), PerRow);
}

StoreScrollMenuItem* StoreScrollMenu::getMenuItemById(int itemId) const
{
    // Cells of unknown items have no item and are passed over.
    for (int i = 0; auto* cell = getItem<StoreScrollMenuItem>(i); ++i)
        if (cell->getItemBase() && cell->getItemBase()->id == itemId) return cell;
    return nullptr;
}

void StoreScrollMenu::setAnimating(bool animating)
{
    isAnimating_ = animating;
    setDragEnabled(!animating);
}

void StoreScrollMenu::playEnterAni()
{
    setAnimating(true);
    // Transparent before it moves. The slide takes only 0.01 seconds against 0.15 for the fade, so
    // the list is in place before it can be seen.
    setOpacityAndChildren(0);
    runActionFadeIn(Fade);
    runAction(act::moveTo(Slide, getSavedPosition()));
    runActionDelay(Fade, [this] { setAnimating(false); });
}

void StoreScrollMenu::playMoveToBottonAni(std::function<void()> onGone)
{
    // As far down as the view is high, which takes the list out of it.
    const Vec2 down{0, -getViewRect().height};
    // With nothing to fade, the list is moved and onGone runs at once, before this method returns.
    if (getItemCount() == 0) {
        setPosition(position() + down);
        return onGone();
    }
    // Not undone here: the list stays locked after onGone until playEnterAni() has finished or
    // setAnimating(false) is called.
    setAnimating(true);
    runActionFadeOut(Fade);
    runAction(act::moveBy(Slide, down));
    runActionDelay(Fade, std::move(onGone));
}
