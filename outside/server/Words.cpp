/*
 * Measures, compares and checks what players write, as UTF-8. Comparisons go byte by byte through
 * holdsWord(), on which isSameWord() and hasForbiddenWord() rest.
 */
#include "outside/server/Words.h"

#include "config/TextRules.h"
#include "engine/data/Files.h"

#include <algorithm>
#include <cctype>
#include <sstream>
#include <string>

namespace outside {

std::size_t lengthOf(std::string_view text)
{
    // Bytes of the form 10xxxxxx continue a character and aren't counted: "é" is c3 a9 and gives
    // 1.
    return static_cast<std::size_t>(std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; }));
}

bool holdsWord(std::string_view text, std::string_view word)
{
    // Takes an unsigned char, because std::tolower() is undefined for negative values.
    const auto small = [](unsigned char letter) { return std::tolower(letter); };
    return !std::ranges::search(text, word, {}, small, small).empty();
}

bool isSameWord(std::string_view text, std::string_view word)
{
    return text.size() == word.size() && holdsWord(text, word);
}

bool isGoodName(std::string_view name)
{
    constexpr std::size_t fewestBytes = 3, mostCharacters = 20;
    rapidjson::MemoryStream stream(name.data(), name.size());
    // Each character must decode. Control characters are refused, those from 0x7f to 0x9f too.
    for (unsigned letter = 0; stream.Tell() < name.size();)
        if (!rapidjson::UTF8<>::Decode(stream, &letter) || letter < 0x20 || (letter >= 0x7f && letter < 0xa0))
            return false;
    return name.size() >= fewestBytes && !text_rules::isBlank(name) && lengthOf(name) <= mostCharacters;
}

bool hasForbiddenWord(std::string_view text)
{
    std::istringstream words(engine::Files::get().readText("game/SensitiveWord.txt"));
    for (std::string word; std::getline(words >> std::ws, word, '@');) {
        // Words are divided by '@'; a line break left before it would keep the word from being
        // found.
        word.erase(word.find_last_not_of("\r\n") + 1);
        if (holdsWord(text, word)) return true;
    }
    return false;
}

} // namespace outside
