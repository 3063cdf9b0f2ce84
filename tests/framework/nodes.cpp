/*
 * Checks framework nodes by their effects: cloning, fading, following, enabling, clipping, late
 * loading, shaders and the filling of pixels. Tests that depend on time put nodes into the
 * player's scene and then step or wait, while those about looks draw onto a small Canvas and
 * compare its pixels, often as rows of letters with the top row first. The fixture registers tiny
 * images in the texture cache, so their names can be used like file names. The last test works on
 * images alone and needs no fixture.
 */
#include "engine/animation/Action.h"
#include "engine/graphics/Shader.h"
#include "framework/nodes/QzActions.h"
#include "framework/nodes/QzButton.h"
#include "framework/nodes/QzGraphics.h"
#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSpriteShader.h"
#include "framework/nodes/QzTrackBar.h"
#include "tests/framework/Stage.h"
#include "tests/support/Canvas.h"

using testing::ElementsAre;

namespace {

// Gives the tests three pictures: one of 4 x 4 with a colour in each quarter, one of 2 x 2 in
// plain green, and a single pixel. The sizes differ so that a node's content size tells which
// picture it shows.
class Nodes : public Stage {
protected:
    Nodes()
    {
        TextureCache::get().add(Canvas::image("rrgg\nrrgg\nbbww\nbbww"), "four.png");
        TextureCache::get().add(Canvas::image("gg\ngg"), "green.png");
        TextureCache::get().add(Canvas::image("k"), "base/none.png");
    }
};

// Sets nearly every property to something other than its default, so that one the clone forgets
// shows up. Looks, names, tags and the touch area are carried over; the user reference and the
// double click speed are not, and the click handler comes along only when asked for.
TEST_F(Nodes, ARowOfAListIsClonedFromItsTemplate)
{
    auto* row = create<QzLayer>();
    row->setName("row");
    row->setContentSize({300, 80});
    row->setPosition(10, 20);
    row->setVisible(false);
    row->setUserString("700");
    row->setUserTag(3);
    row->setUserRef(create<Node>());
    row->setOnClick(note("click"));
    row->setCustomizeTouchRect({0, 0, 300, 80}, true);
    row->setDoubleClickSpeed(900);
    // The second argument says whether the children are switched too; here only the row itself is.
    row->setEnabled(false, false);

    QzSprite* icon = QzSprite::create("four.png");
    icon->setName("icon");
    icon->setFlippedX(true);
    icon->setColor({1, 2, 3});
    icon->setOpacity(77);
    // The numbers are the z order and the tag. The tags 5 to 8 are how the copies are found again
    // below.
    row->addChild(icon, 20, 5);
    auto* button = engine::create<QzButton>();
    button->initWithFile("green.png");
    button->setContentSize({50, 30});
    button->setTitle("Buy");
    button->setNormalFileName("green.png");
    button->setSelectedFileName("four.png");
    row->addChild(button, 10, 6);
    row->addChild(create<ColorLayer>(Color4(9, 8, 7, 255), Size{5, 6}), 5, 7);
    row->addChild(create<Label>(), 30, 8);

    auto* copy = dynamic_cast<QzLayer*>(row->clone(false, false)->nodeInstance());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->name(), "row");
    EXPECT_EQ(copy->contentSize(), row->contentSize());
    EXPECT_EQ(copy->position(), row->position());
    EXPECT_FALSE(copy->isVisible());
    EXPECT_FALSE(copy->isEnabled());
    EXPECT_EQ(copy->getUserString(), "700");
    EXPECT_EQ(copy->getUserTag(), 3);
    EXPECT_EQ(copy->getCustomizeTouchRect(), (Rect{0, 0, 300, 80}));
    EXPECT_FALSE(copy->getUserRef());
    EXPECT_FALSE(copy->hasOnClick());
    EXPECT_EQ(copy->getDoubleClickSpeed(), 250);

