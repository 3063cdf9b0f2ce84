/*
 * Draws small pictures made of letters onto a canvas and compares the rows, so that each letter
 * stands for one pixel. The same way is used for plain sprites, parts of sheets, stretched
 * pictures and progress displays; sizes, opacity and draw calls are asked for directly. Rows are
 * listed from the top, while positions count from the lower left corner. A "." is a pixel on which
 * nothing was drawn.
 */
#include "engine/animation/Action.h"
#include "engine/graphics/Shader.h"
#include "engine/nodes/ProgressNode.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Sprites : public testing::Test {
protected:
    // With the anchor in the corner, whole positions put the picture's pixels exactly onto those
    // of the canvas.
    static Sprite* at(Sprite* sprite, Vec2 corner)
    {
        sprite->setAnchor(0, 0);
        sprite->setPosition(corner);
        return sprite;
    }
    // Takes a new canvas for each call, so nothing of an earlier drawing shows through.
    static std::string drawn(Node* node, int width, int height) { return Canvas(width, height).draw(node).rows(); }

    Player player;
};

} // namespace

TEST_F(Sprites, ShowTheirPictureFlippedAndTurned)
{
    Sprite* sprite = at(create<Sprite>(Canvas::picture("rg\nbw")), {1, 0});
    EXPECT_EQ(drawn(sprite, 3, 2), ".rg\n.bw");
    sprite->setFlippedX(true);
    EXPECT_EQ(drawn(sprite, 3, 2), ".gr\n.wb");
    sprite->setFlippedY(true);
    EXPECT_EQ(drawn(sprite, 3, 2), ".wb\n.gr");
    sprite->setFlippedX(false);
    sprite->setFlippedY(false);
    sprite->setAnchor(0.5f, 0.5f);
    // The sprite now turns around its middle, at (1, 1), and so covers the two left columns.
    sprite->setPosition(1, 1);
    sprite->setRotation(90); // clockwise
    EXPECT_EQ(drawn(sprite, 3, 2), "br.\nwg.");
}

TEST_F(Sprites, ShowPartsOfASheet)
{
    Texture* sheet = Canvas::picture("rrk\n"
                                     "gbw\n"
                                     "kkk");
    // Rectangles in a sheet count from the top: y 1 is the second row.
    EXPECT_EQ(drawn(at(create<Sprite>(sheet, Rect(0, 1, 2, 1)), {}), 2, 1), "gb");

    // Trimmed: one pixel of a 3 x 2 picture, one to the right of its middle.
    auto* trimmed = create<SpriteFrame>(sheet, Rect(2, 1, 1, 1), false, Vec2{1, 0.5f}, Size{3, 2});
    Sprite* sprite = at(create<Sprite>(trimmed), {});
    EXPECT_EQ(sprite->contentSize(), (Size{3, 2}));
    EXPECT_EQ(drawn(sprite, 3, 2), "..w\n...");
    // The offset is mirrored together with the picture, so the pixel moves from the last column to
    // the first.
    sprite->setFlippedX(true);
    EXPECT_EQ(drawn(sprite, 3, 2), "w..\n...");

    // Packed turned clockwise by a quarter: upright it is 1 wide and 2 high.
    auto* turned = create<SpriteFrame>(sheet, Rect(0, 1, 1, 2), true, Vec2{}, Size{1, 2});
    // The rectangle has the upright size, 1 x 2, but covers two pixels side by side in the sheet,
    // "gb". Turned back, the right one comes to the top.
    EXPECT_EQ(drawn(at(create<Sprite>(turned), {}), 1, 2), "b\ng");

    // What lies outside of the texture shows nothing, but takes room.
    Sprite* outside = at(create<Sprite>(sheet, Rect(1, -1, 4, 3)), {});
    EXPECT_EQ(outside->contentSize(), (Size{4, 3}));
    // Of columns 1 to 4 and rows -1 to 1, the sheet has just columns 1 and 2 and rows 0 and 1,
    // which end up at the lower left.
    EXPECT_EQ(drawn(outside, 4, 3), "....\nrk..\nbw..");
}

