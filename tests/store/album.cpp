/*
 * Plays through the album of outfits: its pages, the view of one outfit, the rewards for complete
 * ones and the ways that lead there. Tests set up what the player owns with arrive, open a scene,
 * tap buttons by name and compare labels, item counts and requests sent. Several leave the scene
 * and return, since page and outfit have to survive that.
 */
#include "tests/store/Shopping.h"

#include "Classes/game/scene/map/ChapterTaskDialog.h"

class Album : public Shopping {
protected:
    static constexpr int LilacHat = 392203;

    // She has all of Garden Party and of Lilac Afternoon.
    void arriveWithTwoOutfits()
    {
        arrive({.items = {{320001, 1}, {360001, 1}, {Lilac, 1}, {400002, 1}, {380004, 1}, {430001, 1}}});
        ASSERT_TRUE(go("outfit_button", GameNumber::OutfitPortal));
    }
    void openOutfit(int id)
    {
        // Taps without a wait, because reaches waits for the scene itself. The pause afterwards
        // lets the new scene settle before anything in it is tapped.
        tapIn("outfit_" + std::to_string(id), "outfit_entry_back", 0);
        ASSERT_TRUE(reaches(GameNumber::OutfitDetail));
        player.wait(1);
    }
};

TEST_F(Album, ItOpensOnAWaitingRewardAndPaysItOnce)
{
    arriveWithTwoOutfits();
    EXPECT_EQ(player.read("summary_bar_label"), "1/5");
    EXPECT_EQ(player.read("summary_percent_label"), "20%");
    player.takePicture("album");
    const int diamonds = count(ItemId::Diamonds);
    tap("claim_1002");
    EXPECT_EQ(sent("/getsuitreward"), 0u) << "that one isn't complete";
    expectCountsOnce("/getsuitreward", [this] { tap("claim_1001"); });
    closePopups();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 10);
    EXPECT_FALSE(player.find("claim_1001"));
    // The mark on a page goes once nothing waits there. Page 2 keeps its own, as outfit 2201 is
    // still to be claimed.
    EXPECT_FALSE(showsIn("page_1", "outfit_page_count_bg"));
    EXPECT_TRUE(showsIn("page_2", "outfit_page_count_bg"));

    tap("page_2", 1.5);
    EXPECT_TRUE(player.sees("Lilac Straw Hat"));
    player.takePicture("album-shop-windows");
    openOutfit(2201);
    // A refused claim must change nothing: the button stays and the server hasn't given the hat.
    // The same button then works at the second tap.
    refuseNext("/getsuitreward", 9);
    tap("claim_button");
    EXPECT_TRUE(player.find("claim_button"));
    onServer([](outside::Player& known) { EXPECT_FALSE(known.owns(LilacHat)); });
    tap("claim_button");
    closePopups();
    EXPECT_EQ(count(LilacHat), 1);
    EXPECT_FALSE(player.find("claim_button"));
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::OutfitPortal));
    // The way back from an outfit leads to the page it was opened from, not to the first one.
    EXPECT_EQ(player.read("summary_icon_label"), "Shop Windows");
    expectBooksStayBalanced();
}

TEST_F(Album, WhoComesBackFromTheStoreFindsTheSamePage)
{
    arriveWithTwoOutfits();
    tap("page_2", 1.5);
    tap("diamond_add", 0);
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    player.wait(1);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::OutfitPortal));
    EXPECT_EQ(player.read("summary_icon_label"), "Shop Windows");
}

