/*
 * Counts the weeks since the opening as phases, and turns one phase's points into a ranking, a
 * reply and reward mails. The constructor drops whoever can't take part and then ranks the rest.
 * addTo and pay only read that ranking, and both ask rewardOf for the reward row of a place.
 * Points are taken by value, so a later score needs a new object.
 */
#include "outside/server/lookbook/WeeklyRanking.h"

#include "config/tables/Events.h"
#include "outside/server/Rules.h"
#include "outside/server/friends/Residents.h"
#include "outside/server/lookbook/Lookbook.h"

#include <algorithm>

namespace outside {

namespace {

constexpr int mostListed = 100, mailLife = 30 * secondsADay;
constexpr const char* everybody = "100%"; // the last share

// As the letter shows it. A share by itself wouldn't say of which end it is.
std::string placeIn(const std::string& rank) { return rank.ends_with('%') && rank != everybody ? "Top " + rank : rank; }

} // namespace

int phaseOf(const World& world, int64_t now)
{
    // Calendar weeks are counted, not spans of seven days: after an opening on the last day of a
    // week, the next day is already phase 2.
    const int64_t weeks = weekOfDay(dayOf(now)) - weekOfDay(dayOf(world.state<Calendar>().opening));
    return static_cast<int>(std::max<int64_t>(weeks, 0)) + 1;
}

int secondsToNextPhase(int64_t now)
{
    int seconds = secondsToNextDay(now);
    while (weekOfDay(dayOf(now + seconds)) == weekOfDay(dayOf(now))) seconds += secondsADay;
    return seconds;
}

WeeklyRanking::WeeklyRanking(const World& world, std::map<int, int> points, rank_rewards::Keys rewards)
    : rewards_(rewards)
{
    // They go before the ranking is made, for every share is a percentage of the players who are
    // left in it.
    std::erase_if(points, [&](const auto& entry) { return entry.second <= 0 || !playerOf(world, entry.first); });
    ranking_ = Ranking(points);
}

const RankRewardTemplate* WeeklyRanking::rewardOf(const Placed& she) const
{
    // The first match wins, so the order of the rows matters: "10%" covers a whole share, "3" rank
    // 3 alone.
    for (const RankRewardTemplate* row : rank_rewards::rowsOf(rewards_)) {
        const int number = leadingInt(row->RankStr);
        if (row->RankStr.ends_with('%') ? ranking_.isWithin(she, number) : she.rank == number) return row;
    }
    return nullptr;
}

void WeeklyRanking::addTo(Call& call, const Keys& keys) const
{
    JsonObject rows;
    for (const Placed& place : ranking_.best(mostListed)) {
        const Player& player = rankedPlayer(call.world, place.player);
        JsonObject row;
        row("name", player.name), row("lvl", player.count(PlayerLevel)), row("hot_num", place.score);
        row("avatar_frame_id", player.frame), row("user_info", player.image);
        rows(std::to_string(place.player), row);
    }
    const Placed* own = ranking_.of(call.player().code);
    // The share is only looked up below the list. At rank 150 she sees "10%" if that row covers
    // her, but "150" if there is no row or only the one for everybody.
    const RankRewardTemplate* share = own && own->rank > mostListed ? rewardOf(*own) : nullptr;
    call.reply(keys.phase, phaseOf(call.world, call.now));
    call.reply(keys.ownPoints, own ? own->score : 0);
    call.reply(keys.ownRank, !own                                   ? everybody
                             : share && share->RankStr != everybody ? share->RankStr
                                                                    : std::to_string(own->rank));
    call.reply(keys.players, rows);
}

void WeeklyRanking::pay(Call& call, Mail::Kind kind, int phase) const
{
    for (const Placed& place : ranking_.all()) {
        const RankRewardTemplate* reward = rewardOf(place);
        if (!reward || residentsOf(call.content).contains(place.player)) continue; // they never open their mail
        const Mail mail{.id = phase,
                        .kind = kind,
                        .time = call.now,
                        .expire = call.now + mailLife,
                        .title = kind == Mail::EventRank ? "The sponsors of the week" : "",
                        .content = placeIn(reward->RankStr),
                        .items = rewardsOf(*reward)};
        Player& player = call.world.players.at(place.player);
        if (kind == Mail::HotRank)
            player.mails.push_back(mail);
        else
            player.send(mail);
    }
}

} // namespace outside
