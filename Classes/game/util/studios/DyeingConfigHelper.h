#pragma once

#include "config/ItemCount.h"

#include <string>
#include <vector>

struct DyeingTemplate;
enum class SideDressType : int;

// One colour of a piece of clothing, or of an outfit.
struct Struct_Dyeing_Id_Color_Count {
    int itemId = 0;
    std::string color;
    int count = 0; // owned; always 0 for outfits

    bool operator==(const Struct_Dyeing_Id_Color_Count&) const = default;
};

// Dyeing: every colour of a piece is an item of its own, and all of them make a group.
class DyeingConfigHelper {
public:
    enum MaterialCheck : int { NoRecipe = 0, Enough = 1, MaterialShort = 4 };
    static MaterialCheck cheakDyeingMaterialEnoughByGoodsId(int goodsId);

    // How many the player owns in all colours.
    static int getDyeingItemGroupCountByGroupId(int groupId);
    static int getDyeingItemGroupCountByGoodsId(int goodsId);
    static std::vector<ItemCount> getDyeingItemByGroupId(int groupId);

    // All colours, this one first.
    static std::vector<Struct_Dyeing_Id_Color_Count> getDyeing_Id_Color_CountByGoodsId(int goodsId);
    static std::vector<Struct_Dyeing_Id_Color_Count> getDyeingOutfit_Id_Color_CountByGoodsId(int outfitId);

    // False for a colour that is still to come, unless the player has it all the same.
    static bool isOffered(int itemId);

    // The undyed pieces of a category, each with the number owned in all colours, most first. One can be put in front.
    static std::vector<ItemCount> getDyeingStudioItemsByType(SideDressType side, int featuredId);

    // Nothing in the game calls these.
    static const DyeingTemplate* getDyeingTemplateByGooodsId(int goodsId);
    // Whether another colour of the piece can be made now.
    static bool cheakGoodsIsCanDyeingByGoodsId(int goodsId);
};
