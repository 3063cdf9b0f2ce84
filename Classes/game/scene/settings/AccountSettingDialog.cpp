/*
 * Builds the popups that ask for an address, a password, a nickname or the logout word, and gives
 * what was typed to the caller's callback. The simple ones are an `InputPopup` furnished by a
 * lambda, while the nickname and the logout word have classes of their own because they change
 * while they are open. The confirming buttons don't close anything: the caller does that with the
 * returned dialog.
 */
#include "Classes/game/scene/settings/AccountSettingDialog.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/settings/Profile.h"
#include "Classes/game/util/text/TextHelper.h"
#include "gxlib/GXEditBox.h"

#include <algorithm>

using gxlib::GXEditBox;

namespace {

constexpr int DialogZ = 3000;
constexpr int NicknamePopup = 1110, LogoutPopup = 1111;
constexpr std::size_t ShortestPassword = 6;

// Gives access to fields by their name in the layout and to buttons by their index.
class InputPopup : public PopupDialog {
public:
    bool init(int popupId, PBase* scene) { return initWithConfig(popupId, scene, false); }

    GXEditBox* addField(const char* name, const InputField& field) { return field.putOn(need<QzLayer>(name)); }
    void onButton(int index, std::function<void()> action)
    {
        setButtonEvent(index, [action = std::move(action)](TipDialog*) { action(); });
    }

    // The effect is played here so that closing through this method has it wherever the call comes
    // from.
    void closeDialog() override
    {
        playCloseEffect();
        PopupDialog::closeDialog();
    }
};

// Takes null as well, so the result of `engine::create` can be passed on unchecked.
TipDialog* open(PBase* scene, InputPopup* popup)
{
    if (!popup) return nullptr;
    popup->show(scene, DialogZ);
    popup->setClickOutsideCloseByTipModalDialog(true);
    return popup;
}

// `furnish` runs before the popup is shown and before this returns, so it may hold references to
// the caller's locals. The button actions it sets live longer and need copies.
TipDialog* open(PBase* scene, int popupId, const std::function<void(InputPopup&)>& furnish)
{
    auto* popup = engine::create<InputPopup>(popupId, scene);
    if (popup) furnish(*popup);
    return open(scene, popup);
}

class NicknameDialog : public InputPopup {
public:
    bool init(PBase* scene, const std::string& present, AccountSettingDialog::Typed onTyped)
    {
        if (!InputPopup::init(NicknamePopup, scene)) return false;
        GXEditBox* field = addField("nickname_input_label", {InputField::Word, 20});
        field->setText(present);
        showPrice();
        onButton(1, [this] { closeDialog(); });
        // The name is passed on as typed, even if it is unchanged. Checking it is left to the
        // caller.
        onButton(2, [field, onTyped = std::move(onTyped)] { onTyped(field->getText()); });
        return true;
    }

    void onEnter() override
    {
        InputPopup::onEnter();
        listen("EVENT_LATE_ANSWER", [this](Event&) { showPrice(); }); // the free name may be used by now
    }

private:
    void showPrice()
    {
        // A price of 0 swaps the icon for the note that the name is free.
        const int price = profile::nicknamePrice();
        need<Node>("price_icon")->setVisible(price > 0);
        // The note hangs on the label as its user object and may be absent.
        if (auto* note = need<QzLayer>("free_label")->userObjectAs<Node>()) note->setVisible(price == 0);
        if (price > 0) write("price_label", std::to_string(price));
    }
};

// Two buttons take turns: `Confirm` is visible while the word is right and `NotYet`, which only
// makes its sound, while it isn't.
class LogoutDialog : public InputPopup, private gxlib::GXEditBoxDelegate {
public:
    bool init(PBase* scene, std::function<void()> onConfirmed)
    {
        if (!InputPopup::init(LogoutPopup, scene)) return false;
        wordInput_ = addField("enter_text_label", {InputField::Word, 30, "2122"});
        wordInput_->setDelegate(this);
        onButton(Cancel, [this] { closeDialog(); });
        onButton(NotYet, playButtonEffect);
        onButton(Confirm, [this, onConfirmed = std::move(onConfirmed)] {
            // Compared once more at the tap, so confirming doesn't rest on the button's visibility
            // alone.
            if (isInputTrueStr()) onConfirmed();
        });
        showButtons();
        return true;
    }

