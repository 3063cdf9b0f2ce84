#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// What players write for others to read.
namespace outside {

// In characters, of however many bytes.
std::size_t lengthOf(std::string_view text);
// In small or capital letters, also within another word.
bool holdsWord(std::string_view text, std::string_view word);
// What is left of foreign letters without their accents, in small letters; others stay as they are. Two names that both
// went through it can be compared by holdsWord().
std::string plainLetters(std::string_view text);
// In small or capital letters.
bool isSameWord(std::string_view text, std::string_view word);
// Three bytes to twenty characters, of which one can be read and none is a control character.
bool isGoodName(std::string_view name);
// Whether it holds a word of "game/SensitiveWord.txt".
bool hasForbiddenWord(std::string_view text);

} // namespace outside
