/*
 * Checks the contest rules at their limits: the seconds at which phases change, style bonuses,
 * hearts, the detection of careless voting, the random draw for the ranking pages and the largest
 * reward steps. Most tests call static helpers directly and compare them with worked values. Only
 * the phases and the voting streaks depend on time passing, and the last test runs on a bare game
 * with a table of its own.
 */
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/VoteRewardConfigHelper.h"
#include "events/contests/results/ContestRankItems.h"
#include "events/contests/voting/ContestVoteCheatAI.h"
#include "tests/contests/Contests.h"
#include "tests/support/Game.h"

using ContestRules = Contests;

TEST_F(ContestRules, PhasesChangeOnTheSecond)
{
    using enum ContestHelper::Status;
    constexpr int Later = SnowDay + 3;
    arrive();
    // Each row is a moment counted in seconds from the opening, with the phase just before and
    // just after it. The rows must stay in order, as the clock is moved on from one to the next.
    for (const auto& [elapsed, before, after] : {std::tuple(-2 * Day, Unannounced, Coming),
                                                 {0, Coming, Open},
                                                 {2 * Day, Open, Voting},
                                                 {4 * Day, Voting, Closed}}) {
        // The countdown is negative before the opening and grows with time. Subtracting it lands
        // five seconds before the change: for the opening at 0 the clock stands at -5, and the
        // wait below brings it to -1.
        passTime(elapsed - 5 - ContestHelper::getContestCountDownTime(Later));
        player.waitUntil(
            [&, elapsed = elapsed] { return ContestHelper::getContestCountDownTime(Later) == elapsed - 1; });
        EXPECT_EQ(ContestHelper::getContestStatus(Later), before);
        player.wait(1);
        EXPECT_EQ(ContestHelper::getContestStatus(Later), after);
    }
    // Entries last a day here and voting three hours. At 0 a whole day is left, at one day the
    // three hours of voting begin, and a second after both the caption is empty.
    const auto caption = [](int64_t elapsed) { return ContestHelper::getContestCountDownStr(elapsed, Day, 3 * Hour); };
    const auto time = TextHelper::convertTimeToContestCountDownString;
    EXPECT_EQ(caption(-2 * Day - 1), "");
    EXPECT_EQ(caption(-Hour), "Begins in " + time(Hour));
    EXPECT_EQ(caption(0), "Ends in " + time(Day));
    EXPECT_EQ(caption(Day), "Ends in " + time(3 * Hour));
    EXPECT_EQ(caption(Day + 3 * Hour + 1), "");
}

TEST_F(ContestRules, AStyleBonusIsTheDifferenceToItsOpposite)
{
    arrive();
    const auto progress = [](const std::vector<int>& pieces) {
        ClothesSet outfit = ClothesSet::getDefaultSet();
        // The leading digits of an item number give its type: 380002 / 10000 is 38.
        for (const int piece : pieces) outfit.setItem(ItemTypeToDressType(piece / 10000), piece);
        return ContestHelper::getContestBonusRequirementProgress(Regatta, outfit);
    };
    EXPECT_EQ(progress({}), 0);
    EXPECT_EQ(progress({RedDress}), 0);
    // The opposite style is subtracted before the share is taken: 7800 - 3360 = 4440, and 4440 of
    // 10500 is about 42.3 percent.
    EXPECT_FLOAT_EQ(progress({BlueDress, StrawHat}), (7800 - 3360) * 100.f / 10500);
    EXPECT_EQ(progress({BlueDress, 380002}), 100);
}

TEST_F(ContestRules, HeartsAreWholeOrHalf)
{
    // A half heart is a child of its own, so 2.5 makes three children while 2.49 makes two. The
    // file is held between 001 and 005, so 0.3 and 5.6 get the nearest end although their layers
    // have zero and six children.
    for (const auto& [score, hearts, file] : {std::tuple(0.3f, 0u, "001.png"),
                                              {2.49f, 2u, "002.png"},
                                              {2.5f, 3u, "002_half.png"},
                                              {5.f, 5u, "005.png"},
                                              {5.6f, 6u, "005.png"}}) {
        EXPECT_EQ(ContestHelper::createContestScoreStarLayer(score)->children().size(), hearts) << score;
        EXPECT_TRUE(ContestHelper::getContestScoreStarFile(score).ends_with(file)) << score;
    }
}

TEST_F(ContestRules, SpamIsAStreakForOneSideAndSoonerInHaste)
{
    using enum ContestVoteCheatAI::Side;
    // Returns the number of the first vote judged as spam, or 0 if a whole day's votes pass. The
    // judge is asked before the vote is recorded, so the spam vote itself never enters the streak.
    const auto firstSpam = [this](double pause, const std::function<ContestVoteCheatAI::Side(int)>& sideOf) {
        ContestVoteCheatAI judge;
        for (int vote = 1; vote <= ContestHelper::DailyVotes; ++vote) {
            judge.showLikeButton();
            player.wait(pause);
            if (judge.isCheat(sideOf(vote))) return vote;
            judge.vote(sideOf(vote));
        }
        return 0;
    };
    EXPECT_GT(firstSpam(1, [](int) { return Left; }), 15) << "chance brings shorter streaks in a day's votes";
    EXPECT_EQ(firstSpam(0.1, [](int) { return Right; }), 6);
    // Each fifth vote goes to the other side, so no streak is longer than four, below the six that
    // count as spam even in haste.
    EXPECT_EQ(firstSpam(0.1, [](int vote) { return vote % 5 ? Left : Right; }), 0);

    // The arguments are the end of the penalty and the present time. An end in the past counts
    // from now, and a running one gets an hour more. The last case would reach 2 * Day + 3540 but
    // is cut to one day from now.
    EXPECT_EQ(ContestVoteCheatAI::lengthenPenalty(0, Day), Day + Hour);
    EXPECT_EQ(ContestVoteCheatAI::lengthenPenalty(Day + 60, Day), Day + 60 + Hour);
    EXPECT_EQ(ContestVoteCheatAI::lengthenPenalty(2 * Day - 60, Day), 2 * Day);
}

TEST_F(ContestRules, APageDrawsDifferentEntriesAndNoMoreThanThereAre)
{
    std::set<int> everDrawn;
    for (int i = 0; i < 100; ++i) {
        const std::vector<int> drawn = ContestRankTopItem::getTopViewContestRandomRanks(3, 5);
        EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), 3u);
        everDrawn.insert(drawn.begin(), drawn.end());
    }
    // Over a hundred draws each of the five indices should turn up, which shows that the draw
    // covers the full range from 0 to 4.
    EXPECT_EQ(everDrawn, (std::set{0, 1, 2, 3, 4}));
    EXPECT_EQ(ContestRankTopItem::getTopViewContestRandomRanks(3, 2).size(), 2u);
    EXPECT_TRUE(ContestRankTopItem::getTopViewContestRandomRanks(3, 0).empty());
}

TEST(VoteRewards, EndWithTheirLastStep)
{
    Game game;
    // The two reward types have different last steps, 10 and 5, so a maximum taken over the wrong
    // type would show.
    game.table<VoteRewardTemplate>(
        {{.Key = "1", .voteNum = 10, .rewardType = 2}, {.Key = "2", .voteNum = 5, .rewardType = 1}});
    EXPECT_EQ(VoteRewardConfigHelper::getMaxRewardCount(), 10);
    EXPECT_EQ(VoteRewardConfigHelper::getMaxDailyRewardCount(), 5);
}
