#pragma once

#include <cstdint>
#include <string>

// "3/12"
inline std::string outOf(int64_t part, int64_t whole) { return std::to_string(part) + '/' + std::to_string(whole); }
