/*
 * Answers what a player has cleared, unlocked or collected, from her own records and the tables,
 * without changing anything.
 */
#include "outside/server/Unlocks.h"

#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "engine/core/Lookup.h"
#include "outside/server/Rules.h"

#include <algorithm>

namespace outside {

bool isCleared(const Player& player, int level) { return engine::valueOr(player.levels, level).rank != F; }

bool isFunctionUnlocked(const Player& player, int function)
{
    return isCleared(player, FunctionTemplate::get(function).level);
}

bool isShown(int item, int64_t now) { return hasCome(ItemTemplate::get(item).hide, now); }

bool isCollected(const Player& player, const OutfitsTemplate& outfit)
{
    // Piece 0 is an empty place and doesn't count against her. firstTimes is asked instead of what
    // she owns now, so a piece she no longer has still counts.
    return std::ranges::all_of(outfit.partRun(),
                               [&](int piece) { return piece == 0 || player.firstTimes.contains(piece); });
}

} // namespace outside
