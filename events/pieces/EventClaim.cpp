/*
 * Claims an event's reward through a Deal and supplies its steps: words for a refusal, the
 * booking, the analytics and, if wanted, the display. The ids and the price are fixed before the
 * request goes out; the rewards are known only from the receipt and are then put into a copy of
 * the claim. Since the reply comes later, the steps hold ids and copies instead of the event's
 * row.
 */
#include "events/pieces/EventClaim.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

namespace {

enum Code { TooFewTokens = 1, NotReached = 2, ClaimedAlready = 3 };

std::string refusalOf(const ActivityTemplate& event, int code)
{
    using enum ActivityType;
    // Only the codes 1 and 2 need words that fit the event. The others go to claimedAlreadyText(),
    // which knows 3 and answers any other code with an empty text, meaning that there are no words
    // for it.
    if (code != TooFewTokens && code != NotReached) return claimedAlreadyText(code);
    const ActivityType type{event.ActivityType};
    if (type == RechargeReward) return TextHelper::translateEntryById("2450");

    // Limited dyeing is the mixed case: a goal not reached speaks of points, too few tokens of the
    // event's token.
    const bool countsPoints =
        type == DayTasks || type == ClothesPoints || (type == LimitedDyeing && code == NotReached);
    const std::string money =
        countsPoints ? TextHelper::translateEntryById("2423") : ActivityHelper::getTokenName(event);
    return TextHelper::fillIn(code == TooFewTokens ? "2415" : "2420", {{"<money>", money}});
}

void countClaim(int event, ActivityType type, int rewardId)
{
    ActivityData& events = GameManager::getInstance()->activityData;
    // All slots of the recharge reward are one reward.
    events.changeActivityRewardCount(event, type == ActivityType::RechargeReward ? 0 : rewardId, 1);
    if (type != ActivityType::LoginRewards) return;
    LoginRewardActivityData& calendar = events.getLoginRewardActivityData(event);
    calendar = {.daily = calendar.daily + 1, .flag = true};
}

void showFirst(const std::vector<ItemCount>& rewards, RibbonType ribbon)
{
    PBase* scene = PBase::getInstance();
    // The reply may arrive when no scene is there, and a receipt may be empty; in both cases
    // nothing is shown.
    if (scene && !rewards.empty())
        scene->showItemDetail(rewards.front().itemId, rewards.front().count, PBase::ItemZ, PBase::PopsIn, ribbon,
                              ButtonType::Share);
}

} // namespace

std::string claimedAlreadyText(int code)
{
    return code == ClaimedAlready ? TextHelper::translateEntryById("2414") : "";
}

RefusalText refusalsOf(const ActivityTemplate& event)
{
    // The function may be called long after this one has returned, so it keeps the id and finds
    // the row again when a code arrives.
    return [id = event.id()](int code) { return refusalOf(ActivityTemplate::get(id), code); };
}

std::vector<BrightmereEvent> EventClaim::reports() const
{
    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::Event);
    // Places are reported from 1: rewardId 0 goes out as 1.
    events.emplace_back("activityReward", engine::ValueList{activityId, rewardId + 1});
    return events;
}

std::vector<BrightmereEvent> EventClaim::reportsWithPrice() const
{
    std::vector<BrightmereEvent> events = reports();
    // The spending goes in front of the gains. It names the first reward as what was bought, so
    // without rewards it is left out, as it is for a free claim.
    if (price.itemId && !rewards.empty())
        events.insert(events.begin(), BrightmereHelper::genConsumptionEvent(price.itemId, price.count, SpentInEvent,
                                                                            rewards.front().itemId));
    return events;
}

std::vector<BrightmereEvent> EventClaim::reportsOfTask() const
{
    EventClaim named = *this;
    // Takes back the 1 that reports() adds, so that task 7 is reported as 7. This is done on a
    // copy; the claim itself keeps its id.
    --named.rewardId;
    return named.reports();
}

void claimEventReward(const ActivityTemplate& event, int rewardId, ClaimManner manner)
{
    EventClaim asked{.activityId = event.id(), .rewardId = rewardId};
    const auto award = ActivityHelper::getReward(event, rewardId);
    // For any other award the price stays empty, which the booking and reportsWithPrice() both
    // read as free.
    if (award && award->isPaid) asked.price = {event.TokenType, award->tokenCount};

    // Answers true only if words were found and shown. Without a refusal function, or for a code
    // to which it gives an empty text, the answer is false and nothing is shown here.
    const auto refused = [refusal = std::move(manner.refusal)](int code, const engine::Json*) {
        const std::string words = refusal ? refusal(code) : "";
        if (!words.empty()) showEventRefusal(GameErrorCode::EventReward, code, words);
        return !words.empty();
    };
    const auto book = [asked, type = ActivityType{event.ActivityType}](const engine::Json&, Receipt& receipt) {
        countClaim(asked.activityId, type, asked.rewardId);
        if (asked.price.itemId) receipt.costs = {asked.price};
    };
    const auto analytics = [asked, reportsOf = std::move(manner.analytics)](const Receipt& receipt) {
        EventClaim claim = asked;
        claim.rewards = receipt.rewards;
        return reportsOf(claim);
    };
    Deal deal{.send = [id = event.id(),
                       rewardId](ReplyCallback reply) { NetworkDataHelper::onRcvActivityReward(id, rewardId, reply); },
              .error = GameErrorCode::EventReward,
              .promised = award ? ActivityHelper::contentsOf(event, *award) : std::vector<ItemCount>(),
              .onRefused = refused,
              .book = book,
              .analytics = analytics,
              .report = std::move(manner.report)};
    // The ribbon is copied out of manner, which ends with this call, while showFirst() runs only
    // once the receipt is there.
    if (manner.ribbon) {
        deal.show = Deal::Show::ByScreen;
        deal.onGranted = [ribbon = *manner.ribbon](const Receipt& receipt) { showFirst(receipt.rewards, ribbon); };
    }
    makeEventDeal(event.id(), std::move(deal));
}
