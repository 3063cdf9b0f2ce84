/*
 * Loads a word list into a sorted set and scans texts against it. Both searches grow a part byte
 * by byte for as long as goesOn() finds a longer word with that beginning, and differ in where
 * they start again after that.
 */
#include "Classes/game/util/text/SensitiveWordHelper.h"

#include "Classes/game/util/text/StringUtils4Me.h"
#include "engine/data/Files.h"

SensitiveWordHelper::SensitiveWordHelper()
{
    const auto bytes = engine::Files::get().read("game/SensitiveWord.txt");
    const auto words = StringUtils4Me::split(std::string(bytes.begin(), bytes.end()), '@');
    words_.insert(words.begin(), words.end());
    words_.erase("");
}

bool SensitiveWordHelper::goesOn(std::string_view beginning) const
{
    // In sorted order the words that begin so follow directly after the beginning itself, so
    // looking at the first greater one is enough.
    const auto longer = words_.upper_bound(beginning);
    return longer != words_.end() && longer->starts_with(beginning);
}

bool SensitiveWordHelper::isHaveSensitiveWords(std::string_view text) const
{
    // With the word "cd" and the text "ccd", "cc" fails at the second byte, the search starts
    // again there, and "cd" is found.
    for (std::size_t start = 0, i = 0; i < text.size();) {
        const auto part = text.substr(start, i + 1 - start);
        if (words_.contains(part)) return true;
        if (goesOn(part))
            ++i;
        else
            start = start < i ? i : ++i;
    }
    return false;
}

std::vector<std::string> SensitiveWordHelper::findAllSensitiveWords(std::string_view text) const
{
    std::vector<std::string> found;
    for (std::size_t start = 0, i = 0; i < text.size();) {
        const auto part = text.substr(start, i + 1 - start);
        const bool isWord = words_.contains(part);
        if (isWord) found.emplace_back(part);
        if (goesOn(part))
            ++i;
        else
            start = i = isWord ? i + 1 : start + 1;
    }
    return found;
}
