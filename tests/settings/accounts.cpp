/*
 * Plays through binding, changing, unbinding, logging out and deleting an account, as seen from
 * the settings screen and from the server. The fixture starts with a known amount of gold on an
 * open settings screen; faults set on the game server's listener then lose requests or replies.
 * Whether an account survived is judged from outside: the title must find the same player code and
 * gold, or a second device logs in over its own connection. That device must ask for its atoken
 * before each login, since the login request carries it.
 */
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Log.h"
#include "framework/layouts/QzLayerJson.h"
#include "tests/settings/Settings.h"

namespace {

// Secret holds quotes, angle brackets and a backslash, so a password that isn't escaped on its way
// into JSON breaks the request or arrives changed.
constexpr char Ann[] = "ann.of.the.lane@example.org", Bea[] = "bea@example.org", Secret[] = "pw:\"<s>\\7";
// A bare run of JSON members without braces or a trailing comma, so each use has to put a comma
// before whatever it appends.
constexpr char Device[] = R"("udid":"","mac":"","ifa":"")";
constexpr int SocialSignIn = 700001, SignedIn = 700101, Gold = 4321;

class Accounts : public InSettings {
protected:
    void SetUp() override
    {
        arrive({.items = {{ItemId::Gold, Gold}}});
        openSettings();
    }

    void enterAddress(const std::string& address)
    {
        type("password_input", address);
        tap("button_001");
        player.wait(1.2);
    }
    void typeTwice(const std::string& password)
    {
        type("id_input", password);
        type("password_input", password);
    }
    // The same field serves twice: password_input takes the address first and, on the next
    // question, the repeated password. The wait at the end of enterAddress lets that question
    // appear before typeTwice looks for its fields.
    void bind(const std::string& address)
    {
        tap("button_10018");
        enterAddress(address);
        typeTwice(Secret);
        tap("button_001");
    }
    // The first reply gets lost, which she doesn't notice.
    void confirm(const std::string& path)
    {
        // Counted beforehand because a test may have asked the same path earlier; only the
        // increase matters.
        const std::size_t before = servers.journal.count(path);
        loseNextReply(path);
        // Nor does she notice that the phone needs a second to find another network.
        servers.game.listener().addFault({.path = path, .times = -1, .dropBefore = true});
        // The fault has no limit of times, so for 0.9 seconds further attempts are dropped before
        // they are served. Clearing the faults then lets a repetition through during the two
        // seconds that follow.
        tap("button_001", 0.9);
        servers.game.listener().clearFaults();
        player.wait(2);
        // Two more entries are the request whose reply was lost and the repetition that was
        // answered. A third would mean that the phone asked again after it had its answer.
        EXPECT_EQ(servers.journal.count(path), before + 2);
    }

    // From a device that has never seen her; gives the code of the reply.
    int logInElsewhere(wire::Player& device, const std::string& path, const std::string& account,
                       const std::string& password)
    {
        // Escaped and quoted once, because the same text goes into both requests and has to name
        // the same account in each.
        const std::string quoted = '"' + engine::escapeJson(account) + '"';
        device.ask("/getatoken", Device + std::string(R"(,"platform":3,"account":)") + quoted);
        // The number is read from the reply to /getatoken while the arguments are built, before
        // this request replaces that reply.
        return device.ask(path, Device + std::string(",\"atoken\":") + std::to_string(device.number("/atoken")) +
                                    ",\"vq\":" + quoted + ",\"pw\":\"" + engine::escapeJson(password) + '"');
    }
    // As after a new start: the title logs in with what the device has stored.
    void expectTheTitleFindsHer()
    {
        PBase::logout();
        PBase::showTitle();
        ASSERT_TRUE(reaches(GameNumber::Homepage));
        player.waitFor("repair_btn");
        player.tap("notice_close");
        player.wait(1.1);
        player.tap(Vec2{384, 680});
        ASSERT_TRUE(reaches(GameNumber::ChapterMap));
        // A login that had quietly made a new account would show another code here, and not the
        // gold given in SetUp.
        EXPECT_EQ(me().userCode, code);
        EXPECT_EQ(count(ItemId::Gold), Gold);
    }

