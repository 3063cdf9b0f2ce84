/*
 * Talks to the contest server directly, without going through the scenes, and checks the answer
 * codes, the stored possessions and the rankings it sends back. The helpers build requests for a
 * second account, ann, or for another account given as the asker; 0 means accepted. The tests move
 * the clock from entry through voting to the close, since the same request gets a different answer
 * in each phase. Repeated requests are a main subject: they may neither count nor pay twice.
 */
#include "config/tables/Contests.h"
#include "config/tables/Tasks.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Contests.h"
#include "tests/contests/Contests.h"
#include "tests/support/OwnTables.h"
#include "tests/support/Wire.h"

// What no honest client sends, and what no single journey shows.
class ContestServer : public Contests {
protected:
    void SetUp() override
    {
        arrive();
        ann = &secondAccount();
    }

    // The body is put together as text, so members must begin with a comma whenever it is not
    // empty.
    int ask(const std::string& path, int contest, const std::string& members = {}, wire::Player* asker = nullptr)
    {
        return (asker ? asker : ann)->askAnew(path, R"("comid":)" + std::to_string(contest) + members);
    }
    int enrol(int contest, const std::vector<int>& pieces, const std::string& path = "/comenroll",
              wire::Player* asker = nullptr)
    {
        std::string members = R"(,"activity_id":0)";
        // The outfit travels as pairs of slot and item beside the other members, with the basic
        // pieces from outfitOf included.
        for (const auto& [slot, item] : outfitOf(pieces).worn)
            members += ",\"" + std::to_string(slot) + "\":" + std::to_string(item);
        return ask(path, contest, members, asker);
    }
    // The goal is always sent as a list of one, so a vote without a goal carries a 0 in it.
    int voteFor(int contest, int64_t winner, int64_t loser, int end = 0, int goal = 0)
    {
        return ask("/comvote", contest,
                   R"(,"winner":)" + std::to_string(winner) + R"(,"loser":)" + std::to_string(loser) + R"(,"end":)" +
                       std::to_string(end) + R"(,"score":999,"flag":0,"exclude":[],"calboids":[)" +
                       std::to_string(goal) + ']');
    }
    // The slot is the item number divided by 10000, so 310008 replaces the basic 310001 in slot
    // 31. A 0 means nothing worn and is passed over, which lets callers list optional pieces.
    static outside::Outfit outfitOf(const std::vector<int>& pieces)
    {
        outside::Outfit outfit{.worn = {{31, 310001}, {51, 510001}}};
        for (const int piece : pieces)
            if (piece != 0) outfit.worn[piece / 10000] = piece;
        return outfit;
    }
    outside::Items possessions()
    {
        outside::Items items;
        onServer([&](outside::Player& she) { items = she.items; }, ann->code);
        // Stamina is left out, so a change in it can't upset the comparisons of what a request
        // cost or paid.
        items.erase(ItemId::Stamina);
        return items;
    }

    wire::Player* ann = nullptr;
};