    // The row has four children, but only the sprite and the button belong to the framework. The
    // colour layer follows in the clone with both flags set, which makes three; the label is left
    // out even then.
    ASSERT_EQ(copy->children().size(), 2u) << "plain nodes only on demand";
    const auto* copiedIcon = dynamic_cast<QzSprite*>(copy->childByTag(5));
    ASSERT_TRUE(copiedIcon);
    EXPECT_EQ(copiedIcon->zOrder(), 20);
    EXPECT_EQ(copiedIcon->name(), "icon");
    EXPECT_EQ(copiedIcon->getSpriteFileName(), "four.png");
    EXPECT_TRUE(copiedIcon->isFlippedX());
    EXPECT_EQ(copiedIcon->color(), (Color3{1, 2, 3}));
    EXPECT_EQ(copiedIcon->opacity(), 77);
    auto* picture = dynamic_cast<QzSpriteImageView*>(copy->childByTag(6));
    ASSERT_TRUE(picture);
    EXPECT_FALSE(dynamic_cast<QzButton*>(picture)) << "a button becomes a picture";
    EXPECT_EQ(picture->contentSize(), (Size{50, 30}));
    EXPECT_EQ(picture->getSpriteFileName(), "green.png");
    // The copied picture also took over the button's two file names, so selecting it changes to
    // the other one.
    picture->setIsSelected(true);
    EXPECT_EQ(picture->getSpriteFileName(), "four.png");
    picture->initWithFile("four.png");
    EXPECT_EQ(picture->contentSize(), (Size{50, 30})) << "it keeps its size, as the button does";

    auto* whole = dynamic_cast<QzLayer*>(row->clone(true, true)->nodeInstance());
    EXPECT_TRUE(whole->hasOnClick());
    ASSERT_EQ(whole->children().size(), 3u) << "there is no copy of a label";
    EXPECT_EQ(whole->childByTag(7)->contentSize(), (Size{5, 6}));
}

// The parents scale by 2 and by 0.5, so the copy needs four times the sprite's own scale to look
// as large: 0.5 * 4 = 2. Comparing the rectangles in the world checks position, scale and rotation
// together, with a tolerance for rounding.
TEST_F(Nodes, ACloneInAnotherParentLooksTheSame)
{
    auto* from = create<QzLayer>();
    from->setPosition(100, 50);
    from->setScale(2);
    auto* to = create<QzLayer>();
    to->setPosition(300, 300);
    to->setScale(0.5f);
    player.scene()->addChild(from);
    player.scene()->addChild(to);
    QzSprite* sprite = square({10, 20}, from);
    sprite->setZOrder(8);
    sprite->setRotation(30);
    QzBase* copy = sprite->cloneToNode(to, QzBase::OwnZOrder, false, false);
    const Rect was = sprite->getContentRectInWorld(), is = copy->getContentRectInWorld();
    EXPECT_NEAR(was.x, is.x, 0.01f);
    EXPECT_NEAR(was.y, is.y, 0.01f);
    EXPECT_NEAR(was.width, is.width, 0.01f);
    EXPECT_EQ(copy->nodeInstance()->zOrder(), 8);
}

TEST_F(Nodes, FadesStartAndEndWhereTheyShould)
{
    QzSprite* sprite = square({});
    sprite->setOpacity(120);
    sprite->runActionFadeInCurrentOpacity(0.3f, 0, false, 0, false);
    // The fade sets the opacity to 0 at once, before the first frame, and takes the 120 it found
    // as its goal rather than 255.
    EXPECT_EQ(sprite->opacity(), 0);
    player.wait(0.4);
    EXPECT_EQ(sprite->opacity(), 120);

    // A layer that doesn't hand its opacity on: the plain child goes, the other one fades but stays visible.
    auto* layer = create<QzLayer>();
    layer->setCascadesOpacity(false);
    player.scene()->addChild(layer);
    QzSprite* own = square({}, layer);
    auto* plain = create<Sprite>(create<Texture>(5, 5));
    layer->addChild(plain);
    layer->runActionFadeOut(0.3f, 0, true, 0, false);
    player.wait(0.4);
    EXPECT_FALSE(layer->isVisible());
    // The layer's own opacity is back at its full value once it is hidden, so showing it again
    // needs no further step.
    EXPECT_EQ(layer->opacity(), 255);
    EXPECT_FALSE(plain->isVisible());
    EXPECT_TRUE(own->isVisible());
    EXPECT_EQ(own->opacity(), 0);

    sprite->setPosition(50, 50);
    sprite->runActionMoveOut(0.2f, {0, 500});
    player.wait(0.3);
    EXPECT_FALSE(sprite->isVisible());
    // Moving out ends with the sprite hidden and put back where it began, so that a later move in
    // can start from the same place.
    EXPECT_EQ(sprite->position(), (Vec2{50, 50}));
    sprite->runActionMoveIn(0.2f, {0, 500}, 0.1f);
    // The sprite jumps to its starting point at once: 50 + 500 = 550. The wait of 0.4 then covers
    // both times given, 0.2 and 0.1.
    EXPECT_EQ(sprite->position(), (Vec2{50, 550}));
    player.wait(0.4);
    EXPECT_TRUE(sprite->isVisible());
    EXPECT_EQ(sprite->position(), (Vec2{50, 50}));
}

