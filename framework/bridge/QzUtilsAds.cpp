/*
 * Turns the game's wishes for advertisements, cross-promotion and rating into numbered actions for
 * the Android side, with parameters joined into one text. Rewarded videos run in a circle:
 * playGetFreeRewardVideo() stores a key, the reward message makes the bridge unlock that key, and
 * isGetFreeRewardVideoReady() then holds the next video back for the set interval. The adsDisabled
 * switch holds back new banners and the interstitials of showAdsFullScreen() and showChartboost(),
 * but not rewarded videos. QzUtils::start() has to come before showAds() and updateMoreGameData(),
 * which otherwise end the director.
 */
#include "framework/bridge/QzUtils.h"

#include "config/Settings.h"
#include "engine/core/Director.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/data/UserDefaults.h"

namespace {

// User default that counts as true while it is missing, so the first press of the play button can
// be told from later ones.
constexpr char PlayNeverPressed[] = "isFirstPlay";

bool adsDisabled = false;
// In design units as the caller gave it, and -1 until the first showAds().
int lastPosY = -1;
// Shared by launch, resume and play button, so their calls count together towards the next
// interstitial.
int interstitialCounter = 0;

// An entry outlives its unlocking: locking a key again clears only the flag, and the time still
// counts for the interval.
struct Unlock {
    bool unlocked = false;
    int64_t rewarded = 0; // when, in milliseconds
};
std::map<std::string, Unlock> unlocks;
// The reward message is matched to a key through this variable alone, see unlockWatched() in the
// bridge.
std::string lastWatched;
// In seconds; 0 means that no key has to wait.
float rewardInterval = 0;

// A piece of the texts that the Android side takes.
struct Piece : std::string {
    // Needed beside the std::string constructor: a literal would otherwise turn into a bool and
    // arrive as "1".
    Piece(const char* text) : std::string(text) {}
    Piece(const std::string& text) : std::string(text) {}
    // Keeps a letter a letter. Through the int constructor 'A' would become "65".
    Piece(char sign) : std::string(1, sign) {}
    Piece(bool on) : std::string(on ? "1" : "0") {}
    Piece(int number) : std::string(std::to_string(number)) {}
};

std::string commaSeparated(std::initializer_list<Piece> pieces)
{
    std::string text;
    // The comma depends on the position and not only on the text so far, so an empty first piece
    // keeps its place: {"", "x", true} gives ",x,1".
    for (const Piece& piece : pieces) text += (text.empty() && &piece == pieces.begin() ? "" : ",") + piece;
    return text;
}

void log(const char* operation, const char* message)
{
    Log::print(Log::Debug, "QzUtils", "%s: %s", operation, message);
}

// Who forgets to start the bridge notices it at once.
bool endUnlessStarted(const char* operation)
{
    // True tells the caller to return at once, because end() does not leave the calling function.
    if (QzUtils::isStarted()) return false;
    log(operation, "please call ::start");
    Director::get().end();
    return true;
}

} // namespace

// Only later calls are affected; a banner that is already visible needs hideAds().
void QzUtils::setAdsDisabled(bool disabled) { adsDisabled = disabled; }
bool QzUtils::isAdsDisabled() { return adsDisabled; }

// --- rewarded videos ---

bool QzUtils::playGetFreeRewardVideo(const std::string& key)
{
    // A second request within two seconds is refused before the key is touched, so the running
    // video keeps its own key.
    if (!canClick("_playGetFree_", 2000)) return false;
    // Stored before the video is asked for, so that the key is there when the reward comes. An
    // empty key is allowed and unlocks nothing.
    lastWatched = key;
    callaction_void(51);
    return true;
}

bool QzUtils::isGetFreeRewardVideoReady(const std::string& key)
{
    const Unlock* unlock = lookUp(unlocks, key);
    // Whole seconds are compared. With an interval of 60, a reward 59,999 ms ago counts as 59 and
    // blocks, while 60,000 ms lets the question go on to the Android side. A key without an entry
    // never waits.
    if (rewardInterval > 0 && unlock) {
        const int64_t seconds = (millisecond() - unlock->rewarded) / 1000;
        if (static_cast<float>(seconds) < rewardInterval) return false;
    }
    return callaction_retstr(52) == "1";
}

void QzUtils::setGetFreeUnlocked(const std::string& key, bool unlocked)
{
    // Unlocking again overwrites the time and so restarts the interval. Locking an unknown key
    // adds no entry.
    if (unlocked)
        unlocks[key] = {true, millisecond()};
    else if (Unlock* unlock = lookUp(unlocks, key))
        unlock->unlocked = false;
}

