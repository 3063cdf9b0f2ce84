/*
 * Carries calls between the game and the Java class in both directions. Outgoing actions are a
 * number and a text; those that expect an answer first leave a callback in launch.requests.
 * Incoming messages enter through cppcallback, are handed to the director and reach
 * handleCallback(), which does what the engine itself must do and then either raises an event from
 * the notices table or looks for a waiting callback. What lies between start() and stop() is kept
 * in launch, including pending permissions and the click times behind canClick().
 */
#include "framework/bridge/QzUtils.h"

#include "engine/core/Director.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/data/UserDefaults.h"
#include "engine/graphics/Texture.h"
#include "engine/platform/JavaCalls.h"

#include <jni.h>

namespace {

// The names of the exported functions below spell out the same package and class, so both have to
// change together.
constexpr char JavaClass[] = "qz/utils/QzUtils";
// In seconds, between a message and its event.
constexpr float EventDelay = 0.1f;
// Compared with the value of a message, not with its code.
constexpr int LowMemory = 15;

// User defaults: whether no launch, or not more than one, has reached start() yet.
constexpr char InstallRun[] = "isFirstRunAfterInstall2";
constexpr char FirstLaunch[] = "isFirstRunAfterInstall";

// Code and tag together occur once in the list, because a new request replaces an older one with
// the same pair. The callback may be empty.
struct Request {
    int code, tag;
    QzUtils::ActionCallback callback;
};

// What is remembered from start() to stop().
struct Launch {
    bool started = false;
    std::vector<Request> requests;             // the newest last
    std::vector<std::string> permissionsAsked; // the oldest first; their answers come in the same order
    // In milliseconds, for each key the last click that was accepted or counted.
    std::map<std::string, int64_t> lastClicks;
} launch;

// These numbers are an agreement with the Java side. Purchase and Restore are also written as
// plain 11 and 37 where the purchases are started, and both places must match for isAboutMoney()
// to work.
enum Code {
    Purchase = 11,
    Restore = 37,
    UnfinishedPurchases = 137,
    HasPermission = 6000,
    RequestPermission = 6001,

