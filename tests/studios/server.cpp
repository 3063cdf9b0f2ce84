/*
 * Sends studio requests straight to the server from second accounts, past the checks of the
 * screens. The tests look at the reply code and at what the server itself holds, because a refusal
 * must leave the possessions untouched. The shared lists below serve several tests: the same
 * requests are refused for a beginner and accepted for a player who has come further. The last
 * test draws often enough to compare the prizes with their chances.
 */
#include "config/tables/Studios.h"
#include "tests/studios/Studios.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Wire.h"

// Requests that no honest client sends.
class StudioServer : public Studios {
protected:
    using Asked = std::vector<std::tuple<std::string, std::string, int>>;

    // Takes a copy of what the server holds for this account, so the comparison does not rely on
    // what a reply claims.
    outside::Items possessions(const wire::Player& asker)
    {
        outside::Items items;
        onServer([&](outside::Player& known) { items = known.items; }, asker.code);
        return items;
    }
    // All requests are compared with the one stock taken at the start, so even a small change by
    // an early request shows up in every later check.
    void expectRefused(wire::Player& asker, const Asked& requests)
    {
        const outside::Items before = possessions(asker);
        for (const auto& [path, members, refusal] : requests) {
            EXPECT_EQ(asker.askAnew(path, members), refusal) << path << ' ' << members;
            EXPECT_EQ(possessions(asker), before) << path << ' ' << members;
        }
    }

    // The last number is the refusal a beginner gets; an account that has come further gets 0 for
    // the same request. The order matters, as the draw test takes the second entry by its index.
    const Asked honest = {{"/dye", R"("nitem":385001,"oitem":380011)", 3},
                          {"/syndraw", R"("sdid":2,"items":[310007,310007,310007,310007,310007])", 3},
                          {"/dressUpgrade", R"("item_id":322802,"num":1)", 3}};
    // Each is granted once. The number is the answer to a second attempt.
    const Asked gratis = {{"/makefreeitem", R"("design":1320019)", 9},
                          {"/dye", R"("nitem":385001,"oitem":-1)", 9},
                          {"/syndraw", R"("sdid":-1,"items":[])", 9}};
    // Six Ponytails allow one draw, since five are given and the last one has to stay.
    const std::map<int, int> plenty = {{Gold, 9000}, {Thread, 20},  {Lace, 5}, {RoseDye, 5},
                                       {Canvas, 2},  {Ponytail, 6}, {Apron, 4}};
};

TEST_F(StudioServer, AStudioOpensWithItsLevelAndCountsItsWork)
{
    arrive();
    // Having cleared 104 is enough for "/makeitem" but too early for the other requests.
    wire::Player &beginner = secondAccount({.items = plenty, .cleared = 104}),
                 &asker = secondAccount({.items = plenty});
    expectRefused(beginner, honest);
    expectRefused(beginner, {{"/makefreeitem", R"("design":1320019)", 3}});
    for (wire::Player* she : {&beginner, &asker}) // events lead a beginner to that studio
        EXPECT_EQ(she->askAnew("/makeitem", R"("design":1320019)"), 0);
    // The paid requests and the first free ones all succeed. After that the free ones are used up
    // and are refused below.
    for (const Asked& requests : {honest, gratis})
        for (const auto& [path, members, refusal] : requests) EXPECT_EQ(asker.askAnew(path, members), 0) << path;
    expectRefused(asker, gratis);
    ASSERT_EQ(asker.ask("/getsave"), 0);
    // One paid and one free use make two in each studio. The refused second attempts must not be
    // counted.
    for (const std::string counter : {"make_cnt", "dyeing_cnt", "syn_draw_cnt"})
        EXPECT_EQ(asker.number("/save/summary/" + counter), 2) << counter;
}

