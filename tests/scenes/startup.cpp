#include "Classes/GameApplication.h"
#include "config/ConfigLanguageSetting.h"
#include "engine/Director.h"
#include "engine/View.h"
#include "tests/scenes/Stage.h"

using namespace engine;

namespace {

GameNumber shown() { return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None; }

} // namespace

TEST(Startup, TheTitleComesAfterThreeSecondsOfSplash)
{
    Player player;
    ConfigLanguageSetting::instance()->setCurLanguage(1);
    player.start(std::make_unique<GameApplication>());
    EXPECT_EQ(ConfigLanguageSetting::instance()->getCurLanguage(), 0);
    player.wait(2.9);
    EXPECT_EQ(shown(), GameNumber::None);
    player.wait(0.1);
    EXPECT_EQ(shown(), GameNumber::Homepage);
}

// The design fills a narrow screen from side to side and a wide one from top to bottom.
TEST(Startup, FitsEveryScreen)
{
    struct Screen {
        const char* name;
        Size pixels, design;
    };
    for (const auto& [name, pixels, design] :
         {Screen{"phone", {768, 1792}, {768, 1792}}, Screen{"design", {768, 1363}, {768, 1363}},
          Screen{"tablet", {1022, 1363}, {1022, 1363}}, Screen{"large-phone", {1080, 1920}, {768, 1366}}}) {
        SCOPED_TRACE(name);
        Player player(pixels);
        player.start(std::make_unique<GameApplication>());
        EXPECT_NEAR(View::get().designSize().width, design.width, 0.01);
        EXPECT_NEAR(View::get().designSize().height, design.height, 0.01);
        player.wait(2.5);
        player.takePicture(std::string("splash-") + name);
        player.wait(1);
        player.takePicture(std::string("title-") + name);
    }
}

TEST(Startup, TimeStandsStillInTheBackground)
{
    Player player;
    player.start(std::make_unique<GameApplication>());
    player.wait(1);
    Application::get()->enteringBackground();
    player.wait(60);
    EXPECT_TRUE(Director::get().isStopped());
    Application::get()->backInForeground();
    player.wait(1.9);
    EXPECT_EQ(shown(), GameNumber::None);
    player.wait(0.2);
    EXPECT_EQ(shown(), GameNumber::Homepage);
}
