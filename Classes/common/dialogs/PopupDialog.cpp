/*
 * Turns a row of PopupTemplate into a dialog with a title, text and numbered buttons.
 * initWithConfig() builds the title and the buttons but only stores the text, which
 * refreshContent() draws in onEnter(); until then callers can change it freely, and later changes
 * are drawn at once. A tap goes through onClickButtonEvent(), which drops quick repeats, closes a
 * popup whose question is outdated, and otherwise runs the action kept under the button's number.
 */
#include "Classes/common/dialogs/PopupDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr char GuideName[] = "PopupDialog";
constexpr char UpdateKey[] = "customEventUpdate";
constexpr int64_t BetweenTaps = 500;

} // namespace

PopupDialog* PopupDialog::createWithConifg(int popupId, PBase* scene, bool closeOnYes)
{
    // The Ref owns the popup while it is set up, so a failed init releases it; on success it is
    // handed to the caller.
    auto popup = Ref<PopupDialog>::adopt(new PopupDialog);
    return popup->initWithConfig(popupId, scene, closeOnYes) ? popup.handOver() : nullptr;
}

bool PopupDialog::initWithConfig(int popupId, PBase* scene, bool closeOnYes)
{
    const PopupTemplate* row = PopupTemplate::find(popupId);
    if (!row) {
        Log::print(Log::Error, LogTag, "there is no popup %d", popupId);
        return false;
    }
    if (!TipDialog::init(row->jsonName, scene, closeOnYes)) return false;
    if (row->titleID > 0) createTitle(*row);
    const auto styles = row->buttonKeyRun();
    const auto icons = row->buttonIconRun();
    // A style of 0 leaves a button out without renumbering the others: styles 12, 0, 34 give
    // buttons 1 and 3. Styles and icons share their index.
    for (int i = 0; i < static_cast<int>(styles.size()); ++i)
        if (styles[i] > 0) createButton(i + 1, styles[i], std::string(icons[i]));
    // A style of 0 means that the popup has no text of its own, and refreshContent() then does
    // nothing.
    if (layoutJson->getSubLayer("text_label")) textStyle_ = row->textFont;
    if (textStyle_ != 0) text_ = TextHelper::translateEntryById(row->textID);
    showLayoutTexts();
    return true;
}

// --- title and text ---

void PopupDialog::createTitle(const PopupTemplate& row)
{
    auto* place = need<QzLayer>("title_text_label");
    Label* title = UILabelHelper::createLabelWithConfig(TextHelper::translateEntryById(row.titleID), row.titleFont);
    putOnPlaceholder("title_text_label", title);
    const float room = place->contentSize().width, width = title->contentSize().width;
    // Shrinks a title that is too wide and leaves a shorter one alone: 300 in a room of 240 is
    // scaled to 0.8.
    if (width > room) title->setScale(room / width);
    showPicture("title_bg", row.titleFrame);
    showPicture("title_icon", row.titleIcon);
}

void PopupDialog::showPicture(const std::string& name, const std::string& picture)
{
    QzSprite* sprite = layoutJson->getSubSprite(name);
    // These pictures are optional, so a layout without the node isn't reported, as need() would
    // do.
    if (!sprite) return;
    if (!picture.empty()) sprite->loadSpriteTexture(picture);
    sprite->setVisible(!picture.empty());
}

void PopupDialog::setContentTextNow(const std::string& text)
{
    text_ = text;
    // Off stage the text is just kept, and onEnter() draws it.
    if (isRunning()) refreshContent();
}

void PopupDialog::fillIn(const TextHelper::Words& words)
{
    // Starts from the current text, so several calls add up. A blank that was filled is gone, and
    // filling it anew takes the original text again.
    std::string text = text_;
    for (const auto& [blank, word] : words) TextHelper::replacePattern(text, blank, word);
    setContentTextNow(text);
}

void PopupDialog::setRichTextAlign(RichTextAlign align)
{
    align_ = align;
    if (isRunning()) refreshContent();
}

