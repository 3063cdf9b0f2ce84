/*
 * Fills in a part of a layout by the names of its nodes. Each method looks its node up again and
 * does nothing when it is missing, so a LayoutPart without a root can be used like any other.
 * Labels written on a place are found through that place's user object.
 */
#include "Classes/common/widgets/LayoutPart.h"

#include "Classes/common/widgets/Bar.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

LayoutPart LayoutPart::copy(QzLayer* design, Node* parent)
{
    Node* copy = design->clone(false, true)->nodeInstance();
    copy->useAnchor(0, 0);
    copy->setPosition(0, 0);
    // The design itself may be hidden, as a mere pattern for its copies.
    copy->setVisible(true);
    parent->addChild(copy);
    return LayoutPart(copy);
}

QzSprite* LayoutPart::sprite(std::string_view name) const { return find<QzSprite>(name); }

void LayoutPart::show(std::string_view name, bool visible) const
{
    Node* node = find(name);
    if (!node) return;
    node->setVisible(visible);
    // The label is switched separately, so that it doesn't stay behind when its place is hidden.
    if (auto* label = node->userObjectAs<Label>()) label->setVisible(visible);
}

Label* LayoutPart::write(std::string_view name, const std::string& text) const
{
    auto* place = find<QzLayer>(name);
    // Without this, an empty text would go to writeOn even where no label was ever written. With a
    // label present it does go there, to clear it.
    if (!place || (text.empty() && !place->userObject())) return nullptr; // there is nothing to clear
    return UILabelHelper::writeOn(place, text);
}

Label* LayoutPart::writeOwnText(std::string_view name) const
{
    auto* place = find<QzLayer>(name);
    return place ? UILabelHelper::writeOwnText(place) : nullptr;
}

void LayoutPart::showPicture(std::string_view name, const std::string& file) const
{
    QzSprite* picture = sprite(name);
    if (!picture) return;
    // Set before loading, as it is the new texture that could change the size.
    if (auto* stretched = dynamic_cast<QzSpriteImageView*>(picture)) stretched->keepContentSize(true);
    picture->loadSpriteTexture(file);
}

void LayoutPart::onClick(std::string_view name, const QzBase::TouchCallback& onClick, bool swallows) const
{
    QzBase* node = QzBase::convertToQzBase(find(name));
    if (!node) return;
    node->noClickMoveEffect();
    node->setTouchSwallowsTouches(swallows);
    node->setOnClick(onClick);
}

ProgressNode* LayoutPart::bar(std::string_view name) const
{
    QzSprite* full = sprite(name);
    return full ? barOf(full) : nullptr;
}
