#pragma once

#include "config/ItemCount.h"

#include <map>
#include <vector>

namespace engine {
class Json;
}

// Replies name items in two ways: [{"item": 10001, "num": 5}] and {"10001": 5}. Null names nothing.
std::vector<ItemCount> readItems(const engine::Json* items);
// A list of what is counted by item id.
std::vector<ItemCount> itemsOf(const std::map<int, int>& counts);
// Gives them to the player. Stamina may pass its maximum. What is below zero is left out here and in payItems(): no
// reward takes anything, and no price gives.
void receiveItems(const std::vector<ItemCount>& items);
// Takes them from her.
void payItems(const std::vector<ItemCount>& items);
// Gives the player what a reply brings, and tells what that was.
std::vector<ItemCount> receiveItems(const engine::Json* items);
