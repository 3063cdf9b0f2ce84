/*
 * Takes pictures through their whole life: saving, loading, caching, drawing, replacing and
 * cutting into frames. Test pictures are made from rows of letters, one letter for a pixel, and
 * drawn results are compared in the same way. The texture cache, the frame cache and the search
 * paths are shared by the whole program, so the fixture empties the texture cache before and after
 * each test, and tests that add search paths take them back.
 */
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/nodes/Sprite.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "tests/support/Canvas.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class Pictures : public testing::Test {
protected:
    Pictures()
    {
        Files::get().createFolder(folder);
        Log::clearRecent();
        TextureCache::get().removeAll();
    }
    ~Pictures() override
    {
        // The handler set by a test refers to that test's locals and must not be kept after it.
        TextureCache::get().setMissingPictures({});
        TextureCache::get().removeAll();
    }
    // The ending of the name decides the format that is written; the full path is returned, ready
    // for loading.
    std::string file(const std::string& name, const std::string& rows) const
    {
        EXPECT_TRUE(Canvas::image(rows)->save(folder + name));
        return folder + name;
    }

    Player player;
    std::string folder = Files::get().writablePath() + "pictures/";
    TextureCache& cache = TextureCache::get();
};

Color4 pixel(Image* image, int x, int y)
{
    const unsigned char* c = image->pixel(x, y);
    return {c[0], c[1], c[2], c[3]};
}

} // namespace

TEST_F(Pictures, AreSavedAndLoadedByContentNotByName)
{
    Image* image = Canvas::image("rg\n.w");
    // Colours in an image are already multiplied by their alpha, so none of them may be greater
    // than 128 here.
    std::ranges::copy(std::array{100, 50, 0, 128}, image->pixel(0, 1)); // premultiplied
    ASSERT_TRUE(image->save(folder + "a.png"));
    // The file is still a PNG. Loading has to go by its first bytes and not by the new ending.
    ASSERT_TRUE(Files::get().rename(folder + "a.png", folder + "a.jpg"));
    EXPECT_EQ(pixel(create<Image>(folder + "a.jpg"), 0, 1), (Color4{100, 50, 0, 128}));
    // Without premultiplying, the file's own colours come back: 100 * 255 / 128 is 199, and 50 *
    // 255 / 128 is 100.
    EXPECT_EQ(pixel(create<Image>(folder + "a.jpg", false), 0, 1), (Color4{199, 100, 0, 128}));
    EXPECT_EQ(pixel(create<Image>(folder + "a.jpg"), 1, 0), (Color4{0, 255, 0}));

    // JPEG changes colours a little, but a plain white area survives it exactly.
    ASSERT_TRUE(Canvas::image("ww\nww")->save(folder + "b.jpg"));
    EXPECT_EQ(pixel(create<Image>(folder + "b.jpg"), 1, 1), (Color4{255, 255, 255}));
    // Saved as opaque, the picture loses its alpha but keeps the multiplied colours.
    ASSERT_TRUE(image->save(folder + "c.png", true));
    EXPECT_EQ(pixel(create<Image>(folder + "c.png"), 0, 1), (Color4{100, 50, 0}));
    EXPECT_FALSE(image->save(folder + "d.txt"));
    EXPECT_FALSE(image->save(folder + "no/folder/e.png"));
}

TEST_F(Pictures, ThatAreMissingOrBrokenGiveNothingAndOneLine)
{
    Files::get().writeText("this is no picture", folder + "broken.png");
    for (const std::string name : {"broken.png", "missing.png"}) {
        // Cleared in each round, so that each failure is seen to write one line of its own.
        Log::clearRecent();
        EXPECT_EQ(cache.load(folder + name), nullptr);
        EXPECT_EQ(Log::recent().size(), 1u) << name;
    }
    // A failure isn't remembered, so the picture can be loaded once the file is there.
    EXPECT_EQ(cache.count(), 0);
}

