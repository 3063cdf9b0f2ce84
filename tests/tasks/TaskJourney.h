#pragma once

#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/tasks/TaskPart.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/LocalServers.h"
#include "outside/server/levels/Tasks.h"
#include "tests/support/Journey.h"

class TaskJourney : public Journey {
protected:
    static constexpr int Hour = 3600, Day = 24 * Hour;
    static constexpr int MostStamina = 999; // she can hold no more

    static GameManager& game() { return *GameManager::getInstance(); }
    static ChapterMap* map() { return dynamic_cast<ChapterMap*>(PBase::getInstance()); }

    // A button of the hub; what it opens has arrived afterwards.
    void openWith(const char* button);
    // Null when the row doesn't show it.
    Node* partOf(const std::string& row, const std::string& name);
    void tapIn(const std::string& row, const std::string& name);
    // Waits for the rewards and taps them away.
    void takeRewards();
    // Whether a button of the hub has its red dot or another mark.
    bool isMarked(const char* button);

    // From the map to the rewards of the result, which are on the screen afterwards.
    void playUpToResult(int level, int rank);
    // ... and on to the map, whose popups are left alone.
    void play(int level, int rank);
    void leaveResult();
};
