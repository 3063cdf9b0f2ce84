/*
 * Decides which way into the game the title offers and starts the login the player picks. The
 * stored account data is turned into a LoginStatus, and from it showDefault() draws either the
 * entry buttons or the pulsing start label. A tap then reads the same status again to choose
 * between registering, logging in and asking for an account. checkAccount() asks the server only
 * when the device has no stored player; its answer changes m_loginStatus before anything is drawn.
 * For other players the news page lies over the title first, and closing it brings the entries
 * back.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/title/AccountDialogs.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/Settings.h"
#include "engine/animation/Action.h"
#include "engine/data/Json.h"
#include "engine/nodes/Sprite.h"
#include "engine/platform/WebPage.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int LogoutPopup = 1158;
constexpr float StrayTouches = 1; // seconds in which touches still belong to the screen before

constexpr Size NoticeSize{660, 1000};
constexpr float NoticeEdge = 18; // of the frame around the page
constexpr float ShortScreen = 1034;
// The mask dims the title below the news page, and the layer with the close button lies above
// both.
constexpr int MaskZ = 99, NoticeZ = 100, NoticeCloseZ = 20001;
constexpr int NoticeCloseStyle = 6005;

constexpr Color4 NoticeMask{0, 0, 0, 120};

// In such a build the start label with the SDK's login takes the place of the entry buttons,
// whatever the status is.
bool isChannelBuild() { return SDKManager::getChannel() == "NOWGG"; }

void trackStart(const char* what) { BrightmereHelper::trackSingleEvent("touchToStart", {what}); }

// By the type of the last login, from 1 on.
constexpr LoginStatus loggedIn[] = {LoginStatus::Undecided, LoginStatus::Device, LoginStatus::Maker,
                                    LoginStatus::Social, LoginStatus::Apple};
// Must keep the order of loggedIn: one index reads both tables, and it is checked against the size
// of loggedIn alone. A new type of login needs an entry in each.
constexpr LoginStatus loggedOut[] = {LoginStatus::Undecided, LoginStatus::DeviceOut, LoginStatus::MakerOut,
                                     LoginStatus::SocialOut, LoginStatus::AppleOut};

} // namespace

// --- how the player stands ---

LoginStatus Homepage::storedLoginStatus()
{
    DataManager* store = DataManager::getInstance();
    // The type starts as 1, a device login, in case the store leaves it untouched.
    int code = 0, type = 1;
    store->getFormalAppCode(code);
    if (code < 1) return LoginStatus::NewDevice;
    bool out = false;
    store->isUserLoggedOut(out);
    store->getLoginAccountType(type);
    // Index 0 and types beyond the table end as Undecided, which shows the start label; a tap on
    // it then leads to DeviceOut. Otherwise type 2, for example, gives Maker, or MakerOut when the
    // player has logged out.
    if (type < 1 || type >= static_cast<int>(std::size(loggedIn))) return LoginStatus::Undecided;
    return out ? loggedOut[type] : loggedIn[type];
}

// For changes after the first display: it redraws the entries but doesn't bring up the news, as
// showDefaultButtons() would.
void Homepage::setLoginStatus(LoginStatus status)
{
    m_loginStatus = status;
    showDefault();
}

// True where a tap on the picture would have no account to log in with. Undecided is not among
// them and gets the start label.
bool Homepage::showsEntryButtons() const
{
    using enum LoginStatus;
    return m_loginStatus == NewDevice || m_loginStatus == MakerOut || m_loginStatus == SocialOut ||
           m_loginStatus == AppleOut || m_loginStatus == DeviceOut;
}

void Homepage::checkAccount()
{
    // A stored player needs no question to the server here; the stored login is tried when the
    // player taps.
    if (m_loginStatus != LoginStatus::NewDevice) {
        hideCoverLayer();
        return showDefaultButtons();
    }
    showCoverLayer(true);
    // Stays Asking until showDefaultButtons() sets Answered, also while a failed question waits
    // for its retry.
    m_phase = Phase::Asking;
    LoginHelper::checkAccount(NetworkHelper::getIFA(),
                              whileShown([this](int code, const Json* data) { onCheckAccountCallBack(code, data); }));
}

void Homepage::onCheckAccountCallBack(int code, const Json* data)
{
    enum { BelongsToAccount = 0, Restored = 1, Unknown = 2 };
    hideCoverLayer();
    // The reply's fields are read only for Restored; with the other codes data is not touched.
    const int player = code == Restored ? data->getInt("code") : 0;
    const std::string password = code == Restored ? data->getText("pw") : "";
    if (code == BelongsToAccount) {
        m_loginStatus = LoginStatus::MakerOut;
    } else if (player > 0 && !password.empty()) {
        // The server knows this device's player: number and password are stored first, so that the
        // next tap can log in as if they had always been here.
        DataManager::getInstance()->setFormalAppCode(player);
        DataManager::getInstance()->setFormalAppPassword(password);
        // Set directly instead of through setLoginStatus(), because showDefaultButtons() below
        // draws the result anyway.
        m_loginStatus = LoginStatus::Device;
    } else if (code != Unknown) {
        return showRetry([this] { checkAccount(); });
    }
    showDefaultButtons();
}

// --- the buttons to enter ---

void Homepage::showDefault()
{
    if (isChannelBuild()) return showDefaultForSDKLogin();
    const bool buttons = showsEntryButtons();
    // Buttons that come in are animated, but those that go vanish at once.
    for (const char* name : {"play_btn", "fb_signin_btn", "already_account"})
        if (buttons)
            popIn(name);
        else
            setButtonVisible(name, false);
    for (const char* name : {"repair_btn", "delete_btn"}) setButtonVisible(name, true);
    // Offered with the start label only, and not for a plain device login.
    setButtonVisible("logout_btn", !buttons && m_loginStatus != LoginStatus::Device);
    if (!buttons) return showStartLabel(&Homepage::onBackgroundClick);
    // With the buttons shown, a tap beside them must not count as a tap on the picture.
    need<QzSprite>("bg")->setEnabled(false, true);
    setButtonVisible("start_label", false);
}

void Homepage::popIn(const char* name)
{
    auto* button = need<QzSprite>(name);
    // showDefault() runs again after each change of status or closed dialog; a button that is
    // already there must not jump a second time.
    if (button->isVisible()) return;
    button->setVisible(true);
    button->setScale(0.6f);
    button->runAction(act::ease(act::scaleTo(0.4f, 1), Easing::BackOut));
}

void Homepage::showDefaultForSDKLogin()
{
    for (const char* name : {"repair_btn", "delete_btn"}) setButtonVisible(name, true);
    showStartLabel(&Homepage::onBackgroundClickForSDKLogin);
}

// "Tap to start": the whole picture is the button.
void Homepage::showStartLabel(void (Homepage::*onClick)())
{
    auto* background = need<QzSprite>("bg");
    background->noClickMoveEffect();
    background->setTouchSwallowsTouches(true);
    background->setOnClick([this, onClick](Node*, QzTouchEvent&) {
        // showEntries(false) hides the label while the news is open, so a tap that reaches the
        // picture then does nothing.
        if (need<QzLayer>("start_label")->isVisible()) (this->*onClick)();
    });
    // Touch is switched off for one second and then on again, so that the tap which ended the
    // screen before doesn't start a login here.
    background->setEnabled(false, true);
    background->stopAllActions();
    background->runActionDelay(StrayTouches, [background] { background->setEnabled(true, false); });

    need<QzLayer>("start_label")->setVisible(true);
    auto* words = need<QzLayer>("start_text_label")->userObjectAs<Label>();
    // From invisible to full in one second, down to 80 in another, and so on. Old actions are
    // stopped first, as two loops would fight over the opacity.
    words->setOpacity(0);
    words->stopAllActions();
    words->runAction(act::repeatForever(act::sequence({act::fadeIn(1), act::fadeTo(1, 80)})));
}

void Homepage::onPlayButtonClick()
{
    using enum LoginStatus;
    switch (m_loginStatus) {
    case NewDevice: {
        bool out = false;
        DataManager::getInstance()->isUserLoggedOut(out);
        // No player is stored but somebody has logged out here: the player is asked for an account
        // instead of getting a new one.
        if (out) return showUserLoginDialog();
        registerDevice();
        return trackStart("3");
    }
    case MakerOut: {
        std::string account, password;
        int activation = 0;
        // Fills the dialog with what was used last, so that a player who logged out need not type
        // it again.
        DataManager::getInstance()->getOrvelAccountInfo(account, password, activation);
        return showUserLoginDialog(account, password);
    }
    case SocialOut:
        return askSocialNetwork(&SocialManager::authFacebookAccount);
    case AppleOut:
        // The result doesn't matter here: without a stored id the status remains AppleOut and the
        // buttons are just drawn again.
        loginWithStoredApple();
        return;
    case DeviceOut:
        return showUserLoginDialog();
    default:
        return;
    }
}

void Homepage::onBackgroundClick()
{
    using enum LoginStatus;
    playButtonEffect();
    switch (m_loginStatus) {
    case Device:
        loginDevice();
        break;
    case Maker: {
        std::string account, password;
        int activation = 0;
        DataManager::getInstance()->getOrvelAccountInfo(account, password, activation);
        // Half an account can't log in. The status changes to MakerOut, whose play button opens
        // the dialog for typing it in.
        if (account.empty() || password.empty()) {
            tell("1512");
            return setLoginStatus(MakerOut);
        }
        loginMaker(account, password);
        break;
    }
    case Social:
        askSocialNetwork(&SocialManager::validateFacebookAccount);
        break;
    case Apple:
        // Nothing was started, so the tap is not tracked either.
        if (!loginWithStoredApple()) return;
        break;
    default:
        // A login of a kind that this version doesn't know: the player chooses anew.
        return setLoginStatus(DeviceOut);
    }
    trackStart("2");
}

bool Homepage::loginWithStoredApple()
{
    std::string id, token;
    DataManager::getInstance()->getFormalUserAccountInfo(AppleAccount, id, token);
    // Only the id decides whether there is an account; the token is handed on as it was stored.
    if (id.empty()) {
        setLoginStatus(LoginStatus::AppleOut);
        return false;
    }
    onAppleAuthSuccess(id, token);
    return true;
}

// Each tap has an answer, of which one logs her in.
void Homepage::onBackgroundClickForSDKLogin()
{
    // Marks the question as this scene's own. hasAskedSocialNetwork() clears the mark, so of
    // several answers only the first is taken.
    m_asksSocialNetwork = true;
    SDKManager::getInstance()->SDKLogin();
}

void Homepage::onFacebookButtonClick()
{
    askSocialNetwork(&SocialManager::authFacebookAccount);
    trackStart("4");
}

void Homepage::askSocialNetwork(void (SocialManager::*question)())
{
    showCoverLayer(true);
    // Set before the question goes out, so that even an answer that comes at once finds it.
    m_asksSocialNetwork = true;
    (SocialManager::getInstance()->*question)();
}

void Homepage::askForLogout()
{
    // The first button only closes the popup; the second logs out.
    showPopup(LogoutPopup, {}, [this](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        DataManager::getInstance()->setUserLoggedOut(true);
        // Read again after the flag is stored, which turns each kind of login into its
        // counterpart, such as Social into SocialOut.
        setLoginStatus(storedLoginStatus());
    });
}

void Homepage::showAccountLockInfo(int unlockTime)
{
    if (unlockTime == -1) return tell("2211");
    // The offset moves the server's time to the player's zone before it is written out.
    const int localTime = unlockTime + ScheduleManager::getUTCOffset();
    showTextTip(
        TextHelper::fillIn("2209", {{"<time>", TextHelper::convertTimeToString(localTime, false, true, true)}}));
}

// --- account and password ---

void Homepage::showUserLoginDialog(const std::string& account, const std::string& password)
{
    showAccountDialog(openUserLoginDialog(this, account, password));
}

void Homepage::showUserRegisterDialog() { showAccountDialog(openUserRegisterDialog(this)); }

void Homepage::showAccountDialog(PopupDialog* dialog)
{
    m_accountDialog = dialog;
    // A dialog closed by the player leads back to the buttons, which follow the status of that
    // moment.
    if (dialog) dialog->setCloseDialogEvent([this] { showDefault(); });
}

void Homepage::closeAccountDialog()
{
    // The member is emptied first, while the local reference keeps the dialog alive until it is
    // closed.
    const Ref<PopupDialog> dialog = std::exchange(m_accountDialog, nullptr);
    if (!dialog || !dialog->isRunning()) return;
    // Without this, closing from code would run showDefault() and bring the entries back in the
    // middle of a login.
    dialog->setCloseDialogEvent({});
    dialog->closeDialog();
}

// --- the news ---

void Homepage::showDefaultButtons()
{
    m_phase = Phase::Answered;
    // Must come before the news: showNotice() hides the entries that are drawn here.
    showDefault();
    if (m_loginStatus != LoginStatus::NewDevice) showNotice();
}

// A web page over the title. The next tap closes it, once it is there or can't come.
void Homepage::showNotice()
{
    // Takes away a page that is still open, so that there is one at most.
    hideNotice();
    showEntries(false); // the button that closes the page lies where they are
    showCoverLayer(true);
    showMastLayer(MaskZ, NoticeMask);

    // On a screen lower than 1034 the page shrinks from 660 x 1000 to 528 x 800, and with 18 on
    // each side the frame measures 564 x 836.
    const float scale = m_visibleSize.height < ShortScreen ? 0.8f : 1;
    const Size size = NoticeSize * scale, whole{size.width + 2 * NoticeEdge, size.height + 2 * NoticeEdge};
    auto* frame = engine::create<engine::NineSlice>("game/ui/kit/panel.png", Rect{40, 40, 80, 76});
    frame->setContentSize(whole);
    frame->setPosition(m_visibleSize.width / 2, m_visibleSize.height / 2);
    addChild(frame, NoticeZ);
    m_noticePage = frame;
    auto* page = engine::create<WebPage>();
    page->setContentSize(size);
    page->setFont(UILabelHelper::getOutlineEnabledFont("game_arial"));
    page->setPosition(NoticeEdge, NoticeEdge);
    frame->addChild(page);

    // Serves success and failure alike, because a page that can't load must not keep the player
    // under the cover layer. The frame may be gone by then, hence the check.
    const auto letClose = whileShown([this] {
        hideCoverLayer();
        if (m_noticePage) addNoticeClose();
    });
    page->setOnFinished(letClose);
    page->setOnFailed(letClose);
    page->load(settings().addresses.noticePage);
}

void Homepage::addNoticeClose()
{
    auto* layer = engine::create<QzLayer>();
    layer->setContentSize(m_visibleSize);
    QzSprite* button = QzSprite::create("game/ui/common/button/block_button/button_mid006.png");
    // Without its picture there would be no button to close the page, so the news goes away at
    // once.
    if (!button) return hideNotice();
    button->setName("notice_close");
    // The button's upper edge lies 10 below the frame.
    button->setPosition(m_visibleSize.width / 2, m_noticePage->boundingBox().y - 10 - button->contentSize().height / 2);
    button->noClickMoveEffect();
    // The touch area is the whole visible screen, so a tap anywhere closes the news, not just one
    // on the button.
    button->setCustomizeTouchRect(m_visibleRect, false);
    button->setOnClick([this](Node*, QzTouchEvent&) { hideNotice(); });
    Label* label = UILabelHelper::createLabelWithConfig("Close", NoticeCloseStyle);
    label->setPosition(button->position());
    layer->addChild(button, 1);
    layer->addChild(label, 2);
    layer->addChild(ZvToolbar::createBackKey([this] { hideNotice(); }));
    addChild(layer, NoticeCloseZ);
    m_noticeClose = layer;
}

void Homepage::showEntries(bool visible)
{
    // The same choice as in showDefault(), but without the animation.
    const bool buttons = showsEntryButtons() && !isChannelBuild();
    for (const char* name : {"play_btn", "fb_signin_btn", "already_account"})
        setButtonVisible(name, visible && buttons);
    setButtonVisible("start_label", visible && !buttons);
}

void Homepage::hideNotice()
{
    // Cover, mask and entries are put back only if a page was open; without one, the call leaves
    // the title as it is.
    if (m_noticePage) {
        m_noticePage->removeFromParent();
        hideCoverLayer();
        hideMastLayer();
        showEntries(true);
    }
    if (m_noticeClose) m_noticeClose->removeFromParent();
    m_noticePage = m_noticeClose = nullptr;
}
