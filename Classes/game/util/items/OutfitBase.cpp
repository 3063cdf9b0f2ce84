/*
 * Works out how far outfits, dyed outfits and the player's own sets are collected, and which
 * clothes show them. Plain and dyed outfits share no base class but ItemBase, so the rules they
 * have in common sit in the helpers at the top and the methods just pass their fields on. Progress
 * rests on the isActivated flag of the parts, while collectDone keeps a finished outfit finished
 * until restorePlayerData clears it.
 */
#include "Classes/game/util/items/OutfitBase.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Outfits.h"

namespace {

using Dresses = std::vector<DressItem*>;

// The values 0 and 1 are settled before the conversion, as they aren't config times. The starting
// second itself counts as open.
bool isOpenFrom(int startTime, int64_t now)
{
    return startTime == 1 || (startTime != 0 && TextHelper::configTimeToUTCTime(startTime) <= now);
}

int activatedOf(const Dresses& parts)
{
    return static_cast<int>(std::ranges::count_if(parts, &DressItem::isActivated));
}

// The first call that finds all parts activated also gives the outfit a count of 1, so that it
// counts as owned. Later calls return the stored flag without looking at the parts.
template <class Outfit>
bool collectDone(Outfit& outfit)
{
    if (!outfit.collectDone && std::ranges::all_of(outfit.parts, &DressItem::isActivated)) {
        outfit.count = 1;
        outfit.collectDone = true;
    }
    return outfit.collectDone;
}

// The first dress or top in the order of the parts wins, then iconDress; 0 means there is neither.
int iconDressId(const Dresses& parts, const DressItem* iconDress)
{
    const auto part = std::ranges::find_if(parts, [](const DressItem* dress) {
        const DressType type = ItemTypeToDressType(dress->type);
        return type == DressType::Dress || type == DressType::Top;
    });
    if (part != parts.end()) return (*part)->id;
    return iconDress ? iconDress->id : 0;
}

// Keeps the order of the ids and drops those without a dress, so the result may be shorter.
template <class Ids>
Dresses dressesOf(const Ids& ids)
{
    Dresses dresses;
    for (const int id : ids)
        if (DressItem* dress = ItemDataManager::getInstance()->getDressById(id)) dresses.push_back(dress);
    return dresses;
}

template <class Row>
Dresses dressesOfRow(int id)
{
    const Row* row = Row::find(id);
    return row ? dressesOf(row->partRun()) : Dresses();
}

} // namespace

bool OutfitBase::isOpen(int64_t serverTime) const { return isOpenFrom(startTime, serverTime); }
bool OutfitBase::isCollectDone() { return ::collectDone(*this); }
int OutfitBase::getPlane() const { return activatedOf(parts); }
int OutfitBase::getIconDressId() const { return iconDressId(parts, iconDress); }

// A part without a recipe counts as one unit, a part with one as the sum of its materials. Take an
// activated part without a recipe and a part needing 3 and 2 of two materials, with 5 and 1 in
// stock: 1 + 3 + 1 of 6 gives about 83.3.
float OutfitBase::getOutfitProgress() const
{
    int done = 0, total = 0;
    const auto add = [&](int needed, int there) {
        total += needed;
        // The cap keeps a surplus of one material from making up for a lack of another.
        done += std::min(needed, there);
    };
    for (const DressItem* dress : parts) {
        const int recipeId = DesignStudioConfigHelper::getRecipeIdByOutcome(dress->id);
        if (!recipeId) {
            add(1, dress->isActivated);
            continue;
        }
        const RecipeItem* recipe = ItemDataManager::getInstance()->getRecipeById(recipeId);
        if (!recipe) continue;
        // Once the part is activated its materials count in full, whatever is left in stock.
        for (const RecipeItem::Material& material : recipe->materialList)
            add(material.count, dress->isActivated ? material.count : material.item->count);
    }
    return total > 0 ? static_cast<float>(done) * 100 / static_cast<float>(total) : 0;
}

bool OutfitBase::isHaveViewPart() const { return OutfitsViewTemplate::find(id); }
Dresses OutfitBase::getViewPartVec() const { return dressesOfRow<OutfitsViewTemplate>(id); }
Dresses OutfitBase::getDyePartVec(int dyedId) const { return dressesOfRow<DyeingOutfitsTemplate>(dyedId); }

// Without a view row the dyed parts themselves are worn.
Dresses OutfitBase::getDyeViewPartVec(int dyedId) const
{
    return DyeingOutfitsViewTemplate::find(dyedId) ? dressesOfRow<DyeingOutfitsViewTemplate>(dyedId)
                                                   : getDyePartVec(dyedId);
}

bool OutfitBase::canDyeing() const
{
    const int now = ScheduleManager::getServerTime();
    return std::ranges::any_of(DyeingOutfitsTemplate::all(), [&](const DyeingOutfitsTemplate& row) {
        return row.OutfitId == id && isOpenFrom(row.StartTime, now);
    });
}

void OutfitBase::restorePlayerData()
{
    ItemBase::restorePlayerData();
    // Without clearing collectDone, isCollectDone would go on reporting the outfit as finished.
    isRewarded = isTipsShown = collectDone = false;
}

bool DyeingOutfitBase::isOpen(int64_t serverTime) const { return isOpenFrom(startTime, serverTime); }
bool DyeingOutfitBase::isCollectDone() { return ::collectDone(*this); }
int DyeingOutfitBase::getPlane() const { return activatedOf(parts); }
int DyeingOutfitBase::getIconDressId() const { return iconDressId(parts, iconDress); }
bool DyeingOutfitBase::isHaveViewPart() const { return DyeingOutfitsViewTemplate::find(id); }
Dresses DyeingOutfitBase::getViewPartVec() const { return dressesOfRow<DyeingOutfitsViewTemplate>(id); }

void DyeingOutfitBase::restorePlayerData()
{
    ItemBase::restorePlayerData();
    collectDone = false;
}

void CustomOutfitBase::setCustomOutfitItems(std::vector<int> items)
{
    itemIds = std::move(items);
    // If no main dress is found, the former icon and star stay.
    if (const DressItem* main = ItemDataManager::getCustomOutfitMainDress(itemIds)) {
        iconFile = main->iconFile;
        star = main->star;
    }
}

Dresses CustomOutfitBase::getPartVec() const { return dressesOf(itemIds); }

// A null item gives an empty list, since dynamic_cast passes null on. The player's own sets return
// their ids as stored, even those that getPartVec would drop.
std::vector<int> outfitPieces(const ItemBase* item)
{
    if (const auto* own = dynamic_cast<const CustomOutfitBase*>(item)) return own->itemIds;
    std::vector<int> ids;
    const auto addIds = [&ids](const auto* outfit) {
        if (outfit) std::ranges::transform(outfit->parts, std::back_inserter(ids), &DressItem::id);
    };
    addIds(dynamic_cast<const OutfitBase*>(item));
    addIds(dynamic_cast<const DyeingOutfitBase*>(item));
    return ids;
}
