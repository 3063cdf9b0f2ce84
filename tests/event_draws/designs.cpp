/*
 * Plays two events about recipes: one sells them for Lanterns, the other hands out sketches on the
 * first visit. In both she makes the piece in the design studio, returns to the event and claims a
 * gift for the number of pieces made. The helper makeAndComeBack takes over once a button has led
 * to the studio, and it ends on the page she came from. The server test repeats the rules with
 * plain requests, where an answer of 0 means granted.
 */
#include "Classes/game/scene/studios/DesignStudio.h"
#include "Classes/game/util/state/GameManager.h"
#include "tests/event_draws/DrawEvents.h"

namespace {

constexpr int Atelier = 3703, Sketchbook = 3704;
constexpr int Recipe = 1000000, Scarf = 413701, Hat = 393703, Blouse = 333702;
constexpr char Claim[] = "/rcvactivityreward";

// An assertion that fails inside the helper ends only the helper, and the test goes on after the
// call.
class Designs : public DrawEvents {
protected:
    // The studio has opened on this piece.
    void makeAndComeBack(int piece)
    {
        auto* studio = dynamic_cast<DesignStudio*>(reaches(GameNumber::DesignStudio));
        ASSERT_TRUE(studio);
        player.wait(0.8);
        // A recipe's id is that of its piece plus 1000000, so the Scarf 413701 is made from
        // 1413701.
        EXPECT_EQ(studio->getDisplayRecipeId(), Recipe + piece);
        tap("make_button");
        takeRewards();
        // Holds only if she had none of this piece before, so callers must not give it to her.
        EXPECT_EQ(count(piece), 1);
        comeBack();
        player.wait(1);
    }
};

TEST_F(Designs, ABoughtRecipeIsMadeAndBringsATier)
{
    // The Scarf's recipe costs 10 and leaves 14 of the 24 Lanterns. The first recipe in the shop
    // is too dear even for 24, and the second costs 15.
    ASSERT_TRUE(visit(Atelier, {{Lanterns, 24}, {Thread, 2}}));
    Tracked tracked(servers.journal);
    tapCell("giftbox_layer", 0, "gift_box");
    EXPECT_TRUE(player.sees("x800")) << "what it holds";
    closePopups();
    tap("shop_icon");
    tapCell("item_layer", 0);
    EXPECT_TRUE(isTold("You don't have enough Lanterns"));
    EXPECT_EQ(sent(Claim), 0u);
    expectCountsOnce(Claim, [this] {
        tapCell("item_layer", 3);
        player.takePicture("draws-recipe-question");
        tap("button_002");
    });
    lookAtRewards();
    EXPECT_EQ(count(Recipe + Scarf), 1);
    EXPECT_EQ(player.read("material_num_label"), "14");
    EXPECT_EQ(player.read("materials_num_label"), "14");
    EXPECT_FALSE(cellShows("item_layer", 1, "item_exchange_tips_icon")) << "one lantern short";
    player.takePicture("draws-recipe-shop");
    tapCell("item_layer", 3, "goto_design_btn");
    tap("button_002", 0);
    makeAndComeBack(Scarf);

    EXPECT_EQ(player.read("collect_label"), "Collected: 1/5");
    EXPECT_TRUE(cellShows("giftbox_layer", 0, "gift_reddot"));
    player.takePicture("draws-design");
    const int gold = count(Gold);
    tapCell("giftbox_layer", 0, "gift_box");
    takeRewards();
    EXPECT_EQ(count(Gold), gold + 800);
    // The journal counts from 1 where requests count from 0: the recipe bought as reward 3 is
    // noted as 4, and the first gift, reward 100, as 101.
    EXPECT_EQ(tracked.take({"activityReward"}), (Tracked::Events{"activityReward 3703 4", "activityReward 3703 101"}));
    EXPECT_EQ(count(Thread), 2);
    expectBooksStayBalanced();

    ASSERT_TRUE(openEvent(Atelier));
    EXPECT_TRUE(cellShows("giftbox_layer", 0, "gift_claimed"));
    tap("shop_icon");
    // A recipe that has been made asks no question when it is tapped, so nothing can be bought
    // twice from here.
    tapCell("item_layer", 3, "design_completed_icon");
    EXPECT_FALSE(player.find("button_002"));
}

TEST_F(Designs, ARecipeIsNotSoldWhenTheEventIsOver)
{
    ASSERT_TRUE(visit(Atelier, {{Lanterns, 10}}));
    tap("shop_icon");
    // The question is opened while the event still runs and answered after its end. The date must
    // therefore be checked at the answer too, or the 10 Lanterns, which are the full price, would
    // be sent.
    tapCell("item_layer", 3);
    outstay();
    tap("button_002", 0);
    EXPECT_TRUE(isTold("This event is over."));
    EXPECT_EQ(sent(Claim), 0u);
}

TEST_F(Designs, ASketchThatCanBeMadeAtOnceHasItsDotOnTheFirstVisit)
{
    // Two Threads are all that the Hat needs. The sketches arrive during this very visit, so the
    // dot must be worked out after they have come.
    ASSERT_TRUE(visit(Sketchbook, {{Thread, 2}}));
    closePopups();
    EXPECT_TRUE(player.find("design_reddot"));
}

TEST_F(Designs, ASketchIsCollectedMadeAndFoundAgain)
{
    // One Thread is half of what the Hat needs, so no dot may show at first. She owns the Blouse's
    // recipe, so four of the five sketches are new, at the places 0 to 3.
    ASSERT_TRUE(visit(Sketchbook, {{Thread, 1}, {Recipe + Blouse, 1}}));
    Tracked tracked(servers.journal);
    EXPECT_TRUE(cell("item_layer", 3) && !cell("item_layer", 4)) << "only those that she lacked";
    player.takePicture("draws-new-sketches");
    closePopups();
    EXPECT_FALSE(player.find("design_reddot"));
    tapReward(0);
    EXPECT_TRUE(player.waitUntil([&] { return std::ranges::count(player.texts(), "Goal: 1") == 2; }, 1));
    player.wait(3);

    tap("button_10104");
    EXPECT_TRUE(cellShows("item_layer", 0, "item_choose_bg"));
    tapCell("item_layer", 1);
    player.takePicture("draws-sketches");
    // The Hat is the last of the five sketches and takes a single material, so there is no second
    // material layer.
    tapCell("item_layer", 4);
    EXPECT_FALSE(player.find("material_layer002"));
    EXPECT_EQ(player.read("material_count001"), "1/2");
    tap("material_frame001");
    tap("access_clear_btn", 3);
    // The game remembers for which recipe she went to collect, which lets the way back end at the
    // Hat.
    EXPECT_EQ(GameManager::getInstance()->materialCollectTips.sourceId, Recipe + Hat);
    player.pressBack();
    player.wait(1);
    // The trip has brought the second Thread, and the open list must show the new count without
    // being opened again.
    EXPECT_EQ(player.read("material_count001"), "2/2");
    EXPECT_TRUE(cellShows("item_layer", 4, "item_design_reddot"));
    tap("button_40156", 0);
    makeAndComeBack(Hat);

    // The list opens again on the sketch she left from, not on the first one.
    EXPECT_TRUE(cellShows("item_layer", 4, "item_choose_bg") && cellShows("item_layer", 4, "item_owned_icon"));
    closePopups();
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/5");
    player.takePicture("draws-sketch-page");
    const int gold = count(Gold);
    tapReward(0);
    takeRewards();
    EXPECT_EQ(count(Gold), gold + 1000);
    // Coming back from the studio opens the page once more, but the sketches are asked for just
    // once.
    EXPECT_EQ(sent("/getmakedrwaing"), 1u);
    EXPECT_EQ(tracked.take({"limitedDesign"}),
              (Tracked::Events{"limitedDesign 3704 2", "limitedDesign 3704 3", "limitedDesign 3704 4 - 1393703",
                               "limitedDesign 3704 5 1", "limitedDesign 3704 6 1"}));

    // The page was reopened with the Hat's recipe as its argument. The neighbouring event reads
    // such an argument as the place of an outfit, so the number must not be carried over to it.
    tap("next_btn");
    EXPECT_TRUE(cellShows("outfit_tab_btn_layer", 0, "outfit_icon_choose")) << "a recipe is no position in a list";
    expectBooksStayBalanced();
}

TEST_F(Designs, ABeginnerMakesASketchBeforeTheMapLeadsToTheStudio)
{
    arrive({.items = {{Thread, 2}, {Lace, 1}}, .cleared = 104, .day = FirstDay});
    ASSERT_TRUE(openEvent(Sketchbook));
    closePopups();
    tap("button_10104");
    // The first sketch is chosen when the list opens, and that is the Blouse, so no cell has to be
    // tapped first.
    tap("button_40156", 0);
    makeAndComeBack(Blouse);
    expectBooksBalance();
}

TEST_F(Designs, SketchesWhoseReplyWasLostComeWithTheNextVisit)
{
    arrive({.day = FirstDay});
    expectCountsOnce(
        "/getmakedrwaing", [this] { openEvent(Sketchbook); },
        [this] {
            // Her second attempt is a new visit from the map. Although the first request was
            // already carried out, this one must still bring all five sketches.
            backToMap();
            openEvent(Sketchbook);
        });
    EXPECT_TRUE(cell("item_layer", 4));
}

TEST_F(Designs, TheServerCountsEachRecipeOnceAndOnlyInItsEvent)
{
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Lanterns, 19}, {Thread, 20}, {Gold, 5000}}});
    ASSERT_EQ(other.askAnew(Claim, R"("activity_id":3703,"reward_id":3)"), 0);
    // The same recipe is made three times on purpose: it counts as one, which is enough for reward
    // 100 but not for reward 200.
    for (int made = 0; made < 3; ++made) ASSERT_EQ(other.askAnew("/makeitem", R"("design":1413701)"), 0);
    ASSERT_EQ(other.askAnew(Claim, R"("activity_id":3703,"reward_id":100)"), 0);
    expectRefused(other, {{"bought", Claim, R"("activity_id":3703,"reward_id":3)"},
                          {"too few lanterns", Claim, R"("activity_id":3703,"reward_id":1)"},
                          {"claimed", Claim, R"("activity_id":3703,"reward_id":100)"},
                          {"one recipe three times", Claim, R"("activity_id":3703,"reward_id":200)"},
                          {"no sketch", Claim, R"("activity_id":3704,"reward_id":0)"},
                          {"another event", "/getmakedrwaing", R"("activity_id":3701)"}});
    ASSERT_EQ(other.askAnew("/getmakedrwaing", R"("activity_id":3704)"), 0);
    EXPECT_EQ(other.data()["rewards"].MemberCount(), 5u);
    ASSERT_EQ(other.askAnew("/getmakedrwaing", R"("activity_id":3704)"), 0);
    // Asking again is granted but brings nothing, since each sketch is given once.
    EXPECT_EQ(other.data()["rewards"].MemberCount(), 0u);
}

} // namespace
