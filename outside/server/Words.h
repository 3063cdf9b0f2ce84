#pragma once

#include <cstddef>
#include <string_view>

// What players write for others to read.
namespace outside {

// In characters, of however many bytes.
std::size_t lengthOf(std::string_view text);
// In small or capital letters, also within another word.
bool holdsWord(std::string_view text, std::string_view word);
// In small or capital letters.
bool isSameWord(std::string_view text, std::string_view word);
// Three bytes to twenty characters, of which one can be read and none is a control character.
bool isGoodName(std::string_view name);
// Whether it holds a word of "game/SensitiveWord.txt".
bool hasForbiddenWord(std::string_view text);

} // namespace outside
