#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

// What the environment asks of a long test: a part of it alone, or more rounds. A setting that means nothing ends the
// test, which would otherwise pass without having tried anything.

// One of these words.
std::optional<std::string> wishedWord(const char* setting, const std::set<std::string>& known);
// Above 0, or what a word stands for.
std::optional<int> wishedNumber(const char* setting, const std::map<std::string, int>& words = {});
