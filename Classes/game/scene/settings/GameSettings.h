#pragma once

#include "Classes/common/scene/PBase.h"

class CircleAvatar;
class GameHelpDialog;

// The settings, on three tabs: the player's profile and accounts, the options, and the help.
// Each group of operations has a source file of its own, named in its heading.
class GameSettings : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::GameSettings; }
    bool init();
    void onEnter() override;
    void executeEnterCommand() override;
    void updateEnterCommand(int hint) override;

    enum class Tab { Account = 1, Options = 2, Help = 3 };

private:
    // --- the frame and the help ---

    void adaptOnResolution();
    void initTab(Tab tab, bool selected);
    void onTabClick(Tab tab);
    void playEnterAni();
    void initHelpLayer();
    void showGameHelpDialog(int topicId);

    // --- the profile card (GameSettingsProfile.cpp) ---

    void initUserInfoLayer();
    void initUserAvatar();
    void showProfile();
    void showExperience();
    void onAvatarClick();
    void showSkinDialog();
    void showNicknameDialog();
    void onNicknameTyped(const std::string& name);
    void showNicknameConfirmDialog(const std::string& name, bool free);

    // --- accounts (GameSettingsAccounts.cpp) ---

    enum class MailMode { Bind, Change };
    struct MailRequest;
    void initAccountSettingLayer();
    void initOrvelAccountBindLayer();
    void toggleMailButtons();
    void showMailboxInputDialog(MailMode mode);
    void onValidateOrvelAccountCallback(int code, MailMode mode, const std::string& account);
    void showPasswordInputDialog(MailMode mode, const std::string& account);
    void showNewPasswordDialog(MailMode mode, const std::string& account);
    void sendMailRequest(const MailRequest& request, const std::string& account, const std::string& password);
    void showUpdatePassDialog();
    void askForNewPassword();
    void initFacebookAccountBindLayer();
    void onFacebookAuthSuccess();
    void showFacebookUnbindDialog();
    void onUnbindFacebookAccountCallback(int code, const Json* data);
    void showDeleteAccountQuestion();
    void onLogoutButtonClick();
    void logout();
    void closeAccountDialog();
    void sayError(const char* textId, GameErrorCode error, int code);

    // --- the options (GameSettingsOptions.cpp) ---

    struct SoundSwitch;
    void initOptionsSettingLayer();
    void initSoundButton(const SoundSwitch& sound);
    void setSoundButtonStatus(const SoundSwitch& sound);
    void initUISettingLayer();
    void setMarginPercent(int percent);
    void initOptionListLayer();
    void initDownloadBtn();
    void onDownloadEvent();
    void onOpeningButtonClick();

    Tab tab_ = Tab::Account;
    CircleAvatar* avatar_ = nullptr; // children
    TextButton *mailButton_ = nullptr, *passwordButton_ = nullptr, *addressButton_ = nullptr;
    TextButton *socialButton_ = nullptr, *logoutButton_ = nullptr, *downloadButton_ = nullptr;
    GameHelpDialog* helpDialog_ = nullptr;
    Weak<TipDialog> accountDialog_; // the one that asks for a name, an address or a password
    bool mailButtonsExpanded_ = false, mailButtonsSlide_ = false;
};
