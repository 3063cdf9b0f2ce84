/*
 * Keeps a nine-slice picture as large as the label on it plus a margin, but no smaller than a set
 * minimum. Both create functions make a label and hand it to init. Changes to text, margin, insets
 * or minimum end in updateScale9SpriteSize, which sizes the layer and the picture and centres both
 * children.
 */
#include "Classes/common/widgets/LabelScale9Layer.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/nodes/Sprite.h"
#include "engine/text/Label.h"

LabelScale9Layer* LabelScale9Layer::create(const std::string& picture, const std::string& text, UILabelConfig style,
                                           Size space)
{
    return engine::create<LabelScale9Layer>(picture, UILabelHelper::createLabelWithConfig(text, style), space);
}

LabelScale9Layer* LabelScale9Layer::create(const std::string& picture, const std::string& text, const std::string& font,
                                           float fontSize, Color4 color, Size space)
{
    return engine::create<LabelScale9Layer>(picture, TextHelper::createLabel(text, font, fontSize, color), space);
}

bool LabelScale9Layer::init(const std::string& picture, Label* label, Size space)
{
    if (!QzLayer::init()) return false;
    label_ = label;
    label_->setAnchor(0.5f, 0.5f);
    background_ = engine::create<NineSlice>(picture);
    space_ = space;
    // The picture lies below the text by z-order. The members are plain pointers to these
    // children, so removing the children would leave them dangling.
    addChild(background_, 100);
    addChild(label_, 200);
    // Needs label, picture and margin, so it comes after all three are set.
    updateScale9SpriteSize();
    return true;
}

void LabelScale9Layer::setLabelText(const std::string& text)
{
    label_->setText(text);
    updateScale9SpriteSize();
}

void LabelScale9Layer::setLabelFontSize(float size) { TextHelper::setLabelFontSize(label_, size); }
void LabelScale9Layer::setLabelFontColor(Color4 color) { label_->setTextColor(color); }

void LabelScale9Layer::setSpaceSize(Size space)
{
    space_ = space;
    updateScale9SpriteSize();
}

void LabelScale9Layer::setC9SpriteCapInsets(const Rect& insets)
{
    background_->setCapInsets(insets);
    updateScale9SpriteSize();
}

void LabelScale9Layer::setMinWidth(float width)
{
    // Changes one side of the minimum and keeps the other, unlike setMinSizeBySelfBgSprite, which
    // replaces both.
    least_.width = width;
    updateScale9SpriteSize();
}

void LabelScale9Layer::setMinHight(float height)
{
    least_.height = height;
    updateScale9SpriteSize();
}

void LabelScale9Layer::setMinWidthBySelfBgSprite() { setMinWidth(background_->naturalSize().width); }
void LabelScale9Layer::setMinHightBySelfBgSprite() { setMinHight(background_->naturalSize().height); }

void LabelScale9Layer::setMinSizeBySelfBgSprite()
{
    least_ = background_->naturalSize();
    updateScale9SpriteSize();
}

void LabelScale9Layer::updateScale9SpriteSize()
{
    const Size text = label_->contentSize();
    // The margin counts twice, once for each side: a text 40 wide with a margin of 5.5 gives 51,
    // and a least width of 60 would make it 60. The minimum starts from the default Size.
    const Size size{std::max(text.width + 2 * space_.width, least_.width),
                    std::max(text.height + 2 * space_.height, least_.height)};
    setContentSize(size);
    background_->setContentSize(size);
    for (Node* part : {static_cast<Node*>(background_), static_cast<Node*>(label_)})
        part->setPosition(size.width / 2, size.height / 2);
}
