/*
 * Covers the window while something is awaited and takes the touches meant for what lies below.
 * init builds the colour, the panel and a ring of dots once; show and hide then only switch
 * visibility and actions, and shown_ makes repeated calls harmless. The cover works as soon as
 * show is called, while panel and dots wait for Patience.
 */
#include "Classes/common/scene/CoverLayer.h"

#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Twelve places on a circle of radius 60, 30 degrees apart and in clockwise order. show takes a
// dot's delay from its index, so the order makes the light run round.
constexpr Vec2 dotPlaces[] = {{-30, -51.9f}, {-51.95f, -29.95f}, {-60, 0}, {-51.9f, 30}, {-29.95f, 51.95f}, {0, 60},
                              {30, 51.9f},   {51.95f, 29.95f},   {60, 0},  {51.9f, -30}, {29.95f, -51.95f}, {0, -60}};
constexpr float Patience = 0.25f; // shorter waits show nothing
constexpr float Tail = 0.7f;

// Without its picture it is there, too: it has to cover.
QzSprite* picture(const char* file, Vec2 position)
{
    QzSprite* sprite = QzSprite::create(file);
    if (!sprite) sprite = QzSprite::create();
    sprite->setPosition(position);
    return sprite;
}

} // namespace

CoverLayer* CoverLayer::create(Color4 color) { return engine::create<CoverLayer>(color); }

bool CoverLayer::init(Color4 color)
{
    if (!QzLayer::init()) return false;
    const Size window = View::get().windowSize();
    const Vec2 middle{window.width / 2, window.height / 2};
    setContentSize(window);
    setIgnoresAnchor(false);
    setPosition(middle);

    noClickMoveEffect();
    // The touch is accepted over the whole window and swallowed, so it goes no further.
    setTouchSwallowsTouches(true);
    setCustomizeTouchRect({{}, window}, true);
    setOnTouchAble([](Node*, QzTouchEvent&) { return true; });
    setOnWillMoveTo([](Node*, QzTouchEvent&) { return false; });

    addChild(engine::create<ColorLayer>(color, window), 100);
    panel_ = picture("button/waitingbg.png", middle);
    panel_->setOpacity(180);
    addChild(panel_, 100);
    for (const Vec2 place : dotPlaces) {
        dots_.push_back(picture("button/dots.png", middle + place));
        addChild(dots_.back(), 200);
    }
    return true;
}

void CoverLayer::show(bool animated)
{
    if (shown_) return;
    shown_ = true;
    // Comes before the check of animated, so a cover without animation shows no dots or panel left
    // from last time.
    for (QzSprite* dot : dots_) dot->setOpacity(0);
    panel_->setVisible(false);
    setVisible(true);
    if (!animated) return;

    panel_->stopAllActions();
    panel_->runAction(act::sequence({act::delay(Patience), act::show()}));
    const auto count = static_cast<int>(dots_.size());
    for (int i = 0; i < count; ++i) {
        QzSprite* dot = dots_[i];
        dot->stopAllActions();
        // Dot 0 starts at 21, dot 5 at 127 and dot 11 at 255. Each fades out, then flashes up when
        // its turn comes: dot 6 does so 0.35 seconds after dot 0, half of Tail.
        const auto setOpacity = [dot](int opacity) {
            return act::call([dot, opacity] { dot->setOpacity(static_cast<uint8_t>(opacity)); });
        };
        // The endless part starts only after the lead-in, through a call. The Ref in that call
        // keeps the action alive until then.
        Action* turning = act::repeatForever(act::sequence({act::fadeOut(Tail), setOpacity(255)}));
        dot->runAction(
            act::sequence({act::delay(Patience), setOpacity(255 * (i + 1) / count),
                           act::fadeOut(Tail * static_cast<float>(i) / static_cast<float>(count)), setOpacity(255),
                           act::call([dot, turning = Ref(turning)] { dot->runAction(turning); })}));
    }
}

void CoverLayer::hide()
{
    if (!shown_) return;
    shown_ = false;
    for (QzSprite* dot : dots_) {
        dot->setOpacity(0);
        dot->stopAllActions();
    }
    // Also drops a delayed appearance that is still pending when the wait was short.
    panel_->stopAllActions();
    setVisible(false);
}