    void onLeave() override
    {
        // The field must not report to a dialog that is leaving.
        wordInput_->setDelegate(nullptr);
        InputPopup::onLeave();
    }

private:
    enum Button { Cancel = 1, NotYet = 2, Confirm = 3 };

    // Capitals pass for small letters.
    bool isInputTrueStr() const
    {
        // The lengths must match too. If "yes" is asked for, "YES" and "Yes" pass, since 'Y' is
        // 'y' - 32, but "ye" doesn't. It doesn't work the other way: a capital in the asked word
        // has to be typed as one.
        return std::ranges::equal(
            wordInput_->getText(), TextHelper::translateEntryById("2123"),
            [](char typed, char asked) { return typed == asked || typed == asked - ('a' - 'A'); });
    }

    void showButtons()
    {
        getButtonByIndex(Confirm)->setVisible(isInputTrueStr());
        getButtonByIndex(NotYet)->setVisible(!isInputTrueStr());
    }

    void editBoxTextChanged(GXEditBox*, const std::string&) override { showButtons(); }
    void editBoxReturn(GXEditBox*) override {}

    GXEditBox* wordInput_ = nullptr; // child
};

} // namespace

namespace AccountSettingDialog {

TipDialog* askForAddress(PBase* scene, int popupId, Typed onTyped)
{
    return open(scene, popupId, [&](InputPopup& popup) {
        const GXEditBox* field = popup.addField("password_input", InputField::address());
        // Copies, unlike the outer lambda, because this one runs long after the function has
        // returned.
        popup.onButton(1, [scene, field, onTyped] {
            Screen::playButtonEffect();
            if (TextHelper::validateEmailAddress(field->getText()))
                onTyped(field->getText());
            else
                scene->tell("1508");
        });
    });
}

TipDialog* askForPassword(PBase* scene, int popupId, Typed onTyped)
{
    return open(scene, popupId, [&](InputPopup& popup) {
        const GXEditBox* field = popup.addField("password_input", InputField::password());
        // Handed on without a check of its length, unlike a new password.
        popup.onButton(1, [field, onTyped] { onTyped(field->getText()); });
    });
}

TipDialog* askForNewPassword(PBase* scene, int popupId, Typed onTyped)
{
    return open(scene, popupId, [&](InputPopup& popup) {
        const GXEditBox* first = popup.addField("id_input", InputField::password());
        const GXEditBox* second = popup.addField("password_input", InputField::password("1503"));
        popup.onButton(1, [scene, first, second, onTyped] {
            Screen::playButtonEffect();
            const std::string &password = first->getText(), &again = second->getText();
            // The shorter of the two decides, and this comes before the comparison: "abcdef" with
            // "abc" is reported as too short, not as different.
            if (std::min(password.size(), again.size()) < ShortestPassword) return scene->tell("1511");
            if (password != again) return scene->tell("1518");
            onTyped(password);
        });
    });
}

TipDialog* askForNickname(PBase* scene, const std::string& present, Typed onTyped)
{
    return open(scene, engine::create<NicknameDialog>(scene, present, std::move(onTyped)));
}

TipDialog* askForLogoutWord(PBase* scene, std::function<void()> onConfirmed)
{
    auto* dialog = engine::create<LogoutDialog>(scene, std::move(onConfirmed));
    // Shown directly and not through `open`, so this one isn't set to close by a click outside.
    if (dialog) dialog->show(scene, DialogZ);
    return dialog;
}

} // namespace AccountSettingDialog
