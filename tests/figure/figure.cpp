/*
 * Dresses a figure on a stage and compares its outfit, printed as text, with the expected slot:id
 * list. The Figure fixture covers changes that take effect at once: defaults, undo records,
 * mirroring, hair variants, ownership and style scores. FigureWithNetwork points one shirt at a
 * picture that is not on the device and serves it from a local listener, so that waiting,
 * placeholders and late updates can be followed. The catalogue and the managers are singletons
 * shared by the tests, so whatever a test changes in them has to be put back.
 */
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/scene/figure/HorizontalAvatar.h"
#include "Classes/game/scene/figure/OutfitModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Levels.h"
#include "engine/core/Events.h"
#include "framework/nodes/QzSprite.h"
#include "gxlib/GXModelTextureUpdateManager.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "outside/HttpListener.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <mutex>

using testing::ElementsAre;

namespace {

// The part of a printed outfit that comes before the items. worn() cuts off exactly this many
// characters, so it fits only while the printed looks have the same length.
const std::string looks = "skin:1;makeup_type:1;hair_type:1;dress_type:1;modelchangeid:0;";

// A figure on an empty stage, in the clothes of the sample game.
class Figure : public testing::Test {
protected:
    Figure()
    {
        // The singleton keeps its tables from one test to the next, so they are loaded just once.
        if (catalogue.dressMap.empty()) catalogue.initConfigData();
        // Player data would otherwise carry over from the test before.
        GameManager::getInstance()->playerData = {};
        figure = RoomModel::create();
        player.scene()->addChild(figure);
    }

    void wear(const std::string& items) { figure->loadClothesSet(ClothesSet(looks + items), true, true); }
    std::string worn() const { return figure->outfit().print().substr(looks.size()); }

    Player player;
    ItemDataManager& catalogue = *ItemDataManager::getInstance();
    Ref<RoomModel> figure;
};

} // namespace

TEST_F(Figure, WearsDefaultClothesAtFirst)
{
    // Slots 31, 32 and 51 are filled even when nothing was chosen.
    EXPECT_EQ(worn(), "31:310001;32:320000;51:510001;");
    EXPECT_TRUE(figure->isItemOnModel(DressType::Dress));
    EXPECT_FALSE(figure->isItemOnModel(DressType::Makeup)) << "a face is no piece of clothing";
}

TEST_F(Figure, LeavesOutWhatNobodyKnows)
{
    // An unknown id falls back to its slot's default: 329999 becomes 320000 and 519999 becomes
    // 510001. Slot 77 is dropped altogether, while the known pieces around it stay.
    wear("31:310002;32:329999;39:390001;51:519999;77:770001;");
    EXPECT_EQ(worn(), "31:310002;32:320000;39:390001;51:510001;");
    // A known top would push out the dress; an unknown one must leave the dress where it is.
    figure->onModelItemChange(DressType::Top, 339999, true, true);
    EXPECT_EQ(worn(), "31:310002;32:320000;39:390001;51:510001;");
}

TEST_F(Figure, GoesBackAndForthBetweenOutfits)
{
    // Stepping back before this test has saved a record must do no harm. Clearing and saving then
    // makes the current outfit the oldest record.
    figure->prevDressRecord();
    figure->clearDressRecord();
    figure->saveDressRecord();
    const std::string first = worn();
    std::vector<std::string> outfits{first};
    for (const int itemId : {330001, 340003, 390001}) {
        // The slot is the id without its last four digits: 330001 / 10000 is 33.
        figure->onModelItemChange(static_cast<DressType>(itemId / 10000), itemId, true, true);
        figure->saveDressRecord();
        outfits.push_back(worn());
    }
    // The newest record is already shown, so stepping forward changes nothing.
    figure->nextDressRecord();
    EXPECT_EQ(worn(), outfits[3]);
    // Four steps back from record 3 lead to 2, 1 and 0; the last one stays at 0.
    for (const int expected : {2, 1, 0, 0}) {
        figure->prevDressRecord();
        EXPECT_EQ(worn(), outfits[expected]);
    }
    figure->nextDressRecord();
    EXPECT_EQ(worn(), outfits[1]);

    // Something new takes the place of what was undone.
    figure->onModelItemChange(DressType::Shoes, 380001, true, true);
    figure->saveDressRecord();
    // Saving after record 1 dropped records 2 and 3, so there is nothing ahead and the shoes stay
    // on.
    figure->nextDressRecord();
    EXPECT_TRUE(figure->isItemOnModel(DressType::Shoes));
    figure->prevDressRecord();
    EXPECT_EQ(worn(), outfits[1]);
}

