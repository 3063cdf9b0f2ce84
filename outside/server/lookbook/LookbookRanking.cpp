// The lookbook's popularity of the week: three rankings, of which the first is paid.
#include "outside/server/Feature.h"
#include "outside/server/lookbook/Lookbook.h"
#include "outside/server/lookbook/WeeklyRanking.h"

#include <utility>

namespace outside {

namespace {

// Builds the week's rankings from the rows of Popularity each time they are asked for. turnPhase
// compares the stored phase with the present one, and when a new one has begun it pays the ranking
// by points received and then empties the rows. Payment needs the old rows, so it must come before
// the erasing.
constexpr int lastLevelOfNewcomers = 5;

// That the rows of Popularity belong to.
struct Phase {
    static constexpr auto word = "popularityPhase";
    int number = 1;

    static void members(auto& phase, auto member) { member("number", phase.number); }
};

WeeklyRanking rankingBy(const World& world, int Popularity::*kind, bool newcomersOnly = false)
{
    std::map<int, int> points;
    // Every row has to belong to a known player, as the level is read with at().
    for (const auto& [code, popularity] : world.rows<Popularity>())
        if (!newcomersOnly || world.players.at(code).count(PlayerLevel) <= lastLevelOfNewcomers)
            points[code] = popularity.*kind;
    return {world, points, rank_rewards::Popularity};
}

void turnPhase(Call& call)
{
    const int former = std::as_const(call.world).state<Phase>().number, present = phaseOf(call.world, call.now);
    // Within a phase nothing happens, so a phase is paid only once however often this runs.
    if (present <= former) return;
    call.world.state<Phase>().number = present;
    rankingBy(call.world, &Popularity::received).pay(call, Mail::HotRank, former);
    // The key is copied by int{}, since a reference to it would point into the row being erased.
    auto& rows = call.world.rows<Popularity>();
    while (!rows.empty()) rows.erase(int{rows.begin()->first});
}

int getRankings(Call& call)
{
    const World& world = call.world;
    rankingBy(world, &Popularity::received).addTo(call, {});
    rankingBy(world, &Popularity::received, true).addTo(call, {"phasenew", "hotnewnum", "hotnewrank", "hotnewplayers"});
    rankingBy(world, &Popularity::given).addTo(call, {"phasealms", "hotalmsnum", "hotamlsrank", "hotalmsplayers"});
    call.reply("cd", secondsToNextPhase(call.now));
    return 0;
}

constexpr Endpoint endpoints[] = {{"/lbgethotpopplayers", "", getRankings}};

} // namespace

Feature lookbookRankingFeature() { return {.endpoints = endpoints, .newPlayer = turnPhase, .due = turnPhase}; }

} // namespace outside
