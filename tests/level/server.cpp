/*
 * Plays levels as one player, ann, and compares the server's answers with what it has stored about
 * her. A test first arranges the player, the tables or the clock, then sends requests through play
 * or ann.ask and reads the latest answer by its JSON path. State carries over from one request to
 * the next within a test, so the order of the plays matters: stamina, daily passes, dropped items
 * and best ranks all build on what went before.
 */
#include "outside/server/Rules.h"
#include "tests/support/Town.h"

namespace {

using outside::A, outside::B, outside::C, outside::F, outside::S;

class LevelServer : public Town {
protected:
    void SetUp() override { ASSERT_TRUE(ann.begin()); }

    void hasCleared(std::initializer_list<int> levels)
    {
        change([&](outside::Player& player) {
            for (const int level : levels) player.levels[level] = {.score = 1, .rank = S};
        });
    }

    // Plays a level in these clothes; the answered rank, or minus the refusal.
    int play(int level, std::initializer_list<int> clothes)
    {
        // The members of a JSON object without its braces; dress 320001 becomes "Part
        // 320001":320001. The stamina sent is 30 whatever she has, and a player with 3 points is
        // still refused, so the server goes by its own count.
        std::string data = "\"stage\":" + std::to_string(level) + ",\"stamina\":30,\"skin\":1";
        for (const int item : clothes) data += ",\"Part " + std::to_string(item) + "\":" + std::to_string(item);
        const int rt = ann.ask("/stageclear", data);
        // Rank F comes with rt 0 and is no refusal, so a failed look gives F and a rejected
        // request a negative number.
        return rt == 0 ? static_cast<int>(ann.number("/level")) : -rt;
    }
};

TEST_F(LevelServer, AnOutfitIsScoredByTheStyleOfTheLevel)
{
    // A1 counts twice, and clothes in the level's style half as much again; the unowned dress counts nothing.
    EXPECT_EQ(play(101, {310001, 330001, 340001, 380001}), B);
    // Three owned pieces give 1200 for A1, doubled to 2400, and 700 for B2, which makes the total
    // of 3100.
    EXPECT_EQ(ann.number("/score/details/A1"), 2 * (100 + 900 + 200));
    EXPECT_EQ(ann.number("/score/details/B2"), 100 + 400 + 200);
    EXPECT_EQ(ann.number("/score/total"), 3100);
    EXPECT_EQ(ann.number("/gold"), 150);
    EXPECT_EQ(ann.number("/stacost"), 4);
    EXPECT_EQ(ann.number("/final_stamina"), 26);
    EXPECT_FALSE(ann.has("/items/390001")) << "falls from rank A on";

    EXPECT_EQ(play(101, {310001, 320009}), F) << "nobody can wear what she doesn't own";
    EXPECT_EQ(play(101, {310001, 320001, 380001}), A);
    EXPECT_EQ(ann.number("/items/390001"), 1);
    change([](outside::Player& player) { player.items[390001] = 99; });
    EXPECT_EQ(play(101, {310001, 320001, 380001}), A);
    EXPECT_FALSE(ann.has("/items/390001")) << "she has as many as she may";
}

TEST_F(LevelServer, AFailedLookSaysWhy)
{
    LevelConditionTemplate condition;
    const auto require = [&](int num, int part, const char* tag, const char* parameter, const char* color = "") {
        condition = {};
        condition.Key = "1";
        condition.CompetitionId = 101;
        condition.num = num, condition.part = part, condition.tag1 = tag, condition.para1 = parameter;
        condition.color1 = color;
        tables.world.set<LevelConditionTemplate>({condition});
    };
    const auto reason = [&](std::initializer_list<int> clothes) {
        // Stamina is filled up before each look, since a play refused for lack of it would return
        // a negative number, differ from F and be reported as passed.
        change([](outside::Player& player) { player.items[outside::Stamina] = 30; });
        const int rank = play(101, clothes);
        if (rank != F) return std::string("passed");
        return ann.has("/frs") ? outside::toJson(ann.data()["frs"]) : std::string("none");
    };

    // No condition is set yet. The part is the item's number divided by 10000, so 33 and 34 stand
    // for pieces like 330001 and 340001, and this look has neither.
    EXPECT_EQ(reason({310001, 380001}), R"({"rs":2,"part":[33,34]})");
    EXPECT_EQ(reason({310001, 330001, 340000}), R"({"rs":1,"part":34})");
    EXPECT_EQ(reason({310001, 330000, 340001}), R"({"rs":1,"part":33})");

    // A condition on one part is answered with the tag (rs 5) or the parameter (rs 6) as the
    // member's name and the part as its value.
    require(1, 39, "Sea", "");
    EXPECT_EQ(reason({320001}), R"({"rs":5,"Sea":39})");
    require(1, 39, "", "A1");
    EXPECT_EQ(reason({320001}), R"({"rs":6,"A1":39})");
    require(2, 0, "Sea", "");
    EXPECT_EQ(reason({320001, 380001}), R"({"rs":4,"style":"Sea","num":2})");
    require(2, 0, "", "", "Blue");
    EXPECT_EQ(reason({320001}), R"({"rs":3})");
    EXPECT_EQ(reason({330001, 340001}), "passed");
    require(2, 0, "", "", "Red");
    EXPECT_EQ(reason({320001}), "passed") << "a dress counts for two";

    // What the level locks or lends doesn't count.
    LevelLimitTemplate limit;
    // The Red condition set above is still in force. The dress that has just met it alone no
    // longer counts once part 32 is limited.
    limit.Key = "101", limit.LimitType = 1, limit.part1 = 32;
    tables.world.set<LevelLimitTemplate>({limit});
    EXPECT_EQ(reason({320001}), R"({"rs":3})");
}

TEST_F(LevelServer, ABetterRankIsNeverLost)
{
    const auto result = [&](int total, int rank) {
        servers.game.change(
            [&](outside::World& world) { world.scripts[101].push_back({.total = total, .rank = rank}); });
        change([](outside::Player& player) { player.items[outside::Stamina] = 30; });
        // Rank S is played in the dress, of part 32, and the other ranks in 330001, so the stored
        // outfit tells which play it came from.
        play(101, {rank == S ? 320001 : 330001});
        const auto best = known().levels.at(101);
        return std::pair(best.score, best.rank);
    };
    EXPECT_EQ(result(500, F), std::pair(500, int(F)));
    EXPECT_EQ(result(9000, B), std::pair(9000, int(B)));
    EXPECT_FALSE(known().waitingRewards.contains(101));
    EXPECT_EQ(result(8000, S), std::pair(9000, int(S))) << "the higher score stays";
    EXPECT_TRUE(known().waitingRewards.contains(101)) << "from rank A on";
    EXPECT_TRUE(known().bestOutfits.at(101).worn.contains(32));
    // A worse rank changes nothing, however high its score. The play before had the better rank
    // but the lower score, so it replaced rank and outfit and left the 9000.
    EXPECT_EQ(result(99999, C), std::pair(9000, int(S)));
    EXPECT_TRUE(known().bestOutfits.at(101).worn.contains(32));

    ASSERT_EQ(ann.ask("/getsave"), 0);
    EXPECT_EQ(ann.number("/save/scr/101/level"), S);
    EXPECT_EQ(ann.number("/save/di_record/101/32"), 320001);
    EXPECT_EQ(ann.number("/save/otstages/0"), 101);

    const int diamonds = known().count(outside::Diamonds);
    const auto openPresent = [&] { return ann.ask("/getonetimereward", R"("stage":101,"stamina":30)"); };
    EXPECT_EQ(openPresent(), 0);
    EXPECT_EQ(openPresent(), 9) << "it is given once";
    EXPECT_EQ(known().count(outside::Diamonds), diamonds + 5);
    EXPECT_FALSE(known().items.contains(0)) << "the table leaves a place empty";
}

TEST_F(LevelServer, StaminaComesBackAfterTheClockWasSetBack)
{
    change([](outside::Player& player) { player.items[outside::Stamina] = 0; });
    servers.game.shiftClock(-86400);
    // Refused for want of stamina. A wait still counted from before the clock went back would lack
    // 86039 seconds after the next shift, and no point would come.
    EXPECT_EQ(play(101, {320001}), -2);
    servers.game.shiftClock(361);
    play(101, {320001});
    EXPECT_EQ(known().count(outside::Stamina), 1);
}

TEST_F(LevelServer, PlayingCostsStaminaAndPasses)
{
    change([](outside::Player& player) { player.items[outside::Stamina] = 3; });
    EXPECT_EQ(play(101, {320001}), -2);
    // The shift brings one point, so 3 + 1 just pays the cost of 4 and leaves 0.
    servers.game.shiftClock(361);
    EXPECT_EQ(play(101, {320001}), A) << "a point came back meanwhile";
    EXPECT_EQ(known().count(outside::Stamina), 0);

    change([](outside::Player& player) { player.items[outside::Stamina] = 30; });
    hasCleared({103, 311});
    EXPECT_EQ(play(10101, {380001}), F);
    EXPECT_EQ(play(10101, {320001}), A);
    EXPECT_EQ(play(10101, {320001}), A);
    EXPECT_EQ(play(10101, {320001}), -1) << "two passes a day, and a failure uses none";
    servers.game.shiftClock(86400);
    EXPECT_EQ(play(10101, {320001}), A);
    EXPECT_EQ(play(777, {320001}), -9);
}

TEST_F(LevelServer, ExperienceRaisesThePlayerAndHerStamina)
{
    play(101, {330001, 340001});
    EXPECT_FALSE(ann.has("/stamina_max"));
    play(101, {330001, 340001});
    EXPECT_EQ(ann.number("/stamina_max"), 32);
    // These clothes reach rank B, so this piece isn't the drop that needs rank A.
    EXPECT_EQ(ann.number("/items/390001"), 1);
    EXPECT_EQ(known().count(outside::PlayerLevel), 2);
    EXPECT_EQ(known().count(outside::StaminaMaximum), 32);
}

TEST_F(LevelServer, ASweepRepeatsTheBestResult)
{
    const std::string sweep = R"("stage":101,"stamina":30,"num":3)";
    play(101, {330001, 340001});
    EXPECT_EQ(ann.ask("/stagesweep", sweep), 9) << "rank B is not enough";
    play(101, {320001});
    const int gold = known().count(outside::Gold);
    ASSERT_EQ(ann.ask("/stagesweep", sweep), 0);
    EXPECT_EQ(ann.number("/level"), A);
    // Three rounds at 4 points each. With the two plays before, 30 - 4 - 4 - 12 leaves 10, too few
    // for the same sweep again.
    EXPECT_EQ(ann.number("/stacost"), 12);
    EXPECT_EQ(ann.data()["time_items"].Size(), 3u);
    EXPECT_EQ(ann.number("/items/390001"), 3);
    EXPECT_EQ(known().count(outside::Gold), gold + 3 * 200);
    EXPECT_EQ(ann.ask("/stagesweep", R"("stage":101,"stamina":30,"num":3)"), 2) << "ten points are left, not twelve";

    const std::string passes = R"("stage":10101,"stamina":30,"num":)";
    hasCleared({103, 311});
    play(10101, {320001});
    // One pass is left after the play. Asking for two is refused as a whole and uses none, so the
    // sweep of one still succeeds.
    EXPECT_EQ(ann.ask("/stagesweep", passes + '2'), 1);
    EXPECT_EQ(ann.ask("/stagesweep", passes + '1'), 0);
    EXPECT_EQ(ann.ask("/stagesweep", passes + '1'), 1) << "two passes a day";
}

TEST_F(LevelServer, MorePassesCostMoreEachTime)
{
    constexpr int Advanced = 1;
    tables.world.set<StepChargeTemplate>(
        {{.Key = "101", .type = Advanced, .priceType = outside::Diamonds, .priceNum = 10},
         {.Key = "102", .type = Advanced, .priceType = outside::Diamonds, .priceNum = 25}});
    // The number names the step of the price list to be paid. Repeating a paid step gives 9, and
    // step 3, which has no price, gives 2.
    const auto buy = [&](const char* number) {
        return ann.ask("/buysd", std::string(R"("stage":10101,"type":1,"type_num":)") + number);
    };
    EXPECT_EQ(buy("1"), 0);
    EXPECT_EQ(buy("1"), 9) << "the first price counts once";
    EXPECT_EQ(buy("2"), 0);
    EXPECT_EQ(buy("3"), 2);
    EXPECT_EQ(known().count(outside::Diamonds), 100 - 10 - 25);
    // Two daily passes and two more from each of the two purchases: 2 + 2 * 2 = 6.
    EXPECT_EQ(outside::playsLeft(known(), 10101), 6);
}

TEST_F(LevelServer, StaminaComesBackPointByPoint)
{
    const auto after = [&](int seconds) {
        servers.game.shiftClock(seconds);
        ann.ask("/getsave");
        return ann.number("/save/summary/stamina");
    };
    // Time spent at the full 30 points isn't saved up. If these 300 seconds counted, the 100 after
    // the play would already bring a point, at 360 seconds each.
    EXPECT_EQ(after(300), 30);
    play(101, {320001});
    EXPECT_EQ(after(100), 26) << "the wait begins when something is missing";
    // 500 seconds after the play, one point is earned and 140 seconds are over. With the next 230
    // they make 370, enough for another, so asking mustn't discard the rest.
    EXPECT_EQ(after(400), 27);
    EXPECT_EQ(after(230), 28) << "however often somebody asks";
}

TEST_F(LevelServer, BoughtRoundsOfEventsOutliveTheDay)
{
    tables.world.set<ParaConfigTemplate>({{.Key = "1204", .para = 5}, {.Key = "1205", .para = 3}});
    outside::Player player;
    player.eventPlaysBought = 1;
    player.eventPlaysUsed = 1;
    // 5 for the day, plus 3 for the purchase, less 1 used. A renewal that cleared both counters
    // would leave 5.
    EXPECT_EQ(outside::eventPlaysLeft(player), 7);
    outside::renewEventPlays(player);
    EXPECT_EQ(outside::eventPlaysLeft(player), 7) << "as many as a day brings, or more";
}

TEST_F(LevelServer, AStoryIsClearedByReadingIt)
{
    hasCleared({101});
    EXPECT_EQ(play(102, {310001}), S);
    EXPECT_EQ(known().levels.at(102).rank, S);
}

TEST_F(LevelServer, OnlyWhatTheMapHasOpenedCanBePlayed)
{
    tables.world.addSampleGame();
    // Rank F doesn't open the next level, but C does. Level 201 opens after four S and not after
    // four C, and 304 after S, S, A but not after S, A, A.
    const struct {
        std::map<int, int> ranks;
        int level;
        bool isOpen;
    } cases[] = {
        {{}, 101, true},
        {{}, 102, false},
        {{{101, F}}, 102, false},
        {{{101, C}}, 102, true},
        {{{101, S}, {102, S}, {103, S}}, 201, false},
        {{{101, C}, {102, C}, {103, C}, {104, C}}, 201, false},
        {{{101, S}, {102, S}, {103, S}, {104, S}}, 201, true},
        {{{301, S}, {302, A}, {303, A}}, 304, false},
        {{{301, S}, {302, S}, {303, A}}, 304, true},
        {{{303, S}, {304, S}}, 401, false},
    };
    for (const auto& [ranks, level, isOpen] : cases) {
        // The same player goes through all the cases, so the levels of the previous one must be
        // emptied first.
        change([&ranks = ranks](outside::Player& player) {
            player.levels.clear();
            for (const auto& [played, rank] : ranks) player.levels[played] = {.score = 1, .rank = rank};
            player.items[outside::Stamina] = 30;
        });
        EXPECT_EQ(play(level, {320001}) > 0, isOpen) << level << " after " << outside::toJson(ranks);
        EXPECT_EQ(known().count(outside::Stamina) < 30, isOpen);
    }
}

TEST_F(LevelServer, TheNextChapterWantsItsGoals)
{
    // Refused with 5 until level 103 is cleared; after that the stars decide. An S is worth three,
    // so 103 and 101 together make the six.
    EXPECT_EQ(ann.ask("/getca", R"("chapter":2)"), 5);
    change([](outside::Player& player) { player.levels[103] = {.score = 1, .rank = S}; });
    EXPECT_EQ(ann.ask("/getca", R"("chapter":2)"), 1) << "three stars of six";
    change([](outside::Player& player) { player.levels[101] = {.score = 1, .rank = S}; });
    EXPECT_EQ(ann.ask("/getca", R"("chapter":2)"), 0);
    EXPECT_EQ(ann.ask("/getca", R"("chapter":3)"), 5);
}

// As the map shows them: an outfit stays collected when a studio or an order has taken a piece of it, and of two goals
// of a kind the first holds.
TEST_F(LevelServer, TheGoalsOfAChapterAreThoseOfTheMap)
{
    OutfitsTemplate outfit;
    outfit.Key = "7";
    outfit.part1 = 320001, outfit.part2 = 380001;
    tables.world.set<OutfitsTemplate>({outfit});
    ChapterTemplate garden, harbour;
    garden.Key = "1", garden.FirstSubline = 4, garden.access = 1;
    garden.targetType = "suitcollect", garden.targetPara = 7;
    harbour.Key = "2", harbour.access = 1;
    tables.world.set<ChapterTemplate>({garden, harbour});
    hasCleared({101, 102, 103});
    change([](outside::Player& player) { player.change(380001, -1, 0); });
    EXPECT_EQ(ann.ask("/getca", R"("chapter":2)"), 0);

    // Three levels at S give exactly 9 stars. The 99 of the second goal is out of reach, so the
    // chapter opens because the first of the two is the one that counts.
    garden.targetType = garden.targetType2 = "starcollect";
    garden.targetPara = 9, garden.targetPara2 = 99;
    tables.world.set<ChapterTemplate>({garden, harbour});
    EXPECT_EQ(ann.ask("/getca", R"("chapter":2)"), 0);
}

} // namespace
