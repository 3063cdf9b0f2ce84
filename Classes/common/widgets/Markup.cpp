/*
 * Holds the shared tools of the rich-text widgets: escaping, reading attributes of tags, and
 * breaking text into rows. Rows are filled from the left; addText asks fittingPart how much still
 * fits, adds that as a label and goes on in a new row with the rest. Labels come from the caller's
 * factory, which is also used to measure.
 */
#include "Classes/common/widgets/Markup.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <array>
#include <charconv>

using namespace engine;

namespace {

struct Escape {
    char character;
    std::string_view written;
};
constexpr std::array escapes{Escape{'<', "&lt;"}, Escape{'>', "&gt;"}, Escape{'&', "&amp;"}};

constexpr float smallest = 1, largest = 200;

// For blanks alone find_last_not_of gives npos, and npos + 1 wraps to 0: the result is empty.
std::string_view withoutLastBlanks(std::string_view text) { return text.substr(0, text.find_last_not_of(' ') + 1); }

bool isAscii(char character) { return static_cast<unsigned char>(character) < 0x80; }

// Where characters end, up to this byte. Bytes that belong to none count as one.
std::vector<std::size_t> characterEnds(std::string_view text, std::size_t last)
{
    std::vector<std::size_t> ends;
    // In UTF-8 the following bytes of a character have the form 10xxxxxx, so an end is where the
    // next byte is not one. An "a" and a two-byte letter give the ends 1 and 3.
    for (std::size_t end = 1; end <= std::min(last, text.size()); ++end)
        if (end == text.size() || (static_cast<unsigned char>(text[end]) & 0xc0) != 0x80) ends.push_back(end);
    return ends;
}

} // namespace

std::string markup::escape(std::string_view text)
{
    std::string safe;
    for (const char character : text) {
        const auto found = std::ranges::find(escapes, character, &Escape::character);
        if (found == escapes.end())
            safe += character;
        else
            safe += found->written;
    }
    return safe;
}

std::string markup::unescape(std::string_view text)
{
    std::string plain;
    while (!text.empty()) {
        // One pass, in which results aren't read again: "&amp;lt;" becomes "&lt;" and not "<". An
        // ampersand that starts none of the three stays as it is.
        const auto found = std::ranges::find_if(escapes, [&](const Escape& e) { return text.starts_with(e.written); });
        plain += found == escapes.end() ? text.front() : found->character;
        text.remove_prefix(found == escapes.end() ? 1 : found->written.size());
    }
    return plain;
}

std::optional<std::string_view> markup::attribute(std::string_view tag, std::string_view keyword)
{
    const auto place = tag.find(keyword);
    if (place == std::string_view::npos) return {};
    const auto open = tag.find('"', place);
    const auto close = open == std::string_view::npos ? open : tag.find('"', open + 1);
    // A keyword without a complete pair of quotes gives an empty value, not none, so that the
    // readers below report it instead of taking it as absent.
    if (close == std::string_view::npos) return std::string_view();
    return tag.substr(open + 1, close - open - 1);
}

std::optional<float> markup::sizeAttribute(std::string_view tag)
{
    const auto value = attribute(tag, "size");
    if (!value) return {};
    int size = 0;
    // Reads the whole number at the start: "12.5" gives 12.
    if (std::from_chars(value->data(), value->data() + value->size(), size).ec == std::errc()) return float(size);
    Log::assertionFailed("Markup", "sizeAttribute", __LINE__);
    return {};
}

std::optional<Color4> markup::colorAttribute(std::string_view tag, std::string_view keyword)
{
    const auto value = attribute(tag, keyword);
    if (!value) return {};
    if (value->size() == 7 && value->front() == '#' && TextHelper::isHexStr(value->substr(1)))
        return TextHelper::convertStringToColor4B(*value);
    Log::assertionFailed("Markup", "colorAttribute", __LINE__);
    return {};
}

float markup::boundedSize(float size) { return std::clamp(size, smallest, largest); }

// --- rows ---

void markup::Rows::add(Node* piece)
{
    // There is a last row even at the beginning, because rows_ starts with one.
    Row& row = rows_.back();
    row.pieces.push_back(piece);
    row.width += piece->contentSize().width;
    row.height = std::max(row.height, piece->contentSize().height);
}

void markup::Rows::addPicture(Node* picture)
{
    // A picture can't be split and moves on whole.
    if (rows_.back().width + picture->contentSize().width > width_) startRow();
    add(picture);
}

void markup::Rows::addText(std::string_view text, const LabelFactory& newLabel)
{
    while (true) {
        const std::size_t part = fittingPart(text, newLabel);
        if (part == text.size()) return add(newLabel(std::string(text)));
        // With room for "hello wo", "hello world" gives the part "hello ", is written as "hello",
        // and leaves "world" for the next row.
        const std::string_view head = withoutLastBlanks(text.substr(0, part));
        if (!head.empty()) add(newLabel(std::string(head)));
        text.remove_prefix(part);
        startRow();
    }
}

// Up to a blank, or to any character of a script that writes without them. A word that is too long for a whole row is
// split.
std::size_t markup::Rows::fittingPart(std::string_view text, const LabelFactory& newLabel) const
{
    const float room = width_ - rows_.back().width;
    const auto fits = [&](std::size_t end) {
        const std::string_view head = withoutLastBlanks(text.substr(0, end));
        // Each test makes a label, which is why the search below keeps their number small.
        return newLabel(std::string(head))->contentSize().width <= room;
    };
    // A long text is measured no further than this row may reach.
    std::size_t seen = 128;
    std::vector<std::size_t> ends = characterEnds(text, seen);
    // Doubles the stretch until its end is too wide. If the text runs out first, all of it fits.
    while (ends.empty() || fits(ends.back())) {
        if (seen >= text.size()) return text.size();
        ends = characterEnds(text, seen *= 2);
    }
    // A binary search; it relies on a longer beginning not being narrower.
    const auto tooLong = std::ranges::partition_point(ends, fits);
    const std::size_t fitting = tooLong == ends.begin() ? 0 : *(tooLong - 1);

    std::size_t part = fitting;
    // The last end didn't fit, so this index is inside the text. Trailing blanks don't count in
    // fits(), so fitting already lies behind them, and going back stops at the start of the cut
    // word.
    if (isAscii(text[fitting]))
        while (part > 0 && isAscii(text[part - 1]) && text[part - 1] != ' ') --part;
    // 0 sends the whole word to the next row, which is no use if this row is empty already.
    if (part > 0 || !rows_.back().pieces.empty()) return part;
    // At least one character, however narrow the row, or addText would loop forever.
    return std::max(fitting, ends.front());
}
