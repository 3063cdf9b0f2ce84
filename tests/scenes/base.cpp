/*
 * Checks what a scene does by itself while it is on stage: blocking input under its cover, leaving
 * by the back key, standing in for missing nodes, hearing global events and ending at a forced
 * logout. The tests send events or input and then read what PlainScene noted, what is shown and
 * what was logged. Where an effect takes time, the player helper moves the game forward between
 * the cause and its check.
 */
#include "engine/core/Events.h"
#include "engine/data/UserDefaults.h"
#include "framework/nodes/QzSprite.h"
#include "tests/scenes/Stage.h"

using namespace engine;
using enum GameNumber;

class SceneBase : public Stage {};

TEST_F(SceneBase, TheBusyCoverTakesTouchesAndTheBackKey)
{
    int taps = 0;
    open(GameSettings);
    QzLayer* button = create<QzLayer>();
    button->setCustomizeTouchRect({{}, {768, 1363}}, false);
    button->setOnClick([&](Node*, QzTouchEvent&) { ++taps; });
    scene()->addChild(button, 100);
    // This first tap proves that the button reacts; without it the unchanged count under the cover
    // would prove nothing.
    player.tap(Vec2{384, 700});
    EXPECT_EQ(taps, 1);

    Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    player.tap(Vec2{384, 700});
    pressBack();
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(shown(), GameSettings);
    player.takePicture("busy");

    Events::get().dispatch("EVENT_HIDE_COVERLAYER");
    player.tap(Vec2{384, 700});
    EXPECT_EQ(taps, 2);
    pressBack();
    EXPECT_EQ(shown(), ChapterMap);
}

TEST_F(SceneBase, TwoBackPressesLeaveOneScene)
{
    open(DressStore);
    open(GameSettings);
    PBase* settings = scene();
    settings->onBackButtonClick();
    // No frame passes between the two calls. If the second counted, it would take DressStore off
    // as well and ChapterMap would be shown.
    settings->onBackButtonClick();
    player.step(3);
    EXPECT_EQ(shown(), DressStore);
}

TEST_F(SceneBase, CallbacksDieWithTheirScene)
{
    open(GameSettings);
    int calls = 0;
    auto callback = scene()->whileShown([&](int value) { calls += value; });
    callback(1);
    pressBack();
    callback(1);
    EXPECT_EQ(calls, 1);
}

TEST_F(SceneBase, AMissingNodeIsLoggedOnceAndTheSceneGoesOn)
{
    Log::clearRecent();
    scene()->initSceneJson("game/json/UI/System/loading/loading01.json");
    EXPECT_TRUE(scene()->need<QzLayer>("main_menu")->isVisible());
    EXPECT_FALSE(logged("main_menu"));
    auto* standIn = scene()->need<QzSprite>("no_such_button");
    EXPECT_FALSE(standIn->isVisible());
    EXPECT_EQ(scene()->need<QzSprite>("no_such_button"), standIn);
    scene()->onTap("no_such_button", [] {});
    // Two calls of need and one of onTap ask for the same missing name, yet they leave one line.
    EXPECT_EQ(std::ranges::count(Log::recent(), Screen::LogTag, &Log::Line::tag), 1);
    Log::clearRecent(); // else it would fail this test
}

// What the rest of the game tells the scene on stage; nobody listens in between.
TEST_F(SceneBase, HearsWhatIsMeantForIt)
{
    Events::get().dispatch("EVENT_SHOW_TEXTTIPS", std::string("one"));
    Events::get().dispatch("EVENT_SHOW_TEXTTIPS", "two");
    EXPECT_EQ(scene()->tips, (std::vector<std::string>{"one", "two"}));

    std::vector<int> outcomes;
    scene()->setInterstitialCallback([&](int outcome) { outcomes.push_back(outcome); });
    Events::get().dispatch("zvInterstitialStartedNotif");
    Events::get().dispatch("zvInterstitialClosedNotif");
    EXPECT_EQ(outcomes, std::vector{3});
}

TEST_F(SceneBase, AForcedLogoutHappensOnce)
{
    scene()->showCoverLayer(true);
    for (int replies = 0; replies < 2; ++replies)
        Events::get().dispatch("zvServerLogout", std::string("Login Session TimeOut"));
    EXPECT_EQ(scene()->tips.size(), 1u) << "with a word to the player";
    EXPECT_FALSE(scene()->isCovered()) << "the wheel would turn over it";
    EXPECT_TRUE(stack().empty());
    player.pressBack();
    // The stack is emptied at once, but the old scene stays for about two seconds: still there
    // after 1.9 s, replaced by the title at 2.1 s. The back key in between changes nothing.
    player.wait(1.9);
    EXPECT_EQ(shown(), ChapterMap);
    player.wait(0.2);
    EXPECT_EQ(shown(), Homepage);
    const PBase* title = PBase::getInstance();
    Events::get().dispatch("zvServerLogout");
    player.wait(3);
    // The same pointer shows that a logout at the title does not build the title again.
    EXPECT_EQ(PBase::getInstance(), title);
}

TEST_F(SceneBase, TheTopMarginIsTheDevicesOrThePlayers)
{
    struct Margin {
        int percent;
        float expected;
    };
    // The full margin here is 80, so 50 percent gives 40, and 250 percent is held at 80.
    for (const auto [percent, expected] : {Margin{50, 40}, Margin{100, 80}, Margin{250, 80}, Margin{0, 0}}) {
        UserDefaults::setInt("MARGINTOP_PERCENT", percent);
        EXPECT_FLOAT_EQ(create<PlainScene>(GameSettings)->marginTop(), expected) << percent;
    }
    UserDefaults::remove("MARGINTOP_PERCENT");
}

TEST_F(SceneBase, TransactionIdsAreNeverTheSame)
{
    const std::string first = PBase::getTransactionId(), second = PBase::getTransactionId();
    EXPECT_NE(first, second);
    EXPECT_EQ(std::ranges::count(first, '_'), 2);
}
