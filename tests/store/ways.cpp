/*
 * Follows an item from the places where she sees it to the ways of getting it, and back again.
 * Some tests ask ItemWay for its destination without touching the screen, and others compare the
 * catalogue's access maps with the shop and achievement tables. The rest tap through dialogs and
 * scenes, where a way either clears a level at once, changes the scene or leaves her where she is.
 * What she gains must then show in the scene she came from.
 */
#include "tests/store/Shopping.h"

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/ItemAccess.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/scene/store/ItemWay.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Shops.h"
#include "config/tables/Tasks.h"

using enum ItemBaseAccess;

class Ways : public Shopping {
protected:
    // A failed ASSERT leaves only this helper, so the calling test runs on and fails at its next
    // step.
    void openLevel(const std::string& button)
    {
        player.wait(1);
        tap(button);
        ASSERT_TRUE(player.waitFor("button_40001"));
    }
    // Needs an id that the catalogue knows, since the result is dereferenced at once.
    static ItemBase& item(int id) { return *ItemDataManager::getInstance()->getItemById(id); }
};

TEST_F(Ways, ALevelsDropLeadsToItsDetailsItsWaysAndAFastClear)
{
    arrive();
    openLevel("level_button_001");
    tap("reward001_layer");
    EXPECT_TRUE(player.sees("Petals in three layers. Bees have asked about it."));
    player.takePicture("store-detail");
    tap("button_40002");
    EXPECT_TRUE(showsIn("way_1", "access_clear_btn"));
    player.takePicture("store-ways");
    // Both counts are taken just before the clear, so that the differences below come from it
    // alone.
    const int stamina = count(ItemId::Stamina), dresses = count(320001);
    // Leaves a different search behind on purpose: the clear has to show the dress and not be
    // misled by the old material.
    GameManager::getInstance()->materialCollectTips = {1320019, 1002801, 3}; // what she looked for before
    tap("way_1", 3);
    EXPECT_TRUE(player.find("material_owned_label"));
    EXPECT_FALSE(player.find("item_access"));
    EXPECT_EQ(count(320001), dresses + 1);
    // Only that stamina was spent matters here, not how much the level costs.
    EXPECT_LT(count(ItemId::Stamina), stamina);
    player.takePicture("store-fast-clear");
    expectBooksStayBalanced();
}

