/*
 * Plays the shop's server directly, with requests sent under a second account. A test first calls
 * meet, which opens the game and sets the account that every other helper goes through. From then
 * on ask sends a request and returns its code, change visits the account as the server keeps it,
 * and possessions copies its items out for comparison.
 */
#include "tests/store/Shopping.h"

#include "outside/server/shops/Store.h"
#include "tests/support/Wire.h"

using ItemId::Gold, ItemId::Diamonds, ItemId::Crowns;

// Requests that no honest client sends.
class StoreServer : public Shopping {
protected:
    // The game itself gets only the day, while the second account gets the whole start, so the
    // items a test lists lie with the account that sends the requests.
    void meet(const Start& start)
    {
        arrive({.day = start.day});
        other_ = &secondAccount(start);
    }
    int ask(const std::string& path, const std::string& members = {}) { return other_->askAnew(path, members); }
    void change(const std::function<void(outside::Player&)>& visit) { onServer(visit, other_->code); }
    // The items are copied during the visit, so a snapshot keeps its values while later requests
    // change the account.
    outside::Items possessions()
    {
        outside::Items items;
        change([&](outside::Player& known) { items = known.items; });
        return items;
    }
    // Reads the account's latest reply, so it has to follow a request whose reply carries "cd", as
    // /refreshmys does here.
    int waitLeft() const { return other_->data()["cd"].GetInt(); }

private:
    wire::Player* other_ = nullptr;
};

// One start serves all rows. That works because no row may change anything; a row that did would
// make the rows after it fail as well.
TEST_F(StoreServer, WhatIsRefusedChangesNothing)
{
    meet({.items = {{Gold, 9000},
                    {Diamonds, 0},
                    {Crowns, 200},
                    {ItemId::Trophies, 99},
                    {392201, 1},
                    {Coral, 98},
                    {CrownFragment, 49}},
          .cleared = 104});
    const outside::Items before = possessions();
    for (const auto& [path, members, code] : std::vector<std::tuple<std::string, std::string, int>>{
             {"/buy", R"("items":[])", 9},
             {"/buy", R"("items":[320002,352201])", 9},      // behind a level
             {"/buy", R"("items":[320004,320004])", 9},      // beyond its limit
             {"/buy", R"("items":[320002,322202])", 9},      // of another shop
             {"/buy", R"("items":[320002],"type":1)", 30},   // not on sale
             {"/tokenbuy", R"("items":[322202,322202])", 9}, // sold once
             {"/tokenbuy", R"("items":[392201])", 9},        // and she has it
             {"/tokenbuy", R"("items":[312201])", 9},        // not sold yet
             {"/tokenbuy", R"("items":[362201])", 9},        // its shop is closed
             {"/tokenbuy", R"("items":[322202],"type":1)", 30},
             {"/synthesize", "", 9},
             {"/mysbuy", R"("ref_id":2201)", 2},
             {"/refreshmys", R"("type":2,"diamond":1)", 1},
             {"/refreshmys", R"("type":4)", 9},
             {"/getsuitreward", R"("suit":1001)", 9},
             {"/getsuitreward", R"("suit":987654)", 9},
         }) {
        EXPECT_EQ(ask(path, members), code) << path << ' ' << members;
        // The whole collection is compared, so goods given without payment would show as well as
        // money lost.
        EXPECT_EQ(possessions(), before) << path << ' ' << members;
    }
}

// Follows the wait of four hours, 14400 seconds, through free, paid and shortened refreshes. The
// tolerance of 3 leaves room for seconds that pass during the test.
TEST_F(StoreServer, OffersChangeByTheirRules)
{
    meet({.items = {{Diamonds, 20}, {Gold, 0}, {322203, 99}}});
    ASSERT_EQ(ask("/refreshmys", R"("type":1)"), 0);
    change([](outside::Player& known) {
        std::vector<int>& offers = known.state<outside::StoreRecord>().offers;
        // A set drops duplicates, so six offers with two alike would give 5 and fail.
        EXPECT_EQ(std::set(offers.begin(), offers.end()).size(), 6u);
        // Known offers replace the drawn ones, so the purchases below don't depend on chance.
        offers = {2201, 2202};
    });
    passTime(1000);
    ASSERT_EQ(ask("/refreshmys", R"("type":1)"), 0);
    EXPECT_NEAR(waitLeft(), 4 * 3600 - 1000, 3);
    EXPECT_EQ(ask("/mysbuy", R"("ref_id":2201)"), 1) << "still on offer, but she has no gold";
    // 2202 is on offer too, so this 9 has another cause than a missing offer.
    EXPECT_EQ(ask("/mysbuy", R"("ref_id":2202)"), 9);

    for (const char* tooLittle : {R"("type":2,"diamond":-5)", R"("type":2,"diamond":5)"}) {
        EXPECT_EQ(ask("/refreshmys", tooLittle), 0);
        EXPECT_EQ(possessions().at(Diamonds), 20);
        EXPECT_NEAR(waitLeft(), 4 * 3600 - 1000, 3) << "nothing new comes for it";
    }
    // Seven diamonds are enough: 20 - 7 leaves 13, and the wait starts again at 14400.
    EXPECT_EQ(ask("/refreshmys", R"("type":2,"diamond":7)"), 0);
    EXPECT_EQ(possessions().at(Diamonds), 13);

    // This leaves 2000 seconds. Each type 3 takes off 1800, so the first gives 200; the second
    // uses up the rest and a new wait of 14400 begins, which then falls to 12600, 10800 and 9000.
    passTime(4 * 3600 - 2000);
    for (const int left : {200, 14400, 12600, 10800, 9000}) {
        EXPECT_EQ(ask("/refreshmys", R"("type":3)"), 0);
        EXPECT_NEAR(waitLeft(), left, 3);
    }
    // Five a day are allowed, so the sixth is refused until the next day.
    EXPECT_EQ(ask("/refreshmys", R"("type":3)"), 2);
    nextDay();
    EXPECT_EQ(ask("/refreshmys", R"("type":3)"), 0);
}

TEST_F(StoreServer, AnOutfitCountsWhenEachPieceWasHersOnce)
{
    meet({.items = {{320001, 1}, {360001, 1}}});
    // The entry stays with a count of zero, which is how the server still knows that the piece was
    // once hers.
    change([](outside::Player& known) { known.items[320001] = 0; });
    EXPECT_EQ(ask("/getsuitreward", R"("suit":1001)"), 0);
    EXPECT_EQ(ask("/getsuitreward", R"("suit":1001)"), 9);
}
