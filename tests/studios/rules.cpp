/*
 * Checks the rules behind the studios without opening a scene. Each test puts its own rows into
 * the tables and its own counts into game.items, then asks the config helpers directly, so the
 * expected values follow from the numbers in the test.
 */
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/studios/DyeingConfigHelper.h"
#include "config/tables/Studios.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Items = std::vector<ItemCount>;

class StudioRules : public testing::Test {
protected:
    Game game;
};

TEST_F(StudioRules, RecipesSayWhatIsMissing)
{
    // Only the first and third material are set. The list must skip the gap, and id 0 of the empty
    // place must not count as a material.
    game.table<DesignStudioTemplate>(
        {{.Key = "1320001", .outcome = 320001, .cost = 600, .m1id = 1000001, .m1num = 2, .m3id = 1000003, .m3num = 1}});
    const auto check = [] { return DesignStudioConfigHelper::isRecipeExecutable(1320001); };
    EXPECT_EQ(DesignStudioConfigHelper::getRecipeDetail(1320001), (Items{{1000001, 2}, {1000003, 1}}));
    EXPECT_EQ(DesignStudioConfigHelper::getRecipeIdByOutcome(320001), 1320001);
    EXPECT_TRUE(DesignStudioConfigHelper::isRecipeMaterial(1000003));
    EXPECT_FALSE(DesignStudioConfigHelper::isRecipeMaterial(0));
    // The stock grows by one thing at a time, which shows the order of the checks: recipe, gold,
    // then materials. For a missing material the result is its id, so 1000001 is reported before
    // 1000003.
    game.items = {{10001, 500}};
    EXPECT_EQ(check(), DesignStudioConfigHelper::NoRecipe);
    game.items[1320001] = 1;
    EXPECT_EQ(check(), DesignStudioConfigHelper::NotEnoughGold);
    game.items[10001] = 600;
    EXPECT_EQ(check(), 1000001);
    game.items[1000001] = 2;
    EXPECT_EQ(check(), 1000003);
    game.items[1000003] = 1;
    EXPECT_EQ(check(), DesignStudioConfigHelper::Executable);
    EXPECT_TRUE(DesignStudioConfigHelper::compareRecipe(9, 1, {9, 1}, {9}));
    EXPECT_FALSE(DesignStudioConfigHelper::compareRecipe(9, 1, {9, 1}, {}));
}

TEST_F(StudioRules, ColoursOfAPieceAreAGroup)
{
    game.table<DyeingTemplate>(
        {{.Key = "320010", .groupId = 1, .colornum = "red", .tag = "x", .material1 = 5, .materialnum1 = 3},
         {.Key = "320011", .groupId = 1, .consumeId = 320010, .material2 = 6, .materialnum2 = 1},
         {.Key = "320012", .groupId = 1, .consumeId = 320010},
         {.Key = "320020", .groupId = 2, .tag = "x"}});
    // 320010 needs three of material 5 and there are two, so it is short. 320012 names no
    // materials and has enough.
    game.items = {{5, 2}, {320010, 1}, {320011, 2}, {320012, 0}, {320020, 9}};
    using Dyeing = DyeingConfigHelper;
    EXPECT_EQ(Dyeing::cheakDyeingMaterialEnoughByGoodsId(320010), Dyeing::MaterialShort);
    EXPECT_EQ(Dyeing::cheakDyeingMaterialEnoughByGoodsId(320012), Dyeing::Enough);
    EXPECT_EQ(Dyeing::cheakDyeingMaterialEnoughByGoodsId(1), Dyeing::NoRecipe);
    EXPECT_TRUE(Dyeing::cheakGoodsIsCanDyeingByGoodsId(320011));
    EXPECT_FALSE(Dyeing::cheakGoodsIsCanDyeingByGoodsId(320012)) << "only into another colour";
    EXPECT_EQ(Dyeing::getDyeingItemGroupCountByGoodsId(320012), 3);
    const auto colors = Dyeing::getDyeing_Id_Color_CountByGoodsId(320012);
    ASSERT_EQ(colors.size(), 3u);
    // The colour asked for comes first, before the undyed piece.
    EXPECT_EQ(colors[0].itemId, 320012);
    EXPECT_EQ(colors[1], (Struct_Dyeing_Id_Color_Count{320010, "red", 1}));
    // The undyed piece stands for its group with the sum of all colours: 1 + 2 + 0 = 3. A wanted
    // piece moves to the front.
    EXPECT_EQ(Dyeing::getDyeingStudioItemsByType(SideDressType{32}, 0), (Items{{320020, 9}, {320010, 3}}));
    EXPECT_EQ(Dyeing::getDyeingStudioItemsByType(SideDressType{32}, 320010)[0].itemId, 320010);
    EXPECT_TRUE(Dyeing::getDyeingStudioItemsByType(SideDressType{33}, 0).empty());
}

} // namespace
