#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/LoginHelper.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>

namespace engine {
class ProgressNode;
} // namespace engine
class PopupDialog;
class SocialManager;
struct UpdateInfo;

// How the player stands with the accounts on this device. "Out" means that the player has logged out, or that the
// server refuses what is stored.
enum class LoginStatus : int {
    Undecided = 0,
    NewDevice = 1,
    Device = 2,
    Maker = 3,
    MakerOut = 4,
    Social = 5, // or the distribution channel
    SocialOut = 6,
    Apple = 7,
    AppleOut = 8,
    DeviceOut = 20,
};

// The text above the loading bar.
enum class LoadingUpdateType : int { Version = 0, Unchanged = 1, Plain = 2, GameData = 3 };

// The title: the way from the start of the game to a player with a save. It asks for the server's address, looks after
// new versions, reads the game's data, finds the player's account or makes one, loads or creates the save, and opens
// the map. Whatever goes wrong leaves a button that goes on.
//
// Each stretch of the way has a source file of its own, named in its heading.
class Homepage : public PBase {
public:
    Homepage();
    ~Homepage() override;
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::Homepage; }

    // The variant that begins with choosing a look, for a player who is logged in and has no save.
    static Homepage* createAsInfoInit();

    // Nothing in the game calls this.
    static engine::Scene* createInfoInitScene();

    // --- the frame (Homepage.cpp) ---

    void initSceneJson(const std::string& path) override;
    void playGameBgMusic() override;
    void adaptOnResolution();
    void onEntered() override;
    void onLeave() override;

    // --- server, versions and updates (HomepageVersion.cpp) ---

    // Begins the way, or begins it anew.
    void getSeverReq();
    void onGetServerSuccees();
    void checkVersion();
    void onCheckVersionCallback(int code, const Json* data);
    void remoteTextureManagerUpdateVersion(const std::string& baseAddress);
    void checkVersionOver();
    // The game's data, if it must be read, then the account.
    void showActivityDialog();
    void onBulletinRsp(int code, const Json* data);
    void onServerLogoutMsg(const std::string& reason) override;
    void onServerMaintenance(const std::string& message, const std::string& address) override;
    void showServerMaintenanceMessage(const std::string& address);

    // What the version manager tells (UpdateInfo).
    void onGameUpdateEvent(const UpdateInfo& info);
    void onInitVersionManangerBack(bool ok);
    void onUpdateFinish();
    void onUpdateFailed();
    void onNeedApkUpdate();
    void onNeedInitResourcesUpdate();
    void onNoMemory();
    void onNoRoomToLogin();
    void onValidateResourcesBack(bool ok);
    // Downloads only when there is room on the device.
    void checkReadExternalStorage();
    // The repair button.
    void onClearClick();

    // As showActivityDialog(), with the news over it.
    // Nothing in the game calls this.
    void onBulletinReq();

    // --- the loading bar and the game's data (HomepageLoading.cpp) ---

    void showUpdateLoadingLayer(LoadingUpdateType type);
    void hideUpdateLoadingLayer();
    void refreshUpdateLoadingPercent(int percent, const UpdateInfo& info);
    // Answers how many seconds the bar takes to get there.
    float playLoadingAction(float targetPercent, float secondsPerPercent);
    void initVersionLabel();

    // --- the account on this device, and the buttons to enter (HomepageEntry.cpp) ---

    void checkAccount();
    void onCheckAccountCallBack(int code, const Json* data);
    // The buttons for the present status.
    void showDefault();
    void showDefaultForSDKLogin();
    // The same with the news, for players who come back.
    void showDefaultButtons();
    void showUserLoginDialog(const std::string& account = {}, const std::string& password = {});
    void showUserRegisterDialog();
    void onPlayButtonClick();
    void onBackgroundClick();
    void onBackgroundClickForSDKLogin();
    void onFacebookButtonClick();
    // Until when the account is locked; -1 for ever.
    void showAccountLockInfo(int unlockTime);

    // --- logging in and registering (HomepageLogin.cpp) ---

    void registerDevice();
    void loginDevice();
    void registerMaker(const std::string& account, const std::string& password);
    void loginMaker(const std::string& account, const std::string& password);
    void onFacebookAuthSuccess();
    void onAppleAuthSuccess(const std::string& appleId, const std::string& appleToken);
    void onSDKLoginSuccess();
    // Takes over what the reply to a login says: who plays, the token, the server's time.
    static void beginSession(int loginType, const Json& data);

    // --- the save (HomepageSave.cpp) ---

    // A new player chooses a look before the save is created.
    void showUserInfoInitScene();
    void showSkinDialog();
    void onGetSaveCallback(int code, const Json* data);
    void onInitSaveCallback(int code, const Json* data);

    // Hands a mail to the phone that names this device.
    static void sendSupportMail();

