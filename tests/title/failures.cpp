/*
 * Puts faults into the servers, starts the game and checks what the player is told and where the
 * buttons lead. A fault put in once is used up by the request that meets it, so the tap that tries
 * again gets through. Order therefore matters: a fault goes in before the step whose request it
 * should meet, and tests that start the game several times stop it between the rounds.
 */
#include "tests/title/Title.h"

using outside::Fault;
using testing::HasSubstr;

// Whatever the servers answer on the way to the title's buttons: the player is told, and one button goes on.
TEST_F(Title, EveryFailureOnTheWayHasAButtonThatGoesOn)
{
    struct Failure {
        const char* name;
        Fault fault;
        const char* popup;
    };
    // Requests are lost, replies are cut short or refused by rt or by status. Maintenance with a
    // message has a popup of its own; the others end in the same one.
    const Failure failures[] = {
        {"no address", {.path = "/getaddr", .dropBefore = true}, "No connection"},
        {"an address that can't be deciphered", {.path = "/getaddr", .cut = 20}, "No connection"},
        {"maintenance", {.path = "/getaddr", .rt = 999, .message = "Sewing"}, "We're tidying up"},
        {"maintenance without a word", {.path = "/checkversion", .rt = 999}, "No connection"},
        {"no version", {.path = "/checkversion", .dropBefore = true}, "No connection"},
        {"an odd version", {.path = "/checkversion", .rt = 5}, "No connection"},
        {"a version that can't be deciphered", {.path = "/checkversion", .cut = 20}, "No connection"},
        {"the session is over", {.path = "/checkversion", .status = 203}, "No connection"},
        {"an account that can't be looked for", {.path = "/reslogin", .dropBefore = true}, "No connection"},
        {"an account without its password", {.path = "/reslogin", .rt = 1}, "No connection"},
        {"a device that is turned away", {.path = "/reslogin", .status = 203}, "No connection"},
        {"a device that plays elsewhere", {.path = "/reslogin", .rt = 409}, "No connection"},
    };
    for (const Failure& failure : failures) {
        SCOPED_TRACE(failure.name);
        servers.game.listener().addFault(failure.fault);
        start();
        EXPECT_TRUE(player.seesSoon(failure.popup));
        player.wait(0.6);
        player.tap("button_001");
        EXPECT_TRUE(player.waitFor("play_btn", 30));
        // A fault that wasn't met would otherwise strike in the next round and be taken for that
        // one's failure.
        servers.game.listener().clearFaults();
        stop();
    }
}

TEST_F(Title, PicturesOfTheNetworkAreAskedForAgain)
{
    gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl("");
    // This fault sits at the content network, which has a listener apart from the game server's.
    servers.contentNetwork.listener().addFault({.path = "/version.manifest", .status = 500});
    start();
    EXPECT_TRUE(player.seesSoon("The parcel got lost"));
    player.wait(0.6);
    player.tap("button_001");
    EXPECT_TRUE(player.waitFor("play_btn", 30));
}

TEST_F(Title, ABrokenManifestIsReadAgain)
{
    // The same application, but for its manifest.
    const std::string whole = Files::get().packageRoot(), broken = Files::get().writablePath() + "broken/";
    Files::get().createFolder(broken + "version/");
    Files::get().writeText("{", broken + "version/project.manifest");
    // The whole package stays on the search path, so files missing under the broken root can still
    // be found; just the manifest there is unreadable.
    Files::get().addSearchPath(whole);
    Files::get().setPackageRoot(broken);
    start();
    EXPECT_TRUE(player.seesSoon("No connection"));
    // The root is put right before the tap, since the button has the manifest read again and would
    // fail once more.
    Files::get().setPackageRoot(whole);
    player.wait(0.6);
    player.tap("button_001");
    EXPECT_TRUE(player.waitFor("play_btn", 30));
}

TEST_F(Title, AForcedUpgradeLeadsToTheStoreAndNowhereElse)
{
    answer("/checkversion", 700, -1);
    start();
    EXPECT_TRUE(player.seesSoon("A new version"));
    player.wait(0.6);
    player.takePicture("title-upgrade");
    // Counted before the back key and the button, as a further version check would mean that the
    // game tried to go on.
    const auto asked = servers.journal.count("/checkversion");
    player.pressBack();
    player.wait(1);
    EXPECT_EQ(android.count(1), 0) << "who wants to leave isn't led to the store";
    player.tap("button_001");
    player.wait(5);
    EXPECT_THAT(android.last(1).text, HasSubstr("http"));
    EXPECT_TRUE(player.sees("A new version"));
    EXPECT_EQ(servers.journal.count("/checkversion"), asked);
}

