/*
 * Runs a shop page from the table of goods to the purchase. A good is either bought at once
 * through a popup or put into bag_, whose cart answers with the events that onEnter() listens to;
 * both ways meet in buyItems(). Limits count what is bought plus what lies in the bag, so each
 * change to the bag should be followed by initShopCartCount() and refreshGoods(). After a
 * purchase, onBought() brings the bag, the count and the cells up to date.
 */
#include "events/shops/BagShopView.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/ShopCartDialog.h"
#include "Classes/game/scene/store/StoreGestures.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "engine/core/Events.h"
#include "events/ActivityScene.h"
#include "events/pieces/EventTips.h"

namespace {

gxlib::GXItemData* recordOf(const DressStoreItemStruct& good, DressStoreType shop)
{
    gxlib::GXItemData* record = gxlib::GXItemData::create(good.itemId);
    record->item = ItemDataManager::getInstance()->getItemById(good.itemId);
    record->setItem("type", static_cast<int>(shop));
    record->setItem("currency", good.currency);
    record->setItem("price", good.price);
    record->setItem("unlock", good.unlock);
    record->setItem("saleDiscount", good.discount);
    record->setItem("originalPrice", good.originalPrice);
    record->setItem("opentime", static_cast<int>(good.openTime));
    record->setItem("itemnum", good.itemNum);
    return record;
}

// Only lines paid in gold or diamonds give money events, two for each; the shop step is added
// whatever the money. A bag with two lines in gold and one in another money thus sends 2 x 2 + 1 =
// 5 events. A purchase outside the bag must have a line, as its first one is read.
void report(int activityId, const PurchaseLines& lines, bool wasWholeBag, int destination)
{
    constexpr BrightmereSource ForGold{26}, ForDiamonds{27};
    std::vector<BrightmereEvent> events;
    for (const DressStoreItemPriceStruct& line : lines) {
        if (line.moneyType != ItemId::Gold && line.moneyType != ItemId::Diamonds) continue;
        events.push_back(BrightmereHelper::genConsumptionEvent(line.moneyType, line.price, destination, line.itemId));
        events.push_back(BrightmereHelper::genSingleRewardItemEvent(
            line.itemId, 1, line.moneyType == ItemId::Gold ? ForGold : ForDiamonds));
    }
    events.push_back(wasWholeBag ? shopStepEvent(activityId, ShopStep::BoughtBag, 0, static_cast<int>(lines.size()))
                                 : shopStepEvent(activityId, ShopStep::Bought, lines.front().itemId));
    BrightmereHelper::trackEvent(events);
}

} // namespace

BrightmereEvent shopStepEvent(int activityId, ShopStep step, int subject, int lines)
{
    // Zero means that there is nothing to tell and is sent as an empty text.
    const auto text = [](int number) { return number == 0 ? std::string() : std::to_string(number); };
    return BrightmereEvent("limitStore", {text(activityId), text(static_cast<int>(step)), text(subject), text(lines)});
}

void trackShopStep(int activityId, ShopStep step, int subject)
{
    BrightmereHelper::trackEvent({shopStepEvent(activityId, step, subject)});
}

// --- building ---

void BagShopView::initInfoLayer()
{
    ActivityViewBase::initInfoLayer();
    tipsHelper_.init(layout);
    LayoutPart(layout).writeOwnText("general_shop_bag_label");
    initShopCartCount();
    onButton("general_shop_bag_btn", [this] { onShopBagButtonEvent(); });
    onButton("reset_btn", [this] { onResertButtonEvent(); });
}

void BagShopView::initModelLayer()
{
    model_ = EventFigure::putModel(need<Node>("model"));
    model_->loadClothesSet(ClothesSet::getDefaultSet(GameManager::getInstance()->playerData.getSkin(), 0, 0, 0), true,
                           true);
}

void BagShopView::onEnter()
{
    ActivityViewBase::onEnter();
    // All shops of the scene hear the cart. It belongs to the one that shows.
    listen("EVENT_SHOPCART_DELETE_DRESS_ITEM", [this](Event& event) {
        // The event may carry no int, in which case nothing is removed.
        if (const int* itemId = event.get<int>(); itemId && isVisible()) deleteShopBagData(*itemId);
    });
    listen("EVENT_SHOPCART_BUY_DRESS_ITEM", [this](Event&) {
        // The cart may ask when the bag is already empty, and buyItems() must not get an empty
        // list.
        if (isVisible() && !bagLines().empty()) buyItems(bagLines(), true);
    });
}

