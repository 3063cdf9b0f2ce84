/*
 * Draws the marks of scripted guides over a scene: comments, a finger with its effects, an arrow,
 * a frame and particles. All are children of one layer, stacked by ZOrder above a touch layer and
 * a dimming layer that init creates. Comments, arrow and finger are made at first use and hidden
 * rather than removed, while the frame and particles are removed. The finger effects need
 * showFingerSprite before them, because it sets the place, the visibility and the usual stroke
 * that they start from.
 */
#include "Classes/common/guides/GuideLayer.h"

#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/scene/PBase.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "engine/nodes/Particles.h"
#include "framework/nodes/QzSprite.h"

using guides::Comment;

namespace {

// The gaps leave room for marks that are placed relative to another: circles and rings take RingZ,
// RingZ - 10 and RingZ - 20, which keeps them above TapZ and below the finger.
enum ZOrder {
    SwallowZ = 100,
    DimZ = 200,
    ArrowZ = 400,
    FloatingZ = 500,
    BottomZ = 600,
    FrameZ = 960,
    TapZ = 970,
    RingZ = 990, // the innermost
    FingerZ = 1000,
    GlitterZ = 2000,
};
constexpr int FloatingTag = 3604, BottomTag = 3605, FloatingStyle = 1016, BottomStyle = 1029;
constexpr int ClickDelayAction = 1;
constexpr float Stroke = 0.5f; // seconds

// Falls back on an empty sprite when the picture can't be loaded, so callers can place and animate
// the result without a test.
QzSprite* spriteOf(const std::string& file)
{
    QzSprite* sprite = QzSprite::create(file);
    return sprite ? sprite : QzSprite::create();
}

// Accepts null, which lets clear run before anything was shown. The node stays a child and keeps
// the position and scale at which its actions were stopped.
void putAway(Node* node)
{
    if (!node) return;
    node->stopAllActions();
    node->setVisible(false);
}

} // namespace

GuideCommand* GuideCommand::create(const std::string& name, int lastStep)
{
    auto* command = engine::create<GuideCommand>();
    command->name = name;
    command->lastStep = lastStep;
    return command;
}

GuideLayer* GuideLayer::create(uint8_t opacity) { return engine::create<GuideLayer>(opacity); }

bool GuideLayer::init(uint8_t opacity)
{
    if (!QzLayer::init()) return false;
    const Size window = View::get().windowSize();
    swallow_ = engine::create<QzLayer>();
    // Needs swallow_, so it can't move above its creation.
    adjustSwallowLayer({{}, window});
    swallow_->noClickMoveEffect();
    swallow_->setTouchSwallowsTouches(true);
    swallow_->setOnClick([this](Node* node, QzTouchEvent& event) {
        // Calls a copy, since the handler may set another one through setSwallowLayerClickEvent
        // while it runs, which would destroy the function being executed.
        if (const TouchCallback handler = onTap_; takesTaps_ && handler) handler(node, event);
    });
    addChild(swallow_, SwallowZ);
    addChild(engine::create<ColorLayer>(Color4{0, 0, 0, opacity}, window), DimZ);
    guides::holdBackKey(this);
    return true;
}

// --- taps ---

void GuideLayer::delaySwallowLayerClick(float seconds)
{
    setSwallowLayerEnabled(false);
    // Drops a delay that is still running, so the latest call counts. After a call with 2 seconds
    // and another with 3 one second later, taps come on at 4 seconds, not at 2.
    stopActionsByTag(ClickDelayAction);
    runAction(act::sequence({act::delay(seconds), act::call([this] { setSwallowLayerEnabled(true); })}))
        ->setTag(ClickDelayAction);
}

void GuideLayer::adjustSwallowLayer(const Rect& rect)
{
    // The position carries the origin, so the touch rectangle, being in the layer's own space,
    // starts at zero. For a rectangle of 300 x 80 at (100, 200) the layer moves to (100, 200) and
    // takes touches from (0, 0) to (300, 80).
    swallow_->setPosition(rect.origin());
    swallow_->setContentSize(rect.size());
    swallow_->setCustomizeTouchRect({{}, rect.size()}, true);
}

// --- comments ---

