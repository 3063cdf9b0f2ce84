#pragma once

#include "engine/core/Geometry.h"

#include <array>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Action;
class Image;
class Node;
class Particles;
class RenderTarget;
class Scene;
class Texture;
} // namespace engine
using namespace engine;

// Where a position in design units is anchored on a screen that is larger than the design.
enum class QzAlignment { None = 0, Near = 1, Far = 2 };
// Places where an interstitial may appear.
enum class QzChartboostLocation { Hub = 0, Start = 1, Return = 2 };
// A permission of the device; the Android side gives the numbers their meaning.
enum class AndroidPermission : int {};

// Small services that the whole game uses, one source file for each topic. Main thread only.
class QzUtils {
public:
    // --- the Android side: calls by action code (QzUtilsBridge.cpp) ---

    // The answer to a request: the tag that it was sent with, and a text.
    using ActionCallback = std::function<void(int tag, const std::string& text)>;

    static void callaction_void(int code, const std::string& text = {});
    // "" when the Android side doesn't know the answer.
    static std::string callaction_retstr(int code, const std::string& text = {});
    // Each request keeps its own callback, which stays for later answers of the same kind until the request is made
    // again with the same tag. An answer that nobody asked for goes to the newest request.
    static void callaction_void_callback(int code, int tag, const std::string& text, ActionCallback callback);
    // What else the Android side tells comes as events that carry an int, a text or nothing: "zvGetFreeRewardNotif",
    // "zvGetFreeClosedNotif" ... (QzUtilsBridge.cpp lists them).

    // Once at launch: marks the first run and asks for purchases that an earlier run left unfinished.
    static void start();
    // Forgets clicks and open requests; the game may start again in the same process.
    static void stop();
    static bool isStarted();
    // The whole first launch after installation; the second one only until start().
    static bool isFirstRunAfterInstall();
    static bool isInstallRun();
    static void checkIapPurchaseFinish();

    static bool hasAndroidPermission(const std::vector<AndroidPermission>& permissions);
    // The answer is the event "zvAndroidPermissionNotif" with the permissions as a text, "" after a refusal.
    static void requestAndroidPermission(const std::vector<AndroidPermission>& permissions);
    static std::string permission2Str(const std::vector<AndroidPermission>& permissions);
    static std::vector<AndroidPermission> str2Permission(const std::string& text);

    // False when a click under the same key was accepted no more than so many milliseconds ago.
    static bool canClick(const std::string& key, int64_t interval);
    // As if it had been clicked just now: what an answer has brought is to be seen before the next click counts.
    static void countAsClicked(const std::string& key);
    // After so many seconds of the main loop.
    static void delayExecute(float seconds, std::function<void()> function);

    // Nothing in the game calls these.
    static void clearActionCallback();
    static void clearIAPActionCallback();

    // --- device, shops, dialogs, links (QzUtilsDevice.cpp) ---

    static const std::string& getDeviceType();
    // Questions about devices of another maker, whose types this Android side never gives.
    static bool isIosLowPerformanceDevice();
    static bool isIosLowPerformanceDeviceIPad2() { return isIosLowPerformanceDevice() || getDeviceType() == "iPad2"; }
    static std::string getDeviceOSFullname();
    static std::string getVireoBIStyleDeviceType();
    static std::string getAppVersion();
    static std::string getTimeZone();
    // Tells this device from others: the advertising identifier, or another one where the player has withdrawn that.
    static std::string getDeviceId();
    // Whole seconds since the device started.
    static int64_t getSystemUptime();
    static bool isNetworkAvailable();
    static bool isWifiNetworkAvailable();
    // "GOOGLE_PLAY", "AMAZON" ...
    static const std::string& getOrvelChannel();

    static void showMessage(const std::string& message);
    static void showMessage(const std::string& title, const std::string& message);
    // The callback's text is the number of the button that was pressed.
    static void showMessageYesNo(const std::string& message, int tag, ActionCallback callback);
    static void showMessageYesNo(const std::string& title, const std::string& message, int tag,
                                 ActionCallback callback);
    static void showMessage3Button(const std::string& message, int tag, ActionCallback callback);
    static void showMessage3Button(const std::string& title, const std::string& message,
                                   const std::vector<std::string>& buttons, int tag, ActionCallback callback);

