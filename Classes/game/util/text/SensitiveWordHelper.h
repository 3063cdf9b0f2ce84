#pragma once

#include "framework/Singleton.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

// Finds the words of "game/SensitiveWord.txt" in a text, byte for byte. The file separates them by "@" and is
// read once.
class SensitiveWordHelper : public Singleton<SensitiveWordHelper> {
public:
    // Nothing in the game calls these.
    bool isHaveSensitiveWords(std::string_view text) const;
    // Each occurrence, by where it begins and then by length.
    std::vector<std::string> findAllSensitiveWords(std::string_view text) const;

private:
    friend Singleton;
    SensitiveWordHelper();
    // The words that begin where the text does, shortest first.
    std::vector<std::string_view> wordsAtStart(std::string_view text) const;

    std::set<std::string, std::less<>> words_;
    std::size_t longest_ = 0;
};
