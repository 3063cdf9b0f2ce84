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
    // Reads the text once and never steps back: where a beginning fails, the next one starts. So "aaab" has no "aab".
    bool isHaveSensitiveWords(std::string_view text) const;
    // Steps back behind the first byte of a beginning that fails, but not when the text ends. What a word covers isn't
    // read again unless the word could have gone on.
    std::vector<std::string> findAllSensitiveWords(std::string_view text) const;

private:
    friend Singleton;
    SensitiveWordHelper();
    // Whether a longer word begins so.
    bool goesOn(std::string_view beginning) const;

    std::set<std::string, std::less<>> words_;
};
