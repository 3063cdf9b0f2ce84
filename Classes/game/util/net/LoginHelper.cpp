/*
 * Builds the login and account requests as maps of parameters and sends them encrypted through one
 * private function, send(). Small helpers wrap each other around a map to add the player's code,
 * the stored pre-login token or the device's ids. That token is read from DataManager while the
 * map is built, so it has to be stored there before a request that uses withPreToken(). Requests
 * sent WithToken are repeated after a failure, the others are tried once; either way the caller's
 * callback hears of the last outcome only.
 */
#include "Classes/game/util/net/LoginHelper.h"

#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameConfig.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Json.h"
#include "framework/crypto/BodyCipher.h"

#include <cstdlib>

using namespace engine;

namespace {

// DataManager hands the token out through the argument. If it leaves that untouched, 0 goes to the
// server as "atoken".
int preToken()
{
    int token = 0;
    DataManager::getInstance()->getFormalPreToken(token);
    return token;
}

// Callers pass both texts raw. They are escaped here, and escaping them earlier would do it twice.
ValueMap makerAccount(const std::string& account, const std::string& password)
{
    return {{"vq", escapeJson(account)}, {"pw", escapeJson(password)}};
}

// Works on its own copy of the map, so calls can be nested. emplace() keeps a "code" that is there
// already.
ValueMap withPlayer(ValueMap parameters)
{
    parameters.emplace("code", NetworkHelper::getAppUserCode());
    return parameters;
}

ValueMap withPreToken(ValueMap parameters)
{
    parameters.emplace("atoken", preToken());
    return parameters;
}

} // namespace

LoginHelper* LoginHelper::getInstance()
{
    static LoginHelper instance;
    return &instance;
}

// Each try builds its envelope anew from the same parameters. A failed try that may be repeated
// calls send() again with `repeats` one higher, and `reply` runs only when no repeat is due.
void LoginHelper::send(const Text& path, ValueMap parameters, ReplyCallback reply, Token token, const Text& server,
                       int repeats)
{
    // What changes her account may have worked although no answer came. The server knows the same change again. Without
    // a pause all repeats would fall into the second that a phone takes to find another network.
    constexpr int MostRepeats = 2;
    constexpr float Pause = 2;
    // With MostRepeats 2, `repeats` runs 0, 1, 2: the first two tries may be followed by another,
    // the third reports its failure. So a request goes out three times at most, and one
    // WithoutToken once.
    const bool isRepeatable = token == WithToken && repeats < MostRepeats;
    const std::string envelope = generateRequestData(parameters, BodyCipher::Aes, token == WithToken, false);
    // Captures copies, because the callback runs after this call has returned and its references
    // are gone.
    const auto onReply = [=](int code, const Json* data) {
        if (isRepeatable && ReplyCode::isFailure(code))
            return Scheduler::get().runLater(Pause, [=, session = NetworkMsgQueue::session()] {
                // The session is noted when the failure arrives and compared after the pause. If
                // it has changed by then, nothing is sent and `reply` doesn't run either, so the
                // old player's request can't go out in a new session. The server is handed on too,
                // so that a repeat goes where the first try went.
                if (session == NetworkMsgQueue::session()) send(path, parameters, reply, token, server, repeats + 1);
            });
        // The callback may be empty. Callers never see NoResponse, so they have one code less to
        // handle.
        if (reply) reply(code == ReplyCode::NoResponse ? ReplyCode::Failed : code, data);
    };
    // failsUntold is set for just those tries whose failure leads to a repeat; the last one goes
    // without it. The first try has patience 0, the repeats have ShortPatience.
    getInstance()->sendRequest(getApiUrl(server, path), envelope, onReply,
                               {.failsUntold = isRepeatable, .patience = repeats > 0 ? ShortPatience : 0});
}

// insert() leaves entries alone that the map has already, so a caller's own "udid", "mac" or "ifa"
// would win.
ValueMap LoginHelper::appendDeviceInfo(ValueMap parameters)
{
    parameters.insert({{"udid", getUDID()}, {"mac", getMac()}, {"ifa", getIFA()}});
    return parameters;
}

// --- before a login ---

void LoginHelper::getSeverUrlReq(ReplyCallback reply)
{
    send("/getaddr", {{"version", getApplicationVersionNumber()}}, std::move(reply), WithoutToken,
         GameConfig::getInstance()->getServerUrl());
}

void LoginHelper::checkVersion(ReplyCallback reply)
{
    send("/checkversion", {{"channel", SDKManager::getChannel()}}, std::move(reply));
}

void LoginHelper::getUpgradeInfo(const Text& server, ReplyCallback reply)
{
    // Two servers are involved: `server` is only a parameter of the question, while the request
    // itself goes to getUpgradeServer().
    send("/getupginfo", {{"server", escapeJson(server)}, {"channel", SDKManager::getChannel()}, {"jump", "0"}},
         std::move(reply), WithoutToken, getUpgradeServer());
}

void LoginHelper::checkAccount(const Text& deviceId, ReplyCallback reply)
{
    send("/reslogin", {{"deviceid", escapeJson(deviceId)}}, std::move(reply));
}

