/*
 * Builds JSON in one string, piece by piece, with begin putting the comma and the key before a
 * value. The caller keeps objects and lists in balance, since no method checks whether what it
 * closes was opened.
 */
#include "tools/packer/JsonText.h"

#include "engine/data/Json.h"

#include <charconv>

namespace packer {

void JsonText::begin(const char* key)
{
    // No comma at the very start or right after an opening bracket. A null key leaves out the
    // name, as values in a list need; other keys go in unescaped.
    if (!text_.empty() && text_.back() != '{' && text_.back() != '[') text_ += ',';
    if (key) text_ += '"' + std::string(key) + "\":";
}

bool JsonText::open(const char* key)
{
    begin(key);
    text_ += '{';
    return true;
}

bool JsonText::close()
{
    text_ += '}';
    return true;
}

bool JsonText::openList(const char* key)
{
    begin(key);
    text_ += '[';
    return true;
}

bool JsonText::closeList()
{
    text_ += ']';
    return true;
}

bool JsonText::text(const char* key, std::string_view value)
{
    begin(key);
    text_ += '"' + engine::escapeJson(value) + '"';
    return true;
}

bool JsonText::flag(const char* key, bool value)
{
    begin(key);
    text_ += value ? "true" : "false";
    return true;
}

bool JsonText::number(const char* key, double value)
{
    begin(key);
    char digits[64];
    // Writes two places, then the loop takes off zeros: 1.50 becomes 1.5 and 2.00 becomes 2, while
    // 100.00 keeps its own zeros because the loop ends at the point. -0.001 gives -0.00 and in the
    // end 0.
    const auto [end, error] = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, 2);
    std::string_view written(digits, end - digits);
    while (written.ends_with('0')) written.remove_suffix(1);
    if (written.ends_with('.')) written.remove_suffix(1);
    text_ += written == "-0" ? "0" : written;
    return true;
}

bool JsonText::pair(const char* key, const char* first, const char* second, engine::Vec2 value)
{
    open(key);
    number(first, value.x);
    number(second, value.y);
    return close();
}

bool JsonText::color(const char* key, engine::Color4 value)
{
    open(key);
    number("R", value.r);
    number("G", value.g);
    number("B", value.b);
    return close();
}

bool JsonText::file(const char* key, std::string_view path)
{
    open(key);
    text("Path", path);
    return close();
}

} // namespace packer