// With levels up to 103 cleared, a way ends in one of four results: a level to clear at once, a
// scene, a tip that says why not, or nothing at all.
TEST_F(Ways, EachKindLeadsWhereItShould)
{
    arrive({.cleared = 103, .ranks = {{102, outside::S}}});
    const auto says = [](const char* id) { return TextHelper::translateEntryById(id); };
    // The defaults mean that this result doesn't occur. A row names only what it expects, and the
    // comparison below also proves that the other two results are absent.
    struct Case {
        ItemWay way;
        GameNumber scene = GameNumber::None;
        std::string tip;
        int cleared = 0;
    };
    for (const Case& one : std::vector<Case>{
             {.way = {320001, LevelReward1, 101}, .cleared = 101},
             {{400001, LevelReward3, 101}, GameNumber::ChapterMap}, // needs rank S, and she has A
             {.way = {480001, LevelReward1, 102}, .cleared = 102},
             {.way = {310006, LevelReward1, 201}, .tip = "Level 2-1 isn't open yet."},
             {.way = {353301, LevelReward1, 10101}, .tip = "Master level 1-1 isn't open yet."},
             {{20001, OneTimeReward, 104}, GameNumber::ChapterMap},
             {.way = {20001, OneTimeReward, 103}, .tip = "You've already had the present of level 1-3."},
             {.way = {20001, OneTimeReward, 302}, .tip = "The chapter of level 3-2 isn't open yet."},
             {.way = {1, ItemBaseAccess::Event, -1}, .tip = says("1319")},
             {.way = {1, ItemBaseAccess::Event, 987654}, .tip = says("2411")},
             {{1, GiftPackage, 987654}},
             {.way = {322406, GiftPackage, 102301}, .tip = says("1332")}, // only a limited task sells it
             {.way = {1, ItemWay::ComingSoon}, .tip = says("1312")},
             {{1, ItemWay::AnyLevel}, GameNumber::ChapterMap},
             {{1, Lottery3, 1}, GameNumber::Lottery},
         }) {
        // All rows fail on the same line, so the trace tells which kind and value it was.
        SCOPED_TRACE(testing::Message() << static_cast<int>(one.way.kind) << ' ' << one.way.value);
        const ItemWay::Destination to = one.way.destination();
        // For example, LevelReward1 of level 101 gives levelToClear 101 with no scene and no tip,
        // while LevelReward3 of the same level gives only the map.
        EXPECT_EQ(std::tie(to.scene, to.tip, to.levelToClear), std::tie(one.scene, one.tip, one.cleared));
    }

    // An item made up for the test, with three ways whose ids are not in the catalogue. One of
    // them is still shown, under a general text.
    ItemBase lost;
    lost.accessMap = {{Recipe, {1987654}}, {ItemBaseAccess::Outfit, {987654}}, {RandomBox, {69999}}};
    const std::vector<ItemWay> ways = ItemWay::of(lost);
    // Has to stop the test on failure, because the next line reads the first element.
    ASSERT_EQ(ways.size(), 1u) << "what the catalogue doesn't know is left out";
    EXPECT_EQ(ways[0].getNameText(), says("1318"));
    constexpr int SunsetCoat = 352901;
    EXPECT_EQ(ItemWay::of(item(SunsetCoat)).size(), 1u) << "two events give it, neither of which runs";
}

// The same way gives a tip in the table above, where only 103 is cleared. Here it leads to the map
// and not to a fast clear, since she hasn't won that level yet.
TEST_F(Ways, TheFirstMasterLevelIsOpenBeforeSheHasPlayedIt)
{
    arrive({.cleared = 304});
    // The extra parentheses are needed: the macro would otherwise split its arguments at the
    // commas inside the braces.
    EXPECT_EQ((ItemWay{353301, ItemBaseAccess::LevelReward1, 10101}.destination().scene), GameNumber::ChapterMap);
}

TEST_F(Ways, EveryGoodNamesItsShop)
{
    arrive();
    for (const auto& row : FashionshopTemplate::all())
        EXPECT_TRUE(item(row.id()).accessMap.contains(DressShop)) << row.Key;
    // These rows name their item in a column of its own, while in the other two tables the row's
    // id is the item.
    for (const auto& row : MysteryshopTemplate::all())
        EXPECT_TRUE(item(row.itemID).accessMap.contains(MysteryShop)) << row.Key;
    for (const auto& row : TokenshopTemplate::all()) {
        // There are several token shops, told apart by the money they take. The cast holds only as
        // long as the store types and the access kinds share their numbers.
        const auto shop = static_cast<ItemBaseAccess>(ShopConfigHelper::MoneyIdToDressStoreType(row.moneytype));
        EXPECT_TRUE(item(row.id()).accessMap.contains(shop)) << row.Key;
    }
}

TEST_F(Ways, WhatAnAchievementGivesNamesIt)
{
    arrive();
    for (const auto& row : AchievementTemplate::all()) {
        // Special items and materials are passed over, so the rule is checked only for the other
        // rewards.
        if (isSpecialItem(row.RewardId) || isMaterial(row.RewardId)) continue;
        EXPECT_TRUE(item(row.RewardId).accessMap.contains(ItemBaseAccess::Achievement)) << row.RewardId;
    }
}

