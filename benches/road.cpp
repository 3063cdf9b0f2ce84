#include "Classes/GameApplication.h"
#include "Classes/common/PBase.h"
#include "benches/Bench.h"
#include "config/Settings.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "framework/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/EndOfGame.h"

#include <fstream>

namespace {

double megabytesUsed()
{
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

void measureFrame(const std::string& where)
{
    engine::Renderer::get().setDropsCalls(true);
    milliseconds("A frame " + where + ", draw calls dropped", 4, [] { engine::Director::get().frame(1 / 60.f); });
    engine::Renderer::get().setDropsCalls(false);
}

} // namespace

// The client's own work on the screens where players spend their time.
BENCH(road)
{
    const Settings former = settings();
    Player player;
    ZvDecryptFileUtils::install(former.assetScramble);
    outside::Android android{engine::Files::get().writablePath() + "phone/"};
    outside::LocalServers servers{{}};
    Settings local = former;
    servers.enterAddresses(local);
    useSettings(std::move(local));

    const auto arrive = [&](GameNumber number) {
        player.waitUntil([&] { return PBase::getInstance() && PBase::getInstance()->getGameNumber() == number; }, 40);
        player.wait(1);
    };
    player.start(std::make_unique<GameApplication>());
    player.tap("play_btn");
    player.tap("confirm_btn");
    arrive(GameNumber::ChapterMap);
    player.setDrawing(true);
    measureFrame("on the map");

    player.tap("level_button_001");
    player.tap("button_40001");
    arrive(GameNumber::Dialogue);
    player.tap("skip_button");
    arrive(GameNumber::Room);
    measureFrame("in the dressing room");
    figure("Memory in the dressing room", megabytesUsed(), bench::Goal::AtMost, 300, "MB");

    player.tap("dress_icon");
    player.wait(1);
    player.tap(engine::Vec2{640, 1100}); // the first one in the list
    player.tap("submit_button");
    arrive(GameNumber::RatingNewScene);
    measureFrame("of a result");

    endGame(player);
    useSettings(former);
}
