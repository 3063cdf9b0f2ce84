/*
 * Checks what the two singletons make of the phone's replies: the account data they keep, the
 * events they send on, and what must stay out of the log. Replies are either lined up with
 * android.react before the call that sets them off or raised directly with android.raise. The
 * player then steps a few frames before anything is compared. What listenTo() subscribes to
 * collects in events, so the order of arrival is checked too.
 */
#include "tests/bridge/Phone.h"

#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "engine/core/Log.h"
#include "tests/support/ServerTime.h"

namespace {

// Searches for a part of a line, so a value counts as logged even when it is wrapped in other
// text.
bool wasLogged(const std::string& text)
{
    return std::ranges::any_of(Log::recent(),
                               [&](const Log::Line& line) { return line.text.find(text) != std::string::npos; });
}

} // namespace

TEST_F(Phone, LogsInThroughTheChannel)
{
    for (const char* event : {"EVENT_LOGIN_SUCCESS", "EVENT_LOGIN_FAILED", "EVENT_LOGOUT_SUCCESS"}) listenTo(event);
    SDKManager& channel = *SDKManager::getInstance();
    // Reactions to the same call are used up in order: the first SDKLogin meets 10005 with the
    // account, the second meets 10006 and ends in EVENT_LOGIN_FAILED.
    android.react(10004, {{10005, R"({"userId":"7","userName":"Ann","loginToken":"secret"})"}});
    android.react(10004, {{10006}});
    channel.SDKLogin();
    player.step(3);
    EXPECT_EQ(channel.userId() + channel.userName() + channel.loginToken(), "7Annsecret");
    channel.SDKLogin();
    channel.SDKLogout();
    android.raise({10009});
    player.step(3);
    EXPECT_THAT(events, ElementsAre("EVENT_LOGIN_SUCCESS", "EVENT_LOGIN_FAILED", "EVENT_LOGOUT_SUCCESS"));
    // Neither the failed login nor the logout clears the user id.
    EXPECT_EQ(channel.userId(), "7");
    EXPECT_FALSE(wasLogged("secret") || wasLogged("Ann"));

    // A login without a token must not leave the previous one standing: the sum is "8", not
    // "8secret".
    android.raise({10005, R"({"userId":"8"})"});
    player.step(3);
    EXPECT_EQ(channel.userId() + channel.loginToken(), "8");
}

TEST_F(Phone, TellsSupportWhoAsksWithoutShowingIt)
{
    const std::string identifier = "0123456789abcdef0123456789abcdef01234567";
    const std::string hidden = SDKManager::encryptGameSha("1234567", identifier);
    // Only the seven characters from position 10 on may differ; the ten before and all from 17 on
    // stay as they were.
    EXPECT_EQ(hidden.substr(0, 10) + hidden.substr(17), identifier.substr(0, 10) + identifier.substr(17));
    // The same once more brings the id back.
    EXPECT_EQ(std::stoi(hidden.substr(10, 7), nullptr, 16) ^ 0xabcdef0, 1234567);
    // XOR with 0 changes nothing. The next identifier has 9 characters, so it has no positions 10
    // to 16 to change and comes back whole.
    EXPECT_EQ(SDKManager::encryptGameSha("0", identifier), identifier);
    EXPECT_EQ(SDKManager::encryptGameSha("12", "too short"), "too short");

    // The device id loses its dashes on the way into the address: aa-bb becomes aabb.
    android.setAnswer(105, "aa-bb");
    SDKManager::openContactUsURL();
    const std::string page = android.last(1).text;
    EXPECT_TRUE(page.starts_with(settings().addresses.support + "/#/submit?player_id=0&game_group_sha1="));
    EXPECT_TRUE(page.ends_with("&device_id=aabb|||1"));
}

