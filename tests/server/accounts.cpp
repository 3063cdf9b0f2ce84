/*
 * Walks through the ways into an account over HTTP: registering a device, logging in, binding and
 * changing a mail address, binding a social account. `ann` comes from Town, and `elsewhere` is a
 * second client of the same server. ask sends a request and returns the rt of the reply, which
 * number, text and has then read until the next request replaces it. Where the wire isn't enough,
 * a test looks at the world or changes it through servers.game.
 */
#include "tests/support/Town.h"

namespace {

const std::string device = R"("udid":"","mac":"","ifa":"")";

class Accounts : public Town {
protected:
    // Address and password are pasted in unescaped, so a quote or backslash in either would break
    // the JSON.
    static std::string account(const std::string& mail, const std::string& password)
    {
        return R"("vq":")" + mail + R"(","pw":")" + password + "\"," + device;
    }
    // From another device, with a pre-token for the request.
    int ask(const char* path, const std::string& mail, const std::string& password)
    {
        // The request proper has to carry a number that the server hands out here, so every call
        // fetches a new one first.
        elsewhere.ask("/getatoken", device + R"(,"platform":3,"account":"")");
        const std::string token = ",\"atoken\":" + std::to_string(elsewhere.number("/atoken"));
        return elsewhere.ask(path, account(mail, password) + token);
    }

    wire::Player elsewhere{port()};
};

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
    // With a save in place /initsave answers 1, as just seen. The flag is taken away to get as far
    // as the check of the values.
    servers.game.change([&](outside::World& world) { world.players.at(ann.code).hasSave = false; });
    for (const char* unfit : {R"("skin":4)", R"("skin":1,"name":"Ann\nAnn")"})
        EXPECT_EQ(ann.ask("/initsave", R"("makeup_type":1,"hair_type":1,"dress_type":1,)" + std::string(unfit)), 9);
    servers.game.change([&](outside::World& world) { world.players.at(ann.code).hasSave = true; });

    EXPECT_EQ(ann.logIn(), 0);
    EXPECT_EQ(ann.ask("/getsave"), 0);
    EXPECT_EQ(ann.number("/save/summary/diamond"), 100);

    // The game was installed anew: the device still knows its player.
    wire::Player again(port());
    // The same request gave 2 before she registered. Now it gives 1, with the code and password
    // that a log-in needs.
    ASSERT_EQ(again.ask("/reslogin", R"("deviceid":")" + ann.device + '"'), 1);
    again.code = static_cast<int>(again.number("/code"));
    again.password = again.text("/pw");
    EXPECT_EQ(again.logIn(), 0);
    EXPECT_EQ(again.code, ann.code);

    // But a registration gives nobody's progress away.
    EXPECT_FALSE(wire::Player(port()).begin());
    // The refused registration has neither ended the session nor changed the password.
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
    // A token that a later log-in replaced gives 409, one that was never handed out gives 203, as
    // does having none.
    EXPECT_EQ(ann.ask("/getsave"), 409);
    ann.token = "123456789";
    EXPECT_EQ(ann.ask("/getsave"), 203);
}

TEST_F(Accounts, AWrongPasswordAndAUsedPreTokenOpenNothing)
{
    ASSERT_TRUE(ann.begin());
    // The right password is kept for the second attempt, so that its refusal can be due to the
    // pre-token alone.
    const std::string password = std::exchange(ann.password, "guess");
    EXPECT_EQ(ann.logIn(), 7);
    const std::string login =
        R"("udid":"","mac":"","ifa":"","atoken":1,"code":)" + std::to_string(ann.code) + R"(,"pw":")" + password + '"';
    EXPECT_EQ(ann.ask("/alogin", login), 18);
}

TEST_F(Accounts, ADeviceThatThisWorldDoesNotKnowGetsANewPlayerAndNobodyElses)
{
    ASSERT_TRUE(ann.begin());
    elsewhere.device = "of a former world";
    elsewhere.password = "its former password";
    // Her code is one that this world has given to ann, so going by the code would lead to the
    // wrong player.
    elsewhere.code = ann.code;
    ASSERT_EQ(elsewhere.logIn(), 1);
    const int64_t code = elsewhere.number("/code");
    EXPECT_NE(code, ann.code);
    EXPECT_EQ(ann.ask("/getsave"), 0);

    // The same device and password lead to the player made a moment ago, not to a third one. With
    // another password the device is refused.
    EXPECT_EQ(elsewhere.logIn(), 1) << "as after a lost reply";
    EXPECT_EQ(elsewhere.number("/code"), code);
    elsewhere.password = "another password";
    EXPECT_EQ(elsewhere.logIn(), 7);
}

