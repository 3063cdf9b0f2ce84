#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>
#include <vector>

class QzSprite;
namespace guides {
class Comment;
}

// The scripted guide that runs in a scene, and how far it has come.
class GuideCommand : public Object {
public:
    static GuideCommand* create(const std::string& name, int lastStep);
    bool init() { return true; }
    // Without drawing, and no further than to the last step.
    void advance(int steps = 1) { step = std::min(step + steps, lastStep); }

    std::string name;
    int step = 0, lastStep = 0;
};

// The overlay on which scripted guides draw. It takes every touch and the back key. Places are in world space.
class GuideLayer : public QzLayer {
public:
    static GuideLayer* create(uint8_t opacity);
    bool init(uint8_t opacity);

    // --- taps; the handler hears of them only while they are enabled, which they aren't at first ---

    void setSwallowLayerClickEvent(TouchCallback handler) { onTap_ = std::move(handler); }
    void setSwallowLayerEnabled(bool enabled) { takesTaps_ = enabled; }
    bool isSwallowLayerEnabled() const { return takesTaps_; }
    // Off for so long, then on.
    void delaySwallowLayerClick(float seconds);
    // Touches beside this rectangle reach the scene.
    void adjustSwallowLayer(const Rect& rect);

    // --- comments; a speaker stays once she is there ---

    void showFloatingComment(Vec2 position, const std::string& speaker, const std::string& text);
    // And the arrow.
    void hideFloatingComment();
    void showBottomComment(const std::string& speaker, const std::string& text);
    void hideBottomComment();

    // --- the finger ---

    // With a negative rotation it is turned by the quarter of the screen in which it is.
    void showFingerSprite(Vec2 position, const std::string& picture, float rotation, float circleScale,
                          bool withCircles);
    // It taps again and again, coming this far; without an offset as suits its quarter. The time is the circles'.
    void playFingerTouchEffect(Vec2 offset, float duration);
    void stopFingerTouchEffect();
    void showFingerParticleEffect();
    void playFingerLongPressEffect(Vec2 offset);
    void stopFingerLongPressEffect();
    // Null before the first one. Its saved position is what it points at.
    QzSprite* finger() const { return finger_; }

    // --- other marks ---

    void showArrowSprite(Vec2 position, float rotation);
    void showRectTipsView(Vec2 middle, Size size);
    void hideRectTipsView();
    void addParticle(const std::string& file, Vec2 position);
    void removeAllParticles();

    // Hides all of the above.
    void clear();

private:
    QzSprite* addAtFinger(const char* picture, float scale, int zOrder);
    void removeTapParticle();

    TouchCallback onTap_;
    bool takesTaps_ = false;
    // Children
    QzLayer* swallow_ = nullptr;
    guides::Comment *floating_ = nullptr, *bottom_ = nullptr;
    QzSprite *finger_ = nullptr, *arrow_ = nullptr;
    std::vector<QzSprite*> circles_, rings_;
    Node* frame_ = nullptr;
    std::vector<Weak<Node>> particles_;
    Vec2 usualStroke_;
};
