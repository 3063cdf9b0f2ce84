/*
 * Puts the whole update through broken connections, replaced releases, failing disks and malformed
 * content. A test publishes a release, arranges the trouble and launches; the update must then
 * stop in a popup, from which it goes on once the cause is gone. What is passed to goOnFromPopup
 * runs while the popup is up, so it can check the state after the failure and then repair things.
 * The request counts show that whatever had arrived is not fetched again.
 */
#include "Classes/game/util/updates/InitZipManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "tests/support/Wire.h"
#include "tests/updates/Updates.h"

#include <gmock/gmock.h>

using engine::Files;
using testing::HasSubstr;

namespace {

const Texts Assets{{"a.txt", "the first of the files"}, {"b.txt", "second"}}, Package{{"p/q.txt", "packed"}};

enum class Trouble { Refused, BrokenOff, CutShort, Empty, Silent, WithoutLength, WebPage };

// The parameter is a file name without its leading slash and the trouble it meets. Four files and
// seven troubles make 28 cases.
class BadLine : public Updates, public testing::WithParamInterface<std::tuple<const char*, Trouble>> {};

} // namespace

TEST_P(BadLine, EndsInAPopupThatGoesOn)
{
    const auto [file, trouble] = GetParam();
    const std::string path = std::string("/") + file;
    publish("1.0.1", Assets, Package);
    const std::string folder = servers.contentNetwork.release().folder;
    // Kept because the web page case overwrites one of the published files, and the popup step has
    // to put the release back as it was.
    const Texts whole = readFiles(folder);
    // Silent and WebPage have no entry, as they are not made with a fault. They have to be handled
    // before faults.at, which throws for a missing key.
    const std::map<Trouble, outside::Fault> faults{
        {Trouble::Refused, {.path = path, .times = -1, .status = 503}},
        // A package would go on from where it broke off, and arrive in the end.
        {Trouble::BrokenOff, {.path = path, .times = -1, .breakAfter = path.ends_with(".zip") ? 0 : 10}},
        {Trouble::CutShort, {.path = path, .times = -1, .cut = 10}},
        {Trouble::Empty, {.path = path, .times = -1, .cut = 0}},
        {Trouble::WithoutLength, {.path = path, .times = -1, .breakAfter = 10, .unknownLength = true}},
    };
    if (trouble == Trouble::Silent)
        silence(path);
    else if (trouble == Trouble::WebPage)
        writeFiles(folder, {{file, "<html>Please log in to the hotel's network</html>"}});
    else
        line().addFault(faults.at(trouble));

    launch();
    goOnFromPopup(Lost, [&] {
        // One try may ask for the same file several times by itself, but no more than three times
        // before it tells the player.
        EXPECT_LE(asked(path), 3u);
        EXPECT_EQ(read("b.txt"), "") << "nothing is installed before all is there";
        mendLine();
        // Has to come after mendLine, which ends the faults set before. It names no path, so in
        // the WithoutLength case the answers after the repair still lack a length and the update
        // must succeed all the same.
        line().addFault({.times = -1, .unknownLength = trouble == Trouble::WithoutLength}); // which alone does no harm
        Files::get().removeFolder(folder);
        writeFiles(folder, whole);
    });
    ASSERT_TRUE(reachesButtons());
    for (const auto& [name, content] : Assets) EXPECT_EQ(read(name), content);
    EXPECT_EQ(read("p/q.txt"), "packed");
    // Files that were not in trouble are requested once over both tries, so the second try has to
    // use what the first one brought.
    for (const std::string other : {"/a.txt", "/b.txt", "/packages/1.zip"})
        if (other != path) EXPECT_EQ(asked(other), 1u) << other;
}

INSTANTIATE_TEST_SUITE_P(
    Updates, BadLine,
    testing::Combine(testing::Values("version.manifest", "project.manifest", "a.txt", "packages/1.zip"),
                     testing::Values(Trouble::Refused, Trouble::BrokenOff, Trouble::CutShort, Trouble::Empty,
                                     Trouble::Silent, Trouble::WithoutLength, Trouble::WebPage)));

