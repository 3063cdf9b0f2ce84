/*
 * Turns a map of parameters into an enciphered JSON envelope, posts it, and turns the HTTP answer
 * into one reply code with members. sendRequest lists the request in NetworkMsgQueue and sends it;
 * the answer goes through readReply and, for status 200, readBody. defaultHttpCallback then
 * chooses: an ended session or maintenance becomes an event, anything else goes to the caller
 * through the queue, and after that to onReply. The session number taken at sending decides
 * whether an answer is still looked at. Envelopes are written by printMap and printVariantValue,
 * which call each other for nested values.
 */
#include "Classes/game/util/net/NetworkHelper.h"

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/state/GameConfig.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "config/ConfigLanguageSetting.h"
#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/platform/Http.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/BodyCipher.h"

#include <cctype>
#include <cstdio>

using namespace engine;

std::string NetworkHelper::s_server;

namespace {

// 203 and 409 are passed on unchanged as reply codes, so logoutReason finds them whether they come
// as HTTP status or as "rt" in a body.
enum HttpStatus { Ok = 200, SessionTimeOut = 203, NotFound = 404, OtherDevice = 409, InsufficientStorage = 507 };
// The first two can only come from "rt" in a body; readBody sets the last itself. None of them
// counts for ReplyCode::isFailure, so defaultHttpCallback has to catch them before it asks
// tellFailure.
enum SessionCode { ForceUpgrade = 700, Maintenance = 999, Undecipherable = -1001 };

const BodyCipher& cipher()
{
    static const BodyCipher cipher(settings().bodyCipher);
    return cipher;
}

std::string join(const auto& elements, auto print)
{
    std::string text;
    for (const auto& element : elements) {
        // Empty text marks the first element, which gets no comma: 1, 2, 3 become "1,2,3".
        if (!text.empty()) text += ',';
        text += print(element);
    }
    return text;
}

// Keys are escaped here, but text values are not, so a value must be escaped before it enters the
// map.
std::string printMap(const ValueMap& map)
{
    return '{' +
           join(map,
                [](const auto& entry) {
                    return '"' + escapeJson(entry.first) + "\":" + NetworkHelper::printVariantValue(entry.second);
                }) +
           '}';
}

// The letter of the header line "Auth", or '\0' when there is none.
char cipherLetter(std::string_view headers)
{
    constexpr std::string_view Name = "auth:";
    while (!headers.empty()) {
        // The last line may lack its line feed: find then gives npos, and the minimum cuts it to
        // what is left. The minimum below keeps remove_prefix within the view in the same case.
        const std::size_t end = std::min(headers.find('\n'), headers.size());
        const std::string_view line = headers.substr(0, end);
        headers.remove_prefix(std::min(end + 1, headers.size()));

        const auto matches = [](char small, char given) {
            return small == std::tolower(static_cast<unsigned char>(given));
        };
        if (line.size() < Name.size() || !std::equal(Name.begin(), Name.end(), line.begin(), matches)) continue;
        const std::size_t letter = line.find_first_not_of(" \t", Name.size());
        // Lines are split at the line feed only, so a carriage return may still end them. "Auth:
        // T\r" gives 'T'; "Auth:\r" has the name but no value and gives 'N'.
        return letter == line.npos || line[letter] == '\r' ? 'N' : line[letter];
    }
    return '\0';
}

// A reply as far as it could be read.
struct Reply {
    int code = ReplyCode::Failed;
    std::unique_ptr<Json> root;
    // Points into root, so it is valid only as long as this Reply lives. Null when the body has no
    // "data".
    const Json* data = nullptr;
};

// Deciphers the body by the letter in its own headers, parses it and takes the code from "rt" in
// "data". A body that can't be deciphered is logged and ends as Undecipherable. Without the header
// line nothing is deciphered or logged, and an empty text goes to the parser.
Reply readBody(const HttpResponse& response)
{
    Reply reply;
    const char letter = cipherLetter(response.headers);
    const int type = BodyCipher::typeOf(letter);
    BodyCipher::Failure failure;
    const auto body = letter ? cipher().decipher(type, response.body, &failure) : std::string();
    if (!body) {
        // Its path, length and error say enough. The body itself may hold what is secret.
        NetworkHelper::sendErrorLog("CryptException[" + std::to_string(failure.category) + "]:" + failure.message,
                                    response.request->url() + ", " + std::to_string(response.body.size()) + " bytes");
        reply.code = Undecipherable;
        return reply;
    }
    reply.root = Json::parse(*body);
    reply.data = reply.root ? reply.root->find("data") : nullptr;
    if (reply.data && reply.data->kind() == Json::Kind::Object)
        reply.code = reply.data->getInt("rt", ReplyCode::Failed);
    // Failed still stands here when there is no root, no "data" object or no "rt". It becomes
    // Unreadable so that tellFailure can tell it from a bad HTTP status; an "rt" of -1 ends the
    // same way.
    if (reply.code == ReplyCode::Failed) reply.code = ReplyCode::Unreadable;
    return reply;
}

Reply readReply(const HttpResponse& response)
{
    switch (response.status) {
    case Ok:
        return readBody(response);
    case SessionTimeOut:
    case OtherDevice:
        return {.code = response.status};
    case -1:
        return {.code = ReplyCode::NoResponse};
    case NotFound:
        return {.code = ReplyCode::NoSuchPath};
    case InsufficientStorage:
        return {.code = ReplyCode::NotStored};
    default:
        // Any other status, 500 for instance, leaves the defaults: Failed and no members.
        return {};
    }
}

// Why the session is over, or nothing.
const char* logoutReason(int code)
{
    switch (code) {
    case SessionTimeOut:
        return "Login Session TimeOut";
    case OtherDevice:
        return "Other Device Login";
    case ForceUpgrade:
        return "Force Upgrade";
    case Undecipherable:
        return "Decrypt Exception";
    default:
        return nullptr;
    }
}

// Joins message and address with "|||" for the event's single text: "Back soon" and "u" give "Back
// soon|||u". Without an address the message stands alone.
std::string maintenanceText(const Json& data)
{
    const std::string url = data.getText("url");
    return data.getText("smsg") + (url.empty() ? "" : "|||" + url);
}

} // namespace