TEST_F(Nodes, FollowAnotherOneUntilItDies)
{
    auto* space = create<Node>();
    space->setScale(2);
    player.scene()->addChild(space);
    QzSprite *leader = square({100, 100}, space), *follower = square({});
    follower->followNode(leader, {5, 0}, true, false);
    player.step();
    // The leader's (100, 100) is doubled by its parent to (200, 200) in the world. The offset of 5
    // is added after that and isn't scaled, or x would be 210.
    EXPECT_EQ(follower->position(), (Vec2{205, 200}));
    EXPECT_EQ(follower->scale(), 2);
    leader->removeFromParent();
    // With the leader gone, the follower drops its link and stays where it was last put.
    player.step(2);
    EXPECT_EQ(follower->getFollowingNode(), nullptr);
    EXPECT_EQ(follower->position(), (Vec2{205, 200}));
}

TEST_F(Nodes, RememberWhetherTheyWereEnabled)
{
    auto* top = create<QzLayer>();
    auto* child = create<QzLayer>();
    QzSprite* grandchild = square({}, child);
    top->addChild(child);
    grandchild->setEnabled(false, false);
    // Each node keeps its own state. The grandchild was disabled before this call, so restoring
    // brings back the child but leaves the grandchild disabled.
    top->saveCurrentEnabled(true);
    top->setEnabled(false, true);
    EXPECT_FALSE(child->isEnabled());
    top->restoreSavedEnabled(true);
    EXPECT_TRUE(child->isEnabled());
    EXPECT_FALSE(grandchild->isEnabled());

    // Only the child turns gray here. The next call must still go through it to the grandchild, so
    // it can't stop at a node that is gray already.
    child->setGrayEnabled(true, false);
    top->setGrayEnabled(true);
    EXPECT_TRUE(grandchild->isGrayEnabled());
    ASSERT_TRUE(grandchild->shader());
    EXPECT_EQ(grandchild->shader()->program(), ShaderProgram::gray());
    top->setGrayEnabled(false);
    EXPECT_FALSE(grandchild->shader());
}

TEST_F(Nodes, ALayerIsAsLargeAsItsFrameworkChildren)
{
    auto* layer = create<QzLayer>();
    layer->setContentSize({700, 700});
    player.scene()->addChild(layer);
    layer->addChild(create<Node>());
    // A plain node doesn't count, so the layer's own content size is used.
    EXPECT_EQ(layer->getContentRectInWorld(), (Rect{0, 0, 700, 700}));
    square({200, 300}, layer);
    // With a framework child, the child's rectangle replaces the content size. It isn't joined to
    // it, or the result would still begin at (0, 0).
    EXPECT_EQ(layer->getContentRectInWorld(), (Rect{200, 300, 100, 100}));
}

