#include "events/teams/WorldBossModel.h"

#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

void WorldBossModel::sendGetBossRewardStatus()
{
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::WorldBoss);
    if (events.empty()) return;
    const auto onReply = [event = events.front()](int code, const engine::Json* data) {
        if (code == ReplyCode::Success)
            GameManager::getInstance()->activityData.setActivityPlane(event, data->getInt("isReward"), 0);
    };
    NetworkDataHelper::sendMessage(
        "/getbossrewardstatus", {}, onReply,
        {.addUserCode = true, .zeroTimestamp = true, .addToken = true, .addTransactionId = true});
}
