#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/state/Singleton.h"

// The makeover event: players dress somebody for the theme of the moment, and their scores add up.
class TransformationActivityModel : public AccountModel<TransformationActivityModel> {
public:
    int totalScore = 0;
    int curThemes = 0; // a row of ChangeTemplate, and the level by which outfits are scored
    int bestScore = 0;
    int times = 0;          // attempts left
    ClothesSet collocation; // the outfit that the server keeps

    // With the flag on, the screen waits, and "EVENT_TRANSFORMATION_REFRESHVIEW" says that the answer is there.
    void sendGetInfo(bool refreshView);
};
