/*
 * Plays the title from a fresh device to the map, and again as a returning player, and checks both
 * what is on the screen and what the local servers were sent. A test starts the game through the
 * fixture, leads it on with taps and waits, and then reads the servers' journal or the game's own
 * data. Whatever the device, the network or the settings shall answer is set before the start, so
 * that the first requests already meet it.
 */
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameConfig.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "tests/title/Title.h"

using testing::HasSubstr;

TEST_F(Title, ANewPlayerChoosesALookAndComesToTheMap)
{
    start();
    player.wait(3.2);
    player.takePicture("title-loading");
    player.waitFor("play_btn", 30);
    player.wait(1);
    player.takePicture("title-new");
    EXPECT_TRUE(shows("fb_signin_btn") && shows("already_account"));
    // What a returning player gets, so it must be missing on a fresh device.
    EXPECT_FALSE(shows("start_label"));

    player.tap("play_btn");
    player.waitFor("confirm_btn");
    player.wait(0.6);
    player.takePicture("title-look");
    // The label tapped first decides what the numbered layers below choose. So item02_layer under
    // hair_label becomes "hair_type":2 in /initsave, and item03_layer under skin_label becomes
    // "skin":3.
    player.tap("hair_label");
    player.tap("item02_layer");
    player.tap("skin_label");
    player.tap("item03_layer");
    player.wait(0.3);
    player.takePicture("title-look-skin");
    player.tap("confirm_btn");

    ChapterMapCommand* command = arrive();
    // The next lines read through this pointer, so the test has to end here if the map wasn't
    // reached.
    ASSERT_TRUE(command);
    EXPECT_EQ(command->chapter, 1);
    EXPECT_EQ(command->enterType, 0);
    EXPECT_THAT(sent("/initsave"), HasSubstr(R"("hair_type":2)"));
    EXPECT_THAT(sent("/initsave"), HasSubstr(R"("skin":3)"));
    EXPECT_EQ(GameManager::getInstance()->playerData.getSkin(), 3);
    EXPECT_EQ(GameQuestions::get().itemCount(ItemId::Stamina), 30);
}

TEST_F(Title, AReturningPlayerTapsAndGoesOn)
{
    open();
    becomePlayer();
    // Kept from the first launch, to prove at the end that the second one came back to the same
    // account.
    const int code = GameManager::getInstance()->playerData.userCode;
    stop();

    start();
    player.waitFor("notice_close", 30);
    player.takePicture("title-news");
    EXPECT_FALSE(shows("start_label")) << "it lies behind the button that closes the news";
    player.pressBack();
    EXPECT_FALSE(shows("notice_close"));
    EXPECT_TRUE(shows("start_label"));
    EXPECT_FALSE(shows("logout_btn")); // the device's account can't be left
    player.wait(1.1);
    player.takePicture("title-returning");
    // Taps a place on the screen instead of a named node.
    player.tap(Vec2{384, 700});
    EXPECT_TRUE(arrive());
    EXPECT_EQ(GameManager::getInstance()->playerData.userCode, code);
    EXPECT_EQ(servers.journal.count("/alogin"), 1u);
    // One request for each of the two launches makes 2. The second may still be under way on
    // arrival, hence the wait.
    EXPECT_TRUE(player.waitUntil([this] { return servers.journal.count("/maillist") == 2; })) << "once each time";
}

// Devices whose owner has switched advertising off all have the same identifier, and would share one account.
TEST_F(Title, ADeviceWithoutAdvertisingIsKnownByAnotherIdentifier)
{
    android.setAnswer(105, "00000000-0000-0000-0000-000000000000");
    open();
    EXPECT_THAT(sent("/reslogin"), HasSubstr("b2f9c4d103e84a678d5c71e6a9f04b23"));
}

// The server asks for an update: it is looked for, the files are checked and the tables are read anew, once.
TEST_F(Title, AnUpdateEndsAtTheButtons)
{
    outside::Release release = servers.contentNetwork.release();
    // Just the version differs from the packed release, which is enough to start an update.
    release.version = "1.0.1";
    servers.contentNetwork.publish(release);
    start();
    EXPECT_TRUE(player.waitFor("play_btn", 30));
    EXPECT_EQ(servers.journal.count("/checkversion"), 1u);
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    player.wait(0.6);
    player.tap("confirm_btn");
    EXPECT_TRUE(arrive());
}

TEST_F(Title, ThePackageNamesTheServerToAsk)
{
    Settings released = settings();
    // If the game still used this address, open() would get no answer. The address has to come
    // from serverUrls, by way of /getaddr.
    released.addresses.gameServer = "http://127.0.0.1:1"; // nobody answers there
    released.addresses.isGameServerOwn = false;
    useSettings(std::move(released));
    GameConfig::getInstance()->serverUrls = {servers.game.listener().address()};
    open();
    EXPECT_EQ(servers.journal.count("/getaddr"), 1u);
    // GameConfig is a singleton, so the list put into it above would otherwise reach the tests
    // that follow.
    GameConfig::getInstance()->load();
}
