#pragma once

#include "config/ItemCount.h"

#include <vector>

namespace engine {
class Json;
}

// Gives the player what a reply brings, and tells what that was. Replies name items in two ways: [{"item": 10001,
// "num": 5}] and {"10001": 5}. Null brings nothing.
std::vector<ItemCount> receiveItems(const engine::Json* items);
