/*
 * Binds, changes and releases the accounts behind the player's profile, and logs her out. The mail
 * address goes through a chain of dialogs: the address is checked first, and the reply decides
 * whether she types the password of an existing account or chooses one for a new account. Requests
 * sent here put up a cover layer, and their reply handlers take it down before anything else.
 * Successful replies update the stored login or the player data, and then the two init...BindLayer
 * methods run again to redraw their rows. accountDialog_ holds the one input dialog of this chain
 * that is open.
 */
#include "Classes/game/scene/settings/GameSettings.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/settings/AccountSettingDialog.h"
#include "Classes/game/scene/settings/DeleteAccountPopView.h"
#include "Classes/game/scene/settings/SocialBinding.h"
#include "Classes/game/util/net/LoginHelper.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"

namespace {

// These serve both putButton and setViewByConfig, so a button can change its style later: the mail
// button is created as Manage and turns into Connect while no address is bound.
enum Button {
    Manage = 10018,
    Connect = 10019,
    Disconnect = 10020,
    LogOut = 10021,
    NewAddress = 10025,
    NewPassword = 10026
};
enum Popup {
    AddressToBind = 1012,
    ItsPassword = 1013,
    FirstPassword = 1014,
    OtherAddress = 1015,
    OldPassword = 1017,
    OtherPassword = 1018,
    NoAccountYet = 1106,
    ReallyUnbind = 1107,
    ReallyDelete = 4002,
};

constexpr int LogoutZ = 3000, UnbindZ = 3100;
constexpr float BetweenDialogs = 1, SlideTime = 0.15f;

using Refusals = std::map<int, const char*>;
// Reply codes mapped to text ids. A code has its meaning only within its own request: 1 is a
// refusal when an account is created, but means that the address exists when it is checked.
const Refusals OfExistingAccount{{6, "1505"}, {7, "1522"}, {8, "1523"}}, OfNewAccount{{1, "1509"}};

// Code 7 gives "1522" for an existing account but the general failure text for a new one. The map
// may be a temporary, because the result points to a string literal and not into the map.
const char* textFor(const Refusals& refusals, int code)
{
    return refusals.contains(code) ? refusals.at(code) : texts::DidNotWork;
}

// Returns a reference, so assignments through it change the game's shared player data.
PlayerData& player() { return GameManager::getInstance()->playerData; }
// There the account is the distribution channel's.
bool isChannelAccount() { return SDKManager::getChannel() == "NOWGG"; }

struct MakerLoginData {
    std::string address, password;
    int activation = 0;
};

MakerLoginData storedMakerAccount()
{
    MakerLoginData stored;
    DataManager::getInstance()->getOrvelAccountInfo(stored.address, stored.password, stored.activation);
    return stored;
}

} // namespace

// What differs between the four ways to bind or change an address: the call, the error to report,
// the refusals it knows and the text on success. sendMailRequest does the rest.
struct GameSettings::MailRequest {
    void (*send)(const std::string& account, const std::string& password, ReplyCallback);
    GameErrorCode error;
    const Refusals& refusals;
    const char* successText;
};

void GameSettings::initAccountSettingLayer()
{
    initUserInfoLayer();
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("bind_txt_label"), TextHelper::translateEntryById("1517"));
    onTap("delete_account", [this] { showDeleteAccountQuestion(); })->noClickMoveEffect();
    need<Node>("delete_account")->setVisible(false);
    initOrvelAccountBindLayer();
    initFacebookAccountBindLayer();
    logoutButton_ = putButton(LogOut, [this] { onLogoutButtonClick(); });
}

void GameSettings::closeAccountDialog()
{
    // The field is emptied before the dialog closes, so calling this again, or with no dialog
    // open, does nothing.
    if (TipDialog* dialog = std::exchange(accountDialog_, {})) dialog->closeDialog();
}

void GameSettings::sayError(const char* textId, GameErrorCode error, int code)
{
    showTextTipByErrorCode(TextHelper::translateEntryById(textId), error, code);
}