// Each refusal has its own code: for entries, 1 is an unknown contest, 2 one that takes no entries
// now, 3 an outfit that doesn't qualify and 4 too few tickets. The possessions are compared after
// the whole series, so any of these requests that took or gave something would show.
TEST_F(ContestServer, WhatIsRefusedChangesNothing)
{
    const outside::Items before = possessions();
    EXPECT_EQ(enrol(1, {RedDress, StrawHat}), 1);
    for (const int contest : {SnowDay, Tea, LastClosed}) EXPECT_EQ(enrol(contest, {RedDress, StrawHat, RosyShoes}), 2);
    EXPECT_EQ(enrol(Sunset, {RedDress}), 3) << "no hat";
    EXPECT_EQ(enrol(Sunset, {Blouse, StrawHat}), 3) << "half an outfit";
    EXPECT_EQ(enrol(Sunset, {320004, StrawHat}), 3) << "not hers";
    EXPECT_EQ(enrol(Sunset, {RedDress, StrawHat}, "/comreenroll"), 3);
    EXPECT_EQ(ask("/comresetunworn", 0, R"(,"item":320007)"), 2);
    EXPECT_EQ(ask("/comgetversus", 1, R"(,"exclude":[])"), 1);
    EXPECT_EQ(ask("/comgetversus", Sunset, R"(,"exclude":[])"), 2);
    EXPECT_EQ(voteFor(LastClosed, 200001, 200002), 1);
    EXPECT_NE(voteFor(Tea, 200001, 200002), 0) << "never dealt";
    for (const char* path : {"/comgettops", "/comgetfinfos"}) EXPECT_NE(ask(path, Tea), 0);
    EXPECT_EQ(ask("/comrcvreward", LastClosed), 7);
    EXPECT_EQ(possessions(), before);

    // The single ticket pays for the first entry, so the second one fails although its outfit is
    // fit for the contest.
    wire::Player& poor = secondAccount({.items = {{ItemId::ContestTickets, 1}, {ItemId::Gold, 0}}});
    EXPECT_EQ(enrol(Sunset, {RedDress, StrawHat}, "/comenroll", &poor), 0);
    EXPECT_EQ(enrol(Lanterns, {RedDress, StrawHat, Basket}, "/comenroll", &poor), 4);
    EXPECT_EQ(ask("/comresetunworn", 0, R"(,"item":320007)", &poor), 1);
    // This player has entered, but the contest is still running. The answer is the same as for
    // someone who never entered.
    EXPECT_EQ(ask("/comrcvreward", Sunset, {}, &poor), 7);
}

TEST_F(ContestServer, APairIsNeverHersAndCountsOnce)
{
    ASSERT_EQ(enrol(Sunset, {RedDress, StrawHat}), 0);
    passTime(2 * Day);
    // Excludes all sixty residents, numbers 200001 to 200060, so that the server is pressed to
    // deal her own entry. Three different codes below mean that it still found two others.
    std::string all = R"(,"exclude":[200001)";
    for (int resident = 200002; resident <= 200060; ++resident) all += ',' + std::to_string(resident);
    ASSERT_EQ(ask("/comgetversus", Sunset, all + ']'), 0);
    const int64_t first = ann->number("/playera/code"), second = ann->number("/playerb/code");
    EXPECT_EQ((std::set<int64_t>{first, second, ann->code}).size(), 3u);

    OwnTables tables;
    tables.set<DailyGoalTemplate>({{.Key = "7", .para1 = "38"}});
    // The same vote is sent three times and accepted each time, but the counters read afterwards
    // must stand at 1. The end flag is set, so no further pair comes with the answer.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(voteFor(Sunset, first, second, 1, 7), 0);
    EXPECT_FALSE(ann->has("/playera"));
    ASSERT_EQ(ann->ask("/getsave"), 0);
    for (const char* counter : {"daily_vote", "bo_vote/7", "summary/vote_cnt", "summary/competition_cnt"})
        EXPECT_EQ(ann->number("/save/" + std::string(counter)), 1) << counter;
    EXPECT_EQ(ann->number("/save/last_vote_competition"), Sunset);
}