TEST_F(Figure, IsMirroredWithWhateverItPutsOnLater)
{
    wear("31:310002;33:330001;34:340003;");
    const auto xOf = [&](DressType slot) { return figure->getDressItem(slot)->x(); };
    // Both positions are measured before the flip. The bag is then taken off with id 0, so that it
    // can be put on again while the figure is already mirrored.
    const float bottom = xOf(DressType::Bottom);
    figure->onModelItemChange(DressType::Bag, 460001, true, true);
    const float bag = xOf(DressType::Bag);
    figure->onModelItemChange(DressType::Bag, 0, true, true);

    figure->setFlippedX(true);
    figure->onModelItemChange(DressType::Bag, 460001, true, true);
    // Mirroring turns x into width minus x: in a model 600 wide, a piece at 100 would move to 500.
    EXPECT_FLOAT_EQ(xOf(DressType::Bottom), RoomModel::ModelSize.width - bottom);
    EXPECT_FLOAT_EQ(xOf(DressType::Bag), RoomModel::ModelSize.width - bag);
    EXPECT_TRUE(figure->getDressItem(DressType::Bag)->isFlippedX());
    figure->setFlippedX(false);
    EXPECT_FLOAT_EQ(xOf(DressType::Bag), bag);
}

TEST_F(Figure, ShowsVariantsOfDefaultClothesOnly)
{
    const auto hair = [&] { return figure->getDressItem(DressType::Hair)->getSpriteFileName(); };
    // The number picks the picture of the default hair, here the one ending in _02.
    figure->setHair(2);
    EXPECT_TRUE(hair().ends_with("hair001_02.png")) << hair();
    figure->onModelItemChange(DressType::Hair, 310002, true, true);
    // Hair 310002 has its own picture and ignores the number, but the number is kept: once the
    // default hair returns, it shows variant 1 and not 2.
    figure->setHair(1);
    EXPECT_TRUE(hair().ends_with("braids.png")) << hair();
    figure->onModelItemChange(DressType::Hair, 0, true, true);
    EXPECT_TRUE(hair().ends_with("hair001_01.png")) << hair();
}

TEST_F(Figure, IsGreyWhereThePlayerHadNothing)
{
    // Of the pieces checked here, only the dress is marked as activated, so the dress keeps its
    // colours and the hair turns grey.
    catalogue.getDressById(320001)->isActivated = true;
    auto* album = OutfitModel::create(2, catalogue.getOutfitById(1001), true);
    ASSERT_TRUE(album);
    EXPECT_EQ(album->outfit().skin, 2);
    EXPECT_FALSE(album->getDressItem(DressType::Dress)->isGrayEnabled());
    EXPECT_TRUE(album->getDressItem(DressType::Hair)->isGrayEnabled());
    EXPECT_FALSE(OutfitModel::create(1, nullptr, true));
    // The catalogue entry is shared, so the mark is taken back for later tests.
    catalogue.getDressById(320001)->isActivated = false;
}