// --- the mail address ---

void GameSettings::initOrvelAccountBindLayer()
{
    // Only the user name is written for a channel account. No mail buttons are made, so the
    // dialogs behind them can't be reached from here.
    if (isChannelAccount()) {
        write("email_label", SDKManager::getInstance()->userName());
        return;
    }
    // The buttons are made on the first run only. Later runs, after an address was bound or
    // changed, just refresh the text and the style below.
    if (!mailButton_) {
        passwordButton_ = putButton(NewPassword, [this] {
            toggleMailButtons();
            showUpdatePassDialog();
        });
        addressButton_ = putButton(NewAddress, [this] {
            toggleMailButtons();
            showMailboxInputDialog(MailMode::Change);
        });
        mailButton_ = putButton(Manage, [this] {
            if (player().accountId.empty())
                showMailboxInputDialog(MailMode::Bind);
            else
                toggleMailButtons();
        });
        for (TextButton* button : {passwordButton_, addressButton_}) {
            // The layout's place is saved as the end of the slide before the button moves under
            // the first one. mailButton_ must exist by now, as its position is read.
            button->saveCurrentPosition();
            button->setPosition(mailButton_->position());
            button->setVisible(false);
        }
    }
    const std::string& address = player().accountId;
    write("email_label", address.empty() ? TextHelper::translateEntryById("1501") : shortenedAddress(address));
    mailButton_->setViewByConfig(address.empty() ? Connect : Manage);
}

// Two more buttons slide out from under the first one, over the address.
void GameSettings::toggleMailButtons()
{
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    // A tap during a slide is dropped, because the old value is then true. The delayed step below
    // sets it back to false.
    if (std::exchange(mailButtonsSlide_, true)) return;
    const bool opens = !mailButtonsExpanded_;
    for (TextButton* button : {passwordButton_, addressButton_}) {
        button->setEnabled(false, true);
        button->setVisible(true);
        // Opening leads to the places saved at creation, closing leads back to the first button.
        button->runActionMoveTo(SlideTime, opens ? button->getSavedPosition() : mailButton_->position());
    }
    // Runs when the slide is over. Only now are the buttons hidden after closing, so that they
    // stay visible on the way, and only now does mailButtonsExpanded_ change.
    runActionDelay(SlideTime, [this, opens] {
        for (TextButton* button : {passwordButton_, addressButton_}) {
            button->setEnabled(true, true);
            button->setVisible(opens);
        }
        mailButton_->setScale(opens ? 0.9f : 1);
        if (auto* address = dynamic_cast<Label*>(need<Node>("email_label")->userObject())) address->setVisible(!opens);
        mailButtonsExpanded_ = opens;
        mailButtonsSlide_ = false;
    });
}

void GameSettings::showMailboxInputDialog(MailMode mode)
{
    const auto check = [this, mode](const std::string& account) {
        showCoverLayer(true);
        LoginHelper::validateOrvelAccount(account, whileShown([this, mode, account](int code, const Json*) {
                                              onValidateOrvelAccountCallback(code, mode, account);
                                          }));
    };
    // The dialog stays open while the address is checked, so a refusal lets her correct it.
    accountDialog_ =
        AccountSettingDialog::askForAddress(this, mode == MailMode::Bind ? AddressToBind : OtherAddress, check);
}

void GameSettings::onValidateOrvelAccountCallback(int code, MailMode mode, const std::string& account)
{
    enum { Unknown = 0, Exists = 1 };
    hideCoverLayer();
    // Both 0 and 1 are good answers here and only choose the next dialog. Any other code is
    // reported and leaves the address dialog open.
    if (code != Unknown && code != Exists)
        return sayError(textFor({{7, "1508"}, {8, "1509"}}, code), GameErrorCode::CheckMailAddress, code);
    closeAccountDialog();
    // The next dialog follows a second after this one closes. The lambda copies its values, since
    // the arguments are gone by then.
    runActionDelay(BetweenDialogs, [this, code, mode, account] {
        closeAccountDialog(); // that she has opened again meanwhile
        if (code == Exists)
            showPasswordInputDialog(mode, account);
        else
            showNewPasswordDialog(mode, account);
    });
}

