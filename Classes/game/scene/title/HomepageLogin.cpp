/*
 * Logs the player in or registers a new account, whether it is the device's own, the maker's or
 * one vouched for by an outside service. Each way in is packed into a LoginRoad; takeRoad fetches
 * a pre-token, sendLogin makes the request, and the road's own callback reads the reply. On
 * success that callback calls beginSession, stores what identifies the account and ends in
 * enterGame, which loads the save or opens the choice of looks. The roads share the count of
 * refused pre-tokens, so one road is meant to run at a time, and the cover layer, which stays up
 * until a callback lowers it.
 */
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "framework/bridge/QzUtils.h"

namespace {

// For attribution.
enum Source { FromDevice = 1, FromMaker = 2, FromOutside = 3, FromApple = 4 };

// These names hold for the replies to logins. The maker's registration reads 1 as an address that
// is taken, not as HasNoSave.
enum Reply {
    HasSave = 0,
    HasNoSave = 1,
    IsNew = 2,
    BelongsToAccount = 5,
    Refused = 7,
    Unknown = 8,
    PreTokenRefused = 18,
    Locked = 28,
};

enum Popup { AccountWarning = 4003, AccountQuestion = 4004 };

// Ids of text entries, which failLogin has translated; they are not reply codes.
constexpr char WrongPassword[] = "1512", AddressTaken[] = "1509", LinkedElsewhere[] = "1513", UnknownAccount[] = "2208";

} // namespace

// Counts the refused pre-tokens of the present road and is shared by all Homepage objects.
int Homepage::s_preTokenTimes = 0;

// One way to log in or to register: what it needs a pre-token for, the request, and what its reply means.
struct Homepage::LoginRoad {
    // A road that names no kind, such as both registrations and the SDK login, asks for a device
    // pre-token with an empty account.
    LoginHelper::PreTokenKind kind = LoginHelper::PreTokenKind::Device;
    std::string account;
    // Must pass on the callback it is given: sendLogin wraps onReply in it to catch refused
    // pre-tokens and locked accounts first.
    std::function<void(ReplyCallback)> request;
    ReplyCallback onReply;
};

// --- the same on all roads ---

void Homepage::takeRoad(LoginRoad road)
{
    // Reset here and not in getPreToken, because a retry goes through getPreToken again; a reset
    // there would let a refusing server keep the two calling each other without end.
    s_preTokenTimes = 0;
    showCoverLayer(true);
    // The road is moved into a shared object, since the callbacks run after this call has returned
    // and a retry needs the same request a second time.
    getPreToken(std::make_shared<const LoginRoad>(std::move(road)));
}

void Homepage::getPreToken(const Road& road)
{
    // The rest of the road as a single call, so that onGetPreTokenCallback can run it at once or
    // keep it until the player has agreed.
    const auto next = whileShown([this, road] { sendLogin(road); });
    LoginHelper::getPreToken(
        whileShown([this, next](int code, const Json* data) { onGetPreTokenCallback(code, data, next); }), road->kind,
        road->account);
}

void Homepage::onGetPreTokenCallback(int code, const Json* data, const std::function<void()>& next)
{
    if (code != ReplyCode::Success) return failLogin(texts::DidNotWork, GameErrorCode::PreToken, code);
    // The pre-token has to be kept before the login is sent. Any result but 0 means that it
    // wasn't, and the road ends with the popup about storage.
    if (DataManager::getInstance()->setFormalPreToken(data->getInt("atoken")) != 0) return onNoRoomToLogin();
    // An ordinary account goes straight on, with the cover layer still up.
    if (data->getInt("account_status") == 0) return next();

    // Something is special about this account: the player is told, and asked whether to go on.
    hideCoverLayer();
    // Copied into the warning's button, so the question comes after the warning has been accepted.
    // Closing the warning or the question instead leads back to showDefault.
    const auto ask = [this, next] {
        PopupDialog* question = showPopup(
            AccountQuestion, {},
            [this, next](TipDialog* dialog) {
                dialog->closeAndPlayCloseEffect();
                // The cover was lowered for the popups and has to be back before the login request
                // goes out.
                showCoverLayer(true);
                next();
            },
            ShowClose::Yes);
        if (question) question->setCloseDialogEvent([this] { showDefault(); });
    };
    PopupDialog* warning = showPopup(
        AccountWarning,
        [ask](TipDialog* dialog) {
            static_cast<PopupDialog*>(dialog)->setCloseDialogEvent({});
            dialog->closeAndPlayCloseEffect();
            ask();
        },
        {}, ShowClose::Yes);
    if (warning) warning->setCloseDialogEvent([this] { showDefault(); });
}

