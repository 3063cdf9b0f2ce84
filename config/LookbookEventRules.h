#pragma once

// What client and server both know of the events that players sponsor in the lookbook.
namespace lookbook_events {

constexpr int Duration = 48 * 3600;
constexpr int EventsAWeek = 4, EntriesAWeek = 50, VotesAnEvent = 3;
constexpr int LongestTitle = 20, LongestDescription = 150, MostStyles = 4, MostTags = 2;

constexpr int MostRunningParameter = 2001; // of ParaConfigTemplate

// "rank_status" of an entry that has no place from 1 to 5.
enum RankStatus : int { Unsettled = 0, NoPlace = 104, Void = 105 };
constexpr int LastPlace = 5;

// Codes of replies.
enum Refusal : int { TooManySponsored = 1, TooManyRunning = 2, NoFurtherEntry = 12, EventIsOver = 13 };

} // namespace lookbook_events
