/*
 * Plays the guessing contest from the player's screen and, in the last test, through bare requests
 * of a second account. The fixture reads votes and extras from the server's rows and works out the
 * scores itself, so a test can pick the right or the wrong picture on purpose. What a tap does is
 * then checked in the labels, in the model and in the count of requests that reached the server.
 * Time is moved by hand, because new attempts, the daily limit on purchases and the closing
 * letters hang on it.
 */
#include "events/ActivityScene.h"
#include "outside/server/events/Contests.h"
#include "tests/event_teams/Teams.h"

namespace {

constexpr int Quiz = 3802, Stall = 3803, Badges = 53802;

class Guessing : public Teams {
protected:
    // Adds to a base of 100 a quarter of the votes, rounded to the nearest whole, and the two
    // extras of the entry. Ten votes give (10 + 2) / 4 = 3, so 103 before para and unworn. The
    // formula has to agree with the server's, since the first test compares the result with the
    // score on the screen.
    int scoreOf(int contest, int entrant)
    {
        int score = 0;
        servers.game.change([&](outside::World& world) {
            const auto& entry = world.rows<outside::ContestEntry>().at({contest, entrant});
            const int votes = world.rows<outside::Contest>().at(contest).votes.at(entrant);
            score = 100 + (votes + 2) / 4 + entry.para + entry.unworn;
        });
        return score;
    }
    std::string button(bool rightOne)
    {
        const int contest = model().guessCompetitionId;
        // The comparison is strict: with equal scores leftWins is false and the second picture
        // would pass for the right one.
        const bool leftWins =
            scoreOf(contest, model().guessPlayerA->code) > scoreOf(contest, model().guessPlayerB->code);
        // Comparing the two flags covers all four cases. If the left one loses and a wrong answer
        // is wanted, both are false, thus equal, and the left button is the one to tap.
        return leftWins == rightOne ? "model001_like_icon" : "model002_like_icon";
    }
    // Expects that a vote has just been tapped. It waits for the verdict, closes it and keeps
    // tapping a picture while the next pair is on its way, which must not cost an attempt.
    void seeVerdict(bool wasRight, const std::string& picture = {})
    {
        // A failed assertion leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(player.waitFor(wasRight ? "congrats" : "fail", 3));
        player.wait(0.5);
        if (!picture.empty()) player.takePicture(picture);
        // Read once the verdict is up, so the vote just given is already taken off and only a
        // further one would change the number.
        const int attempts = model().guessVoteNum;
        // The place is looked up before the verdict is closed, so the taps below can go to a fixed
        // point whatever becomes of the button meanwhile.
        const Vec2 like = Player::middleOf(player.find("model001_like_icon"));
        player.tap(Vec2{6, 6});
        for (int taps = 0; taps < 6; ++taps) player.wait(0.15), player.tap(like);
        EXPECT_EQ(model().guessVoteNum, attempts) << "she hasn't seen the next pair yet";
        player.wait(1);
    }
};

TEST_F(Guessing, SheGuessesUntilNoAttemptIsLeftAndBuysMore)
{
    arrive({.items = {{ItemId::Diamonds, 35}}, .day = 1});
    ASSERT_TRUE(openEvent(Quiz));
    player.wait(1);
    EXPECT_EQ(player.read("quizzes_times_label"), "Attempts left: 10");
    EXPECT_FALSE(player.find("selfrank_layer"));
    tap("help_btn");
    EXPECT_TRUE(says("2685"));
    tapBeside();
    tap("1st_reward_layer");
    EXPECT_TRUE(player.sees("x5000"));
    tapBeside();
    go("button_10103", GameNumber::GuessScoreVoteScene);
    player.takePicture("guess-pair");

    // Names and scores are taken before the vote, because afterwards the model may already hold
    // the next pair.
    const std::string first = button(true);
    const int best = std::max(scoreOf(model().guessCompetitionId, model().guessPlayerA->code),
                              scoreOf(model().guessCompetitionId, model().guessPlayerB->code));
    expectCountsOnce("/voteguessscore", [&] { tap(first, 0); });
    player.wait(0.5);
    player.takePicture("guess-scores");
    ASSERT_TRUE(player.waitFor("congrats", 3));
    // The first eight characters, such as "model001", are shared by the button and the score label
    // of the same side.
    EXPECT_EQ(player.read(first.substr(0, 8) + "_high_score_num_label"), std::to_string(best) + ".00");
    seeVerdict(true, "guess-right");
    // A double tap must count as one vote: after this one and the right one before it, the loop
    // below starts with 8 of 10 attempts.
    tapTwice(button(false));
    ASSERT_TRUE(player.waitFor("fail", 3));
    EXPECT_EQ(player.read("eventpoint_label"), "10(+3)");
    seeVerdict(false, "guess-wrong");
    for (int left = 8; left > 0; --left) {
        tap(button(true), 0);
        seeVerdict(true);
    }
    // Nine right answers at 10 badges and one wrong at 3 make 93.
    EXPECT_EQ(count(Badges), 93);

    const std::size_t votes = sent("/voteguessscore");
    // Without attempts the same tap offers more for sale instead of sending a vote.
    tap("model001_like_icon");
    EXPECT_EQ(sent("/voteguessscore"), votes);
    // Six taps on purpose, one more than the limit; the number stays at five, and the price at 50.
    for (int taps = 0; taps < 6; ++taps) tap("buy_add_btn", 0.1);
    EXPECT_EQ(player.read("cost_gems_count_label"), "50") << "five a day";
    player.takePicture("guess-buy");
    // Five would cost 50 and she has 35, so the client has to refuse by itself, without a request.
    tap("button_10024");
    EXPECT_EQ(sent("/buyguessscoretimes"), 0u);
    tapBeside();
    // Three less than five leaves two attempts for 20 diamonds, and 35 - 20 = 15 remain.
    for (int taps = 0; taps < 3; ++taps) tap("buy_reduce_btn", 0.1);
    expectCountsOnce("/buyguessscoretimes", [this] { tapTwice("button_10024"); });
    EXPECT_EQ(count(ItemId::Diamonds), 15);
    player.wait(0.5);
    tap(button(true), 0);
    seeVerdict(true);

    go("back_button", GameNumber::ActivityScene);
    EXPECT_EQ(player.read("quizzes_times_label"), "Attempts left: 1");
    // The 93 points from before and 10 for the bought attempt.
    EXPECT_EQ(player.read("selfranking_point_label"), "103");
    player.takePicture("guess-page");
    tap("ranking_refresh_btn");
    EXPECT_TRUE(says("400008"));
    tap("exchange_btn");
    EXPECT_EQ(player.waitForScene<ActivityScene>()->currentEvent(), Stall);
    player.wait(3);
    player.takePicture("guess-stall");
    backToMap();
    ASSERT_TRUE(openEvent(Quiz));
    tap("addtimes_btn");
    // The day turns while the purchase popup is open. Both the popup and the page beneath have to
    // follow: one attempt left over and ten new ones make 11.
    nextDay();
    EXPECT_EQ(player.read("quizzestime_label"), "Attempts left: 11") << "before she buys more";
    tapBeside();
    EXPECT_EQ(player.read("quizzes_times_label"), "Attempts left: 11");
    backToMap();
    expectBooksStayBalanced();

    ASSERT_TRUE(openEvent(Quiz));
    const std::size_t bought = sent("/buyguessscoretimes");
    tap("addtimes_btn");
    // The event ends behind the open popup. Buying and then voting must both be answered with the
    // message, and no purchase may be sent.
    passTime(28 * Day);
    tap("button_10024");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/buyguessscoretimes"), bought);
    closePopups();
    player.wait(3);
    tap("button_10103");
    EXPECT_TRUE(says("2412"));
    comeAgain(); // after so long she is welcomed back, which only a save tells
    expectBooksBalance();
    const auto letters = lettersCalled("The Sharp Eye Quiz is over");
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters.front().items, (outside::Items{{ItemId::Gold, 500}, {ItemId::Diamonds, 10}}));
}