void GameSettings::showPasswordInputDialog(MailMode mode, const std::string& account)
{
    // These must be static: sendMailRequest keeps a reference to the request until the reply
    // comes, long after this method has returned. The same holds for the pair in
    // showNewPasswordDialog.
    static const MailRequest bind{LoginHelper::bindOrvelAccount, GameErrorCode::BindMailAddress, OfExistingAccount,
                                  "1521"},
        change{LoginHelper::changeOrvelAccount, GameErrorCode::ChangeMailAddress, OfExistingAccount, "1524"};
    accountDialog_ = AccountSettingDialog::askForPassword(this, ItsPassword, [=, this](const std::string& password) {
        playButtonEffect();
        sendMailRequest(mode == MailMode::Bind ? bind : change, account, password);
    });
}

void GameSettings::showNewPasswordDialog(MailMode mode, const std::string& account)
{
    static const MailRequest bind{LoginHelper::createAndBindOrvelAccount, GameErrorCode::CreateAndBindMailAddress,
                                  OfNewAccount, "1521"},
        change{LoginHelper::createAndChangeOrvelAccount, GameErrorCode::CreateAndChangeMailAddress, OfNewAccount,
               "1524"};
    accountDialog_ =
        AccountSettingDialog::askForNewPassword(this, FirstPassword, [=, this](const std::string& password) {
            sendMailRequest(mode == MailMode::Bind ? bind : change, account, password);
        });
}

void GameSettings::sendMailRequest(const MailRequest& request, const std::string& account, const std::string& password)
{
    showCoverLayer(true);
    // The account and password are copied for the time of the reply, while the request is held by
    // reference and has to outlive it.
    const auto onReply = [this, &request, account, password](int code, const Json*) {
        hideCoverLayer();
        // A refusal returns before anything is stored and leaves the password dialog open for
        // another try.
        if (code != ReplyCode::Success) return sayError(textFor(request.refusals, code), request.error, code);
        storeMakerAccount(account, password);
        // A social login remains the way she logs in, even with an address bound. Any other type,
        // the device's own included, becomes MakerLogin, the type that showUpdatePassDialog asks
        // for.
        if (storedLoginType() != SocialLogin) DataManager::getInstance()->setLoginAccountType(MakerLogin);
        // Must be set before the next line, which reads it to draw the address and the button.
        player().accountId = account;
        initOrvelAccountBindLayer();
        closeAccountDialog();
        tell(request.successText);
    };
    request.send(account, password, whileShown(onReply));
}

// --- its password ---

void GameSettings::showUpdatePassDialog()
{
    // Changing the password takes two dialogs. Either refusal leaves this one open; only a match
    // closes it and goes on to askForNewPassword.
    accountDialog_ = AccountSettingDialog::askForPassword(this, OldPassword, [this](const std::string& password) {
        if (storedLoginType() != MakerLogin) return showTextTip("Not use orvel account login.");
        if (password != storedMakerAccount().password) return tell("1505");
        closeAccountDialog();
        askForNewPassword();
    });
}

void GameSettings::askForNewPassword()
{
    accountDialog_ = AccountSettingDialog::askForNewPassword(this, OtherPassword, [this](const std::string& password) {
        const MakerLoginData stored = storedMakerAccount();
        // The address is copied from the stored account, and the new password is stored with it
        // only after the server has accepted it.
        const auto onReply = [this, address = stored.address, password](int code, const Json*) {
            hideCoverLayer();
            if (code != ReplyCode::Success) return tell(textFor({{1, "1512"}}, code));
            storeMakerAccount(address, password);
            tell("2127");
            closeAccountDialog();
        };
        showCoverLayer(true);
        LoginHelper::updatePassword(stored.address, stored.password, password, whileShown(onReply));
    });
}

// --- the social network ---

