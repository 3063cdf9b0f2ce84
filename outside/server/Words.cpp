#include "outside/server/Words.h"

#include "engine/data/Files.h"

#include <algorithm>
#include <cctype>
#include <sstream>
#include <string>

namespace outside {

std::size_t lengthOf(std::string_view text)
{
    return static_cast<std::size_t>(std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; }));
}

bool hasForbiddenWord(std::string_view text)
{
    const auto small = [](unsigned char letter) { return std::tolower(letter); };
    std::istringstream words(engine::Files::get().readText("game/SensitiveWord.txt"));
    for (std::string word; std::getline(words >> std::ws, word, '@');) {
        word.erase(word.find_last_not_of("\r\n") + 1);
        if (!std::ranges::search(text, word, {}, small, small).empty()) return true;
    }
    return false;
}

} // namespace outside
