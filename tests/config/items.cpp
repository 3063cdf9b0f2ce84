/*
 * Checks the rules that static helpers draw from the config tables for recipes, draws, outfits,
 * dyeing, rewards, seasons and item ids. A test puts a few rows into a table through the game
 * object, sets what the player owns or has done, and compares the helper's answer. The helpers are
 * handed neither tables nor player, so the game object is the state they work on and has to be
 * filled before the call. Rows have gaps, ties and keys of different length, so that an answer
 * shows which rule was at work.
 */
#include "config/tables/Items.h"
#include "Classes/game/lookbook/LookBookConfigHelper.h"
#include "Classes/game/scene/dressup/menu/FilterChoice.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/draws/DropConfigHelper.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/items/CloakroomConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "Classes/game/util/state/LoadingConfigHelper.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/studios/DyeingConfigHelper.h"
#include "Classes/game/util/tasks/AchievementHelper.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Outfits.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "config/tables/Studios.h"
#include "config/tables/Tasks.h"
#include "events/ActivityViewConfig.h"
#include "events/EventTaskHelper.h"
#include "events/contests/VoteRewardConfigHelper.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;
using Items = std::vector<ItemCount>;

// GoogleTest builds the fixture anew for each test, so a test starts with a game object of its
// own.
class ItemRules : public testing::Test {
protected:
    Game game;
};

// isRecipeExecutable answers with one number for two kinds of result: a named state, or the id of
// the first material that is short. The test adds one missing thing at a time, which shows the
// order of the checks: recipe, gold, then the materials by slot.
TEST_F(ItemRules, RecipesSayWhatIsMissing)
{
    // The second material slot stays empty. getRecipeDetail has to step over it and go on to the
    // third, and 0 must not pass as a material although the empty slot holds it.
    game.table<DesignStudioTemplate>(
        {{.Key = "1320001", .outcome = 320001, .cost = 600, .m1id = 1000001, .m1num = 2, .m3id = 1000003, .m3num = 1}});
    const auto check = [] { return DesignStudioConfigHelper::isRecipeExecutable(1320001); };
    EXPECT_EQ(DesignStudioConfigHelper::getRecipeDetail(1320001), (Items{{1000001, 2}, {1000003, 1}}));
    EXPECT_EQ(DesignStudioConfigHelper::getRecipeIdByOutcome(320001), 1320001);
    EXPECT_TRUE(DesignStudioConfigHelper::isRecipeMaterial(1000003));
    EXPECT_FALSE(DesignStudioConfigHelper::isRecipeMaterial(0));
    // With 500 of the 600 gold and no recipe, two things are missing, and the recipe is named
    // first.
    game.items = {{10001, 500}};
    EXPECT_EQ(check(), DesignStudioConfigHelper::NoRecipe);
    game.items[1320001] = 1;
    EXPECT_EQ(check(), DesignStudioConfigHelper::NotEnoughGold);
    // Exactly the cost is enough: 600 for 600 moves the answer on to the materials, just as 2 for
    // 2 does below.
    game.items[10001] = 600;
    EXPECT_EQ(check(), 1000001);
    game.items[1000001] = 2;
    EXPECT_EQ(check(), 1000003);
    game.items[1000003] = 1;
    EXPECT_EQ(check(), DesignStudioConfigHelper::Executable);
    // The two calls differ in the last list alone, so 9 has to stand in it for a match.
    EXPECT_TRUE(DesignStudioConfigHelper::compareRecipe(9, 1, {9, 1}, {9}));
    EXPECT_FALSE(DesignStudioConfigHelper::compareRecipe(9, 1, {9, 1}, {}));
}

