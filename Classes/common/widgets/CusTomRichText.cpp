/*
 * Turns a text with tags into labels and pictures and places them as children in rows. Reader
 * walks through the text with a stack of styles and hands the pieces to markup::Rows, which
 * collects them row by row. setString() then settles the height of the rows and places them from
 * the top down, so a new text replaces all that was there.
 */
#include "Classes/common/widgets/CusTomRichText.h"

#include "Classes/common/widgets/Markup.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

#include <limits>

namespace {

struct Style {
    std::string font;
    float size;
    Color4 color;
    std::optional<Color4> outline, shadow;
};

Style styleOfTag(std::string_view tag, Style style)
{
    // An inherited size goes through the bounds as well as one from the tag.
    style.size = markup::boundedSize(markup::sizeAttribute(tag).value_or(style.size));
    style.color = markup::colorAttribute(tag, "color").value_or(style.color);
    if (const auto outline = markup::colorAttribute(tag, "outline")) style.outline = outline;
    if (const auto shadow = markup::colorAttribute(tag, "shadow")) style.shadow = shadow;
    return style;
}

Label* newLabel(const std::string& text, const Style& style)
{
    Label* label = TextHelper::createLabel(text, style.font, style.size, style.color);
    // An outline wins over a shadow, also when one comes from an outer tag and the other from an
    // inner one.
    if (style.outline)
        label->enableOutline(*style.outline, 2);
    else if (style.shadow)
        label->enableShadow(*style.shadow, {2, -2});
    return label;
}

// Reads a markup and sets what it finds into rows.
class Reader {
public:
    // The base style lies at the bottom of the stack and is never taken off.
    Reader(markup::Rows& rows, Style base) : rows_(rows), styles_{std::move(base)} {}

    void read(std::string_view text)
    {
        std::size_t shown = 0; // up to here the text is in the rows
        for (auto open = text.find('<'); open != std::string_view::npos;) {
            const auto close = text.find('>', open);
            // Without a closing bracket the rest is plain text.
            if (close == std::string_view::npos) break;
            const std::string_view tag = text.substr(open + 1, close - open - 1);
            // For "Hi<br>you" this adds "Hi", starts a row and sets shown to 6, so that "you"
            // follows at the end. For an unknown tag shown stays put, and the tag comes out as
            // text.
            if (isTag(tag)) {
                addText(text.substr(shown, open - shown));
                obey(tag);
                shown = close + 1;
            }
            open = text.find('<', close);
        }
        addText(text.substr(shown));
    }

private:
    static bool isBreak(std::string_view tag) { return tag == "br" || tag == "br/"; }
    static bool isTag(std::string_view tag)
    {
        return isBreak(tag) || tag == "/font" || tag.starts_with("font") || tag.starts_with("image");
    }

    void obey(std::string_view tag)
    {
        if (isBreak(tag))
            rows_.startRow();
        else if (tag.starts_with("font"))
            styles_.push_back(styleOfTag(tag, styles_.back()));
        else if (tag.starts_with("image"))
            addPicture(tag);
        else if (styles_.size() > 1)
            styles_.pop_back();
    }

    void addText(std::string_view text)
    {
        if (text.empty()) return;
        const Style& style = styles_.back();
        // Unescaping comes after the search for tags, so an escaped bracket can't turn into one.
        rows_.addText(markup::unescape(text), [&](const std::string& part) { return newLabel(part, style); });
    }

    void addPicture(std::string_view tag)
    {
        const auto file = markup::attribute(tag, "");
        if (file->empty()) return Log::assertionFailed("CusTomRichText", "parseString", __LINE__);
        // A picture that can't be made is left out, and the text goes on.
        if (QzSprite* picture = QzSprite::create(std::string(*file))) rows_.addPicture(picture);
    }

    markup::Rows& rows_;
    std::vector<Style> styles_;
};

float freePart(RichTextAlign align)
{
    return align == RichTextAlign::Center ? 0.5f : align == RichTextAlign::Right ? 1.f : 0.f;
}

} // namespace

CusTomRichText* CusTomRichText::create(float width, float, RichTextAlign align)
{
    return engine::create<CusTomRichText>(width, align);
}

bool CusTomRichText::init(float width, RichTextAlign align)
{
    width_ = width;
    align_ = align;
    return QzLayer::init();
}

void CusTomRichText::setString(const std::string& text, const std::string& fontName, float fontSize, Color4 color)
{
    removeAllChildren();
    const bool wraps = width_ > 0;
    // Endless width means that rows end only at breaks.
    markup::Rows layout(wraps ? width_ : std::numeric_limits<float>::infinity());
    Reader(layout, {fontName, fontSize, color, {}, {}}).read(text);
    std::vector<markup::Rows::Row>& rows = layout.all();
    if (rows.back().pieces.empty()) rows.pop_back(); // a break at the end of the text begins no row

    // The 20 is for empty rows before the first filled one. Heights of 0, 30 and 0 become 20, 30
    // and 30, 80 in all.
    float height = 0, lineHeight = 20;
    for (markup::Rows::Row& row : rows) {
        // An empty row is as high as the one above it.
        if (row.height > 0) lineHeight = row.height;
        row.height = lineHeight;
        height += lineHeight;
    }

    float y = height;
    for (const markup::Rows::Row& row : rows) {
        y -= row.height;
        // With a width of 300, a row of 200 starts at 50 when centred and at 100 on the right; a
        // row that is too wide starts at 0. Without wrapping the anchor decides: at 0.5 the same
        // row starts at -100.
        float x = wraps ? std::max(width_ - row.width, 0.f) * freePart(align_) : -row.width * anchor().x;
        for (Node* piece : row.pieces) {
            piece->useAnchor(0, 0);
            piece->setPosition(x, y);
            addChild(piece);
            x += piece->contentSize().width;
        }
    }
    // From here on this width counts as set, so the next text wraps at it unless setWidth(0) comes
    // first.
    if (!wraps && rows.size() == 1) width_ = rows.front().width;
    setContentSize({width_, height});
}
