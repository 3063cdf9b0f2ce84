#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <vector>

// The requests of the design, dyeing and exchange studios, from the cover to the books, the tasks and the analytics. A
// refusal shows its tip or the popup that tries again. Screens wrap their callbacks in whileShown().
namespace StudioDeals {

// All is booked.
using OnDone = std::function<void(const std::vector<ItemCount>& gained)>;

// The guide's one costs no gold, and of the materials only what is there.
void makeItem(int recipeId, bool isFree, OnDone onDone);

// Whether an event keeps the player from dyeing this piece.
bool isLockedForDyeing(int itemId);
// The source is used up. For the guide the server takes nothing.
void dyeItem(int targetId, int sourceId, bool isFree, OnDone onDone);

// The guide's chest is studio_rules::ForFree, and takes no pieces.
void exchange(int chestId, const std::vector<int>& pieces, OnDone onDone);

} // namespace StudioDeals
