#pragma once

#include <string>
#include <vector>

// The ids in a cell that lists them, separated by ";".
std::vector<int> idsIn(const std::string& cell);