// A pre-token that the server refuses is replaced once.
void Homepage::sendLogin(const Road& road)
{
    // The uptime at sending is captured here, so a retry, which comes through sendLogin again,
    // measures its own wait.
    road->request(whileShown([this, road, asked = Clock::uptime()](int code, const Json* data) {
        // The first refusal makes the count 1 and fetches a new pre-token. A second one makes it
        // 2, so code 18 goes on to onReply and is reported like any other failure. Other codes
        // don't touch the count, as the left side is tested first.
        if (code == PreTokenRefused && ++s_preTokenTimes == 1) return getPreToken(road);
        // A lock is handled here for all roads, so the onReply callbacks need no case for it.
        // Without a release time -1 is passed on.
        if (code == Locked) {
            hideCoverLayer();
            return showAccountLockInfo(data->getInt("release", -1));
        }
        // Has to run before the clock is set below: beginSession pairs the server's time with the
        // uptime at arrival, and for a slow reply that pair is then replaced by one with the
        // uptime at sending.
        road->onReply(code, data);
        // A reply without data counts as time 0, which leaves the clock alone.
        const int time = data ? bounded::time(data->getInt("stime")) : 0;
        if (time > 0 && Clock::uptime() - asked > LongestRequest)
            ScheduleManager::getInstance()->setServerTime(time, static_cast<int>(asked));
    }));
}

// Tells the player and lowers the cover, so the title can be used again. It leaves the login
// status alone; callers that give up a stored login call onStoredLoginRefused afterwards.
void Homepage::failLogin(const std::string& textId, GameErrorCode error, int code)
{
    showTextTipByErrorCode(TextHelper::translateEntryById(textId), error, code);
    hideCoverLayer();
}

// Call this for successful replies only, since data must exist. It writes the session's details to
// the store, so callers save their account or password after it.
void Homepage::beginSession(int loginType, const Json& data)
{
    DataManager* store = DataManager::getInstance();
    store->setUserLoggedOut(false);
    store->setLoginAccountType(loginType);
    // A reply without a positive code keeps the user code that is already stored.
    if (const int code = data.getInt("code"); code > 0) {
        store->setFormalAppCode(code);
        GameManager::getInstance()->playerData.userCode = code;
    }
    store->setFormalToken(data.getText("token"));
    ScheduleManager::getInstance()->setServerTime(bounded::time(data.getInt("stime")),
                                                  static_cast<int>(QzUtils::getSystemUptime()));
    store->createPersonalTablesInLocalDB();
    AudioHelper::getInstance()->readSwitches();
}

void Homepage::enterGame(bool hasSave)
{
    // getSave raises the cover itself. The choice of looks waits for the player and not for a
    // reply, so the cover must go first.
    if (hasSave) return getSave();
    hideCoverLayer();
    showUserInfoInitScene();
}

// The buttons appear, so that the player can choose another account.
void Homepage::onStoredLoginRefused()
{
    // Other statuses stay as they are: a wrong password typed in when the status is already
    // MakerOut changes nothing here.
    if (m_loginStatus == LoginStatus::Maker) setLoginStatus(LoginStatus::MakerOut);
    if (m_loginStatus == LoginStatus::Device) setLoginStatus(LoginStatus::DeviceOut);
}

// --- the device's own account ---

void Homepage::registerDevice()
{
    takeRoad({.request = LoginHelper::registerAppUser,
              .onReply = [this](int code, const Json* data) { onAppUserRegisterCallback(code, data); }});
}

