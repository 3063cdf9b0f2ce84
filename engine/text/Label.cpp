/*
 * Breaks a text into lines, gives each letter a place on its base line, and later draws it as a
 * textured quad. Changes of text, font, size, dimensions or alignment lay out everything anew at
 * once, with letter widths alone. Colours, outline and shadow are read while drawing and need no
 * new layout. Letters keep their character and place but no picture, so the font may drop its
 * pictures between frames.
 */
#include "engine/text/Label.h"

#include "engine/graphics/Renderer.h"
#include "engine/platform/Mix.h"
#include "engine/text/Font.h"

namespace engine {
namespace {

// Takes the next character off the text. Broken bytes stand for themselves.
char32_t takeCharacter(std::string_view& text)
{
    // The text must not be empty. The first byte tells the length and gives the upper bits: 0xC3
    // 0xA9 has length 2, leaves 3 from the first byte, and 3 << 6 | 0x29 is 0xE9. A sequence cut
    // short is taken off as far as it goes and returns its first byte.
    const auto first = static_cast<unsigned char>(text.front());
    const std::size_t length = first >= 0xf0 ? 4 : first >= 0xe0 ? 3 : first >= 0xc0 ? 2 : 1;
    char32_t code = length == 1 ? first : first & (0x7f >> length);
    std::size_t taken = 1;
    for (; taken < length && taken < text.size() && (text[taken] & 0xc0) == 0x80; ++taken)
        code = code << 6 | (text[taken] & 0x3f);
    text.remove_prefix(taken);
    return taken == length ? code : first;
}

// Chinese, Japanese and Korean text breaks between any two characters, but no line begins with a closing mark.
bool breaksBefore(char32_t code)
{
    constexpr std::u32string_view Closing = U"，。、！？；：）》」』】”’…";
    return code >= 0x2e80 && Closing.find(code) == Closing.npos;
}

} // namespace

int utf8Length(std::string_view text)
{
    int count = 0;
    for (; !text.empty(); ++count) takeCharacter(text);
    return count;
}

Label::Label() { setAnchor(0.5f, 0.5f); }
Label::~Label() = default;

bool Label::init(const std::string& text, const TrueType& font, Size dimensions, HAlign h, VAlign v)
{
    text_ = text;
    dimensions_ = dimensions;
    hAlign_ = h;
    vAlign_ = v;
    // Comes last, since setTrueType() lays out with the text, dimensions and alignment set above.
    return !font.file.empty() && setTrueType(font);
}

bool Label::init(const std::string& text, const std::string&, float size, Size dimensions, HAlign h, VAlign v)
{
    text_ = text;
    font_ = Font::system();
    systemSize_ = size;
    dimensions_ = dimensions;
    hAlign_ = h;
    vAlign_ = v;
    layOut();
    return true;
}

bool Label::initWithBitmapFont(const std::string& text, const std::string& fontFile, HAlign h)
{
    text_ = text;
    font_ = Font::bitmap(fontFile);
    hAlign_ = h;
    layOut();
    return font_ != nullptr;
}

void Label::setText(const std::string& text)
{
    if (text == text_) return;
    text_ = text;
    layOut();
}

bool Label::setTrueType(const TrueType& font)
{
    if (font == trueType_) return true;
    Font* file = font.file.empty() ? nullptr : Font::trueType(font.file);
    if (!file) return false;
    font_ = file;
    trueType_ = font;
    layOut();
    return true;
}

void Label::setSystemFontName(const std::string&)
{
    // An empty file name makes fontSize() use the system size again.
    trueType_ = {};
    font_ = Font::system();
    layOut();
}

void Label::setSystemFontSize(float size)
{
    systemSize_ = size;
    layOut();
}

void Label::setDimensions(Size dimensions)
{
    dimensions_ = dimensions;
    layOut();
}

void Label::setHAlign(HAlign align)
{
    hAlign_ = align;
    layOut();
}

void Label::setVAlign(VAlign align)
{
    vAlign_ = align;
    layOut();
}

void Label::setTextColor(Color4 color) { textColor_ = color; }
void Label::enableOutline(Color4 color, int width) { outline_ = Outline{color, width}; }
void Label::disableOutline() { outline_.reset(); }
void Label::enableShadow(Color4 color, Vec2 offset) { shadow_ = Shadow{color, offset}; }
void Label::disableShadow() { shadow_.reset(); }

void Label::layOut()
{
    letters_.clear();
    lineCount_ = 0;
    if (!font_ || text_.empty()) return setContentSize(dimensions_);

    struct Line {
        std::size_t end;
        float width;
    };
    std::vector<Line> lines;
    const float size = fontSize(), wrap = dimensions_.width;
    float pen = 0;
    std::size_t start = 0, opportunity = 0;
    for (std::string_view rest = text_; !rest.empty();) {
        const char32_t code = takeCharacter(rest);
        if (code == '\n') {
            lines.push_back({letters_.size(), pen});
            start = letters_.size();
            pen = 0;
            continue;
        }
        const float advance = font_->advance(code, size);
        if (breaksBefore(code)) opportunity = letters_.size();
        // Wrap 100 and letters 20 wide, text "aaa bbb": the second b would end at 120. The line
        // ends after the blank, at letter 4, with a width of 60 as the blank doesn't count; the
        // first b moves from 80 to 0 and the second goes to 20. Without an opportunity in this
        // line, the word is cut before the current letter. A single letter wider than the wrap
        // still gets its line.
        if (wrap > 0 && pen + advance > wrap && letters_.size() > start && code != ' ') {
            const std::size_t end = opportunity > start ? opportunity : letters_.size();
            const float taken = end < letters_.size() ? letters_[end].pen.x : pen;
            // Blanks at a line's end take no room.
            float width = taken;
            for (std::size_t i = end; i > start && letters_[i - 1].code == ' '; --i) width = letters_[i - 1].pen.x;
            lines.push_back({end, width});
            for (std::size_t i = end; i < letters_.size(); ++i) letters_[i].pen.x -= taken;
            pen -= taken;
            start = end;
        }
        letters_.push_back({code, {pen, 0}});
        pen += advance;
        if (code == ' ' || code >= 0x2e80) opportunity = letters_.size();
    }
    // The last line has no newline to end it. A text that ends in one therefore counts an empty
    // line more.
    lines.push_back({letters_.size(), pen});
    lineCount_ = static_cast<int>(lines.size());

    const float lineHeight = font_->lineHeight(size);
    const Size natural{std::ranges::max(lines, {}, &Line::width).width, lineHeight * lineCount_};
    const Size box{wrap > 0 ? wrap : natural.width, dimensions_.height > 0 ? dimensions_.height : natural.height};
    // The order of the enum values matters: 0, 1 and 2, halved, are the share of the free height
    // above the text. A box of 100 with 40 of text and an ascent of 15 puts the first base line at
    // 85, 55 or 25. Horizontal alignment below works the same way.
    float base = box.height - (box.height - natural.height) * static_cast<float>(vAlign_) / 2 - font_->ascent(size);
    std::size_t next = 0;
    for (const Line& line : lines) {
        const float indent = (box.width - line.width) * static_cast<float>(hAlign_) / 2;
        for (; next < line.end; ++next) letters_[next].pen += {indent, base};
        base -= lineHeight;
    }
    setContentSize(box);
}

void Label::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    if (letters_.empty() || !renderer.hasContext()) return;
    const float outline = outline_ ? static_cast<float>(outline_->width) : 0;
    // Later layers cover earlier ones, so the text comes last. The shadow takes the outline's
    // width too, as it falls from the fattened letter.
    if (shadow_) drawLetters(renderer, toWorld, shadow_->color, outline, shadow_->offset);
    if (outline_) drawLetters(renderer, toWorld, outline_->color, outline, {});
    drawLetters(renderer, toWorld, textColor_, 0, {});
}

void Label::drawLetters(Renderer& renderer, const Transform& toWorld, Color4 color, float outline, Vec2 offset) const
{
    const Color4 shown = premultiplied(tinted(color, displayedColor(), displayedOpacity()));
    const float size = fontSize();
    for (const Letter& letter : letters_) {
        // The reference is good only until the next call, so the quad goes out within the same
        // turn.
        const Font::Glyph& glyph = font_->glyph(letter.code, size, outline);
        if (!glyph.page) continue;
        const Rect& part = glyph.part;
        const Vec2 corner = letter.pen + offset + glyph.box.origin();
        // x and y run from 0 to 1 from the lower left corner. Page rows start at the top, so y is
        // turned over: 0 reads the lower edge of the part.
        const auto vertex = [&](float x, float y) {
            return Vertex{toWorld.apply(corner + Vec2{x * glyph.box.width, y * glyph.box.height}), shown,
                          Vec2{part.x + x * part.width, part.y + (1 - y) * part.height}};
        };
        const Vertex quad[] = {vertex(0, 0), vertex(1, 0), vertex(0, 1), vertex(1, 1)};
        renderer.quad(quad, glyph.page, blend_, shader());
    }
}

} // namespace engine