TEST_F(Pictures, AreWholeWhenDrawnAtOnceAndClearWhenTheirPixelsAreBroken)
{
    const auto drawn = [](const std::string& path) {
        auto* sprite = create<Sprite>(path);
        if (!sprite) return std::string("nothing");
        sprite->setAnchor(0, 0);
        return Canvas(2, 1).draw(sprite).rows();
    };
    const std::string good = file("good.png", "rg");
    EXPECT_EQ(drawn(good), "rg");

    Bytes bytes = Files::get().read(good);
    // The last 20 bytes hold the closing chunk of 12 and the end of the pixel data, so the file is
    // visibly incomplete and gives no sprite.
    Files::get().writeBytes(bytes.data(), bytes.size() - 20, folder + "cut.png");
    EXPECT_EQ(drawn(folder + "cut.png"), "nothing");
    // Before the content come 8 bytes of signature, 25 of the header chunk and 8 of length and
    // type. After it come 4 of checksum and the closing chunk of 12.
    constexpr int beforeContent = 41, afterContent = 16;
    std::fill(bytes.begin() + beforeContent, bytes.end() - afterContent, 0);
    Files::get().writeBytes(bytes.data(), bytes.size(), folder + "hollow.png");
    // The frame of the file is intact, so a sprite of the right size is made; as its pixels can't
    // be unpacked, it shows nothing.
    EXPECT_EQ(drawn(folder + "hollow.png"), "..");
}

TEST_F(Pictures, ThatWouldHoldUpTheGameAreBroken)
{
    const struct {
        const char *what, *content; // in Base64
    } cases[] = {
        {"it is cut off", "iVBORw0KGgoAAAANSUhEUgAAAHgAAAB4CAYAAAA5ZDbSAAAABmJLR0Q="},
        {"a length beyond its end",
         "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJf////0lEQVR4nGNgAAIAAAUAAXpeqz8AAAAASUVORK5CYII="},
        {"20 000 x 20 000",
         "iVBORw0KGgoAAAANSUhEUgAATiAAAE4gCAYAAADjcEY5AAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg=="},
        {"of a format that no picture of the game has",
         "Qk06AAAAAAAAADYAAAAoAAAAAQAAAAEAAAABABgAAAAAAAQAAAATCwAAEwsAAAAAAAAAAAAA////AA=="},
    };
    for (const auto& [what, content] : cases) {
        const std::string text = ZvCryptUtils::base64Decode(content);
        EXPECT_FALSE(create<Image>(Bytes(text.begin(), text.end()))) << what;
    }
    Bytes png = Files::get().read(file("small.png", "r"));
    // An empty chunk of packed text: a length of 0, the type and a checksum, whose four bytes are
    // left at 0.
    constexpr std::array<unsigned char, 12> packedText{0, 0, 0, 0, 'z', 'T', 'X', 't'};
    // The signature takes 8 bytes and the header chunk 25; other chunks may follow only after
    // them.
    constexpr int afterHeader = 33;
    // The chunks add up: the first round leaves five in the file, which is accepted, the second
    // leaves ten, which is refused.
    for (const bool isFine : {true, false}) {
        for (int i = 0; i < 5; ++i) png.insert(png.begin() + afterHeader, packedText.begin(), packedText.end());
        EXPECT_EQ(create<Image>(png) != nullptr, isFine);
    }
    Bytes jpeg = Files::get().read(file("small.jpg", "r"));
    constexpr std::array<unsigned char, 2> frame{0xff, 0xc0}, side{0x13, 0x88}; // 5000
    // After the two bytes of the marker come two of length and one of precision, then the height
    // with its high byte first: 0x13 * 256 + 0x88 is 5000.
    const auto height = std::ranges::search(jpeg, frame).begin() + 5;
    // If the marker isn't found, the position lies past the end and must not be written to.
    ASSERT_LT(height, jpeg.end());
    EXPECT_TRUE(create<Image>(jpeg));
    // Works on a copy, because inserting into jpeg itself would make the position of the height
    // invalid.
    Bytes scans = jpeg;
    // A hundred more starts of a scan, each of which could cost a pass over the picture.
    for (int i = 0; i < 100; ++i) scans.insert(scans.end(), {0xff, 0xda});
    EXPECT_FALSE(create<Image>(scans));
    // Only the height is changed. A picture 5000 high is refused before its pixels matter.
    std::ranges::copy(side, height);
    EXPECT_FALSE(create<Image>(jpeg));
}

