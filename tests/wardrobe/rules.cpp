/*
 * Checks the rules behind closet, outfits and filters without any screen. A test fills small
 * tables and item counts through Game, then asks the helpers, so its results depend on the few
 * rows written there. Google Test builds a new fixture for each test, and with it a new Game.
 */
#include "Classes/game/scene/dressup/menu/FilterChoice.h"
#include "Classes/game/util/items/CloakroomConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "config/tables/Items.h"
#include "config/tables/Outfits.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;

class ClosetRules : public testing::Test {
protected:
    Game game;
};

TEST_F(ClosetRules, TheClosetCountsWhatCanBeHad)
{
    game.table<DressTemplate>({{.Key = "320000"}, {.Key = "320001"}, {.Key = "320002"}, {.Key = "320003"}});
    game.items = {{320000, 1}, {320001, 0}, {320002, 1}};
    game.hidden = {320003};
    // Two of four: 320001 has a count of 0, and 320003 is hidden and has no count.
    EXPECT_EQ(CloakroomConfigHelper::getTotalItemCountInCloset(), 2);
    game.table<ItemTemplate>(
        {{.Key = "1", .type = 131}, {.Key = "2", .type = 156}, {.Key = "3", .type = 157}, {.Key = "4", .type = 132}});
    game.items = {{1, 1}, {2, 1}, {3, 1}, {4, 0}};
    // Asking for 131 brings type 156 as well, while 157 has a list of its own. Item 4 has neither
    // the type nor a count.
    EXPECT_EQ(CloakroomConfigHelper::getItemListInKnapsack(131), (Ids{1, 2}));
    EXPECT_EQ(CloakroomConfigHelper::getItemListInKnapsack(157), Ids{3});
}

TEST_F(ClosetRules, SpecialModelsShowOutfits)
{
    game.table<OutfitsTemplate>(
        {{.Key = "1", .rewardId = 320009, .part1 = 320001, .part2 = 420001}, {.Key = "2", .rewardId = 5}});
    game.table<OutfitsViewTemplate>(
        {{.Key = "1", .part1 = 420002, .part3 = 320001, .part4 = 320009}, {.Key = "3", .part1 = 7}});
    game.table<DyeingOutfitsTemplate>({{.Key = "4", .partID = 330001}});
    game.table<DyeingOutfitsViewTemplate>({{.Key = "4", .part1 = 330001}, {.Key = "1", .part1 = 8}});
    using Outfits = OutfitConfigHelper;
    // A special model needs a row in both tables: 3 has only a view, so it has none.
    EXPECT_TRUE(Outfits::haveSpecailModel(1));
    EXPECT_FALSE(Outfits::haveSpecailModel(3));
    EXPECT_TRUE(Outfits::haveSpecailModelDyeing(4));
    // The empty part2 is skipped and the others keep their order.
    EXPECT_EQ(Outfits::getOutfitSpecailModelClothes(1), (Ids{420002, 320001, 320009}));
    EXPECT_EQ(Outfits::getSepcialModelItemId(1), 320009);
    // Outfit 2 has a reward but no view, so its 5 isn't returned.
    EXPECT_EQ(Outfits::getSepcialModelItemId(2), 0);
    EXPECT_EQ(Outfits::getSepcialModelItemId(4), 330001);
    EXPECT_EQ(Outfits::getDiffrentItemByOutfit(1), (Outfits::ItemPair{320001, 320009}));
    EXPECT_FALSE(Outfits::haveGotAllClothesBySpecailModel(4));
    game.items[330001] = 1;
    EXPECT_TRUE(Outfits::haveGotAllClothesBySpecailModel(4));
    EXPECT_TRUE(Outfits::haveGotAllClothesBySpecailModel(99)) << "nothing to own";
}

TEST_F(ClosetRules, StylesToFilterByStandInTheOrderOfTheirNumbers)
{
    game.table<NewFilterTemplate>({{.Key = "10", .FilterType = 1, .TextId = "Royal"},
                                   {.Key = "9", .FilterType = 1, .TextId = "Winter"},
                                   {.Key = "8", .FilterType = 3, .TextId = "Red"}});
    std::vector<std::string> styles;
    for (const auto& option : FilterChoice::optionsOf(ItemDataManager::Styles)) styles.push_back(option.text);
    // Compared as text, "10" would come before "9" and put Royal first. The option of type 3 isn't
    // a style and drops out.
    EXPECT_EQ(styles, (std::vector<std::string>{"Winter", "Royal"}));
}

} // namespace
