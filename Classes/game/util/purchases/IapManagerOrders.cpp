// Purchases for real money: from the tap to the platform store, and from its result to the game server's answer.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/appsflyersdk/FBEventHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapCallbackHandler.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

using namespace engine;

namespace {

// The first report isn't counted: an order is sent at most three times in a row.
// reportWaitingOrders() sets the count back to 0.
constexpr int MostRetries = 2;
enum PreType { FirstTime = 1, Confirmed = 2 };

// An answer to a report that settles it without goods. After any other code the report is sent again.
struct Refusal {
    int code;
    const char *offerText, *packageText; // null: the code isn't known for that kind
    bool finishes = false;               // nothing more can come of the order
};
constexpr int OfAnotherPlayer = 9, BrokenPackage = 10;
// A null text lets onReportAnswered() send the report again. Code 4 shows "1223" and drops the
// order for a package, but is retried for an offer.
constexpr Refusal refusals[] = {
    {1, "1215", "1215"},
    {2, "1216", texts::NothingLeft},
    {3, "1217", "1217", true},
    {4, nullptr, "1223"},
    {5, nullptr, "1224"},
    {6, nullptr, texts::DidNotWork},
    {OfAnotherPlayer, texts::DidNotWork, texts::DidNotWork},
    {BrokenPackage, nullptr, texts::DidNotWork, true},
};

void showError(GameErrorCode error, int code)
{
    Events::get().dispatch("EVENT_SHOW_ERROR_TIPS",
                           ErrorTip{TextHelper::translateEntryById(texts::DidNotWork), error, code});
}

// True for the player's first one.
bool notePayment()
{
    FirstChargeModel::getInstance()->recharged();
    // The flag goes from 0 to 1 and stays there, so this must run just once for an order, and its
    // result has to be kept for trackRevenue().
    return std::exchange(GameManager::getInstance()->summaryData.iapFlag, 1) == 0;
}

std::string twoDecimals(float price)
{
    char text[64];
    std::snprintf(text, sizeof text, "%.2f", static_cast<double>(price));
    return text;
}

bool hasCoupon(int packageId)
{
    return std::ranges::any_of(CouponTemplate::all(),
                               [=](const CouponTemplate& row) { return row.packId == packageId; });
}

// How many tiers of a pass the player has reached.
int passLevel(int event)
{
    const int progress = GameManager::getInstance()->activityData.getActivityPlane(event, 0);
    int tiers = 0, level = 0;
    // Keys are walked from 1 up to the first one missing, so a gap would hide the rows behind it.
    // With tiers at 10, 20 and 30 tokens and a progress of 25, the level ends at 2; rows of other
    // passes aren't counted.
    for (int key = 1; const PassTemplate* tier = PassTemplate::find(key); ++key) {
        if (tier->ActivityId != event) continue;
        ++tiers;
        if (tier->TokenNum <= progress) level = tiers;
    }
    return level;
}

} // namespace

// --- to the platform store ---

void IapManager::purchaseIap(int offerId)
{
    const std::string productKey = IapConfigHelper::getIapItemAppStoreId(offerId);
    // Goods that are paid but not yet granted are reported again instead of being charged a second
    // time. An offer goes straight to the store, while a package is announced to the server first.
    if (!reportPaid(productKey)) openPlatformStore(offerId, productKey);
}

void IapManager::purchasePackageIap(int type, int goodsId, const std::string& productKey, const std::string& indexs)
{
    if (!reportPaid(productKey)) sendPrepareBuy({type, goodsId, productKey, indexs}, FirstTime);
}

void IapManager::sendPrepareBuy(const Preparation& purchase, int preType)
{
    // Who has left the scene meanwhile, or has heard of a failure, isn't asked to pay.
    const auto onReply = [this, purchase, scene = Weak(PBase::getInstance())](int code, const Json*) {
        if (scene && scene == PBase::getInstance()) onPrepareBuy(code, purchase);
    };
    NetworkDataHelper::sendMessage(
        "/preparecashbuy",
        {{"type", purchase.type},
         {"indexs", escapeJson(purchase.indexs)},
         {"iap_id", escapeJson(purchase.productKey)},
         {"pro_id", purchase.goodsId},
         {"pre_type", preType}},
        onReply,
        {.addUserCode = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true, .isQuestion = true});
}