TEST_F(Pictures, AreCachedUntilNobodyUsesThem)
{
    const std::string path = file("a.png", "rg");
    Ref<Texture> texture = cache.load(path);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->size(), (Size{2, 1}));
    EXPECT_EQ(cache.load(path), texture);
    {
        const Ref<Sprite> sprite = create<Sprite>(path);
        // From here on only the sprite uses the texture, and that has to be enough to keep it in
        // the cache.
        texture = nullptr;
        player.step(); // the release pool lets go
        cache.removeUnused();
        EXPECT_EQ(cache.count(), 1);
    }
    // The sprite has gone with its block; after the release pool has let go too, nothing uses the
    // texture.
    player.step();
    cache.removeUnused();
    EXPECT_EQ(cache.count(), 0);

    cache.add(Canvas::image("b"), "made by hand");
    EXPECT_TRUE(cache.find("made by hand"));
    cache.remove("made by hand");
    EXPECT_FALSE(cache.find("made by hand"));

    // Pictures that keep their colours are others.
    const Ref<Texture> premultiplied = cache.load(path);
    // The setting is part of what a picture is cached under, so both kinds live side by side, and
    // switching back finds the first one again.
    cache.setPremultiplies(false);
    EXPECT_NE(cache.load(path), premultiplied);
    cache.setPremultiplies(true);
    EXPECT_EQ(cache.load(path), premultiplied);
}

TEST_F(Pictures, LoadedBesideTheGameAlwaysAnswerOnce)
{
    Files::get().writeText("this is no picture", folder + "broken.png");
    std::vector<std::string> answers;
    const auto load = [&](const std::string& path) {
        // The path is copied, as the answer comes after load has returned; the list of answers
        // outlives the loading and is shared.
        cache.loadAsync(path, [&, path](Texture* texture) {
            answers.push_back(path.substr(folder.size()) + (texture ? " came" : " failed"));
        });
    };
    const std::string good = file("good.png", "rg");
    load(good);
    load(good);
    load(folder + "broken.png");
    load(folder + "missing.png");
    // Emptying the cache while pictures are on their way must not swallow an answer.
    cache.removeAll();
    player.step(2);
    EXPECT_THAT(answers, testing::UnorderedElementsAre("good.png came", "good.png came", "broken.png failed",
                                                       "missing.png failed"));
    // This puts the picture into the cache, so the next request is answered without waiting for a
    // frame.
    EXPECT_TRUE(cache.load(good));
    load(good); // at once
    EXPECT_EQ(answers.size(), 5u);
}

TEST_F(Pictures, ThatAreMissingAreAskedForAndArriveInPlace)
{
    std::vector<std::string> asked;
    cache.setMissingPictures(
        {[&](const std::string& path) { asked.push_back(path); }, folder, file("placeholder.png", "k"), true});
    const Ref<Texture> texture = cache.load("dress/1.png");
    ASSERT_TRUE(texture);
    // The cache asks for the picture as WebP, although the game names it as PNG.
    EXPECT_THAT(asked, testing::ElementsAre("dress/1.webp"));
    // While the picture is missing, the same placeholder texture is handed out again.
    EXPECT_EQ(cache.load("dress/1.png"), texture);

    Files::get().addSearchPath(folder);
    // Nobody has loaded this picture, so there is nothing to put in place.
    EXPECT_FALSE(cache.reload("dress/2.webp"));
    Files::get().createFolder(folder + "dress");
    const Ref<Sprite> sprite = create<Sprite>(texture.get());
    // A PNG under the name that was asked for, which works because loading goes by content.
    Files::get().rename(file("arrived.png", "rg\ngr"), folder + "dress/1.webp");
    EXPECT_TRUE(cache.reload("dress/1.webp"));
    // The placeholder was 1 x 1. The sprite takes the new size by itself, since the texture stays
    // the same object and only its content changes.
    EXPECT_EQ(sprite->contentSize(), (Size{2, 2}));
    EXPECT_EQ(cache.load("dress/1.png"), texture);
    Files::get().setSearchPaths({});
}

