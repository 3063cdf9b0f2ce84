/*
 * Puts extra nodes on a screen built from a layout: copies, labels and text buttons where a
 * placeholder stands, and veils, counts, red dots and flashes on buttons. The placeholder gives a
 * new sibling its anchor, position, parent and the base for its z-order. Veils, counts and dots
 * are kept in no field; later calls look them up among the children by tag, so other children
 * there must not use those tags.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Log.h"
#include "engine/nodes/Clipping.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// A button has a count or a dot, never both.
constexpr int VeilTag = 2424, BadgeTag = 24545;
constexpr int OnButtonZ = 2000;
constexpr int SpriteRise = 5, LabelRise = 10; // above the placeholder's z-order
constexpr int CountStyle = 7004, LargeCountStyle = 7005;
constexpr char RedDot[] = "game/ui/common/icon/reddot_icon.png";

// The node becomes a sibling of the placeholder, which must already have a parent. Scale and
// rotation are not taken over, and a tag of 0 or less is not set.
void placeLike(Node* node, Node* placeholder, int tag, int zOrder)
{
    node->useAnchor(placeholder->anchor());
    node->setPosition(placeholder->position());
    if (tag > 0) node->setTag(tag);
    placeholder->parent()->addChild(node, zOrder);
}

// On the button itself at this part of its size, or where the placeholder is.
void addBadge(Node* badge, QzSprite* button, Node* placeholder, float factor)
{
    if (placeholder) return placeLike(badge, placeholder, BadgeTag, placeholder->zOrder());
    const Size size = button->contentSize() * factor;
    badge->setPosition(size.width, size.height);
    button->addChild(badge, OnButtonZ, BadgeTag);
}

Node* badgeOf(QzSprite* button, Node* placeholder)
{
    Node* host = button ? button : placeholder ? placeholder->parent() : nullptr;
    return host ? host->childByTag(BadgeTag) : nullptr;
}

} // namespace

// --- copies and neighbours of layout nodes ---

QzSprite* PBase::copyJsonSprite(const QzLayerJson* layout, const std::string& name)
{
    const QzSprite* source = layout->getSubSprite(name);
    QzSprite* copy = source ? QzSprite::create(source->getSpriteFileName()) : nullptr;
    if (!copy) return nullptr;
    copyNodeTransform(copy, source);
    copy->setIgnoresAnchor(false);
    return copy;
}

QzSpriteImageView* PBase::copyJsonScale9Sprite(const QzLayerJson* layout, const std::string& name)
{
    QzSpriteImageView* source = layout->getSubImageView(name);
    if (!source) return nullptr;
    auto* copy = dynamic_cast<QzSpriteImageView*>(source->clone(false, false)->nodeInstance());
    copy->setScale(1);
    copy->setZOrder(source->zOrder());
    return copy;
}

void PBase::addSiblingSpriteOnNode(QzSprite* sprite, Node* placeholder, int tag, int zOrder)
{
    // Sprites rise by 5 and labels by 10, so a label lies over a sprite on the same placeholder:
    // at z-order 3 they get 8 and 13. A z-order above 0 is used as it is.
    placeLike(sprite, placeholder, tag, zOrder > 0 ? zOrder : placeholder->zOrder() + SpriteRise);
}

Label* PBase::addSiblingLabelOnNode(const std::string& text, Node* placeholder, const std::string& font, float size,
                                    Color4 color, int tag, int zOrder)
{
    Label* label = TextHelper::createLabel(text, font, size, color);
    placeLike(label, placeholder, tag, zOrder > 0 ? zOrder : placeholder->zOrder() + LabelRise);
    return label;
}

Label* PBase::addSiblingLabelOnNode(const std::string& text, Node* placeholder, int labelStyle, int tag, int zOrder)
{
    Label* label = UILabelHelper::createLabelWithConfig(text, labelStyle);
    placeLike(label, placeholder, tag, zOrder > 0 ? zOrder : placeholder->zOrder() + LabelRise);
    return label;
}

TextButton* PBase::createTextButton(int buttonStyle, QzLayerJson* layout, const std::string& font)
{
    TextButton* button = TextButton::createFromConfig(buttonStyle, font);
    // The style number also names the layer in the layout: style 12 looks for button_12.
    const std::string name = "button_" + std::to_string(buttonStyle);
    if (QzLayer* placeholder = layout->getSubLayer(name)) {
        placeLike(button, placeholder, 0, placeholder->zOrder());
        placeholder->setUserObject(button);
    } else {
        Log::print(Log::Error, LogTag, "%s has no layer %s", layout->getJsonFileName().c_str(), name.c_str());
        // The caller still gets a button that has a parent, only unseen, so the gap shows up in
        // the log.
        button->setVisible(false);
        layout->addChild(button);
    }
    return button;
}

// --- a veil in the shape of a button ---

void PBase::addMaskOnButton(QzSprite* button, Color4 color)
{
    if (button->childByTag(VeilTag)) return;
    const Size size = button->contentSize();
    Node* shape = button->clone(false, true)->nodeInstance();
    shape->setVisible(true);
    // The copy ends up inside the button, where the button's own transform applies already. Left
    // as cloned, a button at scale 0.8 would have a stencil at 0.64.
    shape->setAnchor(0.5f, 0.5f);
    shape->setPosition(size.width / 2, size.height / 2);
    shape->setScale(1);
    shape->setRotation(0);
    auto* veil = engine::create<ClippingNode>(shape);
    // The color layer is a full rectangle that the stencil cuts to the picture. Pixels with an
    // alpha below 0.1 don't count, so transparent corners stay free.
    veil->setAlphaThreshold(0.1f);
    veil->addChild(engine::create<ColorLayer>(color, size));
    button->addChild(veil, OnButtonZ, VeilTag);
}

void PBase::removeMaskOnButton(QzSprite* button)
{
    if (Node* veil = button->childByTag(VeilTag)) veil->removeFromParent();
}

// --- counts and dots ---

void PBase::setCountOnButton(QzSprite* button, Node* placeholder, int count, float factor, bool large)
{
    auto* badge = dynamic_cast<LabelScale9Layer*>(badgeOf(button, placeholder));
    // Comes before the early return, so that a count dropping to 0 hides the badge that is there.
    // Counts of 3, 0 and 5 create it with 3, hide it, then show it again with 5.
    if (badge) badge->setVisible(count > 0);
    if (count <= 0) return;
    const std::string text = std::to_string(count);
    if (badge) return badge->setLabelText(text);
    badge = LabelScale9Layer::create("game/ui/common/icon/count_icon.png", text, large ? LargeCountStyle : CountStyle,
                                     {10, 2});
    badge->setMinSizeBySelfBgSprite();
    badge->setIgnoresAnchor(false);
    addBadge(badge, button, placeholder, factor);
}

void PBase::showRedTipsInButton(QzSprite* button, Node* placeholder, bool show, float factor, bool doubleSize,
                                Vec2 offset)
{
    showRedTipsInButton(button, placeholder, show, RedDot, factor, doubleSize, offset);
}

void PBase::showRedTipsInButton(QzSprite* button, Node* placeholder, bool show, const std::string& picture,
                                float factor, bool doubleSize, Vec2 offset)
{
    if (picture.empty()) return;
    auto* dot = dynamic_cast<QzSprite*>(badgeOf(button, placeholder));
    // A dot with the same picture is used again, and then factor, doubleSize and offset no longer
    // matter.
    if (dot && dot->getSpriteFileName() != picture) {
        dot->removeFromParent();
        dot = nullptr;
    }
    if (!dot && show && (dot = QzSprite::create(picture))) {
        dot->setScale((picture == RedDot ? 0.8f : 1) * (doubleSize ? 2 : 1));
        // Saved before the pulse starts, because showRedPotEffect takes this scale as the resting
        // size.
        dot->saveCurrentScale();
        addBadge(dot, button, placeholder, factor);
        // The offset counts from the button's centre and replaces the point addBadge chose: (30,
        // 20) on a button of 120 by 80 gives (90, 60).
        if (button && offset != Vec2())
            dot->setPosition(Vec2{button->contentSize().width / 2, button->contentSize().height / 2} + offset);
    }
    if (!dot) return;
    dot->setVisible(show);
    if (show)
        showRedPotEffect(dot);
    else
        dot->stopAllActions();
}

void PBase::showRedPotEffect(QzSprite* sprite)
{
    if (!sprite) return;
    const float scale = sprite->getSavedScale();
    sprite->stopAllActions();
    // The former pulse may have been stopped halfway, and the dot would stay swollen through the
    // 10 seconds before the next one. From a saved scale of 0.8 it grows to 1.04 in 0.2 seconds
    // and returns in 0.3.
    sprite->setScale(scale);
    sprite->runAction(
        act::repeatForever(act::sequence({act::delay(10), act::easeRateInOut(act::scaleTo(0.2f, scale * 1.3f), 1.5f),
                                          act::easeRateInOut(act::scaleTo(0.3f, scale), 1.5f)})));
}

void PBase::showSelectEffect(QzSprite* sprite)
{
    if (!sprite) return;
    auto* flash = dynamic_cast<QzSprite*>(sprite->clone(false, true)->nodeInstance());
    flash->setBlendFunc({1, 1});
    flash->setAnchor(0.5f, 0.5f);
    flash->setPosition(sprite->contentSize().width / 2, sprite->contentSize().height / 2);
    flash->setScale(1);
    flash->setRotation(0);
    // Starts unseen, flashes for half a second and removes itself, so repeated taps leave no
    // copies behind.
    flash->setOpacity(0);
    sprite->addChild(flash);
    flash->runAction(act::sequence({act::fadeIn(0.25f), act::fadeOut(0.25f), act::removeSelf()}));
}

void PBase::enlargeButtonTouchRect(QzBase* node, float widthFactor, float heightFactor)
{
    const Size size = node->nodeInstance()->contentSize();
    // The rectangle grows evenly on both sides: a size of 100 by 60 with factors 1.5 and 2 gives
    // (-25, -30) with 150 by 120.
    node->setCustomizeTouchRect({-size.width * (widthFactor - 1) / 2, -size.height * (heightFactor - 1) / 2,
                                 size.width * widthFactor, size.height * heightFactor},
                                true);
}
