#pragma once

#include <cstddef>
#include <string_view>

// What players write for others to read.
namespace outside {

// In characters, of however many bytes.
std::size_t lengthOf(std::string_view text);
// Whether it holds a word of "game/SensitiveWord.txt", in small or capital letters.
bool hasForbiddenWord(std::string_view text);

} // namespace outside
