#include "Classes/game/scene/title/AccountDialogs.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "framework/layouts/QzLayerJson.h"
#include "gxlib/GXEditBox.h"

using gxlib::GXEditBox;

namespace {

enum Popup { Register = 1010, Login = 1011 };
constexpr int TypedStyle = 503;
constexpr int LongestAddress = 120, LongestPassword = 16;
constexpr std::size_t ShortestPassword = 6;
constexpr float BetweenDialogs = 0.75f;

constexpr char NoAddress[] = "1508", TooShort[] = "1511", NotTheSame[] = "1518";

class AccountDialog : public PopupDialog {
public:
    bool init(int popupId, Homepage* title)
    {
        title_ = title;
        return initWithConfig(popupId, title, false);
    }

protected:
    enum Kind { Address, Password };
    GXEditBox* addField(const std::string& name, Kind kind, const char* hintId)
    {
        auto* place = need<QzLayer>(name);
        auto* field = GXEditBox::create(place->contentSize(), nullptr);
        const UILabelTemplate& hint = UILabelTemplate::get(UILabelHelper::getLabelFontId(place));
        const UILabelTemplate& typed = UILabelTemplate::get(TypedStyle);
        field->setPlaceHolder(TextHelper::translateEntryById(hintId));
        field->setPlaceholderFont(hint.font, static_cast<int>(hint.fontSize));
        field->setPlaceholderFontColor(TextHelper::convertStringToColor4B("9a7b90"));
        field->setFont(hint.font, static_cast<int>(hint.fontSize));
        field->setFontColor(TextHelper::convertStringToColor4B(typed.fontColor));
        field->setInputMode(kind == Address ? GXEditBox::InputMode::EmailAddress : GXEditBox::InputMode::SingleLine);
        field->setInputFlag(kind == Address ? GXEditBox::InputFlag::Sensitive : GXEditBox::InputFlag::Password);
        field->setReturnType(GXEditBox::KeyboardReturnType::Done);
        field->setMaxLength(kind == Address ? LongestAddress : LongestPassword);
        field->useAnchor(place->anchor());
        field->setPosition(place->position());
        field->setName(name + "_field");
        place->parent()->addChild(field, place->zOrder() + 1);
        return field;
    }

    // Says what is wrong with an input.
    void complain(const char* textId) { title_->showTextTip(TextHelper::translateEntryById(textId)); }

    Homepage* title_ = nullptr;
};

class UserLoginDialog : public AccountDialog {
public:
    bool init(Homepage* title, const std::string& account, const std::string& password)
    {
        if (!AccountDialog::init(Login, title)) return false;
        account_ = addField("id_input", Address, "1501");
        password_ = addField("password_input", Password, "1502");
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
        if (!TextHelper::validateEmailAddress(account_->getText())) return complain(NoAddress);
        playButtonEffect();
        title_->loginMaker(account_->getText(), password_->getText());
    }

    void leadToRegister()
    {
        closeAndPlayCloseEffect();
        title_->runActionDelay(BetweenDialogs, [title = title_] { title->showUserRegisterDialog(); });
    }

    GXEditBox *account_ = nullptr, *password_ = nullptr; // children
};

class UserRegisterDialog : public AccountDialog {
public:
    bool init(Homepage* title)
    {
        if (!AccountDialog::init(Register, title)) return false;
        account_ = addField("id_input", Address, "1501");
        password_ = addField("password_input", Password, "1502");
        again_ = addField("password_confirm_input", Password, "800113");
        setButtonEvent(1, [this](TipDialog*) { registerAccount(); });
        return true;
    }

private:
    void registerAccount()
    {
        const std::string &account = account_->getText(), &password = password_->getText();
        if (!TextHelper::validateEmailAddress(account)) return complain(NoAddress);
        if (password.size() < ShortestPassword) return complain(TooShort);
        if (password != again_->getText()) return complain(NotTheSame);
        title_->registerMaker(account, password);
    }

    GXEditBox *account_ = nullptr, *password_ = nullptr, *again_ = nullptr; // children
};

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
