/*
 * Translates between the numbers of clothing slots, store categories and dressing room lists, and
 * gives their names, folders and icons. Two constant tables hold the facts: slotOf reaches a slot
 * by its position, categoryOf searches for a category by its value. Most functions fetch a row and
 * return one field or a path built from it; without a row they give an empty text, false or a
 * neutral enum value. Display names also pass through nameOnce, which remembers them.
 */
#include "Classes/game/util/items/ItemKinds.h"

#include "Classes/game/util/items/ItemIds.h"
#include "config/ConfigLanguageSetting.h"
#include "config/LevelRules.h"
#include "config/tables/Texts.h"

#include <algorithm>
#include <array>
#include <map>

namespace {

struct Slot {
    DressType type;
    // The names that StringTypeToDressType accepts. An empty one means that there is none.
    const char *name, *otherName;
    SideDressType side;
    RoomScrollType list;
    bool inAvatar;
    // Slots can share a folder: Bracelet has its files in "wrist", next to those of Wrist.
    const char* folder;
    const char* menuIcon;
    int textId;
};

using enum DressType;
using Side = SideDressType;
using List = RoomScrollType;

// Rows must follow the numbers of DressType without a gap, as slotOf takes the distance from Hair
// as index. They run from 31, Hair, to 59, FrontSetRight, the same range that isDressItem accepts.
// A row in the wrong place would give other slots its data.
constexpr std::array<Slot, 29> slots{{
    {Hair, "hair", "", Side::Hair, List::Hair, true, "hair", "first/hair", 500026},
    {Dress, "dress", "", Side::Dress, List::Dress, true, "dress", "first/dress", 500027},
    {Top, "top", "", Side::Top, List::Top, true, "top", "first/top", 500028},
    {Bottom, "bottom", "", Side::Bottom, List::Bottom, false, "bottom", "first/bottom", 500029},
    {Coat, "coat", "", Side::Coat, List::Coat, true, "coat", "first/coat", 500030},
    {Socks, "socks", "", Side::Socks, List::Socks, false, "socks", "second/socks", 500031},
    {SockDecoration, "sockdeco", "", Side::Socks, List::Socks, false, "socks", "second/sockdeco", 37},
    {Shoes, "shoes", "", Side::Shoes, List::Shoes, false, "shoes", "first/shoes", 500032},
    {Head, "head", "", Side::Accessories, List::Head, true, "head", "second/head", 500037},
    {Ear, "ear", "", Side::Accessories, List::Ear, true, "ear", "second/ear", 500038},
    {Necklace, "necklace", "neck", Side::Accessories, List::Neck, true, "neck", "third/necklace", 41},
    {Shoulder, "shoulder", "", Side::Accessories, List::Neck, true, "neck", "third/shoulder", 42},
    {Waist, "waist", "", Side::Accessories, List::Waist, false, "waist", "second/waist", 500041},
    {Wrist, "wrist", "gloves", Side::Accessories, List::Wrist, false, "wrist", "third/gloves", 44},
    {Bracelet, "bracelet", "", Side::Accessories, List::Wrist, false, "wrist", "third/bracelet", 45},
    {Bag, "bag", "", Side::Bag, List::Bag, false, "bag", "first/bag", 500034},
    {Hand, "righthand", "hand", Side::Accessories, List::Hand, false, "hand", "second/hand", 500042},
    {Glasses, "glasses", "special", Side::Special, List::Special, true, "special", "third/glasses", 48},
    {Effect, "", "", Side::Special, List::Special, false, "special", "third/effect", 457},
    {Tattoo, "tattoo", "", Side::Special, List::Special, true, "special", "third/tatoo", 458},
    {Makeup, "makeup", "", Side::Makeup, List::Makeup, false, "makeup", "first/makeup", 500036},
    {Face, "face", "", Side::Special, List::Special, true, "special", "third/face", 52},
    {SetHead, "sethead", "", Side::Special, List::Special, false, "special", "third/decoshead", 500043},
    {SetShoulder, "setshoulder", "", Side::Special, List::Special, true, "special", "third/decosshoulder", 500043},
    {SetFoot, "setfoot", "", Side::Special, List::Special, false, "special", "third/decosback", 500043},
    {Wings, "wings", "", Side::Special, List::Special, false, "special", "third/wings", 56},
    {Tail, "tail", "", Side::Special, List::Special, false, "special", "third/tail", 465},
    {FrontSetLeft, "frontset_l", "", Side::Special, List::Special, false, "special", "third/decosleft", 500043},
    {FrontSetRight, "frontset_r", "", Side::Special, List::Special, false, "special", "third/decosright", 500043},
}};

const Slot* slotOf(DressType type)
{
    // A type below Hair gives a negative distance, which turns into a huge unsigned index, so the
    // one comparison rejects both ends.
    const auto index = static_cast<std::size_t>(static_cast<int>(type) - static_cast<int>(Hair));
    return index < slots.size() ? &slots[index] : nullptr;
}

struct Category {
    Side side;
    const char* name;
    int textId;
};

// The values have wide gaps, from 1 to 1000, so this table is searched and its order is free.
// Featured has no row; a text id of 0 means no display name.
constexpr Category categories[] = {
    {Side::Sale, "event", 0},
    {Side::Hair, "hair", 500026},
    {Side::Dress, "dress", 500027},
    {Side::Top, "top", 500028},
    {Side::Bottom, "bottom", 500029},
    {Side::Coat, "coat", 500030},
    {Side::Socks, "socks", 500031},
    {Side::Shoes, "shoes", 500032},
    {Side::Bag, "bag", 500034},
    {Side::Special, "special", 500035},
    {Side::Makeup, "makeup", 500036},
    {Side::Materials, "materials", 500050},
    {Side::Accessories, "access", 500033},
    {Side::Design, "design", 500051},
};

const Category* categoryOf(Side side)
{
    const auto found = std::ranges::find(categories, side, &Category::side);
    return found == std::end(categories) ? nullptr : found;
}

// Names stay in the language in which they were first read.
std::string nameOnce(std::map<int, std::string>& names, int key, int textId)
{
    if (const auto known = names.find(key); known != names.end()) return known->second;
    const TextTemplate* text = textId ? TextTemplate::find(textId) : nullptr;
    // A missing text isn't remembered, so a later call tries again.
    if (!text) return {};
    const bool chinese = ConfigLanguageSetting::instance()->getCurLanguage() == 1;
    return names[key] = chinese ? text->textzh : text->texten;
}

} // namespace