void GuideLayer::showFloatingComment(Vec2 position, const std::string& speaker, const std::string& text)
{
    if (!floating_)
        addChild(floating_ = engine::create<Comment>(Comment::Floating, speaker, FloatingStyle), FloatingZ,
                 FloatingTag);
    floating_->setText(text);
    floating_->floatAt(position);
    floating_->setVisible(true);
}

void GuideLayer::hideFloatingComment()
{
    putAway(floating_);
    putAway(arrow_);
}

void GuideLayer::showBottomComment(const std::string& speaker, const std::string& text)
{
    if (!bottom_)
        addChild(bottom_ = engine::create<Comment>(Comment::Bottom, speaker, BottomStyle), BottomZ, BottomTag);
    bottom_->setText(text);
    bottom_->setVisible(true);
}

void GuideLayer::hideBottomComment() { putAway(bottom_); }

// --- the finger ---

void GuideLayer::showFingerSprite(Vec2 position, const std::string& picture, float rotation, float circleScale,
                                  bool withCircles)
{
    // Has to come before the finger is removed, because the sparks are found through the finger's
    // user object.
    removeTapParticle();
    if (finger_) finger_->removeFromParent();
    // Emptying rings_ matters beyond the cleanup: playFingerLongPressEffect makes new rings only
    // when there are none, and these have to lie at the new finger.
    for (auto* sprites : {&circles_, &rings_})
        for (QzSprite* sprite : std::exchange(*sprites, {})) sprite->removeFromParent();

    const Size window = View::get().windowSize();
    const bool isRight = position.x > window.width / 2, isHigh = position.y > window.height / 2;
    // The stroke leads towards the middle of the screen. In a window of 640 x 1136, a finger at
    // (500, 900) gets (-15, -10) and the rotation 0, one at (100, 200) gets (15, 10) and 180.
    usualStroke_ = {isRight ? -15.f : 15.f, isHigh ? -10.f : 10.f};
    const float usualRotation = isHigh ? (isRight ? 0 : 270) : (isRight ? 90 : 180);

    finger_ = spriteOf(picture);
    finger_->setName("guide_finger");
    finger_->setAnchor(0.15f, 0.95f);
    finger_->setScale(PBase::isAdaptOnResolution(true) ? 1 : 0.9f);
    finger_->setRotation(rotation < 0 ? usualRotation : rotation);
    finger_->setPosition(position);
    // Keeps the target, as the effects move the finger away from it.
    finger_->saveCurrentPosition();
    addChild(finger_, FingerZ);
    if (withCircles)
        circles_ = {addAtFinger("guide_finger_circle001", circleScale, RingZ),
                    addAtFinger("guide_finger_circle002", circleScale, RingZ - 10)};
}

// The sprite becomes a child of the layer, not of the finger, and so stays in place while the
// finger moves. The finger must have its position already.
QzSprite* GuideLayer::addAtFinger(const char* picture, float scale, int zOrder)
{
    QzSprite* sprite = spriteOf(std::string("game/ui/system/guide/") + picture + ".png");
    sprite->setScale(scale);
    sprite->setPosition(finger_->position());
    addChild(sprite, zOrder);
    return sprite;
}

void GuideLayer::playFingerTouchEffect(Vec2 offset, float duration)
{
    if (!finger_) return;
    if (offset == Vec2{}) offset = usualStroke_;
    // Saved before the finger steps back. With the target (500, 900) and the stroke (-15, -10) it
    // starts at (515, 910), reaches the target after half a second, sparks there and returns.
    finger_->saveCurrentPosition();
    finger_->setPosition(finger_->position() - offset);
    finger_->runAction(act::repeatForever(
        act::sequence({act::moveBy(Stroke, offset), act::call([this] { showFingerParticleEffect(); }),
                       act::moveBy(Stroke, -offset)})));
    // The first circle shrinks to 0.2 of its scale and the second to 0.25, each then growing back
    // to the scale it has now.
    for (float least = 0.2f; QzSprite * circle : circles_) {
        circle->runAction(
            act::repeatForever(act::sequence({act::scaleTo(duration, circle->scale() * least), act::delay(0.3f),
                                              act::scaleTo(duration, circle->scale()), act::delay(0.3f)})));
        least += 0.05f;
    }
}

void GuideLayer::stopFingerTouchEffect()
{
    putAway(finger_);
    removeTapParticle();
    for (QzSprite* circle : circles_) putAway(circle);
}