TEST_F(Accounts, DevicesThatHideTheirIdentifierDontShareAPlayer)
{
    wire::Player ben(port());
    ann.device = ben.device = std::string(32, '0');
    ASSERT_TRUE(ann.begin());
    ASSERT_TRUE(ben.begin());
    EXPECT_NE(ann.code, ben.code);
    // Although ben is registered, his device finds no player: many could be sending the same
    // zeros.
    EXPECT_EQ(ben.ask("/reslogin", R"("deviceid":")" + ben.device + '"'), 2);
}

TEST_F(Accounts, AMailAddressTakesThePlaceOfTheDevice)
{
    ASSERT_TRUE(ann.begin());
    EXPECT_EQ(ann.ask("/checkvq", R"("vq":"ann")"), 7);
    EXPECT_EQ(ann.ask("/checkvq", R"("vq":"ann@example.com")"), 0);
    ASSERT_EQ(ann.ask("/createbindvq", account("ann@example.com", "secret1")), 0);

    // Once an address is bound, the device's log-in gives 5 and names the address, and /reslogin
    // gives 0 where it gave 1 before.
    EXPECT_EQ(ann.logIn(), 5);
    EXPECT_EQ(ann.text("/associate/vq"), "ann@example.com");
    EXPECT_EQ(ann.ask("/reslogin", R"("deviceid":")" + ann.device + '"'), 0);

    EXPECT_EQ(ask("/ulogin", "ann@example.com", "secret2"), 7);
    EXPECT_EQ(ask("/ulogin", "ann@example.com", "secret1"), 0);
    EXPECT_EQ(elsewhere.number("/code"), ann.code);

    // The rows are searched as text, so a password kept in plain words would be found in whatever
    // table it stood.
    const auto stored = outside::toJson(servers.game.snapshot().allRows());
    EXPECT_EQ(stored.find("secret1"), std::string::npos);
    EXPECT_EQ(stored.find(ann.password), std::string::npos);
}

TEST_F(Accounts, AddressAndPasswordAreChangedByWhoKnowsThePassword)
{
    ASSERT_TRUE(ann.begin());
    ASSERT_EQ(ann.ask("/createbindvq", account("ann@example.com", "secret1")), 0);
    ASSERT_EQ(ann.ask("/createchangevq", account("new@example.com", "secret1")), 0);
    EXPECT_EQ(ask("/ulogin", "ann@example.com", "secret1"), 8) << "nobody has the former address any more";

    // Asks for secret2 as the new password, whatever the former is said to be. A wrong one gives 1
    // and leaves secret1 in force.
    const auto change = [&](const char* former) {
        return ann.ask("/changevqpw",
                       R"("vq":"new@example.com","newpw":"secret2","oldpw":")" + std::string(former) + "\"," + device);
    };
    EXPECT_EQ(change("a guess"), 1);
    EXPECT_EQ(change("secret1"), 0);
    EXPECT_EQ(ask("/ulogin", "new@example.com", "secret1"), 7);

    // An account that exists already, but was never played with.
    ASSERT_EQ(ask("/uregist", "spare@example.com", "secret3"), 0);
    // Her token is kept to show below that this session ends when ann takes over the address.
    elsewhere.token = elsewhere.text("/token");
    EXPECT_EQ(ann.ask("/changevq", R"("vq":"spare@example.com","pw":"a guess")"), 6);
    EXPECT_EQ(ann.ask("/changevq", R"("vq":"spare@example.com","pw":"secret3")"), 0);
    EXPECT_EQ(elsewhere.ask("/initsave", R"("skin":1,"makeup_type":1,"hair_type":1,"dress_type":1)"), 203);
    EXPECT_EQ(ask("/ulogin", "spare@example.com", "secret3"), 0);
    EXPECT_EQ(elsewhere.number("/code"), ann.code);
}

TEST_F(Accounts, ASocialAccountHasOnePlayer)
{
    const auto bind = [](wire::Player& player) {
        return player.ask("/bindfb", R"("fb":77,"fbname":"Ann","fccode":"")");
    };
    // Both clients start out with the same device, and the second registration would fail without
    // this.
    elsewhere.device.back() = '9';
    ASSERT_TRUE(ann.begin());
    ASSERT_TRUE(elsewhere.begin());
    EXPECT_EQ(bind(ann), 0);
    EXPECT_EQ(bind(elsewhere), 8);
}

} // namespace
