#pragma once

#include "engine/text/TextField.h"
#include "framework/nodes/QzBase.h"

#include <string>

class QzLayer;

// A field of one line that is written into directly, with a blinking caret. Whoever makes it makes it clickable, with
// onTextFieldClick() as what a click does. Lengths count 1 for an ASCII character and 2 for any other.
class BlickTextField : public TextField, public QzBase {
public:
    enum class InputMode : int { Any = 1, NoEmoji = 2, EmailAddress = 3, Password = 4 };

    void setInputMode(InputMode mode) { mode_ = mode; }
    // 0 for any length.
    void setMaxInputLength(std::size_t length) { maxInput_ = length; }
    // Of longer texts the end is shown. The field shows nothing but the caret until this is set.
    void setMaxShownLength(std::size_t length) { maxShown_ = length; }

    void beginBlick();
    void endBlick();

    void setText(const std::string& input) override;
    void keyboardWillHide(const KeyboardNotice&) override { endBlick(); }

    void onEnter() override;
    void onLeave() override;
    QzBase* clone(bool, bool) override { return nullptr; }
    Size getContentScaleSize() override { return getContentRectInWorld().size(); }
    Rect getContentRectInWorld() override { return toWorldTransform().apply(getContentRectInNode()); }
    Rect getContentRectInNode() override { return {{}, contentSize()}; }

    // Nothing in the game calls these.
    static BlickTextField* textFieldWithPlaceHolder(const std::string& placeholder, const std::string& font,
                                                    float size);
    void onTextFieldClick();

private:
    std::string filtered(const std::string& input) const;
    std::string visibleEnd() const;
    void refresh();

    InputMode mode_ = InputMode::Any;
    std::size_t maxInput_ = 0, maxShown_ = 0;
    bool blinking_ = false, caret_ = false;
};

// One in a dialog, whose content moves up while the keyboard covers it. The dialog's layout has the layer
// "content_layer" and in it the sprite "dialog_bg".
class DialogInputField : public BlickTextField {
public:
    void keyboardWillShow(const KeyboardNotice& notice) override;
    void keyboardWillHide(const KeyboardNotice& notice) override;

    // In place of a layer of the layout.
    // Nothing in the game calls this.
    static DialogInputField* createTextInputFieldInDialog(QzLayer* layer, const std::string& placeholder,
                                                          const std::string& font, float size);

private:
    bool raised_ = false;
};