// The outer area covers columns 1 and 2, the inner one columns 0 and 1 in rows 1 and 2 from the
// bottom. Both share only column 1, which is all that is left of the red. The blue strip is drawn
// after the inner layer and fills both outer columns, which shows that the outer area applies
// again by then.
TEST_F(Nodes, LayersClipWithinEachOther)
{
    const auto clipped = [](const Rect& area) {
        auto* layer = create<QzLayer>();
        layer->setClipArea(area);
        return layer;
    };
    QzLayer *outer = clipped({1, 0, 2, 4}), *inner = clipped({0, 1, 2, 2});
    inner->addChild(create<ColorLayer>(Color4(255, 0, 0, 255), Size{4, 4}));
    outer->addChild(inner);
    outer->addChild(create<ColorLayer>(Color4(0, 0, 255, 255), Size{4, 1}));
    EXPECT_EQ(Canvas(4, 4).draw(outer).rows(), "....\n"
                                               ".r..\n"
                                               ".r..\n"
                                               ".bb.");
}

TEST_F(Nodes, ASpriteLoadsItsPictureLate)
{
    // The Ref keeps the sprite alive, as it is never given a parent.
    const engine::Ref<QzSprite> sprite = QzSprite::spriteWithoutLoad("four.png");
    EXPECT_FALSE(sprite->isSpriteLoaded());
    // Without its picture the sprite has the size of a single pixel, and it returns to that after
    // unloading. Anchor and flip outlast the change of picture, and the file name outlasts
    // unloading.
    EXPECT_EQ(sprite->contentSize(), (Size{1, 1}));
    sprite->setAnchor(0, 1);
    sprite->setFlippedY(true);
    sprite->loadSpriteTexture(false);
    EXPECT_EQ(sprite->contentSize(), (Size{4, 4}));
    EXPECT_EQ(sprite->anchor(), (Vec2{0, 1}));
    EXPECT_TRUE(sprite->isFlippedY());
    sprite->unloadSpriteTexture();
    EXPECT_EQ(sprite->contentSize(), (Size{1, 1}));
    EXPECT_EQ(sprite->getSpriteFileName(), "four.png");

    // What comes late doesn't replace what was asked for since.
    sprite->loadSpriteTexture("four.png", true);
    sprite->loadSpriteTexture("green.png");
    // The steps give the first request time to finish. The size of 2 x 2 shows that green.png,
    // asked for last, has stayed.
    player.step(3);
    EXPECT_EQ(sprite->contentSize(), (Size{2, 2}));
    EXPECT_FALSE(QzSprite::create("no such.png"));
}

TEST_F(Nodes, AnImageViewStretchesItsPicture)
{
    auto* view = engine::create<QzSpriteImageView>();
    view->initWithFile("four.png");
    view->setAnchor(0, 0);
    view->setContentSize({8, 4});
    // Four columns are stretched to eight. The centre of column 3 falls on 3.5 / 2 = 1.75 in the
    // picture, between the centres of red at 1.5 and green at 2.5, so the colours mix there and in
    // column 4. A question mark stands for such a mixture.
    EXPECT_EQ(Canvas(8, 4).draw(view).rows(), "rrr??ggg\n"
                                              "rrr??ggg\n"
                                              "bbb??www\n"
                                              "bbb??www");
    // This is the rectangle of the middle part, not a margin on each side: it begins at 1 and is 1
    // wide, leaving 1 column on the left and 2 on the right. At a width of 8 the middle gets 8 - 1
    // - 2 = 5 columns.
    view->setCapInsets({1, 1, 1, 1});
    view->setScale9Enabled(true);
    EXPECT_EQ(Canvas(8, 4).draw(view).rows().substr(0, 8), "rrrr??gg") << "only the middle grows";

    // From here on the size is fixed, against a new picture as well as against a direct call.
    view->keepContentSize(true);
    view->initWithFile("green.png");
    EXPECT_EQ(view->contentSize(), (Size{8, 4}));
    view->setContentSize({3, 3});
    EXPECT_EQ(view->contentSize(), (Size{8, 4}));
}