void Homepage::onAppUserRegisterCallback(int code, const Json* data)
{
    if (code != ReplyCode::Success) return failLogin(texts::DidNotWork, GameErrorCode::RegisterDevice, code);
    beginSession(DeviceLogin, *data);
    // The request was given no password; the server sends one, and it has to be kept for later
    // logins.
    DataManager::getInstance()->setFormalAppPassword(data->getText("pw"));
    AppsflyerHelper::trackRegisterEvent(FromDevice, "");
    enterGame(false);
}

void Homepage::loginDevice()
{
    takeRoad({.request = LoginHelper::loginAppUser,
              .onReply = [this](int code, const Json* data) { onAppUserLoginCallback(code, data); }});
}

void Homepage::onAppUserLoginCallback(int code, const Json* data)
{
    switch (code) {
    case HasSave:
    case HasNoSave:
        beginSession(DeviceLogin, *data);
        AppsflyerHelper::trackLoginEvent(FromDevice);
        return enterGame(code == HasSave);
    case Refused:
        failLogin(WrongPassword, GameErrorCode::LoginMaker, code);
        return onStoredLoginRefused();
    // No session begins here. The cover is lowered and the player is led to the account that the
    // device is linked to.
    case BelongsToAccount:
        hideCoverLayer();
        return onAssociatedAccount(data->find("associate"));
    default:
        return failLogin(texts::DidNotWork, GameErrorCode::LoginDevice, code);
    }
}

// The player has linked the device's account to another one, which is the way in from now on.
void Homepage::onAssociatedAccount(const Json* accounts)
{
    // Both names are empty if the reply has no list. If both are filled, the maker's account wins
    // and the social one isn't stored.
    const std::string maker = accounts ? accounts->getText("vq") : "", social = accounts ? accounts->getText("fb") : "";
    if (!maker.empty()) {
        storeAccount(MakerAccount, maker, "");
        showTextTipByErrorCode(TextHelper::translateEntryById(LinkedElsewhere), GameErrorCode::LoginDevice,
                               BelongsToAccount);
        return showUserLoginDialog(maker);
    }
    if (!social.empty()) storeAccount(SocialAccount, social, "");
    // Reached even when neither name was given; then nothing is stored, but the status still
    // changes.
    setLoginStatus(LoginStatus::SocialOut);
}

// --- the maker's account ---

void Homepage::registerMaker(const std::string& account, const std::string& password)
{
    // Account and password are captured by value, because the request runs after the pre-token has
    // arrived, when the caller's strings may be gone.
    takeRoad({.request = [=](ReplyCallback reply) { LoginHelper::registerOrvelUser(account, password, reply); },
              .onReply = [=, this](int code,
                                   const Json* data) { onOrvelUserRegisterCallback(code, data, account, password); }});
}

void Homepage::onOrvelUserRegisterCallback(int code, const Json* data, const std::string& account,
                                           const std::string& password)
{
    constexpr int Taken = 1;
    if (code != ReplyCode::Success)
        return failLogin(code == Taken ? AddressTaken : texts::DidNotWork, GameErrorCode::RegisterMaker, code);
    beginSession(MakerLogin, *data);
    // The old accounts must be cleared before the new one is stored, or it would be deleted with
    // them.
    DataManager::getInstance()->clearFormalUserAccountInfo(AllAccounts);
    storeMakerAccount(account, password);
    AppsflyerHelper::trackRegisterEvent(FromMaker, account);
    enterGame(false);
}

void Homepage::loginMaker(const std::string& account, const std::string& password)
{
    // The pre-token is asked for this very account, so kind and account must match what the
    // request sends.
    takeRoad({.kind = LoginHelper::PreTokenKind::Maker,
              .account = account,
              .request = [=](ReplyCallback reply) { LoginHelper::loginOrvelUser(account, password, reply); },
              .onReply = [=, this](int code,
                                   const Json* data) { onOrvelUserLoginCallback(code, data, account, password); }});
}

