/*
 * Follows logins from the title to the map: by device, by e-mail account, by social network, Apple
 * account and channel. The fixture's steps build on one another: registerAccount stops at the
 * choice of the look, chooseLook leads on to the map, and comeBack restarts the game on what the
 * device has stored. Faults and changed server state have to be in place before the tap that sends
 * the request. Where time matters, the tests wait for the request to be served and then move the
 * clock.
 */
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "engine/core/Background.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "outside/server/Rules.h"
#include "tests/support/Books.h"
#include "tests/support/Wire.h"
#include "tests/title/Title.h"

using testing::HasSubstr;

namespace {

const Vec2 Middle{384, 700};
constexpr char Ann[] = "ann@example.com";

} // namespace

class Logins : public Title {
protected:
    void write(const char* field, const std::string& text)
    {
        player.tap(std::string(field) + "_field");
        player.type(text);
    }
    // The popup's own button.
    void press()
    {
        player.tap("button_001");
        player.wait(0.6);
    }
    void openRegister()
    {
        player.tap("already_account");
        player.wait(0.6);
        player.tap("register_account");
        player.waitFor("password_confirm_input_field");
        player.wait(0.6);
    }
    void registerAccount(const char* address = Ann)
    {
        openRegister();
        write("id_input", address);
        // The quote has to come through the request unharmed, as the later login uses the same
        // password.
        write("password_input", "secret\"7");
        write("password_confirm_input", "secret\"7");
        press();
    }
    void chooseLook()
    {
        player.waitFor("confirm_btn");
        player.wait(0.6);
        player.tap("confirm_btn");
        EXPECT_TRUE(arrive());
    }
    // Quits, starts again and taps to start.
    void comeBack()
    {
        // Arriving is left to the caller, since a start may also end in a refusal, a password
        // dialog or the choice of a look.
        stop();
        open();
        player.tap(Middle);
    }
};

TEST_F(Logins, ADeviceThatTheServerKnowsGetsItsPlayerBack)
{
    // A bare client takes the game's device id and begins as a player before the game opens, so
    // the server knows a device on which the game hasn't logged in yet.
    wire::Player before(servers.game.listener().port());
    before.device = NetworkHelper::getIFA();
    ASSERT_TRUE(before.begin());
    open();
    EXPECT_FALSE(shows("play_btn"));
    player.tap(Middle);
    ASSERT_TRUE(arrive());
    EXPECT_EQ(GameManager::getInstance()->playerData.userCode, before.code);
}

TEST_F(Logins, ARefusedPreTokenIsReplacedOnceInEachLogin)
{
    open();
    for (int login = 0; login < 2; ++login) {
        // Two refusals: the first makes the game fetch a new token and try again, the second ends
        // the login with 10018. The second round shows that the one retry is granted anew for each
        // login.
        answer("/aregist", 18, 2);
        player.tap("play_btn");
        EXPECT_TRUE(player.seesSoon("10018"));
        player.wait(3);
    }
    answer("/aregist", 18);
    player.tap("play_btn");
    chooseLook();
}

TEST_F(Logins, AnAccountIsCheckedBeforeItIsRegistered)
{
    open();
    openRegister();
    player.takePicture("title-register");
    struct Input {
        const char *account, *password, *again, *tip;
    };
    // Each input breaks one rule: no address, five characters where six are needed, a repetition
    // that differs in its last character.
    for (const Input& input :
         {Input{"ann", "123456", "123456", "doesn't look like an e-mail"}, Input{Ann, "12345", "12345", "at least six"},
          Input{Ann, "123456", "123457", "aren't"}}) {
        SCOPED_TRACE(input.tip);
        write("id_input", input.account);
        write("password_input", input.password);
        write("password_confirm_input", input.again);
        press();
        EXPECT_TRUE(player.sees(input.tip));
        player.wait(2);
    }
    EXPECT_EQ(servers.journal.count("/uregist"), 0u);
}

TEST_F(Logins, AnAccountOfTheMakerWorksOnEveryDevice)
{
    open();
    registerAccount();
    chooseLook();
    const int code = GameManager::getInstance()->playerData.userCode;
    comeBack();
    ASSERT_TRUE(arrive());
    EXPECT_EQ(GameManager::getInstance()->playerData.userCode, code);

    // Logged out: the dialog knows who it was.
    stop();
    open();
    player.tap("logout_btn");
    player.wait(0.6);
    player.tap("button_002");
    player.wait(0.6);
    player.tap("play_btn");
    player.wait(0.6);
    player.takePicture("title-login");
    EXPECT_TRUE(player.sees(Ann));
    write("password_input", "wrong one");
    press();
    EXPECT_TRUE(player.sees("don't match"));
    player.wait(3);
    write("password_input", "secret\"7");
    press();
    EXPECT_TRUE(arrive());
    // A further start without the dialog shows that the new login was stored.
    comeBack();
    EXPECT_TRUE(arrive()) << "she is logged in again for good";
}

