#pragma once

#include "events/contests/ContestScene.h"

class ContestColumn;
class DressSearchResultMenu;

// One contest before the player dresses for it: its story, what it asks for, and what it gives.
class ContestSummary : public ContestScene {
public:
    GameNumber getGameNumber() const override { return GameNumber::ContestSummary; }
    bool init(int contestId);

    // For guides. There is a button only while she may enter.
    QzBase* getStartBtn() const;
    QzBase* getAwardLayer() { return need<QzLayer>("guide_layer"); }

    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    bool stepBack() override;

private:
    void adaptOnResolution();
    void initSummaryLayer();
    void initDetailScroll();
    void addRewards(ContestColumn& column);
    void refreshStartButton();
    void onStyleButtonClick();

    void onRequirementSearchButtonClick(int index);
    void showSearchResultMenu(int index);
    void makeRoomForMenu(bool isOpen);

    int contestId_ = 0;
    TextButton* startButton_ = nullptr; // children
    DressSearchResultMenu* searchMenu_ = nullptr;
    int searched_ = -1;    // the requirement whose menu is open
    int detailItemId_ = 0; // that she looked at last there
};
