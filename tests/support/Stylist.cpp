/*
 * Dresses for a level by asking the judge about each piece worn alone and keeping the best one per
 * slot. A slot is the item's number divided by 10000, so 320001 goes to 32. Then a dress is
 * weighed against top and bottom together, and withRequirements() repairs the result if the level
 * refuses it.
 */
#include "tests/support/Stylist.h"

#include "config/tables/Levels.h"
#include "outside/server/levels/Judge.h"

namespace {

constexpr int Dress = 32, Top = 33, Bottom = 34;

// What the level insists on is met by two other pieces at most.
outside::Outfit withRequirements(const outside::Outfit& outfit, const std::set<int>& clothes, int level)
{
    if (outside::judge(outfit, level, 0).failReason.empty()) return outfit;
    outside::Outfit best = outfit;
    // Below 0, so that an accepted total of 0 still counts. If no pair is accepted, the outfit
    // comes back unchanged.
    int most = -1;
    for (const int first : clothes)
        for (const int second : clothes) {
            outside::Outfit other = outfit;
            for (const int item : {first, second}) other.worn[item / 10000] = item;
            if (other.worn.contains(Dress) && (other.worn.contains(Top) || other.worn.contains(Bottom))) continue;
            const outside::Verdict verdict = outside::judge(other, level, 0);
            if (!verdict.failReason.empty() || verdict.total <= most) continue;
            best = other;
            most = verdict.total;
        }
    return best;
}

} // namespace

outside::Outfit bestOutfit(std::set<int> clothes, int level)
{
    if (const auto* limit = LevelLimitTemplate::find(level))
        for (const int lent : limit->dressRun()) clothes.insert(lent);
    const auto pointsOf = [level](int item) {
        return item == 0 ? -1 : outside::judge({.worn = {{item / 10000, item}}}, level, 0).total;
    };
    outside::Outfit outfit;
    for (const int item : clothes) {
        int& worn = outfit.worn[item / 10000];
        if (pointsOf(item) > pointsOf(worn)) worn = item;
    }
    // Looks before it reads, as indexing would add an empty slot to the outfit.
    const auto worn = [&outfit](int slot) { return outfit.worn.contains(slot) ? outfit.worn[slot] : 0; };
    // An empty slot counts -1, and a tie goes to the dress.
    const bool inDress = pointsOf(worn(Dress)) >= pointsOf(worn(Top)) + pointsOf(worn(Bottom));
    for (const int slot : inDress ? std::vector{Top, Bottom} : std::vector{Dress}) outfit.worn.erase(slot);
    return withRequirements(outfit, clothes, level);
}
