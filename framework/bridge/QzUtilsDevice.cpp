/*
 * Wraps questions about the device, dialogs, purchases, links, sharing and recording as numbered
 * actions of the Android side. Questions return a text at once, which is compared with "Y" or "1"
 * or converted; commands join their parameters, mostly with "|", in an order the other side
 * expects. Where the user has to answer, the callback is handed with a tag to
 * callaction_void_callback(), which keeps it until the answer arrives. Purchases pass a switch
 * first, and links pass a check of their beginning.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/core/Log.h"
#include "engine/data/UserDefaults.h"

#include <array>

// What the Android side knows of the device, and what it shows or does at a word.
namespace {

// Stays in the user defaults, so the answer also holds in later launches.
constexpr char NewAndroidSide[] = "IsNewOrvelAndroidNativeVersion";

std::string flag(bool on) { return on ? "1" : "0"; }

// Asked until there is an answer, which then stays.
const std::string& askOnce(std::string& known, int code)
{
    // An empty reply is not kept, so the next call asks again. The reference returned points to
    // the caller's static variable and stays valid.
    if (known.empty()) known = QzUtils::callaction_retstr(code);
    return known;
}

std::string titled(const std::string& title, const std::string& message) { return title + "|" + message; }

// Holds back new purchases and restores only; requests already waiting keep their callbacks.
bool purchasesDisabled = false;

} // namespace

const std::string& QzUtils::getDeviceType()
{
    static std::string type;
    return askOnce(type, 33);
}

bool QzUtils::isLowPerformanceDevice()
{
    // Decided at the first call and kept from then on. Every type that begins with "Android"
    // counts as low, but of the others only the exact "iPhone".
    static const bool low = getDeviceType() == "iPhone" || getDeviceType().starts_with("Android");
    return low;
}

bool QzUtils::isIosLowPerformanceDevice()
{
    static const bool low = getDeviceType() == "iPhone" || getDeviceType() == "iPad1";
    return low;
}

std::string QzUtils::getDeviceOSFullname() { return callaction_retstr(106); }
std::string QzUtils::getVireoBIStyleDeviceType() { return callaction_retstr(107); }
std::string QzUtils::getAppVersion() { return callaction_retstr(18); }
std::string QzUtils::getTimeZone() { return callaction_retstr(111); }

std::string QzUtils::getDeviceId()
{
    // All devices without an advertising identifier give the same one, made of zeros.
    const std::string id = callaction_retstr(105);
    // Finds no other character in "0000-0000", nor in an empty reply, and in both cases asks for
    // the substitute.
    return id.find_first_not_of("0-") == std::string::npos ? callaction_retstr(112) : id;
}

std::string QzUtils::getLocalizedString(const std::string& key) { return callaction_retstr(114, key); }
// A reply that does not begin with a number gives 0.
int64_t QzUtils::getSystemUptime() { return std::atoll(callaction_retstr(80).c_str()); }
bool QzUtils::isNetworkAvailable() { return callaction_retstr(64) == "Y"; }
bool QzUtils::isWifiNetworkAvailable() { return callaction_retstr(104) == "Y"; }

const std::string& QzUtils::getPlatformStoreName()
{
    static std::string name;
    return askOnce(name, 78);
}

const std::string& QzUtils::getOrvelChannel()
{
    static std::string channel;
    return askOnce(channel, 126);
}

bool QzUtils::backPressed() { return callaction_retstr(32).starts_with("1"); }

void QzUtils::setOrvelNativeAndroidVersion(int version)
{
    // Only a "Y" is recorded, and nothing here takes it back.
    if (callaction_retstr(136, std::to_string(version)) == "Y") UserDefaults::setInt(NewAndroidSide, 1);
}

bool QzUtils::isUseNewAndroidAdRule() { return UserDefaults::getInt(NewAndroidSide) == 1; }

// --- shops ---

void QzUtils::inAppPurchase(int tag, const std::string& productId, ActionCallback callback)
{
    // With purchases disabled the call is dropped silently and the callback never runs, so callers
    // that wait for it should ask isIapDisabled() first.
    if (!purchasesDisabled) callaction_void_callback(11, tag, productId, std::move(callback));
}

void QzUtils::inAppRestore(int tag, ActionCallback callback)
{
    if (!purchasesDisabled) callaction_void_callback(37, tag, {}, std::move(callback));
}

void QzUtils::setIapDisabled(bool disabled) { purchasesDisabled = disabled; }
bool QzUtils::isIapDisabled() { return purchasesDisabled; }

// --- dialogs and notifications ---

void QzUtils::showMessage(const std::string& message) { callaction_void_callback(7, -1, message, {}); }

// Title and message travel as one text: "T" and "M" become "T|M".
void QzUtils::showMessage(const std::string& title, const std::string& message) { showMessage(titled(title, message)); }

void QzUtils::showMessageYesNo(const std::string& message, int tag, ActionCallback callback)
{
    // A second question with the same tag replaces the callback of the first, so questions open at
    // the same time need different tags.
    callaction_void_callback(3, tag, message, std::move(callback));
}

void QzUtils::showMessageYesNo(const std::string& title, const std::string& message, int tag, ActionCallback callback)
{
    showMessageYesNo(titled(title, message), tag, std::move(callback));
}

void QzUtils::showMessage3Button(const std::string& message, int tag, ActionCallback callback)
{
    callaction_void_callback(27, tag, message, std::move(callback));
}

void QzUtils::showMessage3Button(const std::string& title, const std::string& message,
                                 const std::vector<std::string>& buttons, int tag, ActionCallback callback)
{
    // Button labels follow the message in their order: title "T", message "M" and buttons "A" and
    // "B" give "T|M|A|B".
    std::string text = titled(title, message);
    for (const std::string& button : buttons) text += "|" + button;
    showMessage3Button(text, tag, std::move(callback));
}

void QzUtils::showAwardDialog(const std::string& first, const std::string& second)
{
    callaction_void(29, first + "|" + second);
}

void QzUtils::showForParentDialog(const std::string& first, const std::string& second)
{
    callaction_void(63, first + "|" + second);
}

void QzUtils::showVerificationDialog(int number) { callaction_void(108, std::to_string(number)); }

void QzUtils::addLocalNotification(const std::string& text, double seconds, bool repeat, const std::string& key)
{
    // The seconds are written with six decimals: "Hi", 60, no repeat and key "k" give
    // "Hi|60.000000|0|k".
    callaction_void(50, text + "|" + std::to_string(seconds) + "|" + flag(repeat) + "|" + key);
}

void QzUtils::clearAllLocalNotifications() { callaction_void(49); }

// --- links and sharing ---

// Addresses come from replies and updates, too. Of other kinds some make the phone do more than show a page.
void QzUtils::openURL(const std::string& url, bool insideApplication)
{
    const auto isPage = [&url](const char* beginning) { return url.starts_with(beginning); };
    if (std::ranges::none_of(std::array{"https://", "http://", "market://"}, isPage))
        return Log::print(Log::Warning, "bridge", "no page: %s", url.c_str());
    // The ending is added only for pages shown inside the application; without it the address goes
    // out unchanged.
    callaction_void(1, insideApplication ? url + "|||1" : url);
}

void QzUtils::sendEMail(const std::string& first, const std::string& second, const std::string& third,
                        const std::string& fourth)
{
    callaction_void(2, first + "|" + second + "|" + third + "|" + fourth);
}

void QzUtils::sharePhoto(const std::string& picture, const std::string& message, const std::string& extra)
{
    // The last parameter goes out first, so the order here must not be adapted to that of the
    // parameters.
    callaction_void(8, extra + "|" + picture + "|" + message);
}

// --- camera, recording, video, vibration ---

void QzUtils::showARCamera(int tag, const std::string& text, const std::array<bool, 5>& flags, const std::string& extra,
                           ActionCallback callback)
{
    std::string parts = text;
    // Exactly five flags stand between text and extra, and that keeps the position of extra fixed.
    for (const bool on : flags) parts += "|" + flag(on);
    callaction_void_callback(30, tag, parts + "|" + extra, std::move(callback));
}

void QzUtils::selectPhotoFromDeviceAlbum(int tag, ActionCallback callback, bool on)
{
    // Uses the camera action with an empty text and five flags that are off. With on set,
    // "|0|0|0|0|0|OPEN_ALBUM,1" is sent.
    showARCamera(tag, {}, {}, "OPEN_ALBUM," + flag(on), std::move(callback));
}

void QzUtils::selectPhotoFromDeviceCamera(int tag, ActionCallback callback, bool on)
{
    showARCamera(tag, {}, {}, "OPEN_CAMERA," + flag(on), std::move(callback));
}

void QzUtils::talkingStartRecord(float a, float b, float c, bool on, float d, int tag, ActionCallback callback)
{
    // Joined with commas here, the flag in fourth place; 0.5 is written as "0.500000".
    const std::string text = std::to_string(a) + "," + std::to_string(b) + "," + std::to_string(c) + "," + flag(on) +
                             "," + std::to_string(d);
    callaction_void_callback(45, tag, text, std::move(callback));
}

void QzUtils::talkingStopRecord() { callaction_void(46); }

void QzUtils::talkingStartPlayLast(float rate, int tag, ActionCallback callback)
{
    callaction_void_callback(47, tag, std::to_string(rate), std::move(callback));
}

void QzUtils::talkingStopPlaying(bool on) { callaction_void(48, flag(on)); }

void QzUtils::playVideo(const std::string& file, const std::string& extra, const Rect& first, const Rect& second,
                        ActionCallback callback)
{
    std::string text = file + "|" + extra;
    // Each rectangle adds "|x,y,width,height" in runtime units, the first one before the second.
    for (const Rect& rect : {first, second})
        text += "|" + std::to_string(design2RuntimeX(rect.x, QzAlignment::Near)) + "," +
                std::to_string(design2RuntimeY(rect.y, QzAlignment::Near)) + "," +
                std::to_string(design2RuntimeW(rect.width)) + "," + std::to_string(design2RuntimeH(rect.height));
    // The tag is fixed, so a new video replaces the callback of the one before.
    callaction_void_callback(90, 0, text, std::move(callback));
}

void QzUtils::playVibrateEffect() { callaction_void(117); }
void QzUtils::playUIImpactFeedback(int strength) { callaction_void(133, std::to_string(strength)); }
