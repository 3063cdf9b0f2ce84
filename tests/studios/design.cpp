/*
 * Plays the design studio, where recipes, materials and gold become clothes, and the guide that
 * leads her through a whole outfit. Most tests arrive with just enough or just too little, act
 * through the buttons, and then compare the marks on screen, the requests sent and the counts.
 * Other scenes lead into the studio and are returned to, so the tests also check what was selected
 * on the way back. Two last fixtures open the studio on other screen sizes.
 */
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/studios/DesignStudio.h"
#include "Classes/game/scene/studios/SyntheticDrawStudio.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/studios/DesignGuide.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/nodes/ProgressNode.h"
#include "tests/studios/Studios.h"
#include "tests/support/OwnTables.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class Design : public Studios {
protected:
    using Studios::Studios;
    DesignStudio* enterStudio() { return enter<DesignStudio>("studio_button", GameNumber::DesignStudio); }
    // Takes the piece and not its recipe: 320019 opens recipe 1320019. The result is null when
    // another scene came, so callers assert it.
    DesignStudio* openAt(int piece)
    {
        open(GameNumber::DesignStudio, DesignStudioCommand::create(Recipe + piece));
        return comesTo<DesignStudio>(GameNumber::DesignStudio);
    }
};

// The dress takes one thread, one lace and 300 gold. She lacks only the lace, and level 103 drops
// it.
TEST_F(Design, AFastClearBringsTheMissingMaterialAndSheMakesTheDress)
{
    arrive({.items = {{Thread, 1}, {Gold, 1000}}});
    ASSERT_TRUE(enterStudio());
    player.takePicture("design-hair");
    tap("tab_dress");
    EXPECT_EQ(player.read("material_count002"), "0/1");
    tap("make_button", 0.3);
    EXPECT_TRUE(player.sees(TextHelper::getItemNotEnoughFeedback(Lace)));
    // The game refuses by itself, before the server is asked.
    EXPECT_EQ(sent("/makeitem"), 0u);

    tap("material_frame002");
    takeWayNamed(ItemMarks::levelText(103));
    player.wait(2);
    EXPECT_EQ(player.read("material_progress_count_label"), "1/1");
    player.takePicture("design-fast-clear");
    closePopups();
    EXPECT_EQ(player.read("material_count002"), "1/1");
    // The marks on the cell and on its tab follow the new material while the studio stays open.
    EXPECT_TRUE(showsIn(cell(Recipe + FirstStitch), "item_ready"));
    EXPECT_TRUE(showsIn("tab_dress", "category_dot"));
    player.takePicture("design-ready");

    // Read only after the fast clear, so that gold from the level can't disturb the comparison.
    const int gold = count(Gold);
    tap("make_button", 0);
    // A second tap straight after the first. Only one request may go out, or she would pay twice.
    player.tap("make_button");
    putAway();
    EXPECT_EQ(sent("/makeitem"), 1u);
    EXPECT_EQ(count(FirstStitch), 1);
    EXPECT_EQ(count(Gold), gold - 300);
    // Both materials are used up, as counts below zero don't occur in balanced books.
    EXPECT_EQ(count(Thread) + count(Lace), 0);
    EXPECT_EQ(count(Recipe + FirstStitch), 1) << "a recipe never wears out";
    EXPECT_TRUE(showsIn(cell(Recipe + FirstStitch), "item_owned"));
    // Having made one, she lacks the materials for another, so the ready mark gives way to the
    // owned one.
    EXPECT_FALSE(showsIn(cell(Recipe + FirstStitch), "item_ready"));
    EXPECT_FALSE(showsIn("tab_dress", "category_dot"));
    expectBooksStayBalanced();
    EXPECT_TRUE(ItemDataManager::getInstance()->getRecipeById(Recipe + FirstStitch)->isDesigned);
}

