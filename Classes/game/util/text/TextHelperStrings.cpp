#include "Classes/game/util/text/TextHelper.h"

#include "config/TextRules.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

// One character of a UTF-8 text. Bytes that begin none are taken one by one, so that nothing ever waits for them to
// end.
struct Character {
    std::string_view bytes;
    bool valid;

    bool isAscii() const { return static_cast<unsigned char>(bytes[0]) < 0x80; }
};

class Characters {
public:
    explicit Characters(std::string_view text) : text_(text) {}

    bool done() const { return position_ == text_.size(); }
    std::size_t position() const { return position_; }
    Character next()
    {
        const auto lead = static_cast<unsigned char>(text_[position_]);
        const std::size_t size = lead < 0x80   ? 1
                                 : lead < 0xc0 ? 0
                                 : lead < 0xe0 ? 2
                                 : lead < 0xf0 ? 3
                                 : lead < 0xf8 ? 4
                                               : 0;
        const Character character{text_.substr(position_, std::max<std::size_t>(size, 1)), size > 0};
        position_ += character.bytes.size();
        return character;
    }

private:
    std::string_view text_;
    std::size_t position_ = 0;
};

// How wide the ASCII characters are in a usual font, in twelfths of a letter.
constexpr auto widths = [] {
    constexpr std::pair<int, std::string_view> groups[] = {
        {5, ",|"},       {6, " '.I`ijl"},  {7, "!()-:;[]t{"},
        {8, "r}"},       {9, "\\f"},       {10, "\"*/sz"},
        {11, "?JL_cvy"}, {12, "8Saekx"},   {13, "#$012345679EFPRTZhnou"},
        {14, "BYbdgpq"}, {15, "+<=>KX^~"}, {16, "&ACDHUV"},
        {17, "GNw"},     {18, "@OQ"},      {19, "%"},
        {20, "Mm"},      {22, "W"},        {25, "\x7f"},
    };
    std::array<float, 128> widths{};
    for (const auto& [twelfths, characters] : groups)
        for (const char character : characters) widths[static_cast<std::size_t>(character)] = twelfths / 12.f;
    return widths;
}();

float displayWidth(const Character& character)
{
    if (character.isAscii()) return widths[static_cast<std::size_t>(character.bytes[0])];
    return character.bytes.size() == 3 ? widths['?'] : 1;
}

int breakPosition(std::string_view text, float part, bool preferSpaces)
{
    float total = 0;
    for (Characters all(text); !all.done();) total += displayWidth(all.next());

    const float target = part * total;
    float width = 0;
    bool onlyAscii = true;
    int afterSpace = -1, afterOther = -1;
    for (Characters rest(text); !rest.done();) {
        const int begin = static_cast<int>(rest.position());
        const Character character = rest.next();
        width += displayWidth(character);
        if (target < width) {
            if (!character.isAscii()) return begin;
            const int found = onlyAscii ? afterSpace : std::max(afterSpace, afterOther);
            return found >= 0 ? found : begin;
        }
        const int end = static_cast<int>(rest.position());
        if (preferSpaces && character.bytes == " ") afterSpace = end;
        if (!character.isAscii()) {
            onlyAscii = false;
            afterOther = end;
        }
    }
    return 0;
}

template <class Test>
std::string keepAscii(std::string_view text, Test test)
{
    std::string kept;
    std::ranges::copy_if(text, std::back_inserter(kept), test);
    return kept;
}

bool isDigit(char character) { return character >= '0' && character <= '9'; }

bool isLetter(char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; }

} // namespace

std::map<std::string, std::string> TextHelper::splitParameterString(std::string_view text)
{
    std::map<std::string, std::string> values;
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find(';'));
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
        const auto colon = std::min(piece.find(':'), piece.size());
        if (!piece.empty()) values.emplace(piece.substr(0, colon), piece.substr(std::min(colon + 1, piece.size())));
    }
    return values;
}

// --- Hexadecimal numbers and colours ---

