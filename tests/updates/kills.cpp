/*
 * Checks that an update can be cut off at any step and still leaves a usable game. The fixture
 * updates from release 1 to release 2 and takes a copy of the downloads whenever the disk is about
 * to change. The tests put each copy back, look at which release it amounts to, and let a new
 * update finish from there.
 */
#include "Classes/game/util/updates/InitZipManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "engine/core/Events.h"
#include "tests/updates/Updates.h"

#include <mutex>

using namespace engine;

namespace {

// Each content carries the number of its release, so a mixture shows at once: a2b1 would be two
// halves. The file called only exists under a different name in each release.
Texts filesOf(const std::string& release)
{
    return {{"a.txt", "a" + release},
            {"b/b.txt", "b" + release},
            {"c.zip", zipped({{"c/c.txt", "c" + release}, {"d/d.txt", "d" + release}})},
            {"only" + release + ".txt", release}};
}

class Kills : public Updates {
protected:
    const Texts package{{"p/p.txt", "p"}, {"q/q.txt", "q"}};

    // What the title does, without its pictures.
    void update()
    {
        VersionManager* versions = VersionManager::getInstance();
        versions->updateUrl = line().address() + '/';
        bool finished = false;
        // Has to be registered before initAssetsManager, whose success starts the downloads here.
        // It writes to a local variable, so it is removed before the method returns.
        EventListener* listener = Events::get().on("QzVersionManager", [&](Event& event) {
            const UpdateInfoType type = event.get<UpdateInfo>()->updateType;
            if (type == UpdateInfoType::InitSucceeded) versions->startUpgradeDownloads();
            finished |= type == UpdateInfoType::UpdateFinished;
        });
        versions->initAssetsManager();
        EXPECT_TRUE(player.waitUntil([&] { return finished; }, 2));
        Events::get().remove(listener);
        // The next update then starts with a new instance, which must go by what is on the disk.
        VersionManager::destroyInstance();
    }

    static std::string running() { return read("a.txt") + read("b/b.txt") + read("c/c.txt") + read("d/d.txt"); }

    // What a kill leaves before each step on the disk, during the update from release 1 to release 2.
    std::vector<Texts> moments()
    {
        publish("1.0.1", filesOf("1"));
        update();
        publish("1.0.2", filesOf("2"), package);
        std::vector<Texts> all;
        // Steps on the disk may be announced from several threads, and the list must not be
        // changed by two at a time.
        std::mutex mutex;
        const DiskWatch watch([&](const std::string&) {
            const std::lock_guard lock(mutex);
            // Steps that change nothing visible are left out, so neighbouring copies differ.
            if (Texts now = downloads(); all.empty() || now != all.back()) all.push_back(std::move(now));
            return 0;
        });
        update();
        return all;
    }
};

} // namespace

TEST_F(Kills, AtAnyMomentLeaveOneWholeReleaseAndTheUpdateIsCompleted)
{
    const std::vector<Texts> kills = moments();
    ASSERT_GT(kills.size(), 15u);
    for (const std::string next : {"2", "3"}) {
        publish("1.0." + next, filesOf(next), package);
        for (const Texts& left : kills) {
            SCOPED_TRACE("kill " + std::to_string(&left - kills.data()) + ", then release " + next);
            restore(left);
            VersionManager::openUpdateDir();
            const bool isNew = read(storage + "project.manifest").find("only2") != std::string::npos;
            EXPECT_EQ(running(), isNew ? "a2b2c2d2" : "a1b1c1d1");
            // Asked before the update, which installs the package and would make the answer true
            // in any case.
            const bool hadPackage = InitZipManager::isUpdateZip("1");

            update();
            EXPECT_EQ(running(), next == "2" ? "a2b2c2d2" : "a3b3c3d3");
            EXPECT_EQ(read("p/p.txt") + read("q/q.txt"), "pq");
            EXPECT_EQ(asked("/packages/1.zip"), hadPackage ? 0u : 1u);
            // With release 3 next, only2.txt can be there only if release 2 was already installed.
            // Its download alone must not bring it in.
            EXPECT_EQ(read("only2.txt").empty(), next == "3" && !isNew) << "half a release is never installed";
            for (const auto& [name, content] : filesOf(next))
                if (left.contains("upgrade_temp/" + name) && left.at("upgrade_temp/" + name) == content)
                    EXPECT_EQ(asked('/' + name), 0u) << name << " had arrived";
        }
    }
}

TEST_F(Kills, BetweenTwoMovesTheNextLaunchIsOnTheNewRelease)
{
    const std::vector<Texts> kills = moments();
    // Looks for a copy in which just one of the two files is new. The parameter is a copy because
    // operator[] adds missing keys.
    const auto mixed = std::ranges::find_if(
        kills, [](Texts left) { return (left["upgrade/a.txt"] == "a2") != (left["upgrade/b/b.txt"] == "b2"); });
    ASSERT_NE(mixed, kills.end());
    quit();
    restore(*mixed);
    launch();
    EXPECT_EQ(running(), "a2b2c2d2");
    enterGame();
    EXPECT_EQ(filesAsked(), 0u);
}
