/*
 * Groups the colours of a piece, or of an outfit, by the groupId in their config rows and joins
 * them with the player's stock. Most questions go from an item to its row, from there to its
 * group, and then over the group's members. The studio list goes the other way: it walks all
 * dyeing rows and gathers the colours under their undyed piece.
 */
#include "Classes/game/util/studios/DyeingConfigHelper.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/ConfigIndex.h"
#include "config/StudioRules.h"
#include "config/tables/Outfits.h"
#include "config/tables/Studios.h"
#include "engine/core/Lookup.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace {

// Serves both the dyeing rows and the dyed outfits; either needs just a groupId and an id().
struct Groups {
    std::map<int, std::vector<int>> members;
    void add(const auto& row) { members[row.groupId].push_back(row.id()); }
};

template <class Row>
std::vector<int> membersOf(int groupId)
{
    return engine::valueOr(indexOf<Row, Groups>().members, groupId);
}

template <class Row, class CountOf>
std::vector<Struct_Dyeing_Id_Color_Count> colorsLike(int id, CountOf countOf)
{
    std::vector<Struct_Dyeing_Id_Color_Count> colors;
    const Row* own = Row::find(id);
    // An item without a row gives an empty list, not a list with itself alone.
    if (!own) return colors;
    for (const int member : membersOf<Row>(own->groupId))
        colors.push_back({member, Row::get(member).colornum, countOf(member)});
    // The tuple's first part is false just for the item asked about, which brings it to the front;
    // the rest follow by id. Asked about 7 in the group 5, 7, 9, this gives 7, 5, 9.
    std::ranges::sort(colors, {}, [id](const auto& color) { return std::tuple(color.itemId != id, color.itemId); });
    return colors;
}

} // namespace

const DyeingTemplate* DyeingConfigHelper::getDyeingTemplateByGooodsId(int goodsId)
{
    return DyeingTemplate::find(goodsId);
}

DyeingConfigHelper::MaterialCheck DyeingConfigHelper::cheakDyeingMaterialEnoughByGoodsId(int goodsId)
{
    const auto* recipe = DyeingTemplate::find(goodsId);
    if (!recipe) return NoRecipe;
    // Having exactly the needed count is enough. Each material is compared by itself, and a row
    // without materials counts as Enough.
    const bool isShort = std::ranges::any_of(studio_rules::materialsOf(*recipe),
                                             [](ItemCount needed) { return owned(needed.itemId) < needed.count; });
    return isShort ? MaterialShort : Enough;
}

bool DyeingConfigHelper::cheakGoodsIsCanDyeingByGoodsId(int goodsId)
{
    const auto* own = DyeingTemplate::find(goodsId);
    // The piece's own colour is skipped, since being able to make that one again does not count as
    // another colour.
    return own && std::ranges::any_of(membersOf<DyeingTemplate>(own->groupId), [goodsId](int other) {
               return other != goodsId && cheakDyeingMaterialEnoughByGoodsId(other) == Enough;
           });
}

int DyeingConfigHelper::getDyeingItemGroupCountByGroupId(int groupId)
{
    int count = 0;
    for (const ItemCount& item : getDyeingItemByGroupId(groupId)) count += item.count;
    return count;
}

int DyeingConfigHelper::getDyeingItemGroupCountByGoodsId(int goodsId)
{
    const auto* own = DyeingTemplate::find(goodsId);
    return own ? getDyeingItemGroupCountByGroupId(own->groupId) : 0;
}

std::vector<ItemCount> DyeingConfigHelper::getDyeingItemByGroupId(int groupId)
{
    std::vector<ItemCount> items;
    for (const int member : membersOf<DyeingTemplate>(groupId)) items.push_back({member, owned(member)});
    return items;
}

std::vector<Struct_Dyeing_Id_Color_Count> DyeingConfigHelper::getDyeing_Id_Color_CountByGoodsId(int goodsId)
{
    return colorsLike<DyeingTemplate>(goodsId, owned);
}

std::vector<Struct_Dyeing_Id_Color_Count> DyeingConfigHelper::getDyeingOutfit_Id_Color_CountByGoodsId(int outfitId)
{
    // Outfits are not counted as owned items, so the count is a fixed 0.
    return colorsLike<DyeingOutfits>(outfitId, [](int) { return 0; });
}

bool DyeingConfigHelper::isOffered(int itemId) { return owns(itemId) || GameQuestions::get().isItemShown(itemId); }

std::vector<ItemCount> DyeingConfigHelper::getDyeingStudioItemsByType(SideDressType side, int featuredId)
{
    std::map<int, int> countByBase;
    for (const DyeingTemplate& row : DyeingTemplate::all()) {
        const int id = row.id();
        // The item type is the id without its last four digits: 1230045 gives 123.
        if (DressTypeToSideDressType(ItemTypeToDressType(id / 10000)) != side) continue;
        if (!GameQuestions::get().isItemShown(id)) continue;
        // The entry is made even when the player owns none, so such a piece is still listed, with
        // 0. Two colours owned 2 and 3 times give their undyed piece 5. Colours that are not shown
        // were skipped above and add nothing.
        countByBase[studio_rules::undyedOf(row)] += owned(id);
    }
    std::vector<ItemCount> items = itemsOf(countByBase);
    // The count is negated to put the largest first. Counts of 3, 5 and 0 with the last one
    // featured become 0, 5, 3. featuredId has to be the undyed piece, as the list holds no other
    // ids; one that is not found changes nothing.
    std::ranges::stable_sort(
        items, {}, [featuredId](const ItemCount& item) { return std::tuple(item.itemId != featuredId, -item.count); });
    return items;
}
