/*
 * Takes a claim or purchase from its first checks to the rewards on screen. makeDeal() checks
 * room, price and stamina, and send() passes the deal's own request three things: what to do with
 * a prompt reply, how to book a late one and how to tell whether a reply is usable. Prompt and
 * late successes share book(), which completes the models, analytics and reports before anything
 * is shown; all else ends in refuse(). The callbacks share one PendingDeal, which outlives the
 * screen and stays the same through every retry.
 */
#include "Classes/game/util/net/Deal.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/store/ShoppingBag.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"

#include <algorithm>

namespace {

struct PendingDeal : Deal {
    bool isSettled = false; // a late answer was booked
};
using Pending = std::shared_ptr<PendingDeal>;

void send(const Pending& deal);

void tryAgain(const Pending& deal)
{
    // A late answer may have been booked while the retry popup was open. Sending again would then
    // make the deal twice.
    if (!deal->isSettled) return send(deal);
    if (PBase* scene = PBase::getInstance()) scene->hideCoverLayer();
}

void refuse(const Pending& deal, int code, const Json* reply)
{
    if (!ReplyCode::isFailure(code)) Attempts::getInstance()->onRefused();
    // The deal's own handler comes first, then the retry popup, which is only for a missing
    // response, and the tip last.
    if (deal->onRefused && deal->onRefused(code, reply)) return;
    PBase* scene = PBase::getInstance();
    if (scene && deal->offersRetry && code == ReplyCode::NoResponse)
        return CommonGameDialog::showNetRetryDialog(
            scene, [deal] { tryAgain(deal); }, true, deal->zOrder);
    const auto text = deal->refusals.find(code);
    engine::Events::get().dispatch(
        "EVENT_SHOW_ERROR_TIPS",
        ErrorTip{TextHelper::translateEntryById(text != deal->refusals.end() ? text->second : texts::DidNotWork),
                 deal->error, code});
}

const Json* memberOf(const Json& reply, const std::string& key) { return key.empty() ? nullptr : reply.find(key); }

std::vector<ItemCount> gainsOf(const Deal& deal, const Json& reply)
{
    std::vector<ItemCount> gains = readItems(memberOf(reply, deal.rewardsKey));
    gains.insert(gains.end(), deal.goods.begin(), deal.goods.end());
    return gains;
}

std::vector<ItemCount> costsOf(const Deal& deal, const Json& reply)
{
    // What the reply says goes before the price that was shown. With a price of 50 and "costs": 0,
    // the zero entry is erased below and nothing is paid; without the member the 50 stand.
    const Json* taken = memberOf(reply, deal.costsKey);
    std::vector<ItemCount> costs = deal.price;
    if (taken && taken->kind() == Json::Kind::Number)
        costs = {{ItemId::Diamonds, bounded::amount(taken->asInt64())}};
    else if (taken)
        costs = readItems(taken);
    std::erase_if(costs, [](const ItemCount& cost) { return cost.count <= 0; });
    return costs;
}

void track(const Deal& deal, const Receipt& receipt)
{
    std::vector<BrightmereEvent> events;
    // This assigns the whole list, so it has to come before the parts that append to it.
    if (deal.source) events = BrightmereHelper::genRewardItemEvents(receipt.rewards, *deal.source);
    if (deal.destination)
        for (const auto& [item, count] : receipt.costs)
            events.push_back(BrightmereHelper::genConsumptionEvent(item, count, *deal.destination, deal.extra));
    if (deal.analytics) std::ranges::move(deal.analytics(receipt), std::back_inserter(events));
    if (!events.empty()) BrightmereHelper::trackEvent(events);
}

void show(const Deal& deal, const std::vector<ItemCount>& rewards, std::function<void()> onShown)
{
    // Holds copies, because the popup may close long after the caller's deal is gone.
    const auto shown = [tell = deal.reportShown, onShown = std::move(onShown)] {
        if (tell) tell();
        if (onShown) onShown();
    };
    // Without a popup nothing would ever call `shown`, so it is called here and the deal still
    // gets to its end.
    if (!PBase::getInstance() || deal.show == Deal::Show::ByScreen || rewards.empty()) return shown();
    const bool areSeveral = rewards.size() > 1;
    engine::Events::get().dispatch("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA",
                                   GetRewardEvnetData{.kind = deal.show == Deal::Show::Purchases,
                                                      .withSkip = deal.withSkip && areSeveral,
                                                      .showRewardsAtEnd = deal.showRewardsAtEnd && areSeveral,
                                                      .zOrder = deal.zOrder,
                                                      .onFinished = shown,
                                                      .rewards = rewards});
}

Receipt book(const Deal& deal, const Json& reply)
{
    Receipt receipt{gainsOf(deal, reply), costsOf(deal, reply)};
    // Runs between drawing up the receipt and booking the items, so whatever it changes there is
    // what gets paid, received, tracked and reported.
    if (deal.book) deal.book(reply, receipt);
    if (!deal.booksItems) {
        payItems(receipt.costs);
        receiveItems(receipt.rewards);
    }
    track(deal, receipt);
    if (deal.report) deal.report(receipt);
    return receipt;
}

void grant(const Deal& deal, const Json& reply)
{
    const Receipt receipt = book(deal, reply);
    // Takes out only the goods, and only for a bag; grantLate() takes out all rewards whatever the
    // deal was.
    if (deal.isBag) ShoppingBag::takeOutOfAll(deal.goods);
    if (deal.onGranted) deal.onGranted(receipt);
    show(deal, receipt.rewards, deal.onShown);
}

// A screen that shows the rewards in its own way would go on from there, and she may be at something else by now.
void grantLate(PendingDeal& deal, const Json& reply)
{
    // Set first, so that a retry popup that is still open finds the deal done.
    deal.isSettled = true;
    Receipt receipt = book(deal, reply);
    // Set after book(), so of the deal's callbacks only `onGranted` sees the flag.
    receipt.isLate = true;
    ShoppingBag::takeOutOfAll(receipt.rewards);
    // Such a screen would show the rewards in `onGranted`, which is skipped here; the common popup
    // takes over.
    if (deal.show == Deal::Show::ByScreen)
        deal.show = Deal::Show::Rewards;
    else if (deal.onGranted)
        deal.onGranted(receipt);
    engine::Events::get().dispatch("EVENT_LATE_ANSWER");
    // The empty function drops `onShown`, while show() still calls `reportShown`.
    show(deal, receipt.rewards, {});
}

bool isWhole(const Deal& deal, const Json& reply)
{
    const auto has = [&](const std::string& key) {
        const Json* member = reply.find(key);
        // Only arrays are checked for content: for a required "items", an empty list fails, but
        // the number 0 passes.
        return member && (member->kind() != Json::Kind::Array || member->size() > 0);
    };
    // `makesSense` is asked only when all required members are there, so it may read them without
    // looking first.
    return std::ranges::all_of(deal.required, has) && (!deal.makesSense || deal.makesSense(reply));
}

void send(const Pending& deal)
{
    if (PBase* scene = PBase::getInstance()) scene->showCoverLayer(true);
    const auto onReply = [deal](int code, const Json* reply) {
        // The scene is fetched again, as another one may have taken its place since the request
        // went out.
        if (PBase* scene = PBase::getInstance()) scene->hideCoverLayer();
        if (code == ReplyCode::Success && !isWhole(*deal, *reply)) code = ReplyCode::Failed;
        if (code == ReplyCode::Success) return grant(*deal, *reply);
        // A reply that can't be used is withheld, so `onRefused` gets null with Failed and must
        // not count on a reply.
        refuse(deal, code, code == ReplyCode::Failed ? nullptr : reply);
    };
    // The late functions hold the deal, so its address can't pass to another deal while Attempts
    // still compares it as the deed.
    deal->send({onReply,
                {.book = [deal](const Json& reply) { grantLate(*deal, reply); },
                 .isWhole = [deal](const Json& reply) { return isWhole(*deal, reply); },
                 .deed = deal.get()}});
}

} // namespace

