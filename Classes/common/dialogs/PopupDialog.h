#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <map>

class CusTomRichText;
enum class RichTextAlign : int;
struct PopupTemplate;

// A dialog that a row of PopupTemplate describes: layout, title, text and up to five buttons. What the buttons do is up
// to the caller; one that was told nothing does nothing.
//
//     if (PopupDialog* popup = PopupDialog::createWithConifg(1158, scene)) {
//         popup->setButtonEvent(1, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
//         popup->setButtonEvent(2, [this](TipDialog*) { signOut(); });
//         popup->show(scene);
//     }
class PopupDialog : public TipDialog {
public:
    // Null, with a line in the log, for an id without a row. (The name is spelt as everybody spells it.)
    static PopupDialog* createWithConifg(int popupId, PBase* scene, bool closeOnYes = true);
    bool initWithConfig(int popupId, PBase* scene, bool closeOnYes);

    // Buttons count from 1. Two taps on the same one within half a second are one.
    void setButtonEvent(int index, std::function<void(TipDialog*)> action) { actions_[index] = std::move(action); }
    TextButton* getButtonByIndex(int index) const;
    // What a question is about. If that is another when she answers, a yes would mean something else than she was
    // asked: all buttons but the first then only close the popup.
    //
    //     popup->asksAbout([] { return ordersLeftToday(); });
    template <class Subject>
    void asksAbout(Subject subject)
    {
        isOutdated_ = [subject, asked = subject()] { return subject() != asked; };
    }

    // The text, with the markup of rich texts.
    const std::string& contentText() const { return text_; }
    void setContentTextNow(const std::string& text);
    // Fills its blanks: fillIn({{"<num>", "3"}}). What a player wrote is escaped by the caller.
    void fillIn(const std::vector<std::pair<std::string_view, std::string>>& words);

    // Runs when closeDialog() closes the popup.
    void setCloseDialogEvent(std::function<void()> callback) { onClose_ = std::move(callback); }
    void closeDialog() override;
    Node* closingButton() override;

    // Calls so every few seconds while the popup is on stage: for texts that count down.
    void playCustomEventUpdate(float interval, std::function<void(PopupDialog*)> update);
    void stopCustomEventUpdate();

    void onEnter() override;
    void onLeave() override;

    // Nothing in the game calls this.
    void setRichTextAlign(RichTextAlign align);

private:
    void createTitle(const PopupTemplate& row);
    void createButton(int index, int style, const std::string& icon);
    void showPicture(const std::string& name, const std::string& picture);
    void onClickButtonEvent(int index);
    void refreshContent();

    std::map<int, TextButton*> buttons_;
    std::map<int, std::function<void(TipDialog*)>> actions_;
    std::function<bool()> isOutdated_;
    std::function<void()> onClose_;
    CusTomRichText* content_ = nullptr; // child
    std::string text_;
    UILabelConfig textStyle_ = 0; // 0: there is no text
    RichTextAlign align_{1};
};
