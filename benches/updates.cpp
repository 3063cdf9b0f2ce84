/*
 * Measures how long frames take while the title updates the game's assets from a local content
 * network. The device gets release 1.0.1 with its manifest, the network goes on to 1.0.2, and the
 * game starts against local servers. Frames are timed one by one from the version check until
 * loading progress is reported. The mean and the longest frame become the figures.
 */
#include "Classes/GameApplication.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "benches/Bench.h"
#include "config/Settings.h"
#include "engine/core/Background.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/Wire.h"

#include <numeric>

using namespace engine;

namespace {

constexpr int Assets = 20'000, Changed = 2'000;

// The folder must end with a slash. File 1234 goes to shelves/34/1234.txt, so 20 000 files make
// 200 on each of 100 shelves. The leading number keeps the contents of different files apart.
void writeAssets(const std::string& folder, int count, char filling)
{
    for (int i = 0; i < count; ++i) {
        const std::string shelf = folder + "shelves/" + std::to_string(i % 100) + '/';
        Files::get().createFolder(shelf);
        Files::get().writeText(std::to_string(i) + std::string(2000, filling), shelf + std::to_string(i) + ".txt");
    }
}

} // namespace

// The title, from its version check through the update to the check of all files.
BENCH(updates)
{
    Player player;
    ZvDecryptFileUtils::install(settings().assetScramble);
    const std::string storage = Files::get().writablePath() + "upgrade/",
                      network = Files::get().writablePath() + "network/";
    outside::Android android(Files::get().writablePath() + "phone/");
    outside::LocalServers servers({});
    Settings local = settings();
    // The addresses have to be in the settings before the game starts.
    servers.enterAddresses(local);
    useSettings(std::move(local));

    // The device has one release, and the network the next.
    for (const std::string& folder : {storage, network}) writeAssets(folder, Assets, 'a');
    servers.contentNetwork.publish({.version = "1.0.1", .folder = network});
    // Fetched while 1.0.1 is the latest release. After the next publish the device would get the
    // manifest of 1.0.2, which doesn't match its files.
    Files::get().writeText(wire::get(servers.contentNetwork.listener().port(), "/project.manifest").body,
                           storage + "project.manifest");
    // Rewrites files 0 to 1999 at the same length, in the network's folder only.
    writeAssets(network, Changed, 'b');
    servers.contentNetwork.publish({.version = "1.0.2", .folder = network});

    player.start(std::make_unique<GameApplication>());
    player.waitUntil([&] { return servers.journal.count("/getaddr") > 0; });
    player.setDrawing(true);
    player.step();
    Renderer::get().setDropsCalls(true);
    player.waitUntil([&] { return servers.journal.count("/checkversion") > 0; });
    std::vector<double> frames;
    // The limit on frames ends the loop when an update gets stuck.
    while (ItemDataManager::getInstance()->loadingProgress == 0 && frames.size() < 10'000) {
        // Background work finishes before the timing starts, so a frame never waits for it within
        // its figure.
        Background::waitUntilIdle();
        const float interval = Director::get().frameInterval();
        Clock::advance(interval);
        const double start = bench::millisecondsWorked();
        Director::get().frame(interval);
        frames.push_back(bench::millisecondsWorked() - start);
    }
    const bool isUpdated = VersionManager::getInstance()->resVersion == "1.0.2";
    const double mean = std::reduce(frames.begin(), frames.end()) / static_cast<double>(frames.size());
    // Without the new version the mean is infinite and misses its goal: an update that failed
    // early can't pass as a fast one.
    figure("Updating 2 000 of 20 000 assets: mean frame", isUpdated ? mean : INFINITY, bench::Goal::AtMost, 4, "ms");
    figure("Updating 2 000 of 20 000 assets: longest frame", std::ranges::max(frames), bench::Goal::AtMost, 100, "ms");
    endGame(player);
}