void makeDeal(Deal deal)
{
    PBase* scene = PBase::getInstance();
    // Room is checked before the price, and the first check that fails is the only one to tell the
    // player. Without a scene there is nobody to tell, and the request goes out unchecked.
    if (scene && !(hasRoomOrTell(scene, deal.goods) && affordOrShowShortage(scene, deal.price, deal.zOrder))) return;
    const Pending pending = std::make_shared<PendingDeal>(PendingDeal{std::move(deal)});
    if (!scene || !overflowsStamina(pending->promised)) return send(pending);
    PBase::showEnergyExceedLimitTips(scene, scene, [pending] { send(pending); });
}

std::function<void(ReplyCallback)> countsOnce(std::string path, engine::ValueMap parameters, NetworkData options)
{
    // Set over whatever was passed in; other options such as addStamina stay as given.
    options.addUserCode = options.addToken = options.addTransactionId = true;
    return [path = std::move(path), parameters = std::move(parameters), options](ReplyCallback reply) {
        // Path and parameters are passed on without being moved out, since a retry calls the same
        // function again.
        NetworkDataHelper::sendMessage(path, parameters, std::move(reply), options);
    };
}

bool overflowsStamina(const std::vector<ItemCount>& rewards)
{
    int64_t gain = 0;
    for (const auto& [item, count] : rewards) gain += item == ItemId::Stamina ? count : 0;
    // What she can hold at all, not the maximum up to which it grows back.
    const ItemBase* stamina = ItemDataManager::getInstance()->getItemById(ItemId::Stamina);
    // Filling it exactly is fine: with 90 of 100, a gain of 10 passes and 11 overflows. Without
    // any gain the answer is no, even if she already holds more than the maximum.
    return gain > 0 && stamina && stamina->count + gain > stamina->maxCount;
}
