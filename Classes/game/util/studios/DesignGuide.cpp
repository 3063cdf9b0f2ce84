/*
 * Stores one outfit id in the local user defaults and draws new ones by weighted chance. The key
 * carries the player's user code, so accounts on one device keep separate goals. hasCandidate()
 * and randomOutfitId() filter through the same candidates(), so both see the same outfits.
 */
#include "Classes/game/util/studios/DesignGuide.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/General.h"
#include "engine/data/UserDefaults.h"

#include <algorithm>

namespace {

std::string goalKey()
{
    return "DESIGNGUIDE_OUTFITID_" + std::to_string(GameManager::getInstance()->playerData.userCode);
}

ItemDataManager::Outfits candidates()
{
    ItemDataManager::Outfits outfits = ItemDataManager::getInstance()->getOutfitsByPage(0, false);
    std::erase_if(outfits, [](const OutfitBase* outfit) {
        // Finished outfits drop out here, and so does one that has no parts.
        return outfit->random != 1 || outfit->getPlane() >= std::ssize(outfit->parts);
    });
    return outfits;
}

int weightOf(const OutfitBase& outfit)
{
    return ParaConfigTemplate::get("502").para + ParaConfigTemplate::get("501").para * outfit.getPlane();
}

} // namespace

OutfitBase* DesignGuide::getGoal()
{
    return ItemDataManager::getInstance()->getOutfitById(engine::UserDefaults::getInt(goalKey()));
}

void DesignGuide::setGoal(int outfitId)
{
    engine::UserDefaults::setInt(goalKey(), outfitId);
    engine::UserDefaults::flush();
}

bool DesignGuide::hasCandidate() { return !candidates().empty(); }

int DesignGuide::randomOutfitId(const std::function<int(int)>& random)
{
    const ItemDataManager::Outfits outfits = candidates();
    int weights = 0;
    for (const OutfitBase* outfit : outfits) weights += weightOf(*outfit);
    // `place` must be below the sum. With weights 10, 30 and 20 the sum is 60; a place of 35 falls
    // to 25, then to -5, and the second outfit is drawn.
    int place = random(weights);
    for (const OutfitBase* outfit : outfits)
        if ((place -= weightOf(*outfit)) < 0) return outfit->id;
    return 0;
}

bool DesignGuide::canBeDesigned(const DressItem& piece)
{
    // Each material is checked on its own, and a recipe without materials passes.
    const RecipeItem* recipe = piece.recipeItem;
    return recipe && recipe->count > 0 &&
           std::ranges::all_of(recipe->materialList,
                               [](const RecipeItem::Material& needed) { return needed.item->count >= needed.count; });
}
