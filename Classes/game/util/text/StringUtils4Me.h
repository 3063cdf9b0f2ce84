#pragma once

#include "engine/core/Geometry.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Taking apart the texts of config tables and server replies.
class StringUtils4Me {
public:
    // The pieces between separators. An empty last piece doesn't count.
    static std::vector<std::string> split(std::string_view text, std::string_view separator);
    static std::vector<std::string> split(std::string_view text, char separator);
    // "name:value;name:value"
    static std::map<std::string, std::string> splitParameterString(std::string_view text);

    // Digits only.
    static bool isNumber(std::string_view text);

    static int Ch16ToInt(char digit);
    // The bytes of a colour such as "#ff8000" or "ff800080".
    static std::vector<uint8_t> getRGBAOrRGB(std::string_view text);
    static engine::Color3 getRGBFromStr(std::string_view text);

    // As TextHelper::subLongString.
    static std::string subLongString(std::string_view text, std::size_t maximum, std::string_view suffix);

    // Nothing in the game calls these.
    static engine::Color4 getRGBAFromStr(std::string_view text);
    // All digits of the text as one number, at most 4294967295.
    static uint32_t getNumFromString(std::string_view text);
    static std::string int2str(int number) { return std::to_string(number); }
    // Brings back the angle brackets that tables write as "lg&;" and "rg&;".
    static std::string csv2html(std::string text);
};
