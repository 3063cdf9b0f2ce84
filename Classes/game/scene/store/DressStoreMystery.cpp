/*
 * Runs the shop whose offers are replaced when a countdown ends, for diamonds, or after a video.
 * Opening it fills the table and starts a timer that ticks once a second, showing the time left,
 * the price and the video button, and asking for new offers itself once the countdown is below 0.
 * The three ways meet in onMysteryRefreshReq, which stops the timer while it waits; its callbacks
 * decide when the timer runs again. The offers and the time of the next change are read from the
 * game's shared mysteryShopData.
 */
#include "Classes/game/scene/store/DressStore.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/RewardVideo.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Shops.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

// The shop whose offers change: by themselves, for diamonds, or after a video.
namespace {

constexpr char Timer[] = "onMysteryRefreshUpdate", TimeLabel[] = "mysteryshop_newoffers_time_label";
constexpr char RefreshClick[] = "REFRESHMYSTERY";
constexpr int VideoSaves = 1800; // seconds of the wait

MysteryShopData& shop() { return GameManager::getInstance()->mysteryShopData; }

} // namespace

void DressStore::initMysteryViews()
{
    for (const char* name : {"mysteryshop_newoffers_label", "mysteryshop_refresh_label"}) writeOwnText(name);
    write(TimeLabel, "...");
    onButton("mysteryshop_offers_button", [this] {
        playButtonEffect();
        // The same key is counted as clicked when new offers arrive, so that a tap meant for the
        // old ones doesn't go on to pay for the next.
        if (!QzUtils::canClick(RefreshClick, 500)) return;
        onMysteryRefreshReq(MysteryStore::Paid);
    });
    onButton("mysteryshop_advert_button", [this] {
        if (hasVideosLeft()) playRewardVideo(this, MysteryStore::VideoKey, MysteryStore::VideoSource);
    });
    // Until there is a countdown.
    need<Node>("mysteryshop_offers_button_layer")->setVisible(false);
    need<Node>("mysteryshop_advert")->setVisible(false);
}

void DressStore::openMysteryShop()
{
    // The offers at hand are shown first, as the timer's first tick may already have to ask for
    // new ones.
    initMysteryStoreScrollItems();
    startMysteryTimer();
}

void DressStore::initMysteryStoreScrollItems()
{
    Records records;
    for (const DressStoreItemStruct& offer : ShopConfigHelper::getItemsInMysteryStore()) {
        // The record's id is the offer's, not the item's: buying and showLateOffers both go by it.
        gxlib::GXItemData* record = records.emplace_back(gxlib::GXItemData::create(offer.goodsId));
        record->item = ItemDataManager::getInstance()->getItemById(offer.itemId);
        record->setItem("type", static_cast<int>(DressStoreType::Mystery));
        record->setItem("currency", offer.currency);
        // The price before the discount; the cell's line() takes the discount off, for display and
        // purchase alike.
        record->setItem("price", offer.price);
        record->setItem("discount", offer.discount);
        record->setItem("issalelimit", offer.isSaleLimit);
        record->setItem("itemnum", MysteryshopTemplate::get(offer.goodsId).itemNum);
    }
    setDressItemScrollData(records, 0, true);
}

// She may have paid for them in the store that she left before the answer came.
void DressStore::showLateOffers()
{
    if (storeType_ != DressStoreType::Mystery) return;
    // New ones were refused while she waited for this answer, and would be again until it is booked.
    if (shop().getNextRefrshCD() < 0) runActionDelay(0.1f, [this] { startMysteryTimer(); });
    const auto isMissing = [this](int offerId) { return itemTable_->indexOf(offerId) < 0; };
    // If each current offer has its cell, the table is left alone, and with it her selection and
    // an open popup.
    if (std::ranges::none_of(shop().itemIds, isMissing)) return;
    closeBuyPopup();
    initMysteryStoreScrollItems();
}

void DressStore::buyMysteryItem(int offerId, const DressStoreItemPriceStruct& line)
{
    // watchSales returns true if the running sales have changed since they were last noted. The
    // price she agreed to may then be out of date, so nothing is bought.
    if (watchSales()) return tell(texts::OfferHasChanged);
    MysteryStore::buy(offerId, line, whileShown([this, itemId = line.itemId] {
                          lastBoughtItemId_ = itemId;
                          // The mystery shop has no bag, but the same piece may be waiting in
                          // another shop's.
                          shopBag_.dropWhatIsHers();
                          showOwned();
                          if (buyPopup_) buyPopup_->closeAndPlayCloseEffect();
                      }));
}

// --- the countdown ---

void DressStore::startMysteryTimer()
{
    if (storeType_ != DressStoreType::Mystery) return;
    schedule(
        Timer, [this](float) { onMysteryRefreshUpdate(); }, 1);
    // Called after scheduling, not before: an ended countdown leads to a request that stops the
    // timer, and scheduling afterwards would set it ticking again while the request is under way.
    onMysteryRefreshUpdate();
}

void DressStore::stopMysteryTimer() { unschedule(Timer); }

void DressStore::onMysteryRefreshUpdate()
{
    // Below 0 new offers are requested. From 0 to Grace the label shows text 1109 and the paid
    // button is hidden. Above Grace the time is shown and the button can be used.
    const int countdown = shop().getNextRefrshCD();
    const bool offersVideo = countdown >= 0 && shop().adsRefreshTimes > 0;
    need<Node>("mysteryshop_advert")->setVisible(offersVideo);
    need<Node>("mysteryshop_offers_button_layer")->setVisible(countdown > MysteryStore::Grace);
    if (countdown < 0) return onMysteryRefreshReq(MysteryStore::Free);
    write(TimeLabel, countdown > MysteryStore::Grace ? TextHelper::formatDuring(countdown)
                                                     : TextHelper::translateEntryById("1109"));
    write("mysteryshop_price_label", std::to_string(MysteryStore::getNextMysteryRefreshPrice(countdown)));
    if (offersVideo) loadingAdsUpdate(countdown);
}

