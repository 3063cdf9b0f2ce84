#pragma once

#include "events/contests/ContestScene.h"
#include "framework/nodes/QzSprite.h"

// The three doors: to the contests that can be entered, to voting, and to the rankings.
class ContestPortal : public ContestScene {
public:
    GameNumber getGameNumber() const override { return GameNumber::ContestPortal; }
    bool init();

    void onContestChallengeEntryClick();
    void onContestVoteEntryClick();
    void onContestResultEntryClick();

    // For guides. From then on the door to voting leads to that contest.
    QzBase* getBackBtn() { return need<QzSprite>("back_button"); }
    QzBase* getChallengeBtn() { return need<QzLayer>("challenge_layer"); }
    QzBase* getVoteBtn(int contestId);
    // Its scripted guide (ContestGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    void onEntered() override;
    void onHourlyUpdate() override { showCounts(); }
    void onDailyUpdate() override { showCounts(); }

private:
    void showCounts();
};
