/*
 * Plays the Java side of the client's bridge. Calls come in through the table that methods() gives
 * to machine_: answer replies to questions at once, while act records an action and turns it into
 * callbacks. raise files these by the time they are due, wait asks the Director for a turn, and
 * deliverDue then enters the client through the entry point that fits the code. Scripted answers
 * and reactions take precedence over the built-in ones.
 */
#include "outside/android/Android.h"

#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Lookup.h"

#include <filesystem>

// The client's entry points. A program that doesn't link one of them never learns what it would have been told.
#define ENTRY(name) extern "C" [[gnu::weak]] void name(JNIEnv*, jclass, jint, jstring, jint)
// A weak entry that isn't linked has a null address, which deliverDue tests before it calls.
ENTRY(Java_qz_utils_QzUtils_cppcallback);
ENTRY(Java_com_orvel_utils_gx_ChannelHelper_channelCppCallback);
ENTRY(Java_com_orvel_utils_gx_FacebookHelper_facebookCppCallback);
ENTRY(Java_com_orvel_utils_gx_GXUtilsGoogle_iapCppCallback);
ENTRY(Java_com_orvel_utils_gx_GXUtilsAmazon_iapCppCallback);
ENTRY(Java_com_orvel_utils_gx_GXUtilsNowGG_iapCppCallback);
ENTRY(Java_com_orvel_utils_gx_DownloadHelper_downloadCallback);
#undef ENTRY

namespace outside {
namespace {

constexpr std::size_t MostCalls = 10'000;

// Questions whose answer is worked out in answer(), apart from Channel, which stands in
// plainAnswers and is named here because channel() asks for it as well.
enum Question {
    AlbumFolder = 5,
    Version = 18,
    FolderFiles = 28,
    BannerVisible = 36,
    TemporaryFolder = 40,
    BannerReallyVisible = 57,
    Uptime = 80,
    LocalizedText = 114,
    Channel = 126,
};

// Some of these codes also serve as callback codes: YesNo, ThreeButtons, Exit and Buy are answered
// under their own number.
enum Action {
    OpenPage = 1,
    WriteMail = 2,
    YesNo = 3,
    Message = 7,
    SharePicture = 8,
    ShowBanner = 12,
    HideBanner = 13,
    Exit = 16,
    PictureKept = 17,
    ThreeButtons = 27,
    Interstitial = 31,
    Video = 51,
    Offerwall = 92,
    OfferwallReward = 96,
    OwnInterstitial = 135,
    UnfinishedPurchases = 137,
    ShowFeedList = 139,
    HideFeedList = 140,
    FetchPackage = 4000,
    PausePackage = 4005,
    RequestPermission = 6001,
    ChannelLogin = 10004,
    ChannelLogout = 10010,
    Buy = 400001,
    FinishPurchase = 400002,
    FetchPrices = 400003,
    RestorePurchases = 400004,
    SocialLogin = 700001,
    SocialValidation = 700002,
};

// Consulted last, after the scripted answers and those worked out in answer(). The entry for
// Channel must stay, since channel() fetches it with at(), which throws without it.
const std::map<int, std::string> plainAnswers = {
    {32, "0"},                                     // the back key is left to the client
    {33, "Android"},                               // type of device
    {52, "1"},                                     // a rewarded video is ready
    {64, "Y"},                                     // there is a network
    {66, "02:00:00:00:00:01"},                     // its address
    {78, "GooglePlay"},                            // store
    {79, "0"},                                     // no cross-promotion
    {93, "1"},                                     // an offerwall is ready
    {102, "{640,100}"},                            // size of a banner
    {104, "Y"},                                    // Wi-Fi
    {105, "6d0f3a52-7c1e-4b8a-9e64-2f5b8c0d1e7a"}, // advertising identifier
    {106, "Android 12"},
    {107, "Android phone"},
    {111, "+00:00"},                               // time zone
    {112, "b2f9c4d1-03e8-4a67-8d5c-71e6a9f04b23"}, // identifier of the installation
    {118, "1"},                                    // an interstitial is ready
    {Channel, "GOOGLE_PLAY"},
    {136, "Y"},           // this side is new enough
    {138, "64000000000"}, // free bytes
    {1502, "0,0,0,0"},    // what the screen's rounded edges cover
    {6000, "Y"},          // the permission is granted
};

// How actions end whose text doesn't matter.
const std::map<int, std::vector<Android::Callback>> plainReactions = {
    {YesNo, {{YesNo, "1"}}},
    {ThreeButtons, {{ThreeButtons, "1"}}},
    {SharePicture, {{56, "sharePhotoCompleted,", 0, 1}}},
    {Interstitial, {{119}, {120, "", 0, 1}}},
    {OwnInterstitial, {{119}, {120, "", 0, 1}}},
    {Video, {{54}, {53, "", 1, 1}, {55, "", 0, 1}}},
    {Offerwall, {{91, "", 10}}},
    {OfferwallReward, {{91, "", 10}}},
    {HideFeedList, {{142}}},
    {RequestPermission, {{6002, "Y"}}},
    {ChannelLogin, {{10005, R"({"userId":"1001","userName":"Ann","loginToken":"development"})"}}},
    {ChannelLogout, {{10011}}},
};

// "folder|suffix"; each name is followed by "|".
std::string fileNames(const std::string& question)
{
    // "pictures/|.png" lists the files in "pictures/" that end in ".png", as "a.png|b.png|".
    // Without a bar, substr takes the whole text as the folder and all files count.
    const std::size_t bar = question.rfind('|');
    std::string names;
    std::error_code error;
    // With the error code, a folder that can't be opened gives an empty list instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(question.substr(0, bar), error)) {
        if (!entry.is_regular_file(error)) continue;
        const std::string name = entry.path().filename();
        if (bar == std::string::npos || name.ends_with(question.substr(bar + 1))) names += name + '|';
    }
    return names;
}

using Entry = void (*)(JNIEnv*, jclass, jint, jstring, jint);

// Picks the entry point by the callback's code. The channel matters for Buy alone, where the
// stores have separate entries; codes outside the ranges below go to the general one.
Entry entryFor(int code, const std::string& channel)
{
    if (code == Buy) {
        if (channel == "AMAZON") return Java_com_orvel_utils_gx_GXUtilsAmazon_iapCppCallback;
        if (channel == "NOWGG") return Java_com_orvel_utils_gx_GXUtilsNowGG_iapCppCallback;
        return Java_com_orvel_utils_gx_GXUtilsGoogle_iapCppCallback;
    }
    if (code >= 700101 && code <= 700103) return Java_com_orvel_utils_gx_FacebookHelper_facebookCppCallback;
    if (code >= 10005 && code <= 10011) return Java_com_orvel_utils_gx_ChannelHelper_channelCppCallback;
    if (code >= 4001 && code <= 4003) return Java_com_orvel_utils_gx_DownloadHelper_downloadCallback;
    return Java_qz_utils_QzUtils_cppcallback;
}

} // namespace

