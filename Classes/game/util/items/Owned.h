#pragma once

// How many of an item the player has.
int owned(int itemId);
inline bool owns(int itemId) { return owned(itemId) > 0; }
