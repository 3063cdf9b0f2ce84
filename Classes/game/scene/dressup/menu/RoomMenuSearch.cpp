/*
 * Replaces the current list with the clothes that match a requirement, leaving out those the
 * player has no way to get at present. showSearchScroll hands the change to slide as one callback:
 * the old list and slot buttons go first, then the matches pass isAllowed and isWorthFinding, and
 * the new list is built, sorted, titled and scrolled to one item. isWorthFinding combines three
 * tests: ownership, canBeMade, and the accesses recorded in the item's accessMap.
 */
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Lookup.h"

#include <algorithm>

// Clothes that satisfy a requirement.
namespace {

using enum ItemBaseAccess;

constexpr std::size_t TitleLength = 11;

// False when the item lacks this access and also when its level list is empty. Otherwise one
// cleared level is enough: of levels 3 and 7, having cleared 7 will do.
bool isOpen(const ItemBase& item, ItemBaseAccess access)
{
    const auto* levels = lookUp(item.accessMap, access);
    return levels && std::ranges::any_of(*levels, TaskConfigHelper::isCleared);
}

bool canBeMade(const DressItem& item)
{
    // A Recipe access alone is not enough. The recipe must be linked, and be either owned or open
    // itself.
    const RecipeItem* recipe = item.recipeItem;
    return item.accessMap.contains(Recipe) && recipe &&
           (recipe->count > 0 || isOpen(*recipe, OneTimeReward) || isOpen(*recipe, TrophyShop));
}

} // namespace

bool RoomMenuLayer::isWorthFinding(const DressItem& item) const
{
    const auto open = [&](ItemBaseAccess access) { return isOpen(item, access); };
    const auto offered = [&](ItemBaseAccess access) { return item.accessMap.contains(access); };
    // Lotteries only have to be listed in the map, while the shop and the level rewards need a
    // cleared level.
    return item.count > 0 || canBeMade(item) ||
           std::ranges::any_of(
               std::array{DressShop, LevelReward1, LevelReward2, LevelReward3, LevelReward4, LevelReward5}, open) ||
           std::ranges::any_of(std::array{Lottery1, Lottery2, Lottery3}, offered);
}

void RoomMenuLayer::showSearchScroll(const DressLimitStruct& requirement, int itemId)
{
    // The requirement is captured by value, so the callback has its own copy whenever slide runs
    // it.
    slide([this, requirement, itemId] {
        removeList();
        removeSubCategoryMenu();
        std::vector<ItemBase*> found;
        for (DressItem* dress : ItemDataManager::getInstance()->getDressByDressLimit(requirement))
            if (isAllowed(*dress) && isWorthFinding(*dress)) found.push_back(dress);

        DataManager::getInstance()->setItemSortMethod(static_cast<int>(ItemSortMethod::Latest));
        refreshSortStatus();
        addList(RoomScrollType::Search, std::move(found), ItemSortMethod::Latest);
        m_pScroll->sortItems(ItemSortMethod::Latest); // now that it knows what can be bought on the spot
        // Without a "<br>" find returns npos, and substr then keeps the whole text.
        const std::string title = requirement.text.substr(0, requirement.text.find("<br>"));
        write("search_scroll_label", TextHelper::subLongString(title, TitleLength));
        setPanel(m_pScroll, RoomMenuStatus::List, RoomScrollType::Search, {.sort = true, .title = true});
        // This comes last because sortItems puts the list back to its start.
        m_pScroll->scrollToItemById(itemId);
    });
}