// The session ends while the player is on the map; somebody else plays on.
TEST_F(Logins, NothingOfOnePlayerIsLeftForTheNext)
{
    constexpr int Dress = 320003, Late = 320004;
    open();
    registerAccount();
    chooseLook();
    ItemDataManager::getInstance()->setItemCountById(Dress, 1);
    AudioHelper::getInstance()->setGameVoiceMute(true);
    const int time = ScheduleManager::getServerTime();
    Events::get().dispatch("zvServerLogout", std::string("Other Device Login"));
    player.wait(1);
    EXPECT_NEAR(ScheduleManager::getServerTime(), time, 2) << "the map still counts down";
    // Set after the session has ended, so clearing the items at that moment isn't enough; they
    // must be gone when the next player begins.
    ItemDataManager::getInstance()->setItemCountById(Late, 1); // by a reply that was on its way
    player.waitFor("logout_btn", 30);
    closeNews();
    player.tap("logout_btn");
    player.wait(0.6);
    player.tap("button_002");
    player.wait(0.6);
    registerAccount("bob@example.com");
    chooseLook();
    EXPECT_FALSE(AudioHelper::getInstance()->isGameVoiceMute());
    for (const int piece : {Dress, Late}) EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(piece), 0);
    // The new player's own piece is there, so the zeros above aren't those of an empty store.
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(310001), 1);
}

TEST_F(Logins, AnAddressIsRegisteredOnce)
{
    servers.game.change([](outside::World& world) { world.bindAccount("mail", Ann, world.addPlayer()->code); });
    open();
    registerAccount();
    EXPECT_TRUE(player.sees("has an account already"));
}

TEST_F(Logins, ARegistrationWhoseReplyGotLostIsTriedAgain)
{
    open();
    // dropAfter loses the reply after the server has done its work. The second press meets an
    // address that is registered already, and must still log in.
    servers.game.listener().addFault({.path = "/uregist", .dropAfter = true});
    registerAccount();
    EXPECT_TRUE(player.seesSoon("101404"));
    press();
    chooseLook();
}

TEST_F(Logins, TheSocialNetworkSaysWhoItIs)
{
    open();
    // A reaction set here serves one sign-in. The first shows the tip; the second is followed by a
    // tap with nothing set, which logs in as Ann.
    android.react(700001, {{700102}});
    player.tap("fb_signin_btn");
    EXPECT_TRUE(player.seesSoon("didn't work"));
    player.wait(2);
    android.react(700001, {{700103}});
    player.tap("fb_signin_btn");
    player.wait(1);
    player.tap("fb_signin_btn");
    chooseLook();
    EXPECT_THAT(sent("/fblogin"), HasSubstr(R"("fbname":"Ann")"));
    comeBack();
    EXPECT_TRUE(arrive());
}

TEST_F(Logins, AnAnswerOfTheSocialNetworkToAnotherSceneLogsNobodyIn)
{
    open();
    android.raise({700101, "id:12;name:Ann"});
    player.wait(2);
    EXPECT_EQ(servers.journal.count("/fblogin"), 0u);
    EXPECT_TRUE(shows("play_btn"));
}

// She goes away while the game waits for a reply, which is there before she is back.
TEST_F(Logins, WhoSleepsOverALoginBeginsWithTheNewDay)
{
    open();
    becomePlayer();
    for (const char* path : {"/alogin", "/getsave"}) {
        SCOPED_TRACE(path);
        stop();
        open();
        const std::size_t before = servers.journal.count(path);
        player.tap(Middle);
        ASSERT_TRUE(player.waitUntil([&] {
            Background::waitUntilIdle();
            return servers.journal.count(path) > before;
        }));
        Clock::advance(24 * 3600);
        // Counted after the wait, so with /getsave the first save is already in the number, and
        // the one more shows that the old day's save wasn't used. With /alogin it is the first
        // save asked for since the tap.
        const std::size_t formerSaves = servers.journal.count("/getsave");
        ASSERT_TRUE(arrive());
        EXPECT_EQ(servers.journal.count("/getsave"), formerSaves + 1);
        EXPECT_NEAR(ScheduleManager::getServerTime(), servers.game.now(), 2);
    }
}

// Her clock is a second behind, as the login took that long.
TEST_F(Logins, ASaveOfTheNewDayIsntTakenForOneOfTheOld)
{
    const auto now = [this] { return servers.game.now(); };
    open();
    becomePlayer();
    stop();
    open();
    // Two seconds are left of the server's day. Waiting for the next full second leaves one, and
    // the clock is moved by that one after the login was served: the login belongs to the old day,
    // the save to the new.
    servers.game.shiftClock(outside::secondsToNextDay(now()) - 2);
    player.waitUntil([&, second = now()] { return now() > second; });
    const std::size_t before = servers.journal.count("/alogin");
    player.tap(Middle);
    ASSERT_TRUE(player.waitUntil([&] {
        Background::waitUntilIdle();
        return servers.journal.count("/alogin") > before;
    }));
    Clock::advance(1);
    ASSERT_TRUE(arrive());
    player.wait(5);
    expectBooksBalance(player, servers);
}