TEST_F(Ways, ALockedWayLeavesTheDialogUsable)
{
    arrive({.cleared = 102});
    int chosen = 0;
    // The callback counts choices. It is called even for a way that turns out to be locked, which
    // is why 1 is expected below.
    PBase::getInstance()->showItemAccess(Gown, 2999, 2, {}, [&](ItemBase*, ItemBaseAccess) { ++chosen; });
    player.wait(1);
    tap("way_1");
    EXPECT_EQ(shown(), GameNumber::ChapterMap);
    // Searched for by name after the tap, which proves that the refusal didn't close the dialog.
    auto* dialog = dynamic_cast<ItemAccess*>(player.find("item_access"));
    ASSERT_TRUE(dialog);
    EXPECT_EQ(chosen, 1);

    // The open dialog is given other items from here on, so its ways must be built anew each time.
    dialog->reloadContent(320001, {});
    EXPECT_TRUE(dialog->getAccessBtn("23")) << "all levels are one kind";
    dialog->reloadContent(Lilac, {});
    tap("way_1", 0);
    ASSERT_TRUE(reaches(GameNumber::DressStore));
    // The shop opens with the item she came for already chosen.
    EXPECT_TRUE(showsIn(good(Lilac), "item_buy_mask"));
}

// Only one of the two dialogs is on screen at a time: opening the ways removes the suggestion, and
// closing them brings it back.
TEST_F(Ways, ASuggestionStepsAsideForItsWaysAndComesBack)
{
    arrive({.cleared = 103});
    openLevel("level_button_004");
    tap("suggestion_tips_button");
    tap("suggestion_350001");
    EXPECT_TRUE(player.find("item_access"));
    EXPECT_FALSE(player.find("suggestion_350001"));
    // A tap in the corner, outside the dialog, closes it.
    player.tap(Vec2{10, 10});
    player.wait(1.5);
    tap("suggestion_350001");
    tap("way_1", 0);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    EXPECT_TRUE(player.waitFor("button_40001")) << "the level that drops it";
}

TEST_F(Ways, WhatALevelBroughtForTheRoomCanBeWornThereAtOnce)
{
    arrive({.cleared = 303});
    ASSERT_TRUE(
        open(GameNumber::Room, RoomCommand::create({.taskId = 301, .clothesSet = ClothesSet::getDefaultSet()})));
    player.wait(1);
    tap("suggestion_tips_button");
    // The button to wear it must be missing at first, or its tap further down would prove nothing
    // about the clear.
    EXPECT_FALSE(player.find("wear_350001"));
    tap("suggestion_350001");
    tap("way_1");
    player.wait(2);
    tap("title_close");
    player.wait(1);
    tap("wear_350001");
    tap("title_close");
    // The room is still the running scene, as the fast clear took place on top of it.
    auto* room = dynamic_cast<RoomBase*>(PBase::getInstance());
    // Outfit and menu are checked separately, because wearing the piece doesn't yet put it into
    // the list.
    EXPECT_TRUE(room->getRoomModel()->outfit().isItemInClothesSetByItemId(350001));
    EXPECT_TRUE(room->getRoomMenu()->getMenuItem(350001)) << "its category was empty before";
}

TEST_F(Ways, APieceIsSeenToBeHersWhereverSheLookedForIt)
{
    constexpr int Ponytail = 310006, HarbourWalk = 1002;
    arrive({.cleared = 303});
    // Takes a way that clears a level, waits for the result and closes it, which uncovers the
    // scene below.
    const auto playFor = [this](const char* way) {
        tap(way);
        player.wait(2);
        tap("title_close");
    };
    DressItem* ponytail = ItemDataManager::getInstance()->getDressById(Ponytail);
    ASSERT_TRUE(open(GameNumber::ClosetDetail, ClosetDetailCommand::create(ponytail, std::vector{ponytail})));
    EXPECT_TRUE(player.find("locked"));
    tap("get_button");
    playFor("way_1");
    // The scene wasn't opened again, so it must have noticed the new piece by itself.
    EXPECT_FALSE(player.find("locked"));

    OutfitBase* outfit = ItemDataManager::getInstance()->getOutfitById(HarbourWalk);
    ASSERT_TRUE(open(GameNumber::OutfitDetail, OutfitDetailCommand::create(outfit, std::vector{outfit})));
    player.wait(1);
    // Read before the clear and compared as text afterwards: the test asks for a change, not for a
    // certain number.
    const std::string collected = player.read("outfit_collection_label");
    tap("piece_390002");
    playFor("way_2");
    EXPECT_NE(player.read("outfit_collection_label"), collected);
}

