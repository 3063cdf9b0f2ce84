/*
 * Checks that the numbers in the config tables make the levels winnable and their rewards worth
 * having. Two tests walk through the levels by id: bestOutfit chooses from a set of clothes,
 * outside::judge scores the choice, and takeRewards then adds what the level gives, so the set
 * grows on the way. The others judge the suggested outfits and compare pieces that look alike. A
 * changed score, reward or star in the tables can make them fail.
 */
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "outside/server/levels/Judge.h"
#include "tests/level/Levels.h"
#include "tests/support/Stylist.h"

#include <ranges>

namespace {

// Each reward is compared by itself, so a high rank brings those of the lower ones too. An empty
// id is an unused place in the row.
void takeRewards(std::set<int>& clothes, int level, ScoreRank rank)
{
    const LevelRewardTemplate& row = LevelRewardTemplate::get(level);
    for (const auto& [item, needed] :
         {std::pair(row.Item1id, row.Item1rate), {row.Item2id, row.Item2rate}, {row.Item3id, row.Item3rate}})
        if (!item.empty() && rank >= Scorer::stringToRank(needed)) clothes.insert(std::atoi(item.c_str()));
}

// In the order in which she plays them: the story first, then the master levels and those of events. No mere stories,
// and no themes of the makeover, which have no ranks.
std::map<int, const LevelScoreTemplate*> levels()
{
    // The keys do the sorting. The values point into the table, so its rows must stay in place
    // while the map is used.
    std::map<int, const LevelScoreTemplate*> levels;
    for (const LevelScoreTemplate& row : LevelScoreTemplate::all())
        if (!LevelInfoTemplate::find(row.id()) && !ChangeTemplate::find(row.id())) levels[row.id()] = &row;
    return levels;
}

} // namespace

class Balance : public Levels {
protected:
    std::set<int> clothesOfNewcomer()
    {
        std::set<int> clothes;
        // Kept in a variable because the loop runs over a view of its items, which would dangle on
        // a temporary.
        const outside::World world = servers.game.snapshot();
        for (const int item : world.players.at(server.code).items | std::views::keys)
            if (item / 10000 >= 31 && item / 10000 <= 59) clothes.insert(item);
        return clothes;
    }
};

// With nothing but what she began with and what the levels before have given.
TEST_F(Balance, EveryLevelCanBeWonByThen)
{
    // Five rings of 30000 points ask for 150000 from the best outfit.
    constexpr int RingLayer = 30000, Rings = 5;
    std::set<int> plain = clothesOfNewcomer(), splendid = plain;
    for (const auto& [level, row] : levels()) {
        SCOPED_TRACE(row->name);
        const outside::Verdict modest = outside::judge(bestOutfit(plain, level), level, 0);
        const outside::Verdict best = outside::judge(bestOutfit(splendid, level), level, 0);
        EXPECT_GE(modest.rank, outside::C) << modest.total << " points" << modest.failReason;
        EXPECT_EQ(best.rank, outside::S) << best.total << " points" << best.failReason;
        EXPECT_GE(best.total, Rings * RingLayer) << "the rings of the result stay empty";
        // Comes after the judging, so a level can't be won with its own rewards. The plain set
        // gets what rank C gives, the splendid one all up to S.
        takeRewards(plain, level, ScoreRank::C);
        takeRewards(splendid, level, ScoreRank::S);
    }
}

// For whoever hasn't won every level before with three stars.
TEST_F(Balance, WhatALevelSuggestsFromTheBoutiqueHelpsThere)
{
    std::set<int> clothes = clothesOfNewcomer();
    for (const auto& [level, row] : levels()) {
        const int without = outside::judge(bestOutfit(clothes, level), level, 0).total;
        for (const int piece : ShopConfigHelper::getDisplayItemIdsForLevelInStore(level)) {
            // A fresh copy for each piece, so each suggestion has to help by itself.
            std::set<int> more = clothes;
            more.insert(piece);
            EXPECT_GT(outside::judge(bestOutfit(more, level), level, 0).total, without)
                << row->name << ": " << ItemTemplate::get(piece).name;
        }
        takeRewards(clothes, level, ScoreRank::A);
    }
}

// Later ones leave her something to find.
TEST_F(Balance, WhoTakesTheTipsOfTheFirstChaptersMayRepeatTheirLevels)
{
    for (const LevelSuggestionTemplate& row : LevelSuggestionTemplate::all()) {
        if (row.dress1 == 0 || row.id() >= 300) continue;
        outside::Outfit outfit;
        // Two pieces to start with. The key is the id divided by 10000, so a tip such as 510005
        // would replace 510001 in slot 51.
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
