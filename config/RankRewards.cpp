/*
 * Collects rows by trying each key from first to last, both included; a key without a row is
 * skipped.
 */
#include "config/RankRewards.h"

#include "config/tables/Events.h"

namespace rank_rewards {

std::vector<const RankRewardTemplate*> rowsOf(Keys keys)
{
    std::vector<const RankRewardTemplate*> rows;
    for (int key = keys.first; key <= keys.last; ++key)
        if (const auto* row = RankRewardTemplate::find(key)) rows.push_back(row);
    return rows;
}

} // namespace rank_rewards
