#pragma once

#include "events/contests/ContestRequests.h"
#include "events/contests/ContestScene.h"
#include "events/contests/voting/ContestVoteCheatAI.h"
#include "events/contests/voting/LookPair.h"

#include <optional>

// Two entries side by side, of which the player likes one. After ten votes the next contest comes. From one pair to the
// next the scene is covered, or a dialog is up.
class ContestVote : public ContestScene {
public:
    GameNumber getGameNumber() const override { return GameNumber::ContestVote; }
    bool init(int contestId);

    int contestId() const { return contestId_; }
    // None while there is nothing to vote on.
    const std::optional<ContestRequests::Pair>& pair() const { return pair_; }

    void playGameBgMusic() override;
    void onEnter() override;
    void onEntered() override;
    void onDailyUpdate() override { showVoteRewards(); }

private:
    using Pair = ContestRequests::Pair;

    bool isKnownToGuides() const override { return false; }
    void showTheme();
    // Covered until then.
    void afterAMoment(std::function<void()> goOn);
    void leaveSoon();

    // --- a series ---
    void showVoteStartDialog();
    void beginSeries(int contestId);
    void switchContest(int contestId);
    void requestPair(bool isSkipping = false);
    void showPair(const Pair& pair);

    // --- a vote ---
    void onLikeButtonClick(int side);
    void onEqualButtonClick();
    bool isOver() const;
    void sendVote(ContestRequests::Ballot ballot);
    void showContestOver();
    void onVoted(const ContestRequests::Ballot& ballot);
    void showCounted(const ContestRequests::Ballot& ballot, const ContestRequests::Counted& counted);
    void goOnWith(const std::optional<Pair>& next);

    // --- gifts and the penalty (ContestVoteRewards.cpp) ---
    void initVoteRewardLayer();
    void showVoteRewards();
    void showVoteReward(ItemCount reward, std::function<void()> then);
    void onGetVoteCheatInfo();
    void initCheatView();
    void showPenalty();

    int contestId_ = 0;
    int seriesVotes_ = 0;
    std::optional<Pair> pair_;
    std::optional<ContestRequests::Ballot> unanswered_; // on that pair
    LookPair looks_;
    ContestVoteCheatAI cheatAI_;
    int64_t cheatEndTime_ = 0;
};
