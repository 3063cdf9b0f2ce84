/*
 * Goes through the closet, the page of a single piece and the bag, and checks that lists, marks
 * and counts follow what she owns. The tests read the ids from the grid on screen and use them to
 * find entries and to predict the names on the detail page. Some change a count in ItemDataManager
 * and send the refresh event themselves, in place of a purchase. The last suite repeats a short
 * walk on a wide and a tall screen, for pictures.
 */
#include "tests/wardrobe/Dressing.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/wardrobe/ItemGrid.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/core/Events.h"

class Closet : public Dressing {
protected:
    using Dressing::Dressing;

    static std::string entry(int itemId) { return "entry_" + std::to_string(itemId); }
    static std::string nameOf(int itemId) { return ItemDataManager::getInstance()->getItemById(itemId)->name; }

    void enterCloset() { go("closet_button", GameNumber::Cloakroom); }
    // Closet and bag have differently named scroll areas, and one of them must be on screen. The
    // grid is looked up at each call, because changing scenes can replace it. The cast throws if
    // the first child isn't an ItemGrid.
    ItemGrid& grid()
    {
        Node* area = player.find("closet_scroll_rect");
        if (!area) area = player.find("knapsack_scroll_rect");
        return dynamic_cast<ItemGrid&>(*area->children().front());
    }
    // An entry can exist and still be scrolled out, so finding it isn't enough. Its middle is
    // turned into the grid's coordinates, those of the view rectangle, so a row cut at the edge
    // counts once its middle shows.
    bool isInView(int itemId)
    {
        const Node* shown = player.find(entry(itemId));
        return shown && grid().getViewRect().contains(grid().toNode(Player::middleOf(shown)));
    }
};

TEST_F(Closet, SheLooksThroughHerDressesAndComesBackToTheLastOne)
{
    arrive();
    enterCloset();
    tap("dress_entry_layer");
    const std::vector<int> dresses = grid().itemIds();
    ASSERT_GT(dresses.size(), 12u);
    // Compared as a set, since the order of her two dresses between themselves doesn't matter
    // here.
    EXPECT_EQ(std::set(dresses.begin(), dresses.begin() + 2), (std::set{Pinafore, OtherDress})) << "hers come first";
    EXPECT_EQ(player.read("category_summary_owned"), "2");
    // Two owned make 2 * 100 / size, rounded down: of 30 dresses that would be 200 / 30 = "6%".
    EXPECT_EQ(player.read("category_summary_percent"), std::to_string(200 / dresses.size()) + "%");
    player.takePicture("closet");

    player.tap(player.find(entry(dresses[2]))->findByName("get_button"));
    player.wait(1);
    EXPECT_EQ(shown(), GameNumber::Cloakroom);
    EXPECT_EQ(std::ranges::count(player.texts(), nameOf(dresses[2])), 2) << "where to get it";
    closePopups();
    // The count changes without a purchase, so the event has to be sent by hand for the summary to
    // go from 2 to 3.
    ItemDataManager::getInstance()->changeItemCount(dresses[2], 1);
    engine::Events::get().dispatch("EVENT_FASTTASKCLEAR");
    EXPECT_EQ(player.read("category_summary_owned"), "3");

    go(entry(dresses[0]), GameNumber::ClosetDetail);
    EXPECT_FALSE(player.find("locked"));
    player.takePicture("closet-piece");
    tap("detail_switch_layer");
    tap("next_button");
    EXPECT_EQ(player.read("name_label"), nameOf(dresses[1]));
    // A drag to the right turns to the next piece, like the button, and one to the left turns
    // back.
    player.drag("item_glow", {270, 0}, 0.2);
    EXPECT_EQ(player.read("name_label"), nameOf(dresses[2]));
    // Mostly upward, so it must not turn the page. The three drags after it then lead from 2 to 1,
    // to 0 and round to the last piece. Had this one turned a page, they would end elsewhere.
    player.drag("item_glow", {30, 350}, 0.2);
    for (int i = 0; i < 3; ++i) player.drag("item_glow", {-270, 0}, 0.2);
    EXPECT_EQ(player.read("name_label"), nameOf(dresses.back()));
    EXPECT_TRUE(player.find("locked") && player.find("status_layer"));

    ASSERT_TRUE(open(GameNumber::DressStore));
    go("back_button", GameNumber::ClosetDetail);
    EXPECT_EQ(player.read("name_label"), nameOf(dresses.back()));
    go("back_button", GameNumber::Cloakroom);
    EXPECT_TRUE(isInView(dresses.back()));
    EXPECT_FALSE(player.find(entry(dresses[0]))) << "the rows before it aren't filled";
    tap("category_summary_layer"); // a row is scrolled out below it
    // If the tap had reached the hidden row behind the summary, the page of a piece would be open
    // now.
    EXPECT_EQ(shown(), GameNumber::Cloakroom);
    // Forty drags at most, so a list that doesn't move fails the checks below instead of looping
    // forever.
    for (int i = 0; i < 40 && !isInView(dresses[0]); ++i) player.drag("closet_scroll_rect", {0, -500}, 0.3);
    player.wait(2);
    const float rows =
        player.find("closet_scroll_rect")->contentSize().height / player.find(entry(dresses[0]))->contentSize().height;
    // Two entries stand in a row and only whole rows count: a height of 3.6 rows gives 3, so the
    // first 6 dresses must be in view.
    for (int i = 0; i < 2 * static_cast<int>(rows); ++i) EXPECT_TRUE(isInView(dresses[i])) << i;
    tap("closet_tab_layer");
    EXPECT_EQ(player.read("category_summary_label"), "Hair");
}

