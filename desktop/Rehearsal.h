#pragma once

#include <string>

class PBase;

namespace outside {
class GameServer;
}

// Starts the game in a scene instead of the title, for whoever works on that scene.
struct Rehearsal {
    std::string scene; // as SceneTable.cpp calls it, perhaps with a level: "Room:103". Empty: the map
    std::string save;  // a file with what the player has, as Help describes it. Empty: she is new

    // Why it can't begin; empty when it can.
    std::string objection() const;
    bool isOnStage() const;
    // What follows the splash.
    PBase* entrance(outside::GameServer& server) const;
};

// Ends with "/". Its name can't be foreseen, or others on this machine could lay links there before the game writes.
std::string newTemporaryFolder();
