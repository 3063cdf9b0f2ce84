#pragma once

#include "outside/server/Endpoint.h"

#include <set>

struct CompetitionTemplate;

// The records of the events in which players meet: camps, competition, guessing and the world boss. All go by the
// event's id, so that each run begins anew. What the residents reach in any run stands in content/server/teams.json;
// what they have of that by now is added whenever a ranking is made.
namespace outside {

// --- Camps.cpp ---

struct CampFighter {
    static constexpr auto word = "campFighters";
    using Key = std::pair<int, int>; // event, player

    int camp = 0, contribution = 0;
    bool hasClaimed = false; // the reward of the camp

    static void members(auto& she, auto member)
    {
        member("camp", she.camp), member("contribution", she.contribution), member("claimed", she.hasClaimed);
    }
};

// --- Competition.cpp ---

// The competition to which the sender's entry counts, also one that begins while the contest still takes entries; 0 for
// none.
int competitionFor(const Call& call, const CompetitionTemplate& contest);
// Notes that she takes part, and what she wears for the first time while it runs. The caller gives the tokens that this
// brings.
Items takeTokensFor(Call& call, int event, const Outfit& outfit);

// --- Guessing.cpp ---

struct GuessPoints {
    static constexpr auto word = "guessPoints";
    using Key = std::pair<int, int>; // event, player

    int points = 0;

    static void members(auto& she, auto member) { member("points", she.points); }
};

// --- WorldBoss.cpp ---

struct BossAttacker {
    static constexpr auto word = "bossAttackers";
    using Key = std::pair<std::pair<int, int>, int>; // event and boss, player

    struct Best {
        int score = 0;
        Outfit outfit;
        static void members(auto& best, auto member) { member("score", best.score), member("outfit", best.outfit); }
    };

    int total = 0;
    int turns = 0; // of her theme
    int64_t lastAttack = 0;
    int cooldown = 0; // seconds from then on
    int videos = 0;
    bool hasClaimed = false;
    std::map<int, Best> best; // by theme

    static void members(auto& she, auto member)
    {
        member("total", she.total), member("turns", she.turns), member("lastAttack", she.lastAttack);
        member("cooldown", she.cooldown), member("videos", she.videos), member("claimed", she.hasClaimed);
        member("best", she.best);
    }
};

} // namespace outside
