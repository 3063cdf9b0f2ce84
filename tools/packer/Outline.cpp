/*
 * Reads indented text into a tree of blocks and turns single words into numbers, points, sizes and
 * colours. readOutline() goes through the text once, cuts each line into words with readWord() and
 * hangs it below the nearest earlier line that is indented less. Mistakes in lines go to the
 * complaints and reading goes on, while the converters answer with nothing when a word doesn't fit
 * and leave the complaint to their caller.
 */
#include "tools/packer/Outline.h"

#include <charconv>

namespace packer {

namespace {

bool isBlank(char c) { return c == ' ' || c == '\t'; }

// Reads one word beginning at `at` and moves behind it.
Word readWord(std::string_view line, std::size_t& at, const Place& place, Complaints& complaints)
{
    Word word;
    while (at < line.size() && !isBlank(line[at])) {
        if (line[at] == '"') {
            // Quoted text may stand inside a word: ab"c d"e becomes "abc de". Without a closing
            // mark the rest of the line belongs to the word.
            const std::size_t end = line.find('"', at + 1);
            if (end == line.npos) complaints.add(place, "a quotation mark is missing");
            word.text += line.substr(at + 1, end == line.npos ? line.npos : end - at - 1);
            word.quoted = true;
            at = end == line.npos ? line.size() : end + 1;
        } else if (line[at] == '=' && word.key.empty() && !word.quoted) {
            // What was read so far turns out to be the key, and the swap leaves the text empty.
            // Only the first = counts: a=b=c has the key "a" and the text "b=c".
            word.key.swap(word.text);
            ++at;
        } else {
            word.text += line[at++];
        }
    }
    return word;
}

} // namespace

const std::string& Block::word(std::size_t index) const
{
    // Static, because the caller gets a reference that must outlive this call.
    static const std::string none;
    return index < words.size() ? words[index].text : none;
}

std::vector<Block> readOutline(const std::string& file, std::string_view text, Complaints& complaints)
{
    Block root;
    struct Level {
        int indent;
        Block* block;
    };
    // The lines that can still get children, outermost first. The root's indent of -1 is less than
    // any line's, so it is never popped and open.back() always exists.
    std::vector<Level> open{{-1, &root}};

    int number = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        std::string_view line = text.substr(start, end - start);
        start = end + 1;
        if (line.ends_with('\r')) line.remove_suffix(1);
        const Place place{file, ++number};

        std::size_t at = 0;
        while (at < line.size() && line[at] == ' ') ++at;
        // Only at the start of a line does # begin a remark, so a colour like #ff8800 can be a
        // later word.
        if (at == line.size() || line[at] == '#') continue;
        if (line[at] == '\t') {
            complaints.add(place, "lines are indented by blanks, not by tabs");
            continue;
        }

        const int indent = static_cast<int>(at);
        while (open.back().indent >= indent) open.pop_back();
        Block block{place, {}, {}};
        while (at < line.size()) {
            if (isBlank(line[at]))
                ++at;
            else
                block.words.push_back(readWord(line, at, place, complaints));
        }
        // Growing this vector may move its blocks, but no pointer in `open` suffers: blocks of
        // this vector and those below them were popped just before. With indents 0, 2, 4, 2 the
        // last line pops 4 and 2 and lands below 0.
        std::vector<Block>& siblings = open.back().block->below;
        siblings.push_back(std::move(block));
        open.push_back({indent, &siblings.back()});
    }
    return std::move(root.below);
}

std::optional<float> asNumber(std::string_view text)
{
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops at the first character that doesn't fit, so "12px" is only refused by
    // comparing the end. It also accepts "inf" and "nan", which isfinite refuses.
    if (text.empty() || error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return {};
    return value;
}

std::optional<engine::Vec2> asPoint(std::string_view text)
{
    const std::size_t comma = text.find(',');
    if (comma == text.npos) return {};
    const auto x = asNumber(text.substr(0, comma)), y = asNumber(text.substr(comma + 1));
    if (!x || !y) return {};
    return engine::Vec2{*x, *y};
}

std::optional<engine::Size> asSize(std::string_view text)
{
    const std::size_t cross = text.find('x');
    if (cross == text.npos) return {};
    const auto width = asNumber(text.substr(0, cross)), height = asNumber(text.substr(cross + 1));
    if (!width || !height || *width < 0 || *height < 0) return {};
    return engine::Size{*width, *height};
}

std::optional<engine::Color4> asColor(std::string_view text)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    // Without an alpha the colour is opaque: #ff8800 becomes ff8800ff, that is 255, 136, 0, 255.
    if (text.size() == 7) value = value << 8 | 0xff;
    return engine::Color4(value >> 24, value >> 16 & 0xff, value >> 8 & 0xff, value & 0xff);
}

// Signs are refused and the length is not limited, so a word that passes may still be too large
// for an int.
bool isWholeNumber(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789") == text.npos; }

std::vector<std::string> split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        // Empty parts are kept: "a,,b" gives "a", "" and "b", and an empty text gives one empty
        // part.
        parts.emplace_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

} // namespace packer