TEST_F(Sprites, TakeANewPictureAndKeepTheRest)
{
    Sprite* sprite = at(create<Sprite>(Canvas::picture("r")), {1, 1});
    sprite->setShader(create<ShaderState>(ShaderProgram::gray()));
    sprite->setBlendFunc(AdditiveBlend);
    sprite->setTag(7);
    // A second init on a sprite in use replaces the picture and the size; place, tag, blending and
    // shader stay.
    EXPECT_TRUE(sprite->init(Canvas::picture("gg\nbb")));
    EXPECT_EQ(sprite->contentSize(), (Size{2, 2}));
    EXPECT_EQ(sprite->position(), (Vec2{1, 1}));
    EXPECT_EQ(sprite->tag(), 7);
    EXPECT_EQ(sprite->blendFunc(), AdditiveBlend);
    EXPECT_EQ(sprite->shader()->program(), ShaderProgram::gray());

    const Texture* before = sprite->texture();
    EXPECT_FALSE(sprite->init(""));
    EXPECT_FALSE(sprite->init("no/such/picture.png"));
    // An init that fails leaves the former picture in place, whereas create gives no sprite at
    // all.
    EXPECT_EQ(sprite->texture(), before);
    EXPECT_EQ(create<Sprite>("no/such/picture.png"), nullptr);
}

TEST_F(Sprites, FadeAndTint)
{
    Sprite* sprite = at(create<Sprite>(Canvas::picture("w")), {});
    sprite->setOpacity(128);
    sprite->setColor({255, 0, 0});
    // Colors are multiplied by alpha: red at an opacity of 128 becomes 128, not 255.
    EXPECT_EQ(Canvas(1, 1).draw(sprite).at(0, 0), (Color4{128, 0, 0, 128}));
    sprite->setOpacity(255);
    sprite->setShader(create<ShaderState>(ShaderProgram::gray()));
    // The tint comes before the shader, so white tinted red turns into the gray of red.
    EXPECT_EQ(Canvas(1, 1).draw(sprite).at(0, 0), (Color4{76, 76, 76, 255}));

    // Whoever joins a faded group fades with it, and so does what a node is made of.
    Node* group = create<Node>();
    group->setCascadesOpacity(true);
    group->innerNode()->addChild(create<Sprite>(Canvas::picture("w")));
    group->setOpacity(128);
    // The sprite joins after the opacity was set and the inner sprite was there before; both have
    // to end up at 128.
    group->addChild(sprite);
    EXPECT_EQ(sprite->displayedOpacity(), 128);
    EXPECT_EQ(group->innerNode()->children().front()->displayedOpacity(), 128);
}

TEST_F(Sprites, FollowATextureThatIsMadeAnew)
{
    const Ref<Texture> texture = Canvas::picture("rg\ngr");
    Sprite* whole = at(create<Sprite>(texture), {});
    Sprite* part = at(create<Sprite>(texture, Rect(1, 0, 1, 1)), {});
    auto* slice = create<NineSlice>(whole, Rect(0, 0, 2, 2), Rect());
    texture->remake(Canvas::image("bbb\nwww\nkkk"));
    // The sprite and the slice that covered the whole texture grow with it from 2 to 3. The one
    // cut from a part keeps its rectangle and shows what is there now.
    EXPECT_EQ(whole->contentSize(), (Size{3, 3}));
    EXPECT_EQ(part->contentSize(), (Size{1, 1}));
    EXPECT_EQ(slice->naturalSize(), (Size{3, 3}));
    EXPECT_EQ(drawn(whole, 3, 3), "bbb\nwww\nkkk");
    EXPECT_EQ(drawn(part, 1, 1), "b");
}

