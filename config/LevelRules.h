#pragma once

// What the client and the server must read alike in the tables of the levels.
namespace level_rules {

// The level that opens the advanced chapters: 311, or the last one of a third chapter that is shorter.
int opensAdvancedChapters();

} // namespace level_rules