TEST_F(Figure, CanBeAskedWhetherThePlayerOwnsItsOutfit)
{
    // The 0000 pieces and 310002, 320001, 510002, 330002, 340002 and 390002 are not given, so the
    // cases can tell owned from missing.
    for (const int owned : {310001, 330001, 340001, 390001, 510001}) catalogue.setItemCountById(owned, 1);
    // left is what remains after missing pieces are replaced, or null if the outfit is complete.
    // The bottom 340002 becomes 340000, while 390002 disappears because slot 39 has no default.
    const struct {
        const char *outfit, *left;
    } cases[] = {
        {"31:310001;33:330001;34:340001;51:510001;", nullptr},
        {"31:310002;32:320001;51:510002;", "31:310001;32:320000;51:510001;"},
        {"31:310001;33:330001;34:340002;39:390001;51:510001;", "31:310001;33:330001;34:340000;39:390001;51:510001;"},
        {"31:310001;33:330002;34:340001;39:390002;51:510001;", "31:310001;33:330000;34:340001;51:510001;"},
    };
    for (const auto& [outfit, left] : cases) {
        ClothesSet set(looks + outfit);
        // checkAvailable changes the set as well as answering, so it has to run before print.
        EXPECT_EQ(set.checkAvailable(0), left == nullptr) << outfit;
        EXPECT_EQ(set.print(), looks + (left ? left : outfit));
    }
    catalogue.restoreToConfigData();
}

TEST_F(Figure, HasMoreOrLessStyleForALevel)
{
    LevelScoreTemplate level;
    // Rates of matching tags are multiplied: 310002 has both, which gives 1.5 * 2 = 3. An item
    // with neither keeps the neutral ratio 1.
    level.tag1 = "Romantic";
    level.tagrate1 = 1.5f;
    level.tag3 = "Garden";
    level.tagrate3 = 2;
    EXPECT_FLOAT_EQ(Scorer::getItemStyleRatio(level, 310002), 3) << "garden braids are both";
    EXPECT_FLOAT_EQ(Scorer::getItemStyleRatio(level, 310001), 1);
    EXPECT_GT(Scorer::getItemParamater(310002, "A2"), 0);
    EXPECT_EQ(Scorer::getItemParamater(310002, "A1"), 0);
    // An id missing from the catalogue scores 0 instead of failing.
    EXPECT_EQ(Scorer::getItemParamater(319999, "A2"), 0);
}

TEST_F(Figure, ShowsHairAloneInPreviews)
{
    auto* preview = RoomModel::createWithTips("game/ui/system/tips/tips_hairmodel.png");
    ASSERT_TRUE(preview);
    // Without hair the rectangle is empty. Once both wear the same hair, the preview must report
    // the same rectangle as the full figure.
    EXPECT_EQ(preview->getHairSpriteRect(), Rect());
    preview->onModelItemChange(DressType::Hair, 310002, false, true);
    figure->onModelItemChange(DressType::Hair, 310002, false, true);
    EXPECT_EQ(preview->getHairSpriteRect(), figure->getHairSpriteRect());
    player.scene()->addChild(preview);
    preview->setPosition(400, 0);
    figure->playItemChangeParticle(310002);
    // The picture is taken while the effect has had some time to spread.
    player.wait(0.4);
    player.takePicture("figure_effects");
}

// --- pictures that come over the network ---