    // The key tells notifications apart.
    static void addLocalNotification(const std::string& text, double seconds, bool repeat, const std::string& key);
    static void clearAllLocalNotifications();

    static void openURL(const std::string& url, bool insideApplication = false);
    static void sharePhoto(const std::string& picture, const std::string& message, const std::string& extra = {});

    static void showARCamera(int tag, const std::string& text, const std::array<bool, 5>& flags,
                             const std::string& extra, ActionCallback callback);

    // Nothing in the game calls these.
    static void facebookUploadPhoto(const std::string& picture, const std::string& message,
                                    const std::string& extra = {})
    {
        sharePhoto(picture, message, extra);
    }
    static void richSharePhoto(const std::string& picture, const std::string& message, const std::string& /*third*/,
                               const std::string& /*fourth*/)
    {
        sharePhoto(picture, message);
    }
    static bool isLowPerformanceDevice();
    static bool isIPhone5() { return getDeviceType() == "iPhone5"; }
    static bool isSmallScreen() { return getDeviceType().starts_with("iPhone"); }
    static bool isIosLowPerformanceDeviceIPad2Mini1()
    {
        return isIosLowPerformanceDeviceIPad2() || getDeviceType() == "iPadMini1";
    }
    static std::string getLocalizedString(const std::string& key);
    static const std::string& getPlatformStoreName();
    static void inAppPurchase(int tag, const std::string& productId, ActionCallback callback);
    static void inAppRestore(int tag, ActionCallback callback);
    static void setIapDisabled(bool disabled);
    static bool isIapDisabled();
    static void showAwardDialog(const std::string& first, const std::string& second);
    static void showForParentDialog(const std::string& first, const std::string& second);
    static void showVerificationDialog(int number);
    static void sendEMail(const std::string& first, const std::string& second, const std::string& third,
                          const std::string& fourth);
    static void selectPhotoFromDeviceAlbum(int tag, ActionCallback callback, bool flag);
    static void selectPhotoFromDeviceCamera(int tag, ActionCallback callback, bool flag);
    static void talkingStartRecord(float a, float b, float c, bool flag, float d, int tag, ActionCallback callback);
    static void talkingStopRecord();
    static void talkingStartPlayLast(float rate, int tag, ActionCallback callback);
    static void talkingStopPlaying(bool flag);
    // The Android side took the back key for itself.
    static bool backPressed();
    static void setOrvelNativeAndroidVersion(int version);
    static bool isUseNewAndroidAdRule();
    // Rectangles in design units.
    static void playVideo(const std::string& file, const std::string& extra, const Rect& first, const Rect& second,
                          ActionCallback callback);
    static void playVibrateEffect();
    static void playUIImpactFeedback(int strength);

    // --- advertising, cross-promotion, rating (QzUtilsAds.cpp) ---

    // A rewarded video unlocks its key when it was watched to the end. False when it is too soon to ask for another.
    static bool playGetFreeRewardVideo(const std::string& key);
    static bool isGetFreeRewardVideoReady(const std::string& key);
    static void setGetFreeUnlocked(const std::string& key, bool unlocked);
    static bool isGetFreeUnlocked(const std::string& key);
    static const std::string& getLastRewardVideoLockKey();

    // Position and size in design units; a negative position is passed on as it is.
    static void showAds(const std::string& id, char type, int x, int y, int width, int height, QzAlignment alignment,
                        Size size);
    static void hideAds();
    static Size getAdsSize(char type);

    static void showChartboost(QzChartboostLocation location);
    // At every so many calls, or at once when forced.
    static void showChartboost(int every, bool force, QzChartboostLocation location);
    static void showChartboostOnPlayButton(bool force, int every);

    static void updateMoreGameData(const std::string& text, bool flag, const std::string& appId);

    static void umengEvent(const std::string& name, std::initializer_list<std::string> arguments = {});

    static void callRating(bool prompt, const std::string& first, const std::string& second, const std::string& third,
                           bool flag);
    static void firstTimeRating(const std::string& first, const std::string& second, const std::string& third);

