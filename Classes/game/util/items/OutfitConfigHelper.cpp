/*
 * Answers questions about album pages and special models straight from the outfit tables, keeping
 * no state. Most of the model questions go through getOutfitSpecailModelClothes, which takes plain
 * and dyed outfit ids alike, and then compare its list with the outfit's pieces or the player's
 * items.
 */
#include "Classes/game/util/items/OutfitConfigHelper.h"

#include "Classes/game/util/items/Owned.h"
#include "config/ItemCount.h"
#include "config/tables/Outfits.h"

#include <algorithm>

std::vector<const OutfitsNameTemplate*> OutfitConfigHelper::getOutfitPageList()
{
    std::vector<const OutfitsNameTemplate*> pages;
    for (const OutfitsNameTemplate& page : OutfitsNameTemplate::all()) pages.push_back(&page);
    // Pages with the same number stay in table order.
    std::ranges::stable_sort(pages, {}, &OutfitsNameTemplate::number);
    return pages;
}

const OutfitsNameTemplate* OutfitConfigHelper::getOutfitsNameTemplateByPageId(int pageId)
{
    return OutfitsNameTemplate::find(pageId);
}

std::string OutfitConfigHelper::getOutfitPageName(int pageId) { return OutfitsNameTemplate::get(pageId).name; }

std::string OutfitConfigHelper::getOutfitPageIconFilename(int pageId)
{
    return OutfitsNameTemplate::get(pageId).iconFile;
}

bool OutfitConfigHelper::haveSpecailModel(int outfitId)
{
    return OutfitsTemplate::find(outfitId) && OutfitsViewTemplate::find(outfitId);
}

bool OutfitConfigHelper::haveSpecailModelDyeing(int outfitId)
{
    return DyeingOutfitsTemplate::find(outfitId) && DyeingOutfitsViewTemplate::find(outfitId);
}

std::vector<int> OutfitConfigHelper::getOutfitSpecailModelClothes(int outfitId)
{
    // The plain outfits are tried first; any other id is looked up among the dyed ones.
    const auto* view = OutfitsViewTemplate::find(outfitId);
    return itemsOf(view ? view->partRun() : DyeingOutfitsViewTemplate::get(outfitId).partRun());
}

bool OutfitConfigHelper::haveGotAllClothesBySpecailModel(int outfitId)
{
    return std::ranges::all_of(getOutfitSpecailModelClothes(outfitId), owns);
}

int OutfitConfigHelper::getSepcialModelItemId(int outfitId)
{
    const auto* outfit = OutfitsTemplate::find(outfitId);
    // A plain outfit is about its reward, a dyed one about its partID.
    const int item = outfit ? outfit->rewardId : DyeingOutfitsTemplate::get(outfitId).partID;
    const auto clothes = getOutfitSpecailModelClothes(outfitId);
    return std::ranges::find(clothes, item) == clothes.end() ? 0 : item;
}

OutfitConfigHelper::ItemPair OutfitConfigHelper::getDiffrentItemByOutfit(int outfitId)
{
    const auto clothes = getOutfitSpecailModelClothes(outfitId);
    for (const int piece : itemsOf(OutfitsTemplate::get(outfitId).partRun())) {
        // Pieces of one type share the id without its last four digits: 120001 and 120007 both
        // give 12, so the second replaces the first. If nothing differs, both ids of the result
        // are 0.
        const auto other =
            std::ranges::find_if(clothes, [piece](int item) { return item != piece && item / 10000 == piece / 10000; });
        if (other != clothes.end()) return {piece, *other};
    }
    return {};
}