uint8_t TextHelper::charToHex(char digit)
{
    if (isDigit(digit)) return digit - '0';
    return static_cast<uint8_t>(digit >= 'a' && digit <= 'f' ? digit - 'a' + 10 : digit - 'A' + 10);
}

bool TextHelper::isHexStr(std::string_view text)
{
    return text.find_first_not_of("0123456789ABCDEFabcdef") == std::string_view::npos;
}

int64_t TextHelper::hexStrToDec(std::string_view text)
{
    if (!isHexStr(text)) return 0;
    uint64_t value = 0;
    for (const char digit : text) value = value * 16 + charToHex(digit);
    return static_cast<int64_t>(value);
}

std::string TextHelper::decToHexStr(int64_t value, int width)
{
    std::string digits;
    for (auto rest = static_cast<uint64_t>(value); rest > 0; rest /= 16) digits += "0123456789abcdef"[rest % 16];
    digits.resize(std::max<std::size_t>({digits.size(), static_cast<std::size_t>(std::max(width, 0)), 1}), '0');
    std::ranges::reverse(digits);
    return digits;
}

uint8_t TextHelper::colorBaseInHex(std::string_view digits)
{
    if (digits.size() != 2) engine::Log::assertionFailed("TextHelper", "colorBaseInHex", 0);
    const auto digit = [&](std::size_t place) { return place < digits.size() ? charToHex(digits[place]) : 0; };
    return static_cast<uint8_t>(16 * digit(0) + digit(1));
}

namespace {

const engine::Color3* namedColor(std::string_view name)
{
    static constexpr std::pair<std::string_view, engine::Color3> colors[] = {
        {"white", {255, 255, 255}}, {"yellow", {255, 255, 0}}, {"blue", {0, 0, 255}},
        {"green", {0, 255, 0}},     {"red", {255, 0, 0}},      {"magenta", {255, 0, 255}},
        {"black", {0, 0, 0}},       {"orange", {255, 127, 0}}, {"gray", {166, 166, 166}},
    };
    const auto color = std::ranges::find(colors, name, &std::pair<std::string_view, engine::Color3>::first);
    return color == std::end(colors) ? nullptr : &color->second;
}

engine::Color3 hexColor(std::string_view digits)
{
    const auto base = [&](std::size_t place) {
        return TextHelper::colorBaseInHex(digits.substr(std::min(place, digits.size()), 2));
    };
    return {base(0), base(2), base(4)};
}

} // namespace

engine::Color3 TextHelper::convertStringToColor3B(std::string_view text)
{
    if (const auto* color = namedColor(text)) return *color;
    return text.size() == 6 && isHexStr(text) ? hexColor(text) : engine::Black;
}

engine::Color4 TextHelper::convertStringToColor4B(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of('#'), text.size()));
    if (const auto* color = namedColor(text)) return engine::Color4(*color);
    if (!isHexStr(text)) engine::Log::assertionFailed("TextHelper", "convertStringToColor4B", 0);
    return engine::Color4(hexColor(text));
}

// --- Length, cutting and breaking ---

std::size_t TextHelper::getUTF8StringLength(std::string_view text)
{
    std::size_t length = 0;
    for (Characters rest(text); !rest.done(); rest.next()) ++length;
    return length;
}

std::size_t TextHelper::getHybridStringLength(std::string_view text)
{
    std::size_t length = 0;
    for (Characters rest(text); !rest.done();) length += rest.next().isAscii() ? 1 : 2;
    return length;
}

namespace {

// The characters that lie wholly between two marks, when each takes as many units as `unitsOf` says.
template <class UnitsOf>
std::string cutOut(std::string_view text, std::size_t start, std::size_t count, UnitsOf unitsOf)
{
    const std::size_t end = count > SIZE_MAX - start ? SIZE_MAX : start + count;
    std::string piece;
    std::size_t units = 0;
    for (Characters rest(text); !rest.done() && units < end;) {
        const Character character = rest.next();
        if (!character.valid) return {};
        const std::size_t begin = units;
        units += unitsOf(character);
        if (begin >= start && units <= end) piece += character.bytes;
    }
    return piece;
}

} // namespace