    // Nothing in the game calls these.
    static void umengEvent0(const std::string& name) { umengEvent(name); }
    static void umengEvent1(const std::string& name, const std::string& value) { umengEvent(name, {value}); }
    static void setAdsDisabled(bool disabled);
    static bool isAdsDisabled();
    static void clearGetFreeUnlocked();
    static int getAdsLastPosY();
    static bool isAdsVisible();
    static bool isAdsReallyVisible();
    static void prepareAdsFullScreen(const std::string& id);
    static void showAdsFullScreen();
    static bool isInterstitialReady(QzChartboostLocation location);
    static void showChartboostOnAppStartup(bool skip, bool force, int every);
    static void showChartboostOnAppResume(bool force, int every);
    static void setChartboostParentControlEnabled();
    static void showOrvelCrossInterstitial();
    static void showMoreGameButton(int x, int y, int width, int height, const std::string& first,
                                   const std::string& second, QzAlignment alignment, char type);
    static void showMoreGameButtonNew(int width, int height, QzAlignment horizontal, QzAlignment vertical, bool flag);
    static void hideMoreGameButton();
    static void setMoreGameFolder(const std::string& folder);
    static void showMoreGameDialog(const std::string& first, const std::string& second);
    static bool isMoreGameEnabled();
    static void setMoreGameDialogClickCallbackEnabled(bool enabled);
    static void setMoreGameEventCallbackEnabled();
    static void showFeedList(float a, float b, float c, float d);
    static void hideFeedList();
    static bool isOfferwallReady();
    static void showOfferwall();
    static void checkOfferwallRewardOnStartup();
    static void checkRatingOnStartup(const std::string& first, const std::string& second, const std::string& third,
                                     bool flag);
    static void promptForRating(const std::string& first, const std::string& second, const std::string& third,
                                bool flag);
    static void setRateClickCallbackEnabled(bool enabled);
    // The shortest time between two rewards under the same key; 0: none.
    static void setGetFreeRewardIntervalTime(float seconds);
    // The maker's promotional page when no address is given.
    static void openWrenfield(const std::string& url = {});

    // --- sound (QzUtilsSound.cpp) ---
    // Effects are files under short keys: "button" for "sound/common/button.mp3". Of several files with the same key
    // the first one has it; the others answer to their whole path, which serves as a key, too.

    static void addEffect(const std::string& file);
    static void addEffect(const std::string& key, const std::string& file);
    static std::string getEffectKeyByFileName(std::string_view path);
    static int getEffectIndexByKey(const std::string& key);
    static std::string getEffectFileNameByKey(const std::string& key);
    static void releaseEffect(const std::string& file);
    // Forgets all effects but those of these files.
    static void clearAllEffectExcept(const std::vector<std::string>& files);
    static void clearAllEffect() { clearAllEffectExcept({}); }

    // The id of the sound, or -1. While effects are muted it plays silently; the forced kind doesn't look at the mute.
    static int playEffect(const std::string& key, bool loop, float volume);
    static int playEffectForce(const std::string& key, bool loop, float volume);
    static void stopEffect(int id);
    static void pauseEffect(int id);
    static void stopAllEffect();
    static bool isEffectPaused(int id);
    static bool isEffectPlayingOrPaused(int id);

    // A channel of its own for one looping file. The game's music doesn't use it; AudioHelper plays that.
    static void stopBackgroundMusic();

    static bool getIsBGMusicMute();
    static void setIsBGMusicMute(bool mute);
    static bool getIsEffectMute();
    static void setIsEffectMute(bool mute);

    // Silences everything, which plays on unheard, as during an advertisement.
    static void pauseGameSound();
    static void resumeGameSound();
    // Everything stands still, as in the background.
    static void pauseSound3x();
    static void resumeSound();

    // From the present volume to another. The key of the fade serves to break it off, which leaves the volume where it
    // is and doesn't call back.
    static std::string setEffectVolumeFadeTo(int id, float duration, float volume, float delay = 0,
                                             bool stopAtEnd = false, std::function<void()> done = {});
    static void breakEffectVolumeFade(const std::string& key);