bool QzUtils::isGetFreeUnlocked(const std::string& key)
{
    const Unlock* unlock = lookUp(unlocks, key);
    return unlock && unlock->unlocked;
}

// Drops the times as well, so no key has to wait afterwards.
void QzUtils::clearGetFreeUnlocked() { unlocks.clear(); }
const std::string& QzUtils::getLastRewardVideoLockKey() { return lastWatched; }
void QzUtils::setGetFreeRewardIntervalTime(float seconds) { rewardInterval = seconds; }

// --- banners ---

void QzUtils::showAds(const std::string& id, char type, int x, int y, int width, int height, QzAlignment alignment,
                      Size size)
{
    if (endUnlessStarted("showAds")) return;
    // Remembered before the switch is looked at, so getAdsLastPosY() follows the layout even with
    // advertisements disabled.
    lastPosY = y;
    if (adsDisabled) return;
    // Negative positions and sizes of zero or less are passed on unscaled, since they are no real
    // lengths: an x of -1 arrives as -1, while an x of 10 is converted from design to runtime
    // units.
    callaction_void(
        12, commaSeparated({type, x < 0 ? x : design2RuntimeX(x, alignment), y < 0 ? y : design2RuntimeY(y, alignment),
                            width > 0 ? design2RuntimeW(width) : width, height > 0 ? design2RuntimeH(height) : height,
                            id, design2RuntimeW(size.width), design2RuntimeH(size.height)}));
}

// Does not depend on adsDisabled, so a banner can still be removed after the switch was set.
void QzUtils::hideAds() { callaction_void(13); }
int QzUtils::getAdsLastPosY() { return lastPosY; }
bool QzUtils::isAdsVisible() { return callaction_retstr(36) == "Y"; }
bool QzUtils::isAdsReallyVisible() { return callaction_retstr(57) == "Y"; }

Size QzUtils::getAdsSize(char type)
{
    float width = 0, height = 0;
    // The braces make a one-letter text of the type. The reply is in runtime units and is
    // converted back for the caller.
    parsePositionString(callaction_retstr(102, {type}), width, height);
    return {runtime2DesignW(width), runtime2DesignH(height)};
}

// --- interstitials ---

void QzUtils::prepareAdsFullScreen(const std::string& id)
{
    if (!adsDisabled) callaction_void(41, id);
}

void QzUtils::showAdsFullScreen()
{
    if (!adsDisabled) callaction_void(42);
}

// The location makes no difference to the answer. With advertisements disabled the Android side is
// not even asked.
bool QzUtils::isInterstitialReady(QzChartboostLocation) { return !adsDisabled && callaction_retstr(118) == "1"; }

void QzUtils::showChartboost(QzChartboostLocation location)
{
    if (!adsDisabled) callaction_void(31, std::to_string(static_cast<int>(location)));
}

void QzUtils::showChartboost(int every, bool force, QzChartboostLocation location)
{
    // Starting from 0 with every = 3, the first two calls only count and the third shows. A forced
    // call shows at once.
    if (++interstitialCounter != every && !force) return;
    showChartboost(location);
    // Reset after a forced call too, and also when adsDisabled kept the interstitial from
    // appearing.
    interstitialCounter = 0;
}

void QzUtils::showChartboostOnAppStartup(bool skip, bool force, int every)
{
    // Calls that are skipped here do not count. In the second launch it is start() that clears the
    // first-run flag, so it must run before this.
    if (!skip && !isFirstRunAfterInstall()) showChartboost(every, force, QzChartboostLocation::Start);
}

void QzUtils::showChartboostOnAppResume(bool force, int every)
{
    showChartboost(every, force, QzChartboostLocation::Return);
}

void QzUtils::showChartboostOnPlayButton(bool force, int every)
{
    // Presses within three seconds of the last accepted one neither count nor show anything.
    if (!canClick("playClick", 3000)) return;
    if (!UserDefaults::getBool(PlayNeverPressed, true))
        return showChartboost(every, force, QzChartboostLocation::Start);
    // The very first press stays free of advertisements and does not count; it only leaves its
    // mark for the next ones.
    UserDefaults::setBool(PlayNeverPressed, false);
    UserDefaults::flush();
}

void QzUtils::setChartboostParentControlEnabled() { callaction_void(97); }

void QzUtils::showOrvelCrossInterstitial()
{
    log("showOrvelCrossInterstitial", "QzUtils::showOrvelCrossInterstitial Play Ads");
    callaction_void(135);
}

// --- cross-promotion ---

