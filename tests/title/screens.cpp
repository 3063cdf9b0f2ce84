/*
 * Walks through the title on a tall and a wide screen, first as a new and then as a returning
 * player, and takes a picture at each stop.
 */
#include "tests/title/Title.h"

// For the eye: build/pictures/.
TEST(TitleScreens, FitEveryScreen)
{
    struct Screen {
        const char* name;
        Size pixels;
    };
    for (const Screen& screen : {Screen{"tall", {768, 1792}}, Screen{"wide", {1022, 1363}}}) {
        Town town(screen.pixels);
        // The step and the screen make up the name, as in "title-news-tall", so the two rounds
        // don't overwrite each other's pictures.
        const auto picture = [&](const std::string& what) {
            town.player.wait(0.7);
            town.player.takePicture("title-" + what + '-' + screen.name);
        };
        town.start();
        town.player.wait(3.5);
        picture("loading");
        town.player.waitFor("play_btn", 30);
        picture("new");
        town.player.tap("play_btn");
        town.player.waitFor("confirm_btn");
        picture("look");
        town.player.tap("confirm_btn");
        EXPECT_TRUE(town.arrive());
        // The same Town starts again, so the account made above is still there and the news and
        // the returning player's view can follow.
        town.stop();
        town.start();
        town.player.waitFor("notice_close", 30);
        picture("news");
        town.player.tap("notice_close");
        picture("returning");
    }
}
