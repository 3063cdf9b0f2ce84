/*
 * Splits texts and reads numbers and colours out of them, leaving some of the work to TextHelper.
 * Both colour getters build on getRGBAOrRGB(), which turns pairs of hexadecimal digits into bytes,
 * and then fill up what is missing.
 */
#include "Classes/game/util/text/StringUtils4Me.h"

#include "Classes/game/util/text/TextHelper.h"

#include <algorithm>

std::vector<std::string> StringUtils4Me::split(std::string_view text, std::string_view separator)
{
    std::vector<std::string> pieces;
    while (!text.empty()) {
        // Without a further separator the rest is the last piece. "@a" split at "@" gives "" and
        // "a", but "a@" only "a". An empty separator gives the whole text as one piece.
        const auto end = separator.empty() ? text.size() : std::min(text.find(separator), text.size());
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + separator.size(), text.size()));
    }
    return pieces;
}

std::vector<std::string> StringUtils4Me::split(std::string_view text, char separator)
{
    return split(text, std::string_view(&separator, 1));
}

std::map<std::string, std::string> StringUtils4Me::splitParameterString(std::string_view text)
{
    return TextHelper::splitParameterString(text);
}

bool StringUtils4Me::isNumber(std::string_view text) { return TextHelper::isIntString(text); }

uint32_t StringUtils4Me::getNumFromString(std::string_view text)
{
    uint64_t number = 0;
    // Other characters are skipped, so "a1b2" gives 12 and "-5" gives 5. Capping at each step
    // keeps the 64-bit number from overflowing however long the text is.
    for (const char digit : text)
        if (digit >= '0' && digit <= '9') number = std::min<uint64_t>(number * 10 + (digit - '0'), UINT32_MAX);
    return static_cast<uint32_t>(number);
}

int StringUtils4Me::Ch16ToInt(char digit)
{
    // A character that isn't a hexadecimal digit counts as 0.
    return TextHelper::isHexStr(std::string_view(&digit, 1)) ? TextHelper::charToHex(digit) : 0;
}

std::vector<uint8_t> StringUtils4Me::getRGBAOrRGB(std::string_view text)
{
    std::vector<uint8_t> bytes;
    // An odd length skips the first character, which is how "#" drops out: "#ff8000" starts at 1
    // and gives 255, 128, 0.
    for (std::size_t i = text.size() % 2; i < text.size(); i += 2)
        bytes.push_back(static_cast<uint8_t>(16 * Ch16ToInt(text[i]) + Ch16ToInt(text[i + 1])));
    return bytes;
}

engine::Color3 StringUtils4Me::getRGBFromStr(std::string_view text)
{
    auto bytes = getRGBAOrRGB(text);
    // Missing bytes become 0 and a fourth one is dropped, so an empty text gives black.
    bytes.resize(3);
    return {bytes[0], bytes[1], bytes[2]};
}

engine::Color4 StringUtils4Me::getRGBAFromStr(std::string_view text)
{
    const auto bytes = getRGBAOrRGB(text);
    // Without a fourth byte the colour is opaque; "ff800080" has an alpha of 128.
    return engine::Color4(getRGBFromStr(text), bytes.size() > 3 ? bytes[3] : 255);
}

std::string StringUtils4Me::subLongString(std::string_view text, std::size_t maximum, std::string_view suffix)
{
    return TextHelper::subLongString(text, maximum, suffix);
}

std::string StringUtils4Me::csv2html(std::string text)
{
    TextHelper::replacePattern(text, "lg&;", "<");
    TextHelper::replacePattern(text, "rg&;", ">");
    return text;
}
