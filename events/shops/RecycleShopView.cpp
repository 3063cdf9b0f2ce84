// Pieces of former outfits. The server draws the offers, anew when their time is over or for diamonds, and favours
// the outfit that the player wishes for.
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RecycleRules.h"
#include "engine/core/Events.h"
#include "engine/data/UserDefaults.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/pieces/EventTips.h"
#include "events/shops/BagShopView.h"
#include "events/shops/RecycleShopOutfits.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr char Countdown[] = "CD_SCHEDULE", RefreshClick[] = "RecycleRefresh";

ActivityModel& model() { return *ActivityModel::getInstance(); }
bool hasDyeMark(int itemId) { return ItemRecycleLibTemplate::get(itemId).DyeingType == 1; }

// Clothes and their recipes, outfit by outfit.
std::vector<DressStoreItemStruct> offersOf(int activityId)
{
    std::vector<DressStoreItemStruct> goods;
    for (const auto& [id, offer] : model().getRecycleShopItemData(activityId)) {
        const auto* row = ItemRecycleLibTemplate::find(id);
        // Keeps only ids that have a row in the table and that dressOf accepts. The sort below
        // looks up the row of each id that is left.
        if (!row || !ItemMarks::dressOf(ItemDataManager::getInstance()->getItemById(id))) continue;
        // The price to pay is the one the server sent with the offer, while the original price is
        // the table's.
        goods.push_back({.itemId = id,
                         .currency = leadingInt(row->MoneyType),
                         .price = offer.price,
                         .originalPrice = row->Price,
                         .discount = offer.limitSale,
                         .itemNum = 1});
    }
    // The highest OutfitID comes first. The sort is stable, so pieces of one outfit keep the
    // model's order: ids 101, 102, 201 of outfits 3, 5, 3 become 102, 101, 201.
    std::ranges::stable_sort(goods, std::greater(),
                             [](const auto& good) { return ItemRecycleLibTemplate::get(good.itemId).OutfitID; });
    return goods;
}

class RecycleShopView : public BagShopView {
public:
    bool init(const PageRequest& request)
    {
        if (!BagShopView::init(request, "game/json/UI/System/event/event_46_recycle/event_46_recycle.json"))
            return false;
        for (const char* name : {"unset_label", "refresh_label", "newoffers_label", "refresh_prepare_label"})
            writeOwnText(name);
        onTap("unset_layer", [this] { chooseWish(); })->noClickMoveEffect();
        onTap("sat_layer", [this] { showWish(); })->noClickMoveEffect();
        onTap("refresh_btn", [this] { onRefreshButton(); })->noClickMoveEffect();
        showSelected(nullptr);
        refreshLuckLayer();
        refreshCDLayer();
        // Offers whose time has run out aren't drawn, and no data at all counts as 0 seconds too.
        // The page then asks for them, and they are drawn by the listeners that onEnter adds.
        if (secondsLeft() > 0)
            showOffers();
        else
            runActionDelay(0.1f, [this] { model().sendGetRecycleShopData(activityId); });
        return true;
    }

    void onEnter() override
    {
        BagShopView::onEnter();
        // The goods go in first, because congratulate ends in refreshLuckLayer, which refreshes
        // them with the marks of the wish as it is by then.
        listenToShop("EVENT_GETITEMRECYCLE", [this] {
            showOffers();
            congratulate();
            refreshCDLayer();
        });
        listenToShop("EVENT_ITEMRECYCLEREFRESH", [this] {
            // The same key that onRefreshButton hands to canClick. The answer counts as a click,
            // so a tap that comes right after it doesn't start another refresh.
            QzUtils::countAsClicked(RefreshClick);
            // showOffers would keep the bag if the new draw happened to equal the old one; a
            // refresh empties it in any case.
            dropChoice();
            showOffers();
            refreshCDLayer();
        });
        // Only the layers change back. Restarting the countdown here with no seconds left would
        // send the refused request again at its next tick, and so on without end.
        listenToShop("EVENT_ITEMRECYCLEREFRESH_ERROR", [this] { showPreparing(false); });
        listenToShop("EVENT_ITEMRECYCLELUCKY", [this] { refreshLuckLayer(); });
        // New offers were refused while she waited for this answer, and would be again until it is booked.
        listen("EVENT_LATE_ANSWER", [this](Event&) {
            // With no seconds left, the first tick of the new countdown asks for the offers again.
            if (shop() && secondsLeft() == 0) runActionDelay(0.1f, [this] { refreshCDLayer(); });
        });
        engine::UserDefaults::setInt(ActivityHelper::recycleShopSeenKey(activityId), 1);
    }

private:
    // Runs the handler only for events that carry this shop's activity id as an int. An event
    // without one is passed over.
    void listenToShop(const std::string& name, std::function<void()> handler)
    {
        listen(name, [this, handler = std::move(handler)](Event& event) {
            if (const int* shop = event.get<int>(); shop && *shop == activityId) handler();
        });
    }

