#include "Classes/game/util/studios/DyeingConfigHelper.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Outfits.h"
#include "config/tables/Studios.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace {

int owned(int itemId) { return GameQuestions::get().itemCount(itemId); }

template <class Row, class CountOf>
std::vector<Struct_Dyeing_Id_Color_Count> colorsLike(int id, CountOf countOf)
{
    std::vector<Struct_Dyeing_Id_Color_Count> colors;
    const Row* own = Row::find(id);
    if (!own) return colors;
    for (const Row& row : Row::all())
        if (row.groupId == own->groupId) colors.push_back({row.id(), row.colornum, countOf(row.id())});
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
    const bool isShort = (recipe->material1 != 0 && owned(recipe->material1) < recipe->materialnum1) ||
                         (recipe->material2 != 0 && owned(recipe->material2) < recipe->materialnum2);
    return isShort ? MaterialShort : Enough;
}

bool DyeingConfigHelper::cheakGoodsIsCanDyeingByGoodsId(int goodsId)
{
    const auto* own = DyeingTemplate::find(goodsId);
    return own && std::ranges::any_of(DyeingTemplate::all(), [&](const DyeingTemplate& other) {
               return other.groupId == own->groupId && other.id() != goodsId &&
                      cheakDyeingMaterialEnoughByGoodsId(other.id()) == Enough;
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
    for (const DyeingTemplate& row : DyeingTemplate::all())
        if (row.groupId == groupId) items.push_back({row.id(), owned(row.id())});
    return items;
}

std::vector<Struct_Dyeing_Id_Color_Count> DyeingConfigHelper::getDyeing_Id_Color_CountByGoodsId(int goodsId)
{
    return colorsLike<DyeingTemplate>(goodsId, owned);
}

std::vector<Struct_Dyeing_Id_Color_Count> DyeingConfigHelper::getDyeingOutfit_Id_Color_CountByGoodsId(int outfitId)
{
    return colorsLike<DyeingOutfits>(outfitId, [](int) { return 0; });
}

std::vector<ItemCount> DyeingConfigHelper::getDyeingStudioItemsByType(SideDressType side, int featuredId)
{
    std::map<int, int> countByBase;
    for (const DyeingTemplate& row : DyeingTemplate::all()) {
        const int id = row.id();
        if (DressTypeToSideDressType(ItemTypeToDressType(id / 10000)) != side) continue;
        if (!GameQuestions::get().isItemShown(id)) continue;
        countByBase[row.tag.empty() ? row.consumeId : id] += owned(id);
    }
    std::vector<ItemCount> items;
    for (const auto& [base, count] : countByBase) items.push_back({base, count});
    std::ranges::stable_sort(
        items, {}, [featuredId](const ItemCount& item) { return std::tuple(item.itemId != featuredId, -item.count); });
    return items;
}
