/*
 * Shows a text or its placeholder in a field and lets the phone's text entry write it. Two labels
 * lie over an optional background; the setters for text, width, flag and font store their value
 * and lead to refresh, which lays out both labels anew. A tap goes through openKeyboard to
 * TextEntry, whose answer reaches finish, then the field and last the delegate. isWriting_ spans
 * the time between, so that onLeave knows whether an entry is still to be cancelled.
 */
#include "gxlib/GXEditBox.h"

#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/TextRules.h"
#include "engine/data/Files.h"
#include "engine/nodes/Sprite.h"
#include "engine/text/Label.h"
#include "engine/text/TextEntry.h"

namespace gxlib {
namespace {

constexpr float margin = 5;

Label* newLabel(Size box, Color4 color)
{
    auto* label = engine::create<Label>(std::string(), std::string(), box.height - 12);
    label->setAnchor(0, 0.5f);
    label->setTextColor(color);
    return label;
}

// As other labels: a font of the game, else one of the system.
void setFontOf(Label* label, const std::string& name, int size)
{
    const std::string file = UILabelHelper::getOutlineEnabledFont(name);
    if (Files::get().exists(file) && label->setTrueType({file, size})) return;
    label->setSystemFontName(name);
    label->setSystemFontSize(static_cast<float>(size));
}

// Dimensions and scale left by an earlier wrap would spoil the measurement, so they are reset
// before the width is compared. With room for 190, a text 190 wide stays as it is and one of 191
// is wrapped.
void showWrapped(Label* label, const std::string& text, Size room)
{
    label->setDimensions({});
    label->setScale(1);
    label->setText(text);
    if (label->contentSize().width > room.width) TextHelper::wrapInto(label, room);
}

} // namespace

GXEditBox* GXEditBox::create(Size size, NineSlice* normal, NineSlice*, NineSlice*)
{
    return engine::create<GXEditBox>(size, normal);
}

GXEditBox* GXEditBox::create(Size size, const std::string& file, bool isFrameName)
{
    auto* background = engine::create<NineSlice>();
    if (isFrameName)
        background->initWithFrameName(file);
    else
        background->init(file);
    return create(size, background);
}

bool GXEditBox::init(Size size, NineSlice* background)
{
    if (!QzLayer::init()) return false;
    background_ = background;
    if (background) addChild(background, -1);
    textLabel_ = newLabel(size, {255, 255, 255});
    placeholderLabel_ = newLabel(size, Color4(Gray));
    addChild(textLabel_);
    addChild(placeholderLabel_);

    setIgnoresAnchor(false);
    // Comes after the labels are made, because setContentSize places them and fills them through
    // refresh.
    setContentSize(size);
    noClickMoveEffect();
    setOnClick([this](Node*, QzTouchEvent&) { openKeyboard(); });
    return true;
}

void GXEditBox::setContentSize(Size size)
{
    QzLayer::setContentSize(size);
    // A size set before init has made the labels goes no further, as refresh would use null
    // pointers.
    if (!textLabel_) return;
    if (background_) {
        background_->setContentSize(size);
        background_->setPosition(size.width / 2, size.height / 2);
    }
    textLabel_->setPosition(margin, size.height / 2);
    placeholderLabel_->setPosition(margin, size.height / 2);
    refresh();
}

// --- what is shown ---

void GXEditBox::setText(const std::string& text)
{
    text_ = text;
    refresh();
}

void GXEditBox::setPlaceHolder(const std::string& text)
{
    placeholder_ = text;
    refresh();
}

void GXEditBox::setInputFlag(InputFlag flag)
{
    flag_ = flag;
    refresh();
}

void GXEditBox::setLabelDisplayWidth(float width)
{
    displayWidth_ = width;
    refresh();
}

void GXEditBox::refresh()
{
    // A field 200 wide without a display width leaves 200 - 2 * 5 = 190 for the text. A width from
    // setLabelDisplayWidth is taken as it is, without margins.
    const Size room{displayWidth_ > 0 ? displayWidth_ : contentSize().width - 2 * margin, contentSize().height};
    const bool secret = flag_ == InputFlag::Password;
    // Stars are counted in characters, not bytes, so a letter of two bytes shows as one star.
    // text_ keeps the real text.
    showWrapped(textLabel_, secret ? std::string(static_cast<std::size_t>(utf8Length(text_)), '*') : text_, room);
    showWrapped(placeholderLabel_, placeholder_, room);
    placeholderLabel_->setVisible(text_.empty());
}

void GXEditBox::setFont(const std::string& name, int size)
{
    font_ = {name, size};
    // The setters for only a name or only a size come here with the other half perhaps still
    // missing. What is given is stored, and the labels change once both halves are known.
    if (!font_.isKnown()) return;
    setFontOf(textLabel_, name, size);
    // This also replaces a font given to the placeholder before, so setPlaceholderFont has to come
    // after setFont.
    setFontOf(placeholderLabel_, name, size);
    refresh();
}

void GXEditBox::setPlaceholderFont(const std::string& name, int size)
{
    placeholderFont_ = {name, size};
    if (!placeholderFont_.isKnown()) return;
    setFontOf(placeholderLabel_, name, size);
    refresh();
}

void GXEditBox::setFontColor(Color4 color) { textLabel_->setTextColor(color); }

void GXEditBox::setPlaceholderFontColor(Color4 color) { placeholderLabel_->setTextColor(color); }

// --- typing ---

void GXEditBox::openKeyboard()
{
    // Told first, so that a text or placeholder the delegate sets here still gets into the
    // request.
    if (delegate_) delegate_->editBoxEditingDidBegin(this);
    isWriting_ = true;
    const TextEntry::Request request{.prompt = placeholder_,
                                     .text = text_,
                                     .mode = static_cast<int>(mode_),
                                     .flag = static_cast<int>(flag_),
                                     .returnType = static_cast<int>(returnType_),
                                     .maxLength = maxLength_ > 0 ? maxLength_ : -1};
    // The entry may outlast the field, so it holds only a weak pointer. While finish runs, the Ref
    // keeps the field alive even if a delegate call closes the screen that owned it.
    TextEntry::open(request, [box = Weak<GXEditBox>(this)](const std::string& text) {
        if (box) Ref<GXEditBox>(box.get())->finish(text);
    });
}

void GXEditBox::onLeave()
{
    if (isWriting_) TextEntry::cancel();
    QzLayer::onLeave();
}

void GXEditBox::finish(const std::string& written)
{
    // Cleared before the delegate is called: if that closes the screen, onLeave must not cancel an
    // entry that has already ended.
    isWriting_ = false;
    const std::string text = takesOneWord_ ? std::string(text_rules::withoutBlanksAround(written)) : written;
    // The delegate lives as long as its screen, which any of these calls may close.
    const auto listens = [this] { return delegate_ && isRunning(); };
    setText(text);
    // The change is reported even when the text is the same as before. The delegate gets the local
    // copy, which stays as it is if the delegate calls setText.
    if (listens()) delegate_->editBoxTextChanged(this, text);
    if (listens()) delegate_->editBoxEditingDidEnd(this);
    if (listens()) delegate_->editBoxReturn(this);
}

} // namespace gxlib