TEST_F(ItemRules, TheClosetCountsWhatCanBeHad)
{
    game.table<DressTemplate>({{.Key = "320000"}, {.Key = "320001"}, {.Key = "320002"}, {.Key = "320003"}});
    game.items = {{320000, 1}, {320001, 0}, {320002, 1}};
    game.hidden = {320003};
    EXPECT_EQ(CloakroomConfigHelper::getTotalItemCountInCloset(), 2);
    game.table<ItemTemplate>(
        {{.Key = "1", .type = 131}, {.Key = "2", .type = 156}, {.Key = "3", .type = 157}, {.Key = "4", .type = 132}});
    game.items = {{1, 1}, {2, 1}, {3, 1}, {4, 0}};
    // Type 131 brings the item of type 156 with it, so items 1 and 2 come together, while type 157
    // is answered on its own.
    EXPECT_EQ(CloakroomConfigHelper::getItemListInKnapsack(131), (Ids{1, 2}));
    EXPECT_EQ(CloakroomConfigHelper::getItemListInKnapsack(157), Ids{3});
}

TEST_F(ItemRules, DrawsHavePricesAndCollections)
{
    // The flag picks the column: true takes cost10, so the price is nine of item 3100001. The
    // second type names no ticket, and its price has the item id 0.
    game.table<DrawTypeTemplate>(
        {{.Key = "1", .type = 3, .cost1 = 1, .cost10 = 9, .TikectId = 3100001}, {.Key = "2", .type = 4}});
    EXPECT_EQ(LotteryConfigHelper::getLotteryPrice(1, true), (ItemCount{3100001, 9}));
    EXPECT_EQ(LotteryConfigHelper::getLotteryPrice(2, false).itemId, 0);

    // Drop 1 has three rows, two of them limited. Owned counts different items, not pieces: three
    // of 320001 count once and 320002 is not there, which gives 1 of 2.
    game.table<DrawCollectionTemplate>({{.Key = "12", .dropID = 1, .groupID = 2, .itemID = 320001, .limit = true},
                                        {.Key = "3", .dropID = 1, .groupID = 1, .itemID = 320002, .limit = true},
                                        {.Key = "25", .dropID = 1, .groupID = 2},
                                        {.Key = "4", .dropID = 2}});
    game.items[320001] = 3;
    const LotteryConfigHelper::CollectionCount limited{.total = 2, .owned = 1};
    EXPECT_EQ(LotteryConfigHelper::getLotteryCollectionCount(1, true), limited);
    EXPECT_FALSE(LotteryConfigHelper::haveLimitLotteryCollections(2));
    // Groups come by group number and hold row keys, not item ids. Row 25 is listed although it
    // names no item and is not limited.
    const std::vector<LotteryConfigHelper::CollectionGroup> groups = {{1, {3}}, {2, {12, 25}}};
    EXPECT_EQ(LotteryConfigHelper::getLotteryCollectionItemsByType(1), groups);

    // The item's last digit is its star.
    game.table<DressDrawTemplate>({{.Key = "5", .dropID = 1, .itemID = 50, .Collection = true},
                                   {.Key = "7", .dropID = 1, .itemID = 50, .Collection = true},
                                   {.Key = "9", .dropID = 1, .itemID = 90, .Collection = true},
                                   {.Key = "11", .dropID = 1, .itemID = 90}});
    // The itemID of a dress draw is the number of a drop, whose row names the item itself. Rows 5
    // and 7 lead through drop 50 to item 4, with four stars, and row 9 through drop 90 to item 5,
    // with five. More stars come first and equal stars go by key, so the list is 9, 5, 7. Row 11
    // is left out because it is not marked as a collection.
    game.table<DropTemplate>({{.Key = "1", .dropID = 50, .itemID = 4}, {.Key = "2", .dropID = 90, .itemID = 5}});
    EXPECT_EQ(LotteryConfigHelper::getLotteryExclusivePackageList(1), (Ids{9, 5, 7}));
}

