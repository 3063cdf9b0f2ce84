/*
 * Publishes releases on a local content network, launches and ends the game on a device whose
 * download folders can be emptied, copied and put back, and compares the installed files with the
 * published manifest. Network, folders and journal outlast a launch, so a test can quit, restore a
 * state and launch again. Faults on the line stay until they are mended, which the destructor does
 * before it ends the game.
 */
#include "tests/updates/Updates.h"

#include "Classes/GameApplication.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "config/ConfigTable.h"
#include "engine/core/Background.h"
#include "engine/data/Json.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/PastGuides.h"
#include "tests/support/Wire.h"

namespace {

constexpr const char* DownloadFolders[] = {"upgrade/", "upgrade_temp/", "upgrade_unpack_temp/"};

} // namespace

Updates::Updates() { reinstall(); }

Updates::~Updates()
{
    // The check that silence() gives to Background refers to this fixture, so it has to go before
    // the fixture does.
    mendLine();
    for (const auto& listener : listeners_) Events::get().remove(listener);
    quit();
    // Files outlives the test, and a test may have pointed it at another package.
    Files::get().setPackageRoot(packageRoot_);
}

// --- the network ---

void Updates::publish(const std::string& version, const Texts& files, const Texts& firstPackage)
{
    // Starts from a copy of the packed release, so whatever isn't set here stays as packed.
    outside::Release release = packed_;
    release.version = version;
    release.folder = writable + "network/" + version + '/';
    writeFiles(release.folder, files);
    if (!firstPackage.empty()) {
        // The inner assignment names the package in the release and gives the path to write it to,
        // both at once.
        writeFiles(release.folder, {{release.packages["1"] = "packages/1.zip", zipped(firstPackage)}});
        release.packagesVersion = version;
    }
    servers.contentNetwork.publish(release);
}

std::size_t Updates::filesAsked()
{
    return std::ranges::count_if(servers.journal.entries(), [](const outside::Journal::Entry& entry) {
        return entry.host == "cdn" && !entry.path.ends_with(".manifest");
    });
}

void Updates::silence(const std::string& path, std::size_t afterRequests)
{
    line().addFault({.path = path, .times = -1, .hold = true});
    // Requests up to afterRequests don't count as held. With 1, the first may still be answered,
    // and from the second on one piece of work is reported as held.
    Background::setHeld([this, path, afterRequests] { return asked(path) > afterRequests ? 1 : 0; });
}

void Updates::mendLine()
{
    // The faults go before the release, so that a request repeated right after it isn't held
    // again.
    line().clearFaults();
    line().release();
    Background::setHeld({});
}

// --- the device ---

void Updates::launch() { player.start(std::make_unique<GameApplication>()); }

// A new process knows nothing of what this one has read.
void Updates::quit()
{
    endGame(player);
    Files::get().setSearchPaths({});
    ConfigTable::releaseAll();
}

void Updates::reinstall() { restore({}); }

Texts Updates::downloadsIn(const std::string& writable)
{
    Texts files;
    for (const char* folder : DownloadFolders)
        for (const auto& [path, content] : readFiles(writable + folder)) files[folder + path] = content;
    return files;
}

void Updates::restore(const Texts& downloads)
{
    for (const char* folder : DownloadFolders) Files::get().removeFolder(writable + folder);
    writeFiles(writable, downloads);
    // The folders were changed behind the back of Files, which may still remember where it found a
    // path.
    Files::get().purgeCachedPaths();
    servers.journal.clear();
}

void Updates::whenTold(Told::EventCode code, std::function<void(const Told&)> action)
{
    const auto hear = [code, action = std::move(action)](Event& event) {
        // The cast to a reference throws if another kind of event comes under this ID.
        if (const Told& told = dynamic_cast<Told&>(event); told.code == code) action(told);
    };
    // Kept for the destructor, since the listeners hold a test's action and Events lives on.
    listeners_.emplace_back(Events::get().on(gxlib::GXEventListenerAssetsManagerEx::LISTENER_ID, hear, 0));
}

// --- playing ---

bool Updates::reachesButtons() { return player.waitFor("repair_btn", 40) != nullptr; }

void Updates::goOnFromPopup(const std::string& text, const std::function<void()>& mend)
{
    constexpr int ThreeSilentTries = 200;
    for (int second = 0; second < ThreeSilentTries && !player.sees(text); ++second) player.wait(1);
    // A failed ASSERT leaves just this method, and the calling test goes on.
    ASSERT_TRUE(player.sees(text)) << "no popup says: " << text;
    player.wait(2);
    // Mended before the tap, because the button makes the game try again.
    mend();
    player.tap("button_001");
}

void Updates::enterGame()
{
    ASSERT_TRUE(reachesButtons());
    player.wait(1.1);
    // A new player has to choose a look first, while a known one goes on from start_label, which
    // the news may cover.
    if (player.find("play_btn")) {
        player.tap("play_btn");
        player.waitFor("confirm_btn");
        player.wait(0.6);
        putGuidesBehind(servers);
        player.tap("confirm_btn");
    } else {
        if (player.find("notice_close")) player.tap("notice_close");
        player.wait(1.1);
        player.tap("start_label");
    }
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    expectWholeRelease();
    expectBooksBalance();
}

void Updates::expectWholeRelease()
{
    // Fetched from the network and not read from the device, so a wrong manifest on the device
    // can't vouch for itself.
    const auto manifest = Json::parse(wire::get(line().port(), "/project.manifest").body);
    ASSERT_TRUE(manifest);
    EXPECT_EQ(VersionManager::getInstance()->resVersion, manifest->getText("version"));
    // With an empty list the loop below would pass without checking anything.
    EXPECT_GT(manifest->get("assets").size(), 900) << "the packed files belong to it";
    const bool hasClothes = InitZipManager::hasAllClothes();
    for (const Json& asset : manifest->get("assets")) {
        const std::string name(asset.name());
        // Until the clothes package is installed, its files must be absent, not just unchecked.
        const bool comesLater =
            !hasClothes && (name.find("post_beret") != name.npos || name.find("airmail") != name.npos);
        if (asset.getBool("compressed") || comesLater)
            EXPECT_EQ(Files::get().exactPath(name), "");
        else
            EXPECT_EQ(ZvCryptUtils::MD5Digest(read(name)), asset.getText("md5")) << name;
    }
}
