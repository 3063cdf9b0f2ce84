/*
 * Replaces, splits and parses text, pads numbers with zeros, and gives random numbers and the
 * local time as digits. The parsers do not report bad input: they fall back to zero, to black or
 * to the values the caller had set.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"

#include <cstdio>
#include <cstdlib>
#include <ctime>

namespace {

std::string withZeros(int64_t number, int digits)
{
    char text[128];
    // The width is a minimum: 7 with 3 digits gives "007", while 12345 stays whole. The clamp
    // keeps the text within the buffer and rules out a negative width, which would align to the
    // left.
    std::snprintf(text, sizeof text, "%0*lld", std::clamp(digits, 0, 99), static_cast<long long>(number));
    return text;
}

std::string localTime(const char* format)
{
    const std::time_t now = Clock::seconds();
    std::tm parts{};
    localtime_r(&now, &parts);
    char text[32];
    return {text, std::strftime(text, sizeof text, format, &parts)};
}

} // namespace

bool QzUtils::replace(std::string& text, std::string_view from, std::string_view to)
{
    // Only the first occurrence is replaced. An empty search text is found at 0, so the new text
    // is put in front.
    const std::size_t at = text.find(from);
    if (at == std::string::npos) return false;
    text.replace(at, from.size(), to);
    return true;
}

void QzUtils::replaceAll(std::string& text, std::string_view from, std::string_view to)
{
    if (from.empty()) return;
    // What a replacement brings about is replaced as well, unless it would never end.
    const bool skipsNew = to.find(from) != std::string_view::npos;
    // Replacing "aa" by "a" in "aaaa" starts over after each hit and ends with "a". Replacing "a"
    // by "aa" skips what was inserted, so "a" becomes "aa" and the loop stops.
    for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos;) {
        text.replace(at, from.size(), to);
        at = skipsNew ? at + to.size() : 0;
    }
}

std::string QzUtils::stringAddInt(const std::string& text, int64_t number, int digits)
{
    return text + withZeros(number, digits);
}

void QzUtils::split(std::string_view text, std::string_view separators, std::vector<std::string>& pieces)
{
    // Each character of separators divides, and a run of them counts as one: "a||b|" with "|"
    // gives "a" and "b". A leading separator yields an empty first piece, and so does an empty
    // text.
    for (std::size_t start = 0; start != std::string_view::npos;) {
        const std::size_t end = text.find_first_of(separators, start);
        pieces.emplace_back(text.substr(start, end - start));
        start = text.find_first_not_of(separators, end);
    }
}

void QzUtils::parseIntString(std::string_view text, std::vector<int>& numbers)
{
    // A piece has at least one character, so a comma right behind another one belongs to the next piece.
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find(',', start + 1), text.size());
        numbers.push_back(std::atoi(std::string(text.substr(start, end - start)).c_str()));
        start = end + 1;
    }
}

void QzUtils::parsePositionString(const std::string& text, float& x, float& y)
{
    const std::size_t comma = text.find(',');
    if (comma == std::string::npos || comma == 0) return;
    // The first character is skipped as an opening bracket, so "{3,4}" gives 3 and 4. Without a
    // comma x and y keep their values.
    x = std::strtof(text.c_str() + 1, nullptr);
    y = std::strtof(text.c_str() + comma + 1, nullptr);
}

Color3 QzUtils::parseColorString(const std::string& text)
{
    const std::size_t first = text.find('|');
    const std::size_t second = first == std::string::npos ? first : text.find('|', first + 1);
    if (second == std::string::npos) return {0, 0, 0};
    // atoi stops at the next bar, and the cast keeps the low eight bits, so 256 becomes 0.
    const auto channel = [&](std::size_t start) { return static_cast<uint8_t>(std::atoi(text.c_str() + start)); };
    return {channel(0), channel(first + 1), channel(second + 1)};
}

// The check for 0 prevents a division by zero in the remainder.
int QzUtils::randomInt(int n) { return n == 0 ? 0 : Random::next() % n; }
void QzUtils::randomize() { Random::seed(static_cast<unsigned>(Clock::seconds())); }

std::string QzUtils::getSystemYMDHMS() { return localTime("%Y%m%d%H%M%S"); }
std::string QzUtils::getSystemYMD() { return localTime("%Y%m%d"); }