void QzUtils::showMoreGameButton(int x, int y, int width, int height, const std::string& first,
                                 const std::string& second, QzAlignment alignment, char type)
{
    // Negative positions go through unscaled as in showAds(), but width and height are converted
    // in any case.
    callaction_void(
        19, commaSeparated({x < 0 ? x : design2RuntimeX(x, alignment), y < 0 ? y : design2RuntimeY(y, alignment),
                            design2RuntimeW(width), design2RuntimeH(height), type, first, second}));
}

void QzUtils::showMoreGameButtonNew(int width, int height, QzAlignment horizontal, QzAlignment vertical, bool flag)
{
    // Both directions need an alignment because no position is sent that could replace it.
    if (horizontal == QzAlignment::None || vertical == QzAlignment::None)
        return log("showMoreGameButtonNew", "Wrong Alignment Parameter for showMoreGameButtonNew.");
    // The same action as in showMoreGameButton(), told apart by its pieces: five with two
    // alignments here, seven with a position there.
    callaction_void(19, commaSeparated({design2RuntimeW(width), design2RuntimeH(height), static_cast<int>(horizontal),
                                        static_cast<int>(vertical), flag}));
}

void QzUtils::hideMoreGameButton() { callaction_void(20); }
void QzUtils::setMoreGameFolder(const std::string& folder) { callaction_void(24, folder); }

void QzUtils::showMoreGameDialog(const std::string& first, const std::string& second)
{
    callaction_void(25, commaSeparated({first, second}));
}

// Anything but "0" counts as enabled, even an empty reply, unlike the checks for "1" or "Y"
// elsewhere.
bool QzUtils::isMoreGameEnabled() { return callaction_retstr(79) != "0"; }
void QzUtils::setMoreGameDialogClickCallbackEnabled(bool enabled) { callaction_void(83, Piece(enabled)); }
void QzUtils::setMoreGameEventCallbackEnabled() { callaction_void(89); }

void QzUtils::updateMoreGameData(const std::string& text, bool flag, const std::string& appId)
{
    // Only a hint for the developer: the call goes on and sends the data with this id.
    if (appId.empty() || appId == "debug_appid") showMessage("ERROR", "please set APPID");
    if (endUnlessStarted("updateMoreGameData")) return;
    callaction_void(21, commaSeparated({text, flag, appId}));
}

void QzUtils::showFeedList(float a, float b, float c, float d)
{
    // Large enough for any finite values: a float takes at most 43 characters with "%.2f", so four
    // of them and three separators make 181.
    char text[256];
    std::snprintf(text, sizeof text, "%.2f|||%.2f|||%.2f|||%.2f", a, b, c, d);
    callaction_void(139, text);
}

void QzUtils::hideFeedList() { callaction_void(140); }
bool QzUtils::isOfferwallReady() { return callaction_retstr(93) == "1"; }
void QzUtils::showOfferwall() { callaction_void(92); }
void QzUtils::checkOfferwallRewardOnStartup() { callaction_void(96); }
void QzUtils::openWrenfield(const std::string& url) { openURL(url.empty() ? settings().addresses.promotion : url); }

void QzUtils::umengEvent(const std::string& name, std::initializer_list<std::string> arguments)
{
    // The name comes first and arguments follow in order: "a" with {"b", "c"} gives "a,b,c", and a
    // name alone has no comma.
    std::string text = name;
    for (const std::string& argument : arguments) text += "," + argument;
    callaction_void(43, text);
}

// --- rating ---

void QzUtils::callRating(bool prompt, const std::string& first, const std::string& second, const std::string& third,
                         bool flag)
{
    callaction_void(prompt ? 23 : 22, commaSeparated({first, second, third, flag}));
}

void QzUtils::checkRatingOnStartup(const std::string& first, const std::string& second, const std::string& third,
                                   bool flag)
{
    callRating(false, first, second, third, flag);
}

void QzUtils::promptForRating(const std::string& first, const std::string& second, const std::string& third, bool flag)
{
    callRating(true, first, second, third, flag);
    umengEvent("initiativeRate");
}

void QzUtils::firstTimeRating(const std::string& first, const std::string& second, const std::string& third)
{
    // These two channels have an action of their own, which takes no flag. The others get the
    // ordinary rating call without a prompt.
    if (getOrvelChannel() == "GOOGLE_PLAY" || getOrvelChannel() == "CAFE_BAZAAR")
        callaction_void(124, commaSeparated({first, second, third}));
    else
        callRating(false, first, second, third, false);
}

void QzUtils::setRateClickCallbackEnabled(bool enabled) { callaction_void(86, Piece(enabled)); }
