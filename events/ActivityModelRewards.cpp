#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/pieces/EventClaim.h"
#include "events/shops/EventPass.h"

using namespace engine;
using enum ActivityType;

namespace {

ActivityData& progress() { return GameManager::getInstance()->activityData; }

BrightmereEvent passReport(const ActivityTemplate& event, int rewardId)
{
    const int points = progress().getActivityPlane(event.id(), event_rules::MainCounter);
    const auto level = std::ranges::count_if(event_pass::tiersOf(event.id()),
                                             [points](const PassTemplate* tier) { return tier->TokenNum <= points; });
    return BrightmereEvent("pass", {rewardId % 1000000, static_cast<int>(level), int{event_pass::isBought(event)}});
}

void track(const ActivityTemplate& event, const EventClaim& claim)
{
    const ActivityType type{event.ActivityType};
    const int id = event.id(), first = claim.rewards.empty() ? 0 : claim.rewards.front().itemId;
    std::vector<BrightmereEvent> reports;
    if (claim.price.itemId && first)
        reports.push_back(
            BrightmereHelper::genConsumptionEvent(claim.price.itemId, claim.price.count, SpentInEvent, first));
    if (type == LoginRewards)
        reports.emplace_back("dailySign", ValueList{id, progress().getLoginRewardActivityData(id).daily - 1});
    if (type == PassAward) reports.push_back(passReport(event, claim.rewardId));

    std::ranges::copy(claim.reports(), std::back_inserter(reports));
    if (type == Exchange && first) reports.emplace_back("collectToken", ValueList{id, 2, first});
    if (type == ClothingDesignNew) reports.emplace_back("limitedDesign", ValueList{id, 6, claim.rewardId + 1});
    if (type == LimitedLottery && first) reports.emplace_back("limitedLottery", ValueList{id, 5, "", first});
    BrightmereHelper::trackEvent(reports);
}

} // namespace

void ActivityModel::sendGetActivityRewardReq(const ActivityTemplate& event, int rewardId)
{
    const auto onBooked = [](const EventClaim& claim) {
        if (!claim.rewards.empty()) Events::get().dispatch("EVENT_SHOW_AWARD", claim.rewards);
        track(ActivityTemplate::get(claim.activityId), claim);
        Events::get().dispatch("EVENT_GETACTIVITYREWARD");
    };
    claimEventReward(event, rewardId, onBooked, refusalsOf(event));
}

bool ActivityModel::isCanClaimAward(const ActivityTemplate& event)
{
    const int own = progress().getActivitySelfTotal(event.id());
    int index = 0;
    return std::ranges::any_of(event_rules::slotsOf(event), [&](const event_rules::Slot& slot) {
        return !progress().isClaimActivityReward(event.id(), index++) && own >= slot.tokenCount;
    });
}