TEST_F(Ways, AfterAWeakResultTheSuggestionsComeBackToo)
{
    arrive({.cleared = 101});
    LevelResultRecord result{.levelId = 101, .outfit = ClothesSet::getDefaultSet()};
    result.score.rank = ScoreRank::C;
    ASSERT_TRUE(
        open(GameNumber::RatingNewScene, RatingNewCommand::create(std::make_shared<LevelResultRecord>(result))));
    // Taps carry her through the steps of the result until the suggestion appears. The limit of 20
    // ends the test when it never does.
    for (int taps = 0; taps < 20 && !player.find("suggestion_320007"); ++taps) {
        player.tap(Vec2{10, 10});
        player.wait(1.5);
    }
    EXPECT_TRUE(showsIn("suggestion_320007", "get_now_farme")) << "also on what she has";
    tap("suggestion_320007");
    EXPECT_TRUE(player.find("item_access"));
    player.tap(Vec2{10, 10});
    player.wait(1.5);
    EXPECT_TRUE(player.find("suggestion_320007"));
}

TEST_F(Ways, DetailsShowWhatSuitsTheItem)
{
    arrive();
    struct Case {
        int item, count;
        RibbonType ribbon;
        ButtonType button;
        std::vector<std::string> seen, unseen;
    };
    // One dialog serves all cases, so anything left over from the case before would be seen.
    // "Share", for example, is shown in the first and must be gone in the second, and "For you!"
    // has to vanish between the last two.
    ItemDetail* detail = ItemDetail::create(PBase::getInstance(), Gown, 1, RibbonType::None, ButtonType::None);
    detail->showByPoint(PBase::getInstance(), 2999, {100, 100});
    player.wait(1.5);
    for (const Case& one : std::vector<Case>{
             {Gown, 1, RibbonType::Rarity, ButtonType::Share, {"Very rare", "Share", "+5", "Silk"}, {" x1", "Where?"}},
             {Lilac, 2, {}, {}, {"Rare", " x2"}, {"Share"}},
             {ItemId::Gold, 1, RibbonType::Reward, ButtonType::Get, {"For you!", " x1"}, {"Where?", "Silk"}},
             {310002, 1, RibbonType::Rarity, {}, {"Where?"}, {"For you!", "Rare"}},
         }) {
        detail->reload(one.item, one.count, one.ribbon, one.button);
        for (const std::string& text : one.seen) EXPECT_TRUE(player.sees(text)) << one.item << ' ' << text;
        for (const std::string& text : one.unseen) EXPECT_FALSE(player.sees(text)) << one.item << ' ' << text;
    }

    // The old dialog has to go first, so that the search for item_detail can only find the new
    // one.
    closePopups();
    PBase::getInstance()->showItemDetail(Gown, 1, 2999, 2, RibbonType::Purchase, ButtonType::Share);
    player.wait(1);
    detail = dynamic_cast<ItemDetail*>(player.find("item_detail"));
    ASSERT_TRUE(detail);
    player.takePicture("store-detail-rare");
    tap("share_button", 2);
    player.takePicture("store-detail-shared");
    // Sharing happens outside the game, so the test reports its end itself.
    PBase::getInstance()->onSharePhotoComplete();
    player.wait(1);
    EXPECT_EQ(detail->need<Node>("share_bonus_label")->userObjectAs<Label>()->text(), "+200") << "for the second share";
    expectBooksBalance();
}
