/*
 * Turns marked-up text or dialogue lines into a list of entries, each a text with one style, and
 * lays them out as labels in rows. The three setters differ in the syntax they read; what they
 * read goes through show, which replaces the entries and calls formatText. That method rebuilds
 * the children only if changed_ is set. After insertEntry or removeEntry the caller has to call
 * formatText itself.
 */
#include "Classes/common/widgets/NaiveRichText.h"

#include "Classes/common/widgets/Markup.h"
#include "Classes/game/util/levels/Dialogue.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"

#include <cstdlib>

namespace {

using Entries = std::vector<RichTextEntry>;

// An entry of its own text in the style of another.
RichTextEntry entry(std::string_view text, const RichTextEntry& style)
{
    // Unescaping waits until the tags have been split off, so an escaped "<" can't be taken for
    // the start of one.
    return {markup::unescape(text), style.fontName, style.fontSize, style.color};
}

// An entry of exactly this text is no text but a break; formatText compares with it.
const std::string lineBreak = "\n";

Entries readHtml(std::string_view text, const RichTextEntry& base)
{
    Entries entries;
    // The last style is the one in force, and the first is the base for text outside of tags.
    std::vector<RichTextEntry> styles{base};
    while (!text.empty()) {
        const auto open = text.find('<');
        const auto close = open == std::string_view::npos ? open : text.find('>', open);
        // A "<" that is not closed is no tag: the rest, including it, is shown as text.
        const bool last = close == std::string_view::npos;
        const std::string_view before = last ? text : text.substr(0, open);
        if (!before.empty()) entries.push_back(entry(before, styles.back()));
        if (last) break;

        const std::string_view tag = text.substr(open + 1, close - open - 1);
        // Two breaks in a row become break, blank, break. A row without pieces has height 0 and
        // would not be seen.
        if (tag == "br/") {
            // An empty line is as high as a blank.
            if (!entries.empty() && entries.back().text == lineBreak) entries.push_back(entry(" ", base));
            entries.push_back(entry(lineBreak, base));
        } else if (tag == "/font") {
            // The base stays even if there are more closing tags than opening ones.
            if (styles.size() > 1) styles.pop_back();
        } else {
            // What the tag doesn't state, or states unreadably, is inherited from the style around
            // it.
            RichTextEntry style = styles.back();
            // 0 stands for no size here, so a written size of 0 keeps the inherited one too.
            const float size = markup::sizeAttribute(tag).value_or(0);
            if (size != 0) style.fontSize = markup::boundedSize(size);
            style.color = markup::colorAttribute(tag, "color").value_or(style.color);
            styles.push_back(std::move(style));
        }
        text.remove_prefix(close + 1);
    }
    return entries;
}

// Declared ahead because it and readFormatTag call each other for nested tags.
bool readFormat(std::string_view text, const RichTextEntry& style, Entries& entries);

// A tag with a value: <size:30> ... </size>. Takes it, its content and its end off the text.
bool readFormatTag(std::string_view& text, RichTextEntry style, Entries& entries)
{
    const auto colon = text.find(':'), close = text.find('>', colon);
    if (close == std::string_view::npos) return false;
    // "<size:30>big</size>" gives the name "size" and the value "30". The style is a copy, so the
    // change ends with the tag's content.
    const std::string name(text.substr(1, colon - 1)), value(text.substr(colon + 1, close - colon - 1));
    if (name == "color")
        style.color = TextHelper::convertStringToColor4B(value);
    else if (name == "font")
        style.fontName = value;
    else if (name == "size")
        style.fontSize = markup::boundedSize(std::strtof(value.c_str(), nullptr));
    else
        return false;

    const std::string ending = "</" + name + ">";
    // The first matching end counts, so tags of different names can be nested but not those of the
    // same name: the inner one would find no end left, and the reading fails.
    const auto end = text.find(ending, close);
    if (end == std::string_view::npos) return false;
    // Entries read before a failure stay in the list. The setters must not show it then.
    if (!readFormat(text.substr(close + 1, end - close - 1), style, entries)) return false;
    text.remove_prefix(end + ending.size());
    return true;
}

// False when the tags make no sense.
bool readFormat(std::string_view text, const RichTextEntry& style, Entries& entries)
{
    do {
        const auto open = text.find('<');
        // Without a "<" this takes the whole text. An empty text gives one empty entry.
        if (open != 0) entries.push_back(entry(text.substr(0, open), style));
        if (open == std::string_view::npos) return true;
        text.remove_prefix(open);

        const auto colon = text.find(':'), close = text.find('>');
        // A colon before the first ">" marks a tag with a value; a missing colon is npos and so
        // not smaller.
        if (colon < close) {
            if (!readFormatTag(text, style, entries)) return false;
        } else {
            constexpr std::string_view breakTag = "<br/>";
            if (close != breakTag.size() - 1) return false;
            if (!text.starts_with(breakTag)) return true;
            entries.push_back(entry(lineBreak, style));
            text.remove_prefix(breakTag.size());
        }
    } while (!text.empty());
    return true;
}

bool readDialogue(const std::vector<DialogueMessage>& lines, const RichTextEntry& base, Entries& entries)
{
    for (const DialogueMessage& line : lines) {
        // These lines leave neither text nor a break.
        if (line.character == "CG") continue;
        // Narration stands without a name before it.
        if (line.character != "Aside") {
            RichTextEntry name = base;
            name.text = line.character + ": ";
            name.color = {0xcf, 0x11, 0xff, 255};
            entries.push_back(std::move(name));
        }
        if (!readFormat(line.text, base, entries)) return false;
        // Compared by address, so that lines with equal content are not confused.
        if (&line != &lines.back()) entries.push_back(entry(lineBreak, base));
    }
    return true;
}

} // namespace