void IapManager::onPrepareBuy(int code, const Preparation& purchase)
{
    constexpr int EarlierOneIsOpen = 7, BuyAnyway = 1137;
    if (code == ReplyCode::Success) return openPlatformStore(purchase.goodsId, purchase.productKey);
    // Any other code ends the purchase with an error. Code 7 leads on to the question, and a yes
    // sends the same purchase with Confirmed, whose answer comes back to this method.
    if (code != EarlierOneIsOpen) return showError(GameErrorCode::PurchasePreparation, code);
    const auto confirm = [this, purchase](TipDialog* dialog) {
        sendPrepareBuy(purchase, Confirmed);
        dialog->closeDialog();
    };
    PBase* scene = PBase::getInstance();
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(BuyAnyway, scene, {}, confirm);
    if (!popup) return;
    popup->show(scene);
    // Kept so that onInAppPurchaseSuccess() can close the question if the earlier order arrives
    // while it is open; a yes after that could pay twice for the same goods.
    m_question = popup;
}

void IapManager::openPlatformStore(int goodsId, const std::string& productKey)
{
    // Remembered for the result, which is matched by product key: the order then gets the id that
    // was tapped, not one looked up from the key.
    m_lastBuyIapGoodsId = goodsId;
    m_lastBuyProductKey = productKey;
    IapCallbackHandler::iap_call_action_void(IapCallbackHandler::Buy, productKey);
}

void IapManager::restorePurchases() { IapCallbackHandler::iap_call_action_void(IapCallbackHandler::Restore, ""); }

// --- orders ---

void IapManager::start()
{
    // The save holds whatever was granted: no report may bring that a second time.
    for (auto& [id, order] : m_orders) order.transactionId.clear();
    m_started = true;
    if (std::exchange(m_leftOrdersOpen, false)) QzUtils::checkIapPurchaseFinish();
}

void IapManager::onMapShown()
{
    // If the map is shown before start(), reports stay blocked. Afterwards each showing gives the
    // given-up orders another round.
    m_mapShown = m_started;
    reportGivenUp();
}

void IapManager::stop()
{
    // Orders dropped here haven't been finished at the store, so the next start() asks it for them
    // again. An answer that arrives after this finds no order and is ignored.
    m_leftOrdersOpen |= !m_orders.empty();
    m_orders.clear();
    m_started = m_mapShown = false;
    m_lastBuyProductKey.clear();
    m_purchaseSource = Store;
}

void IapManager::onInAppPurchaseSuccess(const IapStoreResult& result)
{
    // If an order is delivered twice, its entry stays as it is, so a report that is under way
    // isn't doubled.
    const auto [place, isNew] = m_orders.try_emplace(result.orderId, Order{result});
    Order& order = place->second;
    if (isNew && !result.isRecover && result.productKey == m_lastBuyProductKey) order.goodsId = m_lastBuyIapGoodsId;
    if (order.state == Order::GivenUp) {
        order.state = Order::Waiting;
        order.isRecover = result.isRecover;
    }
    // Once awaited, an order stays so even if it is delivered again as recovered. This decides
    // about the cover layer, and whether she is told that a recovered order is another player's.
    order.isAwaited |= !result.isRecover;
    if (TipDialog* question = m_question) question->closeDialog(); // this may be what it is about
    reportWaitingOrders();
}

bool IapManager::reportPaid(const std::string& productKey)
{
    bool isPaid = false;
    // A waiting order doesn't count: it is held back by the map or by an unknown product, so there
    // might be no report whose answer takes the cover layer away again. One under way counts, and
    // its answer will do that.
    for (auto& [id, order] : m_orders)
        if (order.state != Order::Waiting && order.productKey == productKey) isPaid = order.isAwaited = true;
    if (!isPaid) return false;
    Events::get().dispatch("EVENT_SHOW_COVERLAYER"); // one may be under way already
    reportGivenUp();
    return true;
}