// Plain and dyeing outfits have tables of their own but share one range of numbers. A view row
// alone does not make a special model: 3 has one, but no outfit, and is refused.
TEST_F(ItemRules, SpecialModelsShowOutfits)
{
    game.table<OutfitsTemplate>(
        {{.Key = "1", .rewardId = 320009, .part1 = 320001, .part2 = 420001}, {.Key = "2", .rewardId = 5}});
    game.table<OutfitsViewTemplate>(
        {{.Key = "1", .part1 = 420002, .part3 = 320001, .part4 = 320009}, {.Key = "3", .part1 = 7}});
    game.table<DyeingOutfitsTemplate>({{.Key = "4", .partID = 330001}});
    // The dyeing view also has a row 1, with piece 8, which must not get into the clothes of the
    // plain outfit 1.
    game.table<DyeingOutfitsViewTemplate>({{.Key = "4", .part1 = 330001}, {.Key = "1", .part1 = 8}});
    using Outfits = OutfitConfigHelper;
    EXPECT_TRUE(Outfits::haveSpecailModel(1));
    EXPECT_FALSE(Outfits::haveSpecailModel(3));
    EXPECT_TRUE(Outfits::haveSpecailModelDyeing(4));
    // The pieces follow the column order of the view, and the empty part2 leaves no 0 in the list.
    EXPECT_EQ(Outfits::getOutfitSpecailModelClothes(1), (Ids{420002, 320001, 320009}));
    EXPECT_EQ(Outfits::getSepcialModelItemId(1), 320009);
    // Outfit 2 has a reward but no view row, and answers 0. Number 4 stands in the dyeing tables
    // alone, so its item comes from partID there.
    EXPECT_EQ(Outfits::getSepcialModelItemId(2), 0);
    EXPECT_EQ(Outfits::getSepcialModelItemId(4), 330001);
    // 320001 is a part of the outfit and 320009 its reward. 420001 and 420002 differ between
    // outfit and view as well, but are not what is reported.
    EXPECT_EQ(Outfits::getDiffrentItemByOutfit(1), (Outfits::ItemPair{320001, 320009}));
    EXPECT_FALSE(Outfits::haveGotAllClothesBySpecailModel(4));
    game.items[330001] = 1;
    EXPECT_TRUE(Outfits::haveGotAllClothesBySpecailModel(4));
    // A check over an empty list of pieces holds, so true does not mean that the outfit exists.
    EXPECT_TRUE(Outfits::haveGotAllClothesBySpecailModel(99)) << "nothing to own";
}