// Goes from the room to the studio and back, and expects the room to show the category she worked
// in.
TEST_F(Design, TheDressingRoomGetsTheNewPiece)
{
    arrive({.items = {{Recipe + Boots, 1}, {Pearls, 2}, {Thread, 1}}});
    ASSERT_TRUE(open(GameNumber::Room, RoomCommand::create({.taskId = 102, .clothesSet = ClothesSet("")})));
    player.wait(1.5);
    // Anything that opened with the room would lie over the button to the studio.
    closePopups();
    player.takePicture("design-from-room");
    tap("diy_button", 0);
    ASSERT_TRUE(comesTo<DesignStudio>(GameNumber::DesignStudio));
    tap("tab_shoes");
    tap("make_button");
    putAway();
    tap("back_button", 0);
    Room* room = comesTo<Room>(GameNumber::Room);
    ASSERT_TRUE(room);
    // Shoes was the tab chosen in the studio, not in the room.
    EXPECT_EQ(room->getRoomMenu()->curScrollType(), RoomScrollType::Shoes);
    EXPECT_TRUE(player.seesSoon("Pearl Boots", 2));
    expectBooksStayBalanced();
}

// The dress needs four materials and she has no pearls, the fourth. Their way leads to the chest
// that holds them.
TEST_F(Design, AMissingMaterialLeadsToItsChestAndBack)
{
    arrive({.items = {{Recipe + Gown, 1}, {Ponytail, 6}, {Thread, 4}, {Lace, 1}}});
    ASSERT_TRUE(enterStudio());
    tap("tab_dress");
    tap(cell(Recipe + Gown));
    player.takePicture("design-four-materials");
    tap("material_frame004");
    takeWay("1323");
    auto* exchange = comesTo<SyntheticDrawStudio>(GameNumber::SyntheticDrawStudio);
    ASSERT_TRUE(exchange);
    // The exchange opens at the chest with the pearls and not at its first one.
    EXPECT_EQ(exchange->getCurOpeTreasureChestId(), 2);
    tap("fill_button");
    tap("exchange_button");
    putAway();
    tap("back_button");
    // The studio is reached by the second step back, so it is awaited only here.
    tap("back_button", 0);
    DesignStudio* studio = comesTo<DesignStudio>(GameNumber::DesignStudio);
    ASSERT_TRUE(studio);
    // The studio must come back with the recipe she left, or she would have to search for it
    // again.
    EXPECT_EQ(studio->getDisplayRecipeId(), Recipe + Gown);
    // The expected number comes from what she now holds, so it is right whatever the chest gave.
    EXPECT_EQ(player.read("material_count004"), std::to_string(count(Pearls)) + "/2");
    EXPECT_FALSE(GameManager::getInstance()->materialCollectTips.isCollected());
    expectBooksStayBalanced();
}

TEST_F(Design, WhatIsShortSaysSoAndSendsNothing)
{
    // One gold short of the price of 300, with both materials there, so gold alone is the
    // obstacle.
    arrive({.items = {{Gold, 299}, {Thread, 1}, {Lace, 1}}});
    DesignStudio* studio = openAt(FirstStitch);
    ASSERT_TRUE(studio);
    tap("make_button");
    EXPECT_TRUE(player.find("button_001")) << "where to get gold";
    closePopups();
    EXPECT_FALSE(showsIn(cell(Recipe + FirstStitch), "item_ready"));
    // 299 + 1 reaches the price exactly. The mark has to follow a change of count alone, without a
    // tap or a new scene.
    ItemDataManager::getInstance()->changeItemCount(Gold, 1);
    EXPECT_TRUE(showsIn(cell(Recipe + FirstStitch), "item_ready"));

    tap(cell(Recipe + TwiceLoved));
    EXPECT_TRUE(player.find("unavailable"));
    // She doesn't have this recipe, so the button and the paper both show where to get it.
    for (const char* way : {"make_button", "paper"}) {
        tap(way);
        EXPECT_TRUE(player.find("way_1")) << way;
        closePopups();
    }
    // The small button on a cell opens the ways without selecting the cell, so the recipe on
    // display stays the same.
    tapIn(cell(Recipe + Gown), "item_get");
    EXPECT_TRUE(player.find("way_1"));
    closePopups();
    EXPECT_EQ(studio->getDisplayRecipeId(), Recipe + TwiceLoved);

    // She has no recipe in this category. The display must be emptied, or the last recipe could
    // still be made from here.
    tap("tab_top");
    EXPECT_EQ(studio->getDisplayRecipeId(), 0);
    EXPECT_FALSE(player.find("item_picture") || player.find("tips_specialtag1") || player.find("material_frame001"));
    EXPECT_TRUE(studio->getDesignMakeBtn()->isGrayEnabled());
    // The grey button can still be tapped, and nothing may come of it.
    tap("make_button");
    player.takePicture("design-empty");
    tap("tab_dress");
    EXPECT_FALSE(studio->getDesignMakeBtn()->isGrayEnabled());
    // Covers every tap of the test, from the missing gold to the empty category.
    EXPECT_EQ(sent("/makeitem"), 0u);
}

