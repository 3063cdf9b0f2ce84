#pragma once

// What the client and the server must read alike in the tables of the levels.
namespace level_rules {

// The level that opens the advanced chapters: 311, or the last one of a third chapter that is shorter.
int opensAdvancedChapters();

// A slot is the type of the items that take it: an item's id divided by 10000.
constexpr bool isAccessorySlot(int slot)
{
    constexpr int Head = 39, Bag = 46, Makeup = 51, Last = 59;
    return slot >= Head && slot <= Last && slot != Bag && slot != Makeup;
}
constexpr int MostAccessories = 12; // against the world boss and in the makeover

} // namespace level_rules
