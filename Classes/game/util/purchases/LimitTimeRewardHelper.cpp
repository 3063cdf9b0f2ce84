/*
 * Keeps the player's timed gifts in GameManager's limitTimeRewards, by id. A reply brings them in
 * with state 0 and an end time, and a claim sets state 1, which hides them from the queries. What
 * remains to wait is worked out from the server's time at each call.
 */
#include "Classes/game/util/purchases/LimitTimeRewardHelper.h"

#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"

#include <algorithm>

using namespace engine;

namespace {

auto& gifts() { return GameManager::getInstance()->limitTimeRewards; }

} // namespace

bool LimitTimeRewardHelper::limitTimeRewardItemIsInTask(int rewardId, int taskId)
{
    constexpr int FirstClear = 1;
    const auto* reward = TimeRewardTemplate::find(rewardId);
    return reward && reward->triggerType == FirstClear && reward->para == taskId;
}

std::string LimitTimeRewardHelper::getLimitTimeRewardAds(int rewardId)
{
    return TimeRewardTemplate::get(rewardId).Banner;
}

std::vector<int> LimitTimeRewardHelper::unclaimed()
{
    std::vector<int> ids;
    for (const auto& [id, gift] : gifts())
        if (gift.state == 0) ids.push_back(id);
    return ids;
}

std::optional<int> LimitTimeRewardHelper::waitFor(int rewardId)
{
    const LimitTimeReward* gift = lookUp(gifts(), rewardId);
    if (!gift || gift->state != 0) return std::nullopt;
    // With an end at 1000, server time 940 gives 60; at 1010 the -10 becomes 0, which means
    // claimable.
    return std::max(0, gift->endTime - ScheduleManager::getServerTime());
}

int LimitTimeRewardHelper::offerAfterLevel(int taskId)
{
    int offer = 0;
    for (const int id : unclaimed()) {
        if (limitTimeRewardItemIsInTask(id, taskId)) return id;
        if (waitFor(id) == 0) offer = id;
    }
    return offer;
}

int LimitTimeRewardHelper::keepNewOnes(const Json& reply)
{
    int last = 0;
    save::forEachId(reply.get("time_reward_ids"), [&last](int id, const Json& gift) {
        // A gift that is already held stays as it is, so a repeated id neither restarts its wait
        // nor reopens a claimed one. It is still returned as the last.
        gifts().try_emplace(id, LimitTimeReward{0, save::timeAfter(gift.getInt("cd"))});
        last = id;
    });
    return last;
}

void LimitTimeRewardHelper::markClaimed(int rewardId)
{
    if (LimitTimeReward* gift = lookUp(gifts(), rewardId)) gift->state = 1;
}
