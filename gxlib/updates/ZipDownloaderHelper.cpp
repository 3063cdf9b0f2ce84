/*
 * Hands package downloads to the phone's service as numbered actions and turns its answers into
 * callbacks. An answer enters through the JNI function, is passed on by the Director and is read
 * as JSON in native_callback, which calls the callback that fits. A failure goes on to the game
 * server after its callback has run.
 */
#include "gxlib/updates/ZipDownloaderHelper.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "config/ConfigTable.h"
#include "config/Settings.h"
#include "engine/core/Director.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/platform/JavaCalls.h"
#include "framework/bridge/QzUtils.h"

#include <jni.h>

using namespace engine;

namespace {

constexpr char Tag[] = "ZipDownload";

// These numbers go out to the platform, those of Result come back from it.
enum Action { Fetch = 4000, Pause = 4005 };
enum Result { Fetched = 4001, Progress = 4002, Failed = 4003 };

// A copy is called, since a receiver may clear its callbacks meanwhile.
template <class Callback>
void tell(Callback callback, const auto&... values)
{
    if (callback) callback(values...);
}

// The lengths come as text, and one without digits counts as 0.
double bytesIn(const Json& data, const char* name)
{
    return static_cast<double>(std::strtoll(data.getText(name).c_str(), nullptr, 10));
}

} // namespace

// Java finds this function by its name, which must match the package, class and method there. The
// text is converted before the call is handed on, because `env` and the string are good only on
// this thread and until this function returns.
extern "C" JNIEXPORT void JNICALL Java_com_orvel_utils_gx_DownloadHelper_downloadCallback(JNIEnv* env, jclass, jint,
                                                                                          jstring text, jint code)
{
    Director::get().callFromPlatform(
        [text = JavaCalls::textFrom(env, text), code] { ZipDownloaderHelper::native_callback(code, text); });
}

void ZipDownloaderHelper::DownloadZip(const std::string& url, const std::string& md5)
{
    QzUtils::callaction_void(Fetch, url + ',' + md5 + ',' + settings().addresses.failureReports);
}

void ZipDownloaderHelper::pauseDownload() { QzUtils::callaction_void(Pause); }

// This doesn't stop a download. Later results find no callback and are dropped, though a failure
// is still reported.
void ZipDownloaderHelper::clearData()
{
    receiver = nullptr;
    successCallback = nullptr;
    progressCallback = nullptr;
    errorCallback = nullptr;
}

void ZipDownloaderHelper::native_callback(int actionType, const std::string& param)
{
    const auto result = Json::parse(param);
    if (!result) return;
    const ZipDownloaderHelper* self = getInstance();
    if (actionType == Fetched) tell(self->successCallback, result->getText("data"));
    // Progress without "data" is passed over, as there are no lengths to tell.
    if (const Json* data = result->find("data"); data && actionType == Progress)
        tell(self->progressCallback, bytesIn(*data, "totalLength"), bytesIn(*data, "currentLength"));
    if (actionType != Failed) return;

    // An answer that names no code counts as a lost connection.
    const int code = result->getInt("code", NoConnection);
    const std::string message = result->getText("message");
    Log::print(Log::Warning, Tag, "error %d: %s", code, message.c_str());
    tell(self->errorCallback, code, message);
    sendErrorMessage(code, message);
}

void ZipDownloaderHelper::sendErrorMessage(int code, const std::string& message)
{
    constexpr bool isAuto = true; // its failure is nothing that the player needs to hear of
    NetworkDataHelper::sendMessage(
        "/downloadfailedinfo",
        ValueMap{{"error_code", code},
                 {"msg", escapeJson(message)},
                 {"ifa", escapeJson(QzUtils::getDeviceId())},
                 {"clt_vsn", leadingInt(BrightmereHelper::s_confVersion)}},
        [](int reply, const Json*) { Log::print(Log::Debug, Tag, "the report was answered with %d", reply); },
        {.addUserCode = true, .zeroTimestamp = true, .addToken = true, .addTransactionId = true}, isAuto);
}
