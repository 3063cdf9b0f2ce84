/*
 * Plays through saving whole outfits in boxes, buying more boxes and naming them, then puts the
 * server's rules to it directly. The screen tests dress her first, because the boxes open only for
 * a whole outfit, and then compare what she sees with customOutfitMap on the client. The last test
 * skips the screens and sends requests from second accounts, checking the result codes and the
 * diamonds left.
 */
#include "tests/wardrobe/Dressing.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "tests/support/Wire.h"

#include <algorithm>

class Boxes : public Dressing {
protected:
    // Keys count from 0, while the names shown and the server's positions count from 1: key 9 is
    // "Outfit 10" and position 10. A new account already has the box with key 0.
    static auto& boxes() { return ItemDataManager::getInstance()->customOutfitMap; }
    void openBoxesWith(int dress)
    {
        wearDress(dress);
        tap("custom_outfit_button");
    }
    // Needs the boxes to be open and leaves them open, so calls can follow one another. The second
    // tap confirms the purchase.
    void buyBox()
    {
        tap("box_for_sale");
        tap("button_002");
    }
};

TEST_F(Boxes, SheFillsOverwritesAndNamesABox)
{
    // Ten of these characters take two bytes in UTF-8, so the name is 30 bytes long. A limit of 20
    // counted in bytes would refuse it.
    const std::string name = "\"Été\" \\ <b>çççççççç!"; // 20 characters
    arrive({.items = {{ItemId::Diamonds, 99}}});
    enterRoom();
    tap("custom_outfit_button");
    EXPECT_TRUE(player.sees("Put on a whole outfit first."));
    openBoxesWith(Pinafore);
    // With 99 diamonds she is one short of the price, so another popup than the offer comes up and
    // has to be closed before she can save.
    tap("box_for_sale");
    EXPECT_FALSE(player.sees("Buy another outfit box"));
    tap("title_close");
    tap("button_40062");
    EXPECT_EQ(std::ranges::count(boxes().at(0).itemIds, Pinafore), 1);

    openBoxesWith(OtherDress);
    tap("popup_editname_layer");
    player.takePicture("boxes-rename");
    // The popup stays open after a refusal, so the next text goes in without tapping the name
    // again.
    enter("");
    EXPECT_TRUE(player.sees("Every outfit deserves a name."));
    enter("Moron");
    EXPECT_TRUE(player.sees("That name can't be used."));
    EXPECT_EQ(boxes().at(0).name, "Outfit 01");
    enter(name);
    EXPECT_EQ(player.read("popup_editname_name_label"), name);
    tap("button_40062");
    EXPECT_EQ(std::ranges::count(boxes().at(0).itemIds, OtherDress), 0) << "she is asked first";
    tap("button_002");

    expectBooksStayBalanced();
    EXPECT_EQ(boxes().size(), 1u);
    EXPECT_EQ(boxes().at(0).name, name);
    EXPECT_EQ(std::ranges::count(boxes().at(0).itemIds, OtherDress), 1);
}

TEST_F(Boxes, SheBuysUpToTheTenthAndPaysEachOnce)
{
    arrive({.items = {{ItemId::Diamonds, 900}}});
    enterRoom();
    openBoxesWith(Pinafore);
    expectCountsOnce("/addboxcustomsuits", [this] { buyBox(); });
    // Together with the purchase above these are nine, for boxes 2 to 10, and 900 diamonds come
    // down to exactly 0.
    for (int box = 3; box <= 10; ++box) buyBox();
    EXPECT_FALSE(player.find("box_for_sale"));
    EXPECT_EQ(count(ItemId::Diamonds), 0);
    tap("box_9");
    EXPECT_EQ(player.read("popup_editname_name_label"), "Outfit 10");
    tap("button_40062");
    expectBooksStayBalanced();
    EXPECT_EQ(boxes().size(), 10u);
    EXPECT_FALSE(boxes().at(9).itemIds.empty());
}