void PopupDialog::refreshContent()
{
    if (textStyle_ == 0) return;
    const float width = need<QzLayer>("text_label")->contentSize().width;
    // The text node is made once and then reloaded, so repeated changes don't pile up nodes.
    if (!content_) putOnPlaceholder("text_label", content_ = CusTomRichText::create(width, 0, align_));
    CusTomRichTextHelper::reloadCustomRichTextWithConfig(content_, text_, textStyle_, width, align_);
}

// --- buttons ---

void PopupDialog::createButton(int index, int style, const std::string& icon)
{
    QzLayer* place = layoutJson->getSubLayer("button_00" + std::to_string(index));
    // A layout can place a button by its number or by its style; a gap is reported only if both
    // names are missing.
    if (!place) place = need<QzLayer>("button_" + std::to_string(style));
    TextButton* button = TextButton::createFromConfig(style, "game_arial");
    button->setAnchor(place->anchor());
    button->addByPlaceHolder(place);
    // Binds the number and not the action, so an action can be set or replaced after the button
    // exists, as showNetRetryDialog() does.
    button->setClickCallback([this, index] { onClickButtonEvent(index); });
    buttons_[index] = button;
    showPicture("button_icon_00" + std::to_string(index), icon);
}

TextButton* PopupDialog::getButtonByIndex(int index) const { return valueOr(buttons_, index); }

void PopupDialog::onClickButtonEvent(int index)
{
    // The key holds the button's number but nothing of the popup, so button 1 shares its limit
    // with button 1 of other popups, while button 2 has its own.
    if (!QzUtils::canClick("PopupBtnEvent" + std::to_string(index), BetweenTaps)) return;
    // Button 1 skips this question. In the purchase popup, where button 2 buys, an outdated popup
    // closes here instead of buying again.
    if (index > 1 && isOutdated_ && isOutdated_()) return closeAndPlayCloseEffect();
    // Runs a copy, so the action may replace its own entry or close the popup while it runs.
    if (const auto action = valueOr(actions_, index)) action(this);
}

// --- on stage ---

void PopupDialog::onEnter()
{
    TipDialog::onEnter();
    listen("EVENT_LATE_ANSWER", [this](Event&) {
        // Asks the same question as a tap does, but as soon as a late answer arrives, so an
        // outdated popup doesn't wait for the player.
        if (isOutdated_ && isOutdated_()) closeDialog();
    });
    if (textStyle_ == 0) return;
    refreshContent();
    GuideModel::viewAppeared(GuideName, this);
}

void PopupDialog::onLeave()
{
    GuideModel::viewLeft(GuideName, this);
    TipDialog::onLeave();
    stopCustomEventUpdate();
}

void PopupDialog::closeDialog()
{
    // The callback runs before the base class closes the popup, and as a copy, so it may set
    // onClose_ anew.
    if (const auto callback = onClose_) callback();
    TipDialog::closeDialog();
}

// A popup that must be answered hides its own. If it takes only one answer, that will do; but on the title, where it
// loads files or opens the store, only a finger gives it.
Node* PopupDialog::closingButton()
{
    Node* close = TipDialog::closingButton();
    const bool isOnTitle = ownerScene && ownerScene->getGameNumber() == GameNumber::Homepage;
    // A visible close button, or none, is returned as it is, and so is a hidden one when the popup
    // has two or more buttons.
    return close && !close->isVisible() && buttons_.size() == 1 && !isOnTitle ? buttons_.begin()->second : close;
}

void PopupDialog::playCustomEventUpdate(float interval, std::function<void(PopupDialog*)> update)
{
    // The fixed key lets stopCustomEventUpdate() find the timer again. The lambda holds a plain
    // pointer to the popup, which is why onLeave() stops it.
    schedule(
        UpdateKey, [this, update = std::move(update)](float) { update(this); }, interval);
}

void PopupDialog::stopCustomEventUpdate() { unschedule(UpdateKey); }
