/*
 * Draws the two kinds of menu cell in the store, the shop tabs and the category buttons, from the
 * id in their records. Pictures and texts of a tab come from one table of shops, looked up by
 * type. Both kinds end their drawing through setIsSelected, which also picks the icon, so a cell
 * that was selected before it was loaded comes out right. The sale's button also runs a timer of
 * its own.
 */
#include "Classes/game/scene/store/DressStoreMenuItems.h"

#include "Classes/game/util/text/TextHelper.h"

namespace {

constexpr char SaleTimer[] = "updateTime";

struct Shop {
    DressStoreType type;
    // The tab and the title may differ: the boutique's tab shows text 1301, its title 500003.
    const char *icon, *nameId, *titleId;
};
constexpr Shop shops[] = {
    {DressStoreType::Boutique, "boutique", "1301", "500003"},  {DressStoreType::Mystery, "mystory", "1333", "1333"},
    {DressStoreType::Crown, "crown", "500014", "1314"},        {DressStoreType::Trophy, "trophy", "1317", "1317"},
    {DressStoreType::HeartValue, "heart", "700083", "700083"},
};

const Shop* shopOf(DressStoreType type)
{
    // A type that isn't listed gives null, which the callers turn into an empty string.
    const Shop* shop = std::ranges::find(shops, type, &Shop::type);
    return shop == std::end(shops) ? nullptr : shop;
}

std::string iconOf(SideDressType category, bool selected)
{
    // These two have one picture each, whether selected or not.
    if (category == SideDressType::Featured) return "game/ui/system/fashionShop/cloth_icon/shop_btn_hot.png";
    if (category == SideDressType::Sale) return "game/ui/system/fashionShop/cloth_icon/shop_btn_sale.png";
    return getSideEntryIconBySideDressType(category, selected);
}

} // namespace

// --- shops ---

// The pictures named "_choose" are those that can still be chosen.
std::string DressStoreTabItem::getDressStoreTabIconFile(DressStoreType type, bool selected)
{
    const Shop* shop = shopOf(type);
    if (!shop) return {};
    // For the crown shop this gives "crown.png" when selected and "crown_choose.png" otherwise.
    return std::string("game/ui/system/fashionShop/shop_icon/") + shop->icon + (selected ? ".png" : "_choose.png");
}

std::string DressStoreTabItem::getDressStoreTabName(DressStoreType type)
{
    return shopOf(type) ? TextHelper::translateEntryById(shopOf(type)->nameId) : "";
}

std::string DressStoreTabItem::getDressStoreTitle(DressStoreType type)
{
    return shopOf(type) ? TextHelper::translateEntryById(shopOf(type)->titleId) : "";
}

void DressStoreTabItem::loadItemData()
{
    StoreCell::loadItemData();
    setName("shop_" + std::to_string(getItemId()));
    face().write("tab_shop_label", getDressStoreTabName(shop()));
    face().show("tab_shop_reddot", ShopConfigHelper::hasNewItemByShop(shop()));
    face().show("event_icon", ShopConfigHelper::isInDiscountActivity(shop()));
    face().writeOwnText("sale_label");
    setIsSelected(selected);
}

void DressStoreTabItem::setIsSelected(bool on)
{
    selected = on;
    face().show("tab_shop_choose_btn", on);
    face().showPicture("tab_shop_icon", getDressStoreTabIconFile(shop(), on));
}

void DressStoreTabItem::hideReddot()
{
    face().show("tab_shop_reddot", false);
    // The dot is hidden at once, and the helper is told as well, because loadItemData asks it
    // again when the tab is next drawn.
    ShopConfigHelper::setNewItemByShop(shop());
}

// --- categories ---

void DressStoreCategoryItem::loadItemData()
{
    StoreCell::loadItemData();
    setName("category_" + std::to_string(getItemId()));
    setIsSelected(selected);
    // A cell that is filled again may have been the sale before; its old timer would go on writing
    // the time on another category.
    unschedule(SaleTimer);
    face().show("event_time_layer", category() == SideDressType::Sale);
    if (category() != SideDressType::Sale) return;
    showSaleTime();
    schedule(
        SaleTimer, [this](float) { showSaleTime(); }, 1);
}

void DressStoreCategoryItem::showSaleTime()
{
    // Relies on the "type" that initCategoryMenu puts into the record. Shops other than the
    // boutique share the token shops' countdown.
    const bool isBoutique = static_cast<DressStoreType>(data->getItemInt("type", 0)) == DressStoreType::Boutique;
    const int left = isBoutique ? ShopConfigHelper::getDiscountCd() : ShopConfigHelper::getTokenShopDiscountCd();
    face().write("event_time_label", TextHelper::formatDuring(left));
}

void DressStoreCategoryItem::setIsSelected(bool on)
{
    selected = on;
    face().show("menu_type_choose_bg", on);
    face().showPicture("menu_type_icon", iconOf(category(), on));
}
