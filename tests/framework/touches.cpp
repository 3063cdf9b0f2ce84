/*
 * Checks how nodes answer fingers: clicks, double clicks, drags, swipes, gestures of two fingers,
 * and who gets a touch when several nodes could. The tests put squares on the stage, press, slide
 * and lift simulated fingers at world positions, and compare the notes left by the callbacks with
 * those expected. Reading the notes empties them, so each check covers what has happened since the
 * last one. Time is simulated as well and passes when a test advances it, so taps without a pause
 * between them count as simultaneous.
 */
#include "engine/core/Events.h"
#include "framework/nodes/QzLayer.h"
#include "tests/framework/Stage.h"
#include "tests/support/Canvas.h"

using testing::ElementsAre;

namespace {

using Touches = Stage;
// The centre of a square placed at 100, 100, which covers 100 to 200 on both axes.
constexpr Vec2 Middle{150, 150};

TEST_F(Touches, AFingerMayStrayALittleAndStillClick)
{
    QzSprite* button = square({100, 100});
    listen(button);
    // The radius of 15 holds for each axis by itself: 14.9 on both is about 21 away in a straight
    // line and still clicks, while 15 on one axis is too far. Once the finger has strayed, coming
    // back doesn't bring the click back.
    const struct {
        const char* what;
        std::vector<Vec2> path;
        Notes notes;
    } cases[] = {
        {"at rest", {}, {"click", "end"}},
        {"just inside the radius", {{14.9f, -14.9f}}, {"click", "end"}},
        {"on the radius", {{0, 15}}, {"end"}},
        {"gone and come back", {{-15, 0}, {0, 0}}, {"end"}},
    };
    for (const auto& one : cases) {
        Clock::advance(1);
        press(Middle);
        EXPECT_EQ(button->color(), Gray) << one.what;
        EXPECT_EQ(button->opacity(), 200) << one.what;
        for (const Vec2 step : one.path) slide(Middle + step);
        const bool clicks = one.notes.size() == 2;
        EXPECT_EQ(button->color(), clicks ? Gray : White) << "it must show that it will not click: " << one.what;
        // The finger is lifted at the middle in all cases, so what decides is the way it took and
        // not where it ended.
        lift(Middle);
        EXPECT_EQ(button->opacity(), 255) << one.what;
        EXPECT_EQ(taken(), one.notes) << one.what;
    }
}

TEST_F(Touches, TheSecondOfTwoQuickClicksIsADoubleClick)
{
    QzSprite* button = square({100, 100});
    button->setOnClick(note("click"));
    button->setOnDoubleClick(note("double"));
    const auto clickAfter = [&](int milliseconds) {
        Clock::advance(milliseconds / 1000.);
        press(Middle);
        lift(Middle);
    };
    // A pause of 250 milliseconds still makes a double click, 251 doesn't. The first click is
    // reported as usual and isn't taken back, and a double click can begin the next one: the third
    // click, 100 after the second, is a double click again.
    for (const int pause : {1000, 250, 100, 251}) clickAfter(pause);
    EXPECT_THAT(taken(), ElementsAre("click", "double", "double", "click"));
    button->setOnDoubleClick({});
    clickAfter(10);
    EXPECT_THAT(taken(), ElementsAre("click")) << "nobody waits for a double click";
}

TEST_F(Touches, ASecondTapIsMeantForWhatWasThereAtTheFirst)
{
    // A tap near the first one, in time and place, isn't given to what the first has brought up.
    // The time limit lies between 0.45 and 0.55 s and counts from the first tap, not from the
    // latest: with three pauses of 0.2 the taps at 0.2 and 0.4 are ignored and the one at 0.6 is
    // heard.
    const struct {
        const char* what;
        std::vector<double> pauses; // before each further tap
        Vec2 by;                    // how far those are from the first
        std::size_t clicks;         // on what the first has brought
    } cases[] = {
        {"a double tap", {0.1}, {}, 0},
        {"a slow one", {0.45}, {20, -20}, 0},
        {"two taps", {0.55}, {}, 1},
        {"at another place", {0.1}, {45, 0}, 1},
        {"who goes on is heard again", {0.2, 0.2, 0.2}, {}, 1},
    };
    for (const auto& one : cases) {
        Clock::advance(1);
        QzSprite* button = square({100, 100});
        const auto tap = [&](Vec2 point) {
            press(point);
            lift(point);
        };
        button->setOnClick([&](Node*, QzTouchEvent&) {
            // At twice its size the dialog covers 50 to 250, so it lies under each of the further
            // taps, also the one at 195, 150.
            QzSprite* dialog = square({50, 50});
            dialog->setScale(2);
            dialog->setOnClick(note("click"));
            dialog->setOnMoving(note("moving"));
        });
        tap(Middle);
        for (const double pause : one.pauses) {
            Clock::advance(pause);
            tap(Middle + one.by);
        }
        EXPECT_EQ(taken().size(), one.clicks) << one.what;

        Clock::advance(0.6);
        tap(Middle);
        taken();
        // No time has passed since the tap before, yet the drag has to work. Its 30 units are
        // beyond the click radius, so no click is noted.
        press(Middle);
        slide(Middle + Vec2{0, 30});
        lift(Middle);
        EXPECT_THAT(taken(), ElementsAre("moving")) << "it can be dragged at once, " << one.what;
        player.scene()->removeAllChildren();
    }

    Clock::advance(1);
    QzSprite* button = square({100, 100});
    button->setOnClick(note("click"));
    for (int taps = 0; taps < 3; ++taps) {
        press(Middle);
        lift(Middle);
    }
    EXPECT_THAT(taken(), ElementsAre("click", "click", "click")) << "the same button takes as many as come";

    Clock::advance(1);
    player.scene()->removeAllChildren();
    square({100, 100})->setClickAble(true); // a panel, on which a tap does nothing
    // At half its size it covers 100 to 150. The first tap, at y 160, lands on the panel, and the
    // second, only 20 units away, on the small square. That one was there at the first tap
    // already, so it isn't held back.
    QzSprite* small = square({100, 100});
    small->setScale(0.5f);
    small->setOnClick(note("click"));
    for (const Vec2 point : {Vec2{125, 160}, Vec2{125, 140}}) {
        press(point);
        lift(point);
    }
    EXPECT_THAT(taken(), ElementsAre("click")) << "who has missed it can tap it at once";
}

TEST_F(Touches, DragsMoveANodeWithinItsLimits)
{
    QzSprite* node = square({100, 100});
    node->setOnMoving(note("moving"));
    node->setOnMoveEnded(note("moved"));
    node->setMoveAbleRect({100, 100, 0, 50}); // no breadth pins x
    press(Middle);
    // The finger's way would lead to 140, 130, but x is held at 100. The next step would reach y
    // 180 and stops at 150, the rectangle's upper end.
    slide(Middle + Vec2{40, 30});
    EXPECT_EQ(node->position(), (Vec2{100, 130}));
    slide(Middle + Vec2{40, 80});
    EXPECT_EQ(node->position(), (Vec2{100, 150}));
    lift(Middle);
    EXPECT_THAT(taken(), ElementsAre("moving", "moving", "moved"));

    node->setMoveAbleRect({});
    node->setVerticalMove(false);
    press({150, 200});
    slide({190, 260});
    EXPECT_EQ(node->position(), (Vec2{140, 150}));
    // The callback gets the place the node would move to, not the finger's: with the finger at
    // 200, 50 units from its start, x is 150 and passes. At 230 it would be 180 and is refused,
    // which also keeps the node from reporting a movement.
    node->setOnWillMoveTo([](Node*, QzTouchEvent& event) {
        event.location.y = 7; // also on an axis that is locked
        return event.location.x < 160;
    });
    slide({200, 260});
    EXPECT_EQ(node->position(), (Vec2{150, 7}));
    taken();
    slide({230, 260});
    EXPECT_EQ(node->position(), (Vec2{150, 7}));
    EXPECT_THAT(taken(), ElementsAre()) << "a step that was refused is no movement";
    lift({230, 260});
}

TEST_F(Touches, ANodeThatMayNotMoveTellsWhereTheFingerIs)
{
    QzSprite* node = square({100, 100});
    node->setHorizontalMove(false);
    node->setVerticalMove(false);
    Vec2 seen;
    QzTouchEvent last;
    node->setOnMoving([&](Node*, QzTouchEvent& event) {
        seen = event.location;
        last = event;
    });
    press(Middle);
    // From the start at 150, 150 the last point is 70, 10 away. The largest distance is kept for
    // each axis and doesn't shrink when the finger returns, so the second point still gives 100,
    // 40.
    for (const Vec2 at : {Vec2{180, 150}, Vec2{250, 190}, Vec2{220, 160}}) slide(at);
    EXPECT_EQ(node->position(), (Vec2{100, 100}));
    EXPECT_EQ(seen, (Vec2{220, 160}));
    EXPECT_EQ(last.worldMoveFromStart, (Vec2{70, 10}));
    EXPECT_EQ(last.worldMaxDistance, (Vec2{100, 40}));
    EXPECT_EQ(last.worldMoveFromLast, (Vec2{-30, -30}));
    lift({220, 160});
}

TEST(Swipes, AreLongStraightAndFlat)
{
    // The arguments 40, 80 and 20 bound the way to the side at the end, the way to the side at its
    // furthest, and the length, which must be more than 20. So 30, 70 is too steep for a swipe to
    // the right but goes up with 30 to the side. The furthest distances have no sign, and up is
    // positive.
    const struct {
        Vec2 moved, furthest;
        bool left, right, up, down;
    } cases[] = {
        {{30, 0}, {30, 0}, false, true, false, false},
        {{20, 0}, {20, 0}, false, false, false, false}, // too short
        {{-30, 10}, {30, 10}, true, false, false, false},
        {{30, 10}, {30, 80}, false, false, false, false}, // strayed on the way
        {{30, 70}, {30, 70}, false, false, true, false},  // too steep for a swipe to the right
        {{0, -21}, {0, 21}, false, false, false, true},
    };
    for (const auto& one : cases) {
        const QzTouchEvent event{.worldMoveFromStart = one.moved, .worldMaxDistance = one.furthest};
        const auto what = testing::Message() << one.moved.x << ", " << one.moved.y;
        EXPECT_EQ(event.isDragOutLeft(40, 80, 20), one.left) << what;
        EXPECT_EQ(event.isDragOutRight(40, 80, 20), one.right) << what;
        EXPECT_EQ(event.isDragOutUp(40, 80, 20), one.up) << what;
        EXPECT_EQ(event.isDragOutDown(40, 80, 20), one.down) << what;
        EXPECT_EQ(event.isDragOut(40, 80, 20), one.left || one.right || one.up || one.down) << what;
    }
}

TEST_F(Touches, TheNodeInFrontSwallowsThemUnlessToldOtherwise)
{
    QzSprite* behind = square({100, 100});
    QzSprite* front = square({120, 120});
    listen(behind, "behind ");
    listen(front, "front ");
    const auto tap = [&] {
        Clock::advance(1);
        press(Middle);
        lift(Middle);
        return taken();
    };
    EXPECT_THAT(tap(), ElementsAre("front click", "front end"));
    front->setTouchSwallowsTouches(false);
    EXPECT_THAT(tap(), ElementsAre("front click", "front end", "behind click", "behind end"));

    front->setOnTouchAble([](Node*, QzTouchEvent&) { return false; });
    EXPECT_THAT(tap(), ElementsAre("behind click", "behind end"));
    front->setOnTouchAble({});
    // The plus turns each lambda into a function pointer; without it the two would have different
    // types and couldn't share one list. The second hides the whole scene, which is why the check
    // asks just for the front node's silence.
    for (const auto& hide : {+[](QzSprite* node) { node->setEnabled(false, false); },
                             +[](QzSprite* node) { node->parent()->setVisible(false); }}) {
        hide(front);
        EXPECT_THAT(tap(), testing::Not(testing::Contains("front click")));
        front->setEnabled(true, false);
    }
    player.scene()->setVisible(true);

    // A fixed priority goes before everything that is seen.
    front->setTouchSwallowsTouches(true);
    // Both come off and on again in the same order, so the front node is still the one added last.
    // What lets the other win is its priority.
    front->removeFromParent(false);
    behind->removeFromParent(false);
    behind->setTouchPriority(-1);
    player.scene()->addChild(behind);
    player.scene()->addChild(front);
    EXPECT_THAT(tap(), ElementsAre("behind click", "behind end"));
}

TEST_F(Touches, OnlyOneFingerAtATimeIsFollowed)
{
    QzSprite *one = square({100, 100}), *other = square({300, 100});
    listen(one, "one ");
    listen(other, "other ");
    // The second finger comes and goes while the first is still down. Its node hears nothing as
    // long as it keeps to one touch at a time; when it doesn't, its notes come first because its
    // finger is lifted first.
    const auto bothAtOnce = [&] {
        Clock::advance(1);
        press(Middle, 0);
        press({350, 150}, 1);
        lift({350, 150}, 1);
        lift(Middle, 0);
        return taken();
    };
    EXPECT_THAT(bothAtOnce(), ElementsAre("one click", "one end"));
    other->setTouchOneNodeOnce(false);
    EXPECT_THAT(bothAtOnce(), ElementsAre("other click", "other end", "one click", "one end"));
    EXPECT_EQ(QzBase::globalMovingTouchId, -1);

    // A node that declines a touch doesn't free it for others: the one in front still holds it.
    QzSprite* declines = square({100, 100});
    declines->setZOrder(-1);
    declines->setOnClick(note("never"));
    declines->setOnTouchAble([](Node*, QzTouchEvent&) { return false; });
    one->setTouchSwallowsTouches(false);
    other->setTouchOneNodeOnce(true);
    EXPECT_THAT(bothAtOnce(), ElementsAre("one click", "one end"));
}

TEST_F(Touches, CanBeEndedByTheProgram)
{
    QzSprite* node = square({100, 100});
    listen(node);
    press(Middle);
    const Touch touch(0, Middle);
    // The end is put off until the next step, and then comes with its click as if the finger had
    // been lifted. The real lift afterwards must add nothing.
    node->endThisTouch(touch);
    EXPECT_THAT(taken(), ElementsAre());
    player.step();
    EXPECT_THAT(taken(), ElementsAre("click", "end"));
    lift(Middle);
    EXPECT_THAT(taken(), ElementsAre()) << "it ends once";

    press(Middle);
    node->cancelThisTouch(touch);
    EXPECT_EQ(node->opacity(), 255);
    lift(Middle);
    player.step();
    EXPECT_THAT(taken(), ElementsAre()) << "nobody hears of a touch that was dropped";

    Clock::advance(1);
    press(Middle);
    Events::get().dispatch("_zvGetFreeStartedQzBase");
    player.step();
    EXPECT_THAT(taken(), ElementsAre("click", "end")) << "nothing stays pressed behind an advertisement";
    lift(Middle);

    node->setOnTouchCancelled(note("cancelled"));
    Clock::advance(1);
    press(Middle);
    // Unlike an end asked for by the program, this one is reported without waiting for a step,
    // with the cancellation first.
    Input::get().cancelTouches();
    EXPECT_THAT(taken(), ElementsAre("cancelled", "click", "end"));

    // The end is still to come when the node dies.
    press(Middle);
    node->endThisTouch(touch);
    node->removeFromParent();
    // The steps give the postponed end its chance to run. It must neither report for the removed
    // node nor leave its finger marked as followed.
    player.step(2);
    lift(Middle);
    EXPECT_THAT(taken(), ElementsAre());
    EXPECT_EQ(QzBase::globalMovingTouchId, -1);
}

TEST_F(Touches, ACustomAreaWithAHoleReplacesTheOwnOne)
{
    QzSprite* node = square({100, 100});
    listen(node);
    const auto clicksAt = [&](Vec2 point) {
        Clock::advance(1);
        press(point);
        lift(point);
        return !taken().empty();
    };
    // With true the rectangle counts from the node, so it covers 50 to 250 across, and the hole
    // takes out the node's own 100 to 200. With false, further down, the rectangle is in world
    // coordinates, and 20, 520 lies in it.
    node->setCustomizeTouchRect({-50, 0, 200, 100}, true);
    node->setCustomizeHollowTouchRect({0, 0, 100, 100});
    EXPECT_TRUE(clicksAt({60, 150}));
    EXPECT_FALSE(clicksAt(Middle));
    node->setCustomizeTouchRect({0, 500, 50, 50}, false);
    EXPECT_TRUE(clicksAt({20, 520}));
    node->cancelCustomizeTouchRect();
    EXPECT_TRUE(clicksAt(Middle));
    EXPECT_FALSE(clicksAt({60, 150}));
}

TEST_F(Touches, TwoFingersZoomAndTurn)
{
    QzSprite* node = square({300, 300});
    node->setZoomAble(true, false);
    node->setScale(-1, 1);
    listen(node);
    const Vec2 first{250, 350}; // it is mirrored at its left edge
    press(first, 0);
    press(first + Vec2{100, 0}, 1);
    // The first step begins the gesture, and the growth is measured from there: 139.4 - 101 = 38.4
    // units add a tenth to the scale. Both axes grow by the same amount, and the mirrored one
    // keeps its sign.
    slide(first + Vec2{101, 0}, 1);
    slide(first + Vec2{139.4f, 0}, 1); // a twentieth of the window's width
    EXPECT_NEAR(node->scaleX(), -1.1f, 0.001f);
    EXPECT_NEAR(node->scaleY(), 1.1f, 0.001f);
    slide(first + Vec2{5000, 0}, 1);
    EXPECT_EQ(node->scaleX(), -2) << "the limit counts for mirrored nodes, too";
    EXPECT_EQ(node->position(), (Vec2{300, 300}));
    lift(first, 1);
    lift(first, 0);
    EXPECT_THAT(taken(), ElementsAre("end")) << "a gesture is no click";

    node->setScale(1);
    node->setZoomAble(false, false);
    node->setRotateAble(true, false);
    press({350, 350}, 0);
    press({450, 450}, 1);
    // Two short steps along the same line begin the gesture without turning it. The third turns
    // the line between the fingers by 45 degrees, and the node's rotation of -45 is given as 315.
    slide({451, 451}, 1);
    slide({452, 452}, 1);
    slide({350, 450}, 1); // from 45 to 90 degrees
    EXPECT_NEAR(node->rotation(), 315, 0.01f);
    lift({350, 450}, 1);
    lift({350, 350}, 0);
}

TEST_F(Touches, APressedNodeShowsItsOtherPicture)
{
    for (const char* file : {"ok.png", "ok_p.png", "off.png"}) TextureCache::get().add(Canvas::image("rr\nrr"), file);
    QzSprite* sprite = QzSprite::create("ok.png");
    ASSERT_TRUE(sprite);
    sprite->setPosition(Middle);
    player.scene()->addChild(sprite);
    auto* layer = create<QzLayer>();
    QzSprite* inside = QzSprite::create("ok.png");
    inside->setPosition(400, 400);
    layer->addChild(inside);
    player.scene()->addChild(layer);

    // The suffix goes before the file's extension, so ok.png becomes ok_p.png. A layer has no
    // picture of its own here; the sprite inside it changes instead.
    for (QzBase* base : {static_cast<QzBase*>(sprite), static_cast<QzBase*>(layer)}) {
        const QzSprite* shown = base == sprite ? sprite : inside;
        base->setOnClick(note("click"));
        base->setSelectedSpriteSuffix("_p", "", false);
        press(shown->position());
        EXPECT_EQ(shown->getSpriteFileName(), "ok_p.png");
        lift(shown->position());
        EXPECT_EQ(shown->getSpriteFileName(), "ok.png");
    }
    sprite->setNormalFileName("ok.png");
    sprite->setSelectedFileName("ok_p.png");
    sprite->setDisabledFileName("off.png");
    sprite->setIsSelected(true);
    press(Middle);
    lift(Middle);
    EXPECT_EQ(sprite->getSpriteFileName(), "ok_p.png") << "a selected node goes back to its selected look";
    sprite->setIsSelected(false);
    sprite->setEnabled(false, false);
    EXPECT_EQ(sprite->getSpriteFileName(), "off.png");
    sprite->setEnabled(true, false);
    EXPECT_EQ(sprite->getSpriteFileName(), "ok.png");
}

} // namespace
