#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>

namespace engine {
class Label;
class NineSlice;
} // namespace engine

namespace gxlib {

class GXEditBox;

// What happens to a field. All of it comes after one entry: changed, ended, return.
class GXEditBoxDelegate {
public:
    virtual ~GXEditBoxDelegate() = default;
    virtual void editBoxEditingDidBegin(GXEditBox*) {}
    virtual void editBoxEditingDidEnd(GXEditBox*) {}
    virtual void editBoxTextChanged(GXEditBox*, const std::string&) {}
    virtual void editBoxReturn(GXEditBox*) = 0;
};

// A field that shows its text or a grey placeholder. A tap opens the phone's text entry; what was written there comes
// back into the field.
class GXEditBox : public QzLayer {
public:
    enum class InputMode : int { Any = 0, EmailAddress = 1, SingleLine = 6 };
    enum class InputFlag : int { Password = 0, Sensitive = 1, Default = 4 };
    enum class KeyboardReturnType : int { Default = 0, Done = 1 };

    // Only the first background is shown; null for none.
    static GXEditBox* create(Size size, NineSlice* normal, NineSlice* pressed = nullptr, NineSlice* disabled = nullptr);
    static GXEditBox* create(Size size, const std::string& file, bool isFrameName = false);
    bool init(Size size, NineSlice* background);

    // A password shows as stars.
    void setText(const std::string& text);
    const std::string& getText() const { return text_; }
    void setPlaceHolder(const std::string& text);

    // Of both texts.
    void setFont(const std::string& name, int size);
    void setFontColor(Color4 color);
    void setPlaceholderFont(const std::string& name, int size);
    void setPlaceholderFontColor(Color4 color);
    // Longer texts are wrapped. 0 for the width of the field.
    void setLabelDisplayWidth(float width);

    // How the phone asks for the text.
    void setInputMode(InputMode mode) { mode_ = mode; }
    void setInputFlag(InputFlag flag);
    void setReturnType(KeyboardReturnType type) { returnType_ = type; }
    // What is written comes without blanks around it: phones put one behind a word that they complete.
    void setTakesOneWord(bool takes) { takesOneWord_ = takes; }
    // In characters; 0 for any length.
    void setMaxLength(int length) { maxLength_ = length; }

    // Not owned. A screen that leaves before its field takes itself out with null.
    void setDelegate(GXEditBoxDelegate* delegate) { delegate_ = delegate; }

    void openKeyboard();

    void setContentSize(Size size) override;
    // The phone's entry goes with its field.
    void onLeave() override;

    // Nothing in the game calls these.
    const std::string& getPlaceHolder() const { return placeholder_; }
    void setFontName(const std::string& name) { setFont(name, font_.size); }
    void setFontSize(int size) { setFont(font_.name, size); }
    void setPlaceholderFontName(const std::string& name) { setPlaceholderFont(name, placeholderFont_.size); }
    void setPlaceholderFontSize(int size) { setPlaceholderFont(placeholderFont_.name, size); }
    int getMaxLength() const { return maxLength_; }
    GXEditBoxDelegate* getDelegate() const { return delegate_; }

private:
    struct Font {
        std::string name;
        int size = -1;
        bool isKnown() const { return !name.empty() && size >= 0; }
    };
    void refresh();
    void finish(const std::string& written);

    Ref<NineSlice> background_;
    Ref<Label> textLabel_, placeholderLabel_;
    std::string text_, placeholder_;
    Font font_, placeholderFont_;
    float displayWidth_ = 0;
    InputMode mode_ = InputMode::SingleLine;
    InputFlag flag_ = InputFlag::Default;
    KeyboardReturnType returnType_ = KeyboardReturnType::Default;
    int maxLength_ = 0;
    bool takesOneWord_ = false, isWriting_ = false;
    GXEditBoxDelegate* delegate_ = nullptr;
};

} // namespace gxlib
