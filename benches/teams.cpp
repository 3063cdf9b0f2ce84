/*
 * Times the ranking page of an event in the client, then four ranking requests to the local
 * server. Both halves share one journey that arrives on day 7. The page is measured before 10 000
 * further players are written straight into the server's tables; a second account then asks for
 * the rankings.
 */
#include "outside/server/events/Teams.h"
#include "benches/Scenes.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Contests.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Wire.h"

namespace {

constexpr int Bosses = 3801, Quiz = 3802, Cup = 3804, Tug = 3806;

class Crowd : EventJourney {
public:
    void TestBody() override
    {
        arrive({.day = 7});
        measurePage();
        measureServer();
    }

private:
    void measurePage()
    {
        openEvent(Cup);
        player.wait(1);
        player.tap("ranking_layer");
        std::vector<CompetitionEventRank>& entries = ActivityModel::getInstance()->competitionRankList;
        // Repeats the rows that the page came with: of 3, row 3 copies row 0 and row 4 copies row
        // 1. It takes at least one row to start from.
        for (std::size_t residents = entries.size(); entries.size() < 1000;)
            entries.push_back(CompetitionEventRank(entries[entries.size() - residents]));
        milliseconds("Opening a ranking of 1 000 with portraits", 100, [this] {
            // The step is timed too, so work that listeners leave for the next frame counts.
            engine::Events::get().dispatch("EVENT_COMPETITIONEVENT_GETRANK", Cup);
            player.step();
        });
        measureScrolling(player, "A frame while it scrolls", {300, 300}, {300, 740});
    }

    void measureServer()
    {
        wire::Player& she = secondAccount();
        servers.game.change([](outside::World& world) {
            for (int i = 0; i < 10'000; ++i) {
                // 7919 and 5000 share no factor, so the scores cover 1 to 5000 out of order and
                // each falls to exactly two players. Player 210001 gets 1 + 2919 = 2920.
                const int other = 210'000 + i, score = 1 + i * 7919 % 5000;
                world.players[other].code = other;
                world.rows<outside::CampFighter>()[{Tug, other}] = {.camp = 1, .contribution = score};
                world.rows<outside::GuessPoints>()[{Quiz, other}].points = score;
                for (const int boss : {9003801, 9003802, 9003803})
                    world.rows<outside::BossAttacker>()[{{Bosses, boss}, other}].total = score;
                for (const int contest : {31011, 31012, 31013, 31014})
                    world.rows<outside::ContestEntry>()[{contest, other}] = {.para = score % 60, .event = Cup};
            }
        });
        // The first tuple sets the type for the plain braces after it.
        for (const auto& [name, path, data] :
             {std::tuple("a camp", "/halloweencampranking", R"("activity_id":3806,"camp_id":1)"),
              {"the guessing", "/getrankguessscore", R"("activity_id":3802)"},
              {"a boss", "/getbossrank", R"("bossid":9003803)"},
              {"the competition", "/getrankcompetition", R"("activity_id":3804)"}})
            milliseconds(std::string("The ranking of ") + name + " among 10 000 players", 50,
                         [&, path = path, data = data] { EXPECT_EQ(she.ask(path, data), 0); });
    }
};

} // namespace

BENCH(teams) { Crowd().TestBody(); }