// --- who is asking ---

int NetworkHelper::getAppUserCode() { return GameManager::getInstance()->playerData.userCode; }

std::string NetworkHelper::getToken()
{
    std::string token;
    DataManager::getInstance()->getFormalToken(token);
    return token;
}

std::string NetworkHelper::getAppUserPassword()
{
    std::string password;
    DataManager::getInstance()->getFormalAppPassword(password);
    return password;
}

std::string NetworkHelper::getLanguageCode()
{
    enum Language { Chinese = 1, French = 2, Spanish = 5, Russian = 7, Arabic = 12 };
    // The codes don't follow the order of the language numbers: 5 gives "600", 7 gives "400". A
    // language not listed gets "100". The envelope writes the code without quotes, so it must stay
    // a number.
    switch (ConfigLanguageSetting::instance()->getCurLanguage()) {
    case Chinese:
        return "200";
    case French:
        return "300";
    case Russian:
        return "400";
    case Arabic:
        return "500";
    case Spanish:
        return "600";
    default:
        return "100";
    }
}

std::string NetworkHelper::getApplicationId() { return settings().application.id; }

std::string NetworkHelper::getApplicationVersionNumber()
{
    return settings().application.version + '_' + VersionManager::getInstance()->resVersion;
}

std::string NetworkHelper::getPlatformName() { return SDKManager::getChannel() == "AMAZON" ? "A" : "G"; }

std::string NetworkHelper::getMac()
{
    constexpr int HardwareAddress = 66;
    return QzUtils::callaction_retstr(HardwareAddress);
}

std::string NetworkHelper::getIFA() { return SDKManager::getIFA(); }

std::string NetworkHelper::getTimeInMilliSecond() { return std::to_string(Clock::milliseconds()); }

std::string NetworkHelper::getTimeInSecond() { return std::to_string(Clock::seconds()); }

// --- where ---

std::string NetworkHelper::getServer()
{
    return s_server.empty() ? GameConfig::getInstance()->getServerUrl() : s_server;
}

std::string NetworkHelper::getUpgradeServer() { return settings().addresses.upgradeServer; }

// --- how it is written ---

std::string NetworkHelper::printVariantValue(const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::Int:
        return std::to_string(value.asInt());
    case Value::Kind::Float: {
        char text[64];
        // Always two decimals: 1.5 is written as 1.50.
        std::snprintf(text, sizeof text, "%.2f", value.asFloat());
        return text;
    }
    case Value::Kind::Double:
        // The fraction is cut off, not rounded: 2.9 is written as 2. This lets networkNumber carry
        // long ids in a double and still have them written as whole numbers.
        return std::to_string(static_cast<int64_t>(value.asDouble()));
    case Value::Kind::Text:
        return '"' + value.asText() + '"';
    case Value::Kind::List:
        return '[' + join(value.list(), printVariantValue) + ']';
    case Value::Kind::Map:
        return printMap(value.map());
    default:
        Log::write(Log::Error, "network", "a request holds a value that can't be sent");
        return {};
    }
}

Value NetworkHelper::networkNumber(const std::string& id)
{
    // A double holds whole numbers exactly only up to 2^53, so 9007199254740993 becomes
    // 9007199254740992. Text that doesn't start with a number gives 0.
    return static_cast<double>(std::strtoll(id.c_str(), nullptr, 10));
}

std::string NetworkHelper::generateRequestData(const ValueMap& parameters, int cipher, bool addToken,
                                               bool zeroTimestamp)
{
    std::string text = "{\"data\":" + printMap(parameters);
    // Names the cipher wanted for the answer. A number outside the range leaves the member out,
    // and BodyCipher::letter is not asked.
    if (cipher >= BodyCipher::Plain && cipher <= BodyCipher::Aes)
        text += std::string(",\"response-auth\":\"") + BodyCipher::letter(cipher) + '"';
    text += ",\"lang\":" + getLanguageCode();
    text += ",\"channel\":\"" + SDKManager::getChannel() + '"';
    // The token goes in without quotes, as it is stored. An empty one is left out altogether,
    // since a bare "token": would break the JSON.
    if (const std::string token = addToken ? getToken() : ""; !token.empty()) text += ",\"token\":" + token;
    text += ",\"tm\":" + (zeroTimestamp ? "0" : getTimeInMilliSecond()) + '}';
    return text;
}