TEST_F(Album, AnOutfitShowsItsColoursItsNeighboursAndItsPieces)
{
    arriveWithTwoOutfits();
    openOutfit(1001);
    EXPECT_EQ(player.read("outfit_collection_label"), "6/6");
    player.takePicture("album-outfit");
    // The colour is an outfit with a count of its own: 3 of 6 pieces against 6 of 6 before, so it
    // has no reward to claim.
    tap("color_2211");
    EXPECT_EQ(player.read("outfit_name_label"), "Lilac Garden Party");
    EXPECT_EQ(player.read("outfit_collection_label"), "3/6");
    EXPECT_FALSE(player.find("claim_button"));
    player.takePicture("album-outfit-dyed");

    tap("magnify_icon", 1);
    player.takePicture("album-outfit-alone");
    tap("next_button", 1.2);
    EXPECT_EQ(player.read("outfit_name_label"), "Lilac Garden Party") << "that tap only brought the panels back";
    // Hides the panels once more. The back key then only brings them back, as the tap on next did,
    // and the scene stays.
    tap("magnify_icon", 1);
    player.pressBack();
    player.wait(1.2);
    EXPECT_EQ(shown(), GameNumber::OutfitDetail);

    tap("next_button");
    // Kept for the comparison after the visit to the store, so the test doesn't depend on which
    // outfit comes next.
    const std::string next = player.read("outfit_name_label");
    EXPECT_FALSE(player.find("color_2211"));
    player.drag(Vec2{300, 600}, {100, 600}, 0.2);
    player.wait(0.5);
    EXPECT_EQ(player.read("outfit_name_label"), "Garden Party");
    tap("next_button");

    // She comes back to the outfit that she had turned to.
    ASSERT_TRUE(open(GameNumber::DressStore));
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::OutfitDetail));
    player.wait(1);
    EXPECT_EQ(player.read("outfit_name_label"), next);
    tap("prev_button");
    tap("piece_320001");
    EXPECT_TRUE(player.sees("Level 1-1"));
}

TEST_F(Album, AnOutfitThatALateAnswerCompletesPaysAtOnce)
{
    constexpr int BootsPattern = 1382801;
    arrive({.items = {{320001, 1},
                      {360001, 1},
                      {312801, 1},
                      {320019, 1},
                      {392801, 1},
                      {BootsPattern, 1},
                      {1002803, 2},
                      {1002801, 1}}});
    ASSERT_TRUE(open(GameNumber::DesignStudio));
    tap("tab_shoes");
    tap("goods_" + std::to_string(BootsPattern));
    // The server makes the boots but the game doesn't learn of it, so the album still counts one
    // complete outfit when it opens.
    loseNextReply("/makeitem");
    tap("make_button", 2);
    backToMap();
    ASSERT_TRUE(go("outfit_button", GameNumber::OutfitPortal));
    EXPECT_EQ(player.read("summary_bar_label"), "1/5");
    player.wait(1);
    tap("claim_1001", 3); // nobody can say yet what became of the boots
    tap("claim_1001", 3);
    closePopups();
    // The claims also settled the open question about the boots. They complete outfit 2801, and
    // the count goes from 1 to 2 without leaving the album.
    EXPECT_EQ(player.read("summary_bar_label"), "2/5");
    const int diamonds = count(ItemId::Diamonds);
    // Turns the pages to outfit 2801. Diamonds were counted after the first reward, so the 20
    // below belong to this one alone.
    for (int i = 0; i < 3; ++i) player.drag(Vec2{600, 550}, {100, 550}, 0.3);
    player.wait(1);
    tap("claim_2801");
    closePopups();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 20);
}

TEST_F(Album, AnUnknownOutfitOpensTheFirstPage)
{
    arrive();
    ASSERT_TRUE(open(GameNumber::OutfitPortal, OutfitPortalCommand::create(987654)));
    EXPECT_EQ(player.read("summary_icon_label"), "Ribbon Lane");
    // Nothing is expected afterwards: the test passes if the scene gets through news of an outfit
    // it doesn't know.
    PBase::getInstance()->onOutfitCountChanged(987654);
}

TEST_F(Album, NoticesAndChapterGoalsLeadHere)
{
    arrive({.cleared = 204});
    // Ends on the map each time, so every notice or goal starts from the same place.
    const auto follow = [this](const char* button, GameNumber scene, const char* text) {
        player.wait(1);
        tap(button, 0);
        ASSERT_TRUE(reaches(scene));
        EXPECT_TRUE(player.seesSoon(text, 2));
        backToMap();
    };
    PBase::getInstance()->showCongratNoticeDialog({{CongratNoticeType::Outfit, 2202}}, 0);
    follow("button_40021", GameNumber::OutfitPortal, "Mint Holiday");
    openChapterTaskDialog(PBase::getInstance(), 2);
    follow("go_40037", GameNumber::DressStore, "Boutique");
    openChapterTaskDialog(PBase::getInstance(), 3);
    follow("go_40038", GameNumber::OutfitDetail, "Snow Queen");
}