void IapManager::reportGivenUp()
{
    for (auto& [id, order] : m_orders)
        if (order.state == Order::GivenUp) order.state = Order::Waiting;
    reportWaitingOrders();
}

void IapManager::reportWaitingOrders()
{
    if (!m_mapShown) return;
    for (auto& [id, order] : m_orders) {
        // Not before now: the tables may have been updated since the launch.
        if (order.goodsId < 1) order.goodsId = IapConfigHelper::getIapItemIdByAppStoreId(order.productKey);
        if (order.state != Order::Waiting || order.goodsId < 1) continue;
        // Each round starts with all its retries. An order with an unknown product was skipped
        // above and stays waiting for a later round.
        order.retries = 0;
        report(order);
    }
}

void IapManager::report(Order& order)
{
    order.state = Order::UnderWay;
    if (order.isAwaited) Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    // Retries send the same id as the first report; a new one is drawn only for a new order or
    // after start() has emptied it.
    if (order.transactionId.empty()) order.transactionId = PBase::getTransactionId();
    // The callback holds the order's id rather than a reference, because stop() may have cleared
    // the orders by the time the answer comes.
    NetworkDataHelper::iapPurchase(
        "/cashbuyreport",
        {{"code", NetworkHelper::getAppUserCode()},
         {"channel", escapeJson(SDKManager::getChannel())},
         {"goods", order.goodsId},
         {"product", escapeJson(order.productKey)},
         {"order", escapeJson(order.orderId)},
         {"info1", escapeJson(order.storeInfo1)},
         {"info2", escapeJson(order.storeInfo2)},
         {"tranid", order.transactionId}},
        [this, id = order.orderId](int code, const Json* data) { onReportAnswered(id, code, data); },
        order.retries > 0 ? NetworkHelper::ShortPatience : 0);
}

// --- the server's answer ---

void IapManager::onReportAnswered(const std::string& orderId, int code, const Json* data)
{
    Order* open = lookUp(m_orders, orderId);
    if (!open) return;
    // A copy, since the entry is erased below before the goods are booked.
    const Order order = *open;
    if (order.isAwaited) Events::get().dispatch("EVENT_HIDE_COVERLAYER");
    const bool isPackage = IapManager::isPackage(order.goodsId), isGranted = code == ReplyCode::Success && data;
    if (order.isRecover)
        AppsflyerHelper::trackEvent("iaprecover", {{"iapid", order.goodsId}, {"issucceed", int{isGranted}}});

    const Refusal* refusal = std::ranges::find(refusals, code, &Refusal::code);
    const char* text = refusal == std::end(refusals) ? nullptr : isPackage ? refusal->packageText : refusal->offerText;
    // No final answer yet. With the count at 0 or 1 the report goes out again; at 2, the third
    // answer ends the round. After a failure the order is kept as given up, for the next showing
    // of the map or the next tap on the same product.
    if (!isGranted && !text) {
        if (open->retries++ < MostRetries) return report(*open);
        if (ReplyCode::isFailure(code)) {
            open->state = Order::GivenUp;
            open->isAwaited = false;
        } else { // only a newer game knows why; it may be for good, and mustn't keep her from buying the same again
            m_orders.erase(orderId);
            m_leftOrdersOpen = true;
        }
        return showTip(TextHelper::translateEntryById("400001") + "<br>" + TextHelper::translateEntryById("7124050"));
    }

    m_orders.erase(order.orderId);
    // The store's order is finished only when the goods are granted or can't come any more;
    // otherwise it stays open, and start() asks for it again. Without a grant there is a text by
    // now, so `refusal` points into the table.
    if (isGranted || refusal->finishes)
        IapCallbackHandler::iap_call_action_void(IapCallbackHandler::Finish, order.orderId);
    else
        m_leftOrdersOpen = true;
    if (isGranted && isPackage)
        onPackageServerValidationCallback(order, *data);
    else if (isGranted)
        onServerValidationCallback(order, *data);
    else if (code == BrokenPackage)
        showError(GameErrorCode::PackageValidation, code);
    else if (code != OfAnotherPlayer || !order.isRecover || order.isAwaited) // or it would greet her at every start
        showTip(TextHelper::translateEntryById(text));
    if (isGranted) Attempts::getInstance()->onPaid(order.transactionId.empty()); // start() has emptied it
}

