/*
 * Tests how ItemDataManager turns rows of the config tables into linked items. The first test
 * builds the catalogue twice in a worker thread while the player steps the game. The tests on the
 * Catalogue fixture put in rows of their own, call build and then look the items up by id, so the
 * rows must be set before build. Where an item opens, ends or is hidden, the clock is set by hand
 * and the answers change without another build.
 */
#include "tests/support/World.h"

#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Studios.h"
#include "tests/support/Player.h"

#include <thread>

namespace {

class Catalogue : public World {};

} // namespace

TEST(CatalogueOfTheGame, IsBuiltAnewWhileTheGameDraws)
{
    Player player;
    player.setDrawing(true);
    ItemDataManager& items = *ItemDataManager::getInstance();
    std::size_t dresses = 0;
    // The second round builds over a catalogue that is already full. Its size has to stay the
    // same, so entries of the first build may neither pile up nor get lost.
    for (const int round : {1, 2}) {
        // Both values have to be set back before the worker starts. With configDataReady still
        // true from the first round, the loop below would end at once and check nothing.
        items.loadingProgress = 10;
        items.configDataReady = false;
        std::jthread worker([&] { items.initConfigData(); });
        while (!items.configDataReady) {
            player.step();
            EXPECT_LE(items.loadingProgress, 68);
        }
        // The flag may be raised before the worker's function returns. After the join its writes
        // are finished and visible to this thread, so the maps can be read.
        worker.join();
        EXPECT_EQ(items.loadingProgress, 68);
        if (round == 1) dresses = items.dressMap.size();
        EXPECT_EQ(items.dressMap.size(), dresses);
        // Without a lower bound two empty builds would pass as equal.
        ASSERT_GT(dresses, 20u);
        EXPECT_EQ(items.getItemCountById(310001), 0) << "what the player had must be filled in again";
        // Gives round 2 a count to reset; otherwise the 0 expected above would prove nothing
        // there.
        items.setItemCountById(310001, 1);

        for (const auto& [id, dress] : items.dressMap) {
            ASSERT_EQ(dress.paras.size(), 5u) << id;
            EXPECT_TRUE(id == 310000 || !dress.name.empty()) << id;
        }
    }
    // The singleton outlives the test, so a later one would find this catalogue still filled.
    ItemDataManager::destroyInstance();
}

TEST_F(Catalogue, JoinsWhatTheTablesSayOfAPiece)
{
    addDress({.Key = "320007",
              .name = "Look",
              .modelpath1 = "front",
              .modelpath2 = "back",
              .adjustPara = "11",
              .style1 = "Lolita",
              .style3 = "Fairy",
              .Material2 = "Silk",
              .part2 = "long",
              .color1 = "red",
              .event = "spring",
              .paraA1 = 40,
              .paraB1 = 40,
              .paraC2 = 60,
              .arrange = 8,
              .HSL = "(12,0.5,-0.2)",
              .tipsShadow = "shade"},
             {.name = "Dress", .reward = 3, .star = 4, .icon = "icon"});
    tables.set<DressPosTemplate>({{.Key = "320007", .posX = 1, .posY = 2, .posX2 = 3, .posY2 = 4}});
    tables.set<ItemAccessTemplate>({{.Key = "320007", .lottery2 = "3;0;7", .rewardTask3 = "105"}});
    build();

    const DressItem* dress = items().getDressById(320007);
    ASSERT_TRUE(dress);
    const std::string folder = "game/character/clothing/dress/";
    EXPECT_EQ(dress->getModelPath(1), folder + "model/front.png");
    EXPECT_EQ(dress->getModelPath(2), folder + "model/back.png");
    // The second picture has its own position from posX2 and posY2, not the 1 and 2 of the first.
    EXPECT_EQ(dress->getModelPos(2), engine::Vec2(3, 4));
    EXPECT_EQ(dress->getModelPath(3), "");
    EXPECT_EQ(dress->iconFile, folder + "icon/icon_320007.png");
    EXPECT_EQ(dress->hslParams, (DressItem::Hsl{12, 0.5f, -0.2f}));
    EXPECT_EQ(dress->getDressZOrder(false), 2570);
    EXPECT_EQ(dress->getDressZOrder(true), 1500);
    using enum ParaType;
    // Sorted by value, largest first: C2 with 60, then A1 and B1, which tie at 40 and stay in
    // letter order. Each letter has one place, so D and E, without a value in the row, are still
    // listed with 0. The main pair below is the head of this list, and isHaveParam doesn't count a
    // 0.
    EXPECT_THAT(dress->paras, ElementsAre(DressItem::Para{C2, 60}, DressItem::Para{A1, 40}, DressItem::Para{B1, 40},
                                          DressItem::Para{D2, 0}, DressItem::Para{E2, 0}));
    EXPECT_EQ(dress->getMainPara(), std::pair(C2, A1));
    EXPECT_FALSE(dress->isHaveParam(D2));
    // Styles come first, then colour, part and material. The empty style2 leaves no gap, and the
    // event isn't listed.
    EXPECT_THAT(ItemConfigHelper::getDressItemBonus(320007), ElementsAre("Lolita", "Fairy", "red", "long", "Silk"));
    // The row says "3;0;7", and the 0 is skipped.
    EXPECT_THAT(dress->accessMap.at(ItemBaseAccess::Lottery2), ElementsAre(3, 7));
    EXPECT_TRUE(dress->isCanGetInLevelReward());
    EXPECT_EQ(dress->sideDressType, SideDressType::Dress);
    EXPECT_EQ(ItemDataManager::getItemModelFile(320007), folder + "model/front.png");
}