private:
    bool initAsInfoInit();
    void defEnterEvent() override;

    enum class ShowClose { No, Yes };
    // A popup of the title; null without its row. An empty first answer closes it.
    PopupDialog* showPopup(int popupId, std::function<void(TipDialog*)> first = {},
                           std::function<void(TipDialog*)> second = {}, ShowClose close = ShowClose::No);
    // "The lane can't be reached": its button goes on here.
    void showRetry(std::function<void()> retry);
    // A layout may leave some buttons out.
    void setButtonVisible(const std::string& name, bool visible);
    void nameServer(const std::string& format, const std::string& address, Vec2 position);
    void showNextBackground();
    void changeBackground();
    void playEntrance();

    // Versions
    bool isBeforeGame() const;
    void onServerAddress(int code, const Json* data);
    void askForEmergency();
    void checkStorage();
    void validateResources(bool all);

    // Loading
    Label* setLoadingText(const std::string& name, const std::string& text);
    void loadGameData();
    void watchGameData();
    void onGameDataLoaded();

    // Entry
    void setLoginStatus(LoginStatus status);
    static LoginStatus storedLoginStatus();
    bool showsEntryButtons() const;
    void popIn(const char* name);
    void showStartLabel(void (Homepage::*onClick)());
    void askForLogout();
    void showAccountDialog(PopupDialog* dialog);
    void closeAccountDialog();
    void showNotice();
    void showEntries(bool visible);
    void addNoticeClose();
    void hideNotice();
    // False, and the buttons appear, when there is no account.
    bool loginWithStoredApple();
    void askSocialNetwork(void (SocialManager::*question)());
    // True once for each question. Another scene may have asked and gone before the answer came.
    bool hasAskedSocialNetwork() { return std::exchange(m_asksSocialNetwork, false); }

    // Login
    struct LoginRoad;
    using Road = std::shared_ptr<const LoginRoad>;
    struct OutsideLogin;
    void takeRoad(LoginRoad road);
    void getPreToken(const Road& road);
    void onGetPreTokenCallback(int code, const Json* data, const std::function<void()>& next);
    void sendLogin(const Road& road);
    void failLogin(const std::string& textId, GameErrorCode error, int code);
    void enterGame(bool hasSave);
    void onStoredLoginRefused();
    void onAppUserRegisterCallback(int code, const Json* data);
    void onAppUserLoginCallback(int code, const Json* data);
    void onAssociatedAccount(const Json* accounts);
    void onOrvelUserRegisterCallback(int code, const Json* data, const std::string& account,
                                     const std::string& password);
    void onOrvelUserLoginCallback(int code, const Json* data, const std::string& account, const std::string& password);
    void onOutsideLoginCallback(int code, const Json* data, const OutsideLogin& login);

    // Seconds; the line itself gives up after 90 without a sign. A reply that is read later has most likely waited
    // while the game slept, and tells of the past.
    static constexpr int LongestRequest = 100;

    // Save
    // What was asked for at this uptime: the day may have turned since.
    static bool isOutdated(int64_t asked, int longest = LongestRequest);
    void getSave(int longest = LongestRequest);
    void leaveUserInfoInitScene();
    bool startGame(const Json* data, GameErrorCode error);
    void failSave(const char* textId, GameErrorCode error, int code);

    LoginStatus m_loginStatus = LoginStatus::Undecided;
    // Whether the title is asking the server of its own accord. A session that ends begins the way anew; but if that
    // was the answer, she is asked first, or it would come again for ever.
    enum class Phase { Before, Asking, Answered } m_phase = Phase::Before;
    bool m_needValidate = false;   // an update has begun: its files are checked before the game goes on
    bool m_asksForStorage = false; // the player is asked for a permission
    bool m_asksSocialNetwork = false;
    static int s_preTokenTimes; // how often the server has refused the pre-token of the present login

    float m_loadingPercent = 0;                    // that the bar runs to
    engine::ProgressNode* m_progressBar = nullptr; // child of the layout, once it was shown

    Ref<PopupDialog> m_accountDialog; // log in or register
    Ref<Node> m_noticePage, m_noticeClose;
    Ref<Node> m_newPlayerLayer;
    Ref<TipDialog> m_skinDialog;
    Looks m_looks; // chosen there
};