bool isSpecialItem(int itemId)
{
    const auto between = [itemId](int first, int last) { return itemId >= first && itemId <= last; };
    // Bounds are inclusive. Tokens are covered by their whole range, 50000 to 59999, so 50121
    // needs no test of its own.
    return itemId == ItemId::Gold || itemId == ItemId::Diamonds || between(ItemId::Stamina, ItemId::PlayerLevel) ||
           between(3000001, ItemId::ContestTickets) || between(ItemId::FirstLotteryCard, ItemId::LastLotteryCard) ||
           between(1200001, 1200003) || isTokenItem(itemId);
}

// The level rules decide this, not the side in the slot table. A change to one doesn't carry over
// to the other.
bool isAccessaryType(DressType type) { return level_rules::isAccessorySlot(static_cast<int>(type)); }

std::vector<DressType> getAccessaryTypes()
{
    std::vector<DressType> types;
    for (const Slot& slot : slots)
        if (isAccessaryType(slot.type)) types.push_back(slot.type);
    return types;
}

bool isInAvatar(DressType type)
{
    const Slot* slot = slotOf(type);
    return slot && slot->inAvatar;
}

DressType StringTypeToDressType(const std::string& name)
{
    // Must come first, since an empty text would equal the empty otherName of Hair and be taken
    // for it.
    if (name.empty()) return DressType::None;
    // Exact match including case, by either name: "gloves" gives Wrist, "hand" gives Hand and
    // "special" gives Glasses.
    const auto slot = std::ranges::find_if(slots, [&](const Slot& s) { return name == s.name || name == s.otherName; });
    return slot == slots.end() ? DressType::None : slot->type;
}