TEST_F(Updates, AReleaseThatIsReplacedMeanwhileIsFoundByTheNextTry)
{
    // Both successors keep b.txt as it was. One has a different a.txt and is published as 1.1.2,
    // the other has none and becomes 1.1.1.
    const Texts changed{{"a.txt", "another"}, {"b.txt", "second"}}, removed{{"b.txt", "second"}};
    for (const Texts& successor : {changed, removed}) {
        SCOPED_TRACE(successor.size());
        reinstall();
        publish("1.0.1", Assets);
        // Three refusals use up the first try. In the second, a.txt is served from the successor
        // and either doesn't match the old manifest or isn't there, so the popup comes again; the
        // third try reads the new manifest.
        line().addFault({.path = "/a.txt", .times = 3, .status = 503});
        launch();
        goOnFromPopup(Lost, [&] { publish("1.1." + std::to_string(successor.size()), successor); });
        player.wait(0.9);
        goOnFromPopup(Lost, [] {}); // this try still went by the old manifest
        enterGame();
        EXPECT_EQ(asked("/b.txt"), 1u);
        quit();
    }
}

TEST_F(Updates, APackageIsTriedAgainOnlyWhileItGetsFurther)
{
    publish("1.0.1", Assets, Package);
    // The first three tries each get further than the one before. The fourth stops at 30 again and
    // the fifth at 20, and after these two without progress the popup appears, so there are five
    // starts in all.
    for (const char* reached : {"10", "20", "30", "30", "20"}) {
        const std::string progress =
            R"({"data":{"totalLength":"100","currentLength":")" + std::string(reached) + "\"}}";
        android.react(4000, {{4002, progress}, {4003, R"({"code":-77,"message":"a \"quoted\" word"})"}});
    }
    launch();
    goOnFromPopup(Lost, [this] { EXPECT_EQ(android.count(4000), 5); });
    enterGame();
    // Each failed try sends a report of its own.
    ASSERT_EQ(asked("/downloadfailedinfo"), 5u);
    const outside::Journal::Entry report = *servers.journal.last("/downloadfailedinfo");
    // The quotes in the message must be escaped again in the report, or it would no longer be
    // valid JSON.
    for (const char* part :
         {R"("error_code":-77)", R"("msg":"a \"quoted\" word")", R"("clt_vsn":1440002)", "6d0f3a52-7c1e"})
        EXPECT_THAT(report.sent, HasSubstr(part));
    EXPECT_THAT(report.answered, HasSubstr(R"("rt":0)"));
    // Going on from the popup doesn't ask for the server's address a second time.
    EXPECT_EQ(asked("/getaddr"), 1u);
}

TEST_F(Updates, AFullDeviceIsToldAndTheUpdateGoesOnWhenThereIsRoom)
{
    publish("1.0.1", {{"d/a.txt", "first"}, {"b.zip", zipped({{"z/b.txt", "second"}})}}, Package);
    // Each place is one stage at which the disk can fill up: saving the manifest, unpacking and
    // moving the package, noting it as installed, fetching a file, and unpacking and moving a
    // zipped one.
    for (const char* place :
         {"upgrade_temp/project.manifest.temp", "upgrade_unpack_temp/p", "upgrade/p/q.txt", "upgrade/initRes.manifest",
          "upgrade_temp/d/a.txt", "upgrade_unpack_temp/z", "upgrade/z/b.txt"}) {
        SCOPED_TRACE(place);
        reinstall();
        // Held in an optional so that the popup step can end the watch while the update is still
        // running. Until then every write to this one place fails with ENOSPC, and returning 0
        // lets the others through.
        std::optional<DiskWatch> full(
            std::in_place, [&](const std::string& target) { return target == writable + place ? ENOSPC : 0; });
        launch();
        goOnFromPopup(NoRoom, [&] {
            EXPECT_EQ(VersionManager::getInstance()->resVersion, "1.0.0");
            full.reset();
        });
        ASSERT_TRUE(reachesButtons());
        EXPECT_EQ(read("d/a.txt") + read("z/b.txt") + read("p/q.txt"), "firstsecondpacked");
        // The package is not fetched again, even when it was the unpacking or moving that failed.
        EXPECT_EQ(asked("/packages/1.zip"), 1u);
        quit();
    }
}

TEST_F(Updates, AMoveThatFailsIsNoSuccess)
{
    publish("1.0.1", Assets, Package);
    for (const char* place : {"upgrade/p/q.txt", "upgrade/b.txt"}) {
        SCOPED_TRACE(place);
        reinstall();
        // EIO instead of ENOSPC, so the general popup is expected and not the one about missing
        // room.
        std::optional<DiskWatch> broken(
            std::in_place, [&](const std::string& target) { return target == writable + place ? EIO : 0; });
        launch();
        goOnFromPopup(Lost, [&] {
            EXPECT_EQ(InitZipManager::isUpdateZip("1"), Files::get().exists("p/q.txt"));
            // The stored manifest must not list b.txt before it is really there, or later launches
            // would take it for installed.
            EXPECT_THAT(read(storage + "project.manifest"), testing::Not(HasSubstr("b.txt")));
            broken.reset();
        });
        enterGame();
        EXPECT_EQ(asked("/a.txt"), 1u);
        quit();
    }
}

TEST_F(Updates, HostileReleasesWriteNothingOutsideTheirFolders)
{
    const std::string escaping = zipped({{"fine.txt", "x"}, {"../escaped.txt", "x"}});
    std::string manyPaths = R"({"version":"9","searchPaths":["a")";
    for (int i = 0; i < 1000; ++i) manyPaths += R"(,"a")";
    // In order: an asset path that leaves the folder, a manifest without a version, one padded
    // with nine million spaces, one with 1001 search paths, a zipped asset and a package that each
    // hold an escaping name, and a package that brings its own record of what is installed.
    const struct {
        Texts files, package;
    } releases[] = {
        {{{"project.manifest", R"({"version":"9","assets":{"../escaped.txt":{"md5":"0"}}})"}}},
        {{{"project.manifest", R"({"assets":{}})"}}},
        {{{"project.manifest", R"({"version":"9"})" + std::string(9'000'000, ' ')}}},
        {{{"project.manifest", manyPaths + "]}"}}},
        {{{"bad.zip", escaping}}},
        {{}, {{"fine.txt", "x"}, {"../escaped.txt", "x"}}},
        {{}, {{"initRes.manifest", R"({"version":"1","initRes":{"3":{"downloadState":2}}})"}}},
    };
    int number = 0;
    for (const auto& [files, package] : releases) {
        SCOPED_TRACE(++number);
        reinstall();
        publish("1.0." + std::to_string(number), files, package);
        launch();
        EXPECT_TRUE(player.seesSoon(Lost));
        // Not even the harmless fine.txt may be installed, though it is packed beside the bad
        // entry.
        EXPECT_EQ(readFiles(storage), Texts());
        EXPECT_FALSE(Files::get().exists(writable + "escaped.txt"));
        EXPECT_FALSE(Files::get().exists(writable + "upgrade_temp/fine.txt"));
        quit();
    }
}

TEST_F(Updates, TheNetworkCanNotClaimThatSomethingHasArrived)
{
    publish("1.0.1", Assets, Package);
    const std::string folder = servers.contentNetwork.release().folder;
    for (const char* file : {"version.manifest", "project.manifest"}) {
        std::string manifest = wire::get(line().port(), std::string("/") + file).body;
        // Turns {"md5":"x"} into {"downloadState":2,"md5":"x"} for each asset. Moving past the
        // brace before inserting keeps the next search from finding the same asset again.
        for (std::size_t at = 0; (at = manifest.find("{\"md5\"", at)) != manifest.npos;)
            manifest.insert(++at, R"("downloadState":2,)");
        writeFiles(folder, {{file, manifest}});
    }
    // Forgets the requests made above to get the manifests, which would otherwise be counted as
    // the game's own.
    servers.journal.clear();
    launch();
    ASSERT_TRUE(reachesButtons());
    EXPECT_EQ(read("b.txt") + read("p/q.txt"), "secondpacked");
    EXPECT_EQ(asked("/project.manifest"), 1u) << "they came with the update, not with the check after it";
    EXPECT_FALSE(InitZipManager::hasAllClothes());
}
