/*
 * Runs the whole application against servers in the same process. The first bench measures the
 * real time from an empty screen to the title, in a headless window with its own loop. The second
 * one drives a player from the title over the map and the dressing room to a result, and at each
 * stop measureFrames samples 600 frames. Outside has to exist before the application is launched,
 * because it puts the local addresses into the settings.
 */
#include "Classes/GameApplication.h"
#include "Classes/common/scene/PBase.h"
#include "benches/Bench.h"
#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "engine/platform/Window.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/PastGuides.h"
#include "tests/support/WritableFolder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

// False as long as there is no scene at all, so it can be asked from the very first frame.
bool isShown(GameNumber number) { return PBase::getInstance() && PBase::getInstance()->getGameNumber() == number; }

// The servers of this process, in the settings of its game.
struct Outside {
    Outside()
    {
        // Comes before the servers are started, and takes its value from the settings as they were
        // before the exchange below.
        ZvDecryptFileUtils::install(settings().assetScramble);
        servers.emplace(outside::LocalServers::Options());
        // The addresses go into a copy, which then replaces the settings as a whole.
        Settings local = settings();
        servers->enterAddresses(local);
        useSettings(std::move(local));
    }
    // Optional, because members are initialized before the constructor's body runs, and the
    // servers must wait for install() in it.
    std::optional<outside::LocalServers> servers;
    // Reads the writable path on construction, so the folder for it must be set up earlier, as the
    // first bench does.
    outside::Android android{Files::get().writablePath() + "phone/"};
};

// Ten seconds of the game as they come: time goes on, things move, everything in sight is drawn.
void measureFrames(const std::string& where)
{
    const float interval = Director::get().frameInterval();
    std::vector<double> frames(600);
    Renderer::get().setDropsCalls(true);
    for (double& frame : frames) {
        // Moved by the same interval that the frame is given, so the clock and the animations
        // agree however long the work really takes.
        Clock::advance(interval);
        const double start = bench::millisecondsWorked();
        Director::get().frame(interval);
        frame = bench::millisecondsWorked() - start;
    }
    Renderer::get().setDropsCalls(false);
    std::ranges::sort(frames);
    // Of 600 sorted times, index 594 is the 595th, so the five slowest frames are left out.
    figure("99 of 100 frames " + where + ", draw calls dropped", frames[frames.size() * 99 / 100], bench::Goal::AtMost,
           4, "ms");
}

} // namespace

// From an empty screen to the title, as long as it really takes.
BENCH(start)
{
    // Seconds that the splash takes by design; they are subtracted, so only the time beyond them
    // is judged.
    constexpr double splash = 3;
    const int64_t start = Clock::milliseconds();
    const WritableFolder folder;
    Files::get().setPackageRoot(std::filesystem::absolute("build/package").string());
    GameApplication application;
    const Outside outside;
    const auto window = Window::open({.pixels = {768, 1363}, .headless = true});
    application.launched();
    // Looked at in each frame; the first one with the title ends the loop.
    const auto watch = [](float) {
        if (isShown(GameNumber::Homepage)) Director::get().end();
    };
    Scheduler::get().schedule(&watch, "title", watch, 0);
    // Gives up after 30 seconds, and a title that never came is then reported as some 27, far over
    // the goal.
    window->run(10 * splash);
    figure("The title after the splash", static_cast<double>(Clock::milliseconds() - start) / 1000 - splash,
           bench::Goal::AtMost, 1, "s");
    Director::get().shutDown();
}

// The client's own work on the screens where players spend their time.
BENCH(road)
{
    Player player;
    Outside outside;
    const auto arrive = [&](GameNumber number) {
        // A scene that doesn't come within the limit is recorded as a failure with its number, but
        // the bench goes on.
        EXPECT_TRUE(player.waitUntil([number] { return isShown(number); }, 40)) << static_cast<int>(number);
    };
    player.start(std::make_unique<GameApplication>());
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    // Done on the server while the dialog still waits for its confirmation, so no guide covers the
    // map that is measured.
    putGuidesBehind(*outside.servers);
    player.tap("confirm_btn");
    player.setDrawing(true);
    arrive(GameNumber::ChapterMap);
    measureFrames("on the map");

    player.tap("level_button_001");
    player.tap("button_40001");
    arrive(GameNumber::Dialogue);
    player.wait(1);
    player.tap("skip_button");
    arrive(GameNumber::Room);
    measureFrames("in the dressing room");
    // A second for the room to settle before its memory is read.
    player.wait(1);
    figure("Memory in the dressing room", bench::megabytesUsed(), bench::Goal::AtMost, 300, "MB");

    player.tap("dress_icon");
    player.wait(1);
    player.tap(Vec2{640, 1100}); // the first one in the list
    player.tap("submit_button");
    arrive(GameNumber::RatingNewScene);
    measureFrames("of a result");
    endGame(player);
}