void NaiveRichText::setHTMLString(const std::string& text, const std::string& fontName, float fontSize, Color4 color)
{
    show(readHtml(text, {{}, fontName, fontSize, color}));
}

void NaiveRichText::setFormatString(const std::string& text, const std::string& fontName, float fontSize, Color4 color)
{
    const RichTextEntry base{{}, fontName, fontSize, color};
    Entries entries;
    // Falls back to the raw text with its tags visible, dropping what was read so far.
    if (!readFormat(text, base, entries)) entries = {entry(text, base)};
    show(std::move(entries));
}

void NaiveRichText::setDialogueList(const std::vector<DialogueMessage>& lines, const std::string& fontName,
                                    float fontSize, Color4 color)
{
    Entries entries;
    // If a line can't be read, the widget keeps what it showed before.
    if (readDialogue(lines, {{}, fontName, fontSize, color}, entries)) show(std::move(entries));
}

void NaiveRichText::insertEntry(RichTextEntry entry, int index)
{
    // The index may run from 0 to the number of entries, where it appends.
    entries_.insert(entries_.begin() + index, std::move(entry));
    changed_ = true;
}

void NaiveRichText::removeEntry(int index)
{
    // Here the index must be that of an existing entry.
    entries_.erase(entries_.begin() + index);
    changed_ = true;
}

void NaiveRichText::show(Entries entries)
{
    entries_ = std::move(entries);
    changed_ = true;
    formatText();
}

void NaiveRichText::formatText()
{
    if (!changed_) return;
    changed_ = false;
    removeAllChildren();

    // Rows measures and breaks only; the labels become children further down, when the height of
    // each row is known.
    markup::Rows lines(maxWidth);
    for (const RichTextEntry& entry : entries_) {
        if (entry.text == lineBreak) {
            lines.startRow();
            continue;
        }
        lines.addText(entry.text, [&](const std::string& text) {
            // The anchor is at the left, halfway up, which is the point that the positions below
            // stand for.
            Label* label = TextHelper::createLabel(text, entry.fontName, entry.fontSize, entry.color, {0, 0.5f});
            if (outline_) label->enableOutline(outline_->color, outline_->size);
            return label;
        });
    }

    // The sum comes first, since y grows upwards while rows are set from the top. Rows of 30 and
    // 20 make 50: their middles are at 35 and 10.
    float height = 0;
    for (const auto& line : lines.all()) height += line.height;
    // The width is the permitted one, even for short text; getActualSize finds the used one.
    setContentSize({maxWidth, height});
    for (const auto& line : lines.all()) {
        float x = 0;
        for (Node* piece : line.pieces) {
            piece->setPosition(x, height - line.height / 2);
            addChild(piece, 100);
            x += piece->contentSize().width;
        }
        height -= line.height;
    }
}

Size NaiveRichText::getActualSize() const
{
    float width = 0;
    // Pieces are anchored at their left edge, so x plus width is the right edge.
    for (const Ref<Node>& piece : children()) width = std::max(width, piece->x() + piece->contentSize().width);
    return {width, contentSize().height};
}

void NaiveRichText::enableOutline(Color4 color, int size)
{
    const Outline outline{color, size};
    if (outline_ == outline) return;
    // Kept for labels that formatText makes later. Those already there get it below, without being
    // broken into rows again.
    outline_ = outline;
    for (const Ref<Node>& piece : children())
        if (auto* label = dynamic_cast<Label*>(piece.get())) label->enableOutline(color, size);
}
