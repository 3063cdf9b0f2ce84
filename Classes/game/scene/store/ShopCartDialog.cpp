/*
 * Runs the checkout dialog with its tabs, lines, totals and buy button. The base class draws
 * whatever its kind returns from linesOf(), countOf() and priceSlots(), and hands the player's
 * wishes back through removeLine() and buy(). reload() rebuilds the whole view for one shop and
 * has to follow init() before there is anything to see; taking out a line only changes the totals
 * and removes one cell. CommonShopCartDialog keeps its own copy of the lines and passes deletions
 * and purchases on as events.
 */
#include "Classes/game/scene/store/ShopCartDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/PriceRow.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "engine/core/Events.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr int BuyButton = 40064, PerRow = 4;
constexpr UILabelConfig OpenTab = 504, OtherTab = 604;
// The timer's name also serves as the sign that a removed line still has its cell in the table.
constexpr char Deleting[] = "deleteShopCartItem";

// The names are the beginnings of node names: "crown" leads to crown_layer, crown_bg,
// crown_bg_choose and crown_label. A shop that isn't listed here has no tab.
constexpr std::pair<DressStoreType, const char*> tabs[] = {
    {DressStoreType::Boutique, "boutique"}, {DressStoreType::Crown, "crown"}, {DressStoreType::HeartValue, "heart"}};

// One line of the cart. It draws from the record that reload() fills, so the keys "currency",
// "price" and "itemnum" must match there.
class ShopCartItem : public StoreCell {
public:
    // The copy has no onDelete yet; reload() gives one to each cell.
    ShopCartItem* clone() override { return engine::create<ShopCartItem>(design()); }

    void onLoad() override
    {
        // Looks up onDelete at the tap, so it may be set after the cell was loaded.
        face().onClick(
            "item_delete_btn", [this](Node*, QzTouchEvent& event) { onDelete(event); }, true);
    }

    void loadItemData() override
    {
        StoreCell::loadItemData();
        setName("line_" + std::to_string(getItemId()));
        const ItemBase* item = ItemDataManager::getInstance()->getItemById(getItemId());
        if (!item) return;
        // How many the line brings, not to be confused with item->count below, which is how many
        // the player owns.
        const int count = data->getItemInt("itemnum", 1);
        PBase::initItemIcon(face().sprite("item_icon"), item);
        face().write("item_name_label", ItemMarks::shortName(*item));
        face().write("item_num_label", count > 1 ? "x" + std::to_string(count) : "");
        face().show("item_owned_icon", item->count > 0);
        ItemMarks::showEventBadge(face().sprite("item_event"), item);
        PriceRow{.icon = "item_price_icon", .amount = "item_price_label"}.show(
            face().root(), {data->getItemInt("currency", 0), std::to_string(data->getItemInt("price", 0))});
    }

    std::function<void(QzTouchEvent&)> onDelete;
};

} // namespace

bool ShopCartDialog::init(PBase* scene)
{
    if (!TipDialog::init("game/json/UI/System/shop/bagcheckout.json", scene)) return false;
    setName("cart");
    setDialogTouchRect("cart_bg");
    showLayoutTexts();
    for (const auto& [shop, name] : tabs) {
        const std::string layer = name + std::string("_layer");
        // Virtual, so the kind of cart decides. Whatever its hasTab() reads must be in place
        // before this init() runs.
        need<Node>(layer)->setVisible(hasTab(shop));
        onTap(layer, [this, shop = shop] { onTabLayerClickEvent(shop); })->noClickMoveEffect();
    }
    // The lines are copied before buy(), which may then change the bag without pulling them away
    // from under itself.
    buyButton_ = putButton(BuyButton, [this] {
        if (const PurchaseLines lines = linesOf(tab_); !lines.empty()) buy(tab_, lines);
    });
    table_ = StoreTable::in<ShopCartItem>(need<QzLayer>("item_rect"), need<QzLayer>("item_layer"),
                                          GXScrollType::Vertical, PerRow);
    return true;
}

bool ShopCartDialog::hasTab(DressStoreType shop) const { return ShopConfigHelper::IsUnlockDressStoreByType(shop); }

void ShopCartDialog::reload(DressStoreType shop)
{
    tab_ = shop;
    // A removal that still waits holds an index into the old list and would take out a wrong cell
    // of the new one. Its line has already left the bag, so nothing is lost.
    unschedule(Deleting);
    for (const auto& [type, tab] : tabs) {
        const std::string name = tab;
        need<Node>(name + "_bg")->setVisible(type != shop);
        need<Node>(name + "_bg_choose")->setVisible(type == shop);
        Label* label = writeOwnText(name + "_label");
        // The text is copied, as the label it comes from is about to be set anew.
        UILabelHelper::reloadLabelWithConfig(label, std::string(label->text()), type == shop ? OpenTab : OtherTab);
    }

    std::vector<gxlib::GXItemData*> records;
    for (const DressStoreItemPriceStruct& line : linesOf(shop)) {
        gxlib::GXItemData* record = records.emplace_back(gxlib::GXItemData::create(line.itemId));
        record->setItem("currency", line.moneyType);
        record->setItem("price", line.price);
        record->setItem("itemnum", countOf(line.itemId));
    }
    // The cells must be there before the loop below can give them their handlers; the loop ends at
    // the first index without a cell.
    table_->setItems(records, -1);
    for (int i = 0; auto* cell = table_->getItem<ShopCartItem>(i); ++i)
        cell->onDelete = [this, cell](QzTouchEvent& event) {
            // Ignores taps on a part of the cell that is scrolled out of view. The index is read
            // at the tap, since removing a line can shift the ones after it.
            if (table_->isInView(event)) onDeleteButtonEvent(cell->index, cell->getItemId());
        };
    initPriceView();
}