// The folder must end in "/", because names are appended to it directly. The function for
// packages_ and those in the method table hold this object's address, so it must stay where it is.
Android::Android(std::string folder)
    : folder_(std::move(folder)), album_(folder_ + "album/"), store_(folder_ + "purchases.json"),
      packages_(folder_ + "packages/",
                [this](int code, const std::string& text) {
                    raise({code, text});
                }),
      machine_(methods())
{
    std::filesystem::create_directories(album_);
    std::filesystem::create_directories(folder_ + "temporary");
}

Android::~Android() = default;

// A row names the Java class, the method, its JNI signature and the function that stands in for
// it. "(ILjava/lang/String;)V" takes an int and a text and returns nothing. The arguments arrive
// sorted by kind, numbers apart from texts, so indexes count within one kind.
std::vector<JavaMachine::Method> Android::methods()
{
    constexpr char Bridge[] = "qz/utils/QzUtils";
    constexpr char Gx[] = "com/orvel/utils/gx/";
    using Arguments = JavaMachine::Arguments;

    // Makes the function for an action. The first number is the code; a second one, as in
    // cpp_actionvoid_callback, is the tag that act may hand back, otherwise 0.
    const auto action = [this](const char* name) {
        return [this, name](const Arguments& a) {
            act({name, a.numbers.at(0), a.numbers.size() > 1 ? a.numbers[1] : 0, a.texts.at(0)});
            return std::string();
        };
    };
    // Makes the function for calls that are merely recorded. They get code 0 and are found by
    // method name; the texts "a" and "b" are stored as "a,b".
    const auto note = [this](const char* name, std::string result = {}) {
        return [this, name, result](const Arguments& a) {
            std::string text;
            for (const std::string& part : a.texts) text += (text.empty() ? "" : ",") + part;
            record({name, 0, 0, text});
            return result;
        };
    };
    return {
        {Bridge, "cpp_action_retstring", "(ILjava/lang/String;)Ljava/lang/String;",
         [this](const Arguments& a) { return answer(a.numbers.at(0), a.texts.at(0)); }},
        {Bridge, "cpp_actionvoid", "(ILjava/lang/String;)V", action("cpp_actionvoid")},
        {Bridge, "cpp_actionvoid_callback", "(IILjava/lang/String;)V", action("cpp_actionvoid_callback")},
        {"com/orvel/PlatformInterfaceHelper", "cpp_actionvoid", "(ILjava/lang/String;)V", action("interface")},
        {Gx + std::string("AppsFlyerHelper"), "trackAppsFlyerEvent", "(Ljava/lang/String;)V",
         note("trackAppsFlyerEvent")},
        {Gx + std::string("AppsFlyerHelper"), "getAppsFlyerUniqueID", "()Ljava/lang/String;",
         note("getAppsFlyerUniqueID", "1767225600000-4711")},
        {Gx + std::string("FacebookHelper"), "logFacebookEvent", "(Ljava/lang/String;Ljava/lang/String;)V",
         note("logFacebookEvent")},
    };
}