std::string TextHelper::getSubStringOfUTF8String(std::string_view text, std::size_t start, std::size_t count)
{
    return cutOut(text, start, count, [](const Character&) { return 1; });
}

std::string TextHelper::getSubStringOfHybridString(std::string_view text, std::size_t start, std::size_t count)
{
    return cutOut(text, start, count, [](const Character& character) { return character.isAscii() ? 1 : 2; });
}

std::string TextHelper::getTextWithMaxLength(std::string_view text, int maximum)
{
    const std::size_t limit = std::max(maximum, 1);
    if (getUTF8StringLength(text) <= limit) return std::string(text);
    return getSubStringOfUTF8String(text, 0, limit - 1) + "...";
}

std::string TextHelper::inOneLine(std::string text)
{
    std::ranges::replace_if(
        text, [](unsigned char letter) { return letter < ' '; }, ' ');
    return text;
}

std::string TextHelper::subLongString(std::string_view text, std::size_t maximum, std::string_view suffix)
{
    // Half characters keep the sums whole.
    if (getHybridStringLength(text) <= 2 * maximum) return std::string(text);
    const std::size_t room = 2 * maximum - std::min(getHybridStringLength(suffix), 2 * maximum);
    std::string begin;
    std::size_t length = 0;
    Characters rest(text);
    do {
        const Character character = rest.next();
        begin += character.bytes;
        length += character.isAscii() ? 1 : 2;
    } while (length < room);
    return begin.append(suffix);
}

int TextHelper::getStringPosByPercent(std::string_view text, float part) { return breakPosition(text, part, false); }

int TextHelper::getStringPosByPercentAndSpace(std::string_view text, float part)
{
    return breakPosition(text, part, true);
}

std::string TextHelper::remove4ByteCharInUTF8String(std::string_view text)
{
    std::string kept;
    for (Characters rest(text); !rest.done();) {
        const Character character = rest.next();
        if (static_cast<unsigned char>(character.bytes[0]) < 0xf0) kept += character.bytes;
    }
    return kept;
}

// --- Checks ---

bool TextHelper::isAtomCharacter(char character)
{
    return isDigit(character) || isLetter(character) ||
           std::string_view("`!#$%&'*+-/=?^_{|}~").find(character) != std::string_view::npos;
}

bool TextHelper::isAtomString(std::string_view text)
{
    return !text.empty() && std::ranges::all_of(text, isAtomCharacter);
}

bool TextHelper::validateEmailAddress(std::string_view text)
{
    constexpr std::size_t longest = 120;
    const auto at = text.find('@');
    if (text.size() > longest || at == 0 || at == std::string_view::npos) return false;
    if (!std::ranges::all_of(text.substr(0, at), [](char c) { return c == '.' || isAtomCharacter(c); })) return false;
    std::string_view domain = text.substr(at + 1);
    for (auto dot = domain.find('.'); dot != std::string_view::npos; dot = domain.find('.')) {
        if (!isAtomString(domain.substr(0, dot))) return false;
        domain.remove_prefix(dot + 1);
    }
    return isAtomString(domain);
}

std::string TextHelper::filterEmailString(std::string_view text)
{
    return keepAscii(text, [](char c) { return c == '@' || c == '.' || isAtomCharacter(c); });
}

bool TextHelper::isPasswordCharacter(char character)
{
    return character > ' ' && character < '\x7f' && character != '"' && character != '\'';
}

std::string TextHelper::filterPasswordString(std::string_view text) { return keepAscii(text, isPasswordCharacter); }

bool TextHelper::isIntString(std::string_view text) { return !text.empty() && std::ranges::all_of(text, isDigit); }

bool TextHelper::stringcmpi(std::string_view one, std::string_view other)
{
    return std::ranges::equal(one, other, [](char a, char b) { return a == b || (isLetter(a) && (a ^ b) == 0x20); });
}

bool TextHelper::isAllSpaceString(std::string_view text) { return text_rules::isBlank(text); }