    // From the Android side
    Exit = 16,
    VideoRewarded = 53,
    VideoStarted = 54,
    VideoClosed = 55,
    NamedEvent = 56,
    SoundOn1 = 76,
    SoundOff = 94,
    SoundOn2 = 95,
    InterstitialStarted = 119,
    InterstitialClosed = 120,
    PermissionAnswered = 6002,
};

// What else the Android side tells becomes an event with an int, a text or nothing.
struct Notice {
    // Looked up by code, and the first match wins, so each code should stand in the table once.
    int code;
    const char* event;
    enum { Nothing, Number, Text, FixedText } carries;
    const char* fixedText = "";
};
// Delayed functions keep pointers into this table, which is possible because it lives as long as
// the program.
constexpr Notice notices[] = {
    {VideoRewarded, "zvGetFreeRewardNotif", Notice::Number},
    {VideoClosed, "zvGetFreeClosedNotif", Notice::Text},
    {68, "zvMoreGameEvent", Notice::FixedText, "show"},
    {69, "zvMoreGameEvent", Notice::FixedText, "close"},
    {70, "zvMoreGameEvent", Notice::FixedText, "selected"},
    {91, "zvOfferwallNotifi", Notice::Number},
    {109, "_zvGiftCodeNotifi", Notice::Nothing},
    {InterstitialClosed, "zvInterstitialClosedNotif", Notice::Text},
    {121, "zvInterstitialFailNotif", Notice::Text},
    {122, "zvAdsClick", Notice::Text},
    {127, "zvSubscription", Notice::Text},
    {129, "zvInAppPurchaseFail", Notice::Text},
    {141, "zvFeedListShowNotif", Notice::Text},
    {142, "zvFeedListHideNotif", Notice::Text},
    {PermissionAnswered, "zvAndroidPermissionNotif", Notice::Text},
};

void raise(const Notice& notice, int value, const std::string& text)
{
    // The part of a message that the event does not carry is dropped here. A fixed text is sent as
    // std::string, so its listeners get the same type as with Text.
    switch (notice.carries) {
    case Notice::Nothing:
        return Events::get().dispatch(notice.event);
    case Notice::Number:
        return Events::get().dispatch(notice.event, value);
    case Notice::Text:
        return Events::get().dispatch(notice.event, text);
    case Notice::FixedText:
        return Events::get().dispatch(notice.event, std::string(notice.fixedText));
    }
}

// Counts the advertisements that have closed.
int advertisementsClosed = 0;

// The event name is captured as a bare pointer and used after the delay, so callers have to pass a
// literal or something that lives as long.
void advertisementStarted(const char* event, const std::string& text)
{
    QzUtils::pauseGameSound();
    // Sound stops at once, but the loop has to run on: the delayed events and the stop itself
    // depend on it. The number of closed advertisements is noted now, to recognise later whether
    // this one is still open.
    QzUtils::delayExecute(EventDelay, [event, text, closed = advertisementsClosed] {
        Events::get().dispatch("_zvGetFreeStartedQzBase");
        Events::get().dispatch(event, text);
        // One frame more, for the touches that end now.
        QzUtils::delayExecute(0, [closed] {
            // An advertisement may close before this runs. If 4 were closed at its start and the
            // counter is 5 by now, the loop was already restarted, and stopping it would leave
            // nothing to start it again.
            if (closed == advertisementsClosed) Director::get().stopLoop();
        });
    });
}

void advertisementClosed()
{
    // Makes a stop that is still waiting in advertisementStarted() give up.
    ++advertisementsClosed;
    Director::get().startLoop();
    QzUtils::resumeGameSound();
}

void unlockWatched()
{
    // The key is the one stored by playGetFreeRewardVideo(); without one the reward is left to the
    // listeners of the event.
    const std::string& key = QzUtils::getLastRewardVideoLockKey();
    if (!key.empty()) QzUtils::setGetFreeUnlocked(key, true);
}

// "NAME,VALUE"
void raiseNamedEvent(const std::string& text)
{
    // Only the first comma separates: "a,b,c" raises "a" with "b,c". A text without a comma or
    // without a name raises nothing.
    const std::size_t comma = text.find(',');
    if (comma != 0 && comma != std::string::npos) Events::get().dispatch(text.substr(0, comma), text.substr(comma + 1));
}

// --- requests with an answer ---

bool isAboutMoney(int code) { return code == Purchase || code == Restore; }

// What a purchase brings goes to nobody who has asked for something else.
const Request* requestFor(int code, int tag)
{
    // Searches from the back, where the newest request is. The pointer is valid only until the
    // list changes.
    const auto newest = [](auto matches) {
        const auto found = std::find_if(launch.requests.rbegin(), launch.requests.rend(), matches);
        return found == launch.requests.rend() ? nullptr : &*found;
    };
    // From exact to vague: same code and tag, then same code, then the newest request of the same
    // kind. With (11, 1) and (3, 5) waiting, code 11 with value 0 finds the first by its code, and
    // an unknown code falls to the second, as neither is about money.
    if (const Request* exact = newest([=](const Request& r) { return r.code == code && r.tag == tag; })) return exact;
    if (const Request* same = newest([=](const Request& r) { return r.code == code; })) return same;
    return newest([=](const Request& r) { return isAboutMoney(r.code) == isAboutMoney(code); });
}

void answer(int value, const std::string& text, int code)
{
    // The value of an answer serves as the tag to look for, and is passed to the callback as well.
    const Request* request = requestFor(code, value);
    // The callback is copied, so it still runs if the list is cleared in the meantime. The request
    // itself stays and can be answered again.
    if (request && request->callback)
        QzUtils::delayExecute(0, [callback = request->callback, value, text] { callback(value, text); });
}

// --- permissions ---

std::string permissionsGranted(bool granted)
{
    // Answers do not say which permissions they mean, so the oldest question is taken. After
    // asking for "1,2" and then "3", a first "Y" gives "1,2" and a following "N" an empty text.
    if (launch.permissionsAsked.empty()) return {};
    const std::string asked = launch.permissionsAsked.front();
    launch.permissionsAsked.erase(launch.permissionsAsked.begin());
    return granted ? asked : std::string();
}

// --- what arrives ---

void handleCallback(int value, std::string text, int code)
{
    // Comes before any look at the code, so this value means low memory with every code.
    if (value == LowMemory) return TextureCache::get().removeUnused();
    if (code == NamedEvent) return raiseNamedEvent(text);

    // Without this mark, engine messages that have no notice, such as the sound ones, would go on
    // to answer() and could reach the callback of an unrelated request.
    bool handled = true;
    switch (code) {
    case Exit:
        Director::get().end();
        break;
    case SoundOff:
        QzUtils::pauseGameSound();
        break;
    case SoundOn1:
    case SoundOn2:
        QzUtils::resumeGameSound();
        break;
    case VideoStarted:
        advertisementStarted("zvGetFreeStartedNotif", text);
        break;
    case InterstitialStarted:
        advertisementStarted("zvInterstitialStartedNotif", text);
        break;
    case VideoClosed:
    case InterstitialClosed:
        advertisementClosed();
        break;
    case VideoRewarded:
        // Unlocked at once while the event waits for its delay, so its listeners already find the
        // key unlocked.
        unlockWatched();
        break;
    case PermissionAnswered:
        // The "Y" is replaced before the notice is sent: listeners get the permission numbers, or
        // an empty text after a refusal.
        text = permissionsGranted(text == "Y");
        break;
    default:
        handled = false;
    }

    // A code in the table never reaches a callback, even if a request with the same code is
    // waiting.
    const Notice* notice = std::ranges::find(notices, code, &Notice::code);
    if (notice != std::end(notices))
        QzUtils::delayExecute(EventDelay, [notice, value, text] { raise(*notice, value, text); });
    else if (!handled)
        answer(value, text, code);
}

} // namespace

