#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "outside/server/Judge.h"
#include "tests/level/Levels.h"

#include <ranges>

namespace {

constexpr int Dress = 32, Top = 33, Bottom = 34;

// The best that can be put together from these clothes.
class Stylist {
public:
    Stylist(const std::set<int>& clothes, int level) : clothes_(clothes), level_(level)
    {
        if (const auto* limit = LevelLimitTemplate::find(level))
            for (const int lent : limit->dressRun()) clothes_.insert(lent);
    }

    outside::Verdict dress() const
    {
        outside::Outfit outfit;
        for (const int item : clothes_) {
            int& worn = outfit.worn[item / 10000];
            if (pointsOf(item) > pointsOf(worn)) worn = item;
        }
        const auto worn = [&outfit](int slot) { return outfit.worn.contains(slot) ? outfit.worn[slot] : 0; };
        const bool inDress = pointsOf(worn(Dress)) >= pointsOf(worn(Top)) + pointsOf(worn(Bottom));
        for (const int slot : inDress ? std::vector{Top, Bottom} : std::vector{Dress}) outfit.worn.erase(slot);
        return withRequirements(outfit);
    }

private:
    int pointsOf(int item) const
    {
        return item == 0 ? -1 : outside::judge({.worn = {{item / 10000, item}}}, level_, 0).total;
    }

    // What the level insists on is met by two other pieces at most.
    outside::Verdict withRequirements(const outside::Outfit& outfit) const
    {
        outside::Verdict best = outside::judge(outfit, level_, 0);
        if (best.failReason.empty()) return best;
        for (const int first : clothes_)
            for (const int second : clothes_) {
                outside::Outfit other = outfit;
                for (const int item : {first, second}) other.worn[item / 10000] = item;
                if (other.worn.contains(Dress) && (other.worn.contains(Top) || other.worn.contains(Bottom))) continue;
                const outside::Verdict verdict = outside::judge(other, level_, 0);
                if (verdict.failReason.empty() && (!best.failReason.empty() || verdict.total > best.total))
                    best = verdict;
            }
        return best;
    }

    std::set<int> clothes_;
    int level_;
};

void takeRewards(std::set<int>& clothes, int level, ScoreRank rank)
{
    const LevelRewardTemplate& row = LevelRewardTemplate::get(level);
    for (const auto& [item, needed] :
         {std::pair(row.Item1id, row.Item1rate), {row.Item2id, row.Item2rate}, {row.Item3id, row.Item3rate}})
        if (!item.empty() && rank >= Scorer::stringToRank(needed)) clothes.insert(std::atoi(item.c_str()));
}

} // namespace

class Balance : public Levels {};

// With nothing but what she began with and what the levels before have given.
TEST_F(Balance, EveryLevelCanBeWonByThen)
{
    constexpr int RingLayer = 30000, Rings = 5;
    std::set<int> start;
    const outside::World world = servers.game.snapshot();
    for (const int item : world.players.at(server.code).items | std::views::keys)
        if (item / 10000 >= 31 && item / 10000 <= 59) start.insert(item);
    std::set<int> plain = start, splendid = start;
    for (const LevelScoreTemplate& row : LevelScoreTemplate::all()) {
        const int level = std::atoi(row.Key.c_str());
        if (LevelInfoTemplate::find(level)) continue; // only a story
        if (ChangeTemplate::find(level)) continue;    // a theme of the makeover, which has no ranks
        SCOPED_TRACE(row.name);
        const outside::Verdict modest = Stylist(plain, level).dress(), best = Stylist(splendid, level).dress();
        EXPECT_GE(modest.rank, outside::C) << modest.total << " points" << modest.failReason;
        EXPECT_EQ(best.rank, outside::S) << best.total << " points" << best.failReason;
        EXPECT_GE(best.total, Rings * RingLayer) << "the rings of the result stay empty";
        takeRewards(plain, level, ScoreRank::C);
        takeRewards(splendid, level, ScoreRank::S);
    }
}
