#pragma once

#include "framework/nodes/QzLayer.h"

#include <optional>
#include <string>
#include <vector>

struct DialogueMessage;

// One run of text, or a line break when the text is "\n".
struct RichTextEntry {
    std::string text, fontName;
    float fontSize = 0;
    Color4 color{0, 0, 0, 255};
};

// A longer text in several sizes and colours, in lines of a given width. It reads two kinds of tags:
//
//     HTML:    <font size="30" color="#ff0000"> ... </font>  <br/>
//     format:  <size:30> ... </size>  <color:ff0000> ... </color>  <font:name> ... </font>  <br/>
//
// What players wrote goes through markup::escape() first.
class NaiveRichText : public QzLayer {
public:
    static NaiveRichText* create() { return engine::create<NaiveRichText>(); }

    // The width of a line, from the next text on.
    float maxWidth = 0;

    // Font, size and colour are those outside any tag. A format text that can't be read is shown as it stands.
    void setHTMLString(const std::string& text, const std::string& fontName, float fontSize, Color4 color);
    void setFormatString(const std::string& text, const std::string& fontName, float fontSize, Color4 color);

    // Changes of single entries are seen after formatText().
    void insertEntry(RichTextEntry entry, int index);
    const std::vector<RichTextEntry>& entries() const { return entries_; }
    void formatText();

    // The widest line and the height of all; the content size has the full width.
    Size getActualSize() const;

    // Around all of the text, also that of later texts.
    void enableOutline(Color4 color, int size);
    // From the next text on.
    void disableOutline() { outline_.reset(); }

    // Nothing in the game calls these.
    void pushBackEntry(RichTextEntry entry) { insertEntry(std::move(entry), static_cast<int>(entries_.size())); }
    void removeEntry(int index);
    // Lines of a story, each after the name of who speaks. A line that can't be read leaves the widget as it was.
    void setDialogueList(const std::vector<DialogueMessage>& lines, const std::string& fontName, float fontSize,
                         Color4 color);

private:
    struct Outline {
        Color4 color;
        int size;
        friend bool operator==(const Outline&, const Outline&) = default;
    };
    void show(std::vector<RichTextEntry> entries);

    std::vector<RichTextEntry> entries_;
    bool changed_ = true;
    std::optional<Outline> outline_;
};