// A piece can be held 99 times. Materials are plentiful in both studios, so only that limit can
// stop her, and both give the same notice.
TEST_F(Design, AFullWardrobeTakesNoMoreOfAPiece)
{
    arrive({.items = {{FirstStitch, 99}, {Thread, 9}, {Lace, 9}, {Canvas, 1}, {Poppy, 99}, {RoseDye, 9}}});
    ASSERT_TRUE(openAt(FirstStitch));
    tap("make_button", 0.3);
    EXPECT_TRUE(says("500556"));
    open(GameNumber::DyeingStudio, DyeingStudioItemCommand::create(Canvas, Poppy));
    ASSERT_TRUE(comesTo<PBase>(GameNumber::DyeingStudio));
    tap("dye_button", 0.3);
    EXPECT_TRUE(says("500556"));
    EXPECT_EQ(sent("/makeitem") + sent("/dye"), 0u);
}

// The recipe takes two of dress 320001 and one dye, so clothes she owns are used up as materials.
TEST_F(Design, ReadyRecipesComeFirstAndAPieceCanBeAMaterial)
{
    arrive({.items = {{Recipe + TwiceLoved, 1}, {Recipe + Gown, 1}, {FirstStitch, 1}, {320001, 2}, {SkyDye, 1}}});
    DesignStudio* studio = openAt(TwiceLoved);
    ASSERT_TRUE(studio);
    std::vector<int> order = studio->grid()->goods();
    // Only the front of the list matters. A shorter list would be filled with zeros and fail the
    // comparison.
    order.resize(3);
    EXPECT_THAT(order, ElementsAre(Recipe + TwiceLoved, Recipe + Gown, Recipe + FirstStitch));

    // First a refusal by the server: the two dresses must still be there, because materials are
    // taken only when the piece is made.
    refuseNext("/makeitem", 30);
    tap("make_button", 0.3);
    EXPECT_TRUE(says("400006"));
    EXPECT_EQ(count(320001), 2);
    expectCountsOnce(
        "/makeitem", [this] { player.tap("make_button"); }, [this] { player.tap("button_001"); });
    EXPECT_EQ(count(TwiceLoved), 1);
    EXPECT_EQ(count(320001), 0);
    expectBooksStayBalanced();
    // Its count is zero by now, so the album can't go by what she holds.
    EXPECT_TRUE(ItemDataManager::getInstance()->getDressById(320001)->isActivated) << "the album remembers it";
}

