#pragma once

#include <functional>

class PBase;

// Lets the player choose which colour of a piece is used up to dye the target. The present source is marked.
void openChooseDyeingDressDialog(PBase* scene, int targetId, int sourceId, std::function<void(int itemId)> onChosen);