void IapManager::onServerValidationCallback(const Order& order, const Json& reply)
{
    const bool isFirst = notePayment();
    const Goods goods{.id = order.goodsId, .isForRealMoney = true, .items = receive(reply, "pitems")};
    if (reply.getInt("sandbox") == 0) trackRevenue(order, goods, isFirst);
    countOffer(goods.id);
    showGoods(goods);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::Recharge, goods.id);
}

void IapManager::onPackageServerValidationCallback(const Order& order, const Json& reply)
{
    const bool isFirst = notePayment();
    // The package is the one that the reply names, not order.goodsId, and the steps below count,
    // show and track that id.
    const Goods goods{
        .id = reply.getInt("gid"), .isPackage = true, .isForRealMoney = true, .items = receive(reply, "rewards")};
    payItems(readItems(reply.find("costs")));
    if (reply.getInt("sandbox") == 0) trackRevenue(order, goods, isFirst);
    countPackage(goods.id, 1, reply.getText("indexs"));
    showGoods(goods);
    LimitTaskModel::getInstance()->onBuyPackage(goods.id);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::Recharge, goods.id);
}

void IapManager::trackRevenue(const Order& order, const Goods& goods, bool isFirst)
{
    const IapProductEntry sold = product(goods.id);
    if (sold.goodsId == 0) return;
    float price = sold.storePrice;
    std::vector<BrightmereEvent> events;
    const IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(goods.id);
    if (package && package->packageClass == IapGiftPackageItem::Pass) {
        // With a coupon the price is that of the product key that was bought, not the store price
        // of the package's entry.
        if (hasCoupon(goods.id)) price = getIapItemPriceNum(order.productKey);
        // The event carries 2 with a coupon and 1 without, then the tier reached in the first open
        // pass; with no pass open it is left out.
        if (const std::vector<int> passes = ActivityHelper::getOpenActivitysByType(ActivityType::PassAward);
            !passes.empty())
            events.push_back(BrightmereEvent("payPass", {hasCoupon(goods.id) ? 2 : 1, passLevel(passes.front())}));
    }
    AppsflyerHelper::trackIapEvent(goods.id, price, sold.currencyCode);
    FBEventHelper::logIapEvent(price, sold.currencyCode);

    constexpr int FromFirstCharge = 3;
    // `pay` refers to an element of `events`, so its parameters have to be added before more
    // events are appended, which may move the elements. A price of 4.99 in USD is sent as
    // "4.99.USD"; a package has an empty first value, an offer the count of its reward.
    BrightmereEvent& pay = events.emplace_back(
        "pay", ValueList{goods.isPackage ? "" : std::to_string(IapConfigHelper::getIapItemReward(goods.id).count),
                         owned(ItemId::Diamonds), twoDecimals(price) + '.' + sold.currencyCode,
                         m_purchaseSource == Store && m_storeFromFirstCharge ? FromFirstCharge : m_purchaseSource,
                         goods.id, int{isFirst}, int{order.isRecover}});
    pay.addParam_Tidal("$revenue", twoDecimals(price));
    pay.addParam_Tidal("$currency", sold.currencyCode);
    pay.addParam_Tidal("$product_id", std::to_string(goods.id));
    pay.addParam_Tidal("$product_type", goods.isPackage ? "type2" : "type1");
    std::ranges::move(goods.isPackage
                          ? BrightmereHelper::genRewardItemEvents(goods.items, BrightmereSource::Package, goods.id)
                          : BrightmereHelper::genRewardItemEvents(goods.items, BrightmereSource::Purchase),
                      std::back_inserter(events));
    BrightmereHelper::trackEvent(events);
}