// No gold and no lace, so the piece can't be paid for. The free make takes one of the threads she
// has and nothing for what is missing.
TEST_F(Design, TheGuidesMakeIsFreeOnce)
{
    arrive({.items = {{Gold, 0}, {Thread, 3}}});
    DesignStudio* studio = openAt(FirstStitch);
    ASSERT_TRUE(studio);
    // The guide finds its buttons by text ids and category names. They must be the very nodes that
    // she taps, and the necklace lies under the tab for accessories.
    EXPECT_EQ(studio->getDesignDressBtn("1320019")->nodeInstance(), player.find(cell(Recipe + FirstStitch)));
    EXPECT_EQ(studio->getDesignCategoryBtn("necklace")->nodeInstance()->name(), "tab_access");
    expectCountsOnce("/makefreeitem", [studio] { studio->make(true); });
    EXPECT_EQ(count(FirstStitch), 1);
    EXPECT_EQ(count(Thread), 2);
    // There mustn't even be an entry for lace, as booking the missing material would leave one at
    // zero or below.
    onServer([](outside::Player& known) { EXPECT_FALSE(known.items.contains(Lace)); });
    closePopups();
    // The free make is used up. The server's refusal must leave the count at 1.
    studio->make(true);
    EXPECT_TRUE(says("400002"));
    EXPECT_EQ(count(FirstStitch), 1);
    expectBooksBalance();
}

TEST_F(Design, EventsCountTheRecipesThatTheyList)
{
    OwnTables tables;
    const auto event = [](const char* key, int type, int listed) {
        return ActivityTemplate{.Key = key,
                                .ActivityType = type,
                                .OpenType = 1,
                                .StartTime = 2030010100,
                                .OpenTime = 999,
                                .ItemId1 = listed,
                                .ItemNum1 = 1,
                                .TokenNum1 = 1};
    };
    // Events 1 and 2 list a recipe themselves, while event 3 lists its recipe through the award
    // table below. Making FirstStitch therefore counts for 1 and 3, and event 2, which lists the
    // boots, stays at 0.
    tables.set<ActivityTemplate>(
        {event("1", 23, Recipe + FirstStitch), event("2", 23, Recipe + Boots), event("3", 37, Gold)});
    tables.set<ActivityAwardTemplate>({{.Key = "1", .activityId = 3, .itemId = Recipe + FirstStitch, .itemNum = 1}});
    // The tables have to be in place before the game starts. The materials are enough for exactly
    // one piece.
    arrive({.items = {{Thread, 1}, {Lace, 1}}});
    ASSERT_TRUE(openAt(FirstStitch));
    tap("make_button");
    const ActivityData& progress = GameManager::getInstance()->activityData;
    EXPECT_EQ(progress.getActivitySelfPlane(1, Recipe + FirstStitch), 1);
    EXPECT_EQ(progress.getActivitySelfTotal(2), 0);
    EXPECT_EQ(progress.getActivitySelfPlane(3, Recipe + FirstStitch), 1);
}

// --- the design guide ---

