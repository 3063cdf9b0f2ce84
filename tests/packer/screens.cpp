/*
 * Loads one packed layout through the client's own reader, looks up its nodes by name and compares
 * them with what the layout's text asks for. The package root has to be set before the screen is
 * created, and the screen has to be in the player's scene before its timeline is played.
 */
#include "engine/data/Files.h"
#include "framework/layouts/QzLayerJson.h"
#include "tests/support/Player.h"
#include "tests/support/TestPackage.h"

#include <gtest/gtest.h>

// What the packer writes is what the client reads.
TEST(Layouts, BuildTheScreenThatTheirTextDescribes)
{
    Player player;
    engine::Files::get().setPackageRoot(testPackage());
    QzLayerJson* screen = QzLayerJson::create("test/kinds.json");
    ASSERT_TRUE(screen);
    player.scene()->addChild(screen);

    const QzSprite* star = screen->getSubSprite("star");
    ASSERT_TRUE(star);
    EXPECT_EQ(star->position(), (engine::Vec2{100, 1400})) << "the timeline's first frame";
    EXPECT_EQ(star->color(), (engine::Color3{0xff, 0xcc, 0}));
    EXPECT_EQ(star->rotation(), 30);
    EXPECT_EQ(screen->getSubImageView("frame")->contentSize(), (engine::Size{200, 120}));
    EXPECT_EQ(screen->getSubButton("ok")->contentSize(), (engine::Size{180, 70}));
    EXPECT_EQ(screen->getSubLayer("title")->getUserString(), "1");
    EXPECT_EQ(screen->getSubLabel("note")->text(), "Never changes");
    EXPECT_EQ(screen->getSubSprite("dot_3")->position(), (engine::Vec2{544, 80}));
    EXPECT_TRUE(screen->getSubSkeleton("figure"));
    EXPECT_TRUE(screen->getSubParticle("sparks"));
    EXPECT_TRUE(screen->getSubScrollLayer("rows"));
    EXPECT_TRUE(screen->getSubLayerJson("badge")->getSubSprite("star"));

    // Until here the star has stood at the timeline's start; playing it must bring the same node
    // from 1400 down to 1200.
    screen->playAnimation("appear", true, false, nullptr, {});
    player.wait(1.2);
    EXPECT_EQ(star->position(), (engine::Vec2{100, 1200}));
    player.takePicture("layout_kinds");
}