namespace {

// A figure whose shirt 330003 has to be downloaded. The listener answers with the bytes stored in
// pictures under the exact request path, or with 404 if there are none.
class FigureWithNetwork : public Figure {
protected:
    FigureWithNetwork()
        : network("pictures", [this](const outside::HttpRequest& request) {
              // The handler and publish both use the map, so each holds the mutex while touching
              // it.
              const std::lock_guard lock(mutex);
              const auto picture = pictures.find(request.path);
              return picture == pictures.end() ? outside::HttpReply{404} : outside::HttpReply{200, picture->second};
          })
    {
        // Paths are appended to this address, so game/late/shirt.webp is requested as
        // /game/late/shirt.webp.
        gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl(network.address() + "/");
        // covered follows the show and hide events and so tells whether the player is being kept
        // waiting.
        Events::get().on(cover, "EVENT_SHOW_COVERLAYER", [this](Event&) { covered = true; });
        Events::get().on(cover, "EVENT_HIDE_COVERLAYER", [this](Event&) { covered = false; });
        shirt = catalogue.getDressById(330003);
        shirtFile = shirt->modelPathAndPos[0].path;
        // The catalogue names a .png, but the download asks for the same path ending in .webp. The
        // real path is kept in shirtFile, both to restore it and to have a picture to publish.
        shirt->modelPathAndPos[0].path = "game/late/shirt.png";
    }
    ~FigureWithNetwork() override
    {
        // The entry gets its path back, and the managers, textures and cached paths are dropped,
        // so that the next test finds neither downloads nor pictures of this one. The listener
        // still runs here, since members are destroyed after this body.
        shirt->modelPathAndPos[0].path = shirtFile;
        gxlib::GXModelTextureUpdateManager::destoryInstance();
        gxlib::GXRemoteTextureManager::destoryInstance();
        CustomTextureManager::getInstance()->removeAllTextures();
        Files::get().purgeCachedPaths();
    }

    // Their kind is told by the bytes, not by the name.
    void publish(const std::string& path, const std::string& packaged)
    {
        const Bytes bytes = Files::get().read(packaged);
        const std::lock_guard lock(mutex);
        pictures[path] = {bytes.begin(), bytes.end()};
    }
    Size shirtSize() const { return figure->getDressItem(DressType::Top)->contentSize(); }

    // The mutex and the map stand before the listener: members are destroyed in reverse order, so
    // both outlive the handler that uses them.
    std::mutex mutex;
    std::map<std::string, std::string> pictures;
    outside::HttpListener network;
    Ref<Node> cover = create<Node>();
    bool covered = false;
    DressItem* shirt = nullptr;
    std::string shirtFile;
};

} // namespace

TEST_F(FigureWithNetwork, WaitsForMissingPictures)
{
    publish("/game/late/shirt.webp", shirtFile);
    figure->onModelItemChange(DressType::Top, 330003, true, true);
    EXPECT_TRUE(covered);
    // The old outfit stays complete until the picture is there; only then does the top replace the
    // dress and bring the bottom 340000 with it.
    EXPECT_EQ(worn(), "31:310001;32:320000;51:510001;");
    ASSERT_TRUE(player.waitUntil([&] { return !covered; }));
    EXPECT_EQ(worn(), "31:310001;33:330003;34:340000;51:510001;");
    // Equal sizes show that the real picture is worn and not a placeholder.
    EXPECT_EQ(shirtSize(), create<Sprite>(shirtFile)->contentSize());

    // Now it is on the device.
    figure->resetToDefault();
    figure->onModelItemChange(DressType::Top, 330003, true, true);
    EXPECT_FALSE(covered);
    EXPECT_TRUE(figure->isItemOnModel(DressType::Top));
}

TEST_F(FigureWithNetwork, ShowsAPlaceholderThatTurnsIntoThePicture)
{
    // The reply has status 200, so only its bytes show that it is no picture.
    pictures["/game/late/shirt.webp"] = "<html>Please log in</html>";
    figure->onModelItemChange(DressType::Top, 330003, true, true);
    ASSERT_TRUE(player.waitUntil([&] { return !covered; })) << "a picture that doesn't come blocks nobody";
    const Size placeholder = create<Sprite>("default.png")->contentSize();
    EXPECT_EQ(shirtSize(), placeholder);

    figure->onModelItemChange(DressType::Shoes, 380001, true, true);
    EXPECT_FALSE(covered) << "nobody waits for it again";

    player.wait(1);
    publish("/game/late/shirt.webp", shirtFile);
    gxlib::GXRemoteTextureManager::getInstance()->addUpdatePath("game/late/shirt.webp");
    // The piece already worn changes its picture in place, without being put on again.
    EXPECT_TRUE(player.waitUntil([&] { return shirtSize() != placeholder; }));
    EXPECT_EQ(shirtSize(), create<Sprite>(shirtFile)->contentSize());
}

