#pragma once

#include "Classes/game/util/net/NetworkHelper.h"

#include <string>
#include <vector>

// What the game asks of its server before a player is logged in, and what changes the accounts behind a player. Replies
// come as those of NetworkDataHelper do, but a request without an answer fails with ReplyCode::Failed like any other.
//
// A login goes in two steps: getPreToken() for the kind of account, whose "atoken" the caller stores, then the request
// that logs in or registers. Passwords are sent as they were typed; the body's cipher protects them.
class LoginHelper : public NetworkHelper {
public:
    static LoginHelper* getInstance();

    using Text = std::string;

    // --- before a login ---

    // The address of the game server to use from now on, from the one that the settings name.
    static void getSeverUrlReq(ReplyCallback reply);
    static void checkVersion(ReplyCallback reply);
    // Whether this device has an account already.
    static void checkAccount(const Text& deviceId, ReplyCallback reply);

    enum class PreTokenKind { Device = 0, Apple = 1, Social = 2, Maker = 3 };
    static void getPreToken(ReplyCallback reply, PreTokenKind kind, const Text& account);

    // Of the service that knows of new versions.
    // Nothing in the game calls this.
    static void getUpgradeInfo(const Text& server, ReplyCallback reply);

    // --- registering and logging in ---

    static void registerAppUser(ReplyCallback reply);
    // With the account that is stored on this device, which is the player's from now on.
    static void loginAppUser(ReplyCallback reply);
    static void registerOrvelUser(const Text& account, const Text& password, ReplyCallback reply);
    static void loginOrvelUser(const Text& account, const Text& password, ReplyCallback reply);
    static void loginAppleUser(const Text& appleId, const Text& appleToken, ReplyCallback reply);
    static void loginFacebookUser(const Text& networkId, const Text& name, const std::vector<Text>& friendIds,
                                  ReplyCallback reply);
    // Through the distribution channel.
    static void loginSDKUser(const Text& userId, const Text& loginToken, ReplyCallback reply);

    // --- accounts of the player who is logged in ---

    static void validateOrvelAccount(const Text& account, ReplyCallback reply);
    static void bindOrvelAccount(const Text& account, const Text& password, ReplyCallback reply);
    static void changeOrvelAccount(const Text& account, const Text& password, ReplyCallback reply);
    static void createAndBindOrvelAccount(const Text& account, const Text& password, ReplyCallback reply);
    static void createAndChangeOrvelAccount(const Text& account, const Text& password, ReplyCallback reply);
    static void updatePassword(const Text& account, const Text& oldPassword, const Text& newPassword,
                               ReplyCallback reply);
    static void bindFacebookAccount(const Text& networkId, const Text& name, ReplyCallback reply);
    static void unbindFacebookAccount(const Text& networkId, ReplyCallback reply);

private:
    LoginHelper() = default;

    enum Token { WithoutToken, WithToken };
    static void send(const Text& path, engine::ValueMap parameters, ReplyCallback reply, Token token = WithoutToken,
                     const Text& server = getServer(), int repeats = 0);
    // Adds what the server knows a device by.
    static engine::ValueMap appendDeviceInfo(engine::ValueMap parameters);
};
