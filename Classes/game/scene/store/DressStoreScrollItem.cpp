/*
 * Draws one good from its record and hands taps on it to the store. loadItemData fills the whole
 * cell and then applies again what the setters have kept in members, so these may be called before
 * the cell is loaded. The price on show and the one used for a purchase both come from line(),
 * which keeps them the same. When the record is removed, the selection and the state of the buy
 * button are reset, while limits and marks stay.
 */
#include "Classes/game/scene/store/DressStoreScrollItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/PriceRow.h"
#include "Classes/game/util/items/ItemBase.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Prices.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int FullPrice = 100;
constexpr char OpeningTimer[] = "OPENTIME";

// Climbs from a cell to the table that holds it. Null if there is none, and taps are then ignored.
const StoreTable* tableOf(const Node* node)
{
    while (node && !dynamic_cast<const StoreTable*>(node)) node = node->parent();
    return static_cast<const StoreTable*>(node);
}

} // namespace

std::string discountText(int percentToPay) { return "-" + std::to_string(FullPrice - percentToPay) + "%"; }

void showDiscountBadge(const LayoutPart& cell, int percentToPay, bool isOfEvent)
{
    // At most one of the two badges is shown. The label of the other is emptied, so that a cell in
    // use again keeps no old text.
    const bool isUsual = percentToPay != FullPrice && !isOfEvent, isSpecial = percentToPay != FullPrice && isOfEvent;
    cell.show("sale_discount_bg", isUsual);
    cell.write("sale_discount_label", isUsual ? discountText(percentToPay) : "");
    cell.show("limit_sale_discount_bg", isSpecial);
    cell.write("limit_sale_discount_label", isSpecial ? discountText(percentToPay) : "");
}

// --- the record ---

void DressStoreScrollItem::setLoadData(gxlib::GXItemData* record)
{
    StoreCell::setLoadData(record);
    setName("good_" + std::to_string(getItemId()));
}

// A cell without a record counts as locked, so it shows no buttons and can't be put into the bag.
bool DressStoreScrollItem::isLocked() const { return !data || number("unlock") > 0; }

DressStoreItemPriceStruct DressStoreScrollItem::line() const
{
    const ItemBase* item = getItemData();
    // A missing item gives id 0, and a missing discount means the full price.
    return {item ? item->id : 0, number("currency"), discountedPrice(number("price"), number("discount", FullPrice))};
}

void DressStoreScrollItem::removeLoadedData()
{
    StoreCell::removeLoadedData();
    // Otherwise the timer would go on writing to a cell that has no record.
    unschedule(OpeningTimer);
    setBuyLayerEnabled(true);
    setIsSelected(false);
}

// --- filling ---

void DressStoreScrollItem::onLoad()
{
    // Refers to the member rather than copying it, so handlers that are set after loading, or
    // replaced later, are the ones that get called.
    const auto calls = [this](const Handler& handler) {
        return [this, &handler](Node*, QzTouchEvent& event) {
            const StoreTable* table = tableOf(this);
            // Works on a copy, because the call may lead to setItemEvent, which would replace the
            // function while it is running. Taps on a part of the cell that is scrolled out of the
            // table's view don't count.
            if (const Handler call = handler; call && table && table->isInView(event)) call(this);
        };
    };
    face().onClick("item_buy_mask", calls(onBuy_), false);
    face().onClick("addbag_layer", calls(onAddToBag_), true);
    face().writeOwnText("item_sold_label");
}

void DressStoreScrollItem::loadItemData()
{
    StoreCell::loadItemData();
    const auto shop = static_cast<DressStoreType>(number("type"));
    const ItemBase* item = getItemData();
    setBaseView();
    setPriceView();
    setSaleView();
    showOpeningTime();
    face().write("limit_num_label", itemsPerPurchase() > 1 ? "x" + std::to_string(itemsPerPurchase()) : "");
    face().show("addbag_layer", shop != DressStoreType::Mystery && shop != DressStoreType::Trophy);
    face().show("item_unlock_layer", isLocked());
    if (isLocked()) face().write("item_unlock_level", ItemMarks::levelText(number("unlock")));

    // From here on the kept state is drawn. Ownership alone is read afresh from the item.
    setlimitTimes(bought_, limit_);
    setDyeIconVisible(hasDyeMark_);
    setLuckIconVisible(hasWishMark_);
    setItemOwnedStatus(item && item->count > 0);
    setBuyLayerEnabled(canBuy_);
    setIsSelected(selected);
}

void DressStoreScrollItem::setBaseView()
{
    const ItemBase* item = getItemData();
    QzSprite* icon = face().sprite("item_icon");
    // The icon is shown only if initItemIcon reports success.
    face().show("item_icon", PBase::initItemIcon(icon, item));
    if (icon && item) icon->setScale(0.8f);
    face().write("item_name_label", item ? ItemMarks::shortName(*item) : "");
    ItemMarks::showEventBadge(face().sprite("item_event"), item);
}