extern "C" {

// The calls may come from any thread.
JNIEXPORT void JNICALL Java_qz_utils_QzUtils_cppcallback(JNIEnv* env, jclass, jint value, jstring text, jint code)
{
    // The Java text is converted here, while env and the reference are valid; the function passed
    // on holds only a copy.
    Director::get().callFromPlatform(
        [value, text = JavaCalls::textFrom(env, text), code] { handleCallback(value, text, code); });
}

JNIEXPORT jstring JNICALL Java_qz_utils_QzUtils_javaActionRetString(JNIEnv* env, jclass, jint)
{
    return static_cast<jstring>(JavaCalls::javaText(env, ""));
}
}

void QzUtils::callaction_void(int code, const std::string& text)
{
    // The signature has to fit the Java method exactly: an int and a String, and nothing returned.
    JavaCalls::call(JavaClass, "cpp_actionvoid", "(ILjava/lang/String;)V", {code, text});
}

std::string QzUtils::callaction_retstr(int code, const std::string& text)
{
    return JavaCalls::callForText(JavaClass, "cpp_action_retstring", "(ILjava/lang/String;)Ljava/lang/String;",
                                  {code, text});
}

void QzUtils::callaction_void_callback(int code, int tag, const std::string& text, ActionCallback callback)
{
    // The repeated request takes the place of the old one and moves to the end, where it counts as
    // the newest.
    std::erase_if(launch.requests, [=](const Request& request) { return request.code == code && request.tag == tag; });
    // Stored before the Java call, so that even an immediate answer finds it.
    launch.requests.push_back({code, tag, std::move(callback)});
    JavaCalls::call(JavaClass, "cpp_actionvoid_callback", "(IILjava/lang/String;)V", {code, tag, text});
}

// Answers that are already scheduled hold their own copy of the callback and still run.
void QzUtils::clearActionCallback() { launch.requests.clear(); }

void QzUtils::clearIAPActionCallback()
{
    std::erase_if(launch.requests, [](const Request& request) { return isAboutMoney(request.code); });
}

void QzUtils::start()
{
    // Further calls without a stop() between them change nothing.
    if (std::exchange(launch.started, true)) return;
    // The first launch clears InstallRun, the second FirstLaunch. So isInstallRun() is false as
    // soon as start() has run once, while isFirstRunAfterInstall() stays true through the whole
    // first launch. A start() after stop() counts as another launch.
    UserDefaults::setBool(isInstallRun() ? InstallRun : FirstLaunch, false);
    UserDefaults::flush();
    checkIapPurchaseFinish();
}

// Forgets callbacks, open permission questions and click times together. The unlocked keys and the
// advertisement switch live elsewhere and stay.
void QzUtils::stop() { launch = {}; }
bool QzUtils::isStarted() { return launch.started; }
bool QzUtils::isFirstRunAfterInstall() { return UserDefaults::getBool(FirstLaunch, true); }
bool QzUtils::isInstallRun() { return UserDefaults::getBool(InstallRun, true); }
void QzUtils::checkIapPurchaseFinish() { callaction_void(UnfinishedPurchases); }

bool QzUtils::hasAndroidPermission(const std::vector<AndroidPermission>& permissions)
{
    return callaction_retstr(HasPermission, permission2Str(permissions)) == "Y";
}

void QzUtils::requestAndroidPermission(const std::vector<AndroidPermission>& permissions)
{
    const std::string text = permission2Str(permissions);
    Log::print(Log::Debug, "QzUtils", "QzUtils Request Android Permission : %s.", text.c_str());
    // Queued before the question goes out. The order only holds if every request gets exactly one
    // answer.
    launch.permissionsAsked.push_back(text);
    callaction_void(RequestPermission, text);
}

std::string QzUtils::permission2Str(const std::vector<AndroidPermission>& permissions)
{
    std::string text;
    for (const AndroidPermission permission : permissions)
        text += (text.empty() ? "" : ",") + std::to_string(static_cast<int>(permission));
    return text;
}

std::vector<AndroidPermission> QzUtils::str2Permission(const std::string& text)
{
    std::vector<AndroidPermission> permissions;
    for (std::size_t start = 0; start < text.size();) {
        // atoi stops at the comma by itself. For "3,12" it reads 3 at position 0 and 12 at
        // position 2; then no comma is left, start becomes 5 and the loop ends.
        permissions.push_back(AndroidPermission(std::atoi(&text[start])));
        start = std::min(text.find(',', start), text.size()) + 1;
    }
    return permissions;
}

bool QzUtils::canClick(const std::string& key, int64_t interval)
{
    const int64_t now = millisecond();
    const auto [last, isFirst] = launch.lastClicks.try_emplace(key, now);
    // The interval must be exceeded: with 2000, a click after 2000 ms is refused and one after
    // 2001 is accepted. Refused clicks leave the time alone, so tapping on does not prolong the
    // wait. A new key passes at once.
    if (!isFirst && now - last->second <= interval) return false;
    last->second = now;
    return true;
}

// Starts the interval without asking, so the next canClick() with this key has to wait.
void QzUtils::countAsClicked(const std::string& key) { launch.lastClicks[key] = millisecond(); }

void QzUtils::delayExecute(float seconds, std::function<void()> function)
{
    Scheduler::get().runLater(seconds, std::move(function));
}