TEST_F(ItemRules, ColoursOfAPieceAreAGroup)
{
    // Rows with the same groupId are colours of one piece. Group 1 has three, two of them made
    // from 320010.
    game.table<DyeingTemplate>(
        {{.Key = "320010", .groupId = 1, .colornum = "red", .tag = "x", .material1 = 5, .materialnum1 = 3},
         {.Key = "320011", .groupId = 1, .consumeId = 320010, .material2 = 6, .materialnum2 = 1},
         {.Key = "320012", .groupId = 1, .consumeId = 320010},
         {.Key = "320020", .groupId = 2, .tag = "x"}});
    game.items = {{5, 2}, {320010, 1}, {320011, 2}, {320012, 0}, {320020, 9}};
    using Dyeing = DyeingConfigHelper;
    // 320010 needs 3 of material 5 and there are 2. 320012 names no material and uses up a 320010,
    // which is owned, so it can be made. An id without a row is told apart from a shortage.
    EXPECT_EQ(Dyeing::cheakDyeingMaterialEnoughByGoodsId(320010), Dyeing::MaterialShort);
    EXPECT_EQ(Dyeing::cheakDyeingMaterialEnoughByGoodsId(320012), Dyeing::Enough);
    EXPECT_EQ(Dyeing::cheakDyeingMaterialEnoughByGoodsId(1), Dyeing::NoRecipe);
    // This asks about the other colours of the group. From 320011 the way leads to 320012, which
    // can be made. From 320012 it would lead to 320010, short of material 5, or to 320011, short
    // of material 6; that 320012 itself could be made does not count.
    EXPECT_TRUE(Dyeing::cheakGoodsIsCanDyeingByGoodsId(320011));
    EXPECT_FALSE(Dyeing::cheakGoodsIsCanDyeingByGoodsId(320012)) << "only into another colour";
    EXPECT_EQ(Dyeing::getDyeingItemGroupCountByGoodsId(320012), 3);
    const auto colors = Dyeing::getDyeing_Id_Color_CountByGoodsId(320012);
    ASSERT_EQ(colors.size(), 3u);
    // The colour asked about comes first, ahead of its place in the table, and the others of the
    // group follow.
    EXPECT_EQ(colors[0].itemId, 320012);
    EXPECT_EQ(colors[1], (Struct_Dyeing_Id_Color_Count{320010, "red", 1}));
    // One entry stands for a whole group, with the pieces of its colours added up: 1 + 2 + 0 = 3
    // for group 1. The side type matches the leading digits of the ids, so 33 finds nothing.
    EXPECT_EQ(Dyeing::getDyeingStudioItemsByType(SideDressType{32}, 0), (Items{{320020, 9}, {320010, 3}}));
    // Naming a piece moves its group to the front, past 320020 with its higher count.
    EXPECT_EQ(Dyeing::getDyeingStudioItemsByType(SideDressType{32}, 320010)[0].itemId, 320010);
    EXPECT_TRUE(Dyeing::getDyeingStudioItemsByType(SideDressType{33}, 0).empty());
}

TEST_F(ItemRules, TheCalendarGoesFromPageToPage)
{
    game.table<SignInTemplate>(
        {{.Key = "205", .Page = 2}, {.Key = "201", .Page = 2, .ItemId = 5, .ItemNum = 6}, {.Key = "230", .Page = 2}});
    // A reward id is the page times 100 plus the day, and a page has 30 days. 0 leads to the very
    // first reward, 130 turns the page to 201, and 131 and 199 are days that a page does not have.
    // 230 has nothing after it and gives -1 just as a bad id does. The table above has no rows for
    // page 1, so the steps inside it come from the numbers alone.
    const std::pair<int, int> days[] = {{0, 101}, {115, 116}, {129, 130}, {130, 201}, {131, -1}, {199, -1}, {230, -1}};
    for (const auto& [last, next] : days) EXPECT_EQ(DailyTaskConfigHelper::getNextSignInRewardId(last), next) << last;
    EXPECT_EQ(DailyTaskConfigHelper::getSignInRewardListInPage(2), (Ids{201, 205, 230}));
    EXPECT_EQ(DailyTaskConfigHelper::getSignInRewardInfo(201), (ItemCount{5, 6}));

    // The card's row leads to a package, and the package to its items. The first item slot of
    // package 70 is empty and is skipped, so the list holds the second one alone. A card without a
    // row gives an empty list.
    game.table<DailyTaskTemplate>({{.Key = "9", .PackageID = 70, .CycleTime = 30}});
    game.table<PackageTemplate>({{.Key = "70", .ItemId2 = 20001, .ItemNum2 = 100}});
    EXPECT_EQ(DailyTaskConfigHelper::getMonthlyCaldRewardInfo(9), (Items{{20001, 100}}));
    EXPECT_EQ(DailyTaskConfigHelper::getMonthlyCardDays(9), 30);
    EXPECT_TRUE(DailyTaskConfigHelper::getMonthlyCaldRewardInfo(8).empty());
}

