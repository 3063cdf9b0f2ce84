/*
 * Builds a menu item from sprites and labels, in one of two ways. The init methods place each
 * piece by given numbers and keep it in a field, with the backgrounds at a lower z order than icon
 * and name. The template methods take the place from a named node of a layout and hand the new
 * piece back through a slot of the caller. They can be called again for the same slot, as the
 * former piece is removed first.
 */
#include "Classes/game/menu/MenuItemBase.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int BackgroundZOrder = 100, ContentZOrder = 200;

// Leaves out the scale, since sprites take the template's and labels keep their own.
void place(Node* node, const Node* like)
{
    node->useAnchor(like->anchor());
    node->setPosition(like->position());
    node->setRotation(like->rotation());
    node->setZOrder(like->zOrder());
}

void removeOld(Node* node)
{
    if (node) node->removeFromParent();
}

} // namespace

// Returns null and adds nothing when the sprite can't be created, so callers check before they use
// it. A former sprite isn't removed.
QzSprite* MenuItemBase::addSprite(const std::string& file, Vec2 position, float scale, float rotation, int zOrder)
{
    QzSprite* sprite = QzSprite::create(file);
    if (!sprite) return nullptr;
    sprite->useAnchor(0.5f, 0.5f);
    sprite->setPosition(position);
    sprite->setScale(scale);
    sprite->setRotation(rotation);
    addChild(sprite, zOrder);
    return sprite;
}

void MenuItemBase::initBgSprite(const std::string& file, Vec2 position, float scale, float rotation)
{
    bgSprite = addSprite(file, position, scale, rotation, BackgroundZOrder);
    // The item takes the size of its background as scaled; without a background sprite it keeps
    // the size it had.
    if (bgSprite) setContentSize(bgSprite->getContentScaleSize());
}

void MenuItemBase::initSelectedSprite(const std::string& file, Vec2 position, float scale, float rotation)
{
    selectedSprite = addSprite(file, position, scale, rotation, BackgroundZOrder);
    // Hidden until the item is selected; showing it is left to the users of the field.
    if (selectedSprite) selectedSprite->setVisible(false);
}

void MenuItemBase::initIconSprite(const std::string& file, Vec2 position, float scale, float rotation)
{
    iconSprite = addSprite(file, position, scale, rotation, ContentZOrder);
}

void MenuItemBase::initNameLabel(const std::string& text, const std::string& font, int size, Vec2 position)
{
    nameLabel = create<Label>(text, font, static_cast<float>(size));
    nameLabel->setAnchor(0.5f, 0.5f);
    nameLabel->setPosition(position);
    addChild(nameLabel, ContentZOrder);
}

void MenuItemBase::loadSpriteFromTemplate(const QzLayerJson* layout, const std::string& name, QzSprite* sprite)
{
    const Node* like = layout->getSubNode(name);
    // A missing template node leaves the sprite without a parent and its placement untouched.
    if (!like || !sprite) return;
    place(sprite, like);
    sprite->setScale(like->scaleX(), like->scaleY());
    addChild(sprite);
}

void MenuItemBase::loadSpriteFromTemplate(const QzLayerJson* layout, const std::string& name, const std::string& file,
                                          QzSprite** slot)
{
    // The slot must hold null or a live node on entry, as whatever it points to is removed here.
    // It is overwritten right after and ends up null if the layout lacks the name or the sprite
    // can't be created.
    removeOld(*slot);
    *slot = layout->getSubNode(name) ? QzSprite::create(file) : nullptr;
    loadSpriteFromTemplate(layout, name, *slot);
}

void MenuItemBase::loadLabelFromTemplate(const QzLayerJson* layout, const std::string& name, const std::string& text,
                                         const std::string& font, float size, Color4 color, Label** slot)
{
    // The label is made before the layout is searched; putLabel() decides whether it is used.
    putLabel(layout, name, TextHelper::createLabel(text, font, size, color), slot);
}

void MenuItemBase::loadLabelFromTemplate(const QzLayerJson* layout, const std::string& name, const std::string& text,
                                         UILabelConfig style, Label** slot)
{
    putLabel(layout, name, UILabelHelper::createLabelWithConfig(text, style), slot);
}

// A label keeps its own scale.
void MenuItemBase::putLabel(const QzLayerJson* layout, const std::string& name, Label* label, Label** slot)
{
    removeOld(*slot);
    const Node* like = layout->getSubNode(name);
    *slot = like ? label : nullptr;
    // The former label is gone by now and the slot is null, so a layout without this name clears
    // the text rather than leaving an old one.
    if (!like) return;
    place(label, like);
    addChild(label);
}

QzSprite* MenuItemBase::copyJsonSprite(const QzLayerJson* layout, const std::string& name)
{
    return PBase::copyJsonSprite(layout, name);
}

void MenuItemBase::initButtonClickEvent(QzSprite* sprite, TouchCallback onClick)
{
    // Touches go on to what lies below, so a drag that begins on the button can still reach a list
    // there. The sprite must not be null.
    sprite->setTouchSwallowsTouches(false);
    PBase::setDressUpButtonTouchEvents(sprite, std::move(onClick));
}
