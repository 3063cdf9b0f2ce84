/*
 * Answers requests to decorate a scene without changing it. Methods that would hand back a sprite,
 * label or button return null, and the others leave their arguments as they are.
 */
#include "Classes/common/PBase.h"

QzSprite* PBase::copyJsonSprite(QzLayerJson*, const std::string&) { return nullptr; }
QzSpriteImageView* PBase::copyJsonScale9Sprite(QzLayerJson*, const std::string&) { return nullptr; }
void PBase::addSiblingSpriteOnNode(QzSprite*, Node*, int, int) {}
// Both overloads return null, so a caller must test the label before setting anything on it.
Label* PBase::addSiblingLabelOnNode(const std::string&, Node*, const std::string&, float, Color4, int, int)
{
    return nullptr;
}
Label* PBase::addSiblingLabelOnNode(const std::string&, Node*, int, int, int) { return nullptr; }
void PBase::addMaskOnButton(QzSprite*, Color4) {}
void PBase::removeMaskOnButton(QzSprite*) {}
void PBase::setCountOnButton(QzSprite*, Node*, int, float, bool) {}
void PBase::showRedTipsInButton(QzSprite*, Node*, bool, float, bool, Vec2) {}
void PBase::showRedTipsInButton(QzSprite*, Node*, bool, const std::string&, float, bool, Vec2) {}
void PBase::showRedPotEffect(QzSprite*) {}
void PBase::showSelectEffect(QzSprite*) {}
// Null for any number and name; a click handler can't be attached without a check.
TextButton* PBase::createTextButton(int, QzLayerJson*, const std::string&) { return nullptr; }
void PBase::enlargeButtonTouchRect(QzBase*, float, float) {}
