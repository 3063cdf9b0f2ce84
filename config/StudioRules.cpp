/*
 * Turns rows of the studio tables into lists of materials and decides whether a piece may be dyed.
 * What was owned and which events are open comes from the caller's functions, so the rules need no
 * player data.
 */
#include "config/StudioRules.h"

#include "config/ActivityType.h"
#include "config/IdList.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"

#include <algorithm>

namespace studio_rules {

std::vector<ItemCount> materialsOf(const DesignStudioTemplate& recipe)
{
    // Ids and counts are paired by their place, so both arrays must name the columns in the same
    // order.
    return itemsOf(std::array{recipe.m1id, recipe.m2id, recipe.m3id, recipe.m4id},
                   std::array{recipe.m1num, recipe.m2num, recipe.m3num, recipe.m4num});
}

std::vector<ItemCount> materialsOf(const DyeingTemplate& color)
{
    return itemsOf(std::array{color.material1, color.material2}, std::array{color.materialnum1, color.materialnum2});
}

std::vector<ItemCount> costsOf(const UpdateTemplate& upgrade)
{
    return itemsOf(std::array{upgrade.id(), upgrade.m1id, upgrade.m2id},
                   std::array{upgrade.selfnum, upgrade.m1num, upgrade.m2num});
}

int undyedOf(const DyeingTemplate& color) { return color.tag.empty() ? color.consumeId : color.id(); }

bool isUnlocked(const DyeingActivity& offer, const std::function<bool(int)>& wasEverOwned)
{
    std::vector<int> pieces = idsIn(offer.Condition);
    // A 0 names no piece; a condition of just "0" therefore leaves the list empty and the piece
    // unlocked.
    std::erase(pieces, 0);
    return pieces.empty() || std::ranges::any_of(pieces, wasEverOwned);
}

bool isLockedForDyeing(int itemId, const std::function<bool(int)>& isEventOpen,
                       const std::function<bool(int)>& wasEverOwned)
{
    const DyeingActivity* offer = DyeingActivity::find(itemId);
    // Pieces without an offer leave here, before the event's row is looked up.
    if (!offer || isUnlocked(*offer, wasEverOwned)) return false;
    const ActivityType type{ActivityTemplate::get(offer->activityId).ActivityType};
    return type == ActivityType::LimitedDyeing && isEventOpen(offer->activityId);
}

} // namespace studio_rules
