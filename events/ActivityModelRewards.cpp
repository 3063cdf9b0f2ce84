/*
 * Claims event rewards and tells whether one is waiting. A claim is handed to claimEventReward
 * together with the refusals of its event, the function that builds its analytics reports and the
 * announcement for the pages. The reports depend on the event's type and are put together from the
 * claim and the player's progress.
 */
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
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
    // The level is the number of tiers whose TokenNum the points have reached. Tiers at 10, 20 and
    // 30 with 25 points give level 2.
    const auto level = std::ranges::count_if(event_pass::tiersOf(event.id()),
                                             [points](const PassTemplate* tier) { return tier->TokenNum <= points; });
    return BrightmereEvent("pass", {rewardId % 1000000, static_cast<int>(level), int{event_pass::isBought(event)}});
}

std::vector<BrightmereEvent> reportsOf(const EventClaim& claim)
{
    const ActivityType type{ActivityTemplate::get(claim.activityId).ActivityType};
    // Without rewards the first item is 0, and the two reports below that name it are left out.
    const int id = claim.activityId, first = claim.rewards.empty() ? 0 : claim.rewards.front().itemId;
    // The reports with the price are the base: those on sign-in and on the pass go before them,
    // the others behind.
    std::vector<BrightmereEvent> reports = claim.reportsWithPrice();
    if (type == LoginRewards)
        reports.insert(
            reports.begin(),
            BrightmereEvent("dailySign", ValueList{id, progress().getLoginRewardActivityData(id).daily - 1}));
    if (type == PassAward) reports.insert(reports.begin(), passReport(ActivityTemplate::get(id), claim.rewardId));
    if (type == Exchange && first) reports.emplace_back("collectToken", ValueList{id, 2, first});
    if (type == ClothingDesignNew) reports.emplace_back("limitedDesign", ValueList{id, 6, claim.rewardId + 1});
    if (type == LimitedLottery && first) reports.emplace_back("limitedLottery", ValueList{id, 5, "", first});
    return reports;
}

} // namespace

void ActivityModel::sendGetActivityRewardReq(const ActivityTemplate& event, int rewardId)
{
    claimEventReward(
        event, rewardId,
        {.refusal = refusalsOf(event), .analytics = reportsOf, .report = announcing("EVENT_GETACTIVITYREWARD")});
}

bool ActivityModel::isCanClaimAward(const ActivityTemplate& event)
{
    const int own = progress().getActivitySelfTotal(event.id());
    // A slot's place in the list is its reward id. The index moves on inside the first condition,
    // so it stays in step when a slot is claimed. With slots at 10 and 20, the first claimed and
    // 15 owned, the answer is false.
    int index = 0;
    return std::ranges::any_of(event_rules::slotsOf(event), [&](const event_rules::Slot& slot) {
        return !progress().isClaimActivityReward(event.id(), index++) && own >= slot.tokenCount;
    });
}
