/*
 * Sends login and logout to the Android side as numbered actions and takes the results back
 * through channelCppCallback. native_callback() keeps the user's data and then dispatches the
 * event for the listeners. The rest prepares what the support page is told: the player's id,
 * openly and worked into the product's identifier, and the device's identifier.
 */
#include "Classes/game/util/phone/SDKManager.h"

#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Settings.h"
#include "engine/core/Director.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/platform/JavaCalls.h"
#include "framework/bridge/QzUtils.h"

#include <jni.h>

namespace {

enum Code { Login = 10004, LoggedIn = 10005, LoginFailed = 10006, Logout = 10010, LoggedOut = 10011 };

// Where an identifier has room for the player's id.
constexpr std::size_t HiddenFrom = 10;

SDKManager* instance = nullptr;

} // namespace

extern "C" JNIEXPORT void JNICALL Java_com_orvel_utils_gx_ChannelHelper_channelCppCallback(JNIEnv* env, jclass, jint,
                                                                                           jstring text, jint code)
{
    // The jstring is valid only during this call, so its text is taken out before the lambda is
    // handed on. The instance is looked up when the lambda runs, as it may have been replaced by
    // then.
    Director::get().callFromPlatform(
        [text = JavaCalls::textFrom(env, text), code] { SDKManager::getInstance()->native_callback(code, text); });
}

SDKManager* SDKManager::getInstance()
{
    if (!instance) instance = new SDKManager;
    return instance;
}

void SDKManager::destoryInstance() { delete std::exchange(instance, nullptr); }

void SDKManager::SDKLogin() { QzUtils::callaction_void(Login); }
void SDKManager::SDKLogout() { QzUtils::callaction_void(Logout); }

bool SDKManager::native_callback(int code, const std::string& text)
{
    switch (code) {
    case LoggedIn:
        // The fields are filled before the event, so that listeners can read them. Text that isn't
        // JSON empties all three, and nothing of an earlier login stays.
        if (const std::unique_ptr<Json> user = Json::parse(text)) {
            userId_ = user->getText("userId");
            userName_ = user->getText("userName");
            loginToken_ = user->getText("loginToken");
        } else {
            userId_ = userName_ = loginToken_ = {};
        }
        Log::write(Log::Debug, "SDKManager", "logged in");
        Events::get().dispatch("EVENT_LOGIN_SUCCESS");
        return true;
    case LoginFailed:
        Log::write(Log::Debug, "SDKManager", "login failed");
        Events::get().dispatch("EVENT_LOGIN_FAILED");
        return true;
    case LoggedOut:
        Log::write(Log::Debug, "SDKManager", "logged out");
        Events::get().dispatch("EVENT_LOGOUT_SUCCESS");
        return true;
    default:
        return false;
    }
}

const std::string& SDKManager::getChannel() { return QzUtils::getOrvelChannel(); }

std::string SDKManager::getIFA()
{
    std::string id = QzUtils::getDeviceId();
    std::erase(id, '-');
    return id;
}

std::string SDKManager::encryptGameSha(const std::string& playerId, std::string identifier)
{
    const std::size_t digits = playerId.size();
    // Without a real player, or without room for all digits from position 10 on, the identifier
    // stays as it is: an id of 5 digits needs at least 15 characters.
    if (playerId.empty() || playerId == "0" || identifier.size() < HiddenFrom + digits) return identifier;
    const std::string room = identifier.substr(HiddenFrom, digits);
    if (!TextHelper::isHexStr(room)) return identifier;
    // For player 255 and the room "0a1", 0xff ^ 0x0a1 is 0x05e. A number of n decimal digits is
    // below 16 to the power of n, so the result fits the n places it replaces. The same XOR with
    // the original digits gives the id back.
    const int64_t hidden = std::atoll(playerId.c_str()) ^ TextHelper::hexStrToDec(room);
    return identifier.replace(HiddenFrom, digits, TextHelper::decToHexStr(hidden, static_cast<int>(digits)));
}

void SDKManager::openContactUsURL()
{
    int player = GameQuestions::get().playerId();
    // If the id is still 0 after this, encryptGameSha() returns the product's identifier
    // unchanged.
    if (player < 1) DataManager::getInstance()->getFormalAppCode(player);
    const std::string id = std::to_string(player);
    const Settings::Application& application = settings().application;
    QzUtils::openURL(settings().addresses.support + "/#/submit?player_id=" + id +
                         "&game_group_sha1=" + application.productFamilyId +
                         "&game_sha1=" + encryptGameSha(id, application.productId) + "&device_id=" + getIFA(),
                     true);
}
