/*
 * Plays the voting booth by tapping, and compares the client's vote count, the server's tally of
 * wins and the gifts received. A vote goes to one of the two entrants shown, ten votes make a
 * series, and after each series the booth moves to another contest. Later tests disturb this
 * course with one-sided votes, lost replies, refused requests and contests that close meanwhile.
 * In these cases a vote may count only once, and she must still be able to go on.
 */
#include "Classes/game/friend/FriendManager.h"
#include "events/contests/voting/ContestVote.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Contests.h"
#include "outside/server/friends/Friends.h"
#include "tests/contests/Contests.h"

class Voting : public Contests {
protected:
    // A set, so two pairs compare as equal whichever side each entrant stands on.
    std::set<int> shownCodes() { return {booth().pair().value()[0].code, booth().pair().value()[1].code}; }
    // Reads the entry in the contest the booth shows now. Call it before the booth moves on, or it
    // looks for the entrant in another contest.
    int winsOf(int entrant)
    {
        int wins = 0;
        servers.game.change([&](outside::World& world) {
            wins = world.rows<outside::ContestEntry>().at({booth().contestId(), entrant}).wins;
        });
        return wins;
    }
};

TEST_F(Voting, SheSkipsVotesFromContestToContestAndGetsEveryGift)
{
    arrive();
    const int gold = count(ItemId::Gold), diamonds = count(ItemId::Diamonds), trophies = count(ItemId::Trophies);
    toPortal();
    go("vote_layer", GameNumber::ContestVote);
    player.takePicture("contest-vote-start");
    tap("button_40020", 1.2);
    tapIn("daily_bonus_gift002", "daily_gift_icon");
    player.takePicture("contest-vote");

    const std::set<int> skipped = shownCodes();
    tap("equal_icon");
    for (const int entrant : shownCodes()) EXPECT_FALSE(skipped.contains(entrant));
    EXPECT_EQ(known().voteCount, 0);

    const int liked = (*booth().pair())[0].code;
    for (int votes = 1; votes <= 40; ++votes) {
        const int contest = booth().contestId();
        // The sides alternate from vote to vote, so no streak builds up and no penalty disturbs
        // the forty votes. The first goes to index 0, the entrant noted above.
        vote(votes % 2 == 0);
        ASSERT_EQ(known().voteCount, votes);
        if (votes == 1) EXPECT_EQ(winsOf(liked), 1);
        // The contest must change after votes 10, 20, 30 and 40 and at no other time. Each change
        // is followed by a dialog that has to be answered before the next vote.
        ASSERT_EQ(booth().contestId() != contest, votes % 10 == 0) << votes;
        if (votes % 10 == 0) tap("button_40020", 1.2);
        if (votes == 12) {
            EXPECT_EQ(player.read("daily_bonus_count_txt"), "Votes today  12/30");
            EXPECT_TRUE(showsIn("daily_bonus_gift002", "bonus_claimed_icon"));
            EXPECT_FALSE(showsIn("daily_bonus_gift003", "bonus_claimed_icon"));
        }
        // The thirty daily votes are done by now, and the count towards the next surprise starts
        // afresh: 33 votes are 3 of 10.
        if (votes == 33) EXPECT_EQ(player.read("random_bonus_count_txt"), "Next surprise 3/10");
    }
    EXPECT_EQ(count(ItemId::Gold), gold + 200 + 400);
    EXPECT_EQ(count(ItemId::Trophies), trophies + 5);
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 5);
    // An absolute number, unlike the three checks above, which compare with what she had at the
    // start.
    EXPECT_EQ(count(ItemId::ContestTickets), 4);
    EXPECT_FALSE(player.find("debuff_layer"));
    go("back_button", GameNumber::ContestPortal);
    // Forty votes were cast, but the portal shows no more than the daily thirty.
    EXPECT_EQ(player.read("vote_daily_total_label"), "30/30");
    expectBooksStayBalanced();
    nextDay();
    EXPECT_EQ(known().voteCount, 0);
    expectBooksBalance();
}

TEST_F(Voting, ASeriesGoesOnWhereSheLeftIt)
{
    arrive();
    // The contest must still be open for votes after the next day has come, so the one with the
    // most time left is chosen.
    known().voteContestId = std::ranges::max(known().contestLists[ContestType::Voting]); // the last to close
    toBooth();
    nextDay(); // while she looks at a pair
    const int contest = booth().contestId();
    // Eight votes here, one after coming again and one more make ten. The contest changes only
    // with the last, so the series was kept both times she left.
    for (int i = 0; i < 8; ++i) vote(i % 2);
    go("back_button", GameNumber::ContestPortal);
    go("vote_layer", GameNumber::ContestVote);
    EXPECT_EQ(booth().contestId(), contest);
    comeAgain();
    toBooth();
    vote(0);
    EXPECT_EQ(booth().contestId(), contest);
    vote(1);
    EXPECT_NE(booth().contestId(), contest);
    go("button_40019", GameNumber::ContestPortal);
}

