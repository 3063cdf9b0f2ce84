#include "outside/server/Unlocks.h"

#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "engine/core/Lookup.h"
#include "outside/server/Rules.h"

namespace outside {

bool isCleared(const Player& player, int level) { return engine::valueOr(player.levels, level).rank != F; }

bool isFunctionUnlocked(const Player& player, int function)
{
    return isCleared(player, FunctionTemplate::get(function).level);
}

bool isShown(int item, int64_t now) { return hasCome(ItemTemplate::get(item).hide, now); }

} // namespace outside
