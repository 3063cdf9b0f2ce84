#pragma once

#include "Classes/game/util/state/Singleton.h"

// How far the player has come in the guides that introduce the game.
class GuideModel : public AccountModel<GuideModel> {
public:
    int guideIndex = 0; // the last guide that is done, as the server knows it
};
