#pragma once

// How many of an item the player has. Everybody asks here.
int owned(int itemId);
inline bool owns(int itemId) { return owned(itemId) > 0; }

// She may have more or less than a screen shows: a dialog over it has played a level, or she hears late what a studio
// has used up or what she once paid for, from its answer or from a new save.
inline constexpr const char* OwnedChangedEvents[] = {"EVENT_FASTTASKCLEAR", "EVENT_LATE_ANSWER", "99DailyUpdate"};
