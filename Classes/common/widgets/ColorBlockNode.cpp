/*
 * Builds a swatch from a flat colour or a picture, cut to the shape of a mask, with a frame and a
 * count badge over it. The create functions differ just in the content they hand to init(), which
 * puts the parts together; the setters then change badge, frame and colour.
 */
#include "Classes/common/widgets/ColorBlockNode.h"

#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/nodes/Clipping.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Mask[] = "game/ui/system/dyeStudio/color_basic.png";
constexpr char Frame[] = "game/ui/system/dyeStudio/select_box.png";
constexpr char ChosenFrame[] = "game/ui/system/dyeStudio/select_box_choose.png";
constexpr int BadgeZ = 10000;

NineSlice* stretched(const std::string& file, Size size)
{
    auto* picture = engine::create<NineSlice>(file);
    picture->setContentSize(size);
    // Anchored at the corner, so that mask and picture cover the same area from the origin on.
    picture->useAnchor(0, 0);
    return picture;
}

} // namespace

ColorBlockNode* ColorBlockNode::create(Color4 color, Size size)
{
    return engine::create<ColorBlockNode>(engine::create<ColorLayer>(color, size), size);
}

ColorBlockNode* ColorBlockNode::create(const std::string& picture, Size size)
{
    return engine::create<ColorBlockNode>(stretched(picture, size), size);
}

ColorBlockNode* ColorBlockNode::createFromText(const std::string& colorOrPicture, Size size)
{
    return colorOrPicture.starts_with('#') ? create(TextHelper::convertStringToColor4B(colorOrPicture), size)
                                           : create(colorOrPicture, size);
}

bool ColorBlockNode::init(Node* content, Size size)
{
    frame_ = QzSprite::create(Frame);
    if (!frame_) return false;
    // Stays null for a picture, and setColorLayerColor() then does nothing.
    colorLayer_ = dynamic_cast<ColorLayer*>(content);
    auto* window = engine::create<ClippingNode>(stretched(Mask, size));
    window->setAlphaThreshold(0);
    window->addChild(content);
    addChild(window);

    badge_ = LabelScale9Layer::create("game/ui/common/icon/count_icon.png", "0", TextHelper::getLabelIdByTextId("8108"),
                                      {24, 8});
    badge_->useAnchor(1, 1);
    badge_->setPosition(size.width, size.height);
    badge_->setVisible(false);
    // The high order keeps the badge above the frame, which is added after it.
    addChild(badge_, BadgeZ);

    const Size drawn = frame_->contentSize();
    // The smaller ratio fits the whole frame in: 100 by 100 in a swatch of 60 by 80 is scaled by
    // 0.6 and centred.
    frame_->setScale(std::min(size.width / drawn.width, size.height / drawn.height));
    frame_->setPosition(size.width / 2, size.height / 2);
    addChild(frame_);
    setIgnoresAnchor(false);
    setContentSize(size);
    return true;
}

void ColorBlockNode::setCountView(int count)
{
    count_ = count;
    badge_->setVisible(count > 0);
    if (count > 0) badge_->setLabelText(std::to_string(count));
}

void ColorBlockNode::setSelectedView(bool selected)
{
    // The texture is loaded only when the state really changes.
    if (std::exchange(isChosen_, selected) != selected) frame_->loadSpriteTexture(selected ? ChosenFrame : Frame);
}

void ColorBlockNode::setColorLayerColor(Color4 color)
{
    // The alpha of the given colour isn't passed on.
    if (colorLayer_) colorLayer_->setColor({color.r, color.g, color.b});
}
