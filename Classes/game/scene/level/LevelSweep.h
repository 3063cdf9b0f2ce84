#pragma once

#include "Classes/game/scene/LevelResultRecord.h"
#include "config/ItemCount.h"

#include <functional>
#include <vector>

namespace engine {
class Json;
}
class PBase;

// Clearing a level again without playing it, several times at once, in the outfit that did best there. Ranks A and S
// allow it.
struct LevelSweep {
    LevelResultRecord result;                   // of all rounds together
    std::vector<std::vector<ItemCount>> rounds; // what each brought, clothes first

    // Of a level that was cleared so many times.
    static LevelSweep read(const engine::Json& reply, int levelId, int times);

    // For the sake of an item that only rank S brings, rank A isn't enough.
    static bool isAllowed(int levelId, int forItem = 0);
    static bool isMetered(int levelId); // can be played so many times a day
    // So many rounds as the day still allows.
    static int possibleRounds(int levelId, int wanted);
    // Asks the server, books what it gives, dispatches "EVENT_FASTTASKCLEAR" and then hands it over, if the scene is
    // still there. It is covered meanwhile, and tells when something goes wrong.
    static void start(PBase* scene, int levelId, int rounds, std::function<void(const LevelSweep&)> onDone);
    // The popup that leads to more stamina, if there is too little. True when there is enough.
    static bool hasStamina(PBase* scene, int levelId, int rounds);
    // The popup that leads to more of a currency, and back to this level.
    static void showShortage(PBase* scene, int itemId, int levelId);
};
