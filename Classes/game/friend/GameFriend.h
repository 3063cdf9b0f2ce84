#pragma once

#include <string>

// A friend as the local database keeps one.
struct GameFriend {
    int id = 0;
    int type = 0;
    int status = 0;
    int collection = 0;
    int level = 0;
    int lastPlayed = 0;
    int staminaCooldown = 0;
    int staminaSystemTime = 0; // when the cooldown was read
    std::string nickname;
    std::string socialNickname;
    std::string clothes; // an outfit's text form
    std::string greeting;
    int frameId = 0; // comes from the server only

    bool operator==(const GameFriend&) const = default;

    // Nothing in the game calls these.
    static GameFriend createAsPlayer();
    // Without a name while no robot is configured.
    static GameFriend createByRobot();
};
