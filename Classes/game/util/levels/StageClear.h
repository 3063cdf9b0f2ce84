#pragma once

struct LevelResultRecord;

enum class ClearRoad : int { Played = 1, FastPass = 2 };

// Books here what the server gave for a level: results, rewards, stamina, experience, and what tasks count. It needs no
// screen and shows nothing.
//
// The record holds what the server was asked with (level and outfit) and what its reply brought. Several clears of a
// fast pass come as one. A better rank keeps the higher score of a former one, also in the record.
void handleStageClearData(ClearRoad road, LevelResultRecord& result, int clears = 1);