TEST_F(Voting, SheAsksOneEntrantToBeHerFriendAndAcceptsTheOther)
{
    arrive();
    constexpr int Celeste = 200060; // has a full list
    FriendManager* friends = FriendManager::instance();
    toBooth();
    const auto isAskingOrFull = [&](int entrant) {
        return friends->isInFriendListByFriendType(entrant, FriendType::Asking) || entrant == Celeste;
    };
    // Skips pairs until neither entrant has already asked her nor is Celeste, whose full list
    // would get in the way. It gives up after twenty pairs.
    for (int i = 0; i < 20 && std::ranges::any_of(shownCodes(), isAskingOrFull); ++i) tap("equal_icon");
    const int stranger = (*booth().pair())[0].code, admirer = (*booth().pair())[1].code;
    // The admirer asks on the server behind the client's back. The list has to be refreshed before
    // the vote, or the button could not offer to accept.
    onServer([this](outside::Player& she) { outside::ask(she, code, now()); }, admirer);
    friends->refreshFriendList(FriendType::Asking, true);
    player.wait(1);

    tap("model001_like_icon");
    EXPECT_EQ(player.read("player002_accept_label"), "Accept");
    player.takePicture("contest-voted");
    tap("player001_add_button", 1.1);
    EXPECT_EQ(friends->relationTo(stranger), FriendType::Asked);
    // The second tap on the same button must not send another request.
    tap("player001_add_button", 1.1);
    EXPECT_EQ(sent("/frequest"), 1u);
    tap("player002_add_button");
    EXPECT_EQ(friends->relationTo(admirer), FriendType::Game);
    EXPECT_FALSE(player.sees("Accept"));
    expectBooksStayBalanced();
}

TEST_F(Voting, OneSideOnlyBringsThePenaltyAndMovesNoRanking)
{
    arrive();
    toBooth();
    // Seventeen votes for one side are still tolerated at this pace, and the eighteenth is judged
    // as spam. The tenth ends a series, so its dialog is answered on the way.
    for (int votes = 1; votes <= 17; ++votes) {
        vote(0);
        if (votes == 10) tap("button_40020", 1.2);
    }
    EXPECT_FALSE(player.find("debuff_layer"));
    const int liked = (*booth().pair())[0].code, wins = winsOf(liked);
    player.wait(1);
    tap("model001_like_icon");
    EXPECT_TRUE(says("911023"));
    // The spam vote uses up one of her votes, as the count of 18 shows, but gives the entrant no
    // win.
    EXPECT_EQ(winsOf(liked), wins);
    EXPECT_EQ(known().voteCount, 18);
    closePopups();
    player.wait(1.5);
    tap("debuff_btn");
    player.takePicture("contest-penalty");

    expectBooksStayBalanced();
    toBooth();
    EXPECT_TRUE(player.find("debuff_layer"));
    // A first penalty lasts an hour from the vote. The short wait after it gives the booth time to
    // notice that it is over.
    passTime(Hour);
    player.wait(1.1);
    EXPECT_FALSE(player.find("debuff_layer"));
}

TEST_F(Voting, AVoteWithAGiftCountsOnceWhicheverSheLikesAtTheSecondTry)
{
    // With four votes already counted, the next is the fifth, which brings a gift of 200 gold.
    arrive({.prepare = [](outside::Player& she) { she.state<outside::Contestant>().votesToday = 4; }});
    const int gold = count(ItemId::Gold);
    toBooth();
    const std::set<int> judged = shownCodes();
    // The first try likes one entrant and the second the other. Only one vote may count, so the
    // total is 5, not 6, and the gold comes once.
    expectCountsOnce(
        "/comvote", [this] { tap("model001_like_icon"); }, [this] { tap("model002_like_icon"); });
    EXPECT_EQ(known().voteCount, 5);
    EXPECT_EQ(count(ItemId::Gold), gold + 200);
    closePopups();
    // This tap only brings the next pair, and no further vote is sent. The vote after it counts as
    // the sixth.
    tap("model002_like_icon"); // as she has been told
    EXPECT_NE(shownCodes(), judged);
    EXPECT_EQ(sent("/comvote"), 1u);
    vote(1);
    EXPECT_EQ(known().voteCount, 6);
    expectBooksBalance();
}

