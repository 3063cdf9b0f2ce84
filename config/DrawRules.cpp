/*
 * Decides how a draw is paid, from the draw tables and what the player has. Nothing is remembered
 * between calls, so equal tables and arguments give equal answers.
 */
#include "config/DrawRules.h"

#include "config/ActivityType.h"
#include "config/IdList.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"

#include <algorithm>

namespace draw_rules {

bool isRateUp(int pool, const std::function<bool(int event)>& isOpen)
{
    const auto namesPool = [&](const ActivityTemplate& event) {
        // isOpen is asked last, only for events that name this pool.
        return event.ActivityType == static_cast<int>(ActivityType::RateUpDraw) && leadingInt(event.Para) == pool &&
               isOpen(event.id());
    };
    const auto isLimited = [pool](const DrawCollectionTemplate& entry) { return entry.dropID == pool && entry.limit; };
    return std::ranges::any_of(ActivityTemplate::all(), namesPool) &&
           std::ranges::any_of(DrawCollectionTemplate::all(), isLimited);
}

Payment paymentOf(int pool, bool tenfold, const Means& means)
{
    const DrawTypeTemplate& row = DrawTypeTemplate::get(pool);
    if (!tenfold && means.freeDraws > 0) return {};
    // Cards pay for the whole draw or not at all: with 9 of them a tenfold draw goes on to the
    // price.
    if (const int draws = tenfold ? Tenfold : 1; means.cards >= draws) return {PaidWith::Cards, {row.TikectId, draws}};

    const auto kind = static_cast<PaidWith>(row.type);
    const int full = tenfold ? row.cost10 : row.cost1, reduced = tenfold ? row.discount10 : row.discount1;
    // A reduced price of 0 means that there is none. With 100 and 80 the payment is 80, and 100 is
    // kept as the former price.
    if (means.isRateUp && reduced > 0) return {kind, {itemOf(kind, pool), reduced}, full};
    return {kind, {itemOf(kind, pool), full}};
}

int itemOf(PaidWith kind, int pool)
{
    constexpr int GoldItem = 10001, DiamondItem = 20001;
    switch (kind) {
    case PaidWith::Gold:
        return GoldItem;
    case PaidWith::Diamonds:
        return DiamondItem;
    case PaidWith::Cards:
        return DrawTypeTemplate::get(pool).TikectId;
    // Also catches numbers from the table that PaidWith doesn't have.
    default:
        return 0;
    }
}

std::vector<int> goalsOf(const LatticeTemplat& board) { return idsIn(board.ItemId); }

} // namespace draw_rules
