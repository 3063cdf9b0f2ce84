#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"

#include <functional>

class PBase;
class SceneEnterCommand;
class SceneEntry;

// The way from any scene to a place of the game, with all that has to be so before the player may go. The buttons of
// the hub take such roads, and the go-to buttons of tasks:
//
//     if (const Road* road = roadOfTask(type)) road->take(scene);
struct Road {
    enum Need { Nothing, AllClothes, FreeDraws }; // clothes on the device; a word from the server on free draws

    GameNumber scene = GameNumber::None;
    MenuFunctionCode function = features::AlwaysOpen;
    Need need = Nothing;
    bool withLoading = false;
    std::function<SceneEnterCommand*()> command = {}; // made when the player sets out

    // A lock says what opens it, missing clothes are offered, a request may fail: then the player stays
    // and the scene is as it was. `onLeaving` runs only when she really goes.
    void take(PBase* from, std::function<void()> onLeaving = {}) const;
};

// Where tasks of a type are done. Null when that is no scene of its own, as for levels.
const Road* roadOfTask(int taskType);

// On arrival the map opens an event that has its page only in the dialog over it.
SceneEnterCommand* mapWithEvent(int event);
// There with nothing to go back to.
void returnToMap(PBase* from, int event);
// This map opens it when she is back. Nothing for other scenes, and for none.
void openOnReturn(const SceneEntry* map, int event);

// Before going back: if that is to a dressing room, it will open the list of this piece. 0 for none.
void bringToRoomBelow(int itemId);