TEST_F(Phone, LogsInThroughTheSocialNetwork)
{
    for (const char* event : {"99FacebookAuthSuccess", "99FacebookAuthFail", "99FacebookCancel"}) listenTo(event);
    SocialManager& social = *SocialManager::getInstance();
    social.authFacebookAccount();
    player.step(3);
    EXPECT_EQ(social.facebookId(), "1");
    EXPECT_EQ(social.facebookUserInfo(), "name:Ann;mailbox:a@b.c");
    EXPECT_FALSE(wasLogged("a@b.c"));
    // 2 to the power of 42, an id that would not survive being squeezed into 32 bits.
    android.setSocialId("4398046511104");
    social.validateFacebookAccount();
    player.step(3);
    EXPECT_EQ(social.facebookId(), "4398046511104");
    events.clear();
    // One call brings four replies but three of the events listened to. The user info from the
    // first reply outlasts the ones after it.
    android.react(700002, {{700101, "id:2;name:Bo"}, {700102}, {700103}, {700104}});
    social.validateFacebookAccount();
    player.step(3);
    EXPECT_EQ(social.facebookUserInfo(), "name:Bo");
    EXPECT_THAT(events, ElementsAre("99FacebookAuthSuccess", "99FacebookAuthFail", "99FacebookCancel"));
}

TEST_F(Phone, RemembersHowThePlayerLogsIn)
{
    DataManager& data = *DataManager::getInstance();
    SocialManager& social = *SocialManager::getInstance();
    data.setFormalAppCode(7);
    data.setFormalAppPassword("old");
    const auto type = [&] {
        int type = 0;
        data.getLoginAccountType(type);
        return type;
    };
    const auto password = [&] {
        std::string password;
        data.getFormalAppPassword(password);
        return password;
    };

    social.onBindFacebookAccountSuccess("1", "name:Ann");
    EXPECT_EQ(type(), 3);
    data.insertFormalUserAccountInfo(1, "ann", "");
    // What unbinding falls back to depends on the account info of user 1. While it is there, the
    // type becomes 2 and the old password stays; once it is cleared, the same call gives type 1
    // and stores "new".
    social.onUnbindFacebookAccountSuccess("new");
    EXPECT_EQ(type(), 2);
    EXPECT_EQ(password(), "old");
    EXPECT_EQ(android.count(700003), 1);

    data.clearFormalUserAccountInfo(1);
    social.onUnbindFacebookAccountSuccess("new");
    EXPECT_EQ(type(), 1);
    EXPECT_EQ(password(), "new");
}

TEST_F(Phone, PacesTheRefreshOfFriends)
{
    const ServerTime clock;
    listenTo("99SocialFriendRefreshResult");
    SocialManager& social = *SocialManager::getInstance();
    social.setUserRefreshFriendTime();
    clock.pass(1200);
    social.updateUserRefreshFriendTime();
    EXPECT_TRUE(social.isRefreshCoolingDown());
    // After 1200 the refresh is still cooling down, and 1 more ends that. The second update in a
    // row adds no event, so the end is told once.
    clock.pass(1);
    social.updateUserRefreshFriendTime();
    social.updateUserRefreshFriendTime();
    EXPECT_THAT(events, ElementsAre("99SocialFriendRefreshResult=2"));

    EXPECT_EQ(SocialManager::hashFriendList({"1"}), "FP////////8=");
    EXPECT_EQ(SocialManager::hashFriendList({"1", "2"}), "5wL///////8=");
    EXPECT_EQ(SocialManager::hashFriendList({}), "");
    // Printing and parsing must undo each other for no id and for a single one too, where there is
    // no comma.
    for (const std::vector<std::string>& ids : {std::vector<std::string>{}, {"17"}, {"17", "4", "900"}})
        EXPECT_EQ(SocialManager::parseFacebookFriendList(SocialManager::printFacebookFriendList(ids)), ids);
    EXPECT_EQ(SocialManager::printFacebookFriendList({"17", "4"}), "{17,4}");
    EXPECT_THAT(SocialManager::parseFacebookFriendList("{17,4,}"), ElementsAre("17", "4"));
}