void Homepage::onOrvelUserLoginCallback(int code, const Json* data, const std::string& account,
                                        const std::string& password)
{
    switch (code) {
    case HasSave:
    case HasNoSave:
        beginSession(MakerLogin, *data);
        storeMakerAccount(account, password, data->getInt("activated"));
        AppsflyerHelper::trackLoginEvent(FromMaker);
        return enterGame(code == HasSave);
    // Refused and Unknown speak against the account itself, so a stored login is given up. The
    // default case may be a passing failure and leaves the status as it is.
    case Refused:
        failLogin(WrongPassword, GameErrorCode::LoginMaker, code);
        return onStoredLoginRefused();
    case Unknown:
        failLogin(UnknownAccount, GameErrorCode::LoginMaker, code);
        return onStoredLoginRefused();
    default:
        return failLogin(texts::DidNotWork, GameErrorCode::LoginMaker, code);
    }
}

// --- accounts of others, who have already made sure who it is ---

struct Homepage::OutsideLogin {
    LoginType loginType;
    AccountType accountType;
    // What info holds depends on the service: Facebook's user info, Apple's token or the SDK's
    // user name.
    std::string id, info;
    Source registration = FromOutside;
    const char* event = "fbLogin"; // when the account is new
};

void Homepage::onFacebookAuthSuccess()
{
    const std::string id = SocialManager::getInstance()->facebookId();
    const std::string info = SocialManager::getInstance()->facebookUserInfo();
    const std::string name = TextHelper::splitParameterString(info)["name"];
    // A copy of this travels in the reply's callback, so it doesn't matter that the local one ends
    // with this method.
    const OutsideLogin login{SocialLogin, SocialAccount, id, info};
    takeRoad({.kind = LoginHelper::PreTokenKind::Social,
              .account = id,
              .request = [=](ReplyCallback reply) { LoginHelper::loginFacebookUser(id, name, {}, reply); },
              .onReply = [=, this](int code, const Json* data) { onOutsideLoginCallback(code, data, login); }});
}

void Homepage::onAppleAuthSuccess(const std::string& appleId, const std::string& appleToken)
{
    // Apple replaces both defaults, so a new account is tracked under its own source and event
    // name.
    const OutsideLogin login{AppleLogin, AppleAccount, appleId, appleToken, FromApple, "appleLogin"};
    takeRoad({.kind = LoginHelper::PreTokenKind::Apple,
              .account = appleId,
              .request = [=](ReplyCallback reply) { LoginHelper::loginAppleUser(appleId, appleToken, reply); },
              .onReply = [=, this](int code, const Json* data) { onOutsideLoginCallback(code, data, login); }});
}

void Homepage::onSDKLoginSuccess()
{
    const SDKManager* channel = SDKManager::getInstance();
    const std::string id = channel->userId(), token = channel->loginToken();
    // Uses the same login and account type as Facebook, so the account is stored under
    // SocialAccount too.
    const OutsideLogin login{SocialLogin, SocialAccount, id, channel->userName()};
    takeRoad({.request = [=](ReplyCallback reply) { LoginHelper::loginSDKUser(id, token, reply); },
              .onReply = [=, this](int code, const Json* data) { onOutsideLoginCallback(code, data, login); }});
}

void Homepage::onOutsideLoginCallback(int code, const Json* data, const OutsideLogin& login)
{
    // Three codes mean success here. HasSave (0) leads to getSave; HasNoSave (1) and IsNew (2)
    // both lead to the choice of looks, and IsNew is also tracked as a registration.
    if (code != HasSave && code != HasNoSave && code != IsNew)
        return failLogin(texts::DidNotWork, GameErrorCode::LoginOutside, code);
    beginSession(login.loginType, *data);
    storeAccount(login.accountType, login.id, login.info);
    if (code == IsNew) {
        AppsflyerHelper::trackRegisterEvent(login.registration, login.id);
        BrightmereHelper::trackSingleEvent(login.event, {login.id, "1", "0"});
    } else
        AppsflyerHelper::trackLoginEvent(FromOutside);
    enterGame(code == HasSave);
}
