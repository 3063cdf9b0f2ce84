/*
 * Carries a draw from its price to the booked prizes. drawFromPool describes the request, the
 * expected price and the callbacks and hands them to makeDeal. Once the reply is there, book turns
 * its summary into the costs and rewards of the receipt, and track reports that same receipt to
 * the two tracking services. The way of payment passes from book to track through a shared value,
 * so booking has to come first.
 */
#include "Classes/game/util/draws/DrawDeals.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/store/StoreDeals.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "config/ActivityType.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

#include <algorithm>
#include <memory>

using namespace draw_rules;

namespace {

constexpr int GoldPool = 1, LastDiamondPool = 3, OfferChanged = 30;
constexpr GameErrorCode DrawError{151};

void track(int pool, bool tenfold, PaidWith paid, const Receipt& receipt)
{
    constexpr int Destination = 10;
    constexpr BrightmereSource FromGoldPool{4100}, FromOtherPools{4200};
    AppsflyerHelper::trackEvent("lottery", {{"lottery_type", pool}, {"ten_seq", tenfold ? 1 : 0}});

    engine::ValueList parameters;
    // The values are told apart by position alone: the pool, the number of draws, then 0 for a
    // free draw, 2 for cards and 1 for any other payment.
    for (const int value : {pool, tenfold ? Tenfold : 1,
                            paid == PaidWith::Nothing ? 0
                            : paid == PaidWith::Cards ? 2
                                                      : 1})
        parameters.emplace_back(std::to_string(value));
    std::vector<BrightmereEvent> events;
    events.emplace_back("lottery", parameters);
    for (const auto& [item, count] : receipt.costs)
        events.push_back(BrightmereHelper::genConsumptionEvent(item, count, Destination));
    for (const auto& [item, count] : receipt.rewards)
        if (item != CrownFragment)
            events.push_back(BrightmereHelper::genSingleRewardItemEvent(
                item, count, pool == GoldPool ? FromGoldPool : FromOtherPools));
    BrightmereHelper::trackEvent(events);
}

PaidWith book(int pool, bool tenfold, const engine::Json& summary, Receipt& receipt)
{
    const auto paid = static_cast<PaidWith>(summary.getInt("ctype", -1));
    // What the receipt held before is dropped, because the server's answer decides what the draw
    // has cost. A free draw, or a payment that itemOf knows no item for, ends without costs, and a
    // negative amount counts as 0.
    receipt.costs.clear();
    // A free draw takes no item but uses up a free turn, so the turns left and the wait for the
    // next are renewed from the reply.
    if (paid == PaidWith::Nothing)
        GameManager::getInstance()->summaryData.initLotteryFreeTimes(
            pool, bounded::amount(summary.getInt("freetime")), save::timeAfter(bounded::amount(summary.getInt("cd"))));
    else if (const int item = itemOf(paid, pool))
        receipt.costs = {{item, std::max(bounded::amount(summary.getInt("cvalue")), 0)}};
    receipt.rewards = readItems(summary.find("items"));
    for (const ItemCount& token : readItems(summary.find("token"))) receipt.rewards.push_back(token);

    // Pools above 3 don't count for game tasks. Pool 1 counts as a gold draw, pools 2 and 3 as
    // diamond draws.
    if (pool <= LastDiamondPool) {
        engine::ValueList details;
        details.emplace_back(static_cast<int>(paid));
        GameTaskUtils::addGameTaskPlane(pool == GoldPool ? GameTaskSource::GoldDraw : GameTaskSource::DiamondDraw,
                                        tenfold ? Tenfold : 1, details);
    }
    return paid;
}

} // namespace

bool haveProbabilityUpActivity(int pool)
{
    // The open events are fetched once, and isRateUp gets a function that tells whether a given
    // event is among them.
    const std::vector<int> open = ActivityHelper::getOpenActivitysByType(ActivityType::RateUpDraw);
    return isRateUp(pool, [&](int event) { return std::ranges::count(open, event) > 0; });
}

Payment paymentOfDraw(int pool, bool tenfold)
{
    // Free turns, cards and events are read anew at each call, so a payment shown earlier can
    // differ from the one that drawFromPool works out.
    return paymentOf(pool, tenfold,
                     {GameManager::getInstance()->summaryData.getLotteryFreeTimes(pool),
                      owned(LotteryConfigHelper::getLotteryCardId(pool)), haveProbabilityUpActivity(pool)});
}

void drawFromPool(int pool, bool tenfold, std::function<void(const std::vector<ItemCount>&)> onDrawn)
{
    // The callbacks are copied into the deal and can run after this method has returned, so the
    // value that they share has to live on the heap.
    const auto paid = std::make_shared<PaidWith>();
    // The book callback uses "summary" without a check and relies on its being listed as required.
    // The price given here is the expected one, which book replaces by what the server took. The
    // request itself says 2 for a tenfold draw and 1 for a single one.
    makeDeal({.send = [=](ReplyCallback reply) { NetworkDataHelper::lotteryDraw(pool, tenfold ? 2 : 1, reply); },
              .error = DrawError,
              .price = {paymentOfDraw(pool, tenfold).price},
              .required = {"summary"},
              .refusals = {{OfferChanged, texts::OfferHasChanged}},
              .offersRetry = true,
              .book = [=](const engine::Json& reply,
                          Receipt& receipt) { *paid = book(pool, tenfold, *reply.find("summary"), receipt); },
              .report = [=](const Receipt& receipt) { track(pool, tenfold, *paid, receipt); },
              .onGranted = [=](const Receipt& receipt) { onDrawn(receipt.rewards); },
              .show = Deal::Show::ByScreen,
              .zOrder = 2000});
}