TEST_F(ItemRules, TasksHaveTargets)
{
    // A level is the last one if the next id has no row. 10005 is last because 10006 is missing;
    // 10006 has no row either, but 10007 follows it. The target is the number at the start of
    // Para2, whatever words come after it.
    game.table<AchievementTemplate>({{.Key = "10005", .Para2 = "12 times"}, {.Key = "10007"}});
    EXPECT_TRUE(AchievementHelper::isLastLevelInAchievementType(10005));
    EXPECT_FALSE(AchievementHelper::isLastLevelInAchievementType(10006));
    EXPECT_EQ(AchievementHelper::getAchievementTargetCount(10005), 12);

    // The hundreds of the key are the event, so 101 and 102 belong to event 1 and 201 to event 2.
    game.table<EventTaskTemplate>(
        {{.Key = "101", .para1 = "5", .para3 = "2"}, {.Key = "102", .para1 = "200", .para3 = "9"}, {.Key = "201"}});
    EXPECT_EQ(EventTaskHelper::getEventTasks().at(1).size(), 2u);
    EXPECT_FALSE(EventTaskHelper::isCompleteEventTasks(1, 1));
    // Progress 2 reaches the para3 of task 101. Task 102 has no progress and does not hold this
    // answer back.
    game.progress[101] = 2;
    EXPECT_TRUE(EventTaskHelper::isCompleteEventTasks(1, 1));
}

TEST_F(ItemRules, PackagesAndChestsHoldItems)
{
    // Rewards come by key as a number: 9, 10, 100. As texts the keys would go 10, 100, 9. Row 10
    // sets no amount and keeps its 0; it is neither dropped nor merged with row 9, which holds the
    // same item.
    game.table<DropTemplate>({{.Key = "100", .dropID = 5, .itemID = 3, .itemNum = 1},
                              {.Key = "9", .dropID = 5, .itemID = 1, .itemNum = 2},
                              {.Key = "10", .dropID = 5, .itemID = 1}});
    EXPECT_EQ(AdsLotteryHelper::getDorpRewards(5), (Items{{1, 2}, {1, 0}, {3, 1}}));
    // There is one entry for each matching row, so drop 5 is listed twice.
    EXPECT_EQ(DropConfigHelper::getDropPackagesByGoodsId(1), (Ids{5, 5}));
    // Both chests lead to drop 5, one through its first slot and one through its third, and of the
    // two the answer is 10. Item 2 lies in no drop and gives 0.
    game.table<SyntheticDrawTemplate>({{.Key = "9", .drop1id = 5}, {.Key = "10", .drop3id = 5}});
    EXPECT_EQ(SyntheticDrawConfigHelper::getTreasureChestIdByDropGoodsId(1), 10);
    EXPECT_EQ(SyntheticDrawConfigHelper::getTreasureChestIdByDropGoodsId(2), 0);
    // The arguments 2 and 3 lead to key 203, and the prices of 203 and 204 are added up: 50 + 80 =
    // 130. The rows do not name the currency 20001; it comes from the helper.
    game.table<StepChargeTemplate>({{.Key = "203", .priceNum = 50}, {.Key = "204", .priceNum = 80}});
    EXPECT_EQ(LookBookConfigHelper::getBuyLogLimitPrice(2, 3), (ItemCount{20001, 130}));
}

TEST_F(ItemRules, LooksChangeWithTheSeason)
{
    // The first row has no openTime and still holds two decades after its start, so it serves when
    // the other is closed. While the second is open, it wins.
    game.table<ActivityViewTemplate>({{.Key = "1", .startTime = 2000010100, .jsonFile = "usual"},
                                      {.Key = "2",
                                       .startTime = 2021031510,
                                       .openTime = 24,
                                       .jsonFile = "spring",
                                       .activityIcon = "a",
                                       .contestIcon = "c"}});
    // Start times are year, month, day and hour in one number. Turning it into seconds with the
    // game's own helper keeps the test independent of the time zone that the helper assumes.
    const int64_t start = TextHelper::configTimeToUTCTime(2021031510);
    // 24 hours are 86400 seconds, and the second at the very end still belongs to the view. One
    // later, the usual one is back.
    EXPECT_EQ(ActivityViewConfig::getActivityView(start + 86400), (ActivityViewConfig::View{"spring", "a", "c"}));
    EXPECT_EQ(ActivityViewConfig::getActivityView(start + 86401).layout, "usual");
}

