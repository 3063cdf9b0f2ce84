#pragma once

#include <vector>

class ClothesSet;
enum class DressType : int;

// Which clothes go together. The rules work on outfits alone: the figure shows what comes out, and whoever only wants
// to know what somebody would wear needs no figure.
namespace DressingRules {

// Puts an item into its slot; item 0 empties the slot, except that without makeup the default face shows. A dress
// replaces top and bottom, and the other way round. With `keepCovered`, default clothes and hair stand in for what is
// missing afterwards.
// Returns the items that had to go because they give the body another shape than the new one.
std::vector<int> changeItem(ClothesSet& outfit, DressType slot, int itemId, bool keepCovered);
void keepCovered(ClothesSet& outfit);

// Clothes of some slots come with a part of the body drawn for them: arms on the hips, crossed legs (ModelTemplate).
bool shapesUpperBody(DressType slot);
bool shapesLowerBody(DressType slot);
// Whether two such pieces can be worn together.
bool areCompatible(DressType first, DressType second);

} // namespace DressingRules