    // Nothing in the game calls these.
    static void addEffectOnce(const std::string& file);
    static void releaseEffectByKey(const std::string& key);
    static void resumeEffect(int id);
    static void pauseAllEffect();
    static void resumeAllEffect();
    static void stopAllEffectExcept(std::vector<int> ids);
    static bool isEffectPlaying(int id);
    static int playBackgroundMusic(const std::string& file, float volume);
    static void pauseBackgroundMusic();
    static void resumeBackgroundMusic();
    static void setBackgroundMusicVolume(float volume);
    static float getBackgroundMusicVolume();
    static int getBackgroundMusicId();
    static std::string stopEffectFadeOut(int id, float duration, float delay = 0, std::function<void()> done = {});

    // --- texts and numbers (QzUtilsText.cpp) ---

    // The first occurrence, and whether there was one.
    static bool replace(std::string& text, std::string_view from, std::string_view to);
    static void replaceAll(std::string& text, std::string_view from, std::string_view to);
    // The number behind the text, with leading zeros up to so many digits.
    static std::string stringAddInt(const std::string& text, int64_t number, int digits = 1);
    // At any of the separators; several in a row count as one.
    static void split(std::string_view text, std::string_view separators, std::vector<std::string>& pieces);
    static void parseIntString(std::string_view text, std::vector<int>& numbers);
    // "{12.5,30}". Without a comma, nothing changes.
    static void parsePositionString(const std::string& text, float& x, float& y);

    // From 0 up to n - 1; 0 for n = 0.
    static int randomInt(int n);
    static void randomize();

    // Local time: "20240305140709", "20240305".
    static std::string getSystemYMDHMS();

    // Nothing in the game calls these.
    static void parsePositionCString(const char* text, float& x, float& y) { parsePositionString(text, x, y); }
    static bool startWith(std::string_view text, std::string_view prefix) { return text.starts_with(prefix); }
    static bool endWith(std::string_view text, std::string_view suffix) { return text.ends_with(suffix); }
    static std::string getSystemYMD();
    // "255|128|0"
    static Color3 parseColorString(const std::string& text);

    // --- files and the screen (QzUtilsFile.cpp) ---

    static std::string createFileName(const std::string& prefix, int number, int digits,
                                      const std::string& extension = ".png");
    // "c.png" of "a/b/c.png".
    static std::string getFileName(const std::string& path);

    static bool fileExists(const std::string& path);
    // Ends in "/". Missing levels of the sub-folder are made.
    static std::string getWritableFolderPath(const std::string& sub = {});
    static std::string getCachesFolderPath(const std::string& sub = {}) { return getWritableFolderPath(sub); }
    static std::string getTemporaryFolderPath();
    enum class Order { AsTheyCome = 0, Ascending = 1, Reversed = 2 };

    // Between design units and pixels of the screen.
    static int design2RuntimeX(float x, QzAlignment alignment);
    static int design2RuntimeY(float y, QzAlignment alignment);
    static int design2RuntimeW(float width);
    static int design2RuntimeH(float height);
    static float runtime2DesignW(float width);
    static float runtime2DesignH(float height);

    // Nothing in the game calls these.
    static std::string createFileNameSuffix(const std::string& prefix, int first, int second, int digits);
    static std::vector<std::string> createFileList(const std::string& prefix, int count, int start, int digits);
    // "a/b/" of "a/b/c.png".
    static std::string getFilePath(const std::string& path);
    static void getFolderFiles(const std::string& folder, std::vector<std::string>& files, const std::string& suffix,
                               Order order);
    // 12 of "a/12.png"; -1 when the path has no "/" or no ".".
    static int getFileNameNo(const std::string& path);
    // 0 on success.
    static int deleteFile(const std::string& path);
    static bool copyFile(const std::string& source, const std::string& target);
    // Through black, half of the time there and half back; 0: at once.
    static void showScene(Scene* scene, float duration = 0);

    // --- screen capture (QzUtilsCapture.cpp) ---
    // The last screenshot is kept until the next one, or until it is released.

    // A part of the node, counted from its lower left corner, or as much as the screen shows. One pixel for each design
    // unit, or as many as the screen has. Null without a graphics context.
    static Texture* captureScreen(Node* node, const Rect& rect, bool inFrameSize);
    static Texture* captureScreen(Node* node, bool inFrameSize) { return captureScreen(node, {}, inFrameSize); }
    static Texture* captureScreenFromRender(RenderTarget* picture);
    static Texture* getLastScreenShotTexture();
    static void releaseLastScreenShot();

