/*
 * Keeps the state of the camp event and sends its requests. Replies are written to the model
 * before the matching event is dispatched, so listeners can read the new values there. The info
 * reply replaces scores, contribution and claim status; an exchange renews the scores and the
 * contribution, and a claim sets only the status. The chosen camp is kept apart from these and
 * changes only with the reply to `sendChooseCamp`.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/RankRewards.h"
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

// Resets first, so null leaves zeros and an empty map. With a status both camps are in the map,
// even at a score of 0. `selectedCamp` isn't touched.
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
    // The setting is in hours, the time left in seconds. A setting of 24 gives 86,400: with 86,399
    // seconds left the fight is closed, with 86,400 not yet.
    return ActivityHelper::getActivityCD(event) < ParaConfigTemplate::get("34008").para * 3600;
}

bool ActivityModel::canClaimCampFightAward(const ActivityTemplate& event) const
{
    constexpr int IsClaimed = 1;
    // The last check also guards `at` below, which throws for a camp without a score: `NoCamp`, or
    // any camp before the scores have arrived.
    if (campContribution == 0 || campAwardStatus == IsClaimed || !campScoreMap.contains(selectedCamp)) return false;
    // Both camps win when they are equal.
    const int own = campScoreMap.at(selectedCamp);
    // With 500 against 500 either camp may claim; with 499 against 500 only the second.
    return isCloseCampFight(event) &&
           std::ranges::all_of(campScoreMap, [own](const auto& camp) { return camp.second <= own; });
}

// --- requests ---

void ActivityModel::sendChooseCamp(int activityId, int camp)
{
    // Takes the camp from the reply and not from the parameter, which is `NoCamp` when the server
    // draws. `track` reports `selectedCamp`, so it depends on this having run.
    const auto join = [this](const Json& reply, Receipt&) { selectedCamp = reply.getInt("camp"); };
    const auto track = [this, activityId](const Receipt& receipt) {
        BrightmereHelper::trackSingleEvent("campBattle", {activityId, receipt.rewards.empty() ? 1 : 2, selectedCamp});
    };
    std::vector<ItemCount> bonus; // for leaving the choice to chance
    // The first slot's reward is promised only when no camp was named and the event has slots;
    // otherwise the promise stays empty.
    if (const auto slots = event_rules::slotsOf(ActivityTemplate::get(activityId)); camp == NoCamp && !slots.empty())
        bonus = {slots.front().reward};
    makeEventDeal("/choosehalloweencamp", {{"activity_id", activityId}, {"camp_id", camp}},
                  {.error = GameErrorCode::CampChoice,
                   .promised = std::move(bonus),
                   .rewardsKey = "reward",
                   .book = join,
                   .report = track,
                   .reportShown = [] { Events::get().dispatch("EVENT_CHOOSE_CAMP"); }});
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
    // The former ranking stays until the reply is here. One list serves both camps, so the event
    // carries the camp to tell listeners whose ranking it now holds.
    const auto onRanking = [this, camp](const Json& reply) {
        campRankList.clear();
        for (const Json& row : reply.get("ranking"))
            campRankList.push_back({.playerName = row.getText("name"), .score = row.getInt("score")});
        // The rows bring only names and scores; the ranks are worked out once the list is
        // complete.
        rankWithTies(campRankList);
        Events::get().dispatch("EVENT_CAMP_FIGHT_RANK", camp);
    };
    sendEventRequest("/halloweencampranking", {{"activity_id", activityId}, {"camp_id", camp}},
                     GameErrorCode::CampRanking, onRanking);
}

void ActivityModel::sendGetCampAward(int activityId)
{
    // The prize comes from the reward table, where item ids and counts stand in two parallel runs.
    const RankRewardTemplate& prize = RankRewardTemplate::get(rank_rewards::WinningCamp);
    makeEventDeal("/halloweencampreceive", {{"activity_id", activityId}},
                  {.error = GameErrorCode::EventExchange,
                   .promised = itemsOf(prize.RewardItemRun(), prize.RewardCountRun()),
                   .rewardsKey = "reward",
                   .book = [this](const Json&, Receipt&) { campAwardStatus = 1; },
                   .report = announcing("EVENT_CAMP_RCV_REWARD")});
}

void ActivityModel::sendExchangeScore(int activityId, const ItemCounts& items)
{
    constexpr int ForCamp = 41; // among the destinations of what players spend
    // The reply carries totals and not gains, so they replace the stored values instead of being
    // added.
    const auto book = [this](const Json& reply, Receipt&) {
        campContribution = bounded::amount(reply.getInt("myscore"));
        campScoreMap = {{Bright, bounded::amount(reply.getInt("campbright"))},
                        {Dark, bounded::amount(reply.getInt("campdark"))}};
    };
    // Reports the number of pieces given, whatever they are: two of one item and three of another
    // count as 5.
    const auto analytics = [activityId](const Receipt& receipt) {
        int total = 0;
        for (const ItemCount& cost : receipt.costs) total += cost.count;
        return std::vector{BrightmereEvent("campBattle", {activityId, 4, "", total})};
    };
    // The same items are sent to the server and named as the price, so both sides deal with one
    // list.
    makeEventDeal("/halloweencampredeem", {{"activity_id", activityId}, {"items", itemsParameter(items)}},
                  {.error = GameErrorCode::EventExchange,
                   .price = itemsOf(items),
                   .book = book,
                   .destination = ForCamp,
                   .analytics = analytics,
                   .report = announcing("EVENT_CAMP_EXCHANGE_SCORE")});
}