// The second button of the phone's message leads to the page of the maker.
TEST_F(Title, AnEmergencyIsReadOnAPageOfTheMaker)
{
    for (const bool reads : {false, true}) {
        // Else the page opened in an earlier round could pass for one of this round.
        android.clearCalls();
        servers.neighbours.setEmergency("https://example.com/news");
        answer("/getaddr", 5);
        // The phone's message is answered with its first button or its second. The game goes on to
        // the title either way, but the page opens for the second alone.
        android.react(27, {{27, reads ? "2" : "1"}});
        start();
        EXPECT_TRUE(player.waitFor("play_btn", 30));
        EXPECT_EQ(android.last(1).text == "https://example.com/news", reads);
        stop();
    }
    servers.neighbours.setEmergency("");
    answer("/getaddr", 5);
    start();
    EXPECT_TRUE(player.waitFor("play_btn", 30));
}

TEST_F(Title, MaintenanceOpensNothingButWebPages)
{
    for (const std::string page : {"https://example.com/news", "intent://somewhere"}) {
        android.clearCalls();
        servers.game.listener().addFault({.path = "/getaddr", .rt = 999, .message = "Sewing", .url = page});
        start();
        EXPECT_TRUE(player.seesSoon("We're tidying up"));
        player.wait(0.6);
        player.tap("button_002");
        EXPECT_TRUE(player.waitFor("play_btn", 30));
        // The https page is opened; the intent address isn't, so no call with a text is there to
        // be found.
        EXPECT_EQ(android.last(1).text, page.starts_with("https://") ? page : "");
        stop();
    }
}

TEST_F(Title, RepairingLeadsBackToTheButtons)
{
    open();
    player.tap("repair_btn");
    player.wait(0.6);
    player.tap("button_002");
    EXPECT_TRUE(player.waitFor("play_btn", 10));
}

// The look is chosen for a session that has ended meanwhile: the way begins anew, with the account that is there.
TEST_F(Title, ASessionThatEndsBeforeTheSaveLeadsBackToTheTitle)
{
    open();
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    servers.game.listener().addFault({.path = "/initsave", .status = 409});
    player.wait(0.6);
    player.tap("confirm_btn");
    player.waitFor("notice_close", 30);
    closeNews();
    // The first play_btn has left an account on the device, so a tap on the screen starts with it.
    player.tap(Vec2{384, 700});
    player.waitFor("confirm_btn");
    player.wait(0.6);
    player.tap("confirm_btn");
    EXPECT_TRUE(arrive());
}

TEST_F(Title, ASaveThatCantBeCreatedIsTriedAgain)
{
    open();
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    answer("/initsave", 9);
    player.wait(0.6);
    // The look is chosen once, before the failure, so the 2 in the second request shows that it
    // was kept.
    player.tap("skin_label");
    player.tap("item02_layer");
    player.tap("confirm_btn");
    EXPECT_TRUE(player.seesSoon("18009"));
    player.wait(0.6);
    player.takePicture("title-look-again");
    player.tap("confirm_btn");
    EXPECT_TRUE(arrive());
    EXPECT_THAT(sent("/initsave"), HasSubstr(R"("skin":2)")) << "the look is remembered";
}

TEST_F(Title, ASaveThatCantBeLoadedIsTriedAgain)
{
    open();
    becomePlayer();
    stop();
    // The last reply claims success with rt 0, but its save holds nothing but empty items. It has
    // to be refused like a lost reply or an rt of 9.
    for (const Fault& fault : {Fault{.path = "/getsave", .dropBefore = true}, Fault{.path = "/getsave", .rt = 9},
                               Fault{.path = "/getsave", .text = R"({"data":{"rt":0,"save":{"items":{}}}})"}}) {
        servers.game.listener().clearFaults();
        servers.game.listener().addFault(fault);
        start();
        player.waitFor("notice_close", 30);
        closeNews();
        player.tap(Vec2{384, 700});
        EXPECT_TRUE(player.seesSoon("Error : 181"));
        player.wait(2);
        player.tap(Vec2{384, 700});
        EXPECT_TRUE(arrive());
        stop();
    }
}

// An event's map is gone when the event is over.
TEST_F(Title, WhoPlayedAnEventLastBeginsOnTheFirstMap)
{
    open();
    becomePlayer();
    // The entry is stored and outlives stop, so the next start has to fall back to chapter 1 by
    // itself.
    DataManager::getInstance()->setLastTaskEntered(100101);
    stop();
    open();
    player.tap(Vec2{384, 700});
    ChapterMapCommand* command = arrive();
    ASSERT_TRUE(command);
    EXPECT_EQ(command->chapter, 1);
}

// The road begins anew below an open dialog: the dialog goes.
TEST_F(Title, MaintenanceDuringALoginLeadsBackToTheButtons)
{
    open();
    player.tap("already_account");
    player.wait(0.6);
    player.tap("id_input_field");
    player.type("ann@example.com");
    // Put in only now that the dialog is open, so that the login's own request meets it.
    servers.game.listener().addFault({.path = "/getatoken", .rt = 999, .message = "Sewing"});
    player.tap("button_001");
    EXPECT_TRUE(player.seesSoon("We're tidying up"));
    player.wait(0.6);
    player.tap("button_001");
    // play_btn alone proves little, as it may lie beneath the open dialog; the field must be gone
    // too.
    EXPECT_TRUE(player.waitUntil([this] { return !shows("id_input_field") && shows("play_btn"); }, 30));
}
