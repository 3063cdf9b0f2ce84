#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/Owned.h"
#include "config/ItemCount.h"

#include <string>
#include <string_view>

class PBase;

// Small things that the screens of the studios share.
namespace studios {

void playSound(const char* name);

// A visible copy with its lower left corner at the origin. The pattern is hidden.
QzLayer* copyOf(QzLayer* pattern);
// A name as the cells of shops show it.
std::string shortName(int itemId);

// The picture at "image", the stars at "star", and the name.
void showOutcome(Node* part, int itemId, std::string_view nameLabel);

// The label styles of an amount that the player lacks, and of one that she has.
struct NeedStyles {
    int lacking = 0, enough = 0;
};
NeedStyles recipeStyles();
void showAmount(QzLayer* label, const std::string& text, bool isEnough, NeedStyles styles);
// "3/5"
void showNeed(QzLayer* label, int ownedCount, int neededCount, NeedStyles styles);

// Where an item can be got.
void showWays(PBase* scene, int itemId);
// The same for what is needed to make something. A fast clear then shows how far the collecting has come.
void showMaterialWays(PBase* scene, int forItemId, ItemCount needed);

} // namespace studios
