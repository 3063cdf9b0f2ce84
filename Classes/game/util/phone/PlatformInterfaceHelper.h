#pragma once

#include <string>

// A second road to the Android side, through a class of its own. What comes back on it means nothing to the game.
class PlatformInterfaceHelper {
public:
    static void callaction_void(int code, const std::string& text);
};
