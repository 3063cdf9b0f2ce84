#pragma once

#include "outside/server/events/Rankings.h"

#include <map>

namespace outside {

// The week of the opening day is phase 1.
int phaseOf(const World& world, int64_t now);
int secondsToNextPhase(int64_t now);

// Players by their points of one phase. Equals share a rank, and who has no points has none.
class WeeklyRanking {
public:
    // Points by the players' codes.
    WeeklyRanking(const World& world, std::map<int, int> points, rank_rewards::Keys rewards);

    // The members of a reply.
    struct Keys {
        const char *phase = "phase", *ownPoints = "hotnum", *ownRank = "hotrank", *players = "hotplayers";
    };
    // The best hundred, and where the sender stands: her rank, below those the share that she is in, or "100%".
    void addTo(Call& call, const Keys& keys) const;
    // A mail of this kind to everybody who has earned a reward. Its content is her rank or share. The id of one of the
    // kind HotRank is the phase.
    void pay(Call& call, Mail::Kind kind, int phase) const;

private:
    // The first row that names her rank, or a share of all players in which she is. Null for none.
    const RankRewardTemplate* rewardOf(const Placed& she) const;

    Ranking ranking_;
    rank_rewards::Keys rewards_;
};

} // namespace outside
