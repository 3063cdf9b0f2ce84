#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"
#include "events/pieces/Ranks.h"

using namespace engine;

void ActivityModel::initCampFightData(const Json* status)
{
    campScoreMap.clear();
    campContribution = campAwardStatus = 0;
    if (!status) return;
    campScoreMap = {{Bright, bounded::amount(status->getInt("campbright"))},
                    {Dark, bounded::amount(status->getInt("campdark"))}};
    campContribution = bounded::amount(status->getInt("mycon"));
    campAwardStatus = status->getInt("awardstatus");
}

int ActivityModel::getCampFightScore(int camp) const { return valueOr(campScoreMap, camp); }

int ActivityModel::getAllCampFightScore() const
{
    int sum = 0;
    for (const auto& [camp, score] : campScoreMap) sum += score;
    return sum;
}

bool ActivityModel::isCloseCampFight(const ActivityTemplate& event)
{
    return ActivityHelper::getActivityCD(event) < ParaConfigTemplate::get("34008").para * 3600;
}

bool ActivityModel::canClaimCampFightAward(const ActivityTemplate& event) const
{
    constexpr int IsClaimed = 1;
    if (campContribution == 0 || campAwardStatus == IsClaimed || !campScoreMap.contains(selectedCamp)) return false;
    // Both camps win when they are equal.
    const int own = campScoreMap.at(selectedCamp);
    return isCloseCampFight(event) &&
           std::ranges::all_of(campScoreMap, [own](const auto& camp) { return camp.second <= own; });
}

// --- requests ---

void ActivityModel::sendChooseCamp(int activityId, int camp)
{
    const auto onChosen = [this, activityId](const Json& reply) {
        selectedCamp = reply.getInt("camp");
        const std::vector<ItemCount> rewards = receiveItems(reply.find("reward"));
        const auto announce = [] { Events::get().dispatch("EVENT_CHOOSE_CAMP"); };
        if (rewards.empty())
            announce();
        else
            Events::get().dispatch("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA",
                                   GetRewardEvnetData{.onFinished = announce, .rewards = rewards});
        BrightmereHelper::trackSingleEvent("campBattle", {activityId, rewards.empty() ? 1 : 2, selectedCamp});
    };
    sendEventRequest("/choosehalloweencamp", {{"activity_id", activityId}, {"camp_id", camp}},
                     GameErrorCode::CampChoice, onChosen);
}

void ActivityModel::sendGetCampFightInfo(int activityId)
{
    const auto onInfo = [this](const Json& reply) {
        initCampFightData(&reply);
        Events::get().dispatch("EVENT_CAMP_FIGHT_INFO");
    };
    sendEventRequest("/halloweencampinfo", {{"activity_id", activityId}}, GameErrorCode::CampInfo, onInfo);
}

void ActivityModel::sendGetCampFightRank(int activityId, int camp)
{
    const auto onRanking = [this, camp](const Json& reply) {
        campRankList.clear();
        for (const Json& row : reply.get("ranking"))
            campRankList.push_back({.playerName = row.getText("name"), .score = row.getInt("score")});
        rankWithTies(campRankList);
        Events::get().dispatch("EVENT_CAMP_FIGHT_RANK", camp);
    };
    sendEventRequest("/halloweencampranking", {{"activity_id", activityId}, {"camp_id", camp}},
                     GameErrorCode::CampRanking, onRanking);
}

void ActivityModel::sendGetCampAward(int activityId)
{
    const auto onClaimed = [this](const Json& reply) {
        campAwardStatus = 1;
        Events::get().dispatch("EVENT_SHOW_AWARD", receiveItems(reply.find("reward")));
        Events::get().dispatch("EVENT_CAMP_RCV_REWARD");
    };
    sendEventRequest("/halloweencampreceive", {{"activity_id", activityId}}, GameErrorCode::EventExchange, onClaimed);
}

void ActivityModel::sendExchangeScore(int activityId, const ItemCounts& items)
{
    const auto onExchanged = [this, activityId, items](const Json& reply) {
        constexpr int ForCamp = 41; // among the destinations of what players spend
        campContribution = bounded::amount(reply.getInt("myscore"));
        campScoreMap = {{Bright, bounded::amount(reply.getInt("campbright"))},
                        {Dark, bounded::amount(reply.getInt("campdark"))}};
        EventBooking booking;
        int total = 0;
        for (const auto& [item, count] : items) {
            booking.pay({{item, count}}, ForCamp);
            total += count;
        }
        booking.report("campBattle", {activityId, 4, "", total});
        booking.track();
        Events::get().dispatch("EVENT_CAMP_EXCHANGE_SCORE");
    };
    sendEventRequest("/halloweencampredeem", {{"activity_id", activityId}, {"items", itemsParameter(items)}},
                     GameErrorCode::EventExchange, onExchanged);
}
