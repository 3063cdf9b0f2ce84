#pragma once

#include "Classes/game/scene/GameNumber.h"

#include <array>
#include <string>

class PBase;
class SceneEnterCommand;

// All that the program knows about a scene before it is built.
struct SceneRow {
    // What becomes of an entry whose scene opens another one and wants to be found again.
    enum OnCover {
        Stays,    // as it is
        Notes,    // the scene writes down what is open: PBase::updateEnterCommand
        Vanishes, // nobody comes back to it; what the scene writes down takes its place
    };
    // Which commands a scene can be built with.
    enum CommandUse {
        ForBuilding, // the scene reads its command once
        OnArrival,   // it executes the command at every appearance, too
    };

    GameNumber number = GameNumber::None;
    const char* name = "";                                  // in analytics and in the log; empty gives "P013"
    PBase* (*create)(SceneEnterCommand* command) = nullptr; // null: the number names no scene
    CommandUse use = ForBuilding;
    std::array<int, 2> commandTypes{}; // one of these types is needed; none: any command or no command will do
    OnCover onCover = Stays;
    bool loads = false; // comes in behind the loading overlay when asked to
    // Queues the layouts to read while the overlay is up.
    void (*preload)(SceneEnterCommand* command) = nullptr;
};

// A row of defaults for a number that isn't there.
const SceneRow& sceneRow(GameNumber number);
// Puts another scene in the place of one, as tests do. Gives the former row.
SceneRow exchangeSceneRow(const SceneRow& row);
// As analytics and the log call it: "Store", or "P013" for one without a name. And back.
std::string sceneName(GameNumber number);
GameNumber sceneNumber(const std::string& name);