TEST_F(StudioServer, WhatIsRefusedChangesNothing)
{
    OwnTables tables;
    lockLastChest(tables);
    arrive();
    std::map<int, int> items = plenty;
    // insert() would keep an amount that plenty already sets. Pieces held 99 times leave no room
    // for another: that is why dyeing to 310003 is answered with 2.
    items.insert(
        {{Recipe + Boots, 1}, {FirstStitch, 99}, {Cardigan, 5}, {320001, 9}, {310003, 99}, {Hat, 9}, {Crown, 99}});
    // The answers differ by reason: 1 when something is missing, 2 when the result does not fit, 3
    // when the chest is locked, 9 when the request itself is wrong. Three upgrades of 322802 need
    // six Aprons and she has four, hence 1. The largest int as number would overflow when
    // multiplied by the two Aprons each upgrade takes, and must still be refused.
    expectRefused(secondAccount({.items = items}),
                  {{"/makeitem", R"("design":1312801)", 9}, // not hers
                   {"/makeitem", R"("design":1382801)", 1}, // no pearls
                   {"/makeitem", R"("design":1320019)", 2},
                   {"/makeitem", R"("design":320019)", 9},
                   {"/makefreeitem", R"("design":1322801)", 9},
                   {"/makefreeitem", R"("design":1382801)", 9}, // hers, but not the guide's
                   {"/dye", R"("nitem":380011,"oitem":380011)", 9},
                   {"/dye", R"("nitem":322806,"oitem":380011)", 9}, // another group
                   {"/dye", R"("nitem":380011,"oitem":385001)", 1},
                   {"/dye", R"("nitem":382803,"oitem":380011)", 1}, // no sky dye
                   {"/dye", R"("nitem":310003,"oitem":310002)", 2},
                   {"/dye", R"("nitem":322806,"oitem":-1)", 9},
                   {"/syndraw", R"("sdid":2,"items":[310007,310007,310007,310007])", 9},
                   {"/syndraw", R"("sdid":2,"items":[350001,350001,350001,350001,350001])", 1}, // her last one
                   {"/syndraw", R"("sdid":2,"items":[310007,310007,310007,310007,320001])", 9}, // three stars
                   {"/syndraw", R"("sdid":1,"items":[1002801,1002801,1002801,1002801,1002801])", 9},
                   {"/syndraw", R"("sdid":3,"items":[320001,320001,320001,320001,320001])", 3},
                   {"/syndraw", R"("sdid":4,"items":[310007,310007,310007,310007,310007])", 9},
                   {"/dressUpgrade", R"("item_id":322802,"num":0)", 9},
                   {"/dressUpgrade", R"("item_id":322802,"num":-1)", 9},
                   {"/dressUpgrade", R"("item_id":322802,"num":3)", 1},
                   {"/dressUpgrade", R"("item_id":322802,"num":2147483647)", 2},
                   {"/dressUpgrade", R"("item_id":322804,"num":1)", 9},
                   {"/dressUpgrade", R"("item_id":392801,"num":1)", 2}});
}

TEST_F(StudioServer, WhatHasNotBegunOrIsHiddenIsRefused)
{
    OwnTables tables;
    // Three rows she could pay for, each held back differently: the first begins later, the second
    // has start 0, and the third has begun but leads to the result 319999.
    tables.set<UpdateTemplate>(
        {{.Key = "322802", .selfnum = 1, .m1id = Thread, .m1num = 1, .upid = Frock, .StartTime = 2031010100},
         {.Key = "380011", .selfnum = 1, .m1id = Thread, .m1num = 1, .upid = Poppy, .StartTime = 0},
         {.Key = "310007", .selfnum = 1, .m1id = Thread, .m1num = 1, .upid = 319999, .StartTime = 1}});
    arrive();
    expectRefused(secondAccount({.items = plenty}), {{"/dressUpgrade", R"("item_id":322802,"num":1)", 9},
                                                     {"/dressUpgrade", R"("item_id":380011,"num":1)", 9},
                                                     {"/dressUpgrade", R"("item_id":310007,"num":1)", 9}});
}

TEST_F(StudioServer, AChestDrawsFromAllItsPackagesButNoSecondPatternWhileItHoldsAnythingElse)
{
    constexpr int Locket = 412801, LocketsAtMost = 99;
    arrive();
    // She already has the Gown recipe. The rounds differ only in the Lockets: none, or as many as
    // she can hold.
    for (const int lockets : {0, LocketsAtMost}) {
        wire::Player& asker = secondAccount({.items = {{Recipe + Gown, 1}}});
        std::map<int64_t, int> prizes;
        for (int draw = 0; draw < 200; ++draw) {
            // Set anew before each draw: the five Ponytails have to be there again, and won
            // Lockets must not change the conditions of the round.
            onServer([&](outside::Player& known) { known.items[Ponytail] = 6, known.items[Locket] = lockets; },
                     asker.code);
            ASSERT_EQ(asker.askAnew("/syndraw", std::get<1>(honest[1])), 0);
            ++prizes[asker.number("/items/0/item")];
        }
        // Of 200 draws, 110 are 55 percent and 60 are 30 percent. The margins are about five
        // standard deviations, so chance alone hardly ever breaks the test.
        EXPECT_NEAR(prizes[Pearls], 110, 35);
        EXPECT_NEAR(prizes[RoseDye] + prizes[SkyDye], 60, 32);
        EXPECT_GT(prizes[Locket], 5);
        // The recipe she owns may come again only in the round where she can hold no more Lockets.
        EXPECT_EQ(prizes[Recipe + Gown] > 0, lockets == LocketsAtMost);
    }
}
