/*
 * Passes requests for the social account to the Android side and turns its answers into stored
 * user data and events. Linking and unlinking, once done on the server, change the stored
 * accounts, the type of login and the friends kept here. A refresh of friends is followed by
 * isFriendRefreshPending and its results go out as one event with a number; lastRefresh_ holds
 * back the next one for a while.
 */
#include "Classes/game/util/phone/SocialManager.h"

#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Director.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/platform/JavaCalls.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvCryptUtils.h"

#include <jni.h>

namespace {

// The values count on from the two given ones, so Invite is 700004 and LoginCancelled 700103. A
// new entry in between would shift those after it.
enum Code {
    Login = 700001,
    Validate,
    Logout,
    Invite,
    LoggedIn = 700101,
    LoginFailed,
    LoginCancelled,
};
enum RefreshResult { Over = 0, Imported = 1, MayRefresh = 2 };

constexpr int64_t RefreshPause = 1200;

SocialManager* instance = nullptr;

void log(const char* operation, const char* message)
{
    Log::print(Log::Debug, "SocialManager", "%s: %s", operation, message);
}

void tellRefreshResult(int result) { Events::get().dispatch("99SocialFriendRefreshResult", result); }

} // namespace

extern "C" JNIEXPORT void JNICALL Java_com_orvel_utils_gx_FacebookHelper_facebookCppCallback(JNIEnv* env, jclass, jint,
                                                                                             jstring text, jint code)
{
    // The text is copied here because the jstring doesn't outlive the call.
    Director::get().callFromPlatform([text = JavaCalls::textFrom(env, text), code] {
        SocialManager::getInstance()->facebook_native_callback(code, text);
    });
}

SocialManager* SocialManager::getInstance()
{
    if (!instance) instance = new SocialManager;
    return instance;
}

void SocialManager::destoryInstance() { delete std::exchange(instance, nullptr); }

void SocialManager::authFacebookAccount() { QzUtils::callaction_void(Login); }
void SocialManager::validateFacebookAccount() { QzUtils::callaction_void(Validate); }
void SocialManager::logoutFacebookAccount() { QzUtils::callaction_void(Logout); }
void SocialManager::facebookInvite() { QzUtils::callaction_void(Invite); }

bool SocialManager::facebook_native_callback(int code, const std::string& text)
{
    switch (code) {
    case LoggedIn: {
        std::map<std::string, std::string> user = TextHelper::splitParameterString(text);
        facebookId_ = user["id"];
        facebookUserInfo_ = "name:" + user["name"];
        // A missing id or name becomes an empty text through operator[], but a missing email
        // leaves out the whole mailbox part.
        if (user.contains("email")) facebookUserInfo_ += ";mailbox:" + user["email"];
        log("onAuthFacebookAccountSuccess", "Facebook Authentication Success.");
        Events::get().dispatch("99FacebookAuthSuccess");
        return true;
    }
    case LoginFailed:
        log("onAuthFacebookAccountFail", "Faccebook Authentication Failed.");
        Events::get().dispatch("99FacebookAuthFail");
        return true;
    case LoginCancelled:
        log("onAuthFacebookAccountCancel", "Faccebook Authentication Failed.");
        Events::get().dispatch("99FacebookCancel");
        return true;
    default:
        return false;
    }
}

void SocialManager::onBindFacebookAccountSuccess(const std::string& id, const std::string& info)
{
    DataManager* data = DataManager::getInstance();
    data->insertFormalUserAccountInfo(SocialAccount, id, info);
    data->setLoginAccountType(SocialLogin);
    refreshesFriends = true;
}