void DressStore::loadingAdsUpdate(int countdown)
{
    const bool isReady = QzUtils::isGetFreeRewardVideoReady(MysteryStore::VideoKey);
    auto* button = need<QzSprite>("mysteryshop_advert_button");
    button->setEnabled(isReady, true);
    button->setGrayEnabled(!isReady);
    // A wait of 1801 seconds shows text 1117, one of 1800 text 1118.
    std::string text = TextHelper::translateEntryById(!isReady ? "1905" : countdown > VideoSaves ? "1117" : "1118");
    // Adds 0 to 3 dots in turn, one step a tick: a counter of 5 gives one dot, 6 two, 8 none.
    if (!isReady) text.append(static_cast<std::size_t>(waitingDots_++ % 4), '.');
    write("mysteryshop_advert_label", text);
}

// --- new offers ---

bool DressStore::hasVideosLeft()
{
    // Also tells her when none are left. It is asked before the video and again after it, as the
    // number may have changed in between.
    if (shop().adsRefreshTimes <= 0) tell("1120");
    return shop().adsRefreshTimes > 0;
}

void DressStore::onGetFreeVideoUnlocked(const std::string& key)
{
    if (key != MysteryStore::VideoKey) return PBase::onGetFreeVideoUnlocked(key);
    BrightmereHelper::trackSingleEvent("ads", {"0", "5", MysteryStore::VideoSource, "", ""});
    if (hasVideosLeft()) onMysteryRefreshReq(MysteryStore::AfterVideo);
}

void DressStore::onMysteryRefreshReq(MysteryStore::Refresh kind)
{
    int price = 0;
    if (kind != MysteryStore::AfterVideo) {
        const int countdown = shop().getNextRefrshCD();
        // Whether it is free is decided by the countdown at this moment, not by what the caller
        // asked for. A refresh after a video skips this block and keeps the price 0.
        kind = countdown < 1 ? MysteryStore::Free : MysteryStore::Paid;
        price = MysteryStore::getNextMysteryRefreshPrice(countdown);
        // Leaves before anything is stopped or closed, so on a shortage the countdown simply goes
        // on.
        if (!affordOrShowShortage(this, {{0, ItemId::Diamonds, price}})) return;
        write(TimeLabel, "...");
    }
    // A tick during the wait could send a second request. The popup is closed because its offer is
    // about to be replaced.
    stopMysteryTimer();
    closeBuyPopup();

    // The former time is captured now, as the answer replaces it and the animation needs both.
    const auto onRefreshed = [this, kind, former = shop().nextRefreshTime] {
        // She may have gone to another shop in the meantime; the table now holds that shop's
        // goods.
        if (storeType_ != DressStoreType::Mystery) return;
        QzUtils::countAsClicked(RefreshClick);
        initMysteryStoreScrollItems();
        onResertButtonEvent();
        if (kind == MysteryStore::AfterVideo)
            playRefreshTimeAni(former);
        else
            startMysteryTimer();
    };
    // A free one that is refused waits for her next visit, or it would be asked for every second.
    const auto onRefused = [this, kind] {
        if (kind != MysteryStore::Free) startMysteryTimer();
    };
    MysteryStore::refresh(kind, price, whileShown(onRefreshed), whileShown(onRefused));
}

// The label counts off the time that a video has saved.
void DressStore::playRefreshTimeAni(int formerRefreshTime)
{
    constexpr float Fade = 0.2f, EachStep = 1 / 35.f;
    const int now = ScheduleManager::getServerTime(), next = shop().nextRefreshTime;
    // There is something to count off only if the former time still lies ahead and the new one is
    // earlier.
    if (formerRefreshTime <= now || next >= formerRefreshTime) return startMysteryTimer();

    auto* buttons = need<QzLayer>("mysteryshop_buttons");
    auto* time = need<QzLayer>("mysteryshop_time_layer");
    // Disabled until the last step, so that no other refresh can be started while the label runs
    // down.
    buttons->setEnabled(false, true);
    buttons->runActionFadeOut(Fade);
    std::vector<Action*> steps{act::delay(Fade), act::scaleTo(Fade, 1.3f)};
    // About 3% of the saved time a step, but at least one second. A saving of 1810 seconds gives
    // steps of 54, so 34 of them, which take about a second in all. The last may go past the new
    // time; the timer's first tick then writes the real one.
    const int step = std::max(static_cast<int>(static_cast<float>(formerRefreshTime - next) * 0.03f), 1);
    for (int shown = formerRefreshTime - now; shown > next - now;) {
        shown -= step;
        // Each step captures its own value of shown, as they all run after the loop has ended.
        steps.push_back(act::call([this, shown] { write(TimeLabel, TextHelper::formatDuring(shown)); }));
        steps.push_back(act::delay(EachStep));
    }
    steps.push_back(act::scaleTo(Fade, 1));
    steps.push_back(act::call([this, buttons] {
        buttons->setEnabled(true, true);
        buttons->runActionFadeIn(Fade);
        // Not before the end, or the ticks would write over the label while it counts. If she has
        // left for another shop, startMysteryTimer does nothing.
        startMysteryTimer();
    }));
    time->runAction(act::sequence(steps));
}
