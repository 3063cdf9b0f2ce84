#pragma once

#include "config/ItemCount.h"

#include <functional>

class ClothesSet;
class PBase;
class RoomBase;

// The dialogs of a contest's dressing room.

// The contest's story, and how far the outfit meets each requirement; a button beside each opens its search.
void showContestInfoDialog(RoomBase* room, int contestId);
// The outfit is entered. A reward with id 0 is none.
void showContestFinishDialog(PBase* room, int contestId, ItemCount reward, const ClothesSet& outfit,
                             std::function<void()> onClosed);