void LoginHelper::getPreToken(ReplyCallback reply, PreTokenKind kind, const Text& account)
{
    // The kind goes out as its number, Maker as 3 for example, so the values of PreTokenKind are
    // part of the protocol and must not be renumbered. In loginSDKUser() "platform" is the channel
    // instead.
    send("/getatoken", appendDeviceInfo({{"platform", static_cast<int>(kind)}, {"account", escapeJson(account)}}),
         std::move(reply));
}

// --- registering and logging in ---

void LoginHelper::registerAppUser(ReplyCallback reply)
{
    // Names no account: the pre-login token and the device's ids are all that is sent.
    send("/aregist", appendDeviceInfo(withPreToken({})), std::move(reply));
}

void LoginHelper::loginAppUser(ReplyCallback reply)
{
    int code = 0;
    DataManager::getInstance()->getFormalAppCode(code);
    // Set before the request goes out, so the game's state holds this code even while the login is
    // under way or after it has failed.
    GameManager::getInstance()->playerData.userCode = code;
    send("/alogin", appendDeviceInfo(withPreToken({{"code", code}, {"pw", escapeJson(getAppUserPassword())}})),
         std::move(reply));
}

void LoginHelper::registerOrvelUser(const Text& account, const Text& password, ReplyCallback reply)
{
    send("/uregist", appendDeviceInfo(withPreToken(makerAccount(account, password))), std::move(reply));
}

void LoginHelper::loginOrvelUser(const Text& account, const Text& password, ReplyCallback reply)
{
    send("/ulogin", appendDeviceInfo(withPreToken(makerAccount(account, password))), std::move(reply));
}

void LoginHelper::loginAppleUser(const Text& appleId, const Text& appleToken, ReplyCallback reply)
{
    send("/ioslogin",
         appendDeviceInfo(withPreToken({{"ios_id", escapeJson(appleId)}, {"ios_token", escapeJson(appleToken)}})),
         std::move(reply));
}

void LoginHelper::loginFacebookUser(const Text& networkId, const Text& name, const std::vector<Text>& friendIds,
                                    ReplyCallback reply)
{
    // The friends go out twice, as a hash over the ids as given and as a list of numbers in the
    // same order. Without friends the list is empty but still there.
    ValueList friends;
    for (const Text& id : friendIds) friends.push_back(networkNumber(id));
    send("/fblogin",
         appendDeviceInfo(withPreToken({{"fb", networkNumber(networkId)},
                                        {"fbname", escapeJson(name)},
                                        {"fccode", SocialManager::hashFriendList(friendIds)},
                                        {"ffbids", friends}})),
         std::move(reply));
}

void LoginHelper::loginSDKUser(const Text& userId, const Text& loginToken, ReplyCallback reply)
{
    send("/nlogin",
         appendDeviceInfo(withPreToken({{"ntoken", escapeJson(loginToken)},
                                        {"clientId", escapeJson(userId)},
                                        {"platform", SDKManager::getChannel()}})),
         std::move(reply));
}

// --- accounts of the player who is logged in ---

void LoginHelper::validateOrvelAccount(const Text& account, ReplyCallback reply)
{
    // Sends no "code", unlike the other requests of this group. It has the token, so it is
    // repeated after a failure like them.
    send("/checkvq", {{"vq", escapeJson(account)}}, std::move(reply), WithToken);
}

void LoginHelper::bindOrvelAccount(const Text& account, const Text& password, ReplyCallback reply)
{
    send("/bindvq", withPlayer(makerAccount(account, password)), std::move(reply), WithToken);
}

void LoginHelper::changeOrvelAccount(const Text& account, const Text& password, ReplyCallback reply)
{
    send("/changevq", withPlayer(makerAccount(account, password)), std::move(reply), WithToken);
}

void LoginHelper::createAndBindOrvelAccount(const Text& account, const Text& password, ReplyCallback reply)
{
    // Adds the device's ids to what bindOrvelAccount() sends, as the registration does.
    send("/createbindvq", appendDeviceInfo(withPlayer(makerAccount(account, password))), std::move(reply), WithToken);
}

void LoginHelper::createAndChangeOrvelAccount(const Text& account, const Text& password, ReplyCallback reply)
{
    send("/createchangevq", appendDeviceInfo(withPlayer(makerAccount(account, password))), std::move(reply), WithToken);
}

void LoginHelper::updatePassword(const Text& account, const Text& oldPassword, const Text& newPassword,
                                 ReplyCallback reply)
{
    // The old password travels with the new one in a single request. A repeat after a lost answer
    // therefore still names the old one.
    send("/changevqpw",
         appendDeviceInfo(withPlayer(
             {{"vq", escapeJson(account)}, {"oldpw", escapeJson(oldPassword)}, {"newpw", escapeJson(newPassword)}})),
         std::move(reply), WithToken);
}

void LoginHelper::bindFacebookAccount(const Text& networkId, const Text& name, ReplyCallback reply)
{
    // No friends are passed here, so "fccode" is the hash of an empty list and "ffbids" is left
    // out, unlike in loginFacebookUser().
    send("/bindfb",
         withPlayer({{"fb", networkNumber(networkId)},
                     {"fbname", escapeJson(name)},
                     {"fccode", SocialManager::hashFriendList({})}}),
         std::move(reply), WithToken);
}

void LoginHelper::unbindFacebookAccount(const Text& networkId, ReplyCallback reply)
{
    send("/unbindfb", withPlayer({{"fb", networkNumber(networkId)}}), std::move(reply), WithToken);
}