void DressStoreScrollItem::setPriceView()
{
    const DressStoreItemPriceStruct now = line();
    const int former = number("originalPrice");
    // With an original price of 500, a price of 350 and a saleDiscount of 70, the cell shows 350,
    // 500 crossed out and "-30%". Without an original price, or with an equal one, all of that is
    // hidden.
    const bool wasDearer = former > 0 && former != now.price;
    face().show("item_price_layer", now.moneyType != 0);
    face().show("oldprice_layer", wasDearer);
    face().show("per_layer", wasDearer);
    if (wasDearer) face().write("event_per_label", discountText(number("saleDiscount", FullPrice)));
    PriceTag tag{now.moneyType, std::to_string(now.price)};
    if (wasDearer) tag.formerAmount = std::to_string(former);
    PriceRow{.icon = "item_price_icon",
             .amount = "item_price_label",
             .formerAmount = "oldprice_label",
             .strike = "oldprice_line"}
        .show(face().root(), tag);
}

void DressStoreScrollItem::setSaleView()
{
    // This is the discount of the mystery shop's offers. Goods on sale in the other shops carry
    // "saleDiscount" instead, which setPriceView shows.
    const int discount = number("discount", FullPrice);
    face().show("item_sale_layer", discount != FullPrice);
    showDiscountBadge(face(), discount, data && data->getItemBoolean("issalelimit", false));
}

void DressStoreScrollItem::showOpeningTime()
{
    const auto* place = face().find<QzLayer>("item_opentime_label");
    // Seconds until the good can be bought. At 0 or below, the layer is hidden and the timer ends
    // itself.
    const int left = number("opentime") - ScheduleManager::getServerTime();
    face().show("item_opentime_layer", left > 0);
    if (left <= 0 || !place) return unschedule(OpeningTimer);
    // The label's user string is the pattern; the time takes the place of its "<surplus_time>".
    face().write("item_opentime_label",
                 TextHelper::fillIn(place->getUserString(), {{"<surplus_time>", TextHelper::formatDuring(left)}}));
    // The timer calls this same method, so it is scheduled only if it isn't running already.
    if (!isScheduled(OpeningTimer))
        schedule(
            OpeningTimer, [this](float) { showOpeningTime(); }, 1);
}

// --- what its owner tells it ---

void DressStoreScrollItem::setIsSelected(bool on)
{
    selected = on;
    face().show("item_selected", on);
    // A locked good keeps its name in view even when selected.
    face().show("item_buy_layer", on && !isLocked());
    face().show("item_name_layer", !on || isLocked()); // where the buttons take its place
}

void DressStoreScrollItem::setItemEvent(Handler onBuy, Handler onAddToBag)
{
    onBuy_ = std::move(onBuy);
    onAddToBag_ = std::move(onAddToBag);
}

void DressStoreScrollItem::setBuyLayerEnabled(bool enabled)
{
    // Kept first, so that the state isn't lost if the layout has no buttons yet; loadItemData
    // applies it again.
    canBuy_ = enabled;
    const bool isHers = getItemData() && getItemData()->count > 0;
    face().write("item_buy_label", TextHelper::translateEntryById(enabled  ? "7122011"
                                                                  : isHers ? "7122028"
                                                                           : "7122029"));
    auto* buttons = face().find<QzLayer>("item_buy_layer");
    if (!buttons) return;
    buttons->setEnabled(enabled, true);
    buttons->setGrayEnabled(!enabled);
}

void DressStoreScrollItem::setlimitTimes(int bought, int total, int shownBought)
{
    bought_ = bought;
    limit_ = total;
    // 3 bought of 5 leaves 2. A shownBought replaces the number in the text but not in the sold
    // mark: 5 bought of 5 with 4 shown reads 1 left, with the mark on. Without it, bought is
    // capped at the total, so the text never falls below 0.
    const int left = total - (shownBought != -1 ? shownBought : std::min(bought, total));
    face().show("item_sold_icon", total != 0 && bought >= total);
    face().write("item_limit_label", total == 0 ? ""
                                                : TextHelper::fillIn("2741", {{"<surplus_num>", std::to_string(left)},
                                                                              {"<total_num>", std::to_string(total)}}));
}

// The assignment keeps the mark for the next loadItemData while it is being shown.
void DressStoreScrollItem::setDyeIconVisible(bool visible) { face().show("item_dye_icon", hasDyeMark_ = visible); }

void DressStoreScrollItem::setLuckIconVisible(bool visible) { face().show("wish_icon", hasWishMark_ = visible); }

void DressStoreScrollItem::setItemOwnedStatus(bool owned)
{
    const ItemBase* item = getItemData();
    // Special items don't get the mark, even if she has some.
    face().show("item_owned_icon", owned && item && !isSpecialItem(item->id));
}

QzBase* DressStoreScrollItem::getBuyButton()
{
    // A cell that hasn't been loaded has no button to return yet.
    if (!loaded) loadItemData();
    return face().sprite("item_buy_mask");
}