void ShopCartDialog::showWhatIsLeft()
{
    // Only the current tab counts: when it is empty the dialog closes, even if another shop still
    // has lines.
    if (linesOf(tab_).empty())
        closeDialog();
    else
        reload(tab_);
}

void ShopCartDialog::initPriceView()
{
    const std::vector<ItemCount> totals = priceSlots(tab_);
    // The first total goes to money_02, the second to money_01, the third to money_03. With two
    // totals the last slot is hidden.
    for (std::size_t i = 0; const std::string slot : {"money_02", "money_01", "money_03"}) {
        const bool isUsed = i < totals.size();
        need<Node>(slot + "_layer")->setVisible(isUsed);
        if (!isUsed) continue;
        PBase::initItemIcon(need<QzSprite>(slot + "_icon"), totals[i].itemId);
        write(slot + "_count_label", std::to_string(totals[i++].count));
    }
    buyButton_->setTouchEnabledGrayEffect(!linesOf(tab_).empty());
}

void ShopCartDialog::onTabLayerClickEvent(DressStoreType shop)
{
    if (!QzUtils::canClick("DSShopCartTabEvent", 500) || shop == tab_) return;
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    reload(shop);
}

// The cell is still handling its touch: it goes in the next frame.
void ShopCartDialog::onDeleteButtonEvent(int index, int itemId)
{
    // One removal at a time: until the cell is gone, the indices of the others don't match the
    // bag.
    if (isScheduled(Deleting)) return;
    playButtonEffect();
    // The bag changes at once and the totals are read from it right after; only the cell waits.
    removeLine(tab_, itemId);
    initPriceView();
    scheduleOnce(
        Deleting, [this, index](float) { table_->removeItem(index); }, 1 / 60.f);
}

// --- with lines of its own ---

CommonShopCartDialog* CommonShopCartDialog::showView(Cart cart, CountOf countOf)
{
    PBase* scene = PBase::getInstance();
    if (!scene || cart.empty()) return nullptr;
    // Read before the cart is moved away. The map is sorted, so this is the shop with the lowest
    // number.
    const DressStoreType first = cart.begin()->first;
    auto* dialog = engine::create<CommonShopCartDialog>(scene, std::move(cart), std::move(countOf));
    if (!dialog) return nullptr;
    dialog->show(scene);
    dialog->reload(first);
    return dialog;
}

bool CommonShopCartDialog::init(PBase* scene, Cart cart, CountOf countOf)
{
    // The copy is filled before the base class's init(), which asks hasTab() and through it these
    // lines.
    for (const auto& [shop, lines] : cart)
        for (const DressStoreItemPriceStruct& line : lines) cart_.add(shop, line);
    countOf_ = std::move(countOf);
    return ShopCartDialog::init(scene);
}

void CommonShopCartDialog::onEnter()
{
    ShopCartDialog::onEnter();
    // After a purchase or a refresh of the shop the copied lines and prices no longer hold, so the
    // dialog closes instead of reloading.
    for (const char* event : {"EVENT_ROOM_BUY_DRESS_ITEM_SUCCESSED", "EVENT_REFRESH_STOREITEM"})
        listen(event, [this](Event&) { closeDialog(); });
    listen("EVENT_LATE_ANSWER", [this](Event&) { showWhatIsLeft(); });
}

bool CommonShopCartDialog::hasTab(DressStoreType shop) const
{
    // The boutique keeps its tab even when empty; other shops need at least one line. All must be
    // unlocked.
    return (shop == DressStoreType::Boutique || !linesOf(shop).empty()) && ShopCartDialog::hasTab(shop);
}

void CommonShopCartDialog::removeLine(DressStoreType shop, int itemId)
{
    // First the bag, then the event, so that listeners find the line gone.
    cart_.remove(shop, itemId);
    Events::get().dispatch("EVENT_SHOPCART_DELETE_DRESS_ITEM", itemId);
}

void CommonShopCartDialog::buy(DressStoreType, const PurchaseLines& lines)
{
    // The lines stay in the cart. The dialog closes when the success event comes, so until then
    // they can still be bought.
    Events::get().dispatch("EVENT_SHOPCART_BUY_DRESS_ITEM", lines);
}

std::vector<ItemCount> CommonShopCartDialog::priceSlots(DressStoreType shop) const
{
    std::vector<ItemCount> slots;
    // Each total is put in front, which reverses the order of getAllPrice(): its last currency
    // comes first and lands in money_02.
    for (const auto& [currency, total] : getAllPrice(linesOf(shop))) slots.insert(slots.begin(), {currency, total});
    return slots;
}