TEST_F(Catalogue, KnowsAllKindsOfItems)
{
    add({.Key = "1000001", .name = "Thread", .icon = "thread_icon"});
    add({.Key = "60003"});
    // The start reads as year, month, day and hour, and openTime as hours: from 13 o'clock on 1
    // January for 24 hours.
    add({.Key = "70001", .startTime = 2026010113, .openTime = 24});
    add({.Key = "80001", .icon = "frame_icon", .ani = "glow"});
    add({.Key = "2000005", .icon = "park_icon"});
    add({.Key = "2020001", .icon = "letter_icon"});
    add({.Key = "2030001"});
    add({.Key = "90001"}); // of no kind
    tables.set<RandomBoxTemplate>({{.Key = "60003", .dropId1 = 7, .dropId2 = 9}});
    // What dropId1 brings comes before dropId2. Within drop 7 key 10 stands before key 9, so the
    // keys don't order the drops as numbers.
    tables.set<DropTemplate>({{.Key = "10", .dropID = 7, .itemID = 1, .itemNum = 2},
                              {.Key = "8", .dropID = 9, .itemID = 4, .itemNum = 1},
                              {.Key = "9", .dropID = 7, .itemID = 3, .itemNum = 5}});
    tables.set<BackgroundTemplate>({{.Key = "2000005", .currency = 20001, .price1 = 30}});
    tables.set<GreetingcardTemplate>({{.Key = "2020001", .locationx = 5}});
    build();

    const std::string models = "game/ui/common/item/model/";
    EXPECT_EQ(ItemDataManager::getItemModelFile(1000001), models + "thread.png");
    EXPECT_EQ(items().getAvatarFrameById(80001)->modelFile, models + "frame.png");
    EXPECT_EQ(items().getRoomBgById(2000005)->modelFile, "game/scene/background/dressup/model/park.png");
    EXPECT_EQ(items().getRoomBgById(2000005)->price, 30);
    EXPECT_EQ(items().getGreetingCardsById(2020001)->modelFile,
              "game/ui/common/img/greetingcard/letter/model/letter.png");
    EXPECT_THAT(items().getBoxItemById(60003)->drops, ElementsAre(ItemCount{1, 2}, ItemCount{3, 5}, ItemCount{4, 1}));
    EXPECT_EQ(items().skinMap.at(3).iconFile, "skin003.png");
    EXPECT_FALSE(items().getItemById(2030001)) << "a row that its own table lacks";
    EXPECT_FALSE(items().getItemById(90001));

    const CouponItem* coupon = items().getCouponItemById(70001);
    // The start belongs to the open time and the end doesn't. The coupon works its state out from
    // the clock when asked, as nothing is rebuilt between the cases. One that isn't open yet is
    // still listed; an expired one is not.
    const std::pair<int, int> states[] = {{Noon + Hour - 1, CouponItem::NotYet},
                                          {Noon + Hour, CouponItem::Open},
                                          {Noon + Hour + Day - 1, CouponItem::Open},
                                          {Noon + Hour + Day, CouponItem::Expired}};
    for (const auto& [time, state] : states) {
        setTime(time);
        EXPECT_EQ(coupon->getItemOpenState(), state) << time - Noon;
        EXPECT_EQ(items().getCouponItemBases().size(), state == CouponItem::Expired ? 0u : 1u);
    }
    setTime(Noon + Day);
    EXPECT_EQ(coupon->getEndCountdown(), Hour);
}