TEST_F(Guessing, AJudgedPairIsGoneAlsoWhenNoOtherComesWithTheVerdict)
{
    arrive({.day = 1});
    ASSERT_TRUE(openEvent(Quiz));
    player.wait(1);
    go("button_10103", GameNumber::GuessScoreVoteScene);
    // The verdict arrives without the next pair, and the request that the client then makes for
    // one is refused. Each fault is used up by one request, so the later ones go through.
    servers.game.listener().addFault({.path = "/voteguessscore", .without = "/data/playera"});
    servers.game.listener().addFault({.path = "/getguessstwoplayer", .rt = 1});
    const std::size_t asked = sent("/getguessstwoplayer");
    tap(button(true), 0);
    ASSERT_TRUE(player.waitFor("congrats", 3));
    player.wait(0.5);
    player.tap(Vec2{6, 6});
    player.wait(1.5);
    EXPECT_EQ(sent("/getguessstwoplayer"), asked + 1);
    EXPECT_TRUE(says("1723"));
    expectBooksBalance();

    // The judged pair must not be voted on again: this tap asks for a new pair, and the number of
    // votes sent stays at one.
    tap("model001_like_icon");
    EXPECT_EQ(sent("/getguessstwoplayer"), asked + 2);
    EXPECT_EQ(sent("/voteguessscore"), 1u);
    player.wait(1);
    tap(button(false), 0);
    seeVerdict(false);
    EXPECT_EQ(model().guessVoteNum, 8);
    expectBooksBalance();
}

