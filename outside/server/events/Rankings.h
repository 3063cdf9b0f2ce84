#pragma once

#include "config/RankRewards.h"
#include "outside/server/Endpoint.h"

#include <climits>
#include <span>
#include <string_view>
#include <vector>

struct ActivityTemplate;

// What the events share in which players are ranked against each other.
namespace outside {

struct Placed {
    int player = 0, score = 0;
    int rank = 0; // equal scores share one, and leave out those that follow: 1, 1, 3
};

class Ranking {
public:
    // Of scores by player.
    explicit Ranking(const std::map<int, int>& scores = {});

    // The best first.
    const std::vector<Placed>& all() const { return places_; }
    std::span<const Placed> best(std::size_t most) const { return {places_.data(), std::min(most, places_.size())}; }
    // Null for a player who isn't ranked.
    const Placed* of(int player) const;
    int64_t sum() const;
    // Whether she is among the best so many per cent.
    bool isWithin(const Placed& she, int percent) const
    {
        return (she.rank - 1) * 100LL < percent * std::ssize(places_);
    }

private:
    std::vector<Placed> places_;
};

// The rows of all players in a table whose key is {something, player}.
template <class Row, class First>
auto rowsOfAll(const World& world, const First& first)
{
    return world.rows<Row>().between({first, 0}, {first, INT_MAX});
}

// Of the scores that residents have after so many hours of an event: those that they have by now, in whole steps. They
// are early birds, and have done a day's part when it begins.
std::map<int, int> reachedByNow(const Call& call, const ActivityTemplate& event, int hours, std::map<int, int> scores,
                                int step = 1);

// Whoever has left reads as "Moved away".
const Player& rankedPlayer(const World& world, int code);

Items rewardsOf(const RankRewardTemplate& row);
// What the row of that rank among those gives.
Items rankRewardOf(rank_rewards::Keys keys, std::string_view rank);

// For rewards that no request claims. Takes those events out of the list that are over, and tells which they are.
std::vector<const ActivityTemplate*> takeEnded(const Call& call, std::set<int>& events);
// Without items there is no letter.
void mailReward(Call& call, Mail letter, const Items& items);
// The letter gets the event's name for "<event>" and the rank for "<rank>".
void mailReward(Call& call, Mail letter, const ActivityTemplate& event, const Items& items, int rank = 0);

} // namespace outside
