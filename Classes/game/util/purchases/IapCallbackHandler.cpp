/*
 * Sends purchase actions to the platform's store and turns its results into purchases. Outgoing
 * text leaves through iap_call_action_void, where a Buy also gets the player's encrypted code.
 * Incoming results enter through the JNI functions made by the macro, change threads in
 * onStoreResult, and are split and counted in iap_android_callback before IapManager gets them.
 */
#include "Classes/game/util/purchases/IapCallbackHandler.h"

#include "Classes/common/Common.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "config/Settings.h"
#include "engine/core/Director.h"
#include "engine/core/Log.h"
#include "engine/platform/JavaCalls.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvCryptUtils.h"

#include <jni.h>

using namespace engine;

namespace {

constexpr std::string_view Separator = "|||";

void onStoreResult(JNIEnv* env, jstring text, jint code)
{
    // The text is copied on the calling thread: a JNIEnv belongs to its thread, and the jstring is
    // a local reference that ends with the native call.
    Director::get().callFromPlatform(
        [text = JavaCalls::textFrom(env, text), code] { IapCallbackHandler::iap_android_callback(code, text); });
}

} // namespace

#define STORE_ENTRY(name)                                                                                              \
    extern "C" JNIEXPORT void JNICALL name(JNIEnv* env, jclass, jint, jstring text, jint code)                         \
    {                                                                                                                  \
        onStoreResult(env, text, code);                                                                                \
    }
STORE_ENTRY(Java_com_orvel_utils_gx_GXUtilsGoogle_iapCppCallback)
STORE_ENTRY(Java_com_orvel_utils_gx_GXUtilsAmazon_iapCppCallback)
STORE_ENTRY(Java_com_orvel_utils_gx_GXUtilsNowGG_iapCppCallback)
#undef STORE_ENTRY

void IapCallbackHandler::iap_call_action_void(Action action, const std::string& text)
{
    if (action == Buy)
        QzUtils::callaction_void(action, text + std::string(Separator) + hashUserCode(NetworkHelper::getAppUserCode()));
    else
        QzUtils::callaction_void(action, action == FetchPrices ? Common::getLocalIapIdList() : text);
}

// Receipts are as good as money: nothing of a result goes to the log.
bool IapCallbackHandler::iap_android_callback(int code, const std::string& text)
{
    if (code != Buy) return false;
    const std::vector<std::string> fields = splitIapParams(text);
    const bool isShort = SDKManager::getChannel() == "AMAZON";
    // Four fields carry the flag at index 3. Six carry it at index 5, and index 4 isn't read.
    const std::size_t needed = isShort ? 4 : 6;
    if (fields.size() != needed)
        Log::print(Log::Error, "Purchases", "a result of the store has %zu fields instead of %zu", fields.size(),
                   needed);
    // Too few fields end here after the log entry; extra ones don't stop the purchase.
    if (fields.size() >= needed)
        IapManager::getInstance()->onInAppPurchaseSuccess(
            {fields[0], fields[1], fields[2], isShort ? "" : fields[3], fields[needed - 1] == "1"});
    return true;
}

std::string IapCallbackHandler::hashUserCode(int userCode)
{
    // Encrypted rather than hashed, so the key's holder can read the code back. Base64 has no '|',
    // so the separator can't turn up inside it.
    const auto& keys = settings().keys;
    return ZvCryptUtils::base64Encode(
        ZvCryptUtils::AESEncode(keys.purchaseTagKey, keys.purchaseTagVector, std::to_string(userCode)));
}

std::vector<std::string> IapCallbackHandler::splitIapParams(const std::string& text)
{
    std::vector<std::string> fields;
    std::size_t start = 0;
    // "a|||b|||" gives "a", "b" and "": the rest after the last separator is added below the loop,
    // so even an empty text yields one field.
    for (std::size_t end; (end = text.find(Separator, start)) != std::string::npos; start = end + Separator.size())
        fields.push_back(text.substr(start, end - start));
    fields.push_back(text.substr(start));
    return fields;
}