TEST_F(Voting, BetweenADialogAndTheNextPairNothingTakesATap)
{
    arrive({.prepare = [](outside::Player& she) { she.state<outside::Contestant>().votesToday = 4; }});
    toBooth();
    tap("model001_like_icon");
    player.tap(Vec2{20, 20});
    player.wait(0.35);
    player.tap("model001_like_icon");
    EXPECT_TRUE(player.waitFor("item_detail"));
    EXPECT_EQ(sent("/comvote"), 1u);
}

TEST_F(Voting, SkippingAfterALostReplyBringsTheVoteAndItsGift)
{
    arrive({.prepare = [](outside::Player& she) { she.state<outside::Contestant>().votesToday = 4; }});
    const int gold = count(ItemId::Gold);
    toBooth();
    // The second try is a skip instead of a vote. It must still bring in the vote whose reply was
    // lost, with its gift, instead of passing over it.
    expectCountsOnce(
        "/comvote", [this] { tap("model001_like_icon"); }, [this] { tap("equal_icon"); });
    EXPECT_EQ(known().voteCount, 5);
    EXPECT_EQ(count(ItemId::Gold), gold + 200);

    // Two dialogs are waiting, and each needs a tap and time to go before the skip button can be
    // reached.
    for (int dialogs = 2; dialogs > 0; --dialogs) {
        player.tap(Vec2{20, 20});
        player.wait(1.5);
    }
    const std::set<int> skipped = shownCodes();
    tap("equal_icon");
    EXPECT_NE(shownCodes(), skipped);
    EXPECT_EQ(sent("/comvote"), 1u);
}

TEST_F(Voting, APairWhoseClothesAreFetchedSlidesInUnderTheCover)
{
    arrive();
    toBooth();
    loseClothesPackage();
    servers.game.change([](outside::World& world) {
        // All sixty residents get the hat from the lost package, so whichever pair is dealt next
        // has clothes to fetch.
        for (int resident = 200001; resident <= 200060; ++resident)
            world.rows<outside::ContestEntry>().at({booth().contestId(), resident}).outfit.worn[39] = HatOfPackage;
    });
    const Node* look = player.find("model001_layer");
    const float place = look->x();
    player.tap("equal_icon");
    // Catches the slide halfway, once the figure is more than 100 to the left of its place. The
    // cover must still be on then and be gone 0.6 seconds later.
    ASSERT_TRUE(player.waitUntil([&] { return look->x() < place - 100; }, 2));
    EXPECT_TRUE(booth().isCovered());
    player.wait(0.6);
    EXPECT_FALSE(booth().isCovered());
    vote(0);
    EXPECT_EQ(known().voteCount, 1);
}

TEST_F(Voting, FailedRequestsLeaveHerAWayOn)
{
    arrive();
    toPortal();
    // One request after another is refused, each only once: first the penalty time, then the pair,
    // then the vote. After each refusal a button must lead on, and the refused vote may not count.
    refuseNext("/getvotecheattime", 9);
    go("vote_layer", GameNumber::ContestVote);
    tap("button_001", 1.2);
    refuseNext("/comgetversus", 9);
    tap("button_40020", 1.2);
    EXPECT_TRUE(says("400002"));
    EXPECT_FALSE(booth().isCovered() || player.find("model001_like_icon"));

    // There is no pair on the screen after the refusal, so the skip button serves to ask for one
    // again.
    tap("equal_icon", 3);
    refuseNext("/comvote", 1);
    tap("model002_like_icon");
    EXPECT_TRUE(says("1716"));
    EXPECT_EQ(known().voteCount, 0);
    vote(1);
    EXPECT_EQ(known().voteCount, 1);
    expectBooksBalance();
}

TEST_F(Voting, AContestThatClosesMeanwhileOffersAnother)
{
    arrive();
    toBooth();
    for (const char* button : {"model001_like_icon", "equal_icon"}) {
        const int closed = booth().contestId();
        // Voting lasts two days, so the contest on the screen has closed by now. The client must
        // notice this itself, as no vote is sent for either button.
        passTime(2 * Day);
        player.wait(1);
        tap(button);
        EXPECT_TRUE(says("911104")) << button;
        EXPECT_EQ(sent("/comvote"), 0u);
        tap("button_002");
        // Contests that were open for votes before the jump are over too, so the one offered must
        // come after both the closed one and Tea.
        EXPECT_GT(booth().contestId(), std::max(closed, Tea));
        tap("button_40020", 1.2);
    }
    vote(0);
    EXPECT_EQ(known().voteCount, 1);
    expectBooksBalance();
}
