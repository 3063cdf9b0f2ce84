#pragma once

#include <cstdint>
#include <string>

// "3/12"; a count may go on after its goal: "5/3".
inline std::string outOf(int64_t part, int64_t whole) { return std::to_string(part) + '/' + std::to_string(whole); }
