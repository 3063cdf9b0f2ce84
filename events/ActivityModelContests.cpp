/*
 * Works out which phase a contest event is in, and loads and keeps its rankings and rewards.
 * Phases come from the server's time, the event's remaining seconds and the contest table. A
 * ranking reply refills the two lists and the player's own row, and the reward request later reads
 * that row to find the promised prize. So the ranking has to be loaded before a reward is claimed,
 * or nothing is promised.
 */
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RankRewards.h"
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"
#include "events/contests/ContestHelper.h"

using namespace engine;

namespace {

constexpr int Hour = 3600;

int64_t startOfContest(int contest) { return TextHelper::configTimeToUTCTime(CompetitionTemplate::get(contest).date); }

// The last phase is as many hours long as `Para` says.
int startOfLastPhase(const ActivityTemplate& event)
{
    // Now plus the time left is the end of the event, and `Para` hours are taken off that. With 10
    // hours left and a `Para` of 4, the last phase starts 6 hours from now.
    return ScheduleManager::getServerTime() + ActivityHelper::getActivityCD(event) - leadingInt(event.Para) * Hour;
}

CompetitionEventRank readRank(const Json& row)
{
    CompetitionEventRank rank{.playerId = row.getInt("player_id"),
                              .score = row.getInt("score"),
                              .rankString = row.getText("rankstring"),
                              .rank = row.getInt("rank"),
                              .playerName = row.getText("player_name"),
                              .avatarFrameId = row.getInt("avatar_frame_id"),
                              .status = row.getInt("status")};
    // The clothes are parsed straight into the finished struct, so they can't be part of the
    // initializer above.
    NetworkDataHelper::parseClothesSet(row.get("image"), rank.clothesSet);
    return rank;
}

} // namespace

void ActivityModel::initCompetitionData()
{
    clearCompetitionRankList();
    competitionSelfRank.reset();
    usedDressList.clear();
}

void ActivityModel::clearCompetitionRankList()
{
    competitionRankList.clear();
    competitionFriendRankList.clear();
}

bool ActivityModel::isUsedDress(int itemId) const
{
    return std::ranges::find(usedDressList, itemId) != usedDressList.end();
}

ActivityModel::CompetitionPhase ActivityModel::getCompetitionEventState(int activityId)
{
    // With an `OpenTime` of 72 and a `Para` of 24, 80 hours left gives NotStarted, 50 gives
    // Running, and 10 gives Counting or Closing.
    const ActivityTemplate& event = ActivityTemplate::get(activityId);
    const int left = ActivityHelper::getActivityCD(event), lastPhase = startOfLastPhase(event);
    // More time left than the event lasts means that it has yet to begin.
    if (left > event.OpenTime * Hour) return CompetitionPhase::NotStarted;
    if (left < 0) return CompetitionPhase::Over;
    if (ScheduleManager::getServerTime() < lastPhase) return CompetitionPhase::Running;
    for (const CompetitionTemplate& contest : CompetitionTemplate::all()) {
        if (contest.reconmmend == ContestHelper::Tutorial) continue; // its results stand at once
        const ContestType state = ContestData::getContestType(contest.id());
        // One contest that began before the last phase and is still open or being voted on keeps
        // the event counting. Contests that began later don't hold it up.
        if ((state == ContestType::Open || state == ContestType::Voting) && startOfContest(contest.id()) < lastPhase)
            return CompetitionPhase::Counting;
    }
    return CompetitionPhase::Closing;
}

int ActivityModel::getOpenCompetitionEvent(int contestId)
{
    int64_t begin = ScheduleManager::getServerTime();
    // A contest is judged by its own start when that lies in the past, so one that began before
    // the last phase still finds its event during that phase. Zero asks about the present moment
    // only.
    if (contestId) begin = std::min(begin, startOfContest(contestId));
    for (const int id : ActivityHelper::getOpenActivitysByType(ActivityType::Competition))
        if (begin < startOfLastPhase(ActivityTemplate::get(id))) return id;
    // Zero tells the caller that no open event takes contests at that time.
    return 0;
}

void ActivityModel::sendGetCompetitionRankInfo(int activityId)
{
    const auto onRanking = [this, activityId](const Json& reply) {
        clearCompetitionRankList();
        // Reset along with the lists, so that a reply without her row leaves no rank from an
        // earlier one.
        competitionSelfRank.reset();
        for (const Json& row : reply.get("ranklist").get("rank")) competitionRankList.push_back(readRank(row));
        for (const Json& row : reply.get("ranklist").get("friend")) {
            const CompetitionEventRank& rank = competitionFriendRankList.emplace_back(readRank(row));
            // Her own row is looked for among the friends only. It is copied, because the
            // reference may dangle once the list grows.
            if (rank.playerId == GameManager::getInstance()->playerData.userCode) competitionSelfRank = rank;
        }
        Events::get().dispatch("EVENT_COMPETITIONEVENT_GETRANK", activityId);
    };
    sendEventRequest("/getrankcompetition", {{"activity_id", activityId}}, GameErrorCode::CompetitionRanking,
                     onRanking);
}

void ActivityModel::sendGetCompetitionReward(int activityId)
{
    const auto book = [this](const Json&, Receipt&) {
        // Tested again when the reply comes, since initCompetitionData may have emptied the rank
        // while the request was under way.
        if (competitionSelfRank) competitionSelfRank->status = 1;
    };
    std::vector<ItemCount> prize;
    // The prize is chosen by the rank text, not by the number. Without a rank, or without a
    // matching row, it stays empty.
    for (const RankRewardTemplate* row : rank_rewards::rowsOf(rank_rewards::Competition))
        if (competitionSelfRank && competitionSelfRank->rankString == row->RankStr)
            prize = itemsOf(row->RewardItemRun(), row->RewardCountRun());
    makeEventDeal("/getcompetitionreward", {{"activity_id", activityId}},
                  {.error = GameErrorCode::CompetitionReward,
                   .promised = std::move(prize),
                   .rewardsKey = "rewards",
                   .book = book,
                   .report = announcing("EVENT_COMPETITIONEVENT_GETAWARD", activityId)});
}

std::string ActivityModel::numTransformRank(int rank)
{
    std::string digits = std::to_string(rank);
    if (rank <= 0) return digits + "th";
    // Commas go in from the right, so the places still to come don't shift: 1234567 becomes
    // 1234,567 and then 1,234,567. The length is signed, so numbers of up to three digits give a
    // place of zero or less and skip the loop.
    for (auto place = std::ssize(digits) - 3; place > 0; place -= 3) digits.insert(digits.begin() + place, ',');
    return digits + TextHelper::getNumberRankSuffix(rank);
}