TEST_F(Design, TheGuideLeadsFromTheDrawToTheFinishedOutfit)
{
    // The outfit has four pieces and she owns the hat, which is why the schedule begins at 1/4.
    arrive({.items = {{Recipe + Buns, 1},
                      {Recipe + Boots, 1},
                      {Hat, 1},
                      {Thread, 4},
                      {Lace, 1},
                      {RoseDye, 1},
                      {Pearls, 2},
                      {Gold, 5000}}});
    // One round of the guide: choose a piece, make it in the studio and come back. A failed ASSERT
    // ends only this round, not the test.
    const auto design = [this](int piece) {
        tap("piece_" + std::to_string(piece));
        tap("design_btn", 0);
        DesignStudio* studio = comesTo<DesignStudio>(GameNumber::DesignStudio);
        ASSERT_TRUE(studio);
        EXPECT_EQ(studio->getDisplayRecipeId(), Recipe + piece);
        tap("make_button");
        putAway();
        tap("back_button", 0);
        ASSERT_TRUE(comesTo<PBase>(GameNumber::DesignGuideScene));
    };
    ASSERT_TRUE(go("design_guide_button", GameNumber::DesignGuideScene));
    player.takePicture("guide-draw");
    tap("random_btn");
    EXPECT_EQ(player.read("recond_schedule_label"), "1/4");
    EXPECT_TRUE(showsIn("piece_312801", "exhibit_content_selected_bg"));
    EXPECT_TRUE(showsIn("piece_312801", "exhibit_content_dot"));
    player.takePicture("guide-outfit");
    tap("piece_392801");
    // The hat is already hers, so there is nothing to design and no material to list.
    EXPECT_FALSE(player.find("design_btn") || player.find("times01_layer"));
    design(FirstStitch);
    EXPECT_TRUE(showsIn("piece_320019", "exhibit_content_selected_bg"));
    EXPECT_TRUE(showsIn("piece_320019", "exhibit_content_finished_bg"));

    // Starts the game anew. The goal and the finished pieces must survive it, so the guide goes on
    // at 2/4.
    comeAgain();
    player.takePicture("guide-on-map");
    EXPECT_GT(
        player.find("design_guide_layer")->findByName("design_guide_bg")->userObjectAs<ProgressNode>()->percentage(),
        50);
    ASSERT_TRUE(go("design_guide_button", GameNumber::DesignGuideScene));
    EXPECT_EQ(player.read("recond_schedule_label"), "2/4");
    design(Buns);
    design(Boots);
    EXPECT_TRUE(says("911045"));
    player.takePicture("guide-finished");
    tap("button_001");
    EXPECT_TRUE(says("3027"));
    // With the last piece the goal is cleared, and no new draw is offered.
    EXPECT_FALSE(player.find("random_btn") || DesignGuide::getGoal());
    expectBooksStayBalanced();
}

TEST_F(Design, TheGuidePrefersOutfitsThatAreBegun)
{
    constexpr int GardenParty = 1001, ApprenticeDay = 2801; // she has four pieces of the one, and none of the other
    arrive();
    // A reference into the catalogue that all tests share, so the value has to be set back at the
    // end.
    int& canBeDrawn = ItemDataManager::getInstance()->getOutfitById(GardenParty)->random;
    canBeDrawn = 1;
    // Of 60 places in the draw, 0 to 49 belong to the outfit she has begun and 50 to 59 to the
    // other. The places 49 and 50 test the border between them.
    for (const auto& [place, outfitId] : {std::pair{0, GardenParty}, {49, GardenParty}, {50, ApprenticeDay}}) {
        // Takes the place of chance: it checks the total weight it is given and returns the place
        // to be drawn.
        const auto random = [drawn = place](int weights) {
            EXPECT_EQ(weights, 60);
            return drawn;
        };
        EXPECT_EQ(DesignGuide::randomOutfitId(random), outfitId);
    }
    canBeDrawn = 0;
}

TEST_F(Design, TheGuideComesBackToThePieceThatWasLookedAt)
{
    constexpr int GardenParty = 1001, StrawHat = 390001; // the fifth of its pieces, and four are in sight
    arrive();
    // The goal must be set before the scene opens, because the scene shows the pieces of the
    // current goal.
    DesignGuide::setGoal(GardenParty);
    open(GameNumber::DesignGuideScene, DesignGuideCommand::create(StrawHat));
    player.wait(1);
    // Without scrolling, the fifth piece would lie beyond the right edge.
    EXPECT_LT(Player::middleOf(player.find("piece_390001")).x, 768);
}

// The screen size goes through the constructor, because it must be known before the game starts.
class TallDesign : public Design {
protected:
    TallDesign() : Design({720, 1560}) {}
};
class WideDesign : public Design {
protected:
    WideDesign() : Design({1024, 1366}) {}
};

TEST_F(TallDesign, FitsTheScreen)
{
    arrive();
    // Gown has four materials, so the row of materials is well filled. The assertion covers only
    // the opening; the layout is kept as a picture.
    ASSERT_TRUE(openAt(Gown));
    player.takePicture("design-tall");
}

TEST_F(WideDesign, FitsTheScreen)
{
    arrive();
    ASSERT_TRUE(openAt(Gown));
    player.takePicture("design-wide");
}
