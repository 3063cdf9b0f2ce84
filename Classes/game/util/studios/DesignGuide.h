#pragma once

#include <functional>

class DressItem;
class OutfitBase;

// The outfit that the player works towards in the design studio. Only her phone knows it.
namespace DesignGuide {

// Null without a goal, and when its outfit is gone.
OutfitBase* getGoal();
// 0 gives it up.
void setGoal(int outfitId);

// Whether an outfit is left to be drawn.
bool hasCandidate();
// One of them, the likelier the more of it is finished; not above 0 when none can be drawn. `random` gives a number
// below its argument.
int randomOutfitId(const std::function<int(int)>& random);

// She has its recipe and all materials; gold plays no part.
bool canBeDesigned(const DressItem& piece);

} // namespace DesignGuide
