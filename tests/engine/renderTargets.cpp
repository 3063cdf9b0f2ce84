/*
 * Draws nodes into off-screen textures and compares the result pixel by pixel, or with colors read
 * from the stage. A target collects nodes between begin and end; afterwards it is drawn like a
 * node itself, or its texture is given to a sprite. The last test switches the graphics context
 * off, and the same calls have to go through without it.
 */
#include "engine/core/Director.h"
#include "engine/graphics/Renderer.h"
#include "engine/nodes/Clipping.h"
#include "engine/text/Label.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class RenderTargets : public testing::Test {
protected:
    static Sprite* picture(const std::string& rows)
    {
        Sprite* sprite = create<Sprite>(Canvas::picture(rows));
        sprite->setAnchor(0, 0);
        return sprite;
    }

    Player player;
};

} // namespace

TEST_F(RenderTargets, HoldTheStateOfTheMoment)
{
    const auto target = Ref<RenderTarget>(create<RenderTarget>(2, 2));
    Ref<Sprite> sprite = picture("rg\nbw");
    player.scene()->addChild(sprite);
    player.scene()->setPosition(100, 100); // only the node's own transform counts
    player.step();
    target->begin();
    target->drawNode(sprite);
    target->end();
    // Hiding and dropping the sprite after end must not matter: the target has to hold pixels, not
    // a node to be drawn later.
    sprite->setVisible(false);
    sprite->removeFromParent();
    sprite = nullptr;

    // The texture is upside down and outlives the target, which itself shows it upright.
    const Ref<Texture> texture = target->texture();
    target->setAnchor(0, 0);
    EXPECT_EQ(Canvas(2, 2).draw(target).rows(), "rg\nbw");
    const Ref<Sprite> copy = create<Sprite>(texture.get());
    copy->setAnchor(0, 0);
    EXPECT_EQ(Canvas(2, 2).draw(copy).rows(), "bw\nrg");
}

TEST_F(RenderTargets, LeaveNodesInTheirPlaceOnStage)
{
    Sprite* sprite = picture("r");
    Node* parent = create<Node>();
    parent->setPosition(50, 50);
    parent->addChild(sprite);
    player.scene()->addChild(parent);
    // One pixel scaled by 20 covers 50 to 70 on both axes, so (55, 55) lies inside. Had the canvas
    // moved the sprite to the origin, (5, 5) would be red.
    sprite->setScale(20);
    EXPECT_EQ(player.colorAt({55, 55}), (Color4{255, 0, 0}));
    Canvas(2, 2).draw(sprite);
    EXPECT_EQ(player.colorAt({55, 55}), (Color4{255, 0, 0}));
    EXPECT_EQ(player.colorAt({5, 5}), (Color4{0, 0, 0}));
}

TEST_F(RenderTargets, CanGetHoles)
{
    const auto mask = Ref<RenderTarget>(create<RenderTarget>(3, 1));
    Sprite* hole = picture(".w.");
    // The mask starts as opaque black; with this blending the white pixel takes away what lies
    // below it, so the middle ends up empty.
    hole->setBlendFunc({0, 771});
    mask->begin({0, 0, 0, 255});
    mask->drawNode(hole);
    mask->end();
    mask->setAnchor(0, 0);
    EXPECT_EQ(Canvas(3, 1).draw(mask).rows(), "k.k");
}

TEST_F(RenderTargets, FollowScreensOfOtherShapes)
{
    Player tablet({900, 1200});
    auto* layer = create<ColorLayer>(Color4{0, 255, 0}, Size{10, 10});
    const Size window = tablet.scene()->contentSize();
    EXPECT_EQ(window.height, 1363);
    layer->setPosition(window.width - 10, window.height - 10);
    tablet.scene()->addChild(layer);
    EXPECT_EQ(tablet.colorAt({window.width - 5, window.height - 5}), (Color4{0, 255, 0}));
    EXPECT_EQ(tablet.colorAt({window.width - 15, window.height - 5}), (Color4{0, 0, 0}));
}

TEST_F(RenderTargets, AndAllOtherNodesWorkWithoutGraphics)
{
    // The renderer is shared with other tests, so the context has to come back at the end. The
    // EXPECT checks in between go on after a failure and still reach that line.
    Renderer::get().setContext(false);
    auto* clipping = create<ClippingNode>(picture("r"));
    clipping->addChild(create<Label>("Hello", std::string(), 20.f));
    player.scene()->addChild(clipping);
    auto* target = create<RenderTarget>(20, 10);
    target->begin();
    target->drawNode(clipping);
    target->end();
    EXPECT_EQ(target->readBack(), nullptr);
    EXPECT_EQ(target->texture()->size(), (Size{20, 10}));
    EXPECT_EQ(target->texture()->name(), 0u);
    player.scene()->addChild(target);
    player.setDrawing(true);
    player.step(3);
    Renderer::get().setContext(true);
}