void BagShopView::doShowEvent()
{
    ActivityViewBase::doShowEvent();
    runActionDelay(0.01f, [this] {
        // The page may have been hidden during the delay, and must not then act on the scene's top
        // layer.
        if (!isVisible()) return;
        ownerScene->showTopLayer();
        // Goes before the count and onShown(), which both read the bag.
        bag_.dropWhatIsHers();
        initShopCartCount();
        onShown();
    });
}

// --- the table ---

void BagShopView::showGoods(const std::string& area, const std::vector<DressStoreItemStruct>& goods)
{
    constexpr int PerRow = 2;
    if (table_) table_->removeFromParent();
    table_ = StoreTable::in<DressStoreScrollItem>(need<QzLayer>(area), need<QzLayer>("event_item_layer"),
                                                  GXScrollType::Vertical, PerRow);
    table_->onChosen = [this](StoreCell* cell) {
        onDressStoreItemMenuClickEvent(static_cast<DressStoreScrollItem*>(cell));
    };
    std::vector<gxlib::GXItemData*> records;
    for (const DressStoreItemStruct& good : goods) records.push_back(recordOf(good, Shop));
    table_->setItems(records, -1);
    // Cells can be fetched only after setItems() has made them. The loop ends at the first index
    // without a cell.
    for (int i = 0; auto* cell = table_->getItem<DressStoreScrollItem>(i); ++i)
        cell->setItemEvent([this](DressStoreScrollItem* good) { onItemBuyEvent(good); },
                           [this](DressStoreScrollItem* good) { onItemAddBagEvent(good); });
    refreshGoods();
    // The former choice belonged to the former table, so the panel is cleared.
    showSelected(nullptr);
    table_->updateItemPos();
}

void BagShopView::refreshGoods()
{
    for (int i = 0; auto* cell = table_ ? table_->getItem<DressStoreScrollItem>(i) : nullptr; ++i) {
        const int id = cell->getItemId(), inBag = linesInBag(id);
        const Limit limit = limitOf(id);
        // The third number is what would be bought with the bag included, held to the limit: with
        // 3 of 5 bought and 4 in the bag it is min(7, 5) = 5. Without a limit the total is 0, and
        // so is this.
        cell->setlimitTimes(limit.bought, limit.total, std::min(limit.bought + inBag, limit.total));
        cell->setItemOwnedStatus(cell->getItemData() && cell->getItemData()->count > 0);
        cell->setBuyLayerEnabled(
            ShopConfigHelper::isForSaleToHer(ShopConfigHelper::DressStoreTypeToMoneyId(Shop), id, inBag));
        showMarks(*cell);
    }
    // An id of 0 means that the panel describes nothing. Otherwise its count may be out of date
    // after a purchase.
    if (const int shown = tipsHelper_.itemId())
        tipsHelper_.updateItemCount(ItemDataManager::getInstance()->getItemById(shown));
}

void BagShopView::onDressStoreItemMenuClickEvent(DressStoreScrollItem* cell)
{
    // A good whose limit is used up ignores the tap without a word, while one that isn't on sale
    // gets a message.
    if (!limitOf(cell->getItemId()).allows(1)) return;
    if (!isOnSale(cell->getItemId())) return ownerScene->tell("1223");
    AudioHelper::getInstance()->playGameEffect("Common:button3");
    table_->setSelectedByIndex(cell->index);
    showSelected(cell->getItemData());
    tryOn(*model_, cell->getItemData());
}

void BagShopView::onResertButtonEvent()
{
    playButtonEffect();
    model_->resetToDefault();
    showSelected(nullptr);
    // There is no table until showGoods() has run.
    if (table_) table_->setSelectedByIndex(-1);
}

// --- the till ---

bool BagShopView::mayTake(int itemId, int count)
{
    // The count is what is wanted on top of what was bought. With 2 of 3 bought, 1 passes and 2
    // doesn't. When both checks fail, the player hears that the good isn't on sale.
    if (isOnSale(itemId) && limitOf(itemId).allows(count)) return true;
    ownerScene->tell(isOnSale(itemId) ? texts::NothingLeft : "1223");
    return false;
}

void BagShopView::onItemBuyEvent(DressStoreScrollItem* cell)
{
    // The popup's handler keeps this copy of the line, so it doesn't need the cell when the player
    // confirms.
    const DressStoreItemPriceStruct line = cell->line();
    // Asks for one only: goods in the bag don't count against a direct purchase.
    if (!mayTake(line.itemId, 1)) return;
    PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(ownerScene, line.itemId, itemsPerLine(line.itemId),
                                                                 line.moneyType, line.price);
    if (!popup) return;
    popup->setButtonEvent(2, whileShown([this, line](TipDialog*) { buyItems({line}, false); }));
    popup->show(ownerScene);
    buyPopup_ = popup;
}

