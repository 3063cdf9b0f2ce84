#pragma once

#include "Classes/game/util/items/DressType.h"

#include <string>
#include <vector>

// What an item's id tells about it. Divided by 10000 it is the item's type, and for clothes the slot that they take.

inline DressType ItemTypeToDressType(int itemType) { return static_cast<DressType>(itemType); }

inline bool isDressItem(int itemId) { return itemId / 10000 >= 31 && itemId / 10000 <= 59; }
// A recipe has the number of the piece that it makes, plus 1000000.
inline bool isRecipe(int itemId) { return itemId > 1000000 && isDressItem(itemId - 1000000); }
inline bool isMaterial(int itemId) { return itemId / 10000 == 100 || itemId / 10000 == 110; }
inline bool isTokenItem(int itemId) { return itemId / 10000 == 5; }
inline bool isBoxItem(int itemId) { return itemId / 10000 == 6; }
inline bool isCouponItem(int itemId) { return itemId / 10000 == 7; }
inline bool isAvatarFrame(int itemId) { return itemId / 10000 == 8; }
inline bool isRoomBackground(int itemId) { return itemId / 10000 == 200; }
// Greeting cards and letter papers.
inline bool isGreetingCardsItem(int itemId) { return itemId / 10000 == 201 || itemId / 10000 == 202; }
inline bool isGreetingCardTemplateItem(int itemId) { return itemId / 10000 == 203; }
// Currencies, values of the player, tickets, presents and tokens: what no wardrobe shows.
bool isSpecialItem(int itemId);

bool isAccessaryType(DressType type);
std::vector<DressType> getAccessaryTypes();
inline bool isAccessoriesItem(int itemId) { return isAccessaryType(ItemTypeToDressType(itemId / 10000)); }
// Whether an avatar shows this slot.
bool isInAvatar(DressType type);

// By the names of the tables, "hair" or "necklace". None for any other text.
DressType StringTypeToDressType(const std::string& name);
// In the language that was set when the name was first asked for.
std::string getDressTypeViewName(DressType type);
// The folders of icons and of the pictures that figures wear; they end in "/".
std::string getDressItemIconFileBasePath(DressType type);
std::string getDressItemModelFileBasePath(DressType type);
std::string getSpecCategoryItemIconByDressType(DressType type);

// Which piece lies over which on a figure; higher ones over lower. Many items have a second piece behind the body. A
// few are sorted in elsewhere: their adjustment tells where.
int GetDressItemZOrder(int itemId, bool secondPiece, int adjustment);

// --- The categories of store and wardrobe. Those that hold a single slot have its number ---

enum class SideDressType : int {
    Featured = 0,
    Sale = 1,
    Hair = 31,
    Dress,
    Top,
    Bottom,
    Coat,
    Socks,
    Shoes = 38,
    Bag = 46,
    Special = 48,
    Makeup = 51,
    Materials = 100,
    Accessories = 200,
    Design = 1000,
};
SideDressType DressTypeToSideDressType(DressType type);
// The name by which tables and layouts know a category: "hair", "dress", "access" ...
std::string getSideEntryNameBySideDressType(SideDressType side);
std::string getSideEntryIconBySideDressType(SideDressType side, bool selected);
// As players read it. Knows the slots of the accessories, too.
std::string getSideTypeViewName(SideDressType side);

// --- The lists of the dressing room's menu ---

enum class RoomScrollType : int {
    None,
    Hair,
    Dress,
    Top,
    Bottom,
    Coat,
    Socks,
    Shoes,
    Makeup,
    Bag,
    Head,
    Ear,
    Neck,
    Waist,
    Wrist,
    Hand,
    Special,
    // These hold no clothes, or clothes of all kinds.
    Backgrounds,
    Search,
    Outfits,
    Skins,
    Favorites,
    OutfitDetails,
    SpecialModels,
};
RoomScrollType DressTypeToRoomScrollType(DressType type);
// Lists without clothes hold the single type None.
std::vector<DressType> getDressTypesByScrollType(RoomScrollType list);
