#pragma once

#include <array>
#include <cstdint>
#include <vector>

struct BossTemplate;

// The rules of the world boss that the client shows and the server keeps.
namespace boss_rules {

constexpr int AttackStamina = 4;
constexpr int VideosForEachBoss = 3, SecondsOfVideo = 1800;

// The row's figure, scaled to the size of the server; 0 when the tables don't say how large that is.
int64_t hitPointsOf(const BossTemplate& boss);
// Rows of LevelScoreTemplate, in the order in which a player meets them.
std::vector<int> themesOf(const BossTemplate& boss);

// The ranks up to this one are places. Any higher one stands for the best so many per cent.
constexpr int LastPlace = 10;

struct Tier {
    int limit = 0;  // its worst rank
    int reward = 0; // a row of BossRewardTemplate
};
// The best first.
std::array<Tier, 3> tiersOf(const BossTemplate& boss);
// Of a player who is ranked: its place among those. The last one takes all who are left.
std::size_t tierOf(const BossTemplate& boss, int rank);

} // namespace boss_rules