TEST_F(Sprites, StretchTheirMiddleOnly)
{
    const auto slice = Ref<NineSlice>::adopt(new NineSlice);
    const Ref<Sprite> picture = create<Sprite>(Canvas::picture("rrr\n"
                                                               "gbg\n"
                                                               "www"));
    slice->init(picture, Rect(0, 0, 3, 3), Rect(1, 1, 1, 1));
    slice->setAnchor(0, 0);
    slice->setContentSize({5, 3});
    const std::string rows = drawn(slice, 5, 3);
    // In the middle row, at 6 to 10 of the string, just the two ends are compared; the stretched
    // pixels at 7 to 9 are left out.
    EXPECT_EQ(rows.substr(0, 7), "rrrrr\ng");
    EXPECT_EQ(rows.substr(10), "g\nwwwww");
    slice->setFlippedY(true);
    EXPECT_EQ(drawn(slice, 5, 3).substr(0, 7), "wwwww\ng");
    slice->setFlippedY(false);
    slice->setContentSize({2, 2}); // no room for the middle
    EXPECT_EQ(drawn(slice, 2, 2), "rr\nww");
    slice->setContentSize({9, 3});
    slice->setSliced(false);
    // Index 11 is the second pixel of the middle row. Unsliced, each column is three pixels wide,
    // so the first one, a "g", still covers it; sliced, the side would be one pixel wide.
    EXPECT_EQ(drawn(slice, 9, 3)[11], 'g') << "the sides grow, too";

    // Caps that are larger than the node share its room.
    slice->init(create<Sprite>(Canvas::picture("rrbgg")), Rect(0, 0, 5, 1), Rect(2, 0, 1, 1));
    slice->setSliced(true);
    slice->setContentSize({2, 1});
    // The caps are 2 wide each and the node has room for 2 in all, so each gets one pixel and the
    // middle none.
    EXPECT_EQ(drawn(slice, 2, 1), "rg");

    // Packed turned, as in a sheet.
    SpriteFrameCache::get().add(create<SpriteFrame>(Canvas::picture("gr"), Rect(0, 0, 1, 2), true, Vec2{}, Size{1, 2}),
                                "turned");
    slice->initWithFrameName("turned");
    EXPECT_EQ(drawn(slice, 1, 2), "r\ng");
    // The cache is shared and would keep the frame for later tests.
    SpriteFrameCache::get().remove("turned");

    // Unlike a sprite, a slice without its picture is still valid: it has no natural size and
    // draws nothing.
    EXPECT_TRUE(slice->init("no/such/picture.png"));
    EXPECT_EQ(slice->naturalSize(), Size());
    EXPECT_EQ(drawn(slice, 2, 1), "..");
}

TEST_F(Sprites, ShowProgress)
{
    Sprite* picture = create<Sprite>(Canvas::picture("rrrr\nrrrr\nrrrr\nrrrr"));
    // The progress node uses the picture alone: neither its being hidden nor its far-off position
    // may show in the result.
    picture->setVisible(false);
    picture->setPosition(500, 500);
    auto* progress = create<ProgressNode>(picture);
    progress->setAnchor(0, 0);
    progress->setKind(ProgressNode::Kind::Bar);
    const auto bar = [&](Vec2 midpoint, Vec2 rate, float percentage) {
        progress->setMidpoint(midpoint);
        progress->setChangeRate(rate);
        progress->setPercentage(percentage);
        return drawn(progress, 4, 4);
    };
    // The rate picks the axis and the midpoint the side to grow from: a quarter of 4 columns is
    // one, on the left.
    EXPECT_EQ(bar({0, 1}, {1, 0}, 25), "r...\nr...\nr...\nr...");
    EXPECT_EQ(bar({0.5f, 0}, {0, 1}, 50), "....\n....\nrrrr\nrrrr");
    EXPECT_EQ(bar({0, 1}, {1, 0}, -5), "....\n....\n....\n....");
    EXPECT_EQ(bar({0, 1}, {1, 0}, 130), "rrrr\nrrrr\nrrrr\nrrrr");
    // Zero by zero gives a value that is not a number, which passes no comparison; it has to count
    // as nothing, like a negative percentage.
    EXPECT_EQ(bar({0, 1}, {1, 0}, 0.f / 0.f), "....\n....\n....\n....");

    progress->setKind(ProgressNode::Kind::Radial);
    // The picture opens clockwise from the top: 25 is the upper right quarter, and 75 leaves out
    // the upper left one.
    EXPECT_EQ(bar({0.5f, 0.5f}, {1, 1}, 25), "..rr\n..rr\n....\n....");
    EXPECT_EQ(bar({0.5f, 0.5f}, {1, 1}, 75), "..rr\n..rr\nrrrr\nrrrr");
}

TEST_F(Sprites, OfOneTextureAreOneDrawCall)
{
    Texture* texture = Canvas::picture("r");
    for (int i = 0; i < 50; ++i) player.scene()->addChild(create<Sprite>(texture));
    player.setDrawing(true);
    player.step();
    EXPECT_EQ(Renderer::get().drawCalls(), 1);
    // Uniforms of its own take a sprite out of the row.
    static_cast<Node*>(player.scene()->children()[25])->setShader(create<ShaderState>(ShaderProgram::standard()));
    player.step();
    // The sprite has to be from the middle of the row: 25 before it, itself, and 24 after it make
    // three calls. At either end there would be two.
    EXPECT_EQ(Renderer::get().drawCalls(), 3);
}
