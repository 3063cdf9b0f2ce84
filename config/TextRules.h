#pragma once

#include <string_view>

// What becomes of what players write, and what client and server both ask of it.
namespace text_rules {

inline std::string_view withoutBlanksAround(std::string_view text)
{
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    const std::size_t first = text.find_first_not_of(Blanks);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

// Nothing in it can be seen, whatever kinds of blanks it is made of.
inline bool isBlank(std::string_view text)
{
    constexpr std::string_view Blanks =
        " \t\r\n\u00a0\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200a\u200b\u200c\u200d\u202f\u205f"
        "\u2060\u2800\u3000\u3164\ufeff";
    while (!text.empty()) {
        std::size_t length = 1;
        while (length < text.size() && (text[length] & 0xc0) == 0x80) ++length;
        if (Blanks.find(text.substr(0, length)) == Blanks.npos) return false;
        text.remove_prefix(length);
    }
    return true;
}

} // namespace text_rules