TEST_F(Catalogue, LinksRecipesOutfitsAndTheirPieces)
{
    for (const char* key : {"320001", "330001", "370001", "400001"}) addDress({.Key = key});
    for (const char* key : {"1000001", "1320001", "1330001", "1400001"}) add({.Key = key});
    // 1320001 is complete. 1330001 makes 330009, which has no dress row, and 1400001 needs the
    // unknown material 1000009.
    tables.set<DesignStudioTemplate>({{.Key = "1320001", .outcome = 320001, .m1id = 1000001, .m1num = 4},
                                      {.Key = "1330001", .outcome = 330009},
                                      {.Key = "1400001", .outcome = 400001, .m1id = 1000009}});
    // 999 is no known dress and drops out, while the other parts keep their order. Outfit 8 has
    // nothing but 400001, the earring.
    tables.set<OutfitsTemplate>({{.Key = "7",
                                  .name = "Picnic",
                                  .pageID = 2,
                                  .part1 = 400001,
                                  .part2 = 999,
                                  .part3 = 320001,
                                  .part4 = 370001,
                                  .StartTime = 1},
                                 {.Key = "8", .part1 = 400001, .StartTime = 1}});
    build();

    EXPECT_EQ(items().recipeMap.size(), 1u) << "recipes without their dress or a material are left out";
    const RecipeItem* recipe = items().getRecipeById(1320001);
    DressItem* dress = items().getDressById(320001);
    EXPECT_EQ(recipe->outcomeDress, dress);
    EXPECT_EQ(dress->recipeItem, recipe);

    EXPECT_EQ(items().outfitMap.size(), 1u) << "an outfit needs a dress or a top";
    OutfitBase* outfit = items().getOutfitById(7);
    EXPECT_EQ(idsOf(outfit->parts), (std::vector{400001, 320001, 370001}));
    EXPECT_EQ(dress->outfit, outfit);
    EXPECT_EQ(outfit->iconDress, dress);

    // The socks, and two threads of four for the dress. No recipe makes the earring as long as its material is unknown.
    items().setItemCountById(1000001, 2);
    items().getDressById(370001)->isActivated = true;
    // This works out as 3 of 5: the socks and two threads are there, the socks and four threads
    // are wanted, and the earring isn't counted.
    EXPECT_FLOAT_EQ(outfit->getOutfitProgress(), 60);
    EXPECT_EQ(outfit->getPlane(), 1);
}

TEST_F(Catalogue, HasGroupsForRequirements)
{
    addDress({.Key = "320001", .style1 = "Lolita", .color1 = "red", .paraA1 = 5}, {.reward = 1});
    addDress({.Key = "330001", .style1 = "Lolita", .color1 = "blue", .event = "spring"});
    addDress({.Key = "350001", .color1 = "red"}, {.hide = 2026010200});
    tables.set<LevelTagTemplate>({{.Key = "200", .typeId = 1, .tag1 = "32", .tag3 = "35"},
                                  {.Key = "201", .typeId = 2, .tag1 = "red"},
                                  {.Key = "1000", .typeId = 2, .tag1 = "blue"}});
    build();

    using Limit = DressLimitStruct;
    // All fields that are given must fit. A part may be a slot, as 33 for 330001, or a row of
    // LevelTagTemplate, as 200 with the slots 32 and 35; 100 leaves both visible dresses in. Row
    // 1000 is of typeId 2 and holds a colour, so as a part it finds nothing. A colour may name
    // such a row too: 201 leads to red.
    const std::pair<Limit, std::vector<int>> cases[] = {
        {Limit{}, {320001, 330001}}, // one is hidden until tomorrow
        {Limit{.part = 33}, {330001}},
        {Limit{.part = 100}, {320001, 330001}},
        {Limit{.part = 200}, {320001}},
        {Limit{.part = 1000}, {}},
        {Limit{.styleParameters = {"A1"}}, {320001}},
        {Limit{.styleTags = {"Lolita"}, .colors = {"blue"}}, {330001}},
        {Limit{.colors = {"201"}}, {320001}},
        {Limit{.event = "spring"}, {330001}},
        {Limit{.flag = true}, {320001}},
    };
    for (const auto& [limit, ids] : cases) EXPECT_EQ(idsOf(items().getDressByDressLimit(limit)), ids);
    // By now the hide time of 350001, midnight, has passed. Nothing is built anew, so the lookup
    // itself has to compare the time.
    setTime(Noon + Day);
    EXPECT_EQ(idsOf(items().getDressByDressLimit({.part = 200})), (std::vector{320001, 350001}));
}

TEST_F(Catalogue, AnswersForWhatItDoesntKnow)
{
    build();
    EXPECT_EQ(items().getItemCountById(320999), 0);
    // A count for an unknown id is dropped without an error, as the 0 below shows.
    items().setItemCountById(320999, 5);
    EXPECT_FALSE(items().changeItemCount(320999, 1));
    EXPECT_EQ(items().getItemCountById(320999), 0);
    EXPECT_FALSE(items().isShowOutfitTips(5));
    items().setOutfitShowTipsed(5, true);
    EXPECT_EQ(ItemConfigHelper::getItemStar(320999), 1);
    // The name is empty, so what remains is the number with its separator and a space.
    EXPECT_EQ(ItemConfigHelper::getItemName(320999, 1500), "1,500 ");
    EXPECT_EQ(ItemConfigHelper::paramAliasToIndex("F1"), -1);
    EXPECT_EQ(ItemConfigHelper::paramIndexToName(0), "ErrorParam");
}
