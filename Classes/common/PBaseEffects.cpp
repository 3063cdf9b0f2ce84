/*
 * Connects dress-up buttons to their click handlers; the other effect, menu and particle calls
 * change nothing.
 */
#include "Classes/common/PBase.h"

#include "framework/QzSprite.h"

void PBase::setQzSpriteTouchEffact(QzSprite*, const std::string&) {}
void PBase::addQzSpriteTouchDefEffact(QzSprite*) {}
void PBase::setDressUpButtonTouchEvents(QzSprite* sprite, TouchCallback onClick)
{
    // The sprite takes over the callback and is used unchecked, so it must not be null.
    sprite->setOnClick(std::move(onClick));
}
void PBase::adaptCategoryMenu(QzLayer*, float) {}
void PBase::adaptItemMenu(QzLayer*, float) {}
void PBase::playParticle(const std::string&, Node*, Vec2, int, int) {}
void PBase::repeatPlayParticle(const std::string&, Node*, Vec2, float, float, int, int) {}
