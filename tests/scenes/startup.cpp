/*
 * Starts the whole application and follows it through the splash, into the background and back.
 * The first tests look at the game itself: when the title comes, how the design fits a screen,
 * what happens to timers and saved settings. The later ones share a fixture that starts into a
 * plain scene and counts the requests the phone receives. Time passes in two ways: player.wait
 * runs the game, while Clock::advance moves the clock alone.
 */
#include "Classes/GameApplication.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "config/ConfigLanguageSetting.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"
#include "engine/data/UserDefaults.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "outside/android/Android.h"
#include "tests/scenes/Purse.h"
#include "tests/scenes/Stage.h"
#include "tests/support/ServerTime.h"

using namespace engine;

namespace {

// The splash is no PBase, so None stands for the time before the first real scene.
GameNumber shown() { return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None; }

} // namespace

TEST(Startup, TheTitleComesAfterThreeSecondsOfSplash)
{
    Player player;
    // Set to something else beforehand, so that the 0 expected below must come from the start.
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
    // 1080 by 1920 is slightly narrower than the design, so its width becomes 768. The height
    // would be 1920 * 768 / 1080 = 1365.33 and is rounded up to 1366. The tablet is wider, so
    // there the height stays 1363 and the width grows to 1022.
    for (const auto& [name, pixels, design] :
         {Screen{"phone", {768, 1792}, {768, 1792}}, Screen{"design", {1536, 2726}, {768, 1363}},
          Screen{"tablet", {1022, 1363}, {1022, 1363}}, Screen{"large-phone", {1080, 1920}, {768, 1366}}}) {
        SCOPED_TRACE(name);
        Player player(pixels);
        player.start(std::make_unique<GameApplication>());
        EXPECT_NEAR(View::get().designSize().width, design.width, 0.01);
        EXPECT_NEAR(View::get().designSize().height, design.height, 0.01);
        // Still within the three seconds of splash; one more second leads to the title.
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
    bool rang = false;
    Scheduler::get().runLater(2, [&] { rang = true; });
    player.wait(1);
    Application::get()->enteringBackground();
    // The minute away must not count for the timer: 1 + 0.9 seconds are too few for its 2, and
    // another 0.2 are enough.
    player.wait(60);
    EXPECT_TRUE(Director::get().isStopped());
    Application::get()->backInForeground();
    player.wait(0.9);
    EXPECT_FALSE(rang);
    player.wait(0.2);
    EXPECT_TRUE(rang);
}

TEST(Startup, SmallSettingsOutliveTheGame)
{
    Player player;
    player.start(std::make_unique<GameApplication>());
    UserDefaults::setInt("seen", 1);
    Application::get()->enteringBackground();
    // Reads the saved values again, so the 1 survives only if going to the background has written
    // it. Further down, stopping the game has to do the same for the 2.
    UserDefaults::reload(); // as after a sudden end
    EXPECT_EQ(UserDefaults::getInt("seen"), 1);
    UserDefaults::setInt("seen", 2);
    player.stop();
    UserDefaults::reload();
    EXPECT_EQ(UserDefaults::getInt("seen"), 2);
}

// --- what the phone sees of it ---

namespace {

enum Action {
    SplashIsOver = 14,
    RefreshCrossPromotion = 21,
    ClearNotifications = 49,
    AddNotification = 50,
    FetchPrices = 400003
};

// The body of the destructor runs before the members go, so QzUtils stops while the phone and the
// player still exist. The members are built in the order written, the player first.
class OnThePhone : public testing::Test {
protected:
    ~OnThePhone() override { QzUtils::stop(); }

    // The default is just longer than the splash; a shorter time leaves the game in the middle of
    // it.
    void start(double seconds = 3.1)
    {
        player.start(std::make_unique<GameApplication>([] { return create<PlainScene>(GameNumber::ChapterMap); }));
        player.wait(seconds);
    }
    // No frame runs between leaving and coming back, so the game can learn of the absence only
    // from the clock.
    void leaveFor(double seconds)
    {
        Application::get()->enteringBackground();
        Clock::advance(seconds);
        Application::get()->backInForeground();
    }

    Player player;
    outside::Android android{Files::get().writablePath() + "phone/"};
    Purse purse;
};

} // namespace

TEST_F(OnThePhone, HearsWhenTheSplashIsOverAndWhenStaminaWillBeFull)
{
    EXPECT_EQ(android.count(SplashIsOver), 0);
    start();
    EXPECT_EQ(android.count(SplashIsOver), 1);
    EXPECT_EQ(android.count(RefreshCrossPromotion), 1);
    EXPECT_EQ(android.count(ClearNotifications), 1) << "set before the phone ended the game";

    purse.counts = {{ItemId::Stamina, 40}, {ItemId::MaxStamina, 120}};
    // Just under 30 seconds: the promotion is not refreshed on return, while at 30, further down,
    // it is. The notification does not depend on this limit.
    leaveFor(29.9);
    EXPECT_EQ(android.count(AddNotification), 1);
    // 80 of the 120 stamina are missing, and 80 times 360 gives 28800.
    EXPECT_NE(android.last(AddNotification).text.find("28800"), std::string::npos)
        << android.last(AddNotification).text;
    EXPECT_EQ(android.count(ClearNotifications), 2);
    player.wait(2.1);
    EXPECT_EQ(android.count(RefreshCrossPromotion), 1);

    purse.counts[ItemId::Stamina] = 120;
    leaveFor(30);
    // Stamina is full this time, so leaving adds no second notification.
    EXPECT_EQ(android.count(AddNotification), 1);
    player.wait(2.1);
    EXPECT_EQ(android.count(RefreshCrossPromotion), 2);
}

TEST_F(OnThePhone, IsAskedForThePricesAlsoWhenThePlayerLeavesDuringTheSplash)
{
    start(1);
    leaveFor(60);
    // With the first second this makes 3.1 of running time, enough to end the splash. The prices
    // must be asked for once, neither lost nor doubled by the absence.
    player.wait(2.1);
    EXPECT_EQ(android.count(FetchPrices), 1);
}

TEST_F(OnThePhone, AnAbsenceCountsAsANewSessionAfterAMinute)
{
    start();
    const ServerTime clock;
    BrightmereHelper::s_loginTime = ScheduleManager::getServerTime();
    // The counter is static and may have moved in earlier tests, so the rounds compare with its
    // value at this point.
    const int session = BrightmereHelper::s_sessionId;
    for (const auto& [seconds, sessions] : {std::pair(59, 0), std::pair(62, 1)}) {
        leaveFor(seconds);
        EXPECT_EQ(BrightmereHelper::s_sessionId, session + sessions) << seconds;
        player.wait(5);
    }
    // The login time is static too and would otherwise carry over into the tests that follow.
    BrightmereHelper::s_loginTime = 0;
}
