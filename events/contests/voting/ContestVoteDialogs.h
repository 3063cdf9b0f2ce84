#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "events/contests/ContestRequests.h"

// Tells what a contest is about before its series of votes.
class ContestVoteStartDialog : public TipDialog {
public:
    // The answer comes when it has begun to close.
    bool init(int contestId, PBase* scene, std::function<void(bool wantsToVote)> onAnswer);
    // For guides.
    QzBase* getVoteBtn() const;

    void onEnter() override;
    void onLeave() override;

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(false); }

    TextButton* voteButton_ = nullptr; // child
};

// After a vote: who the two are, how they stand, and a button to make friends with each.
class ContestVoteFinishDialog : public TipDialog {
public:
    bool init(const ContestRequests::Pair& pair, PBase* scene);

private:
    void initPlayerLayer(const std::string& prefix, const ContestPlayer& player);
    void showRelation(const std::string& prefix, int code);
    void onAddFriendButtonClick(const std::string& prefix, int code);
};
