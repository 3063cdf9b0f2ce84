/*
 * Gives sprites their pressed look, fits menus to the visible part of the screen and plays
 * particles. With the default effect a press adds a veil to the sprite, and the end of the touch
 * takes it off again. Repeated particles run as actions of this node, so no handle has to be kept
 * for them.
 */
#include "Classes/common/scene/PBase.h"

#include "engine/animation/Action.h"
#include "engine/nodes/Particles.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr Color4 Veil{255, 255, 255, 72};

void unveil(Node* button) { PBase::removeMaskOnButton(dynamic_cast<QzSprite*>(button)); }

} // namespace

// --- pressed buttons ---

void PBase::setQzSpriteTouchEffact(QzSprite* sprite, const std::string& pressedPicture)
{
    const auto showing = [sprite](const std::string& picture) {
        return [sprite, picture](Node*, QzTouchEvent&) {
            sprite->loadSpriteTexture(picture);
            return true;
        };
    };
    sprite->setOnTouchAble(showing(pressedPicture));
    // The name is read now, so the sprite must already have its resting picture; one loaded later
    // gives way to this one at the next release.
    sprite->setOnTouchEnded(showing(sprite->getSpriteFileName()));
}

void PBase::addQzSpriteTouchDefEffact(QzSprite* sprite)
{
    sprite->setOnTouchAble([sprite](Node*, QzTouchEvent&) {
        addMaskOnButton(sprite, Veil);
        return true;
    });
    sprite->setOnTouchEnded([](Node* node, QzTouchEvent&) { unveil(node); });
}

void PBase::setDressUpButtonTouchEvents(QzSprite* sprite, TouchCallback onClick)
{
    sprite->noClickMoveEffect();
    addQzSpriteTouchDefEffact(sprite);
    sprite->setOnWillMoveTo([](Node*, QzTouchEvent& event) {
        // Sliding off ends the touch without waiting for the finger to lift. The click flag is
        // cleared first, so that whatever runs at the end sees it cleared.
        if (!event.owner->containsTouchLocation(event.touch)) {
            event.setIsClick(false);
            event.owner->endThisTouch(event.touch);
        }
        return false;
    });
    sprite->setOnClick([onClick = std::move(onClick)](Node* node, QzTouchEvent& event) {
        unveil(node); // it may be about to take a picture of the screen
        onClick(node, event);
    });
}

// --- menus ---

void PBase::adaptCategoryMenu(QzLayer* menu, float scale)
{
    menu->setScale(scale);
    auto* area = need<QzLayer>("category_rect");
    // A width of 800 at scale 0.8 becomes 1000, which is drawn as 800 again, while the height
    // shrinks with the menu. Each call divides the width anew, so call this once per menu.
    area->setContentSize({area->contentSize().width / scale, area->contentSize().height});
    auto* more = need<QzSprite>("more_button");
    more->setPositionWorld({m_visibleRect.right(), more->getPositionWorld().y});
}

void PBase::adaptItemMenu(QzLayer* list, float)
{
    const float bottom = list->toNode(m_visibleOrigin).y;
    auto* area = need<QzLayer>("item_scroll_rect");
    // The top edge stays: a height of 900 with the visible bottom at 40 gives 860, starting at 40.
    area->setContentSize({list->contentSize().width, list->contentSize().height - bottom});
    area->setY(bottom);
}

// --- particles ---

void PBase::playParticle(const std::string& file, Node* parent, Vec2 position, int zOrder, int tag)
{
    auto* particles = engine::create<Particles>(file);
    if (!particles) return;
    particles->setPosition(position);
    particles->setFollows(true);
    particles->setRemovesWhenFinished(true);
    if (tag > 0) particles->setTag(tag);
    parent->addChild(particles, zOrder);
}

void PBase::repeatPlayParticle(const std::string& file, Node* parent, Vec2 position, float firstDelay, float interval,
                               int zOrder, int tag)
{
    // The parent may go before this node does; the timer then runs on without playing.
    const auto play = [this, file, parent = Weak<Node>(parent), position, zOrder, tag] {
        if (parent) playParticle(file, parent, position, zOrder, tag);
    };
    runAction(act::sequence(
        {act::delay(firstDelay), act::call([this, play, interval] {
             // A first delay of 1 and an interval of 3 play at about 1.1, 4.2 and 7.3 seconds.
             runAction(act::repeatForever(act::sequence({act::delay(0.1f), act::call(play), act::delay(interval)})));
         })}));
}