TEST_F(Boxes, OfTwoBoxesWithOneOutfitSheRenamesThatWhichSheTapped)
{
    arrive();
    enterRoom();
    openBoxesWith(Pinafore);
    tap("button_40062");
    tap("custom_outfit_button");
    buyBox();
    tap("box_1");
    player.wait(3);
    player.takePicture("boxes");
    tap("popup_help_button");
    player.takePicture("boxes-help");
    player.pressBack();
    player.wait(0.7);
    tap("button_40062");
    tap("clear_button");

    // The number is the key of the box. Both boxes hold the same clothes, so finding the worn box
    // by its contents could rename key 0 instead of key 1.
    pick("outfit_button", 1);
    EXPECT_EQ(worn().getItem(DressType::Dress), Pinafore);
    tap("outfitname_layer");
    enter("Picnic");
    EXPECT_EQ(std::ranges::count(player.texts(), "Picnic"), 2) << "above her and in the list";
    player.takePicture("boxes-worn");
    // Picking the box she wears takes the outfit off again, and the name above her goes with it.
    pick("outfit_button", 1);
    EXPECT_FALSE(worn().checkIsDressClothes());
    EXPECT_FALSE(player.find("outfitname_layer"));
    expectBooksStayBalanced();
    EXPECT_EQ(boxes().at(0).name, "Outfit 01");
    EXPECT_EQ(boxes().at(1).name, "Picnic");
}

TEST_F(Boxes, WithoutAnyBoxNothingIsSavedOrRenamed)
{
    arrive();
    ItemDataManager::getInstance()->customOutfitMap.clear();
    enterRoom();
    openBoxesWith(Pinafore);
    tap("popup_editname_layer");
    EXPECT_FALSE(player.find("nickname_input_label"));
    tap("button_40062");
    EXPECT_TRUE(player.find("box_for_sale"));
}

TEST_F(Boxes, TheServerKeepsItsRules)
{
    arrive();
    wire::Player& other = secondAccount({.items = {{ItemId::Diamonds, 999}}});
    const std::string look = R"("skin":1,"makeup_type":1,"hair_type":1,"dress_type":1,)";
    const auto buy = [&](int position) {
        return other.ask("/addboxcustomsuits", R"("diamond":1,"stamina":30,"position":)" + std::to_string(position));
    };
    // The rows run in order on one account and before any purchase, because position 2 must not
    // exist yet. She lacks background 2000002 and dress 320001, and 320007 is a dress, so it is
    // refused as a background and as hair.
    const std::tuple<const char*, std::string, int> cases[] = {
        {"/setbgimage", look + R"("bg":2000001,"Hair":310001,"Dress":320000)", 0},
        {"/setbgimage", look + R"("bg":2000002,"Dress":320007)", 9},
        {"/setbgimage", look + R"("bg":320007,"Dress":320007)", 9},
        {"/setbgimage", look + R"("bg":2000001,"Dress":320001)", 9},
        {"/setbgimage", look + R"("bg":2000001,"Hair":320007)", 9},
        {"/setbgimage", R"("skin":4,"makeup_type":1,"hair_type":1,"dress_type":1,"bg":2000001)", 9},
        {"/setgreeting", R"("greeting":"")", 0},
        {"/setgreeting", R"("greeting":")" + std::string(35, 'a') + '"', 1},
        {"/savecustomsuits", R"("position":2,"items":[320007])", 3},
        {"/savecustomsuits", R"("position":1,"items":[320007,320001])", 9},
        {"/savecustomsuits", R"("position":1,"items":[10001])", 9},
        {"/modifynamecustomsuits", R"("position":2,"name":"Mine")", 9},
        {"/modifynamecustomsuits", R"("position":1,"name":"")", 2},
        {"/modifynamecustomsuits", R"("position":1,"name":")" + std::string(21, 'a') + '"', 2},
    };
    for (const auto& [path, members, rt] : cases) EXPECT_EQ(other.ask(path, members), rt) << path << members;

    // Boxes are sold in order: position 3 is refused while 2 is missing, and 11 lies past the
    // last.
    EXPECT_EQ(buy(3), 1);
    for (int position = 2; position <= 10; ++position) EXPECT_EQ(buy(position), 0);
    // Nine boxes at 100 take 999 down to the 99 found in the save below, so this 100 isn't her
    // balance.
    EXPECT_EQ(other.number("/diamond"), 100);
    EXPECT_EQ(buy(11), 2);
    ASSERT_EQ(other.ask("/getsave"), 0);
    EXPECT_EQ(other.number("/save/summary/diamond"), 99);
    wire::Player& poor = secondAccount({.items = {{ItemId::Diamonds, 99}}});
    EXPECT_EQ(poor.ask("/addboxcustomsuits", R"("diamond":1,"stamina":30,"position":2)"), 5);
}