    // Null until the model has data for this event. It is asked for at each use and never kept in
    // a field.
    const RecycleShopData* shop() const { return model().getRecycleShopData(activityId); }

    // --- the goods ---

    Limit limitOf(int itemId) const override
    {
        // The first number is the model's count, which a purchase raises in dealFor; the second is
        // the limit from the configuration.
        return {model().getRecycleShopLimitTimes(activityId, itemId),
                ShopConfigHelper::getRecycleShopLimitTimes(itemId)};
    }
    int destination() const override { return 31; }

    void showOffers()
    {
        std::vector<DressStoreItemStruct> offers = offersOf(activityId);
        const auto isSame = [](const auto& one, const auto& other) {
            return one.itemId == other.itemId && one.price == other.price;
        };
        // The same ids and prices in the same order leave her bag alone, while one price that goes
        // from 20 to 18 empties it. This must precede the move, which overwrites the offers it
        // compares with.
        if (!std::ranges::equal(offers, offers_, isSame)) dropChoice();
        offers_ = std::move(offers);
        // The area is chosen by the test that also shows or hides the wish's layer in
        // refreshLuckLayer, so the two have to stay the same.
        showGoods(takesWishes() ? "item_rect" : "unwish_item_rect", offers_);
    }

    // What she wanted of the former offers.
    void dropChoice()
    {
        emptyBag();
        closeTill();
    }

    void showMarks(DressStoreScrollItem& cell) const override
    {
        cell.setDyeIconVisible(hasDyeMark(cell.getItemId()));
        cell.setLuckIconVisible(wish() && std::ranges::count(wish()->parts, cell.getItemId(), &DressItem::id) > 0);
    }

    void showSelected(const ItemBase* item) override
    {
        BagShopView::showSelected(item);
        // The item is null when nothing is selected, as in init, and the mark is then hidden.
        need<Node>("dye_icon")->setVisible(item && hasDyeMark(item->id));
    }

    Deal dealFor(const std::vector<int>& ids) override
    {
        const int event = activityId;
        // This and the next two callbacks hold the ids and the event by value and don't touch the
        // page, so a late reply can still be booked. Only the congratulation needs the page, and
        // is wrapped in whileShown.
        const auto send = [ids, event](ReplyCallback reply) {
            ActivityModel::sendBuyRecycleShopItem(ids, std::move(reply), event);
        };
        const auto count = [ids, event](const Json&, Receipt&) {
            // One purchase for each entry: an id that stands twice in the list counts twice.
            for (const int id : ids) model().addRecycleShopLimitTimes(event, id, 1);
        };
        // The offers may be others since a refresh whose reply got lost.
        const auto refused = [event](int code, const Json*) {
            // Offers fetched after a refusal pass through showOffers, which empties the bag if
            // they differ. When no answer came, nothing is asked here.
            if (code != ReplyCode::NoResponse) model().sendGetRecycleShopData(event);
            return false;
        };
        const std::function<void()> shown = whileShown([this] { congratulate(); });
        return {.send = send, .onRefused = refused, .costsKey = "consume", .book = count, .onShown = shown};
    }

    void onBought() override
    {
        BagShopView::onBought();
        // The bought piece may belong to the wish, whose count of collected pieces stands in this
        // layer.
        refreshLuckLayer();
    }

    // --- the wish ---

    // One that has come true elsewhere is ended by asking the server.
    void onShown() override
    {
        if (wish() && wish()->isCollectDone())
            model().sendGetRecycleShopData(activityId);
        else
            refreshLuckLayer();
    }

    bool takesWishes() const { return shop() && !shop()->luckyOutfits.empty(); }
    OutfitBase* wish() const
    {
        // The result is null without data, without a wish, and for an outfit that the catalogue
        // doesn't know, so callers test it before use.
        const int id = shop() ? shop()->luckyOutfitId : 0;
        return id > 0 ? ItemDataManager::getInstance()->getOutfitById(id) : nullptr;
    }

    void refreshLuckLayer()
    {
        const OutfitBase* outfit = wish();
        need<Node>("luckyoutfit_layer")->setVisible(takesWishes());
        need<Node>("unset_layer")->setVisible(!outfit);
        need<Node>("sat_layer")->setVisible(outfit);
        // Comes before the early return, since the marks on the goods must also go when there is
        // no wish any more.
        refreshGoods();
        if (!outfit) return;
        const std::string collected = outOf(outfit->getPlane(), outfit->parts.size());
        write("sat_label",
              TextHelper::fillIn(need<QzLayer>("sat_label")->getUserString(), {{"<collected/total>", collected}}));
    }

