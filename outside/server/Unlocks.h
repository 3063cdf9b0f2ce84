#pragma once

#include <cstdint>

struct OutfitsTemplate;

// What is there for a player, and what isn't yet.
namespace outside {

struct Player;

bool isCleared(const Player& player, int level);
// Whether the map or a running event has led her to this level (Levels.cpp).
bool isReached(const Player& player, int level, int64_t now);
// By its key in FunctionTemplate.
bool isFunctionUnlocked(const Player& player, int function);
// The item exists and isn't hidden.
bool isShown(int item, int64_t now);
// Each of its pieces was hers once.
bool isCollected(const Player& player, const OutfitsTemplate& outfit);

} // namespace outside