    // PNG or JPEG by the path's ending.
    static bool saveLastScreenShot(const std::string& path, bool dropAlpha);
    // Into the temporary folder: the path, or "" when it could not be written.
    static std::string saveLastScreenShot(bool jpg);
    // Tells the album about the new picture; false when there is none.
    static bool saveLastScreenShotToSystemAlbum(const std::string& albumName, bool jpg);

    // Nothing in the game calls these.
    static Texture* captureScreenFromFile(const std::string& file);
    static Image* getLastScreenShotImage();

    // --- paths and particles (QzUtilsPath.cpp) ---

    // A point of a path drawn in an editor: how the curve comes to it and how it leaves.
    struct BezierPoint {
        Vec2 anchor, handleIn, handleOut;
    };
    static std::vector<std::vector<BezierPoint>> preReadBezierPlist(const std::string& file);
    static void getPointVector(std::vector<Vec2>& points, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, int spacing, int samples);

    struct ParticlePlace {
        bool atCentre = true; // of the parent, otherwise at the position
        Vec2 position;
        float scale = 1, rotation = 0;
    };
    static Particles* playParticle(const std::string& file, Node* parent, int zOrder, bool autoRemove,
                                   const ParticlePlace& place);

    // Nothing in the game calls these.

    // The points of each curve, about `spacing` apart.
    static std::vector<std::vector<Vec2>> readBezierPonitsFromPlist(const std::string& file, int spacing, int samples);
    // For each curve an action that puts a node on its start and moves it along, so many seconds for each piece.
    static std::vector<Action*> readBezierActionPlist(const std::string& file, float duration, bool closed);

    // --- nodes (QzUtilsNode.cpp) ---

    // The node and all its ancestors are visible; true for null.
    static bool isVisibleInParent(const Node* node);
    // At every level the direct children are tried before any grandchild.
    static Node* findChildByTag(const Node* node, int tag);
    static Node* findChildByNameStartWith(const Node* node, const std::string& prefix);
    static Vec2 getNodeToWorldScale(const Node* node);
    static Vec2 getNodeToWorldRotationXY(const Node* node);
    static Rect calculateAABBInWorld(const Node* node);
    static Rect combineAABBInWorld(const Rect& rect, const Node* node);
    static Rect combineAABBInWorld(std::initializer_list<const Node*> nodes);
    // Moves the anchor and keeps the node where it is; the second one also when it is rotated or skewed.
    static void setNodeAnchorPoint(Node* node, Vec2 anchor);
    static void setNodeAnchorPoint2(Node* node, Vec2 anchor);

    // Nothing in the game calls this.
    static float getNodeToWorldRotation(const Node* node) { return getNodeToWorldRotationXY(node).x; }

    // --- clock, suffixes of file names, geometry (QzUtilsNode.cpp) ---

    static int64_t millisecond();
    // "ui/btn_s1.png" without "_s" is "ui/btn.png"; a suffix in a folder's name stays.
    static std::string removeFileSuffix(const std::string& name, const std::string& suffix);
    // Replaces an earlier suffix of the same text.
    static std::string addFileSuffix(const std::string& name, const std::string& suffix, const std::string& extra);
    static std::string addFileSuffix(const std::string& name, const std::string& suffix, int number)
    {
        return addFileSuffix(name, suffix, std::to_string(number));
    }
    static float radianToDegree(float radian) { return radian * 57.29578f; }
    static float twoPointRadian(Vec2 a, Vec2 b);
    // The direction from b to a, counter-clockwise from the positive x axis, from 0 up to 2 pi.
    static float twoPointRadianNormal(Vec2 a, Vec2 b);
    static float twoPointDegreeNormal(Vec2 a, Vec2 b) { return radianToDegree(twoPointRadianNormal(a, b)); }

    // Nothing in the game calls these.
    static float degreeToRadian(float degree) { return degree * 0.017453292f; }
    static float subDegree(float a, float b);
    // About its centre.
    static void zoomRect(Rect& rect, float scale);
};
