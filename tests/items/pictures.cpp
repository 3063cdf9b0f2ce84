/*
 * Tests the picture cache of CustomTextureManager with tiny pictures saved in a folder of their
 * own, where a row of letters describes the pixels. A missing picture is asked for through a
 * callback and shown as the default one until it arrives. Pictures that nobody shows are dropped
 * on demand, and icon frames come from a plist whose texture is handed over separately.
 */
#include "Classes/game/util/items/CustomTextureManager.h"
#include "engine/data/Files.h"
#include "engine/nodes/Sprite.h"
#include "tests/support/Canvas.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class Pictures : public testing::Test {
protected:
    Pictures() : folder(Files::get().writablePath() + "upgrade/")
    {
        Files::get().createFolder(folder + "icons");
        Files::get().addSearchPath(folder, true);
        save("default.png", "k");
    }
    // Runs before the members are destroyed, so the cache goes while player still exists.
    ~Pictures() override { CustomTextureManager::destroyInstance(); }

    void save(const std::string& name, const std::string& rows) { Canvas::image(rows)->save(folder + name); }
    static CustomTextureManager& cache() { return *CustomTextureManager::getInstance(); }

    // Declared before folder and therefore made first, so it is there when Files is asked for the
    // path.
    Player player;
    const std::string folder;
};

} // namespace

TEST_F(Pictures, ThatArriveLaterShowUpInTheirPlace)
{
    EXPECT_FALSE(cache().addImage("icons/hat.png")) << "nobody can be asked";
    std::vector<std::string> asked;
    cache().setRemoteUpdateCall([&](const std::string& path) { asked.push_back(path); }, folder, "default.png", true);
    Texture* texture = cache().addImage("icons/hat.png");
    ASSERT_TRUE(texture);
    // The default picture is kept under the name that was asked for, so a second request gives the
    // same texture. Each lets the cache ask more than once.
    EXPECT_EQ(cache().addImage("icons/hat.png"), texture);
    EXPECT_THAT(asked, testing::Each("icons/hat.webp"));
    auto* hat = create<Sprite>(texture);
    hat->setAnchor(0, 0);
    EXPECT_EQ(Canvas(2, 1).draw(hat).rows(), "k.");

    EXPECT_FALSE(cache().reloadTextureNoadd("icons/hat.webp")) << "it isn't there yet";
    save("hat.png", "rg");
    Files::get().rename(folder + "hat.png", folder + "icons/hat.webp"); // the content tells what it is
    // Loads the new content into the texture given out before. The sprite isn't touched, yet it
    // shows two pixels afterwards instead of one.
    EXPECT_TRUE(cache().reloadTextureNoadd("icons/hat.webp"));
    EXPECT_EQ(Canvas(2, 1).draw(hat).rows(), "rg");
    EXPECT_FALSE(cache().reloadTextureNoadd("default.png")) << "nobody had asked for it";
}

TEST_F(Pictures, StayAsLongAsSomebodyShowsThem)
{
    save("hat.png", "r");
    save("bag.png", "g");
    Ref<Sprite> hat = create<Sprite>(cache().addImage("hat.png"));
    cache().addImage("bag.png");
    player.step();
    cache().removeUnusedTextures();
    EXPECT_TRUE(cache().getTextureForKey("hat.png"));
    EXPECT_FALSE(cache().getTextureForKey("hat.png", true)) << "it is known by its full path";
    EXPECT_FALSE(cache().getTextureForKey("bag.png"));
    // The sprite was what kept this texture in use, so the next clean-up drops it.
    hat = nullptr;
    cache().removeUnusedTextures();
    EXPECT_FALSE(cache().getTextureForKey("hat.png"));
}

TEST_F(Pictures, OfIconsComeInSheets)
{
    const auto sheet = [&](const char* format, const char* frames) {
        Files::get().writeText(
            std::string(R"(<?xml version="1.0"?><plist version="1.0"><dict><key>frames</key><dict>)") + frames +
                "</dict><key>metadata</key><dict><key>format</key><integer>" + format +
                "</integer></dict></dict></plist>",
            folder + "icons.plist");
    };
    // The frame is the right one of two pixels, at x 1, and cap is a second name for it.
    sheet("3",
          "<key>hat</key><dict><key>spriteSize</key><string>{1,1}</string><key>spriteOffset</key><string>{0,0}"
          "</string><key>spriteSourceSize</key><string>{1,1}</string><key>textureRect</key><string>{{1,0},{1,1}}"
          "</string><key>textureRotated</key><false/><key>aliases</key><array><string>cap</string></array></dict>");
    // A load without its texture must leave nothing behind that blocks the next one, since the
    // same call works further down.
    cache().addIconSpriteFramesWithFile("icons.plist");
    EXPECT_FALSE(cache().getIconSpriteFrameByName("hat")) << "its picture hasn't been handed over";

    save("icons.png", "rg");
    Texture* first = Canvas::picture("rg");
    cache().addManualTextures(folder + "icons.png", first);
    // The first texture handed over for a path stays, and this one is ignored.
    cache().addManualTextures(folder + "icons.png", Canvas::picture("bb"));
    EXPECT_EQ(cache().getManualTextureForKey("icons.png"), first);
    cache().addIconSpriteFramesWithFile("icons.plist");
    SpriteFrame* cap = cache().getIconSpriteFrameByName("cap");
    ASSERT_TRUE(cap);
    EXPECT_EQ(cap, cache().getIconSpriteFrameByName("hat"));
    EXPECT_EQ(cap->rect().x, 1);
    // Loading the sheet again keeps the frame objects, so pointers to them stay good.
    cache().addIconSpriteFramesWithFile("icons.plist");
    EXPECT_EQ(cap, cache().getIconSpriteFrameByName("hat"));
    cache().removeIconSpriteFrames();
    EXPECT_FALSE(cache().getIconSpriteFrameByName("cap"));
}
