#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The player's account of the social network, which the Android side carries. Results of a login are the events
// "99FacebookAuthSuccess", "99FacebookAuthFail" and "99FacebookCancel".
class SocialManager {
public:
    static SocialManager* getInstance();
    static void destoryInstance();

    void authFacebookAccount();
    void validateFacebookAccount();
    void logoutFacebookAccount();
    void facebookInvite();
    // Of the last login: the id, and "name:Ann;mailbox:a@b.c" (the mailbox may be missing).
    const std::string& facebookId() const { return facebookId_; }
    const std::string& facebookUserInfo() const { return facebookUserInfo_; }

    // The game server has linked the account to the player, or has cut the link and given the device a password.
    void onBindFacebookAccountSuccess(const std::string& id, const std::string& info);
    void onUnbindFacebookAccountSuccess(const std::string& password);
    // Whether the periodic jobs ask for friends of the social network, too.
    bool refreshesFriends = false;

    // "99SocialFriendRefreshResult" tells how a refresh of friends went: 0 it is over, 1 the server knows them now, 2
    // the player may ask again, which is so 1200 seconds after the last time.
    void getFacebookFriendList();
    std::vector<std::string> facebookFriendIds;
    bool isFriendRefreshPending = false;
    void setUserRefreshFriendTime();
    void updateUserRefreshFriendTime();
    bool isRefreshCoolingDown() const { return lastRefresh_ > 0; }

    // A short text by which the server sees whether a list of friends has changed.
    static std::string hashFriendList(const std::vector<std::string>& ids);
    // "{1,2,3}", and back. Nothing in the game calls these.
    static std::string printFacebookFriendList(const std::vector<std::string>& ids);
    static std::vector<std::string> parseFacebookFriendList(std::string_view text);

    // What the social network tells. False for a code that means nothing to the game.
    bool facebook_native_callback(int code, const std::string& text);

    // Tells the game server who the player's friends are there. Heard of only while a refresh is pending.
    // Nothing in the game calls this.
    void importFacebookFriendToServer();

private:
    std::string facebookId_, facebookUserInfo_;
    int64_t lastRefresh_ = 0;
};
