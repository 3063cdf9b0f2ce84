#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>

// How rows that are narrower than the widget are placed in it.
enum class RichTextAlign : int { Left, Center, Right };

// A short text in several fonts, sizes and colours, with pictures in it. Its tags:
//
//     <br>  <image src="lock.png">  <font size="30" color="#ff0000" outline="#000000" shadow="#000000"> ... </font>
//
// Font tags can be nested, and what they don't name stays as it was. Anything else between < and > is text. What
// players wrote goes through markup::escape() first.
class CusTomRichText : public QzLayer {
public:
    // Width 0 doesn't wrap, until the first text of one row: its width stays. The height is that of the text.
    static CusTomRichText* create(float width, float height, RichTextAlign align);
    bool init(float width, RichTextAlign align);

    // Both count from the next text on.
    void setAlign(RichTextAlign align) { align_ = align; }
    void setWidth(float width) { width_ = width; }

    // Font, size and colour are those outside any tag.
    void setString(const std::string& markup, const std::string& fontName, float fontSize, Color4 color);

private:
    float width_ = 0;
    RichTextAlign align_ = RichTextAlign::Left;
};
