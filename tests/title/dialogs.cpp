/*
 * Opens dialogs and scenes of the title and follows what their buttons lead to: a callback, a
 * download that begins, or the map. The skin and version dialogs are created directly, without the
 * taps that would lead there.
 */
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/scene/title/SkinDialog.h"
#include "Classes/game/scene/title/VersionDialog.h"
#include "engine/core/Director.h"
#include "tests/title/Title.h"

TEST_F(Title, ASkinIsChosenAndConfirmed)
{
    open();
    int chosen = 0;
    // The callback writes to chosen, which stays 0 while a colour is merely picked and becomes 3
    // on confirming.
    createSkinDialog(PBase::getInstance(), 1, [&](int skin) { chosen = skin; })->show(PBase::getInstance());
    player.wait(0.6);
    player.tap("color_button_003");
    player.wait(0.5);
    player.takePicture("title-skin");
    EXPECT_EQ(chosen, 0);
    player.tap("button_001");
    EXPECT_EQ(chosen, 3);
    player.wait(0.6);
    EXPECT_FALSE(shows("color_button_003"));
}

// Only large downloads over mobile data are asked for twice.
TEST_F(Title, ADownloadOverMobileDataIsAskedForTwice)
{
    open();
    auto* title = dynamic_cast<Homepage*>(PBase::getInstance());
    ASSERT_TRUE(title);
    android.setAnswer(104, "");
    // 1 << 20 is 1048576 bytes, exactly one megabyte. One byte more still reads 1.00 MB but is
    // already enough for the second question.
    for (const int bytes : {1 << 20, (1 << 20) + 1}) {
        const std::size_t read = servers.journal.count("/version.manifest");
        openVersionDialog(title, {.bytes = bytes});
        player.wait(0.6);
        EXPECT_TRUE(player.sees("1.00 MB"));
        player.tap("button_70001");
        player.wait(1.5);
        const bool small = bytes == 1 << 20;
        EXPECT_EQ(player.sees("aren't on Wi-Fi"), !small);
        if (!small) player.tap("button_70001");
        player.waitFor("play_btn", 10);
        EXPECT_EQ(servers.journal.count("/version.manifest"), read + 1);
    }
}

// The opening ends here for players without a save.
TEST_F(Title, TheLookCanBeChosenWithoutTheTitle)
{
    open();
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    // The confirm button tapped below belongs to this scene, which has to reach the map without
    // the title behind it.
    Director::get().replaceScene(Homepage::createInfoInitScene());
    player.wait(1);
    player.tap("confirm_btn");
    EXPECT_TRUE(arrive());
}
