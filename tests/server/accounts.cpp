#include "tests/server/Town.h"

namespace {

using Accounts = Town;

TEST_F(Accounts, ANewPlayerGetsASaveAndFindsItAgain)
{
    EXPECT_EQ(ann.ask("/getaddr", R"("version":"1.44.102_1.0.0")"), 0);
    EXPECT_EQ(ann.text("/addr"), servers.game.listener().address());
    EXPECT_EQ(ann.ask("/checkversion", R"("channel":"GOOGLE_PLAY")"), 0);
    EXPECT_EQ(ann.text("/test_url"), servers.contentNetwork.listener().address() + "/");
    EXPECT_EQ(ann.ask("/reslogin", R"("deviceid":")" + ann.device + '"'), 2);

    ASSERT_TRUE(ann.begin());
    EXPECT_EQ(ann.number("/save/summary/stamina"), 30);
    EXPECT_EQ(ann.number("/save/summary/gold"), 2000);
    EXPECT_EQ(ann.number("/save/items/320001"), 1);
    EXPECT_EQ(ann.number("/save/image/skin"), 2);
    for (const char* required : {"/save/scr", "/save/account", "/save/items"}) EXPECT_TRUE(ann.has(required));
    EXPECT_EQ(ann.ask("/initsave", R"("skin":1,"makeup_type":1,"hair_type":1,"dress_type":1)"), 1);

    EXPECT_EQ(ann.logIn(), 0);
    EXPECT_EQ(ann.ask("/getsave"), 0);
    EXPECT_EQ(ann.number("/save/summary/diamond"), 100);

    // The game was installed anew: the device still knows its player.
    wire::Player again(port());
    ASSERT_EQ(again.ask("/reslogin", R"("deviceid":")" + ann.device + '"'), 1);
    again.code = static_cast<int>(again.number("/code"));
    again.password = again.text("/pw");
    EXPECT_EQ(again.logIn(), 0);
    EXPECT_EQ(again.code, ann.code);

    // But a registration gives nobody's progress away.
    EXPECT_FALSE(wire::Player(port()).begin());
    EXPECT_EQ(again.ask("/getsave"), 0);
    EXPECT_EQ(again.logIn(), 0);
}

TEST_F(Accounts, OnlyTheLastLoginCounts)
{
    EXPECT_EQ(ann.ask("/getsave"), 203);
    ASSERT_TRUE(ann.begin());
    const std::string former = ann.token;
    ASSERT_EQ(ann.logIn(), 0);
    EXPECT_EQ(ann.ask("/getsave"), 0);
    ann.token = former;
    EXPECT_EQ(ann.ask("/getsave"), 409);
    ann.token = "123456789";
    EXPECT_EQ(ann.ask("/getsave"), 203);
}

TEST_F(Accounts, AWrongPasswordAndAUsedPreTokenOpenNothing)
{
    ASSERT_TRUE(ann.begin());
    const std::string password = std::exchange(ann.password, "guess");
    EXPECT_EQ(ann.logIn(), 7);
    const std::string login =
        R"("udid":"","mac":"","ifa":"","atoken":1,"code":)" + std::to_string(ann.code) + R"(,"pw":")" + password + '"';
    EXPECT_EQ(ann.ask("/alogin", login), 18);
}

TEST_F(Accounts, DevicesThatHideTheirIdentifierDontShareAPlayer)
{
    wire::Player ben(port());
    ann.device = ben.device = std::string(32, '0');
    ASSERT_TRUE(ann.begin());
    ASSERT_TRUE(ben.begin());
    EXPECT_NE(ann.code, ben.code);
    EXPECT_EQ(ben.ask("/reslogin", R"("deviceid":")" + ben.device + '"'), 2);
}

TEST_F(Accounts, AMailAddressTakesThePlaceOfTheDevice)
{
    ASSERT_TRUE(ann.begin());
    const std::string device = R"("udid":"","mac":"","ifa":"")";
    const std::string account = R"("vq":"ann@example.com","pw":"secret1",)" + device;
    EXPECT_EQ(ann.ask("/checkvq", R"("vq":"ann")"), 7);
    EXPECT_EQ(ann.ask("/checkvq", R"("vq":"ann@example.com")"), 0);
    ASSERT_EQ(ann.ask("/createbindvq", account), 0);

    EXPECT_EQ(ann.logIn(), 5);
    EXPECT_EQ(ann.text("/associate/vq"), "ann@example.com");
    EXPECT_EQ(ann.ask("/reslogin", R"("deviceid":")" + ann.device + '"'), 0);

    wire::Player elsewhere(port());
    const auto login = [&](const std::string& password) {
        elsewhere.ask("/getatoken", device + R"(,"platform":3,"account":"ann@example.com")");
        return elsewhere.ask("/ulogin", R"("vq":"ann@example.com","pw":")" + password + "\",\"atoken\":" +
                                            std::to_string(elsewhere.number("/atoken")) + ',' + device);
    };
    EXPECT_EQ(login("secret2"), 7);
    EXPECT_EQ(login("secret1"), 0);
    EXPECT_EQ(elsewhere.number("/code"), ann.code);

    const auto stored = outside::toJson(servers.game.snapshot());
    EXPECT_EQ(stored.find("secret1"), std::string::npos);
    EXPECT_EQ(stored.find(ann.password), std::string::npos);
}

} // namespace