TEST_F(Closet, APieceShowsItsMarks)
{
    arrive();
    const std::pair<int, std::vector<const char*>> pieces[] = {
        {350002, {"Wool", "Fur", "Winter", "Made for staircases"}}, {392801, {}}, {310004, {}}, {310001, {"Owned: 1"}}};
    for (const auto& [itemId, words] : pieces) {
        DressItem* piece = ItemDataManager::getInstance()->getDressById(itemId);
        // The list handed over holds this piece alone, which is why there is no next button.
        ASSERT_TRUE(open(GameNumber::ClosetDetail, ClosetDetailCommand::create(piece, std::vector{piece})));
        tap("detail_switch_layer");
        for (const char* word : words) EXPECT_TRUE(player.sees(word)) << word;
        EXPECT_FALSE(player.find("next_button"));
        EXPECT_EQ(player.find("item_event") != nullptr, itemId == 392801);
        EXPECT_EQ(player.find("get_button") == nullptr, itemId == 310001);
        player.takePicture("closet-piece-" + std::to_string(itemId));
        backToMap();
    }

    DressItem* plain = ItemDataManager::getInstance()->getDressById(Pinafore);
    // Cuts the piece down to its first style. The record belongs to ItemDataManager and isn't a
    // copy, so the old list is kept to be put back below.
    const auto styles = std::exchange(plain->paras, {plain->paras.front()});
    ASSERT_TRUE(open(GameNumber::ClosetDetail, ClosetDetailCommand::create(plain, std::vector{plain})));
    tap("detail_switch_layer");
    EXPECT_TRUE(player.find("status_rank1"));
    EXPECT_FALSE(player.find("status_param2") || player.find("status_rank2"));
    plain->paras = styles;
}

TEST_F(Closet, TheBagHoldsCouponsMaterialsAndRecipes)
{
    constexpr int Expired = 72701, Open = 72702, Early = 72703, Thimble = 50108, Thread = 1002801, Dye = 1102801;
    constexpr int Recipe = 1320019;
    arrive({.items = {{Expired, 1}, {Open, 1}, {Early, 1}, {Thimble, 2}, {Thread, 12}, {Dye, 3}, {Recipe, 1}}});
    enterCloset();
    tap("knapsack_tab_layer");
    // The expired coupon is left out, and the recipe waits under its own entry further down.
    EXPECT_EQ(grid().itemIds(), (std::vector{Open, Early, Thimble, Thread, Dye}));
    player.takePicture("bag");
    const std::string left = player.read("knapsack_entry_time_label");
    passTime(86400);
    // The label has to catch up by itself while the bag stays open.
    player.wait(1.1);
    EXPECT_NE(player.read("knapsack_entry_time_label"), left);
    ItemDataManager::getInstance()->changeItemCount(Thread, 1);
    engine::Events::get().dispatch("EVENT_FASTTASKCLEAR");
    EXPECT_TRUE(player.sees("x13"));

    tap(entry(Open));
    EXPECT_FALSE(player.find("get_button"));
    player.takePicture("bag-coupon");
    tap("title_close");
    tap(entry(Thread));
    EXPECT_EQ(player.read("got_label"), "Owned: 13");
    player.takePicture("bag-material");
    // This leads from the material's popup to another one, so the owned count is gone.
    tap("get_button");
    EXPECT_FALSE(player.find("got_label"));
    closePopups();

    tap("design_entry_layer");
    tap(entry(Recipe));
    EXPECT_FALSE(player.find("get_button"));
    player.takePicture("bag-recipe");
    tap("title_close");
    ASSERT_TRUE(open(GameNumber::DressStore));
    go("back_button", GameNumber::Cloakroom);
    // The bag comes back with the recipes still open, not with its first list.
    EXPECT_TRUE(isInView(Recipe));
}

class OtherScreens : public Closet, public testing::WithParamInterface<engine::Size> {
protected:
    OtherScreens() : Closet(GetParam()) {}
};

TEST_P(OtherScreens, NothingLiesBeyondTheirEdges)
{
    // Width 1024 gives "-wide" and 720 gives "-tall", which keeps the pictures of the two runs
    // apart.
    const std::string shape = GetParam().width > 768 ? "-wide" : "-tall";
    arrive();
    enterRoom();
    player.takePicture("free-room" + shape);
    enterCloset();
    player.takePicture("closet" + shape);
    go(entry(310001), GameNumber::ClosetDetail);
    player.takePicture("closet-piece" + shape);
}
INSTANTIATE_TEST_SUITE_P(Wardrobe, OtherScreens, testing::Values(engine::Size{1024, 1366}, engine::Size{720, 1560}));
