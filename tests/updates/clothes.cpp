/*
 * Tests the clothes package that is downloaded in the middle of the game: its offer on the map,
 * pause, failure and retry, log out, and how its files get along with those already there. The
 * fixture goes to the map without the package and puts an empty scene in the album's place. A test
 * then prepares the network, the phone or the disk, accepts the offer and follows the state of
 * InitZipManager until it is done, paused or failed. The preparation has to come first, because
 * accepting starts the work.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "engine/core/Background.h"
#include "engine/core/Events.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "tests/updates/Updates.h"

#include <future>

namespace {

// Zip is a path on the network, as the journal notes it, and Beret is a file name as the game
// looks it up.
constexpr char Zip[] = "/packages/3.zip", Beret[] = "game/character/clothing/head/model/post_beret.png";

// Has nothing but its number, which is enough to tell that the album was entered.
class Album : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::OutfitPortal; }
};

// On the map without the package. Of the album only its door counts here.
class Clothes : public Updates {
protected:
    Clothes()
    {
        // The row is a changed copy. The exchange hands back the real one, which the destructor
        // returns to the table, as later tests use the same table.
        SceneRow row = sceneRow(GameNumber::OutfitPortal);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<Album>(); };
        row.preload = nullptr;
        album_ = exchangeSceneRow(row);
        arrive();
        learnWhereUpdatesLie();
    }
    ~Clothes() override { exchangeSceneRow(album_); }

    // As the title would have.
    void learnWhereUpdatesLie()
    {
        VersionManager::getInstance()->updateUrl = line().address() + '/';
        VersionManager::getInstance()->resVersion = servers.contentNetwork.release().version;
    }
    void tapAndWait(const std::string& name)
    {
        player.tap(name);
        player.wait(1.1);
    }
    void acceptOffer()
    {
        tapAndWait("outfit_button");
        // button_002 accepts. Its neighbour button_001 declines and leaves the state at ZIP_IDLE.
        player.tap("button_002");
    }
    static ZipUpdateState state() { return InitZipManager::getInstance()->state(); }
    bool comesTo(ZipUpdateState wanted)
    {
        return player.waitUntil([=] { return state() == wanted; }, 5);
    }

private:
    SceneRow album_;
};

} // namespace

TEST_F(Clothes, AreOfferedPausedAndInstalledAndOpenTheAlbum)
{
    EXPECT_FALSE(player.find("download_layer"));
    EXPECT_FALSE(Files::get().exists(Beret));
    tapAndWait("outfit_button");
    EXPECT_TRUE(player.sees("Wi-Fi"));
    player.takePicture("updates-offer");
    tapAndWait("button_001");
    EXPECT_EQ(state(), ZIP_IDLE);

    const auto size = Files::get().fileSize(outside::ContentNetwork::packedFolder() + "packages/3.zip");
    // Sixty percent in whole numbers: a package of 1000 bytes would break off after 600. The
    // dialog has to show that as 60.0%.
    line().addFault({.path = Zip, .breakAfter = size * 6 / 10});
    // The first request uses up the break and the next one gets no answer, so the download stands
    // still at 60.0% while the hub and the dialog are looked at.
    silence(Zip, 1);
    acceptOffer();
    player.wait(1.5);
    EXPECT_TRUE(player.sees("Fetching more clothes"));
    tapAndWait("button_40140");
    EXPECT_TRUE(player.find("download_ani"));
    player.takePicture("updates-hub");
    tapAndWait("download_layer");
    EXPECT_TRUE(player.sees("60.0%"));
    player.takePicture("updates-running");

    tapAndWait("pause_btn");
    EXPECT_EQ(android.count(4005), 1);
    // Late progress like this must not turn the paused state back into a running one.
    android.raise({4002, R"({"data":{"totalLength":"100","currentLength":"61"}})"}); // it was on its way
    // With the line mended during the pause, nothing but the pause itself can be what holds the
    // download back.
    mendLine();
    player.wait(2);
    EXPECT_EQ(state(), ZIP_PAUSED);
    EXPECT_FALSE(player.find("download_ani"));
    player.takePicture("updates-paused");

    tapAndWait("pause_btn");
    EXPECT_TRUE(player.sees("All there"));
    // Status 206 is partial content: the rest was asked for, not the whole package again.
    EXPECT_EQ(servers.journal.last(Zip)->status, 206) << "it goes on where it was";
    player.takePicture("updates-done");
    tapAndWait("button_40140");
    EXPECT_FALSE(player.find("download_layer"));
    EXPECT_TRUE(Files::get().exists(Beret));
    expectWholeRelease();
    expectBooksBalance();
    // The same button that made the offer now opens the door.
    player.tap("outfit_button");
    EXPECT_TRUE(reaches(GameNumber::OutfitPortal));
}

TEST_F(Clothes, APauseBeforeThePackageIsAskedForHoldsItBack)
{
    bool paused = false;
    Events::get().on(player.scene(), "EVENT_ZIP_DOWNLOAD", [&](Event&) {
        // Pauses from within the event, before the package has been requested. The exchange lets
        // this happen once, since resuming reports ZIP_DOWNLOADING again and must get through.
        if (state() == ZIP_DOWNLOADING && !std::exchange(paused, true)) InitZipManager::getInstance()->pauseUpdate();
    });
    acceptOffer();
    player.wait(2);
    EXPECT_EQ(asked(Zip), 0u);
    tapAndWait("button_40140");
    acceptOffer();
    EXPECT_TRUE(comesTo(ZIP_DONE));
}

TEST_F(Clothes, EachFailureShowsOnTheHubAndIsTriedAgainFromTheDialog)
{
    const outside::Release packed = servers.contentNetwork.release();
    // Holds a watch from the cause until the reset before the retry, so the disk is full for just
    // that long.
    std::optional<DiskWatch> full;
    // The line isn't mended between the rows, so a fault has to be used up by the failure it
    // causes. Three answers of 500 outlast the attempts of one download and leave the retry
    // undisturbed.
    const struct {
        std::function<void()> cause;
        ZipUpdateState state;
        const char* text = Lost;
    } failures[] = {
        {[&] { line().addFault({.path = "/version.manifest", .times = 3, .status = 500}); }, ZIP_VERSION_FAILED},
        {[&] { line().addFault({.path = Zip, .times = 3, .status = 500}); }, ZIP_DOWNLOAD_FAILED},
        {[&] { line().addFault({.path = Zip, .cut = 100}); }, ZIP_FAILED},
        {[&] { servers.contentNetwork.publish({.version = "1.0.0"}); }, ZIP_FAILED}, // it has no such package
        {[&] {
             // Here package 3 is listed, unlike in the row before, but no file can have "0" as its
             // md5.
             writeFiles(writable + "odd/", {{"version.manifest", R"({"version":"2","initRes":{"3":{"md5":"0"}}})"}});
             servers.contentNetwork.publish({.folder = writable + "odd/"});
         },
         ZIP_FAILED},
        {[&] { full.emplace([](const std::string& target) { return target.ends_with("_unpack_temp") ? ENOSPC : 0; }); },
         ZIP_NO_SPACE, NoRoom},
        {[&] {
             android.setAnswer(138, "100");
             // The row before refuses the folder for unpacking, this one a target named 3.zip.
             // Both have to end in ZIP_NO_SPACE.
             full.emplace([](const std::string& target) { return target.ends_with("3.zip") ? ENOSPC : 0; });
         },
         ZIP_NO_SPACE, NoRoom},
    };
    for (const auto& failure : failures) {
        // Adds the row's index, 0 to 6, to the message of a failed check.
        SCOPED_TRACE(&failure - failures);
        // Removes what the retry of the previous row installed and empties the journal, so the
        // counts below belong to this row.
        reinstall();
        failure.cause();
        acceptOffer();
        ASSERT_TRUE(comesTo(failure.state)) << state();
        player.wait(0.6);
        EXPECT_TRUE(player.find("failed_icon"));
        // The first row also closes the dialog, with a tap near the corner of the screen, and
        // comes back to the failure through the hub.
        if (&failure == failures) {
            player.tap(Vec2{10, 10});
            player.wait(1.1);
            player.takePicture("updates-hub-failed");
            tapAndWait("download_layer");
        }
        EXPECT_TRUE(player.sees(failure.text));
        if (&failure == &failures[5]) player.takePicture("updates-failed");
        EXPECT_FALSE(InitZipManager::hasAllClothes());
        EXPECT_EQ(asked("/project.manifest"), 0u) << "no update in the middle of the game";

        // The disk and the release are put right before button_40143 tries again, so this retry
        // has to succeed in every row.
        full.reset();
        servers.contentNetwork.publish(packed);
        tapAndWait("button_40143");
        EXPECT_TRUE(InitZipManager::hasAllClothes());
        tapAndWait("button_40140");
    }
}

TEST_F(Clothes, ALogOutStopsThePhone)
{
    // Keeps the download unfinished until the log out.
    silence(Zip);
    acceptOffer();
    player.wait(1);
    PBase::logout();
    EXPECT_EQ(android.count(4005), 1);
    mendLine();
    comeAgain();
    // The phone reports the end of a download that belongs to the session before. It must neither
    // start an installation nor bring the hub's layer back.
    android.raise({4001, R"({"data":"/nowhere/3.zip"})"});
    player.wait(1);
    EXPECT_EQ(state(), ZIP_IDLE);
    EXPECT_FALSE(player.find("download_layer"));
}

TEST_F(Clothes, ALogOutWhileTheyAreUnpackedLosesNothing)
{
    // Left by another update that was under way. Unpacking the clothes must not clear it away, nor
    // may the log out.
    const Texts halfAnUpdate{{"upgrade_temp/a.txt", "new"}};
    restore(halfAnUpdate);
    std::atomic<bool> isUnpacking = false;
    std::promise<void> loggedOut;
    // Stops the unpacking at its first folder named head until the log out is over. The exchange
    // lets one call wait and the later ones pass, as a promise gives out its future just once. The
    // watch is declared after the flag and the promise, so it goes before them.
    const DiskWatch slow([&](const std::string& target) {
        if (target.ends_with("/head") && !isUnpacking.exchange(true)) loggedOut.get_future().wait();
        return 0;
    });
    // The blocked unpacking counts as held, so that the player's time can go on without it.
    Background::setHeld([&] { return isUnpacking ? 1 : 0; });
    acceptOffer();
    EXPECT_TRUE(player.waitUntil([&] { return isUnpacking.load(); }));
    PBase::logout();
    // Lifted before the unpacking is let go, so that from here on it is waited for like other
    // work.
    Background::setHeld({});
    loggedOut.set_value();

    PBase::showTitle("");
    ASSERT_TRUE(reachesButtons());
    // The title is reached with the clothes installed, though the log out fell into the middle of
    // their unpacking.
    EXPECT_TRUE(InitZipManager::hasAllClothes());
    EXPECT_EQ(read(writable + "upgrade_temp/a.txt"), "new");
    comeAgain();
    learnWhereUpdatesLie();
    expectWholeRelease();
    expectBooksBalance();
}

TEST_F(Clothes, CoverNoNewerFileOfTheApplication)
{
    outside::Release release = servers.contentNetwork.release();
    release.folder = writable + "older/";
    // The package keeps its packed path but brings two files: community.json, which the
    // application has as well, and the beret, which it hasn't. Just the second may take effect.
    writeFiles(release.folder, {{release.packages["3"], zipped({{"community.json", "older"}, {Beret, "older"}})}});
    servers.contentNetwork.publish(release);
    acceptOffer();
    ASSERT_TRUE(comesTo(ZIP_DONE));
    EXPECT_NE(read("community.json"), "older");
    EXPECT_EQ(read(Beret), "older") << "the application brings none";
}

// Nothing else than the manifest beside them tells how old they are.
TEST_F(Clothes, OfAnOlderApplicationAreDropped)
{
    const std::string application = Files::get().packageRoot(), newer = writable + "newer/";
    // Plays the part of a newer application. Its manifest with version 2.0.0 is all it consists
    // of.
    writeFiles(newer, {{"version/project.manifest", R"({"version":"2.0.0"})"}});
    // Downloads reach the storage in two ways, as a whole package or as a single picture, and both
    // have to be dropped.
    const std::function<void()> ways[] = {
        [this] {
            acceptOffer();
            EXPECT_TRUE(comesTo(ZIP_DONE));
        },
        [this] {
            gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl(line().address() + '/');
            gxlib::GXRemoteTextureManager::getInstance()->addUpdatePath(Beret);
            player.wait(1);
        },
    };
    for (const auto& install : ways) {
        reinstall();
        install();
        // Makes sure there is something to drop, or the empty storage at the end would prove
        // nothing.
        EXPECT_FALSE(Files::get().fullPath(Beret).empty());
        Files::get().setPackageRoot(newer);
        VersionManager::getInstance()->openUpdateDir();
        // Put back at once, because the next round installs under the real application again.
        Files::get().setPackageRoot(application);
        EXPECT_EQ(readFiles(storage), Texts());
    }
}

TEST_F(Clothes, CanBeWornBeforeTheirPackageAndAreRepairedAfterIt)
{
    gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl(line().address() + '/');
    ClothesSet outfit = ClothesSet::getDefaultSet();
    // The leading digits give the item type: 392101 / 10000 is 39 and 412101 / 10000 is 41.
    for (const int piece : {392101, 412101}) outfit.setItem(ItemTypeToDressType(piece / 10000), piece);
    RoomModel* figure = RoomModel::create();
    figure->setPosition(220, 250);
    player.scene()->addChild(figure, 100);
    figure->loadClothesSet(outfit, true, true);
    player.wait(1);
    // The figure has fetched this one picture by itself, and the .png name now leads to its .webp
    // twin.
    EXPECT_TRUE(Files::get().fullPath(Beret).ends_with(".webp"));
    player.takePicture("updates-worn");

    acceptOffer();
    ASSERT_TRUE(comesTo(ZIP_DONE));
    // The package brings the .png itself, which must win over the twin.
    EXPECT_EQ(Files::get().fullPath(Beret), storage + Beret);

    // Its twin doesn't pass for it.
    Files::get().removeFile(storage + Beret);
    // With the .png gone the twin could still answer for it. The validation has to notice that the
    // file itself is missing and bring it back to the storage.
    VersionManager::getInstance()->initAssetsManager();
    player.wait(0.1);
    VersionManager::getInstance()->startResValidate(false);
    player.wait(1);
    EXPECT_EQ(Files::get().fullPath(Beret), storage + Beret);
}
