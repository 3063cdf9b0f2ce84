#pragma once

#include <vector>

class PBase;

// The player's boxes: she puts these clothes into one of them, gives it a name, or buys another.
void openCustomOutfitDialog(PBase* scene, std::vector<int> itemIds);
