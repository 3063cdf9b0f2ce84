/*
 * Follows releases as a player meets them, from the title through the update into the game and
 * often through a second launch. The tests publish a release or plant files in the download
 * folder, launch, and read the screen, the installed files and the requests that reached the
 * servers. They also cover a newer application over old downloads, the repair button and a title
 * that begins anew in the middle of an update.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/core/Events.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "tests/updates/Updates.h"

#include <gmock/gmock.h>

using engine::Files;
using enum Told::EventCode;

namespace {

constexpr char TextTable[] = "configXml/TextTemplate.bin";

// Of the same length, so that the file stays whole.
std::string reworded(std::string file, const Texts& words)
{
    // Each old text has to occur in the file, as replace throws when find returns npos, and its
    // replacement must be equally long. Shutters and curtains, for example, have eight letters
    // each.
    for (const auto& [old, now] : words) file.replace(file.find(old), old.size(), now);
    return file;
}

} // namespace

TEST_F(Updates, AFirstStartFetchesNothing)
{
    launch();
    enterGame();
    EXPECT_EQ(filesAsked(), 0u);
    EXPECT_FALSE(InitZipManager::hasAllClothes());
}

TEST_F(Updates, ANewReleaseIsInUseAtOnceAndFromTheStartOfTheNextLaunch)
{
    const std::string picture = read("default.png");
    // The picture's name holds characters that must be escaped in an address, and the archive
    // holds an entry for an empty folder beside its file.
    publish("1.0.1",
            {{TextTable, reworded(read(TextTable), {{"Opening the shutters", "Opening the curtains"},
                                                    {"Folding the last ribbons", "Folding the last napkins"}})},
             {"game/new & 100% #1.png", picture},
             {"stories/winter.zip", zipped({{"stories/a.txt", "snow"}, {"stories/more/", ""}})}});
    int reports = 0;
    whenTold(CHECK_PROGRESS, [&](const Told&) { ++reports; });
    launch();
    // This line is shown before the update is installed and so still has the old wording. The last
    // line comes after it and is already new without a restart.
    EXPECT_TRUE(player.seesSoon("Opening the shutters"));
    EXPECT_TRUE(player.seesSoon("Fetching 2/3"));
    player.takePicture("updates-title");
    EXPECT_TRUE(player.seesSoon("Folding the last napkins"));
    EXPECT_TRUE(player.sees("_1.0.1"));
    enterGame();
    EXPECT_EQ(read("stories/a.txt"), "snow");
    EXPECT_NEAR(reports, 50, 1) << "the files are checked once, with a report at every other percent";
    EXPECT_EQ(filesAsked(), 3u) << "the check after the update misses nothing";
    EXPECT_FALSE(Files::get().folderExists(writable + "upgrade_temp/"));

    quit();
    servers.journal.clear();
    launch();
    // Now even the first line comes from the downloaded table.
    EXPECT_TRUE(player.seesSoon("Opening the curtains"));
    enterGame();
    EXPECT_EQ(filesAsked(), 0u);
}

TEST_F(Updates, TheFirstPackageComesBeforeTheFilesAndOnlyOnce)
{
    // Both bring an a.txt. The one from the release must win, so the package has to be installed
    // first.
    publish("1.0.1", {{"a.txt", "new"}}, {{"a.txt", "of the package"}, {"b/c.txt", "more"}});
    launch();
    EXPECT_TRUE(player.seesSoon("1/1"));
    enterGame();
    EXPECT_EQ(read("a.txt"), "new");
    EXPECT_EQ(read("b/c.txt"), "more");
    EXPECT_TRUE(InitZipManager::isUpdateZip("1"));
    EXPECT_FALSE(InitZipManager::hasAllClothes());
    // The archive itself is deleted after it was unpacked.
    EXPECT_EQ(readFiles(writable + "phone/packages/"), Texts());

    quit();
    publish("1.0.2", {{"a.txt", "newer"}}, {{"b/c.txt", "other"}});
    launch();
    enterGame();
    // Counted over both launches: a new release doesn't bring the first package again, even if its
    // content has changed.
    EXPECT_EQ(asked("/packages/1.zip"), 1u);
}

TEST_F(Updates, AReleaseForANewerApplicationLeadsToTheStore)
{
    publish("2.0.0", {{"a.txt", "new"}});
    outside::Release release = servers.contentNetwork.release();
    release.applicationVersion = "1.45";
    servers.contentNetwork.publish(release);
    launch();
    goOnFromPopup("A new version", [] {});
    player.wait(3);
    // The popup stays after it was confirmed, so there is no way past it into a game that is too
    // old.
    EXPECT_TRUE(player.sees("A new version"));
    EXPECT_THAT(android.last(1).text, testing::StartsWith("http"));
    // The decision is made before the large manifest or any file is fetched.
    EXPECT_EQ(asked("/project.manifest") + filesAsked(), 0u);
}

TEST_F(Updates, ANewerApplicationDropsOlderDownloadsBeforeItReadsThem)
{
    // Neither the table nor the page is readable as what it should be, so the title would fail if
    // it opened them before they are dropped.
    restore({{"upgrade/project.manifest", R"({"version": "0.9"})"},
             {"upgrade/initRes.manifest", R"({"version": "0.9", "initRes": {"3": {"downloadState": 2}}})"},
             {"upgrade/initres/homepage.json", "old"},
             {std::string("upgrade/") + TextTable, "old"}});
    launch();
    EXPECT_EQ(downloads(), Texts());
    enterGame();
    EXPECT_EQ(filesAsked(), 0u);
}

// As deliveries do that nobody has given a new number.
TEST_F(Updates, ANewerApplicationOfTheSameVersionDropsWhatARepairHasFetched)
{
    const std::string application = Files::get().packageRoot(), newer = writable + "newer/", table = read(TextTable),
                      manifest = read(application + "version/project.manifest");
    const auto withWord = [&](const char* word) {
        return reworded(table, {{"Opening the shutters", std::string("Opening the ") + word}});
    };
    const std::string newTable = withWord("curtains");
    const auto digest = [](const std::string& file) { return ZvCryptUtils::MD5Digest(file); };
    // The newer application has the same version number. Only its table and the digest of that
    // table in the manifest are different, and both digests have the same length, as reworded
    // requires.
    writeFiles(newer, {{TextTable, newTable},
                       {"version/project.manifest", reworded(manifest, {{digest(table), digest(newTable)}})}});
    for (const bool isBrokenOff : {false, true}) {
        SCOPED_TRACE(isBrokenOff);
        reinstall();
        launch();
        ASSERT_TRUE(reachesButtons());
        player.wait(11);
        // Plants a wrong table and a damaged file beside the application's own manifest, so the
        // repair has two files to fetch.
        writeFiles(storage,
                   {{"project.manifest", manifest}, {TextTable, withWord("hatboxes")}, {"community.json", "damaged"}});
        // The repair then hangs on this file, and the table that has arrived stays in upgrade_temp
        // instead of being installed.
        if (isBrokenOff) silence("/community.json");
        player.tap("repair_btn");
        player.wait(0.6);
        player.tap("button_002");
        player.wait(15);
        EXPECT_TRUE(read((isBrokenOff ? writable + "upgrade_temp/" : storage) + TextTable) == table);
        mendLine();
        quit();

        // Stands for installing the newer application while the downloads stay on the device.
        Files::get().setPackageRoot(newer);
        Files::get().setSearchPaths({newer, application});
        launch();
        EXPECT_TRUE(player.seesSoon("Opening the curtains"));
        EXPECT_TRUE(reachesButtons());
        // Compared inside EXPECT_TRUE, so a failure doesn't print the binary tables.
        EXPECT_TRUE(read(TextTable) == newTable);
        EXPECT_TRUE(readFiles(storage).empty());
        quit();
        // The next pass has to start from the old application again.
        Files::get().setPackageRoot(application);
    }
}

TEST_F(Updates, TheRepairButtonReplacesWhatIsDamagedOrMissing)
{
    publish("1.0.1", {{"a.txt", "first"}, {"b.txt", "second"}, {"c.zip", zipped({{"c.txt", "third"}})}});
    launch();
    ASSERT_TRUE(reachesButtons());
    // Clears the journal before the tap, so the counts afterwards belong to this repair alone. A
    // failed ASSERT leaves only the lambda, and the test goes on.
    const auto repair = [this] {
        player.wait(11);
        servers.journal.clear();
        player.tap("repair_btn");
        player.wait(0.6);
        player.tap("button_002");
        ASSERT_TRUE(reachesButtons());
    };
    repair();
    // When everything is whole, the repair works without a single download.
    EXPECT_EQ(asked("/project.manifest") + filesAsked(), 0u);

    writeFiles(storage, {{"community.json", "damaged"}});
    Files::get().removeFile(storage + "b.txt");
    repair();
    EXPECT_EQ(asked("/community.json"), 1u);
    EXPECT_EQ(asked("/b.txt"), 1u);
    EXPECT_EQ(filesAsked(), 2u);
    enterGame();
}

TEST_F(Updates, WhenTheTitleBeginsAnewTheOldUpdateStops)
{
    publish("1.0.1", {{"a.txt", "first"}, {"b.txt", "second"}});
    // Keeps the first update waiting, so it is still running when the logout brings back the
    // title.
    silence("/a.txt");
    int ends = 0;
    whenTold(UPDATE_DONE, [&](const Told&) { ++ends; });
    launch();
    ASSERT_TRUE(player.seesSoon("Fetching 1/2"));
    engine::Events::get().dispatch("zvServerLogout", std::string("Login Session TimeOut"));
    mendLine();
    enterGame();
    EXPECT_EQ(asked("/getaddr"), 2u);
    // Only the second update may report its end. A second report would mean that the first one had
    // lived on.
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(asked("/b.txt"), 1u);
}

// The title drops what was downloaded for itself.
TEST_F(Updates, TheTitleComesBackAfterAnUpdateOfItsOwnFiles)
{
    // The added line break leaves the JSON as it was but changes its digest, so the file counts as
    // new.
    publish("1.0.1", {{"initres/homepage.json", read("initres/homepage.json") + '\n'}});
    launch();
    enterGame();
    PBase::logout();
    PBase::showTitle();
    EXPECT_TRUE(reachesButtons());
}
