#pragma once

#include <string>

// The characters of the story.
class GameRoleConfigHelper {
public:
    static std::string getGameRoleNameById(int roleId);

    // Nothing in the game calls this.
    static bool isSpecialGameRole(int roleId);
};