TEST_F(Nodes, AStepInASequenceChangesFrameworkState)
{
    QzSprite *runs = square({}), *other = square({});
    // After the delay the other steps take no time, so at 0.6 seconds all of them are done.
    // actionHide() works on the node it is given, the rest on the node that runs the sequence.
    runs->runAction(act::sequence({act::delay(0.5f), actionHide(other), actionSetEnabled(false, false),
                                   actionSetUserTag(4), actionSetZOrder(9)}));
    player.wait(0.4);
    EXPECT_TRUE(other->isVisible());
    player.wait(0.2);
    EXPECT_FALSE(other->isVisible());
    EXPECT_FALSE(runs->isEnabled());
    EXPECT_EQ(runs->getUserTag(), 4);
    EXPECT_EQ(runs->zOrder(), 9);
    // With equal limits the random delay is exactly 1 second, so it can be tested from both sides,
    // at 0.9 and at 1.1.
    runs->runAction(act::sequence({actionDelayRandom(1, 1), actionShow(other)}));
    player.wait(0.9);
    EXPECT_FALSE(other->isVisible());
    player.wait(0.2);
    EXPECT_TRUE(other->isVisible());
}

TEST_F(Nodes, ATrackBarMarksOneOfItsDots)
{
    const engine::Ref<QzTrackBar> bar = QzTrackBar::create();
    // Selecting before there are any dots must do no harm.
    bar->setSelectIndex(0);
    bar->setCount(3);
    bar->setSpriteFile("green.png", "four.png", 1, 9);
    EXPECT_EQ(bar->contentSize(), (Size{3 * 4 + 2 * 9, 4})) << "the mark gives the width";
    bar->setSelectIndex(0);
    bar->setSelectIndex(2);
    // Valid indexes are 0 to 2, so this call changes nothing and 2 stays selected.
    bar->setSelectIndex(3);
    EXPECT_EQ(bar->getSelectedIndex(), 2);
    EXPECT_TRUE(bar->childByTag(0)->isVisible());
    // The selected dot is hidden, as the mark takes its place. The mark has the tag -1 and lies at
    // 2 * (4 + 9) = 26.
    EXPECT_FALSE(bar->childByTag(2)->isVisible());
    EXPECT_EQ(bar->childByTag(-1)->position(), (Vec2{26, 0}));
    const auto* copy = dynamic_cast<QzTrackBar*>(bar->clone(false, false));
    EXPECT_EQ(copy->getSelectedIndex(), 2);
    // Three dots and the mark.
    EXPECT_EQ(copy->children().size(), 4u);
}

TEST_F(Nodes, ABlendEquationCountsForOneSpriteOnly)
{
    auto* scene = create<Node>();
    scene->addChild(create<ColorLayer>(Color4(255, 255, 255, 255), Size{2, 1}));
    QzSpriteBlendEquation* sprite = QzSpriteBlendEquation::create("green.png");
    sprite->setAnchor(0, 0);
    sprite->setBlendFunc({1, 1});
    // The sprite's colour is now subtracted from what lies below: (255, 255, 255) - (0, 255, 0) =
    // (255, 0, 255).
    sprite->setBlendGlFuncReverseSutract();
    scene->addChild(sprite);
    auto* last = create<Sprite>("green.png");
    // Its anchor is in the middle, so with a width of 2 it covers column 1 as well. If the
    // subtraction were still in force, it couldn't come out as pure green.
    last->setPosition(2, 0);
    scene->addChild(last);
    Canvas canvas(2, 1);
    canvas.draw(scene);
    const Color4 left = canvas.at(0, 0);
    EXPECT_EQ((Color3{left.r, left.g, left.b}), (Color3{255, 0, 255})) << "green is taken from the white below";
    const Color4 right = canvas.at(1, 0);
    EXPECT_EQ((Color3{right.r, right.g, right.b}), (Color3{0, 255, 0}));
}

class ShaderSprites : public Nodes {
protected:
    // The anchor goes to the corner so that a picture of 2 x 2 covers the whole canvas. The
    // pictures have one colour throughout, so one pixel is enough to judge by.
    template <class T>
    Color4 shown(T* sprite)
    {
        sprite->setAnchor(0, 0);
        return Canvas(2, 2).draw(sprite).at(0, 0);
    }
    Ref<Texture> red = Canvas::picture("rr\nrr"), blue = Canvas::picture("bb\nbb"), none = Canvas::picture("..\n..");
};

