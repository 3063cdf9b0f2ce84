#pragma once

#include <string>

// The characters of the story.
class GameRoleConfigHelper {
public:
    static std::string getGameRoleNameById(int roleId);
    static bool isSpecialGameRole(int roleId);
};
