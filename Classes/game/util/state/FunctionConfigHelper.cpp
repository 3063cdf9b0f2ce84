/*
 * Decides whether a feature is open by looking up its level in FunctionTemplate and asking whether
 * that level is cleared.
 */
#include "Classes/game/util/state/FunctionConfigHelper.h"

#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "config/tables/Levels.h"

bool FunctionConfigHelper::isFunctionUnlocked(int code)
{
    return TaskConfigHelper::isCleared(getFunctionUnlockTask(code));
}

int FunctionConfigHelper::getFunctionUnlockTask(int code) { return FunctionTemplate::get(code).level; }
