#pragma once

#include "Classes/game/util/state/Singleton.h"

#include <string>

// How far the player has come in the guides that introduce the game.
class GuideModel : public AccountModel<GuideModel> {
public:
    int guideIndex = 0; // the last guide that is done, as the server knows it
    // Of the guide that is running; empty while there is none.
    std::string currentGuideId, currentStepId;
};
