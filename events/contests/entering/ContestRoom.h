#pragma once

#include "Classes/game/scene/dressup/RoomBase.h"

class ContestMenuLayer;

// The dressing room of a contest. Two bars show what the outfit would earn for its style and for unworn pieces. An
// outfit that isn't entered is kept for her next visit.
class ContestRoom : public RoomBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::ContestRoom; }
    bool init(int contestId);

    int getRoomModelDressLimitStatisfied(const DressLimitStruct& requirement) const override;
    void dressClothes(int itemId) override;
    void onDressEntryTouchEnded(RoomScrollItem* entry, QzTouchEvent& event) override;

    // --- entering (ContestRoomEnrolment.cpp) ---

    void onModelOkButtonClick();

    // Shows an item that entering has brought; when it is closed, she leaves.
    // Nothing in the game calls this.
    void showEnterReward(int itemId, int count);

    // --- for guides ---

    QzBase* getCompetitionTaskLayer() { return need<QzLayer>("competition_task_layer"); }
    QzBase* getBgSprite() { return need<QzSprite>("dressup_bg"); }
    QzBase* getSaveBtn() const;
    QzBase* getMenuBtn(const std::string& category) const;
    QzBase* getMenuItem(int itemId) const;

    // --- coming and going ---

    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void playGameBgMusic() override;
    void onEntered() override;
    void onLeave() override;
    void onBackButtonClick() override { goBack(true); }

private:
    bool initRoomMenu();
    void initButtons();
    void initBars();
    void adaptOnResolution();

    void onItemChanged() override;
    void updateBars();
    void onBuyUnwornButtonClicked(int itemId);
    void onActivitySearchButtonClick();
    void onLookBookButtonEvent();

    // Otherwise the player is told, before she pays for a contest that has closed.
    bool isStillOpen();
    // Unless she has entered.
    void keepDraft();
    void takeGuideAlong();
    // After an entry the way leads past the summary, to the list.
    void leaveAfter(float seconds);
    void goBack(bool byButton);

    int contestId_ = 0;
    int eventId_ = 0;                  // the competition to which this contest counted when she came
    ContestMenuLayer* menu_ = nullptr; // children
    TextButton* submitButton_ = nullptr;
};
