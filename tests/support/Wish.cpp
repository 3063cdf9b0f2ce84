/*
 * Reads settings from the environment. An unset variable gives nullopt, and a value that isn't
 * known makes `refuse` throw with a list of what is.
 */
#include "tests/support/Wish.h"

#include <cstdlib>
#include <stdexcept>

namespace {

// The variable must be set, for getenv's result is appended unchecked.
[[noreturn]] void refuse(const char* setting, const std::string& known)
{
    throw std::invalid_argument(std::string(setting) + '=' + std::getenv(setting) + " means nothing. It may be" +
                                known);
}

} // namespace

std::optional<std::string> wishedWord(const char* setting, const std::set<std::string>& known)
{
    const char* word = std::getenv(setting);
    if (!word) return std::nullopt;
    if (known.contains(word)) return word;
    std::string all;
    for (const std::string& each : known) all += ' ' + each;
    refuse(setting, all);
}

std::optional<int> wishedNumber(const char* setting, const std::map<std::string, int>& words)
{
    const char* text = std::getenv(setting);
    if (!text) return std::nullopt;
    // Words come first, so one may stand for 0 or less. Text without a leading number gives 0 in
    // atoi and is refused.
    if (const auto word = words.find(text); word != words.end()) return word->second;
    if (const int number = std::atoi(text); number > 0) return number;
    std::string all = " a number above 0";
    for (const auto& [word, meaning] : words) all += " or " + word;
    refuse(setting, all);
}
