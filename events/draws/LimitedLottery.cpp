/*
 * Carries a draw of the limited lottery from the tap to the last dialog. draw() checks the tap,
 * the event and the tickets, and sendDraw() then gives makeEventDeal() the steps for sending,
 * reading, booking and showing. These steps share one Surplus, which has to be read from the reply
 * before it can be booked and told to the player. The pages get prices and the end of the lottery
 * from here as well, so that they follow the same rules.
 */
#include "events/draws/LimitedLottery.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/DrawRules.h"
#include "config/tables/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/LimitDrawDialogs.h"
#include "framework/bridge/QzUtils.h"

namespace limited_lottery {

namespace {

using draw_rules::LimitedPool;

// One key for the tap in draw() and for the closing of the cards in tellSurplus(), so that both
// start the same waiting time.
constexpr char DrawClick[] = "limited draw";

// What the server gives for the points beyond the last milestone.
struct Surplus {
    ItemCount points, coins;
};

void track(const ActivityTemplate& event, Page page, const Receipt& receipt)
{
    constexpr int SpentOnDraws = 14;
    const int id = event.id();
    std::vector<BrightmereEvent> reports;
    // Costs are reported against the first prize, so without any prize there is nothing to report
    // them against.
    if (!receipt.rewards.empty())
        for (const auto& [item, count] : receipt.costs)
            reports.push_back(
                BrightmereHelper::genConsumptionEvent(item, count, SpentOnDraws, receipt.rewards.front().itemId));
    std::ranges::copy(BrightmereHelper::genRewardItemEvents(receipt.rewards, BrightmereSource::EventDraw),
                      std::back_inserter(reports));
    reports.emplace_back("activityReward", engine::ValueList{id, 1});
    if (page == Page::OfDialog) return BrightmereHelper::trackEvent(reports);
    for (const ItemCount& prize : receipt.rewards)
        reports.emplace_back("limitedLottery", engine::ValueList{id, 3, "", prize.itemId});
    const std::vector<ActivityAwardInfo> milestones = ActivityHelper::getRewards(event);
    // Only the first milestone that waits to be claimed is reported, even if the draw has reached
    // several.
    const auto waiting = std::ranges::find(milestones, RewardState::Available, &ActivityAwardInfo::state);
    if (waiting != milestones.end())
        reports.emplace_back("limitedLottery", engine::ValueList{id, 4, "", waiting->itemId});
    BrightmereHelper::trackEvent(reports);
}

void sendDraw(int id, Kind kind, Page page, std::function<void()> onBooked)
{
    const int packId = GameManager::getInstance()->activityData.getLimitTimeLotteryActivityData(id).packId;
    // The steps below run after this function has returned, so they own the surplus together.
    const auto surplus = std::make_shared<Surplus>();
    const auto send = [id, kind, packId](ReplyCallback reply) {
        NetworkDataHelper::onActivityLimitTimeLotteryReq(id, static_cast<int>(kind), packId, std::move(reply));
    };
    const auto readSurplus = [surplus](const Json& reply, Receipt&) {
        *surplus = {{reply.getInt("point_id"), bounded::amount(reply.getInt("point"))},
                    {reply.getInt("coin_id"), bounded::amount(reply.getInt("coin_num"))}};
    };
    // The surplus is among the points that this draw has brought, so it is taken after them.
    const auto changeSurplus = [id, page, surplus](const Receipt& receipt) {
        // A count of 0 means no surplus, and then neither points nor coins are booked. The report
        // follows in either case.
        if (surplus->points.count > 0) {
            payItems({surplus->points});
            receiveItems(std::vector{surplus->coins});
        }
        track(ActivityTemplate::get(id), page, receipt);
    };
    const auto tellSurplus = [surplus] {
        // The cards are tapped away above the buttons, and one tap too many would use up another ticket.
        QzUtils::countAsClicked(DrawClick);
        // The page that started the draw may be gone by now, so the dialog goes to the scene that
        // is there, if there is one.
        if (surplus->points.count > 0 && PBase::getInstance())
            LimitDrawChangeDialog::showView(surplus->points, surplus->coins, PBase::getInstance());
    };
    makeEventDeal(id, {.send = send,
                       .error = GameErrorCode::LimitedLottery,
                       .rewardsKey = "items_arry",
                       .book = readSurplus,
                       .report = changeSurplus,
                       .onGranted =
                           [onBooked = std::move(onBooked)](const Receipt&) {
                               if (onBooked) onBooked();
                           },
                       .withSkip = kind == Kind::Tenfold,
                       .showRewardsAtEnd = kind == Kind::Tenfold,
                       .onShown = tellSurplus});
}

} // namespace

ItemCount priceOf(Kind kind) { return LotteryConfigHelper::getLotteryPrice(LimitedPool, kind == Kind::Tenfold); }

void draw(PBase* scene, const ActivityTemplate& event, Kind kind, Page page, std::function<void()> onBooked)
{
    // The tap is tested first, so a second one within 500 milliseconds ends here without any
    // further check.
    if (!QzUtils::canClick(DrawClick, 500) || !isStillOpen(scene, event)) return;
    const ItemCount price = priceOf(kind);
    // With a price of 10 and 7 tickets owned, 3 are offered and nothing is sent. The player has to
    // tap again after buying them.
    const int missing = price.count - owned(price.itemId);
    if (missing > 0) return LimitDrawBuyDialog::showView(price.itemId, missing, scene);
    if (page == Page::OfEvent)
        BrightmereHelper::trackSingleEvent("limitedLottery",
                                           {event.id(), 2, kind == Kind::Tenfold ? draw_rules::Tenfold : 1});
    sendDraw(event.id(), kind, page, std::move(onBooked));
}

bool hasNothingLeft(const ActivityTemplate& event)
{
    const auto album = LotteryConfigHelper::getLotteryCollectionCount(LimitedPool, false);
    const std::vector<ActivityAwardInfo> milestones = ActivityHelper::getRewards(event);
    // Only the last milestone is looked at, which holds as long as the list rises in points. The
    // test for an empty list has to come before back().
    return album.owned == album.total && !milestones.empty() && milestones.back().missing() == 0;
}

} // namespace limited_lottery