TEST_F(Pictures, OfANewerFolderTakeThePlaceOfOlderOnes)
{
    Files& files = Files::get();
    const std::string older = file("hat.png", "r");
    files.addSearchPath(folder);
    EXPECT_EQ(files.fullPath("hat.png"), older);
    files.createFolder(folder + "newer");
    const std::string newer = file("newer/hat.png", "g");
    // The flag puts the folder before the others, so its hat.png hides the older one.
    files.addSearchPath(folder + "newer/", true);
    EXPECT_EQ(files.fullPath("hat.png"), newer);
    files.setSearchPaths({});
}

TEST_F(Pictures, ComeInSheetsOfAllFormats)
{
    // The lists below don't name a picture; it is found beside them under the same name.
    file("sheet.png", "rg\nbw");
    const auto sheet = [](const std::string& format, const std::string& frame) {
        return "<plist version=\"1.0\"><dict><key>metadata</key><dict><key>format</key><integer>" + format +
               "</integer></dict><key>frames</key><dict><key>icon" + format + "</key><dict>" + frame +
               "</dict></dict></dict></plist>";
    };
    // A value that begins with a tag is used as it stands, others are wrapped as a string. The
    // value must not be empty.
    const auto pair = [](const std::string& key, const std::string& value) {
        return "<key>" + key + "</key>" + (value.front() == '<' ? value : "<string>" + value + "</string>");
    };
    // Three ways to describe the same frame, the right column of the sheet. In format 0 a negative
    // original width counts as positive; in format 3 spriteSize overrules the 9 x 9 of
    // textureRect.
    const std::string sheets[] = {
        sheet("0", pair("x", "<integer>1</integer>") + pair("y", "<integer>0</integer>") +
                       pair("width", "<integer>1</integer>") + pair("height", "<integer>2</integer>") +
                       pair("offsetX", "<real>0</real>") + pair("offsetY", "<real>0</real>") +
                       pair("originalWidth", "<integer>-1</integer>") + pair("originalHeight", "<integer>2</integer>")),
        sheet("2", pair("frame", "{{1,0},{1,2}}") + pair("offset", "{0,0}") + pair("sourceSize", "{1,2}") +
                       pair("rotated", "<false/>")),
        sheet("3", pair("textureRect", "{{1,0},{9,9}}") + pair("spriteSize", "{1,2}") + pair("spriteOffset", "{0,0}") +
                       pair("spriteSourceSize", "{1,2}") + pair("textureRotated", "<false/>") +
                       pair("aliases", "<array><string>other name</string></array>"))};
    SpriteFrameCache& frames = SpriteFrameCache::get();
    for (const std::string& text : sheets) {
        // Each list overwrites the last under the same name, so addFile has to read it again, and
        // frames added earlier have to stay.
        Files::get().writeText(text, folder + "sheet.plist");
        EXPECT_TRUE(frames.addFile(folder + "sheet.plist"));
    }
    for (const char* name : {"icon0", "icon2", "icon3", "other name"}) {
        // "other name" is an alias from the third list and has to lead to the same frame as icon3.
        const SpriteFrame* frame = frames.find(name);
        ASSERT_TRUE(frame) << name;
        EXPECT_EQ(frame->rect(), Rect(1, 0, 1, 2)) << name;
        EXPECT_EQ(frame->originalSize(), (Size{1, 2})) << name;
    }
    EXPECT_FALSE(frames.addFile(folder + "missing.plist"));
    // Nobody holds the frames once the release pool has let go, so they can be removed.
    player.step();
    frames.removeUnused();
    EXPECT_EQ(frames.find("icon0"), nullptr);
}