std::vector<std::string> NetworkHelper::generateHeaders(int cipher)
{
    // Every cipher but Plain and TripleDes is announced as 'T', Aes included.
    const char letter =
        cipher == BodyCipher::Plain || cipher == BodyCipher::TripleDes ? BodyCipher::letter(cipher) : 'T';
    return {"AID:" + getApplicationId(),
            "PF:" + getPlatformName(),
            "AVS:" + getApplicationVersionNumber(),
            "RVS:3",
            std::string("Auth:") + letter,
            "TF:1",
            "Connection:close"};
}

// Goes past sendRequest: the request is not listed in the queue and has no callback. Its answer
// therefore never reaches readBody, and a log that is answered unreadably can't cause another log.
void NetworkHelper::sendErrorLog(const std::string& name, const std::string& message)
{
    const ValueMap parameters{
        {"code", getAppUserCode()}, {"name", escapeJson(name)}, {"msg", escapeJson('"' + message + '"')},
        {"udid", getUDID()},        {"mac", getMac()},          {"ifa", getIFA()}};
    auto* request = create<HttpRequest>(getApiUrl(getServer(), "/writeclog"),
                                        generateRequestData(parameters, BodyCipher::Aes, false, true), nullptr);
    request->setHeaders(generateHeaders(BodyCipher::Aes));
    Http::get().send(request);
}

void NetworkHelper::showErrorMessageOnScreen(const std::string& textId)
{
    Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById(textId));
}

// Success, server codes and NoResponse pass unchanged and without a tip. The other failures become
// Failed: NotStored (-1005) on a request that isn't auto shows "400005" and returns -1.
int NetworkHelper::tellFailure(int code, bool isAuto)
{
    if (!ReplyCode::isFailure(code) || code == ReplyCode::NoResponse) return code;
    if (code == ReplyCode::Unreadable) showErrorMessageOnScreen("400004");
    if (!isAuto) showErrorMessageOnScreen(code == ReplyCode::NotStored ? "400005" : "400001");
    return ReplyCode::Failed;
}

void NetworkHelper::sendRequest(const std::string& url, const std::string& envelope, ReplyCallback reply,
                                const Delivery& delivery)
{
    auto onResponse = [this, reply = std::move(reply), delivery,
                       session = NetworkMsgQueue::session()](const HttpResponse& response) {
        // What is booked before the game has seen the new day would be forgotten with the old one.
        ScheduleManager::getInstance()->turnDay();
        if (session != NetworkMsgQueue::session()) return;
        if (delivery.covered) Events::get().dispatch("EVENT_HIDE_COVERLAYER");
        defaultHttpCallback(response, reply, delivery);
    };
    if (delivery.covered) Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    auto* request = create<HttpRequest>(url, cipher().encipher(BodyCipher::Aes, envelope), std::move(onResponse));
    request->setHeaders(generateHeaders(BodyCipher::Aes));
    request->setPatience(delivery.patience);
    // Listed before it is sent, because executeResponse drops the answer to an unlisted request.
    // The flag keeps the entry when clearQueue runs as the scene is left.
    NetworkMsgQueue::pushRequest(request, delivery.isAuto || delivery.outlivesScene);
    if (delivery.isAuto)
        Http::get().sendImmediately(request);
    else
        Http::get().send(request);
}

void NetworkHelper::defaultHttpCallback(const HttpResponse& response, const ReplyCallback& reply,
                                        const Delivery& delivery)
{
    const Reply read = readReply(response);
    if (const char* reason = logoutReason(read.code)) {
        // The null callback only strikes the request off; the caller hears nothing, and the event
        // takes its place.
        NetworkMsgQueue::executeResponse(response.request, nullptr, read.code, nullptr);
        return Events::get().dispatch("zvServerLogout", std::string(reason));
    }
    if (read.code == Maintenance) {
        NetworkMsgQueue::executeResponse(response.request, nullptr, read.code, nullptr);
        // data can't be null here: this code comes from no HTTP status, only from "rt" inside
        // "data".
        return Events::get().dispatch("zvServerMaintenance", maintenanceText(*read.data));
    }
    // With failsUntold the caller gets the exact kind of failure, such as Unreadable, instead of
    // Failed.
    const int code = delivery.failsUntold ? read.code : tellFailure(read.code, delivery.isAuto);
    const Json* data = ReplyCode::isFailure(code) ? nullptr : read.data;
    NetworkMsgQueue::executeResponse(response.request, reply, code, data);
    // Runs even if the request was no longer listed. read still owns the JSON, so data outlives
    // the callback. Non-zero server codes that are no failure get here too.
    if (data) onReply(*data);
}
