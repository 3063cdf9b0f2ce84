#pragma once

#include "Classes/game/lookbook/pages/LookBookPageBase.h"

#include <deque>

class LBEventPage;

enum class LBEventPageType : int { Main = 1, Sponsor, Sponsored, Processing, Information, Attended, Rank };

// The lookbook's events: one page at a time, above those that the player came through. Pages that show a reply open
// when the model reports it; whoever wants one of them only asks the model.
//
// The `argument` of its command is the event of the information page, or 0 for the model's current one.
class LBEventScene : public LookBookPageBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::LBEventScene; }
    void onEnter() override;
    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    bool stepBack() override;

    // A fresh one, also of the page that is shown.
    void showView(LBEventPageType page);
    // To the page below, or out of the scene.
    void backView();
    // The page stays in sight, but nobody comes back to it.
    void popView();
    // True when the player may sponsor one more event this week; else she is told so.
    bool checkMaySponsor();

    void showMyLogInfoLayer();
    LookBookPostList* currentList() const override;
    using LookBookPageBase::initColumnSwitch, LookBookPageBase::postActions, LookBookPageBase::showColumnSwitch;

private:
    LBEventPage* createView(LBEventPageType page);
    void offerToSponsor(int popupId);
    // Those that the way back leads through.
    std::deque<LBEventPageType> pagesBelow() const;

    std::deque<LBEventPageType> pageStack_;
    LBEventPageType currentPage_ = LBEventPageType::Main;
    LBEventPage* currentView_ = nullptr; // child
    int eventId_ = 0;
};
