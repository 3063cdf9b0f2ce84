#include "events/pieces/AwardRows.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "engine/core/Events.h"
#include "events/pieces/EventClaim.h"

std::vector<ActivityAwardInfo> sortedForDialog(std::vector<ActivityAwardInfo> tiers)
{
    std::ranges::stable_sort(tiers, {}, [](const ActivityAwardInfo& tier) {
        return std::pair(tier.state == RewardState::Claimed, tier.tokenCount);
    });
    return tiers;
}

void claimFromDialog(const ActivityTemplate& event, int rewardId, const std::string& news,
                     std::function<void()> onShown)
{
    claimEventReward(event, rewardId, [news, onShown = std::move(onShown)](const EventClaim& claim) {
        PBase* scene = PBase::getInstance();
        if (scene && !claim.rewards.empty()) scene->showItemDetailList(claim.rewards, 0, PBase::ItemZ);
        onShown();
        Events::get().dispatch(news);
        BrightmereHelper::trackEvent(claim.reports());
    });
}
