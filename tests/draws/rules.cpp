/*
 * Checks the lookups behind draws, packages and chests on small tables made up in the test, with
 * no screen or server. Rows are given out of order and with fields left out, so that the results
 * show how they are sorted and what stands in for a missing value.
 */
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/draws/DropConfigHelper.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "config/tables/Draws.h"
#include "config/tables/Items.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;
using Items = std::vector<ItemCount>;

class DrawRules : public testing::Test {
protected:
    Game game;
};

TEST_F(DrawRules, DrawsHavePricesAndCollections)
{
    game.table<DrawTypeTemplate>(
        {{.Key = "1", .type = 3, .cost1 = 1, .cost10 = 9, .TikectId = 3100001}, {.Key = "2", .type = 4}});
    // Ten draws cost cost10 of the row's ticket, so 9 and not 10. The second row names no price,
    // which gives item 0.
    EXPECT_EQ(LotteryConfigHelper::getLotteryPrice(1, true), (ItemCount{3100001, 9}));
    EXPECT_EQ(LotteryConfigHelper::getLotteryPrice(2, false).itemId, 0);

    game.table<DrawCollectionTemplate>({{.Key = "12", .dropID = 1, .groupID = 2, .itemID = 320001, .limit = true},
                                        {.Key = "3", .dropID = 1, .groupID = 1, .itemID = 320002, .limit = true},
                                        {.Key = "25", .dropID = 1, .groupID = 2},
                                        {.Key = "4", .dropID = 2}});
    game.items[320001] = 3;
    // Keys 12 and 3 are limited. Three copies of 320001 count as one owned piece, and 320002 is
    // lacking: 1 of 2.
    const LotteryConfigHelper::CollectionCount limited{.total = 2, .owned = 1};
    EXPECT_EQ(LotteryConfigHelper::getLotteryCollectionCount(1, true), limited);
    EXPECT_FALSE(LotteryConfigHelper::haveLimitLotteryCollections(2));
    const std::vector<LotteryConfigHelper::CollectionGroup> groups = {{1, {3}}, {2, {12, 25}}};
    EXPECT_EQ(LotteryConfigHelper::getLotteryCollectionItemsByType(1), groups);

    // The item's last digit is its star.
    game.table<DressDrawTemplate>({{.Key = "5", .dropID = 1, .itemID = 50, .Collection = true},
                                   {.Key = "7", .dropID = 1, .itemID = 50, .Collection = true},
                                   {.Key = "9", .dropID = 1, .itemID = 90, .Collection = true},
                                   {.Key = "11", .dropID = 1, .itemID = 90}});
    game.table<DropTemplate>({{.Key = "1", .dropID = 50, .itemID = 4}, {.Key = "2", .dropID = 90, .itemID = 5}});
    // The itemID of a draw row names a drop, whose item ends in 5 for drop 90 and in 4 for drop
    // 50. The higher star comes first, equal stars go by key, and row 11 is left out for want of
    // Collection.
    EXPECT_EQ(LotteryConfigHelper::getLotteryExclusivePackageList(1), (Ids{9, 5, 7}));
}

TEST_F(DrawRules, PackagesAndChestsHoldItems)
{
    game.table<DropTemplate>({{.Key = "100", .dropID = 5, .itemID = 3, .itemNum = 1},
                              {.Key = "9", .dropID = 5, .itemID = 1, .itemNum = 2},
                              {.Key = "10", .dropID = 5, .itemID = 1}});
    // Keys are sorted as numbers, 9, 10, 100; as text, 9 would come last. A row without itemNum
    // stays, with a count of 0.
    EXPECT_EQ(AdsLotteryHelper::getDorpRewards(5), (Items{{1, 2}, {1, 0}, {3, 1}}));
    EXPECT_EQ(DropConfigHelper::getDropPackagesByGoodsId(1), (Ids{5, 5}));
    game.table<SyntheticDrawTemplate>({{.Key = "9", .drop1id = 5}, {.Key = "10", .drop3id = 5}});
    // Both chests hold drop 5, in different fields, and the result is the one with the higher key.
    EXPECT_EQ(SyntheticDrawConfigHelper::getTreasureChestIdByDropGoodsId(1), 10);
    EXPECT_EQ(SyntheticDrawConfigHelper::getTreasureChestIdByDropGoodsId(2), 0);
    EXPECT_EQ(AdsLotteryHelper::getPlayCds("3"), 0);
}

} // namespace
