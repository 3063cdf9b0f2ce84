/*
 * Checks two kinds of helpers: text layers whose size follows from their label, and a piece of a
 * picture that becomes a texture by itself. Expected text sizes are measured with a Label at run
 * time, so they hold for whatever font is found.
 */
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/TextureClipHelper.h"
#include "engine/graphics/Texture.h"
#include "engine/text/Label.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

TEST(TextsOnPictures, GrowWithTheirText)
{
    Player player;
    const std::string picture = "no picture", font = "any name";
    const Size text = create<Label>("two", font, 20.f)->contentSize();
    const LabelScale9Layer* tip = TextHelper::generateTipTextLayer("two<br>two", font, 20, {}, picture);
    EXPECT_EQ(tip->label()->text(), "two\ntwo");
    // Both rows are equally wide, so the width is that of one row plus 120, and the height that of
    // two rows plus 40.
    EXPECT_EQ(tip->contentSize(), (Size{text.width + 120, 2 * text.height + 40}));
    const ColorLayer* plain = TextHelper::generateTextWithColorBackground("two", font, 20, {}, {}, 10);
    EXPECT_EQ(plain->contentSize(), (Size{text.width + 10, text.height + 4}));
}

TEST(PartsOfPictures, AreTexturesOfTheirOwn)
{
    Player player;
    TextureCache::get().add(Canvas::image("rrgg\n"
                                          "rrgg\n"
                                          "bbww"),
                            "banner.png");
    Texture* part = TextureClipHelper::getTriangleTextureByFile("banner.png", {1, 0, 2, 2});
    ASSERT_TRUE(part);
    auto* sprite = create<Sprite>(part);
    sprite->setAnchor(0, 0);
    sprite->setFlippedY(true);
    // The piece is columns 1 and 2 of the two lower rows, so the rect's y counts from the bottom.
    // Its texture lies upside down, and only the flipped sprite shows it upright.
    EXPECT_EQ(Canvas(2, 2).draw(sprite).rows(), "rg\n"
                                                "bw");
    // Cutting a piece also drops the whole picture from the cache.
    EXPECT_FALSE(TextureCache::get().find("banner.png"));
    EXPECT_EQ(TextureClipHelper::getTriangleTextureByFile("no such.png", {0, 0, 2, 2}), nullptr);
}