// --- what the client has asked and done ---

void Android::record(Call call)
{
    calls_.push_back(std::move(call));
    if (calls_.size() > MostCalls) calls_.pop_front();
}

// Counts what is still kept; calls that record has dropped are missing.
int Android::count(int code) const { return static_cast<int>(std::ranges::count(calls_, code, &Call::code)); }

// Searches from the newest backwards. Without a match the result is a default Call, not an error.
Android::Call Android::last(int code) const
{
    const auto call = std::find_if(calls_.rbegin(), calls_.rend(), [=](const Call& c) { return c.code == code; });
    return call == calls_.rend() ? Call() : *call;
}

Android::Call Android::last(const std::string& method) const
{
    const auto call = std::find_if(calls_.rbegin(), calls_.rend(), [&](const Call& c) { return c.method == method; });
    return call == calls_.rend() ? Call() : *call;
}

// --- questions ---

std::string Android::answer(int code, const std::string& text)
{
    // Questions for the uptime leave no record, so they take no room among the MostCalls kept
    // ones.
    if (code != Uptime) record({"cpp_action_retstring", code, 0, text});
    // Comes before the switch, so a script can replace any answer, worked out or fixed.
    if (const auto scripted = answers_.find(code); scripted != answers_.end()) return scripted->second;
    switch (code) {
    case AlbumFolder:
        return album_;
    case Version:
        return settings().application.version;
    case FolderFiles:
        return fileNames(text);
    case BannerVisible:
    case BannerReallyVisible:
        return bannerShown_ ? "Y" : "";
    case TemporaryFolder:
        return folder_ + "temporary/";
    case Uptime:
        return std::to_string(engine::Clock::uptime());
    case LocalizedText:
        return text;
    }
    return engine::valueOr(plainAnswers, code);
}

// --- actions ---

void Android::act(const Call& call)
{
    record(call);
    if (const std::string notice = showNotice_ ? noticeOf(call) : ""; !notice.empty()) showNotice_(notice);
    std::vector<Callback> callbacks;
    // The first use of a code creates an empty queue, which means the usual reaction. A script
    // serves one call, in the order of the queue, and an empty script means no callback. It also
    // replaces what usualReaction does on the side: a scripted Buy never reaches store_.
    if (std::deque<std::vector<Callback>>& scripted = reactions_[call.code]; !scripted.empty()) {
        callbacks = std::move(scripted.front());
        scripted.pop_front();
    } else {
        callbacks = usualReaction(call);
    }
    for (Callback& callback : callbacks) {
        // A callback under the action's own code carries the caller's tag, so the client can match
        // it: YesNo with tag 7 comes back with value 7. This overrides a value set in a script.
        if (callback.code == call.code) callback.value = call.tag;
        raise(std::move(callback));
    }
}

// What the player reads of an action that a phone answers outside the game; empty for all others.
std::string Android::noticeOf(const Call& call) const
{
    const std::string& text = call.text;
    switch (call.code) {
    case OpenPage: // without what the page is told of the player
        // Cuts at whichever mark comes first: "page?id=5|||x" gives "page". A mark that isn't
        // found yields npos, the largest value, so min picks the other one, or keeps the whole
        // text.
        return "On a phone this page would open now:\n\n" + text.substr(0, std::min(text.find('?'), text.find("|||")));
    case WriteMail:
        return "On a phone you could write a mail now:\n\n" + text.substr(0, text.find('|'));
    case Message: // perhaps with a title
        // "Title|Text" gives "Text". Without a bar, npos + 1 wraps to 0 and the whole text stays.
        return text.substr(text.find('|') + 1);
    case PictureKept:
        return "The picture is in your album:\n\n" + text;
    case RestorePurchases:
        // Speaks up only if there is nothing to restore; otherwise the callbacks from
        // usualReaction bring the purchases.
        return unfinishedPurchases().empty() ? "All that you have bought is yours already." : "";
    default:
        return {};
    }
}