void SocialManager::onUnbindFacebookAccountSuccess(const std::string& password)
{
    DataManager* data = DataManager::getInstance();
    data->clearFormalUserAccountInfo(SocialAccount);
    std::string id, info;
    // A result of 0 is taken to mean that a maker account is there, and the player goes on with
    // it. Otherwise the login falls back to the device, and an empty password leaves the stored
    // one alone.
    if (data->getFormalUserAccountInfo(MakerAccount, id, info) == 0) {
        data->setLoginAccountType(MakerLogin);
    } else {
        data->setLoginAccountType(DeviceLogin);
        if (!password.empty()) data->setFormalAppPassword(password);
    }
    facebookId_ = facebookUserInfo_ = {};
    facebookFriendIds.clear();
    refreshesFriends = false;
    logoutFacebookAccount();
    FriendManager::instance()->removeFriendByFriendType(FriendType::Social);
    FriendManager::instance()->resetRefreshTimes();
    GameManager::getInstance()->clearAndRepetReqFriendLevelData();
}

void SocialManager::getFacebookFriendList()
{
    // No list is fetched: this just ends the refresh. The flag is cleared first, so listeners to
    // the event find nothing pending.
    isFriendRefreshPending = false;
    tellRefreshResult(Over);
}

void SocialManager::importFacebookFriendToServer()
{
    // Captures nothing and asks for the instance anew, since the reply may come after the old one
    // was destroyed.
    const auto reply = [](int code, const Json*) {
        bool& isPending = getInstance()->isFriendRefreshPending;
        const bool done = code == ReplyCode::Success;
        log("onImportFacebookFriendToServerCallback",
            done ? "Import Facebook Friend Success!" : "Import Facebook Friend Failed!");
        // Success leaves the refresh pending and tells 1; failure ends it and tells 0. If none was
        // pending, neither is told.
        if (done ? isPending : std::exchange(isPending, false)) tellRefreshResult(done ? Imported : Over);
    };
    NetworkDataHelper::importFacebookFriend(hashFriendList(facebookFriendIds), facebookFriendIds, reply);
}

void SocialManager::setUserRefreshFriendTime() { lastRefresh_ = ScheduleManager::knownServerTime(); }

void SocialManager::updateUserRefreshFriendTime()
{
    // With the last refresh at 5000, a call at 6200 still returns and one at 6201 goes on.
    // Clearing lastRefresh_ before the event lets listeners see the cooling down as over, and
    // keeps the event from coming twice.
    if (lastRefresh_ <= 0 || ScheduleManager::knownServerTime() - lastRefresh_ <= RefreshPause) return;
    lastRefresh_ = 0;
    tellRefreshResult(MayRefresh);
}

std::string SocialManager::hashFriendList(const std::vector<std::string>& ids)
{
    if (ids.empty()) return {};
    // For the ids 5 and 7 the hash goes from 2 to 2 * 19 + 5 = 43, then to 43 * 19 + 7 = 824. The
    // order of the ids matters: 7 before 5 gives 860. Long lists wrap around in the unsigned type.
    uint64_t hash = ids.size();
    for (const std::string& id : ids) hash = hash * 19 + static_cast<uint64_t>(std::atoll(id.c_str()));
    std::string bytes;
    for (int i = 0; i < 8; ++i) {
        const auto byte = static_cast<unsigned char>(hash >> 8 * i);
        // The lowest byte comes first, and 255 takes the place of 0, so the bytes contain no zero:
        // 824 gives 0x38, 0x03 and six times 0xff.
        bytes += static_cast<char>(byte ? byte : 255);
    }
    return ZvCryptUtils::base64Encode(bytes);
}

std::string SocialManager::printFacebookFriendList(const std::vector<std::string>& ids)
{
    // An empty list becomes "{}", which parseFacebookFriendList() reads back as empty.
    std::string text;
    for (const std::string& id : ids) text += (text.empty() ? "" : ",") + id;
    return '{' + text + '}';
}

std::vector<std::string> SocialManager::parseFacebookFriendList(std::string_view text)
{
    std::vector<std::string> ids;
    // Below 3 characters there is no room for an id between the braces. The braces themselves are
    // cut off unchecked.
    if (text.size() < 3) return ids;
    text = text.substr(1, text.size() - 2);
    while (!text.empty()) {
        const std::size_t comma = std::min(text.find(','), text.size());
        ids.emplace_back(text.substr(0, comma));
        // After the last id there is no comma to skip, hence the min(). "{1,,3}" gives an empty id
        // in the middle, while "{1,}" gives just "1".
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
    return ids;
}