    wire::Player elsewhere{servers.game.listener().port()};
};

TEST_F(Accounts, AnAddressIsBoundAndChangedThoughRepliesGetLost)
{
    tap("button_10018");
    enterAddress("ann");
    // "ann" is no address, and the phone has to notice that itself: no request may have gone out.
    EXPECT_EQ(servers.journal.count("/checkvq"), 0u);
    enterAddress(Ann);
    // "12345" has five characters, one too few. "1234567" is long enough but differs from Secret,
    // so it gets as far as the comparison.
    for (const auto& [again, tip] : {std::pair{"12345", "at least six"}, {"1234567", "aren't the same"}}) {
        type("id_input", Secret);
        type("password_input", again);
        tap("button_001");
        EXPECT_TRUE(player.sees(tip));
        player.wait(2);
    }
    typeTwice(Secret);
    confirm("/createbindvq");
    // The label keeps the first eight characters, "ann.of.t", and the last four, ".org", with
    // three stars for what lies between.
    EXPECT_EQ(player.read("email_label"), "ann.of.t***.org");

    player.wait(2);
    tap("button_10018");
    player.takePicture("settings-address");
    tap("button_10026");
    // The old password is asked for before a new one can be chosen. A wrong one leaves the
    // question open, so the right one can be typed straight after it.
    type("password_input", "not it");
    tap("button_001");
    EXPECT_TRUE(player.sees("right password"));
    type("password_input", Secret);
    tap("button_001");
    typeTwice("second one");
    confirm("/changevqpw");

    tap("button_10018");
    tap("button_10025");
    enterAddress(Bea);
    typeTwice("third one");
    confirm("/createchangevq");
    expectBooksBalance();
    // The password has just been typed and sent, so this is when a careless log line would contain
    // it.
    for (const engine::Log::Line& line : engine::Log::recent()) EXPECT_EQ(line.text.find("third one"), line.text.npos);

    expectTheTitleFindsHer();
    // The old address no longer logs in, even with the last password it had. The new one does,
    // whatever the case of its letters, and leads to the same player code, so the account was
    // moved and not made anew.
    EXPECT_EQ(logInElsewhere(elsewhere, "/ulogin", Ann, "second one"), 8);
    EXPECT_EQ(logInElsewhere(elsewhere, "/ulogin", "Bea@Example.org", "third one"), 0);
    EXPECT_EQ(elsewhere.number("/code"), code);
}

TEST_F(Accounts, AnAddressThatWasNeverPlayedIsTakenOver)
{
    // Registering from the other device makes the address known to the server without a game
    // behind it, so the phone asks for its password instead of for a new one.
    ASSERT_EQ(logInElsewhere(elsewhere, "/uregist", Bea, Secret), 0);
    tap("button_10018");
    enterAddress(Bea);
    type("password_input", "a guess");
    tap("button_001");
    EXPECT_TRUE(player.sees("10706"));
    // A refused password mustn't change how the phone logs in, or the next start would try an
    // account that isn't hers.
    EXPECT_EQ(storedLoginType(), DeviceLogin);
    type("password_input", Secret);
    confirm("/bindvq");
    expectTheTitleFindsHer();
}

TEST_F(Accounts, TheSocialNetworkIsBoundAndUnbound)
{
    // The first is 2^53 + 1, which a double can't hold; it lies halfway between two neighbours and
    // rounds to the even one, 2^53.
    const std::string id = "9007199254740993", known = "9007199254740992"; // as a double has it
    // An outcome other than SignedIn must end quietly, with no popup left over the settings.
    android.react(SocialSignIn, {{SignedIn + 1}});
    tap("button_10019");
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    android.react(SocialSignIn, {{SignedIn, "id:" + id + ";name:Ann"}});
    tap("button_10019");
    EXPECT_EQ(player.read("facebook_label"), "Ann");
    onServer([&](outside::Player& her) { EXPECT_EQ(std::to_string(her.socialId), known); });

    const auto unbind = [this] {
        tap("button_10019");
        tap("button_002");
    };
    // These three attempts never reach the server, so the login stays social. In the next round
    // the server does unbind and only the reply is lost, and a repetition has to bring the phone
    // to the device login.
    servers.game.listener().addFault({.path = "/unbindfb", .times = 3, .dropBefore = true});
    unbind();
    player.wait(6);
    EXPECT_EQ(storedLoginType(), SocialLogin);
    loseNextReply("/unbindfb");
    unbind();
    player.wait(3);
    expectBooksBalance();
    EXPECT_EQ(storedLoginType(), DeviceLogin);
    expectTheTitleFindsHer();
    servers.game.change([&](outside::World& world) { EXPECT_FALSE(world.findAccount("social", known)); });
}

TEST_F(Accounts, WhoNeverHeardOfTheUnbindingStillComesIn)
{
    tap("button_10019");
    // The server carries out the unbinding but its reply is dropped each time, and the fault stays
    // in place. The title therefore has to cope with a phone that was never told.
    servers.game.listener().addFault({.path = "/unbindfb", .times = -1, .dropAfter = true});
    tap("button_10019");
    tap("button_002");
    expectTheTitleFindsHer();
}

TEST_F(Accounts, ADeviceAccountLogsOutOnlyByTheWord)
{
    tap("button_10021");
    tap("button_002");
    type("enter_text_label", "goodbye!");
    player.takePicture("settings-logout");
    tap("button_002");
    EXPECT_EQ(shown(), GameNumber::GameSettings);
    type("enter_text_label", "GoodBye");
    tap("button_003");
    ASSERT_TRUE(reaches(GameNumber::Homepage));
    // Starts as false, so the check below fails if the call doesn't write its result.
    bool loggedOut = false;
    DataManager::getInstance()->isUserLoggedOut(loggedOut);
    EXPECT_TRUE(loggedOut);
    EXPECT_EQ(me().name, "");
    EXPECT_EQ(count(ItemId::Gold), 0);
}

TEST_F(Accounts, ABoundAccountLogsOutAtOnce)
{
    tap("button_10018");
    type("password_input", Bea);
    // The short wait leaves a gap before the next question. A tap on the button beneath must
    // neither open a second popup in the way nor keep the password fields from coming.
    tap("button_001", 0.7);
    player.tap("button_10018"); // the next question takes a second
    player.wait(1.5);
    typeTwice(Secret);
    tap("button_001");
    tap("button_10021");
    EXPECT_TRUE(reaches(GameNumber::Homepage));
}

TEST_F(Accounts, ADeletedPlayerIsGoneUnlessSheComesBackInTime)
{
    constexpr int64_t TwoWeeks = 14 * 86400;
    bind(Bea);
    EXPECT_FALSE(player.find("delete_account"));
    // The button is hidden here, so the test shows it by hand to reach the steps behind it.
    PBase::getInstance()->sceneJson()->getSubNode("delete_account")->setVisible(true);
    player.wait(2);
    tap("delete_account");
    tap("button_002");
    tap("button_40174");
    EXPECT_TRUE(player.sees("tick the box"));
    player.wait(2);
    tap("condition_confirm_bg");
    player.takePicture("settings-delete-conditions");
    tap("button_40174");
    tap("detail_confirm_bg");
    tap("button_40175");
    player.takePicture("settings-delete-summary");
    tap("button_40176");
    player.takePicture("settings-delete-last");
    tap("button_40177");
    tap("button_001");
    ASSERT_TRUE(reaches(GameNumber::Homepage));

    // Asks without logging in, so looking at the status can't itself bring the player back.
    const auto status = [this] {
        elsewhere.ask("/getatoken", Device + std::string(R"(,"platform":3,"account":"bea@example.org")"));
        return elsewhere.number("/account_status");
    };
    EXPECT_EQ(status(), 1);
    ASSERT_EQ(logInElsewhere(elsewhere, "/ulogin", Bea, Secret), 0);
    // The token of this login makes the later /iosdel a request of the player who has just come
    // back.
    elsewhere.token = elsewhere.text("/token");
    EXPECT_EQ(status(), 0);

    ASSERT_EQ(elsewhere.ask("/iosdel", R"("platform":3)"), 0);
    // Fourteen days are 1209600 seconds. After them the address is unknown to /ulogin, the
    // server's player has lost items and name, and the address can be registered again.
    servers.game.shiftClock(TwoWeeks);
    EXPECT_EQ(logInElsewhere(elsewhere, "/ulogin", Bea, Secret), 8);
    onServer([](outside::Player& known) { EXPECT_TRUE(known.items.empty() && known.name.empty()); });
    EXPECT_EQ(logInElsewhere(elsewhere, "/uregist", Bea, Secret), 0);
}

} // namespace
