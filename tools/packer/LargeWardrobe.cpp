/*
 * Grows the item and clothing tables with renamed copies of existing clothes, then writes the
 * server's start file from the new keys. Each copy adds one row to both tables under the same key,
 * so the two stay in step. A clothing row without an item row ends the work with a complaint and
 * no start file.
 */
#include "tools/packer/LargeWardrobe.h"

#include "tools/packer/JsonText.h"

#include <algorithm>

namespace packer {

void addLargeWardrobe(Tables& tables, int opening, Package& package, Complaints& complaints)
{
    constexpr std::size_t allItems = 20000, ownedClothes = 5000;
    constexpr int firstNumber = 1000; // within a slot; numbers of real clothes are left out
    Table &items = tables.edit("ItemTemplate"), &clothes = tables.edit("DressTemplate");
    const int itemKey = items.columnIndex("Key"), name = items.columnIndex("name");
    const int clothingKey = clothes.columnIndex("Key"), shift = clothes.columnIndex("HSL"),
              order = clothes.columnIndex("arrange");
    // Default clothes have pictures under other names.
    const Table& defaults = tables.get("DressDefaultTemplate");
    // Copied out first, since the loop below adds rows to the table that they come from.
    std::vector<Table::Row> originals;
    std::ranges::copy_if(clothes.rows(), std::back_inserter(originals),
                         [&](const Table::Row& row) { return !defaults.find(row.cells[clothingKey]); });

    std::map<int, int> made; // by slot
    std::vector<std::string> keys;
    // The min keeps the unsigned subtraction from wrapping: with 20000 items or more, nothing is
    // missing.
    const std::size_t missing = allItems - std::min(allItems, items.rows().size());
    for (std::size_t i = 0; i < missing && !originals.empty(); ++i) {
        Table::Row clothing = originals[i % originals.size()];
        const std::string original = clothing.cells[clothingKey];
        const Table::Row* source = items.find(original);
        if (!source) return complaints.add(clothing.place, "ItemTemplate has no row " + original);
        Table::Row item = *source;

        // Key 310001 gives slot 31, whose first copy is tried as 311000.
        const int slot = std::stoi(original) / 10000;
        const auto nextKey = [&] { return std::to_string(slot * 10000 + firstNumber + made[slot]++); };
        std::string key = nextKey();
        while (items.find(key)) key = nextKey();
        item.cells[itemKey] = clothing.cells[clothingKey] = key;
        item.cells[name] += " " + key;
        clothing.cells[order] = std::to_string(i);
        clothing.cells[shift].clear(); // a recoloured copy would need an icon of its own
        items.add(std::move(item), complaints);
        clothes.add(std::move(clothing), complaints);
        keys.push_back(key);
    }

    JsonText start;
    start.open();
    start.number("opening", opening);
    start.open("start");
    for (const char* always : {"310001", "380005", "510001"}) start.number(always, 1);
    // Spread evenly over the new keys: with 15000 of them the indexes are 0, 3, 6 and so on.
    for (std::size_t i = 0; i < std::min(ownedClothes, keys.size()); ++i)
        start.number(keys[i * keys.size() / ownedClothes].c_str(), 1);
    start.close();
    start.close();
    package.add("server/start.json", start.take());
}

} // namespace packer