TEST_F(ShaderSprites, ShiftColours)
{
    // Pure red has a lightness of one half. Half a turn of the hue gives cyan, no saturation
    // leaves a gray of 255 / 2, about 128, and full lightness gives white.
    const struct {
        float hue, saturation, lightness;
        Color4 result;
    } cases[] = {
        {180, 0, 0, {0, 255, 255, 255}},
        {0, -100, 0, {128, 128, 128, 255}},
        {0, 0, 100, {255, 255, 255, 255}},
    };
    // The pictures are opaque, so both kinds of alpha must give the same colours.
    for (const bool premultiplied : {false, true}) {
        for (const auto& one : cases) {
            auto* sprite = QzSpriteShaderHSL::createWithTexture(red, premultiplied);
            sprite->setHueDelta(one.hue);
            sprite->setSaturationDelta(one.saturation);
            sprite->setLightnessDelta(one.lightness);
            const Color4 color = shown(sprite);
            EXPECT_NEAR(color.r, one.result.r, 1);
            EXPECT_NEAR(color.g, one.result.g, 1);
            EXPECT_NEAR(color.b, one.result.b, 1);
        }
    }
    EXPECT_NE(QzSpriteShader::getShader("ShaderPhotoShopHSL"), QzSpriteShader::getShader("ShaderPhotoShopHSLAlpha"));
}

TEST_F(ShaderSprites, MixTheirPictureWithAMask)
{
    const auto mixed = [this]<class T>(T* sprite, Texture* mask) {
        sprite->setMaskTexture(mask);
        return shown(sprite);
    };
    EXPECT_EQ(mixed(engine::create<QzSpriteShaderHue>(red), blue), (Color4{0, 0, 255, 255}));
    // Where the mask is transparent, the picture stays as it is.
    EXPECT_EQ(mixed(engine::create<QzSpriteShaderHue>(red), none), (Color4{255, 0, 0, 255}));
    // Screen keeps the channels that either picture has, and multiply only those that both have,
    // which for red and blue is none. Overlay leaves red alone, because its channels are all at 0
    // or at full.
    EXPECT_EQ(mixed(engine::create<QzSpriteShaderScreen>(red), blue), (Color4{255, 0, 255, 255}));
    EXPECT_EQ(mixed(engine::create<QzSpriteShaderMultiply>(red), blue), (Color4{0, 0, 0, 255}));
    EXPECT_EQ(mixed(engine::create<QzSpriteShaderOverlay>(red), blue), (Color4{255, 0, 0, 255}));
    // Red and blue are equal in saturation and lightness, so taking either from the mask changes
    // nothing.
    for (Color4 color : {mixed(engine::create<QzSpriteShaderSaturation>(red), blue),
                         mixed(engine::create<QzSpriteShaderLuminosity>(red), blue)})
        EXPECT_EQ(color, (Color4{255, 0, 0, 255}));
    EXPECT_EQ(mixed(engine::create<QzSpriteShaderColor>(red), blue), (Color4{0, 0, 255, 255}));

    auto* tinted = engine::create<QzSpriteShaderColorHSL>(Canvas::picture("ww\nww"));
    tinted->setMaskColor({255, 0, 0});
    EXPECT_NEAR(shown(tinted).r, 128, 1) << "half the lightness of white, which has no saturation";
    EXPECT_NEAR(shown(tinted).g, 128, 1);
}

