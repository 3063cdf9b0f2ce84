#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

// "3/12"
inline std::string outOf(int64_t part, int64_t whole) { return std::to_string(part) + '/' + std::to_string(whole); }
// The same for a count that may go on after its goal: "1/1".
inline std::string towards(int64_t count, int64_t goal) { return outOf(std::min(count, goal), goal); }
