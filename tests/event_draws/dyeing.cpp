/*
 * Plays an event in which she buys pieces of outfits for Diamonds, dyes them in the studio and
 * gets gifts for the number of colours collected. Dyeing one piece unlocks the next, and the page
 * must return to the same outfit and the same place in the list. The shop and the sale of a whole
 * outfit are opened directly as views, without going through the page. The first outfit is Top and
 * Jeans, the second Dress and Shoes, and the expected sums come from the prices 40 for the Dress
 * and 20 for the Shoes.
 */
#include "config/tables/Studios.h"
#include "events/ActivityScene.h"
#include "events/draws/LimitDyeingShops.h"
#include "tests/event_draws/DrawEvents.h"

namespace {

constexpr int DyeYard = 3705;
constexpr int Top = 333703, Jeans = 343703, Dress = 323703, Shoes = 383704; // their colours have the next two ids
constexpr int Box = 63701;
constexpr char Buy[] = "/buyitemdyeingactivity", Piece[] = "item_layer", Outfit[] = "outfit_tab_btn_layer";

class DyeingEvent : public DrawEvents {
protected:
    // Expects that the studio has been asked for already, and dyes with what it has chosen on
    // opening. It ends on the page of the event.
    void dyeAndComeBack()
    {
        ASSERT_TRUE(reaches(GameNumber::DyeingStudio));
        player.wait(0.8);
        tap("dye_button");
        takeRewards();
        comeBack();
    }
};

TEST_F(DyeingEvent, ADyedPieceUnlocksTheNextAndCountsForTheGifts)
{
    // The Dress costs 40, which leaves 19, and the Shoes cost 20. The sum is chosen so that the
    // second purchase fails by a single diamond.
    ASSERT_TRUE(visit(DyeYard, {{Diamonds, 59}, {RoseDye, 1}, {SkyDye, 1}}));
    EXPECT_FALSE(cellShows(Piece, 1, "item_buy_btn")) << "it has no price";
    player.takePicture("draws-dyeing-first");
    tapCell(Outfit, 1);
    EXPECT_TRUE(cellShows(Piece, 1, "item_unlock_icon"));
    // A locked piece offers no purchase, and a piece that she doesn't own can't be dyed.
    EXPECT_FALSE(cellShows(Piece, 1, "item_buy_btn") || cellShows(Piece, 0, "dyeing_btn"));
    expectCountsOnce(Buy, [this] {
        tapCell(Piece, 0, "item_buy_btn");
        tap("button_002");
    });
    takeRewards();
    EXPECT_EQ(count(Diamonds), 19);
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/2");
    tap("color3_btn");
    // The label counts the pieces in the chosen colour alone: she has the Dress as it was sold,
    // but neither piece in the third colour.
    EXPECT_EQ(player.read("collect_label"), "Collected: 0/2");
    player.takePicture("draws-dyeing");
    tapCell(Piece, 0, "dyeing_btn");
    dyeAndComeBack();

    EXPECT_TRUE(cellShows(Outfit, 1, "outfit_icon_choose"));
    // The unlocking is played once on return and must be gone before the next tap on that piece.
    EXPECT_TRUE(cellShows(Piece, 1, "unlock_animation"));
    player.wait(1.5);
    EXPECT_FALSE(player.find("unlock_animation"));
    const std::size_t purchases = sent(Buy);
    tapCell(Piece, 1, "item_buy_btn");
    tap("button_001", 0);
    ASSERT_TRUE(reaches(GameNumber::IapStore)) << "one diamond short";
    // The lack of diamonds is noticed before anything is sent, so the number of purchases stays
    // the same.
    EXPECT_EQ(sent(Buy), purchases);
    closePopups();
    comeBack();

    EXPECT_TRUE(player.find("color_switch_count_icon"));
    tap("color_switch_layer");
    EXPECT_EQ(player.read("pieces_label"), "Colours collected: 1");
    player.takePicture("draws-dyeing-gifts");
    tapReward(1);
    // The second gift needs four colours, and the dyed Dress is the first of them.
    EXPECT_TRUE(isTold("Colours still to collect: 3"));
    // As long as the goal isn't reached, the picture shows the contents of the box and claims
    // nothing.
    tapCell("reward_layer", 1, "item_bg");
    EXPECT_TRUE(player.sees("What's inside"));
    EXPECT_EQ(std::ranges::count(player.texts(), "3"), 2) << "of each dye";
    player.takePicture("draws-dyeing-box");
    closePopups();
    tapReward(0);
    takeRewards();
    EXPECT_EQ(count(Jeans), 1);
    // The mark on the switch stands for a gift that waits, so it goes with the claim.
    EXPECT_FALSE(player.find("color_switch_count_icon"));
    expectBooksStayBalanced();
}

TEST_F(DyeingEvent, ABoxThatIsReachedIsClaimedByItsPicture)
{
    // Two colours each of Top and Dress make the four that the box needs. Now the same tap on the
    // picture claims it instead of showing what is inside.
    ASSERT_TRUE(visit(DyeYard, {{Top + 1, 1}, {Top + 2, 1}, {Dress + 1, 1}, {Dress + 2, 1}}));
    tap("color_switch_layer");
    tapCell("reward_layer", 1, "item_bg");
    EXPECT_EQ(count(Box), 1);
    EXPECT_EQ(sent("/rcvactivityreward"), 1u);
}

TEST_F(DyeingEvent, SheComesBackToWhereTheListStood)
{
    std::vector<DyeingActivity> rows;
    // Five pieces in one outfit make the list long enough to scroll. The Dress comes last, so its
    // button is reached only after the drag.
    for (const int piece : {Top, Jeans, Shoes, 310002, Dress})
        rows.push_back({.Key = std::to_string(piece),
                        .Outfit = 1,
                        .unlockSeq = static_cast<int>(rows.size()),
                        .activityId = DyeYard});
    tables.set(rows);
    ASSERT_TRUE(visit(DyeYard, {{Dress, 1}, {RoseDye, 1}, {SkyDye, 1}}));
    player.drag("item_list_rect", {0, 600}, 1.5);
    player.wait(2);
    const float before = Player::middleOf(cell(Piece, 4)).y;
    tapCell(Piece, 4, "dyeing_btn");
    dyeAndComeBack();
    player.wait(1);
    // Compares the height of the cell on the screen before and after, with one unit to spare. A
    // list that started from the top again would put the Dress elsewhere.
    EXPECT_NEAR(Player::middleOf(cell(Piece, 4)).y, before, 1);
}

TEST_F(DyeingEvent, APositionBeyondTheOutfitsShowsTheFirst)
{
    arrive({.day = FirstDay});
    // 1393703 is a recipe's id, far beyond the two outfits. Used unchecked as an index it would
    // reach outside the list.
    ASSERT_TRUE(open(GameNumber::ActivityScene, ActivityCommand::create(DyeYard, 1393703)));
    EXPECT_TRUE(cellShows(Outfit, 0, "outfit_icon_choose"));
    tap("color_switch_layer");
    tap("info_switch_layer");
    // Switching to the gifts and back builds on the chosen outfit again, so the fallback has to
    // last beyond the first display.
    EXPECT_TRUE(cellShows(Piece, 0, "item_buy_btn"));
}

TEST_F(DyeingEvent, ALockedStudioAndAnEndedEventKeepHerOnThePage)
{
    // She owns the Top, so only the levels cleared so far can keep the studio closed.
    arrive({.items = {{Top, 1}}, .cleared = 302, .day = FirstDay});
    ASSERT_TRUE(openEvent(DyeYard));
    tapCell(Piece, 0, "dyeing_btn");
    // The wait gives a change of scene the time to happen, so that staying on the page means
    // something.
    player.wait(3);
    ASSERT_EQ(shown(), GameNumber::ActivityScene);
    outstay();
    tapCell(Piece, 0, "item_buy_btn");
    EXPECT_TRUE(isTold("This event is over."));
}

TEST_F(DyeingEvent, TheShopSellsWhatIsUnlocked)
{
    arrive({.items = {{Diamonds, 30}}, .day = FirstDay});
    // The shop lists the pieces of both outfits in one row: Top, Jeans, Dress, Shoes. Place 3 is
    // therefore the locked Shoes.
    LimitDyeingShopView::showView(DyeYard, PBase::getInstance());
    player.wait(1);
    EXPECT_FALSE(cellShows(Piece, 1, "buy_btn")) << "it has no price";
    EXPECT_FALSE(cellShows(Piece, 3, "buy_btn"));
    EXPECT_TRUE(cellShows(Piece, 3, "item_unlock_icon"));
    tapCell(Piece, 0, "buy_btn");
    tap("button_002");
    lookAtRewards();
    EXPECT_EQ(count(Top), 1);
    EXPECT_TRUE(player.sees("Owned: 1"));
    player.takePicture("draws-dyeing-shop");
    expectBooksBalance();
}

TEST_F(DyeingEvent, AnOutfitCostsLessThanItsPieces)
{
    // Dress and Shoes cost 40 + 20 = 60, and a fifth off makes 48, which is all she has. The sale
    // includes the Shoes although they are still locked as a single piece.
    arrive({.items = {{Diamonds, 48}}, .day = FirstDay});
    LimitDyeingBuyView::showView(DyeYard, 2, PBase::getInstance());
    player.wait(1);
    EXPECT_EQ(player.read("sale_price_old_label"), "60");
    EXPECT_EQ(player.read("sale_discount_label"), "-20%");
    player.takePicture("draws-dyeing-outfit");
    tap("sale_iap_button");
    EXPECT_FALSE(player.find("sale_iap_button"));
    takeRewards();
    EXPECT_EQ(std::tuple(count(Dress), count(Shoes), count(Diamonds)), std::tuple(1, 1, 0));

    LimitDyeingBuyView::showView(DyeYard, 1, PBase::getInstance());
    player.wait(1);
    tap("sale_iap_button");
    // With no diamonds left, the second sale must not send a request, so the count stays at the
    // one before.
    EXPECT_EQ(sent(Buy), 1u);
    expectBooksBalance();
}

TEST_F(DyeingEvent, TheServerRefusesTheSame)
{
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Diamonds, 39}, {Shoes, 1}, {RoseDye, 1}, {Top, 99}}});
    // An outfit_id of 0 buys the single piece, and an itemid of 0 the whole outfit. 39 diamonds
    // are one short of the Dress and nine short of the outfit. She has the Shoes and two dyes, so
    // dyeing can fail only because that piece is locked, and 99 Tops are as many as she may own.
    expectRefused(other, {{"locked", Buy, R"("activity_id":3705,"itemid":383704,"outfit_id":0)"},
                          {"locked", "/dye", R"("nitem":383705,"oitem":383704)"},
                          {"no price", Buy, R"("activity_id":3705,"itemid":343703,"outfit_id":0)"},
                          {"too dear", Buy, R"("activity_id":3705,"itemid":323703,"outfit_id":0)"},
                          {"too dear", Buy, R"("activity_id":3705,"itemid":0,"outfit_id":2)"},
                          {"at its limit", Buy, R"("activity_id":3705,"itemid":333703,"outfit_id":0)"},
                          {"a colour", Buy, R"("activity_id":3705,"itemid":333704,"outfit_id":0)"},
                          {"no outfit", Buy, R"("activity_id":3705,"itemid":0,"outfit_id":3)"},
                          {"another event", Buy, R"("activity_id":3704,"itemid":0,"outfit_id":1)"},
                          {"no colours", "/rcvactivityreward", R"("activity_id":3705,"reward_id":0)"}});
}

} // namespace
