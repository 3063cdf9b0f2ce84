/*
 * Passes the question of what is owned to GameQuestions.
 */
#include "Classes/game/util/items/Owned.h"

#include "Classes/game/util/state/GameQuestions.h"

int owned(int itemId) { return GameQuestions::get().itemCount(itemId); }