std::string getDressTypeViewName(DressType type)
{
    // Kept apart from the cache in getSideTypeViewName, because the same number can have another
    // name there: 48 is Glasses here with text 48, but Special there with text 500035.
    static std::map<int, std::string> names;
    const Slot* slot = slotOf(type);
    return nameOnce(names, static_cast<int>(type), slot ? slot->textId : 0);
}

std::string getDressItemIconFileBasePath(DressType type)
{
    const Slot* slot = slotOf(type);
    return slot ? std::string("game/character/clothing/") + slot->folder + "/icon/" : "";
}

std::string getDressItemModelFileBasePath(DressType type)
{
    const Slot* slot = slotOf(type);
    return slot ? std::string("game/character/clothing/") + slot->folder + "/model/" : "";
}

std::string getSpecCategoryItemIconByDressType(DressType type)
{
    const Slot* slot = slotOf(type);
    return slot ? std::string("game/ui/system/dressup/menu_btn/") + slot->menuIcon + ".png" : "";
}

SideDressType DressTypeToSideDressType(DressType type)
{
    const Slot* slot = slotOf(type);
    // Featured stands for a type that is no clothing slot. It has no category row, so its entry
    // name is empty.
    return slot ? slot->side : Side::Featured;
}

std::string getSideEntryNameBySideDressType(SideDressType side)
{
    const Category* category = categoryOf(side);
    return category ? category->name : "";
}

std::string getSideEntryIconBySideDressType(SideDressType side, bool selected)
{
    const Category* category = categoryOf(side);
    if (!category || side == Side::Sale) return {};
    // These two have their icons in the closet folder. Materials, when selected, gives
    // "game/ui/system/closet/item_tab/materials_choose.png".
    const bool inCloset = side == Side::Materials || side == Side::Design;
    const std::string folder = inCloset ? "closet/item_tab/" : "fashionShop/cloth_icon/";
    return "game/ui/system/" + folder + category->name + (selected ? "_choose.png" : ".png");
}

std::string getSideTypeViewName(SideDressType side)
{
    // Single accessory slots passed as a side by their slot number, such as 39 for Head. None of
    // these numbers belongs to a category, so the loop can't replace a text found there. Necklace
    // and Wrist have other texts here than in the slot table.
    static constexpr std::pair<DressType, int> accessories[] = {{Head, 500037},  {Ear, 500038},   {Necklace, 500039},
                                                                {Waist, 500041}, {Wrist, 500040}, {Hand, 500042}};
    static std::map<int, std::string> names;

    int textId = 0;
    if (const Category* category = categoryOf(side)) textId = category->textId;
    for (const auto& [type, id] : accessories)
        if (static_cast<int>(type) == static_cast<int>(side)) textId = id;
    return nameOnce(names, static_cast<int>(side), textId);
}

RoomScrollType DressTypeToRoomScrollType(DressType type)
{
    const Slot* slot = slotOf(type);
    return slot ? slot->list : List::None;
}

std::vector<DressType> getDressTypesByScrollType(RoomScrollType list)
{
    std::vector<DressType> types;
    // One list can hold several slots, in table order: Neck gives Necklace and Shoulder.
    for (const Slot& slot : slots)
        if (slot.list == list) types.push_back(slot.type);
    // Callers get at least one entry, so a loop over the types also runs once for lists such as
    // Search or Backgrounds.
    if (types.empty()) types.push_back(DressType::None);
    return types;
}
