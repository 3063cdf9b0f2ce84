#pragma once

#include "engine/text/Keyboard.h"
#include "engine/text/Label.h"

namespace engine {

// A label that the keyboard writes to. What was typed is apart from what the label shows: setText() takes the whole new
// input, for each insertion anew, and decides what to show. Derive from it to filter the input or to draw a caret.
class TextField : public Label, public KeyboardUser {
public:
    ~TextField() override = default;
    // A font file, else a system font by name.
    bool init(const std::string& placeholder, const std::string& font, float size);

    const std::string& input() const { return input_; }
    void setText(const std::string& input) override;
    void insertText(const std::string& text) override { setText(input_ + text); }
    void deleteBackward() override;

    // Shown while there is no input.
    const std::string& placeholder() const { return placeholder_; }
    void setPlaceholder(const std::string& text);
    Color4 inputColor() const { return inputColor_; }
    void setInputColor(Color4 color);
    Color4 placeholderColor() const { return placeholderColor_; }
    // Shows a dot for each character.
    void setSecure(bool on);

    void attach() { Keyboard::open(this); }
    void detach() { Keyboard::close(this); }
    void dismiss() override { detach(); }
    void confirm() override { detach(); }

protected:
    void setInput(const std::string& input) { input_ = input; }
    // The input, or a dot for each of its characters.
    std::string readable() const;
    // What the label shows.
    void show(const std::string& text, Color4 color);

private:
    std::string input_, placeholder_;
    Color4 inputColor_{255, 255, 255}, placeholderColor_{127, 127, 127};
    bool secure_ = false;
};

// Without its last character, which may take several bytes.
std::string withoutLastCharacter(std::string text);

} // namespace engine
