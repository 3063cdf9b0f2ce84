#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "outside/server/levels/Judge.h"
#include "tests/level/Levels.h"
#include "tests/support/Stylist.h"

#include <ranges>

namespace {

void takeRewards(std::set<int>& clothes, int level, ScoreRank rank)
{
    const LevelRewardTemplate& row = LevelRewardTemplate::get(level);
    for (const auto& [item, needed] :
         {std::pair(row.Item1id, row.Item1rate), {row.Item2id, row.Item2rate}, {row.Item3id, row.Item3rate}})
        if (!item.empty() && rank >= Scorer::stringToRank(needed)) clothes.insert(std::atoi(item.c_str()));
}

} // namespace

class Balance : public Levels {
protected:
    std::set<int> clothesOfNewcomer()
    {
        std::set<int> clothes;
        const outside::World world = servers.game.snapshot();
        for (const int item : world.players.at(server.code).items | std::views::keys)
            if (item / 10000 >= 31 && item / 10000 <= 59) clothes.insert(item);
        return clothes;
    }
};

// With nothing but what she began with and what the levels before have given.
TEST_F(Balance, EveryLevelCanBeWonByThen)
{
    constexpr int RingLayer = 30000, Rings = 5;
    std::set<int> plain = clothesOfNewcomer(), splendid = plain;
    for (const LevelScoreTemplate& row : LevelScoreTemplate::all()) {
        const int level = std::atoi(row.Key.c_str());
        if (LevelInfoTemplate::find(level)) continue; // only a story
        if (ChangeTemplate::find(level)) continue;    // a theme of the makeover, which has no ranks
        SCOPED_TRACE(row.name);
        const outside::Verdict modest = outside::judge(bestOutfit(plain, level), level, 0);
        const outside::Verdict best = outside::judge(bestOutfit(splendid, level), level, 0);
        EXPECT_GE(modest.rank, outside::C) << modest.total << " points" << modest.failReason;
        EXPECT_EQ(best.rank, outside::S) << best.total << " points" << best.failReason;
        EXPECT_GE(best.total, Rings * RingLayer) << "the rings of the result stay empty";
        takeRewards(plain, level, ScoreRank::C);
        takeRewards(splendid, level, ScoreRank::S);
    }
}

// Later ones leave her something to find.
TEST_F(Balance, WhoTakesTheTipsOfTheFirstChaptersMayRepeatTheirLevels)
{
    for (const LevelSuggestionTemplate& row : LevelSuggestionTemplate::all()) {
        if (row.dress1 == 0 || row.id() >= 300) continue;
        outside::Outfit outfit;
        outfit.worn = {{31, 310001}, {51, 510001}};
        for (const int item : {row.dress1, row.dress2, row.dress3, row.dress4, row.dress5})
            if (item > 0) outfit.worn[item / 10000] = item;
        const outside::Verdict verdict = outside::judge(outfit, row.id(), 0);
        EXPECT_GE(verdict.rank, outside::A) << row.Key << ": " << verdict.total << " points";
    }
}

// She sees the stars when she pays for a piece, or plays for it.
TEST_F(Balance, ACopyOfWhatSheBeganWithIsBetterIfItHasMoreStars)
{
    const auto pointsOf = [](const DressTemplate& piece) {
        int points = 0;
        for (const char* code : {"A1", "A2", "B1", "B2", "C1", "C2", "D1", "D2", "E1", "E2"})
            points += outside::pointsOf(piece, code);
        return points;
    };
    const auto starsOf = [](const DressTemplate& piece) { return ItemTemplate::get(piece.id()).star; };
    for (const int item : clothesOfNewcomer()) {
        const DressTemplate& own = DressTemplate::get(item);
        for (const DressTemplate& piece : DressTemplate::all())
            if (piece.part == own.part && piece.modelpath1 == own.modelpath1 && starsOf(piece) > starsOf(own))
                EXPECT_GT(pointsOf(piece), pointsOf(own)) << piece.name << " and " << own.name;
    }
}