void GuideLayer::showFingerParticleEffect()
{
    removeTapParticle();
    auto* sparks = finger_ ? engine::create<Particles>("particles/tap.plist") : nullptr;
    if (!sparks) return;
    sparks->setPosition(finger_->position());
    addChild(sparks, TapZ);
    // The sparks are children of the layer, and this is how removeTapParticle finds them again.
    finger_->setUserObject(sparks);
}

void GuideLayer::removeTapParticle()
{
    if (!finger_) return;
    if (auto* sparks = finger_->userObjectAs<Node>()) sparks->removeFromParent();
    finger_->setUserObject(nullptr);
}

void GuideLayer::playFingerLongPressEffect(Vec2 offset)
{
    constexpr float Pressed = 0.85f, Spreading = 1.5f;
    if (!finger_) return;
    const float scale = finger_->scale(), least = scale * Pressed;
    if (rings_.empty())
        rings_ = {addAtFinger("longpress_001", scale * 0.75f, RingZ), addAtFinger("longpress_002", least, RingZ - 10),
                  addAtFinger("longpress_003", least, RingZ - 20)};
    // Hides the rings and ends their earlier actions; each is shown again by its own sequence.
    for (QzSprite* ring : rings_) putAway(ring);
    finger_->runAction(act::sequence({act::moveBy(Stroke, offset), act::scaleTo(Stroke, least)}));

    // Captures by value, because it is called from an action after this method has returned. For a
    // finger of scale 1, least is 0.85: the second ring grows to 1.275 and the third to 1.53 while
    // fading to 108. Scale and opacity are reset while the ring is hidden, so the jump isn't seen.
    const auto spread = [=](QzSprite* ring, float most, uint8_t opacity) {
        ring->runAction(act::repeatForever(act::sequence(
            {act::show(), act::group({act::scaleTo(Spreading, least * most), act::fadeTo(Spreading, opacity)}),
             act::hide(), act::scaleTo(0, least * Pressed), act::fadeTo(0, 255)})));
    };
    // Waits until the finger has made its move, then swells for half a second; the other two rings
    // start after that, one second in.
    rings_[0]->runAction(act::sequence(
        {act::delay(Stroke), act::show(), act::scaleTo(Stroke, rings_[0]->scale() * 1.2f), act::call([this, spread] {
             spread(rings_[1], 1.5f, 255);
             spread(rings_[2], 1.8f, 108);
         })}));
}

void GuideLayer::stopFingerLongPressEffect()
{
    putAway(finger_);
    for (QzSprite* ring : rings_) putAway(ring);
}

// --- other marks ---

void GuideLayer::showArrowSprite(Vec2 position, float rotation)
{
    if (!arrow_) addChild(arrow_ = spriteOf("game/ui/system/guide/guide_arrow.png"), ArrowZ);
    arrow_->setAnchor(1, 0.92f);
    arrow_->setPosition(position);
    arrow_->setRotation(rotation);
    arrow_->setVisible(true);
}

void GuideLayer::showRectTipsView(Vec2 middle, Size size)
{
    // One frame at a time: the old one has to go before frame_ is overwritten.
    hideRectTipsView();
    addChild(frame_ = guides::createFocusFrame({middle - Vec2{size.width, size.height} / 2, size}), FrameZ);
}

void GuideLayer::hideRectTipsView()
{
    if (frame_) std::exchange(frame_, nullptr)->removeFromParent();
}

void GuideLayer::addParticle(const std::string& file, Vec2 position)
{
    auto* glitter = engine::create<Particles>(file);
    if (!glitter) return;
    glitter->setRemovesWhenFinished(true);
    glitter->setPosition(position);
    addChild(glitter, GlitterZ);
    // Held weakly, since the particles remove themselves when they finish.
    particles_.emplace_back(glitter);
}

void GuideLayer::removeAllParticles()
{
    for (const Weak<Node>& glitter : std::exchange(particles_, {}))
        if (glitter) glitter->removeFromParent();
}

// Leaves the touch layer, the dimming and the tap handler as they are, so the overlay still takes
// touches afterwards.
void GuideLayer::clear()
{
    hideFloatingComment();
    hideBottomComment();
    stopFingerTouchEffect();
    stopFingerLongPressEffect();
    hideRectTipsView();
    removeAllParticles();
}