TEST_F(Guessing, AVerdictThatComesLateNamesItsBadgesOnce)
{
    arrive({.day = 1});
    ASSERT_TRUE(openEvent(Quiz));
    player.wait(1);
    go("button_10103", GameNumber::GuessScoreVoteScene);
    // The server counts the vote but its reply is lost, and the first question after its outcome
    // is lost too. So the client knows nothing of the badges for a while.
    servers.game.listener().addFault({.path = "/voteguessscore", .dropAfter = true});
    servers.game.listener().addFault({.path = "/gettransaction", .dropBefore = true});
    const std::string right = button(true), wrong = button(false);
    tap(right, 3);
    EXPECT_EQ(count(Badges), 0);
    // The tap on the other picture brings the verdict of the first vote. It is the right one and
    // pays 10 badges, with nothing added for a second vote.
    tap(wrong, 0);
    ASSERT_TRUE(player.waitFor("congrats", 4));
    player.wait(0.5);
    player.takePicture("guess-late");
    EXPECT_FALSE(player.find("item_detail"));
    EXPECT_EQ(count(Badges), 10);
    expectBooksBalance();
}

TEST_F(Guessing, TheServerJudgesOnlyWhatItHasDealtAndOnlyOnce)
{
    arrive();
    wire::Player& she = secondAccount();
    // The contest isn't open yet on the day she arrives; a day later the same request is granted.
    EXPECT_NE(she.askAnew("/getguessstwoplayer"), 0);
    passTime(Day);
    // Builds the vote from the reply that came last, so it has to be called before another request
    // replaces that reply.
    const auto voteOnPair = [&](bool swapped = false) {
        return R"("activity_id":3802,"competition_id":)" + std::to_string(she.number("/competition_id")) +
               R"(,"winner":)" + std::to_string(she.number(swapped ? "/playerb/code" : "/playera/code")) +
               R"(,"loser":)" + std::to_string(she.number(swapped ? "/playera/code" : "/playerb/code"));
    };
    ASSERT_EQ(she.askAnew("/getguessstwoplayer"), 0);
    // Asking again deals another pair, and with that a vote on this first one is refused.
    const std::string dropped = voteOnPair();
    for (const char* secret : {"/playera/ranking", "/playera/win", "/playera/final_score"})
        EXPECT_FALSE(she.has(secret));
    ASSERT_EQ(she.askAnew("/getguessstwoplayer"), 0);
    const std::string vote = voteOnPair(), otherWay = voteOnPair(true);
    EXPECT_NE(she.askAnew("/voteguessscore", dropped), 0);
    ASSERT_EQ(she.askAnew("/voteguessscore", vote), 0);
    const int64_t points = she.number("/socre");
    const std::string next = voteOnPair();
    // A second vote on a judged pair is answered with the first verdict: the points and the next
    // pair stay the same, though the winner is now the other one.
    ASSERT_EQ(she.askAnew("/voteguessscore", otherWay), 0);
    EXPECT_EQ(she.number("/socre"), points);
    EXPECT_EQ(voteOnPair(), next);
    // Nine are left of ten, so the repeated vote has cost nothing. No pair may have equal scores,
    // as it would have no right answer.
    for (int left = 9; left > 0; --left) {
        ASSERT_EQ(she.askAnew("/voteguessscore", voteOnPair()), 0);
        EXPECT_NE(she.number("/player_socre_winner"), she.number("/playerbr_socre_loser"));
    }
    EXPECT_NE(she.askAnew("/voteguessscore", voteOnPair()), 0) << "no attempt is left";

    const auto buy = [&](int number) {
        return she.askAnew("/buyguessscoretimes", R"("activity_id":3802,"number":)" + std::to_string(number));
    };
    for (const int wrong : {0, -1, 6}) EXPECT_NE(buy(wrong), 0) << wrong;
    // Four are allowed, but two more would make six on one day, over the limit of five. The next
    // day five can be bought again.
    EXPECT_EQ(buy(4), 0);
    EXPECT_NE(buy(2), 0);
    passTime(Day);
    EXPECT_EQ(buy(5), 0);
    she.ask("/getsave");
    // Four bought, ten for the new day and five bought make 19.
    EXPECT_EQ(she.number("/save/guess_score_info/vote_num"), 19);

    const auto pointsOfTheBest = [&] {
        EXPECT_EQ(she.askAnew("/getrankguessscore", R"("activity_id":3802)"), 0);
        return she.number("/ranklist/rank/0/score");
    };
    EXPECT_LT(pointsOfTheBest(), 200);
    passTime(25 * Day);
    EXPECT_GT(pointsOfTheBest(), 2000) << "the neighbours have gone on guessing";
    // Lifts her to the top just before the end, so that the letter holds the prize for the first
    // place.
    servers.game.change([&](outside::World& world) {
        world.rows<outside::GuessPoints>().at({Quiz, she.code}).points = 9999;
    });
    passTime(3 * Day);
    she.ask("/getsave");
    EXPECT_EQ(she.number("/save/guess_score_info/vote_num"), 0) << "they would be added to those of the next run";
    const auto letters = lettersCalled("The Sharp Eye Quiz is over", she.code);
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters.front().items.at(ItemId::Diamonds), 110) << "the first prize, and what all get";
}

} // namespace
