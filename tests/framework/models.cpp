/*
 * Checks how a 3D sprite is touched, animated and drawn, with a small model kept as JSON text. The
 * fixture writes that text to a file, builds the sprite from it and adds it to the scene, so each
 * test starts with a new sprite at (384, 600). A touch is a press and a lift on the stage, and it
 * counts as a hit if the listener noted something.
 */
#include "engine/data/Files.h"
#include "framework/nodes/DrawNode3D.h"
#include "framework/nodes/QzSprite3D.h"
#include "tests/framework/Stage.h"
#include "tests/support/Canvas.h"

using testing::ElementsAre;

namespace {

// A board of 200 x 100 before a small one, which swings to the right and back.
constexpr char Chest[] = R"({
    "parts": [{"name": "board", "points": [-100, -50, 0, 0, 1,  100, -50, 0, 1, 1,  100, 50, 0, 1, 0,  -100, 50, 0, 0, 0],
               "triangles": [0, 1, 2, 0, 2, 3]},
              {"name": "lid", "points": [-20, -20, -60, 0, 1,  20, -20, -60, 1, 1,  20, 20, -60, 1, 0], "triangles": [0, 1, 2]},
              {"name": "broken", "points": [0, 0, 0, 0, 0], "triangles": [0, 1, 2]}],
    "animations": [{"name": "swing", "duration": 2, "parts": [{"name": "lid",
        "keys": [{"time": 0}, {"time": 1, "x": 300}, {"time": 2}]}]}]
})";

class Models : public Stage {
protected:
    Models()
    {
        Files::get().writeText(Chest, file);
        TextureCache::get().add(Canvas::image("gg\ngg"), "green.png");
        sprite = QzSprite3D::create(file);
        sprite->setPosition(384, 600);
        player.scene()->addChild(sprite);
        listen(sprite);
    }
    bool isHit(Vec2 fromMiddle)
    {
        // The clock moves on so that successive touches have different times. taken() must not
        // return old notes again, or a miss after a hit would pass for a hit.
        Clock::advance(1);
        const Vec2 point = sprite->position() + fromMiddle;
        press(point);
        lift(point);
        return !taken().empty();
    }

    std::string file = Files::get().writablePath() + "chest.json";
    QzSprite3D* sprite;
};

TEST_F(Models, AreTouchedWhereTheyAreSeen)
{
    EXPECT_EQ(sprite->model()->parts().size(), 2u) << "a part with triangles that have no corners is left out";
    EXPECT_EQ(sprite->contentSize(), (Size{200, 100}));
    EXPECT_TRUE(isHit({90, 40}));
    EXPECT_FALSE(isHit({110, 0}));
    // A quarter turn about z swaps the half sizes 100 and 50, so (90, 40) falls outside and (40,
    // 90) inside.
    sprite->setTurn({0, 0, 90});
    EXPECT_FALSE(isHit({90, 40}));
    EXPECT_TRUE(isHit({40, 90}));
    // Turned about y, the board has no width, and the lid, 60 away in depth, comes to lie about 60
    // from the middle, still short of 90.
    sprite->setTurn({0, 90, 0});
    EXPECT_FALSE(isHit({90, 0})) << "it shows its edge";
    sprite->setTurn({});
    sprite->setPartVisible("board", false);
    EXPECT_FALSE(isHit({90, 40}));
    sprite->setCustomizeTouchAABB({{-300, -300, 0}, {300, 300, 0}});
    EXPECT_TRUE(isHit({250, 250}));
    sprite->cancelCustomizeTouchAABB();
    EXPECT_FALSE(isHit({250, 250}));
}

TEST_F(Models, PlayTheirAnimations)
{
    EXPECT_FALSE(sprite->playAnimation("", "none", 0, 1, 1, true));
    EXPECT_FALSE(QzSprite3D::create("no such.json"));
    sprite->playAnimation(0, 2, 1, true);
    player.wait(1);
    // The box leaves out the sprite's own position. At time 1 the lid's right edge is at 20 + 300
    // = 320, and 12 allows for 0.04 seconds of frame steps at 300 a second.
    EXPECT_NEAR(sprite->getTouchAABB().high.x, 320, 12);
    player.wait(1.1);
    // After 2.1 seconds the lid is back, and the board's edge at 100 is the furthest again.
    EXPECT_EQ(sprite->getTouchAABB().high.x, 100);
    EXPECT_EQ(sprite->runningActionCount(), 0);
    sprite->playAnimation(file, "swing", 0, 1, 0, true);
    player.wait(5);
    EXPECT_EQ(sprite->runningActionCount(), 1) << "for ever";
}

TEST_F(Models, AreDrawnWithTheNearestPartInFront)
{
    sprite->setPicture(TextureCache::get().load("green.png"));
    sprite->removeFromParent(false);
    sprite->setPosition(2, 2);
    sprite->setDebugDrawEnabled(true);
    EXPECT_EQ(sprite->children().size(), 1u);
    sprite->update(0);
    // The twelve lines are the edges of one box.
    EXPECT_EQ(dynamic_cast<DrawNode3D*>(sprite->children().front().get())->lineCount(), 12);
    EXPECT_EQ(Canvas(4, 2).draw(sprite).rows(), "gggg\ngggg");
    sprite->setDebugDrawEnabled(false);
    EXPECT_TRUE(sprite->children().empty());
    EXPECT_EQ(QzBase::nodeQzInstanceType(sprite), QzBase::ModelNode);
    const auto* copy = dynamic_cast<QzSprite3D*>(sprite->clone(true, false));
    EXPECT_EQ(copy->position(), (Vec2{2, 2}));
    EXPECT_TRUE(copy->hasOnClick());
}

} // namespace
