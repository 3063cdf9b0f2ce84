#pragma once

#include "Classes/game/util/guides/GuideModel.h"
#include "tests/support/Errand.h"

#include <string>
#include <vector>

// A player who does what the guides of the tables show her, and in between only what the game itself asks for.
class Pupil {
public:
    explicit Pupil(Player& player) : player_(player) {}

    // To the end of the guide that runs, or until this step is shown and takes taps.
    void follow(const std::string& until = {});
    // The present step only.
    void tapSpot();
    // From the map to the room.
    void enterLevel(int level);
    // In clothes that meet its requirements, and back to the map.
    void finishLevel();
    void closePopups();

    // Each step is photographed, with this ending.
    std::optional<std::string> pictures;
    // She taps beside the hole, presses the back key, and taps everything twice.
    bool fidgets = false;
    std::vector<std::string> steps; // that she has seen

private:
    void lookAtStep();
    void fidget();
    void goOnAlone();

    Player& player_;
};

inline GuideModel& guideModel() { return *GuideModel::getInstance(); }

class Guided : public Errand {
protected:
    using Errand::Errand;
    // The guide starts on the map, or in the room of its level.
    void arriveAt(int guide, std::map<int, int> items = {});
    int indexOnServer();

    Pupil pupil{player};
};
