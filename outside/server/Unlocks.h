#pragma once

#include <cstdint>

// What is there for a player, and what isn't yet.
namespace outside {

struct Player;

bool isCleared(const Player& player, int level);
// By its key in FunctionTemplate.
bool isFunctionUnlocked(const Player& player, int function);
// The item exists and isn't hidden.
bool isShown(int item, int64_t now);

} // namespace outside