// Carries out the action and returns the callbacks for act to raise. An empty list means that
// nothing follows, or that it follows by another way.
std::vector<Android::Callback> Android::usualReaction(const Call& call)
{
    switch (call.code) {
    case ShowBanner:
    case HideBanner:
        // The state that answer reports for both banner questions.
        bannerShown_ = call.code == ShowBanner;
        return {};
    case Exit:
        // Without a question to ask, or with a yes, the client is told to exit; a no ends the
        // matter silently.
        if (exitQuestion_ && !exitQuestion_()) return {};
        return {{Exit}};
    case ShowFeedList:
        return call.text.empty() ? std::vector<Callback>() : std::vector<Callback>{{141}};
    case FetchPackage:
        // Returns nothing itself: packages_ reports through the function it got in the
        // constructor, which calls raise.
        packages_.fetch(call.text);
        return {};
    case PausePackage:
        packages_.pause();
        return {};
    case Buy: {
        const std::size_t end = call.text.find("|||");
        // "gems|||tag" gives the product "gems" and the tag "tag". Without the mark the whole text
        // is the product, and the test is needed because npos + 3 would wrap to 2.
        const std::string tag = end == std::string::npos ? "" : call.text.substr(end + 3);
        return {report(store_.buy(call.text.substr(0, end), tag), false)};
    }
    case FinishPurchase:
        store_.finish(call.text);
        return {};
    case FetchPrices:
        store_.writePrices(call.text);
        return {};
    case UnfinishedPurchases:
    case RestorePurchases:
        return unfinishedPurchases();
    case SocialLogin:
    case SocialValidation:
        return {{700101, "id:" + socialId_ + ";name:Ann;email:a@b.c"}};
    default:
        return engine::valueOr(plainReactions, call.code);
    }
}

// Packs a purchase into fields parted by "|||". AMAZON gets product, id, buyer and flag; the
// others get product, order, text, signature, an empty field and flag. The flag is "1" for a
// purchase reported again. The code is always Buy, so entryFor sends it to the store of the same
// channel.
Android::Callback Android::report(const Store::Purchase& purchase, bool again) const
{
    const char* flag = again ? "1" : "0";
    if (channel() == "AMAZON") return {Buy, purchase.product + "|||" + purchase.id() + "|||buyer|||" + flag};
    return {Buy, purchase.product + "|||" + purchase.order + "|||" + purchase.text() + "|||" + purchase.signature() +
                     "||||||" + flag};
}

std::vector<Android::Callback> Android::unfinishedPurchases() const
{
    std::vector<Callback> callbacks;
    for (const Store::Purchase& purchase : store_.purchases())
        if (!purchase.finished) callbacks.push_back(report(purchase, true));
    return callbacks;
}

// A scripted answer for Channel thus also changes the form of purchase reports and their entry
// point.
std::string Android::channel() const { return engine::valueOr(answers_, Channel, plainAnswers.at(Channel)); }

// --- callbacks ---

void Android::raise(Callback callback)
{
    // The delay is in seconds: 1 is due 1000 milliseconds from now.
    const int64_t time = engine::Clock::milliseconds() + std::llround(callback.after * 1000);
    due_.emplace(time, std::move(callback));
    wait();
}

// The main loop takes calls of the platform in every frame, also while it is stopped.
void Android::wait()
{
    // One request to the Director is enough for all that is due, so a second isn't made while one
    // is pending.
    if (waiting_) return;
    // Serves as a sign of life: the Director's function holds it weakly, and once this object is
    // gone lock() fails and `this` isn't touched.
    waiting_ = std::make_shared<bool>();
    engine::Director::get().callFromPlatform([this, alive = std::weak_ptr(waiting_)] {
        if (alive.lock()) deliverDue();
    });
}

void Android::deliverDue()
{
    // Reset before the client is entered, because a callback may lead to new actions, whose raise
    // must be able to ask for another turn.
    waiting_ = nullptr;
    while (!due_.empty() && due_.begin()->first <= engine::Clock::milliseconds()) {
        // Taken out before the call, since the client may add to due_ meanwhile. What it adds
        // without delay is delivered in this same loop.
        const Callback callback = std::move(due_.extract(due_.begin()).mapped());
        // Without a linked entry the callback is dropped.
        if (const Entry entry = entryFor(callback.code, channel()))
            machine_.enter(callback.text, [&](JNIEnv* env, jstring text) {
                entry(env, nullptr, callback.value, text, callback.code);
            });
    }
    // Callbacks that aren't due yet are looked at again at the next turn.
    if (!due_.empty()) wait();
}

} // namespace outside
