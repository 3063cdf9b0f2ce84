// The lists of items that screens show.

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ModelConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"

#include <cstdlib>

namespace {

using Dresses = ItemDataManager::Dresses;
using Filter = ItemDataManager::Filter;

// Walks the map in key order, so every list below starts out sorted by key. The pointers lead into
// the map's own values: they stay good while other entries are inserted, but not once their entry
// is erased.
template <class Item, class Test>
std::vector<Item*> select(std::map<int, Item>& items, Test test)
{
    std::vector<Item*> chosen;
    for (auto& [id, item] : items)
        if (test(item)) chosen.push_back(&item);
    return chosen;
}

// Takes the same tests as select and stops at the first match, so a yes-or-no question needs no
// list.
template <class Item, class Test>
bool exists(std::map<int, Item>& items, Test test)
{
    return std::ranges::any_of(items, [&](auto& entry) { return test(entry.second); });
}

// The server time is read once, when the test is built, so one pass judges all its items at the
// same moment. Build a new test for each pass, since a kept one would go on using its old time.
auto shownNow()
{
    return [now = ScheduleManager::getServerTime()](const ItemBase& item) { return !item.isHide(now); };
}

// With ownedOnly false everything passes, which lets callers put this into their conditions
// whatever the player asked for.
bool isOwned(const ItemBase& item, bool ownedOnly = true) { return !ownedOnly || item.count > 0; }

bool isPlaceholder(const DressItem& dress) { return ClothesSet::isPlaceholder(dress.id); }

// Page 0 stands for all pages. As in shownNow, the time is fixed when the test is built.
auto openOnPage(int page)
{
    return [page, now = ScheduleManager::getServerTime()](const OutfitBase& outfit) {
        return (page == 0 || outfit.pageId == page) && outfit.isOpen(now);
    };
}

// Takes the outfit without const because isCollectDone may mark it as collected and set its count.
// That call comes last, so it is made just for open outfits whose reward is still unclaimed.
auto rewardWaitsOnPage(int page)
{
    return [isOpen = openOnPage(page)](OutfitBase& outfit) {
        return !outfit.isRewarded && isOpen(outfit) && outfit.isCollectDone();
    };
}

// A zero side means any side here. Hidden recipes count too, unlike in canBeMade.
auto neverMade(SideDressType side)
{
    return [side](const RecipeItem& recipe) {
        return (side == SideDressType{} || recipe.outcomeDress->sideDressType == side) && isOwned(recipe) &&
               !recipe.isDesigned;
    };
}

// The side must match exactly, as a zero side is no wildcard here. The studio is asked last, and
// so only about recipes that are owned and shown.
auto canBeMade(SideDressType side)
{
    return [side, isShown = shownNow()](const RecipeItem& recipe) {
        return recipe.outcomeDress->sideDressType == side && isOwned(recipe) && isShown(recipe) &&
               DesignStudioConfigHelper::isRecipeExecutable(recipe.id) == DesignStudioConfigHelper::Executable;
    };
}

// Higher arrange values come first, and the stable sort leaves equal ones in key order: keys 1, 2,
// 3 with arrange 3, 7, 3 come out as 2, 1, 3. Unsorted lists keep the key order of select.
std::vector<OutfitBase*> inAlbumOrder(std::vector<OutfitBase*> outfits, bool sorted)
{
    if (sorted) std::ranges::stable_sort(outfits, std::greater(), &OutfitBase::arrange);
    return outfits;
}

} // namespace

// A dress must pass every kind of the filter that has values; a kind with an empty list restricts
// nothing. Within a kind one matching value is enough, except for Parameters, where the dress
// needs them all. With Stars "4" and "5" and one color, a dress of 5 stars in that color passes,
// while one of 3 stars fails whatever its color.
bool dressIsInFilter(const DressItem& dress, const Filter& filter)
{
    const auto passes = [&dress](int kind, const std::vector<std::string>& values) {
        const auto hasOne = [&](auto has) {
            return std::ranges::any_of(values, [&](const std::string& value) { return (dress.*has)(value); });
        };
        switch (kind) {
        case ItemDataManager::Parameters:
            // stringToParaType reads an unknown code as A1, so such a code asks for A1 here.
            return std::ranges::all_of(values,
                                       [&](const auto& code) { return dress.isHaveParam(stringToParaType(code)); });
        case ItemDataManager::Styles:
            return hasOne(&DressItem::isHaveStyle);
        case ItemDataManager::Stars:
            // Stars are compared as text, so the values must be written as std::to_string writes
            // them: "5" matches, "05" doesn't.
            return std::ranges::count(values, std::to_string(dress.star)) > 0;
        case ItemDataManager::Colors:
            return hasOne(&DressItem::isHaveColorTag);
        case ItemDataManager::Materials:
            return hasOne(&DressItem::isHaveMaterial);
        // A kind without a case here lets every dress through.
        default:
            return true;
        }
    };
    return std::ranges::all_of(
        filter, [&](const auto& kind) { return kind.second.empty() || passes(kind.first, kind.second); });
}

