/*
 * Two dialogs take an e-mail address and a password and check them on the spot, before the
 * Homepage is asked to log in or to register. Both put their input fields on layers of a
 * configured popup. A failed check shows a message through the title and leaves the dialog open
 * with what was typed. The login dialog can close itself and have the title open the other one.
 */
#include "Classes/game/scene/title/AccountDialogs.h"
#include "Classes/common/widgets/InputField.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "gxlib/GXEditBox.h"

using gxlib::GXEditBox;

namespace {

enum Popup { Register = 1010, Login = 1011 };
constexpr std::size_t ShortestPassword = 6;
constexpr float BetweenDialogs = 0.75f;

constexpr char NoAddress[] = "1508", TooShort[] = "1511", NotTheSame[] = "1518";

class AccountDialog : public PopupDialog {
public:
    bool init(int popupId, Homepage* title)
    {
        // Stored first, since the buttons and checks of both dialogs talk to the title.
        title_ = title;
        return initWithConfig(popupId, title, false);
    }

protected:
    GXEditBox* addField(const char* name, const InputField& field) { return field.putOn(need<QzLayer>(name)); }

    Homepage* title_ = nullptr;
};

class UserLoginDialog : public AccountDialog {
public:
    bool init(Homepage* title, const std::string& account, const std::string& password)
    {
        if (!AccountDialog::init(Login, title)) return false;
        account_ = addField("id_input", InputField::address());
        password_ = addField("password_input", InputField::password());
        account_->setText(account);
        password_->setText(password);
        setButtonEvent(1, [this](TipDialog*) { logIn(); });
        need<QzSprite>("register_account")->noClickMoveEffect();
        onTap("register_account", [this] { leadToRegister(); });
        return true;
    }

private:
    void logIn()
    {
        // Only the address is checked here, and an empty password is passed on as it is.
        if (!TextHelper::validateEmailAddress(account_->getText())) return title_->tell(NoAddress);
        playButtonEffect();
        title_->loginMaker(account_->getText(), password_->getText());
    }

    void leadToRegister()
    {
        closeAndPlayCloseEffect();
        // The delay runs on the title and captures the title alone, because this dialog may be
        // gone when the time is up. The wait gives the closing effect time before the next dialog
        // appears.
        title_->runActionDelay(BetweenDialogs, [title = title_] { title->showUserRegisterDialog(); });
    }

    GXEditBox *account_ = nullptr, *password_ = nullptr; // children
};

class UserRegisterDialog : public AccountDialog {
public:
    bool init(Homepage* title)
    {
        if (!AccountDialog::init(Register, title)) return false;
        account_ = addField("id_input", InputField::address());
        password_ = addField("password_input", InputField::password());
        again_ = addField("password_confirm_input", InputField::password("1503"));
        setButtonEvent(1, [this](TipDialog*) { registerAccount(); });
        return true;
    }

private:
    // The checks run from the address to the length to the repetition, and the first that fails
    // gives the only message. The length is counted in bytes: "abcde" has 5 and is refused,
    // "abcdef" has 6 and passes.
    void registerAccount()
    {
        const std::string &account = account_->getText(), &password = password_->getText();
        if (!TextHelper::validateEmailAddress(account)) return title_->tell(NoAddress);
        if (password.size() < ShortestPassword) return title_->tell(TooShort);
        if (password != again_->getText()) return title_->tell(NotTheSame);
        title_->registerMaker(account, password);
    }

    GXEditBox *account_ = nullptr, *password_ = nullptr, *again_ = nullptr; // children
};

// A dialog that couldn't be made is passed on as null and isn't shown.
PopupDialog* shown(AccountDialog* dialog, Homepage* title)
{
    if (dialog) dialog->show(title);
    return dialog;
}

} // namespace

PopupDialog* openUserLoginDialog(Homepage* title, const std::string& account, const std::string& password)
{
    return shown(engine::create<UserLoginDialog>(title, account, password), title);
}

PopupDialog* openUserRegisterDialog(Homepage* title) { return shown(engine::create<UserRegisterDialog>(title), title); }
