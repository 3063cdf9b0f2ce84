#pragma once

#include "Classes/game/util/guides/GuideModel.h"
#include "tests/support/Player.h"

#include <optional>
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

    // Each step is photographed, with this ending.
    std::optional<std::string> pictures;
    // She taps beside the hole, presses the back key, and taps everything twice.
    bool fidgets = false;
    std::vector<std::string> steps; // that she has seen

protected:
    void goOnAlone();

    Player& player_;

private:
    void lookAtStep();
    void fidget();
};

inline GuideModel& guideModel() { return *GuideModel::getInstance(); }