TEST_F(ShaderSprites, BlurAndTurnIntoSquares)
{
    const auto drawn = [](auto* sprite) {
        sprite->setAnchor(0, 0);
        return Canvas(4, 4).draw(sprite);
    };
    const Ref<Texture> halves = Canvas::picture("rrbb\nrrbb\nrrbb\nrrbb");
    auto* blur = engine::create<QzSpriteShaderBlur>(halves);
    blur->setBlurRadius(0);
    blur->setBlurSampleNum(1);
    // Values that are too small don't get through: 0 reads back as 5, and 1 sample as 3.
    EXPECT_EQ(blur->getBlurRadius(), 5);
    EXPECT_EQ(blur->getBlurSampleNum(), 3);
    for (const Color4 middle :
         {drawn(blur).at(1, 1), drawn(engine::create<QzSpriteShaderBlurQuick>(halves)).at(1, 1)}) {
        // This pixel is red and next to the blue half, so after blurring it must hold some of
        // both.
        EXPECT_GT(middle.r, 100);
        EXPECT_GT(middle.b, 50);
    }
    auto* mosaic = engine::create<QzSpriteShaderMosaic>(Canvas::picture("rbrr\nbrrr\nggww\nggww"));
    mosaic->setMosaic(-3);
    EXPECT_EQ(mosaic->getMosaic(), 12);
    mosaic->setMosaic(2);
    const Canvas squares = drawn(mosaic);
    // The first square of 2 x 2 holds two red and two blue pixels, so its red averages 255 / 2,
    // about 128. The other squares tested are of one colour and stay unchanged.
    EXPECT_NEAR(squares.at(0, 0).r, 128, 2);
    EXPECT_EQ(squares.at(0, 0), squares.at(1, 1));
    EXPECT_EQ(squares.at(2, 2), (Color4{255, 255, 255, 255}));
    EXPECT_EQ(squares.at(0, 3), (Color4{0, 255, 0, 255}));
}

TEST(Pixels, AreFilledUpToABoundary)
{
    // Fills with green up to black and prints the result, with g for a filled pixel and a dash for
    // any other.
    const auto filled = [](const std::string& rows, Vec2 from, int tolerance = 0) {
        Image* image = Canvas::image(rows);
        QzGraphics::fillColor(image, from, {0, 255, 0, 255}, {{0, 0, 0, 255}}, tolerance);
        std::string result;
        for (int y = 0; y < image->height(); ++y) {
            for (int x = 0; x < image->width(); ++x)
                result += QzGraphics::getImagePointColor(image, x, y) == Color4{0, 255, 0, 255} ? 'g' : '-';
            result += '\n';
        }
        return result;
    };
    const std::string plain = "wwwww\nwwwww\nwwwww\nwwwww\nwwwww";
    EXPECT_EQ(filled(plain, {2, 2}), "-----\n-ggg-\n-ggg-\n-ggg-\n-----\n");
    EXPECT_EQ(filled(plain, {2, 0}), "-ggg-\n-ggg-\n-ggg-\n-ggg-\n-----\n");
    // A start outside the image is moved to the nearest pixel, here (0, 4). The filling then
    // begins in the bottom row, at the edge column.
    EXPECT_EQ(filled(plain, {-9, 99}), "-----\n-ggg-\n-ggg-\n-ggg-\ngggg-\n");
    // White and black differ by 3 * 255 = 765 even when all channels are added up, which is less
    // than 800.
    EXPECT_EQ(filled(plain, {2, 2}, 800), "-----\n-----\n-----\n-----\n-----\n") << "everything is like the boundary";
    // The filling has to go round the black pixel in the centre and must not leave the ring.
    EXPECT_EQ(filled("wwwwwwww\nwkkkkkww\nwkwwwkww\nwkwkwkww\nwkwwwkww\nwkkkkkww\nwwwwwwww", {2, 2}),
              "--------\n--------\n--ggg---\n--g-g---\n--ggg---\n--------\n--------\n");

    Image* image = create<Image>(1, 1);
    QzGraphics::setImagePointColor(image, 0, 0, {200, 100, 50, 128});
    // A point outside the image is ignored.
    QzGraphics::setImagePointColor(image, 5, 5, {1, 1, 1, 1});
    QzGraphics::blendAlpha(image);
    // Each colour is multiplied by 128 / 255, so 200 becomes 100, and alpha stays. Going back
    // gives 100 * 255 / 128, about 199, hence the tolerance below.
    EXPECT_EQ(QzGraphics::getImagePointColor(image, 0, 0), (Color4{100, 50, 25, 128}));
    QzGraphics::unblendAlpha(image);
    EXPECT_NEAR(QzGraphics::getImagePointColor(image, 0, 0).r, 200, 2);
}

} // namespace
