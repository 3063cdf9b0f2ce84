#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <vector>

struct DesignStudioTemplate;
struct DyeingActivity;
struct DyeingTemplate;
struct UpdateTemplate;

// What the client and the server must read alike in the tables of the studios.
namespace studio_rules {

constexpr int ExchangeSlots = 5, MostColors = 6;
// What the guides ask for, in the place of a source and of a chest: it costs nothing, once.
constexpr int ForFree = -1;

// In the order of the columns, without gold and without the piece that is used up.
std::vector<ItemCount> materialsOf(const DesignStudioTemplate& recipe);
std::vector<ItemCount> materialsOf(const DyeingTemplate& color);
// Of one upgrade: the piece itself, then its materials.
std::vector<ItemCount> costsOf(const UpdateTemplate& upgrade);

// The piece under which the dyeing studio lists a colour.
int undyedOf(const DyeingTemplate& color);
// A piece of a dyeing event has no condition, or one of the pieces that it names has been owned.
bool isUnlocked(const DyeingActivity& offer, const std::function<bool(int itemId)>& wasEverOwned);
// While its event runs, a piece that isn't unlocked can't be dyed.
bool isLockedForDyeing(int itemId, const std::function<bool(int eventId)>& isEventOpen,
                       const std::function<bool(int itemId)>& wasEverOwned);

} // namespace studio_rules
