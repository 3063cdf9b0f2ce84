/*
 * Plays an event in which Seashells pay for turning over the cells of boards, and finding the
 * goals of one board opens the next. Tests tap through the page and compare her items, the labels
 * and the number of requests, while one sends requests as a second account and expects the server
 * to keep the same rules. The last test replaces the tables of boards and drops before she
 * arrives, which makes the outcome of weighted prizes predictable. A cell costs 4 on the first
 * board and 6 on the second, and the expected sums rest on that.
 */
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Draws.h"
#include "config/tables/Items.h"
#include "tests/event_draws/DrawEvents.h"

namespace {

constexpr int Beach = 3702, Shore = 3701, Shirt = 333701, Pleats = 343701;
constexpr int WithEvents = 104; // the level that opens them
constexpr char Board[] = "activity02_list_layer";

class LuckyBoards : public DrawEvents {
protected:
    // Gives the members of a request's body without braces. Cells count from 0, so the nine of a
    // board are 0 to 8. The event is a parameter because 3701 is a board here, but as an
    // activity_id it names a different event.
    static std::string turn(int board, int cell, int event = Beach)
    {
        return R"("activity_id":)" + std::to_string(event) + R"(,"latticedisk":)" + std::to_string(board) +
               R"(,"latticeid":)" + std::to_string(cell);
    }
};

TEST_F(LuckyBoards, TheLastGoalOpensTheNextBoard)
{
    ASSERT_TRUE(visit(Beach, {{Seashells, 50}, {Shirt, 1}}));
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/4");
    player.takePicture("draws-boards");
    tapCell(Board, 1);
    EXPECT_TRUE(isTold("Find all goals"));
    Tracked tracked(servers.journal);
    tapCell(Board, 0);
    expectCountsOnce("/lattice", [this] { tapCell("item_layer", 8); });
    lookAtRewards();
    // Which prize lies under cell 8 isn't fixed, so the expected journal entry is built from what
    // the game has stored for that cell.
    const int prize = GameManager::getInstance()->activityData.getJiugonggeData(Shore).at(8).itemId;
    EXPECT_EQ(tracked.take({"luckyLotto"}),
              (Tracked::Events{"luckyLotto 3702 2 3702", "luckyLotto 3702 3 3702 " + std::to_string(prize)}));
    // Cell 8 is face up already, so the count starts at 1 and the loop goes on with cell 0. She
    // came with one Shirt, so the goals are found when she has two and one Pleats, wherever they
    // lay. At 9 the whole board is face up, and goals still lacking then fail the test. With three
    // cells turned, 50 - 4 * 3 leaves 38.
    int turned = 1;
    for (; count(Shirt) < 2 || count(Pleats) < 1; ++turned) {
        ASSERT_LT(turned, 9);
        EXPECT_FALSE(player.find("lottery_btn"));
        tapCell("item_layer", turned - 1);
        lookAtRewards();
    }
    EXPECT_EQ(player.read("popup_cost_label"), std::to_string(50 - 4 * turned));
    EXPECT_TRUE(cellShows("items01_bg", 0, "collected_icon") && cellShows("items01_bg", 1, "collected_icon"));
    player.takePicture("draws-board");
    const std::size_t requests = sent("/lattice");
    tapCell("item_layer", 8);
    lookAtRewards();
    EXPECT_EQ(sent("/lattice"), requests) << "a cell that is face up only shows its prize";

    tap("lottery_btn", 1.5);
    EXPECT_FALSE(player.find("lottery_btn")) << "the last board";
    tapCell("item_layer", 4);
    lookAtRewards();
    EXPECT_EQ(count(Seashells), 50 - 4 * turned - 6);
    player.takePicture("draws-board-second");
    expectBooksStayBalanced();

    ASSERT_TRUE(openEvent(Beach));
    EXPECT_TRUE(player.sees("Turned: " + std::to_string(turned) + "/9"));
    EXPECT_FALSE(cellShows(Board, 1, "activity02_lock_icon"));
    tapCell(Board, 1);
    // On the reopened page the cell turned before has lost its cover, and its neighbour still has
    // it.
    EXPECT_FALSE(cellShows("item_layer", 4, "state1_layer"));
    EXPECT_TRUE(cellShows("item_layer", 3, "state1_layer"));
}

TEST_F(LuckyBoards, TheLastSeashellsPayAndThenNothingDoes)
{
    // Exactly the price of one cell, so the second tap must fail without a request.
    ASSERT_TRUE(visit(Beach, {{Seashells, 4}}));
    tapCell(Board, 0);
    tapCell("item_layer", 0);
    lookAtRewards();
    tapCell("item_layer", 1);
    EXPECT_TRUE(isTold("You don't have enough Seashells"));
    outstay();
    // She still lacks the seashells, but now the tip speaks of the end: the date counts before the
    // price.
    tapCell("item_layer", 1);
    EXPECT_TRUE(isTold("This event is over."));
    EXPECT_EQ(sent("/lattice"), 1u);
}

TEST_F(LuckyBoards, TheBannerLeadsToThePackages)
{
    arrive({.cleared = WithEvents, .day = FirstDay});
    ASSERT_TRUE(openEvent(Beach));
    tap("activity02_title_bg", 0);
    EXPECT_TRUE(reaches(GameNumber::IapStore));
    EXPECT_TRUE(player.seesSoon("Pail of Seashells"));
}

TEST_F(LuckyBoards, EachPrizeComesOnceAndTheServerRefusesTheRest)
{
    arrive({.day = FirstDay});
    // 41 pays for nine cells at 4 and leaves 5, one less than a cell of the second board costs.
    wire::Player& other = secondAccount({.items = {{Seashells, 41}}});
    ASSERT_EQ(other.askAnew("/lattice", turn(Shore, 0)), 0);
    // After one turn she has 37 left, so none of these fails for lack of seashells. The next board
    // is surely locked, since a single cell can't hold both goals.
    expectRefused(other, {{"face up", "/lattice", turn(Shore, 0)},
                          {"beyond the board", "/lattice", turn(Shore, 9)},
                          {"before the board", "/lattice", turn(Shore, -1)},
                          {"locked", "/lattice", turn(Shore + 1, 0)},
                          {"no board", "/lattice", turn(7, 0)},
                          {"another event", "/lattice", turn(Shore, 1, 3701)}});
    for (int cell = 1; cell < 9; ++cell) ASSERT_EQ(other.askAnew("/lattice", turn(Shore, cell)), 0);
    outside::Items items = itemsOf(other);
    EXPECT_EQ(std::tuple(items[Shirt], items[Pleats], items[Thread], items[Lace], items[RoseDye]),
              std::tuple(1, 1, 2, 1, 1));
    expectRefused(other, {{"one seashell short", "/lattice", turn(Shore + 1, 0)}});
}

TEST_F(LuckyBoards, RareGoalsGetTheLastCellsAndAGapInTheIdsLocksNothing)
{
    const auto board = [](const char* id) {
        return LatticeTemplat{.Key = id,
                              .ItemId = "333701;343701",
                              .DropId = 1,
                              .TokenId = Seashells,
                              .TokenNum = 1,
                              .LatticeNum = 3,
                              .EventID = Beach};
    };
    // Both boards have three cells at one seashell each and share the same drops. Their keys leave
    // a gap from 9 to 20, so the next board can't be found by adding one.
    tables.set(std::vector{board("9"), board("20")});
    std::vector<DropTemplate> drops;
    // The coins weigh 400000 against 2 for both goals together. By weight alone three cells would
    // nearly always show coins, so the board is complete only if the last cells are kept for goals
    // still lacking.
    for (const int item : {Shirt, Pleats, Gold, Gold, Gold, Gold})
        drops.push_back({.Key = std::to_string(drops.size() + 1),
                         .dropID = 1,
                         .itemID = item,
                         .itemNum = 1,
                         .weight = item == Gold ? 100000 : 1});
    tables.set(drops);
    ASSERT_TRUE(visit(Beach, {{Seashells, 4}}));
    tapCell(Board, 0);
    for (std::size_t cell = 0; cell < 3; ++cell) {
        tapCell("item_layer", cell);
        lookAtRewards();
    }
    expectBooksStayBalanced();
    ASSERT_TRUE(openEvent(Beach));
    EXPECT_TRUE(cellShows(Board, 0, "activity02_collected_icon"));
    tapCell(Board, 1);
    tapCell("item_layer", 0);
    // Three of the four seashells went to the first board, and the last one is gone only if the
    // second board really opened.
    EXPECT_EQ(count(Seashells), 0);
}

} // namespace
