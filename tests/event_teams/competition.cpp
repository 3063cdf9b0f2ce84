/*
 * Follows a cup that is made up of clothing contests, from the first entry to the letter after its
 * end. One player walks through the client's pages, while extra accounts send requests to the
 * server to try out the rules that the pages would hide. Entering a contest earns laurels at once,
 * which a stall exchanges for goods, whereas the prize for the final ranking has to wait until the
 * contests are judged. Each test therefore enters first and then moves the clock through judging,
 * results and end.
 */
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "config/tables/Contests.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/ContestRequests.h"
#include "outside/server/events/Contests.h"
#include "outside/server/events/Events.h"
#include "outside/server/friends/Friends.h"
#include "tests/event_teams/Teams.h"

namespace {

// The tests share this timetable: entries count from day 1, judging is still going on at day 5,
// results can be claimed at day 7, and by day 9 the cup is over and the letters are due. A change
// to the cup's dates shifts the passTime steps in nearly every test.
constexpr int Cup = 3804, Laurels = 53803, Hazel = 200001;
constexpr char OfCup[] = R"("activity_id":3804)";

class Competition : public Teams {
protected:
    // Finds the list as the first child of the named area, which must have one. The result is null
    // if the area is missing or that child is another kind of node.
    LazyRowList* list(const std::string& area)
    {
        const Node* place = player.find(area);
        return place ? dynamic_cast<LazyRowList*>(place->children().front().get()) : nullptr;
    }
    // Popups are not closed here, so a caller that has one open must close it first, as is done
    // after the visit to the stall.
    void comeBackAfter(int64_t seconds)
    {
        backToMap();
        passTime(seconds);
        comeAgain();
        ASSERT_TRUE(openEvent(Cup));
        player.wait(1);
    }
};

TEST_F(Competition, SheEntersIsRankedAndClaims)
{
    arrive({.day = 1});
    // The friendships are made on the server behind the client's back, so she has to come again
    // before the friend ranking can know of them.
    servers.game.change([this](outside::World& world) {
        for (const int other : {Hazel, Hazel + 3, Hazel + 7, Hazel + 9})
            outside::befriend(world.players.at(code), world.players.at(other), now());
    });
    comeAgain();
    ASSERT_TRUE(openEvent(Cup));
    player.wait(1);
    player.takePicture("cup-rewards");
    tap("result_layer");
    EXPECT_TRUE(says("2712"));
    tap("ranking_layer");
    EXPECT_FALSE(player.find("my_rank_layer"));

    go("competition_btn", GameNumber::ContestPortal);
    go("challenge_layer", GameNumber::ContestList);
    // The first pass enters with a dress and the hat, the second enters the same contest again
    // with another dress. That goes through a request of its own and pays for the new dress only.
    for (const int dress : {RedDress, 320008}) {
        go("contest_31011", GameNumber::ContestSummary);
        go("button_10010", GameNumber::ContestRoom);
        wear(dress == RedDress ? std::vector{dress, StrawHat} : std::vector{dress});
        tap("dress_icon");
        player.takePicture("cup-room");
        if (dress == RedDress)
            tap("submit_button");
        else
            expectCountsOnce("/comreenroll", [this] { tap("submit_button"); });
        go("save_btn", GameNumber::ContestList);
    }
    EXPECT_EQ(count(Laurels), 8) << "the hat pays only once";
    go("back_button", GameNumber::ContestPortal);
    go("back_button", GameNumber::ActivityScene);
    ASSERT_TRUE(player.find("my_rank_layer")) << "she is back on the same tab";
    ASSERT_TRUE(model().competitionSelfRank);
    const int early = model().competitionSelfRank->score;
    EXPECT_EQ(std::ranges::count(model().competitionRankList, code, &CompetitionEventRank::playerId), 1);

    const auto stranger = std::ranges::find_if(model().competitionRankList, [](const auto& one) {
        return FriendManager::instance()->relationTo(one.playerId) == FriendType::Stranger;
    });
    const int asked = stranger->playerId;
    // The rows stand in the order of the model's ranking, so the stranger's distance from its
    // beginning is also the index of her row. The iterator holds only as long as that ranking
    // isn't replaced.
    const auto* row =
        list("rank_rect")->rowAt<LazyRow>(static_cast<int>(stranger - model().competitionRankList.begin()));
    player.tap(row->parts().find<Node>("rank_line_add_btn"));
    player.wait(3);
    EXPECT_TRUE(row->parts().find<Node>("rank_line_sent_icon")->isVisible());
    onServer([asked](outside::Player& her) { EXPECT_TRUE(her.asked.contains(asked)); });
    player.takePicture("cup-ranking");
    player.tap(row->parts().find<Node>("rank_line_visit_btn"));
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    player.wait(1);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
    player.wait(1);
    tap("range02_layer");
    EXPECT_TRUE(list("rank_rect")->rows<LazyRow>().back()->hasView());
    player.takePicture("cup-ranking-end");
    tap("activity_friend_rank_layer");
    // Four friends and herself.
    EXPECT_EQ(list("rank_list_rect")->getItemCount(), 5);
    player.takePicture("cup-friends");

    tap("activity_shop_btn");
    // Every good has a button of the same name, so the button is looked up inside the item at this
    // index, counted from 0.
    const auto good = [this](int index) {
        auto* goods = dynamic_cast<QzScrollLayer*>(player.find("exchange_list_rect")->children().front().get());
        player.tap(goods->getItem(index)->getContentNode()->findByName("exchange_btn"));
        player.wait(0.6);
    };
    // With 8 laurels she can't afford the first good. The fourth costs 3, which leaves the 5 read
    // below.
    good(0);
    EXPECT_TRUE(says("2415"));
    expectCountsOnce("/rcvactivityreward", [&] { good(3); });
    player.wait(1);
    tapBeside();
    player.wait(3);
    EXPECT_EQ(player.read("token_count_label"), "5");
    player.takePicture("cup-stall");
    closePopups();

    comeBackAfter(4 * Day);
    EXPECT_TRUE(player.find("result_waiting_frame") && !player.find("competition_btn"));
    EXPECT_GT(model().competitionSelfRank->score, early + 100) << "the votes count now";
    player.takePicture("cup-pending");
    tap("result_layer");
    EXPECT_TRUE(says("2712"));

    comeBackAfter(2 * Day);
    tap("result_layer");
    player.takePicture("cup-result");
    EXPECT_EQ(model().competitionSelfRank->rankString, "100%") << "the residents have entered them all";
    const int diamonds = count(ItemId::Diamonds);
    expectCountsOnce("/getcompetitionreward", [this] { tapTwice("button_40157"); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 10);
    EXPECT_TRUE(player.find("activity_claimed_btn"));
    // Loading everything anew without letting time pass shows that the claim is kept by the server
    // and not just by the open page.
    comeBackAfter(0);
    tap("result_layer");
    EXPECT_TRUE(player.find("activity_claimed_btn"));
    expectBooksStayBalanced();
}

TEST_F(Competition, ABeginnerCanEnterWhateverCounts)
{
    arrive({.cleared = 203, .day = 1});
    int contests = 0;
    // Moves on day by day until the cup stops running and looks at the contests open on each day.
    // One that stays open for two days is counted twice. The minimum of 4 keeps the test from
    // passing when no contest was open at all.
    for (; ActivityModel::getCompetitionEventState(Cup) == ActivityModel::CompetitionPhase::Running; passTime(Day))
        for (const CompetitionTemplate& row : CompetitionTemplate::all())
            if (ContestHelper::getContestStatus(row.id()) == ContestHelper::Open) {
                EXPECT_FALSE(ContestHelper::isLocked(row.id())) << row.name;
                ++contests;
            }
    EXPECT_GE(contests, 4);
    EXPECT_TRUE(ContestHelper::isLocked(31014)) << "the next one";
}

TEST_F(Competition, AContestOfItsLastHoursUsesUpNoPiece)
{
    arrive({.day = 7});
    ClothesSet outfit = ClothesSet::getDefaultSet();
    outfit.setItem(DressType::Dress, RedDress);
    outfit.setItem(DressType::Head, StrawHat);
    int entered = 0;
    for (const int contest : ContestHelper::getOpeningContestList()) { // some ask for other clothes
        // The answer comes later, through the callback, so the wait must give it time to set
        // entered before the next round looks at it; otherwise a second contest could be entered
        // as well. The contest is captured by value because the loop variable is gone by then.
        if (entered == 0) ContestRequests::enrol(contest, outfit, Cup, [&, contest](ItemCount) { entered = contest; });
        player.wait(0.5);
    }
    ASSERT_NE(entered, 0);
    EXPECT_EQ(count(Laurels), 0);
    expectBooksBalance();

    PBase::getInstance()->openScene(GameNumber::ContestRoom,
                                    ContestRoomCommand::create(entered, ClothesSet::getDefaultSet()));
    ASSERT_TRUE(reaches(GameNumber::ContestRoom));
    EXPECT_FALSE(PBase::getInstance()->need<Node>("search_button")->isVisible())
        << "it looks for pieces that bring laurels";
}

TEST_F(Competition, TheServerCountsOnlyWhatBelongsToIt)
{
    arrive();
    wire::Player &early = secondAccount(), &idle = secondAccount(), &she = secondAccount();
    const auto enter = [&](wire::Player& who, int contest) {
        return who.askAnew("/comenroll", std::string(OfCup) +
                                             R"(,"hair":310001,"dress":320007,"head":390001,"comid":)" +
                                             std::to_string(contest));
    };
    ASSERT_EQ(enter(early, 31011), 0);
    // The entry itself is accepted, but it earns no laurels before the cup begins, even though the
    // request names the cup. It still gives her a right to the prize later on.
    EXPECT_FALSE(early.has("/reward/53803")) << "it hasn't begun, whatever she says";
    EXPECT_NE(early.askAnew("/getrankcompetition", OfCup), 0);
    passTime(Day);
    ASSERT_EQ(enter(she, 31011), 0);
    EXPECT_EQ(she.number("/reward/53803"), 5);

    passTime(4 * Day);
    EXPECT_NE(she.askAnew("/getcompetitionreward", OfCup), 0) << "one contest is still being judged";
    passTime(2 * Day);
    EXPECT_EQ(early.askAnew("/getcompetitionreward", OfCup), 0) << "it began before that contest closed";
    EXPECT_NE(idle.askAnew("/getcompetitionreward", OfCup), 0);
    idle.askAnew("/getrankcompetition", OfCup);
    EXPECT_FALSE(idle.has("/ranklist/friend/0"));
    she.askAnew("/getrankcompetition", OfCup);
    // Neighbouring rows with the same rank text are folded into one, so two rows of 20% add a
    // single entry. A tier that came up again further down would be added twice and fail the
    // comparison, which makes this a check of the order, too.
    std::vector<std::string> tiers;
    for (const auto& row : she.data()["ranklist"]["rank"].GetArray())
        if (tiers.empty() || tiers.back() != row["rankstring"].GetString())
            tiers.push_back(row["rankstring"].GetString());
    EXPECT_EQ(tiers, (std::vector<std::string>{"1", "2", "3", "4", "5", "20%", "50%", "80%", "100%"}));
    EXPECT_EQ(she.askAnew("/getcompetitionreward", OfCup), 0);
    EXPECT_NE(she.askAnew("/getcompetitionreward", OfCup), 0);
    passTime(2 * Day);
    EXPECT_NE(she.askAnew("/getrankcompetition", OfCup), 0);
}

TEST_F(Competition, APrizeThatSheHasNotClaimedComesByMailOnce)
{
    constexpr char letter[] = "The Laurel Cup is over";
    arrive({.day = 1});
    wire::Player &forgetful = secondAccount(), &careful = secondAccount(), &absent = secondAccount();
    for (wire::Player* she : {&forgetful, &careful})
        ASSERT_EQ(she->askAnew("/comenroll",
                               std::string(OfCup) + R"(,"hair":310001,"dress":320007,"head":390001,"comid":31011)"),
                  0);
    passTime(6 * Day + Hour);
    ASSERT_EQ(careful.askAnew("/getcompetitionreward", OfCup), 0);
    forgetful.askAnew("/getrankcompetition", OfCup);
    EXPECT_TRUE(lettersCalled(letter, forgetful.code).empty());

    passTime(2 * Day);
    // The second round asks again after the letter has been sent, and must not bring another.
    for (int times = 0; times < 2; ++times)
        for (wire::Player* she : {&forgetful, &careful, &absent}) she->askAnew("/getrankcompetition", OfCup);
    const auto letters = lettersCalled(letter, forgetful.code);
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters.front().items, (outside::Items{{ItemId::Gold, 1000}, {ItemId::Diamonds, 10}}))
        << "her clothes have earned laurels, which are spent, too";
    EXPECT_NE(letters.front().content.find("number"), std::string::npos) << "the cup has a letter of its own";
    EXPECT_TRUE(lettersCalled(letter, careful.code).empty()) << "she could spend hers, and keeps them";
    EXPECT_TRUE(lettersCalled(letter, absent.code).empty());
}

TEST_F(Competition, LaurelsThatComeAfterTheStallHasClosedAreSpentForHer)
{
    arrive({.day = 1});
    wire::Player& she = secondAccount();
    ASSERT_EQ(
        she.askAnew("/comenroll", std::string(OfCup) + R"(,"hair":310001,"dress":320007,"head":390001,"comid":31011)"),
        0);
    servers.game.change([&](outside::World& world) {
        // The entry is changed before the clock moves, so the final ranking is worked out from the
        // new value. The laurels are set, not added: the 9 replace what the entry has just earned.
        world.rows<outside::ContestEntry>().at({31011, she.code}).para = 3000;
        world.players.at(she.code).state<outside::EventProgress>().claims[3804][1] = 1; // she has the hat
        world.players.at(she.code).items[53803] = 9;                                    // and some laurels left
    });
    passTime(8 * Day + Hour);
    she.askAnew("/getrankcompetition", OfCup);
    const auto letters = lettersCalled("The Laurel Cup is over", she.code);
    // The prize and the goods bought with the laurels share one letter.
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters.front().items,
              (outside::Items{{ItemId::Gold, 6600}, {ItemId::Diamonds, 150}, {3000002, 2}, {323804, 1}}));
}

TEST_F(Competition, EachOfTwoPagesKeepsItsOwnRanking)
{
    tables.set<ActivityTemplate>({eventRow(1, ActivityType::Competition), eventRow(2, ActivityType::Competition)});
    arrive();
    script("/getrankcompetition", R"("ranklist":{"rank":[{"player_id":5,"player_name":"Wilhelmina Rose","rank":11}]})");
    ASSERT_TRUE(openEvent(1));
    player.wait(1);
    // From here on the server would answer any page with an empty ranking. Page 2 must therefore
    // report that there is none, and page 1 can show its entry afterwards only if it has kept the
    // first answer.
    script("/getrankcompetition", R"("ranklist":{})");
    tap("next_btn");
    tap("ranking_layer");
    EXPECT_TRUE(says("2699"));
    tap("prev_btn");
    tap("ranking_layer");
    // The name is cut after seven letters, and 11 takes "th" although it ends in 1.
    EXPECT_TRUE(player.sees("Wilhelm...") && player.sees("11th"));
}

} // namespace
