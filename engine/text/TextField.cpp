/*
 * Keeps the typed text apart from what the label displays and derives the second from the first.
 * Insertion, deletion and a change of secrecy go through the virtual setText(), so an override
 * sees the whole new input before it is displayed. The text then reaches the label through show().
 */
#include "engine/text/TextField.h"

#include "engine/data/Files.h"

namespace engine {

// In UTF-8 the bytes after a character's first look like 10xxxxxx, so these go before the first
// byte does: "é" is C3 A9 and loses A9, then C3. Empty text stays empty.
std::string withoutLastCharacter(std::string text)
{
    while (!text.empty() && (text.back() & 0xc0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
    return text;
}

bool TextField::init(const std::string& placeholder, const std::string& font, float size)
{
    const bool made = Files::get().exists(font) ? Label::init("", TrueType{font, static_cast<int>(size)})
                                                : Label::init("", font, size);
    setPlaceholder(placeholder);
    return made;
}

void TextField::show(const std::string& text, Color4 color)
{
    setTextColor(color);
    // Names the base class on purpose: the virtual setText() would store the placeholder or the
    // dots as input and come back here.
    Label::setText(text);
}

void TextField::setText(const std::string& input)
{
    input_ = input;
    if (input.empty()) return show(placeholder_, placeholderColor_);
    show(readable(), inputColor_);
}

std::string TextField::readable() const
{
    if (!secure_) return input_;
    std::string dots;
    for (int i = utf8Length(input_); i > 0; --i) dots += "•";
    return dots;
}

void TextField::deleteBackward()
{
    if (!input_.empty()) setText(withoutLastCharacter(input_));
}

void TextField::setPlaceholder(const std::string& text)
{
    placeholder_ = text;
    if (input_.empty()) show(placeholder_, placeholderColor_);
}

void TextField::setInputColor(Color4 color)
{
    inputColor_ = color;
    if (!input_.empty()) setTextColor(color);
}

void TextField::setSecure(bool on)
{
    secure_ = on;
    // Passes a copy, as setText() overwrites `input_` while it holds a reference to its argument.
    if (!input_.empty()) setText(std::string(input_));
}

} // namespace engine