    void chooseWish()
    {
        RecycleShopOutfit::showView(activityId, ownerScene);
        trackShopStep(activityId, ShopStep::OpenedWishes);
    }

    void showWish()
    {
        if (wish()) RecycleShopOutfitDetail::showView(wish()->id, ownerScene);
    }

    // The server ends a wish that has come true by itself.
    void congratulate()
    {
        // Called after each purchase and each answer with offers, so most calls find nothing to
        // celebrate and just redraw the layer.
        if (OutfitBase* outfit = wish(); outfit && outfit->isCollectDone()) {
            RecycleShopOutfitCollected::showView(activityId, outfit->id, ownerScene);
            // Ends the wish in the local data without sending anything. Otherwise the next
            // purchase or answer would congratulate her again. The dialog has its id by now, and a
            // wish that was found proves that the entry exists.
            model().recycleShopDataMap[activityId].luckyOutfitId = 0;
        }
        refreshLuckLayer();
    }

    // --- other offers ---

    int secondsLeft() const { return shop() ? std::max(0, shop()->refreshTime - ScheduleManager::getServerTime()) : 0; }

    void refreshCDLayer()
    {
        showPreparing(false);
        showTimeLeft();
        // This method runs again with each answer, so the former countdown has to go before a new
        // one starts.
        unschedule(Countdown);
        if (!shop()) return;
        const auto tick = [this](float) {
            // The interval is 0, so the labels are written only when the second has changed.
            if (secondsLeft() != shownSeconds_) showTimeLeft();
            if (shownSeconds_ > 0) return;
            // Reached once per countdown, since the next line stops it; new offers start another
            // through refreshCDLayer. When the event is over, it stops without asking.
            if (ActivityHelper::isOpen(activityTemplate)) refresh(recycle_rules::WhenOver);
            unschedule(Countdown);
        };
        schedule(Countdown, tick, 0);
    }

    void showTimeLeft()
    {
        // Time and price come from one reading of the clock, so the price shown belongs to the
        // time shown.
        shownSeconds_ = secondsLeft();
        write("refresh_time_label", TextHelper::formatDuring2(shownSeconds_));
        write("refresh_cost_label", std::to_string(recycle_rules::refreshPrice(shownSeconds_)));
    }

    void showPreparing(bool isPreparing)
    {
        need<Node>("refresh_prepare_layer")->setVisible(isPreparing);
        // The two layers are never visible together. The time also stays hidden when the event
        // won't outlast it.
        need<Node>("refresh_time_layer")
            ->setVisible(!isPreparing && ActivityHelper::outlasts(*activityTemplate, secondsLeft()));
    }

    void onRefreshButton()
    {
        constexpr int ShortageZ = 2700, BagWillBeEmptied = 1160;
        // The checks run from cheap to final: a repeated tap, the event's end, missing data, too
        // few diamonds. Only then is she asked about her bag, and nothing is sent before that.
        if (!QzUtils::canClick(RefreshClick, 500) || !isStillOpen(ownerScene, *activityTemplate)) return;
        if (!shop()) return model().sendGetRecycleShopData(activityId);
        // The price is worked out for this moment and not read from the label.
        if (!affordOrShowShortage(ownerScene, ItemId::Diamonds, recycle_rules::refreshPrice(secondsLeft()), ShortageZ))
            return;
        if (bagLines().empty()) return refreshByHand();

        const auto agree = whileShown([this](TipDialog* dialog) {
            dialog->closeDialog();
            refreshByHand();
        });
        PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(BagWillBeEmptied, ownerScene, {}, agree);
        if (!popup) return;
        // Ties the question to the draw it was asked about, which refreshTime stands for.
        popup->asksAbout([this] { return shop() ? shop()->refreshTime : 0; });
        popup->show(ownerScene, TipDialog::ZOrder + 1);
    }

    // When the time is over the server may have drawn already, and would charge for a whole new wait.
    void refreshByHand()
    {
        // The time is read anew, as the question may have stood open: asked with 5 seconds left
        // and answered 10 seconds later, it sends WhenOver.
        refresh(secondsLeft() > 0 ? recycle_rules::ForDiamonds : recycle_rules::WhenOver);
        trackShopStep(activityId, ShopStep::Confirmed);
    }

    void refresh(recycle_rules::Refresh kind)
    {
        // Stays on until the answer: refreshCDLayer takes it away after new offers, the error
        // event after a refusal.
        showPreparing(true);
        model().sendRefreshRecycleShop(activityId, kind);
    }

    std::vector<DressStoreItemStruct> offers_; // in the table
    // What the label says, which the countdown compares with the clock.
    int shownSeconds_ = 0;
};

} // namespace

ActivityViewBase* createRecycleShopView(const PageRequest& request) { return create<RecycleShopView>(request); }
