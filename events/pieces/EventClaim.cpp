#include "events/pieces/EventClaim.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

namespace {

enum Code { TooFewTokens = 1, NotReached = 2, ClaimedAlready = 3 };

std::string refusalOf(const ActivityTemplate& event, int code)
{
    using enum ActivityType;
    if (code != TooFewTokens && code != NotReached) return claimedAlreadyText(code);
    const ActivityType type{event.ActivityType};
    if (type == RechargeReward) return TextHelper::translateEntryById("2450");

    const bool countsPoints =
        type == DayTasks || type == ClothesPoints || (type == LimitedDyeing && code == NotReached);
    const std::string money =
        countsPoints ? TextHelper::translateEntryById("2423") : ActivityHelper::getTokenName(event);
    return TextHelper::fillIn(code == TooFewTokens ? "2415" : "2420", {{"<money>", money}});
}

} // namespace

std::string claimedAlreadyText(int code)
{
    return code == ClaimedAlready ? TextHelper::translateEntryById("2414") : "";
}

RefusalText refusalsOf(const ActivityTemplate& event)
{
    return [id = event.id()](int code) { return refusalOf(ActivityTemplate::get(id), code); };
}

std::vector<BrightmereEvent> EventClaim::reports() const
{
    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::Event);
    events.emplace_back("activityReward", engine::ValueList{activityId, rewardId + 1});
    return events;
}

void claimEventReward(const ActivityTemplate& event, int rewardId, std::function<void(const EventClaim&)> onBooked,
                      RefusalText refusal)
{
    EventClaim asked{.activityId = event.id(), .rewardId = rewardId};
    if (const auto award = ActivityHelper::getReward(event, rewardId); award && award->isPaid)
        asked.price = {event.TokenType, award->tokenCount};

    const auto book = [asked, type = ActivityType{event.ActivityType},
                       onBooked = std::move(onBooked)](const engine::Json& reply) {
        EventClaim claim = asked;
        ActivityData& events = GameManager::getInstance()->activityData;
        // All slots of the recharge reward are one reward.
        events.changeActivityRewardCount(claim.activityId, type == ActivityType::RechargeReward ? 0 : claim.rewardId,
                                         1);
        if (type == ActivityType::LoginRewards) {
            LoginRewardActivityData& calendar = events.getLoginRewardActivityData(claim.activityId);
            calendar = {.daily = calendar.daily + 1, .flag = true};
        }
        if (claim.price.itemId) payItems({claim.price});
        claim.rewards = receiveItems(reply.find("items"));
        if (onBooked) onBooked(claim);
    };
    const auto ask = [id = event.id(), rewardId](ReplyCallback reply) {
        NetworkDataHelper::onRcvActivityReward(id, rewardId, std::move(reply));
    };
    sendEventRequest(ask, event.id(), GameErrorCode::EventReward, book, std::move(refusal));
}
