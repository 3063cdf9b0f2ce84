#pragma once

#include <algorithm>
#include <string_view>
#include <utility>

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
    // From, to. Letters are in the order of their bytes. Among them are marks of direction, joining and variants.
    constexpr std::pair<std::string_view, std::string_view> Unseen[] = {
        {"\t", "\r"},         {" ", " "},           {"\u00a0", "\u00a0"}, {"\u2000", "\u200f"},
        {"\u202a", "\u202f"}, {"\u205f", "\u206f"}, {"\u2800", "\u2800"}, {"\u3000", "\u3000"},
        {"\u3164", "\u3164"}, {"\ufe00", "\ufe0f"}, {"\ufeff", "\ufeff"}};
    while (!text.empty()) {
        std::size_t length = 1;
        while (length < text.size() && (text[length] & 0xc0) == 0x80) ++length;
        const std::string_view letter = text.substr(0, length);
        if (std::ranges::none_of(Unseen, [=](auto& range) { return range.first <= letter && letter <= range.second; }))
            return false;
        text.remove_prefix(length);
    }
    return true;
}

} // namespace text_rules