void BagShopView::buyItems(const PurchaseLines& lines, bool isWholeBag)
{
    const auto fits = [this](const auto& line) { return mayTake(line.itemId, linesInBag(line.itemId)); };
    // Each line of a bag is checked with all the lines of the same item, as the limit may have
    // changed since they were put in. all_of stops at the first that doesn't fit, so the player
    // gets one message. A single good was checked before its popup opened.
    if (!isStillOpen(ownerScene, *activityTemplate) || (isWholeBag && !std::ranges::all_of(lines, fits))) return;
    if (!affordOrShowShortage(ownerScene, lines, TipDialog::ZOrder + 1, "2415")) return;

    std::vector<int> ids;
    // An item that is in the bag twice appears twice here, and so again in the goods of the deal.
    for (const DressStoreItemPriceStruct& line : lines) ids.push_back(line.itemId);
    Deal deal = dealFor(ids);
    // These fields are set after dealFor(), so whatever a kind put into them is lost. Goods are
    // different: they are added to those the kind already gave.
    deal.error = GameErrorCode::EventShop;
    deal.rewardsKey.clear();
    for (const int id : ids) deal.goods.push_back({id, itemsPerLine(id)});
    // The lines are copied because the reference may point into bag_, which can change before the
    // answer comes.
    deal.report = [id = activityId, lines, isWholeBag, spentOn = destination()](const Receipt&) {
        report(id, lines, isWholeBag, spentOn);
    };
    deal.isBag = isWholeBag;
    // A late answer may find her on another page of the same shop.
    deal.onGranted = [id = activityId](const Receipt&) {
        // The page is looked up by its id and not captured, since it may be gone by now. If
        // another scene runs or the event has no such page, nothing needs to be redrawn.
        const auto* scene = dynamic_cast<ActivityScene*>(PBase::getInstance());
        if (auto* shop = scene ? dynamic_cast<BagShopView*>(scene->viewOf(id)) : nullptr) shop->onBought();
    };
    deal.show = Deal::Show::Purchases;
    // Both are on for two lines or more and off for one.
    deal.withSkip = deal.showRewardsAtEnd = lines.size() > 1;
    makeEventDeal(activityId, std::move(deal));
}

void BagShopView::onBought()
{
    closeTill();
    // The bag comes first: the count and the limits in the cells are worked out from it.
    bag_.dropWhatIsHers();
    initShopCartCount();
    if (table_) table_->setSelectedByIndex(-1);
    refreshGoods();
}

void BagShopView::closeTill()
{
    // The cart belongs to the shop in sight, so a hidden one must not close it.
    if (isVisible()) Events::get().dispatch("EVENT_ROOM_BUY_DRESS_ITEM_SUCCESSED");
    if (buyPopup_) buyPopup_->closeDialog();
}

// --- the bag ---

void BagShopView::onItemAddBagEvent(DressStoreScrollItem* cell)
{
    const int id = cell->getItemId();
    // One flight at a time. The limit is asked for the lines in the bag plus this one: with a
    // total of 3, 1 bought and 1 in the bag, 1 + 2 = 3 still fits, but the next would make 4.
    if (isFlying_ || !mayTake(id, linesInBag(id) + 1) || cell->isLocked()) return;
    playButtonEffect();
    bag_.add(Shop, cell->line());
    refreshGoods();
    isFlying_ = true;
    // The good is in the bag already and the cells show it; only the count on the bag is left to
    // the flight's first callback. The second lets the next good be added.
    flyToBag(
        *this, *cell, [this] { initShopCartCount(); }, [this] { isFlying_ = false; });
    trackShopStep(activityId, ShopStep::PutIntoBag, id);
}

void BagShopView::onShopBagButtonEvent()
{
    if (bagLines().empty()) return ownerScene->tell("1125");
    trackShopStep(activityId, ShopStep::OpenedBag);
    // What the player does in the cart comes back as the events heard in onEnter().
    CommonShopCartDialog::showView({{Shop, bagLines()}}, [this](int itemId) { return itemsPerLine(itemId); });
}

void BagShopView::deleteShopBagData(int itemId)
{
    bag_.remove(Shop, itemId);
    initShopCartCount();
    // Taking a line out frees a place under the limit, which the cells must show.
    refreshGoods();
    trackShopStep(activityId, ShopStep::TookOut, itemId);
}

// Leaves the cells as they are: if the table stays, refreshGoods() must follow.
void BagShopView::emptyBag()
{
    bag_.clear(Shop);
    initShopCartCount();
}

// Counts lines and not pieces: a line that brings 5 of an item adds 1.
void BagShopView::initShopCartCount() { write("general_shop_count_label", std::to_string(bagLines().size())); }

int BagShopView::linesInBag(int itemId) const { return bag_.count(Shop, itemId); }