void GameSettings::initFacebookAccountBindLayer()
{
    // One button serves both directions. Its callback looks at fbId when tapped, so it needs no
    // replacing after a bind or unbind; only its style changes below.
    if (!socialButton_)
        socialButton_ = putButton(Connect, [this] {
            if (!player().fbId.empty()) return showFacebookUnbindDialog();
            // If the login fails or is cancelled, the listeners set in onEnter take this cover
            // down again.
            showCoverLayer(true);
            playButtonEffect();
            SocialManager::getInstance()->authFacebookAccount();
        });
    const bool isBound = !player().fbId.empty();
    write("facebook_label", isBound ? player().fbName : "Facebook");
    socialButton_->setViewByConfig(isBound ? Disconnect : Connect);
}

void GameSettings::onFacebookAuthSuccess()
{
    // The callback redraws the row from the player data, so fbId and fbName must be filled in by
    // the time it runs.
    bindSocialAccount(*this, [this](const std::string& id) {
        initFacebookAccountBindLayer();
        BrightmereHelper::trackSingleEvent("fbLogin", {id, "2", "1"});
    });
}

void GameSettings::showFacebookUnbindDialog()
{
    const auto unbind = [this](TipDialog* popup) {
        showCoverLayer(true);
        LoginHelper::unbindFacebookAccount(player().fbId, whileShown([this](int code, const Json* data) {
                                               onUnbindFacebookAccountCallback(code, data);
                                           }));
        // The popup closes as soon as the request is on its way. The result is told on the
        // settings screen itself.
        popup->closeAndPlayCloseEffect();
    };
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(ReallyUnbind, this, {}, unbind);
    if (!popup) return;
    popup->show(this, UnbindZ);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

void GameSettings::onUnbindFacebookAccountCallback(int code, const Json* data)
{
    hideCoverLayer();
    // A failure returns here, so the reply's data is read and the binding cleared only on success.
    if (code != ReplyCode::Success) return sayError(texts::DidNotWork, GameErrorCode::UnbindSocialAccount, code);
    tell("1526");
    SocialManager::getInstance()->onUnbindFacebookAccountSuccess(data->getText("pw"));
    // Both fields are emptied before the row is redrawn, which then shows "Facebook" and the
    // connect style.
    player().fbId = player().fbName = {};
    initFacebookAccountBindLayer();
}

// --- leaving ---

void GameSettings::showDeleteAccountQuestion()
{
    // Agreeing only opens the pages of DeleteAccountPopView. The logout comes later, through the
    // event that onEnter listens for.
    const auto goOn = [this](TipDialog* popup) {
        popup->closeAndPlayCloseEffect();
        DeleteAccountPopView::showView(this);
    };
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(ReallyDelete, this, {}, goOn)) popup->show(this);
}

void GameSettings::onLogoutButtonClick()
{
    if (!QzUtils::canClick("LOGOUT", 1000)) return;
    playButtonEffect();
    // With any login but the device's own she leaves at once, through the SDK for a channel
    // account and through logout() otherwise. A device login goes on to the warning, and then has
    // to pass askForLogoutWord before logout() runs.
    if (storedLoginType() != DeviceLogin) return isChannelAccount() ? SDKManager::getInstance()->SDKLogout() : logout();

    const auto goOn = [this](TipDialog* warning) {
        AccountSettingDialog::askForLogoutWord(this, [this] { logout(); });
        warning->closeDialog();
    };
    PopupDialog* warning = CommonGameDialog::createCommonTipsDialog(NoAccountYet, this, {}, goOn);
    if (!warning) return;
    warning->show(this, LogoutZ);
    warning->setClickOutsideCloseByTipModalDialog(true, false);
}

void GameSettings::logout()
{
    // Input to the scene is switched off first, so no further tap starts anything while she
    // leaves. The logged-out mark is set before the title is shown, which comes last.
    setEnabled(false, true);
    DataManager::getInstance()->setUserLoggedOut(true);
    BrightmereHelper::trackSessionEnd(); // while her counts are still there
    showTitle();
}
