#pragma once

#include "Classes/game/util/DressType.h"

#include <string>
#include <vector>

// What an item's id tells about it. Divided by 10000 it is the item's type, and for clothes the slot that they take.

inline DressType ItemTypeToDressType(int itemType) { return static_cast<DressType>(itemType); }

inline bool isDressItem(int itemId) { return itemId / 10000 >= 31 && itemId / 10000 <= 59; }
// A recipe has the number of the piece that it makes, plus 1000000.
inline bool isRecipe(int itemId) { return itemId > 1000000 && isDressItem(itemId - 1000000); }
bool isTokenItem(int itemId);
// Currencies, values of the player, tickets, presents and tokens: what no wardrobe shows.
bool isSpecialItem(int itemId);

bool isAccessaryType(DressType type);
std::vector<DressType> getAccessaryTypes();

// The categories of store and wardrobe. Those that hold a single slot have its number.
enum class SideDressType : int {
    Featured = 0,
    Sale = 1,
    Socks = 36,
    Special = 48,
    Materials = 100,
    Accessories = 200,
    Design = 1000,
};
SideDressType DressTypeToSideDressType(DressType type);
// The name by which tables and layouts know a category: "hair", "dress", "access" ...
std::string getSideEntryNameBySideDressType(SideDressType side);
