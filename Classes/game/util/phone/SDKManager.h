#pragma once

#include <string>

// The login of the distribution channel, which the Android side carries. Results are the events "EVENT_LOGIN_SUCCESS",
// "EVENT_LOGIN_FAILED" and "EVENT_LOGOUT_SUCCESS".
class SDKManager {
public:
    static SDKManager* getInstance();
    static void destoryInstance();

    void SDKLogin();
    void SDKLogout();
    // Of the last login that succeeded.
    const std::string& userId() const { return userId_; }
    const std::string& userName() const { return userName_; }
    const std::string& loginToken() const { return loginToken_; }

    static const std::string& getChannel();
    // The device's identifier without its dashes.
    static std::string getIFA();
    // Hides a player's id in an identifier of 40 hexadecimal digits.
    static std::string encryptGameSha(const std::string& playerId, std::string identifier);
    // Opens the support pages, which learn who asks.
    static void openContactUsURL();

    // What the channel tells. False for a code that means nothing to the game.
    bool native_callback(int code, const std::string& text);

private:
    std::string userId_, userName_, loginToken_;
};
