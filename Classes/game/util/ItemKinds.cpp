/*
 * Sorts items and clothing slots into groups by comparing numbers, without looking anything up in
 * a table. The slot functions build on one another: the list of accessory slots and the choice of
 * a category both ask isAccessaryType, which in turn asks isClothing, so the order of the
 * DressType values decides all of them.
 */
#include "Classes/game/util/ItemKinds.h"

#include <algorithm>

namespace {

template <class... Ids>
bool isOneOf(int itemId, Ids... ids)
{
    return ((itemId == ids) || ...);
}

bool isClothing(DressType type) { return type >= DressType::Hair && type <= DressType::FrontSetRight; }

} // namespace

// Integer division makes this the ids from 50000 to 59999.
bool isTokenItem(int itemId) { return itemId / 10000 == 5; }

bool isSpecialItem(int itemId)
{
    const auto between = [itemId](int first, int last) { return itemId >= first && itemId <= last; };
    return isOneOf(itemId, 10001, 20001) || between(30001, 30004) || between(3000001, 3000002) ||
           between(3100001, 3100003) || between(1200001, 1200003) || isTokenItem(itemId);
}

bool isAccessaryType(DressType type)
{
    return type >= DressType::Head && isClothing(type) && type != DressType::Bag && type != DressType::Makeup;
}

std::vector<DressType> getAccessaryTypes()
{
    std::vector<DressType> types;
    // Tries each number from Head up to FrontSetRight, so a gap in the numbering would put a value
    // without a name into the list.
    for (int type = static_cast<int>(DressType::Head); isClothing(DressType(type)); ++type)
        if (isAccessaryType(DressType(type))) types.push_back(DressType(type));
    return types;
}

SideDressType DressTypeToSideDressType(DressType type)
{
    if (!isClothing(type)) return SideDressType::Featured;
    // Stands ahead of the accessory test, so sock decorations share the category of socks whatever
    // isAccessaryType says of them.
    if (type == DressType::SockDecoration) return SideDressType::Socks;
    if (isAccessaryType(type)) return type < DressType::Glasses ? SideDressType::Accessories : SideDressType::Special;
    // The slots left over keep their number as category, which can be one that SideDressType has
    // no name for, such as 38 for shoes.
    return static_cast<SideDressType>(type);
}

std::string getSideEntryNameBySideDressType(SideDressType side)
{
    static constexpr std::pair<int, const char*> names[] = {
        {1, "event"},   {31, "hair"},       {32, "dress"},   {33, "top"},      {34, "bottom"},
        {35, "coat"},   {36, "socks"},      {38, "shoes"},   {46, "bag"},      {48, "special"},
        {51, "makeup"}, {100, "materials"}, {200, "access"}, {1000, "design"},
    };
    // A category without an entry, such as Featured with its 0, ends in an empty string.
    const auto name = std::ranges::find(names, static_cast<int>(side), &std::pair<int, const char*>::first);
    return name == std::end(names) ? "" : name->second;
}
