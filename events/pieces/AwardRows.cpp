/*
 * Orders tiers by claimed or not, then by rising token count; equal tiers keep their order.
 */
#include "events/pieces/AwardRows.h"

std::vector<ActivityAwardInfo> sortedForDialog(std::vector<ActivityAwardInfo> tiers)
{
    std::ranges::stable_sort(tiers, {}, [](const ActivityAwardInfo& tier) {
        return std::pair(tier.state == RewardState::Claimed, tier.tokenCount);
    });
    return tiers;
}