// Each reply needs two and a half minutes.
TEST_F(Logins, ASaveThatTakesLongIsTakenTheSecondTime)
{
    open();
    becomePlayer();
    stop();
    open();
    const std::size_t before = servers.journal.count("/getsave");
    player.tap(Middle);
    // The first save is too old when it is taken up and is asked for again. The second took as
    // long but is accepted, or a slow line would never get to the map.
    for (std::size_t times = 1; times <= 2; ++times) {
        ASSERT_TRUE(player.waitUntil([&] {
            Background::waitUntilIdle();
            return servers.journal.count("/getsave") == before + times;
        }));
        Clock::advance(150);
    }
    ASSERT_TRUE(arrive());
    EXPECT_EQ(servers.journal.count("/getsave"), before + 2);
}

TEST_F(Logins, AStoredAppleAccountLogsIn)
{
    open();
    becomePlayer();
    DataManager* store = DataManager::getInstance();
    // Written straight into the store; comeBack then starts the game on it.
    store->insertFormalUserAccountInfo(3, "apple-1", "token-1");
    store->setLoginAccountType(4);
    comeBack();
    chooseLook(); // the server has never seen this account
    EXPECT_THAT(sent("/ioslogin"), HasSubstr(R"("ios_token":"token-1")"));
}

TEST_F(Logins, TheChannelHasALoginOfItsOwn)
{
    // A process asks for its channel once.
    auto& channel = const_cast<std::string&>(QzUtils::getOrvelChannel());
    const std::string former = std::exchange(channel, "NOWGG");
    start();
    player.waitFor("start_label", 30);
    closeNews();
    EXPECT_FALSE(shows("play_btn"));
    // The first tap meets this answer, and the second one logs in.
    android.react(10004, {{10006}});
    player.tap(Middle);
    player.wait(1.5);
    player.tap(Middle);
    chooseLook();
    EXPECT_THAT(sent("/nlogin"), HasSubstr(R"("clientId":"1001")"));
    channel = former;
}

// What a login may be told instead of the save, and that the buttons stay.
TEST_F(Logins, ADeviceThatTheServerHasForgottenBeginsAnew)
{
    const outside::World empty = servers.game.snapshot();
    open();
    becomePlayer();
    // The server is back at its empty state and gives the next player the same code again, which
    // now belongs to the heir. The game must not get into the heir's save by the code it had
    // before.
    servers.game.restore(empty);
    wire::Player heir(servers.game.listener().port());
    heir.device = "another";
    ASSERT_TRUE(heir.begin());
    ASSERT_EQ(heir.code, GameManager::getInstance()->playerData.userCode);

    comeBack();
    chooseLook();
    comeBack();
    EXPECT_TRUE(arrive());
    EXPECT_NE(GameManager::getInstance()->playerData.userCode, heir.code);
}

TEST_F(Logins, ARefusedDeviceChoosesAnotherWay)
{
    open();
    becomePlayer();
    struct Refusal {
        int rt;
        const char *tip, *button;
    };
    // The third refusal has to stay last: it leads back to play_btn, while the other two expect
    // the start label that goes with a stored account.
    for (const Refusal& refusal : {Refusal{28, "has been closed", "start_label"}, Refusal{9, "10309", "start_label"},
                                   Refusal{7, "don't match", "play_btn"}}) {
        SCOPED_TRACE(refusal.rt);
        answer("/alogin", refusal.rt);
        comeBack();
        EXPECT_TRUE(player.seesSoon(refusal.tip));
        player.wait(2);
        EXPECT_TRUE(shows(refusal.button));
    }
}

TEST_F(Logins, ADeviceThatBelongsToAnAccountAsksForIt)
{
    open();
    becomePlayer();
    const int code = GameManager::getInstance()->playerData.userCode;
    // Address and password go to the player that the device already has, and the address is bound
    // to the same code. The device's next login then leads to the password dialog.
    servers.game.change([code](outside::World& world) {
        outside::Player* self = world.find(code);
        self->mail = Ann;
        self->mailPassword = outside::Secret::of("secret");
        world.bindAccount("mail", Ann, code);
    });
    comeBack();
    player.waitFor("password_input_field");
    player.wait(0.6);
    EXPECT_TRUE(player.sees(Ann));
    write("password_input", "secret");
    press();
    EXPECT_TRUE(arrive());
}

// The player is warned, asked, and may still turn back.
TEST_F(Logins, ASpecialAccountIsAskedAboutTwice)
{
    open();
    // The reply is given twice, once for each tap on play_btn.
    servers.game.listener().addFault(
        {.path = "/getatoken", .times = 2, .text = R"({"data":{"rt":0,"atoken":1,"account_status":1}})"});
    player.tap("play_btn");
    player.wait(1);
    player.takePicture("title-account-waits");
    press();
    player.tap("button_001"); // not now
    player.wait(1);
    EXPECT_EQ(servers.journal.count("/aregist"), 0u);
    player.tap("play_btn");
    player.wait(1);
    press();
    // In the second question button_001 turned back, and button_002 goes on.
    player.tap("button_002");
    chooseLook();
}
