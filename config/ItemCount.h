#pragma once

#include <array>
#include <cstddef>
#include <vector>

// An item and how many of it: a reward, a price, a material.
struct ItemCount {
    int itemId = 0;
    int count = 0;

    bool operator==(const ItemCount&) const = default;
};

// The items of numbered columns, without the places that hold none: itemsOf(row.ItemIdRun(), row.ItemNumRun())
template <std::size_t Places>
std::vector<ItemCount> itemsOf(const std::array<int, Places>& ids, const std::array<int, Places>& counts)
{
    std::vector<ItemCount> items;
    for (std::size_t i = 0; i < Places; ++i)
        if (ids[i] > 0) items.push_back({ids[i], counts[i]});
    return items;
}

template <std::size_t Places>
std::vector<int> itemsOf(const std::array<int, Places>& ids)
{
    std::vector<int> items;
    for (const int id : ids)
        if (id > 0) items.push_back(id);
    return items;
}
