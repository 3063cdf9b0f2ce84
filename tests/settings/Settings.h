/*
 * Shared footing for the settings tests: it opens the settings with a tap on the avatar, fills
 * fields whose names end in _field, and reads the player from the GameManager singleton at each
 * call.
 */
#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/Journey.h"
#include "tests/support/Wire.h"

class InSettings : public Journey {
protected:
    void openSettings()
    {
        player.tap("avatar");
        ASSERT_TRUE(reaches(GameNumber::GameSettings));
        player.wait(1.2);
    }
    void type(const std::string& field, const std::string& text)
    {
        player.tap(field + "_field");
        player.type(text);
    }
    static PlayerData& me() { return GameManager::getInstance()->playerData; }
};
