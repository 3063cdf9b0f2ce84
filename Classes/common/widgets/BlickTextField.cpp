/*
 * Edits one line of text and draws it with a blinking caret. Input is filtered by mode, cut to the
 * maximum length and stored; refresh() then shows its end with the caret, or the placeholder. The
 * dialog field also lifts the layout's content layer while the keyboard would cover it, and puts
 * it back afterwards.
 */
#include "Classes/common/widgets/BlickTextField.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

const char* const blinkTimer = "BLICK";
constexpr int MoveUpTag = 100, MoveBackTag = 200;

const QzLayerJson* layoutAround(const Node* node)
{
    // Starts at the node itself and stops at the nearest layout above it.
    for (; node; node = node->parent())
        if (const auto* layout = dynamic_cast<const QzLayerJson*>(node)) return layout;
    return nullptr;
}

} // namespace

BlickTextField* BlickTextField::textFieldWithPlaceHolder(const std::string& placeholder, const std::string& font,
                                                         float size)
{
    return engine::create<BlickTextField>(placeholder, font, size);
}

void BlickTextField::onEnter()
{
    doOnEnter();
    TextField::onEnter();
}

void BlickTextField::onLeave()
{
    doOnExit();
    detach();
    TextField::onLeave();
}

// --- what is written ---

std::string BlickTextField::filtered(const std::string& input) const
{
    switch (mode_) {
    case InputMode::NoEmoji:
        return TextHelper::remove4ByteCharInUTF8String(input);
    case InputMode::EmailAddress:
        return TextHelper::filterEmailString(input);
    case InputMode::Password:
        return TextHelper::filterPasswordString(input);
    default:
        return input;
    }
}

void BlickTextField::setText(const std::string& text)
{
    // Filtering comes before cutting, so characters that are dropped don't use up the length.
    std::string accepted = filtered(text);
    if (maxInput_ > 0) accepted = TextHelper::getSubStringOfHybridString(accepted, 0, maxInput_);
    setInput(accepted);
    // The timer starts only if it isn't running, so the caret keeps its rhythm while someone
    // types.
    if (accepted.empty())
        endBlick();
    else if (!blinking_)
        beginBlick();
    refresh();
}

std::string BlickTextField::visibleEnd() const
{
    const std::string shown = readable();
    const std::size_t length = TextHelper::getHybridStringLength(shown);
    // With room for 10 and a length of 14, the part from 4 on is shown.
    return length <= maxShown_ ? shown : TextHelper::getSubStringOfHybridString(shown, length - maxShown_, maxShown_);
}

void BlickTextField::refresh()
{
    if (input().empty() && !blinking_) return show(placeholder(), placeholderColor());
    // In the dark phase a space stands in for the caret, so the text has the same number of
    // characters in both phases.
    const char* const caret = caret_ ? "|" : " ";
    show(visibleEnd() + (blinking_ ? caret : ""), inputColor());
}

// --- the caret ---

void BlickTextField::onTextFieldClick()
{
    attach();
    beginBlick();
}

void BlickTextField::beginBlick()
{
    // The caret shows at once and then changes every half second.
    blinking_ = caret_ = true;
    const auto blink = [this](float) {
        caret_ = !caret_;
        refresh();
    };
    schedule(blinkTimer, blink, 0.5f);
    refresh();
}

void BlickTextField::endBlick()
{
    blinking_ = false;
    unschedule(blinkTimer);
    refresh();
}

// --- in a dialog ---

DialogInputField* DialogInputField::createTextInputFieldInDialog(QzLayer* layer, const std::string& placeholder,
                                                                 const std::string& font, float size)
{
    auto* field = engine::create<DialogInputField>(placeholder, font, size);
    if (!field) return nullptr;
    // The field takes over anchor, position, parent and depth of the layer, which itself stays as
    // it is.
    field->useAnchor(layer->anchor());
    field->setPosition(layer->position());
    layer->parent()->addChild(field, layer->zOrder());
    return field;
}

void DialogInputField::keyboardWillShow(const KeyboardNotice& notice)
{
    constexpr float gap = 20;
    const QzLayerJson* layout = layoutAround(this);
    QzLayer* content = layout ? layout->getSubLayer("content_layer") : nullptr;
    QzSprite* background = layout ? layout->getSubSprite("dialog_bg") : nullptr;
    if (!content || !background || content->actionByTag(MoveUpTag)) return;
    // On its way back from another field it still knows where it belongs.
    if (!std::exchange(raised_, true) && !content->actionByTag(MoveBackTag)) content->saveCurrentPosition();
    // The way back has to stop first, or both moves would pull at the layer at once.
    content->stopActionsByTag(MoveBackTag);
    // From the dialog's lower edge to the keyboard's upper one. With the keyboard up to 400 and
    // the edge at 250, 150 is covered and the layer rises by 170. A further notice then gets -20
    // and moves nothing.
    const float covered = notice.end.y + notice.end.height - background->getContentRectInWorld().y;
    if (covered >= 0) content->runAction(act::moveBy(notice.duration, {0, covered + gap})->setTag(MoveUpTag));
}

void DialogInputField::keyboardWillHide(const KeyboardNotice& notice)
{
    BlickTextField::keyboardWillHide(notice);
    const QzLayerJson* layout = layoutAround(this);
    QzLayer* content = layout ? layout->getSubLayer("content_layer") : nullptr;
    if (!content || !std::exchange(raised_, false)) return;
    content->stopActionsByTag(MoveUpTag);
    // Goes to the saved position rather than back by a distance, so it ends in the right place
    // even if the rise was cut short.
    content->runAction(act::moveTo(notice.duration, content->getSavedPosition())->setTag(MoveBackTag));
}