// --- clothes ---

Dresses ItemDataManager::getDressByType(DressType type, bool ownedOnly)
{
    return select(dressMap, [&](const DressItem& dress) {
        // The id without its last four digits is the item type: 120034 / 10000 gives 12, which is
        // then mapped to a DressType. Hidden dresses stay in, since shownNow isn't asked.
        return (type == DressType::None || ItemTypeToDressType(dress.id / 10000) == type) && !isPlaceholder(dress) &&
               isOwned(dress, ownedOnly);
    });
}

Dresses ItemDataManager::getDressBySideType(SideDressType side, bool ownedOnly)
{
    // The init capture builds the shown test once for the whole list, not once per dress.
    return select(dressMap, [&, isShown = shownNow()](const DressItem& dress) {
        return (side == SideDressType{} || dress.sideDressType == side) && !isPlaceholder(dress) && isShown(dress) &&
               isOwned(dress, ownedOnly);
    });
}

// Asks for unowned dresses too and then goes by isActivated alone, so an activated dress stays in
// the list even when its count is 0.
Dresses ItemDataManager::getActivateDressBySideType(SideDressType side)
{
    Dresses dresses = getDressBySideType(side, false);
    std::erase_if(dresses, [](const DressItem* dress) { return !dress->isActivated; });
    return dresses;
}

Dresses ItemDataManager::getDressByRoomScrollType(RoomScrollType list, bool ownedOnly)
{
    return select(dressMap, [&, isShown = shownNow()](const DressItem& dress) {
        return dress.roomScrollType == list && !isPlaceholder(dress) && isShown(dress) && isOwned(dress, ownedOnly);
    });
}

Dresses ItemDataManager::getDressByRoomScrollTypeAndFilter(RoomScrollType list, const Filter& filter, bool ownedOnly,
                                                           int levelId)
{
    // Holds all conditions but ownership, so that the shop's dresses added below meet the same
    // ones as the player's own.
    const auto fits = [&, isShown = shownNow()](const DressItem& dress) {
        return (list == RoomScrollType::None || dress.roomScrollType == list) && !isPlaceholder(dress) &&
               isShown(dress) && dressIsInFilter(dress, filter);
    };
    Dresses dresses =
        select(dressMap, [&](const DressItem& dress) { return isOwned(dress, ownedOnly) && fits(dress); });
    // Without ownedOnly the list already has every dress that fits, and adding the shop's would
    // repeat them.
    if (!ownedOnly || levelId <= 0) return dresses;
    // The dresses that the shop displays for the level follow the owned ones, out of key order.
    // Ids without a dress are skipped.
    for (const int id : ShopConfigHelper::getDisplayDressItemsForLevelInStore(levelId))
        if (DressItem* dress = getDressById(id); dress && fits(*dress)) dresses.push_back(dress);
    return dresses;
}

Dresses ItemDataManager::getDressByDressTypeAndFilter(RoomScrollType list, DressType type, const Filter& filter,
                                                      bool ownedOnly, int levelId)
{
    // DressType::None as the single type lets all types through.
    return getDressByDressTypeAndFilter(list, std::vector{type}, filter, ownedOnly, levelId);
}

Dresses ItemDataManager::getDressByDressTypeAndFilter(RoomScrollType list, const std::vector<DressType>& types,
                                                      const Filter& filter, bool ownedOnly, int levelId)
{
    // Filtered once for all types, so the map isn't walked again for each of them.
    const Dresses all = getDressByRoomScrollTypeAndFilter(list, filter, ownedOnly, levelId);
    Dresses dresses;
    // The result is grouped in the order of the types: {Top, Dress} gives all tops and then all
    // dresses. A type named twice, or None beside another type, repeats dresses.
    for (const DressType type : types)
        std::ranges::copy_if(all, std::back_inserter(dresses), [&](const DressItem* dress) {
            return type == DressType::None || ItemTypeToDressType(dress->id / 10000) == type;
        });
    return dresses;
}

Dresses ItemDataManager::getDressByStar(int star, bool ownedOnly)
{
    // Hidden dresses count here, as only the star and ownership are tested.
    return select(dressMap, [&](const DressItem& dress) { return dress.star == star && isOwned(dress, ownedOnly); });
}

Dresses ItemDataManager::getDressByDressLimit(const DressLimitStruct& limit)
{
    // The limit alone decides; ownership is left to the caller.
    return select(dressMap, [&](const DressItem& dress) { return dress.isItemSatisfyDressLimitInfo(limit); });
}

// As getDressByType doesn't test for it, owned dresses that are hidden now are included.
Dresses ItemDataManager::getHavedDress() { return getDressByType(DressType::None, true); }

Dresses ItemDataManager::getActivateDress()
{
    return select(dressMap, [](const DressItem& dress) { return dress.isActivated && !isPlaceholder(dress); });
}