TEST_F(ContestServer, AResultStandsAndPaysOnce)
{
    ASSERT_EQ(enrol(Sunset, {Braids, Blouse, Skirt, RosyShoes, StrawHat}), 0);
    passTime(4 * Day);
    ASSERT_EQ(ask("/comgettops", Sunset), 0);
    // The first request for the ranking settles it. Changing the losses afterwards must leave the
    // next answer the same to the letter.
    const std::string settled = outside::toJson(ann->data());
    servers.game.change([this](outside::World& world) {
        world.rows<outside::ContestEntry>().at({Sunset, ann->code}).losses = 500;
    });
    ASSERT_EQ(ask("/comgettops", Sunset), 0);
    EXPECT_EQ(outside::toJson(ann->data()), settled);

    EXPECT_EQ(ask("/comrcvreward", Sunset), 0);
    EXPECT_TRUE(ann->has("/reward/50002"));
    const outside::Items paid = possessions();
    // A second claim is refused with 5, and the comparison with what she owned after the first
    // shows that it pays nothing.
    EXPECT_EQ(ask("/comrcvreward", Sunset), 5);
    EXPECT_EQ(possessions(), paid);

    wire::Player& bo = secondAccount();
    onServer([](outside::Player& she) { she = {.code = she.code}; }, ann->code); // as if she were deleted
    ASSERT_EQ(ask("/comgettops", Sunset, {}, &bo), 0);
    // The ranking must go on showing a name for each entry, also for the player whose record has
    // just been emptied.
    for (const auto& row : bo.data()["comtops"].GetArray()) EXPECT_NE(row["nick"].GetStringLength(), 0u);
}

// In each theme, twice, with nothing but a new player's clothes.
TEST_F(ContestServer, CareBringsFiveHeartsAndCarelessnessLessThanFour)
{
    std::vector<std::vector<int>> outfits;
    // Six sets of clothes, three choices of hair, four of shoes, two of hat and two of bag make
    // 288 outfits. A 0 leaves out the optional piece.
    for (const std::vector<int>& clothes :
         {std::vector{RedDress}, {BlueDress}, {Blouse, Skirt}, {Blouse, 340003}, {330003, Skirt}, {330003, 340003}})
        for (const int hair : {0, Braids, 310008})
            for (const int shoes : {0, RosyShoes, 380002, 380005})
                for (const int hat : {0, StrawHat})
                    for (const int bag : {0, Basket}) {
                        outfits.push_back(clothes);
                        outfits.back().insert(outfits.back().end(), {hair, shoes, hat, bag});
                    }

    constexpr int Contests = 12;
    std::map<int, std::pair<int, int>> entrants; // the careful one and the careless one
    for (int id = Sunset; id < Sunset + Contests; ++id, passTime(Day)) {
        const CompetitionTemplate& contest = CompetitionTemplate::get(id);
        // Sorted by appeal, so the last entry is the best admitted outfit and the first the worst.
        // Outfits of equal appeal replace one another, which does no harm, as one of each value is
        // enough.
        std::map<int, std::vector<int>> byAppeal;
        for (const std::vector<int>& pieces : outfits)
            if (outside::isAdmitted(outfitOf(pieces), contest, now()))
                byAppeal[outside::entryOf(outfitOf(pieces), contest).appeal] = pieces;
        ASSERT_FALSE(byAppeal.empty()) << contest.name;
        // Two new accounts for each contest, so neither tickets nor clothes carry over from one to
        // the next.
        wire::Player &careful = secondAccount(), &careless = secondAccount();
        ASSERT_EQ(enrol(id, byAppeal.rbegin()->second, "/comenroll", &careful), 0);
        ASSERT_EQ(enrol(id, byAppeal.begin()->second, "/comenroll", &careless), 0);
        entrants[id] = {careful.code, careless.code};
    }
    // The last contest was entered a day ago at this point, so four more days bring all twelve
    // past their close.
    passTime(4 * Day);
    for (const auto& [id, codes] : entrants) {
        SCOPED_TRACE(CompetitionTemplate::get(id).name);
        ASSERT_EQ(ask("/comgettops", id), 0);
        std::map<int, int> scores;
        for (const auto& row : ann->data()["comtops"].GetArray())
            scores[row["code"].GetInt()] = row["final_score"].GetInt();
        // Sixty residents and the two entrants from above.
        EXPECT_EQ(scores.size(), 62u) << "every resident takes part";
        // The final score is in hundredths of a heart: 500 stands for five hearts and 400 for
        // four.
        EXPECT_GE(scores.at(codes.first), 500);
        EXPECT_LT(scores.at(codes.second), 400);
    }
}
