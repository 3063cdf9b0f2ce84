/*
 * Plays event 3506 through its page: an attempt is started, an outfit is put on in the Room and
 * submitted, and the score, attempts, rewards and messages are checked against the model, the
 * requests sent and the tracked events. enter() comes first and leaves the event's page open;
 * start() and the steps in the room follow. Several tests move the clock between two taps, so that
 * a day or the event ends halfway. The last test passes the screens by and questions the server
 * from a second account.
 */
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "events/TransformationActivityModel.h"
#include "tests/event_collections/Collecting.h"
#include "tests/support/Tracked.h"

namespace {

constexpr int Mirror = 3506, MarkedGown = 323507, MarkedGloves = 443501, Pinafore = 320007;

class Makeover : public Collecting {
protected:
    static TransformationActivityModel& model() { return *TransformationActivityModel::getInstance(); }
    // Call it only in the Room: the cast to a reference throws std::bad_cast in another scene.
    static int wornDress()
    {
        return dynamic_cast<Room&>(*PBase::getInstance()).getRoomModel()->outfit().getItem(DressType{32});
    }

    void enter(const std::map<int, int>& items)
    {
        arrive({.items = items, .day = FirstDay});
        ASSERT_TRUE(openEvent(Mirror));
        player.wait(0.5);
    }
    void start()
    {
        tap("activity_challenge_btn");
        player.tap("activity_start_bg");
    }
    // Needs an earlier attempt in the MarkedGown, which best_button is expected to put on again.
    // It ends on the event's page, so it can be called twice in a row.
    void repeatBest()
    {
        start();
        ASSERT_TRUE(reaches(GameNumber::Room));
        player.wait(1);
        tap("memory_button");
        tap("best_button");
        EXPECT_EQ(wornDress(), MarkedGown);
        player.tap("submit_button");
        ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
        goOnToThePage();
    }
};

TEST_F(Makeover, AttemptsAddUpToRewards)
{
    enter({{MarkedGown, 1}, {Pinafore, 0}, {320008, 0}, {Diamonds, 25}});
    EXPECT_TRUE(player.sees("No score yet"));
    player.takePicture("makeover-new");
    Tracked tracked(servers.journal);
    tap("activity_challenge_btn");
    player.takePicture("makeover-theme");
    player.tap("activity_start_bg");
    putOnADress();
    ASSERT_EQ(wornDress(), MarkedGown);
    tap("hint_button");
    EXPECT_TRUE(player.find("activity_text_label"));
    EXPECT_FALSE(player.find("activity_start_bg"));
    player.takePicture("makeover-hint");
    closePopups();
    const int stamina = count(Stamina);
    expectCountsOnce("/challenges", [this] { tap("submit_button"); });
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
    EXPECT_EQ(count(Stamina), stamina - 4);
    player.wait(4);
    player.takePicture("makeover-result");
    // Read before goOnToThePage() leaves the rating scene; the total to compare it with is taken
    // from the model afterwards.
    const std::string bonus = player.read("event_bonus_label");
    goOnToThePage();
    const int score = model().totalScore;
    const std::string points = std::to_string(score);
    // The last two numbers of remouldEnd are the attempt's score and the total so far, which are
    // equal after the first attempt only.
    EXPECT_EQ(
        tracked.take({"remouldStart", "remouldEnd"}),
        (Tracked::Events{"remouldStart 3506 2", "remouldStart 3506 3", "remouldEnd 3506 1 " + points + " " + points}));
    // The total includes the bonus, a tenth of the rest and so an eleventh of the whole: of 1100
    // points, 1000 are the outfit's and 100 the bonus.
    EXPECT_EQ(bonus, "Bonus +" + std::to_string(score / 11));
    EXPECT_EQ(player.read("activity_fraction_label"), std::to_string(score));
    EXPECT_EQ(player.read("activity_dailytimes_label02"), "Attempts: 2/3");

    // One of three attempts is gone, and these two take the rest. The same outfit must score the
    // same each time, or the total wouldn't be three times the first score.
    repeatBest();
    repeatBest();
    EXPECT_EQ(model().totalScore, 3 * score);
    EXPECT_EQ(tracked.take({"remouldEnd"}).back(), "remouldEnd 3506 1 " + points + " " + std::to_string(3 * score));
    player.takePicture("makeover-used-up");
    start();
    player.wait(0.5);
    EXPECT_TRUE(says("2592"));
    const int diamonds = count(Diamonds);
    expectCountsOnce("/buyactivityreformtimes", [this] {
        tap("activity_add_btn");
        tap("button_002");
    });
    // The bought attempt raises 0 to 1, while the 3 after the slash stays. That is how 4/3 comes
    // about below: three new ones for the day and this one.
    EXPECT_EQ(player.read("activity_dailynumber_label"), "Attempts: 1/3");
    EXPECT_EQ(tracked.take({"remouldStart"}).back(), "remouldStart 3506 4");
    EXPECT_EQ(count(Diamonds), diamonds - 25);
    closePopups();
    EXPECT_FALSE(player.find("activity_dailytimes_add_icon"));

    EXPECT_TRUE(player.find("activity_reddot_icon"));
    tap("activity_rewards_btn");
    player.wait(3);
    player.takePicture("makeover-rewards");
    expectCountsOnce("/rcvactivityreward", [this] { tapIn("award_0", "activity_claim_btn"); });
    takeRewards();
    EXPECT_EQ(count(MarkedGloves), 1);
    EXPECT_TRUE(player.read("collect_label").ends_with("1/6"));
    expectBooksBalance();

    comeAgain();
    ASSERT_TRUE(openEvent(Mirror));
    EXPECT_EQ(player.read("activity_fraction_label"), std::to_string(3 * score));
    EXPECT_EQ(model().times, 1);
    const int theme = model().curThemes;
    nextDay();
    EXPECT_TRUE(player.seesSoon("Attempts: 4/3")) << "the one that she has bought outlasts the day";
    EXPECT_NE(model().curThemes, theme);
    expectBooksBalance();
}

TEST_F(Makeover, TooLittleStaminaSendsNothing)
{
    // One less than the 4 that an attempt costs, so the submit must stop before a request goes
    // out.
    enter({{Stamina, 3}});
    start();
    putOnADress();
    tap("submit_button");
    EXPECT_TRUE(player.find("button_001")) << "it tells where to get stamina";
    EXPECT_EQ(sent("/challenges"), 0u);
}

TEST_F(Makeover, AttemptsWhoseAnswersComeLateAreUsedUp)
{
    enter({});
    start();
    ASSERT_TRUE(reaches(GameNumber::Room));
    const auto submit = [this](int dress) {
        dynamic_cast<Room&>(*PBase::getInstance()).dressClothes(dress);
        tap("submit_button", 2);
    };
    // Each round submits two outfits, the first with its reply lost. The six submits come to three
    // counted requests, and the one after them gets a message and adds none.
    for (int attempt = 0; attempt < 3; ++attempt) {
        loseNextReply("/challenges");
        submit(Pinafore);
        submit(320008); // another outfit, so it isn't the same question
        closePopups();
    }
    EXPECT_EQ(sent("/challenges"), 3u);
    tap("submit_button");
    EXPECT_TRUE(says("2592"));
    EXPECT_EQ(sent("/challenges"), 3u);
    expectBooksBalance();
}

TEST_F(Makeover, TheThemeThatShowsIsTheOneThatIsJudgedWhenTheDayTurns)
{
    enter({});
    tap("activity_challenge_btn");
    const int first = model().curThemes;
    // Day by day the theme goes from the first to another, back to the first and away again. The
    // day turns before the start, in the room and in the shop.
    passTime(86400);
    player.wait(1);
    ASSERT_NE(model().curThemes, first);
    EXPECT_TRUE(player.find("theme_" + std::to_string(model().curThemes)));
    EXPECT_FALSE(player.find("theme_" + std::to_string(first)));

    player.tap("activity_start_bg");
    putOnADress();
    passTime(86400);
    player.wait(1);
    EXPECT_EQ(model().curThemes, first) << "the room's hint and the result's bars go by it";
    EXPECT_TRUE(player.find("theme_" + std::to_string(first))) << "she sees it before she is judged by it";
    closePopups();

    ASSERT_TRUE(go("shop_button", GameNumber::DressStore));
    passTime(86400);
    ASSERT_TRUE(go("back_button", GameNumber::Room));
    player.wait(1);
    EXPECT_NE(model().curThemes, first);
    EXPECT_TRUE(player.find("theme_" + std::to_string(model().curThemes)));

    nextDay();
    player.wait(0.5);
    closePopups();
    tap("submit_button");
    EXPECT_EQ(sent("/challenges"), 1u) << "she has seen the theme, though it was told just after midnight";
}

TEST_F(Makeover, AfterItsEndNoOutfitIsSent)
{
    enter({});
    start();
    putOnADress();
    passTime(UntilTheEnd);
    tap("submit_button");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/challenges"), 0u);
}

TEST_F(Makeover, AfterItsEndNoAttemptIsBegunOrBought)
{
    enter({{Diamonds, 25}});
    // Sets the count in the model alone, which brings up the purchase without three attempts being
    // played.
    model().times = 0;
    tap("activity_challenge_btn");
    tap("activity_add_btn");
    passTime(UntilTheEnd);
    tap("button_002");
    EXPECT_TRUE(says("2412")) << "it has ended while she was asked";
    for (const char* button : {"activity_add_btn", "activity_start_bg"}) {
        // Lets the message before go, or says() could take it for the answer to this button.
        player.wait(4);
        tap(button);
        EXPECT_TRUE(says("2412")) << button;
    }
}

TEST_F(Makeover, NoAttemptIsSoldWhenTheDayHasBroughtNewOnes)
{
    enter({{Diamonds, 25}});
    model().times = 0;
    tap("activity_challenge_btn");
    tap("activity_add_btn");
    // The question about the purchase stays open over midnight. The new day puts the model's 0
    // back to 3, and agreeing then must send nothing.
    nextDay();
    player.wait(1);
    ASSERT_EQ(model().times, 3);
    tap("button_002");
    EXPECT_EQ(sent("/buyactivityreformtimes"), 0u);
}

TEST_F(Makeover, TheServerJudgesOnlyWhatIsOwnedAndPaidFor)
{
    arrive({.day = FirstDay});
    wire::Player& other = secondAccount({.items = {{Stamina, 15}, {Diamonds, 49}, {MarkedGloves, 1}}});
    const auto attempt = [&](int dress, int gloves = 0) {
        std::map<std::string, int> members{{"stamina", 15}, {"32", dress}};
        if (gloves) members["44"] = gloves;
        return ask(other, "/challenges", members);
    };
    EXPECT_EQ(attempt(MarkedGown), 9) << "without it she is undressed";
    std::map<std::string, int> thirteen{{"stamina", 15}, {"32", Pinafore}};
    // She is given every piece, so that their number alone is left to refuse the outfit. Slot 39
    // gets piece 390009, and the chained assignment puts it in the request and in piece at once.
    for (const int slot : {39, 40, 41, 42, 43, 44, 45, 47, 48, 49, 50, 52, 53}) {
        const int piece = thirteen[std::to_string(slot)] = slot * 10000 + 9;
        onServer([&](outside::Player& her) { her.items[piece] = 1; }, other.code);
    }
    EXPECT_EQ(ask(other, "/challenges", thirteen), 9) << "too many accessories";
    // The gloves earn the bonus, and the same dress without them gets none. The later attempts
    // must not replace this best score or its outfit, which are read back below.
    ASSERT_EQ(attempt(Pinafore, MarkedGloves), 0);
    const int64_t best = other.number("/score/total");
    EXPECT_EQ(other.number("/score/additions"), best / 11);
    ASSERT_EQ(attempt(Pinafore), 0);
    EXPECT_EQ(other.number("/score/additions"), 0);
    EXPECT_EQ(attempt(Pinafore), 0);
    // Three attempts are used, so the fourth is answered with 1. After the purchase there is an
    // attempt again, but only 3 of the 15 Stamina are left, and the answer is 2.
    EXPECT_EQ(attempt(Pinafore), 1);

    onServer([](outside::Player& her) { her.items[Diamonds] = 49; }, other.code);
    // 49 Diamonds pay for one attempt at 25 and leave 24, one short of another.
    EXPECT_EQ(ask(other, "/buyactivityreformtimes"), 0);
    EXPECT_EQ(ask(other, "/buyactivityreformtimes"), 1);
    EXPECT_EQ(attempt(Pinafore), 2);
    ASSERT_EQ(ask(other, "/openactivityrefrom"), 0);
    EXPECT_EQ(other.number("/reform/best_score"), best);
    EXPECT_EQ(other.number("/collocation/44"), MarkedGloves);

    passTime(UntilTheEnd);
    EXPECT_EQ(attempt(Pinafore), 9);
    for (const char* path : {"/openactivityrefrom", "/buyactivityreformtimes"}) EXPECT_EQ(ask(other, path), 9);
}

} // namespace
