/*
 * Works out a world boss's hit points, themes and reward tiers from its table row.
 */
#include "config/BossRules.h"

#include "config/IdList.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace boss_rules {

int64_t hitPointsOf(const BossTemplate& boss)
{
    int64_t points = 0;
    std::from_chars(boss.HP.data(), boss.HP.data() + boss.HP.size(), points);
    const int factor = ParaConfigTemplate::get(101).para, divisor = ParaConfigTemplate::get(100).para;
    if (factor <= 0 || divisor <= 0) return 0;
    // Multiplying first keeps the fraction: 5 points at 3 / 2 give 7, not 6. The clamp keeps the
    // product within 64 bits and turns negative points into 0.
    return std::clamp<int64_t>(points, 0, std::numeric_limits<int64_t>::max() / factor) * factor / divisor;
}

std::vector<int> themesOf(const BossTemplate& boss)
{
    std::vector<int> themes = idsIn(boss.Theme);
    std::erase(themes, 0);
    return themes;
}

std::array<Tier, 3> tiersOf(const BossTemplate& boss)
{
    return {{{boss.RankScore3, boss.Rank3}, {boss.RankScore2, boss.Rank2}, {boss.RankScore1, boss.Rank1}}};
}

// The result is an index into tiersOf(), so both must keep the same order. With limits 10 and 50,
// rank 30 gives 1.
std::size_t tierOf(const BossTemplate& boss, int rank)
{
    return rank <= boss.RankScore3 ? 0 : rank <= boss.RankScore2 ? 1 : 2;
}

} // namespace boss_rules