TEST_F(ItemRules, StylesToFilterByStandInTheOrderOfTheirNumbers)
{
    // As texts, 10 stands before 9 and Royal would come first; as numbers, Winter does. The row
    // with filter type 3 is not a style and stays out.
    game.table<NewFilterTemplate>({{.Key = "10", .FilterType = 1, .TextId = "Royal"},
                                   {.Key = "9", .FilterType = 1, .TextId = "Winter"},
                                   {.Key = "8", .FilterType = 3, .TextId = "Red"}});
    std::vector<std::string> styles;
    for (const auto& option : FilterChoice::optionsOf(ItemDataManager::Styles)) styles.push_back(option.text);
    EXPECT_EQ(styles, (std::vector<std::string>{"Winter", "Royal"}));
}

TEST_F(ItemRules, SmallAnswers)
{
    // The second row waits until level 105 has been played. The third has a type that is drawn in
    // neither round.
    game.table<LoadingRandomTemplate>({{.Key = "1", .RandomType = 1},
                                       {.Key = "2", .RandomType = 2, .RandomCondition = "105"},
                                       {.Key = "3", .RandomType = 3}});
    // The draw is random, so it is repeated. In the first round a single other id would fail the
    // test. The set is kept for the second round, which therefore has to bring 2 at least once;
    // with even chances it would be missed once in 2 to the power of 60 runs.
    std::set<int> drawn;
    for (int i = 0; i < 60; ++i) drawn.insert(LoadingConfigHelper::randomLoadingConfigId());
    EXPECT_EQ(drawn, std::set{1});
    game.play(105);
    for (int i = 0; i < 60; ++i) drawn.insert(LoadingConfigHelper::randomLoadingConfigId());
    EXPECT_EQ(drawn, (std::set{1, 2}));

    // rewardType tells which limit a row belongs to. The daily maximum is the 5 of type 1 and must
    // not take the higher 10 of type 2.
    game.table<VoteRewardTemplate>(
        {{.Key = "1", .voteNum = 10, .rewardType = 2}, {.Key = "2", .voteNum = 5, .rewardType = 1}});
    EXPECT_EQ(VoteRewardConfigHelper::getMaxRewardCount(), 10);
    EXPECT_EQ(VoteRewardConfigHelper::getMaxDailyRewardCount(), 5);
    EXPECT_EQ(AdsLotteryHelper::getPlayCds("3"), 0);
}

TEST(ItemKinds, SlotsBelongToCategories)
{
    // A slot is turned into a side type first, and that into the name of its category. Different
    // slots can share a name, as Glasses and FrontSetRight do, and None has to give an empty one.
    const std::pair<DressType, const char*> names[] = {{DressType::Hair, "hair"},
                                                       {DressType::SockDecoration, "socks"},
                                                       {DressType::Hand, "access"},
                                                       {DressType::Bag, "bag"},
                                                       {DressType::Glasses, "special"},
                                                       {DressType::Makeup, "makeup"},
                                                       {DressType::FrontSetRight, "special"},
                                                       {DressType::None, ""}};
    for (const auto& [type, name] : names)
        EXPECT_EQ(getSideEntryNameBySideDressType(DressTypeToSideDressType(type)), name) << static_cast<int>(type);
    EXPECT_EQ(getAccessaryTypes().size(), 19u);
    // The two lists meet at the edges: 30004 is special and 30005 is not, 3000002 is and 3000003
    // is not.
    for (const int id : {10001, 20001, 30004, 50101, 3000002, 1200003}) EXPECT_TRUE(isSpecialItem(id)) << id;
    for (const int id : {30005, 320001, 60000, 3000003}) EXPECT_FALSE(isSpecialItem(id)) << id;
}

} // namespace