Dresses ItemDataManager::getDressByFavoritesAndFilter(const Filter& filter, bool ownedOnly)
{
    // A favorite that isn't owned shows up only with ownedOnly false.
    return select(dressMap, [&, isShown = shownNow()](const DressItem& dress) {
        return dress.isFavorite && !isPlaceholder(dress) && isOwned(dress, ownedOnly) && isShown(dress) &&
               dressIsInFilter(dress, filter);
    });
}

Dresses ItemDataManager::getDressBySpecialModelAndFilter(const Filter& filter, bool ownedOnly)
{
    // The dress id serves as the model id, too. The cheap tests stand before the lookup in the
    // model table and the filter.
    return select(dressMap, [&, isShown = shownNow()](const DressItem& dress) {
        return isOwned(dress, ownedOnly) && !isPlaceholder(dress) && ModelConfigHelper::isSpecialModel(dress.id) &&
               isShown(dress) && dressIsInFilter(dress, filter);
    });
}

// --- recipes ---

ItemDataManager::Recipes ItemDataManager::getRecipesBySideType(SideDressType side, bool ownedOnly)
{
    return select(recipeMap, [&, isShown = shownNow()](const RecipeItem& recipe) {
        return recipe.outcomeDress->sideDressType == side && isOwned(recipe, ownedOnly) && isShown(recipe);
    });
}

ItemDataManager::Recipes ItemDataManager::getRecipeExecutableItems(SideDressType side)
{
    return select(recipeMap, canBeMade(side));
}

// Shares its test with getRecipeExecutableItems, so it is true exactly when that list would have
// an entry. Change the rule in canBeMade to keep the two in step.
bool ItemDataManager::haveRecipeExecutableItems(SideDressType side) { return exists(recipeMap, canBeMade(side)); }

ItemDataManager::Recipes ItemDataManager::getHavedRecipeItems()
{
    return select(recipeMap, [](const RecipeItem& recipe) { return isOwned(recipe); });
}

ItemDataManager::Recipes ItemDataManager::getNoDesignRecipeItems(SideDressType side)
{
    return select(recipeMap, neverMade(side));
}

bool ItemDataManager::isHaveNoDesignRecipe(SideDressType side) { return exists(recipeMap, neverMade(side)); }

// --- outfits ---

ItemDataManager::Outfits ItemDataManager::getOutfitsByPage(int page, bool sorted)
{
    return inAlbumOrder(select(outfitMap, openOnPage(page)), sorted);
}

ItemDataManager::Outfits ItemDataManager::getAllCanGetRewardOutfitByPage(int page, bool sorted)
{
    return inAlbumOrder(select(outfitMap, rewardWaitsOnPage(page)), sorted);
}

// May mark outfits as collected on its way to the first match, through isCollectDone.
bool ItemDataManager::isHaveCanGetOutfitReward(int page) { return exists(outfitMap, rewardWaitsOnPage(page)); }

ItemDataManager::Outfits ItemDataManager::getFinishOutfitByPage(int page)
{
    // Outfits whose reward was already taken are included, unlike in
    // getAllCanGetRewardOutfitByPage.
    return select(outfitMap,
                  [isOpen = openOnPage(page)](OutfitBase& outfit) { return isOpen(outfit) && outfit.isCollectDone(); });
}

ItemDataManager::Outfits ItemDataManager::getAllActivatedOutfit() { return getFinishOutfitByPage(0); }

std::vector<DyeingOutfitBase*> ItemDataManager::getAllActivatedDyeingOutfit()
{
    // There is no page to match here, so the opening time is tested directly.
    return select(dyeingOutfitMap, [now = ScheduleManager::getServerTime()](DyeingOutfitBase& outfit) {
        return outfit.isOpen(now) && outfit.isCollectDone();
    });
}

// --- the rest ---

std::vector<GreetingCardsItem*> ItemDataManager::getGreetingCardsTemplates()
{
    // The id without its last four digits tells the two kinds of card apart: 2010003 / 10000 is
    // 201, a template, and 2020003 gives 202, a paper.
    return select(greetingCardsMap, [](const GreetingCardsItem& card) { return card.id / 10000 == 201; });
}

std::vector<GreetingCardsItem*> ItemDataManager::getGreetingCardsPapers()
{
    return select(greetingCardsMap, [](const GreetingCardsItem& card) { return card.id / 10000 == 202; });
}

std::vector<RoomBgItem*> ItemDataManager::getRoomBgVec() { return select(roomBgMap, shownNow()); }
std::vector<AvatarFrameItem*> ItemDataManager::getAvatarFrameBases() { return select(avatarFrameMap, shownNow()); }

std::vector<SkinItem*> ItemDataManager::getSkinItemBases()
{
    return select(skinMap, [](const SkinItem&) { return true; });
}

std::vector<BoxItem*> ItemDataManager::getBoxItemBases()
{
    return select(boxItemMap, [](const BoxItem&) { return true; });
}

std::vector<CouponItem*> ItemDataManager::getCouponItemBases()
{
    // Coupons that aren't open yet stay in the list; they drop out when their time is over.
    return select(couponItemMap,
                  [](const CouponItem& coupon) { return coupon.getItemOpenState() != CouponItem::Expired; });
}