TEST_F(FigureWithNetwork, FetchesNoPictureThatWouldLieOutsideItsFolder)
{
    // The file can be served, so a refusal comes from the name and not from a 404.
    publish("/escaped.webp", shirtFile);
    // The second name goes down one folder and up two, which ends above the start. The last two
    // stay inside, but name a manifest and a folder instead of a picture.
    for (const char* name :
         {"../escaped.png", "game/../../escaped.png", "../.profile", "/escaped.png", "project.manifest", "late/"})
        EXPECT_FALSE(gxlib::GXRemoteTextureManager::getInstance()->addUpdatePath(name)) << name;
    // A download started by mistake gets time to finish before the folder is checked.
    player.wait(1);
    EXPECT_FALSE(Files::get().exists(Files::get().writablePath() + "escaped.webp"));
}

TEST_F(FigureWithNetwork, IsNeverBlockedWithoutANetwork)
{
    // With an empty address nothing can be fetched, so the shirt goes on at once.
    gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl("");
    figure->onModelItemChange(DressType::Top, 330003, true, true);
    EXPECT_FALSE(covered);
    EXPECT_TRUE(figure->isItemOnModel(DressType::Top));
}

TEST_F(FigureWithNetwork, ForgetsWhatItWaitedForInAnotherOutfit)
{
    publish("/game/late/shirt.webp", shirtFile);
    wear("31:310002;33:330003;34:340003;");
    figure->onModelItemChange(DressType::Top, 330003, true, true);
    // This outfit replaces two requests that wait for the shirt. When the waiting ends, neither
    // may bring the shirt back.
    wear("31:310004;32:320005;");
    ASSERT_TRUE(player.waitUntil([&] { return !covered; }));
    EXPECT_EQ(worn(), "31:310004;32:320005;");
}

TEST_F(FigureWithNetwork, ShowsItselfInAnAvatarWhenItsPicturesHaveCome)
{
    const ClothesSet outfit(looks + "31:310002;33:330003;34:340003;");
    figure->loadClothesSetInAvatar(outfit);
    EXPECT_FALSE(covered) << "there may be many";
    EXPECT_EQ(worn(), "31:310001;32:320000;51:510001;");
    // Nothing is published yet, so the first attempt has time to fail before the second one is
    // made.
    player.wait(1);
    publish("/game/late/shirt.webp", shirtFile);
    figure->loadClothesSetInAvatar(outfit);
    EXPECT_TRUE(player.waitUntil([&] { return figure->isItemOnModel(DressType::Top); }));
    EXPECT_FALSE(figure->isItemOnModel(DressType::Bottom)) << "no avatar shows that";
}

TEST_F(FigureWithNetwork, LearnsWhereThePicturesLie)
{
    auto* textures = gxlib::GXRemoteTextureManager::getInstance();
    const std::string before = textures->getPackageUrl();
    const struct {
        const char* manifest;
        int result;
        std::string url;
    } cases[] = {
        {nullptr, gxlib::GXRemoteTextureManager::NotFetched, before},
        {"<html>", gxlib::GXRemoteTextureManager::NotReadable, before},
        {R"({"version": "7", "packageUrl": "http://pictures.test/7"})", gxlib::GXRemoteTextureManager::Known,
         "http://pictures.test/7/"},
        {R"({"version": "8"})", gxlib::GXRemoteTextureManager::Known, ""}, // the game goes on with placeholders
    };
    for (const auto& [manifest, expected, url] : cases) {
        if (manifest) {
            const std::lock_guard lock(mutex);
            pictures["/version/version.manifest"] = manifest;
        }
        // No expected result is -1, so this value can mean that the callback has not run yet.
        int result = -1;
        textures->updateVersion(network.address() + "/version/", [&](int code) { result = code; });
        EXPECT_TRUE(player.waitUntil([&] { return result != -1; }));
        EXPECT_EQ(result, expected) << (manifest ? manifest : "no file");
        EXPECT_EQ(textures->getPackageUrl(), url);
    }
}
