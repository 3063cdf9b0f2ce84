/*
 * Builds the button from two children, a picture and a label above it, and handles its presses.
 * create() and createFromConfig() both go through init(), which sets the picture before the label
 * because the label is placed by the picture's size. A style is applied on top of that and can be
 * exchanged later. The touch handlers put a veil on the picture, take it off again, and call off
 * the click when the finger leaves the button.
 */
#include "Classes/common/widgets/TextButton.h"

#include "Classes/common/Common.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "engine/animation/Action.h"
#include "engine/core/Log.h"
#include "engine/graphics/Shader.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int PictureZ = 100, LabelZ = 200;
constexpr Color4 Veil{255, 255, 255, 72};
constexpr float LabelRise = 3; // the lower edge of the pictures is thicker
constexpr float BetweenRays = 5;

Color4 colorOr(const std::string& text, Color4 fallback)
{
    return text.empty() ? fallback : TextHelper::convertStringToColor4B(text);
}

} // namespace

TextButton* TextButton::create(const std::string& picture, const std::string& text, const std::string& font,
                               float fontSize, Color4 color)
{
    return engine::create<TextButton>(picture, text, font, fontSize, color);
}

TextButton* TextButton::createFromConfig(int styleId, const std::string& font)
{
    ButtonTemplate style = ButtonTemplate::get(styleId);
    if (!ButtonTemplate::find(styleId)) {
        Log::print(Log::Error, Screen::LogTag, "there is no button style %d", styleId); // every test fails by that tag
        style.buttonBg = "default.png";                                                 // so that it is seen
    }
    // The colour here is provisional. setStyle() passes the same font, so it finds this label
    // again and only changes its colour and effects.
    TextButton* button = create(style.buttonBg, style.text, font, style.fontSize, Color4());
    button->setStyle(style, font);
    if (style.showEffect != 0) button->addRayOfLight();
    return button;
}

bool TextButton::init(const std::string& picture, const std::string& text, const std::string& font, float fontSize,
                      Color4 color)
{
    if (!QzLayer::init()) return false;
    useAnchor(0.5f, 0.5f);
    noClickMoveEffect();
    setTouchSwallowsTouches(true);
    setClickAble(true);
    setMoveAble(true);
    setBgSprite(picture);
    setTextLabel(text, font, fontSize, color);
    return true;
}

// --- look ---

void TextButton::setViewByConfig(int styleId, const std::string& font) { setStyle(ButtonTemplate::get(styleId), font); }

void TextButton::setStyle(const ButtonTemplate& style, const std::string& font)
{
    setBgSprite(style.buttonBg);
    // A scale of 0 or less counts as 1. Only the picture is scaled; the button's content size
    // stays that of the unscaled picture.
    background_->setScale(style.scale > 0 ? style.scale : 1);
    setTextLabel(style.text, font, style.fontSize, colorOr(style.fontColor, {}));
    // The label may be left over from the former style, so its effects go first. A style with both
    // colours gets the shadow alone.
    label_->disableShadow();
    label_->disableOutline();
    if (!style.shadowColor.empty()) {
        Color4 color = TextHelper::convertStringToColor4B(style.shadowColor);
        // The opacity is a percentage: 50 gives an alpha of 128, and 100 would give 256, hence the
        // limit. At 0 the colour keeps its own alpha.
        if (style.shadowOpacity > 0) color.a = static_cast<uint8_t>(std::min(style.shadowOpacity * 2.56f, 255.f));
        const auto offset = static_cast<float>(style.shadowSize);
        enableTextLabelShadow(color, {offset, -offset});
    } else if (!style.outlineColor.empty()) {
        enableTextLabelOutline(TextHelper::convertStringToColor4B(style.outlineColor), style.outlineSize);
    }
}

void TextButton::setBgSprite(const std::string& picture)
{
    if (!background_) {
        background_ = QzSprite::create();
        addChild(background_, PictureZ);
    }
    // The same picture isn't loaded twice, but position and size are set in any case.
    if (background_->getSpriteFileName() != picture) background_->loadSpriteTexture(picture);
    const Size size = background_->contentSize();
    background_->setPosition(size.width / 2, size.height / 2);
    setContentSize(size);
}

void TextButton::setText(const std::string& text)
{
    if (label_) label_->setText(text);
}

void TextButton::setTextLabel(const std::string& text, const std::string& font, float fontSize, Color4 color)
{
    // With the same font the label is changed in place and keeps its position, shadow and outline.
    // Another font needs a new label, which starts in the middle without them. The font is
    // compared as it was passed, so an empty one matches an earlier empty one.
    if (label_ && font == font_) {
        TextHelper::setLabelFontSize(label_, fontSize);
        label_->setTextColor(color);
        label_->setText(text);
        return;
    }
    if (label_) label_->removeFromParent();
    font_ = font;
    label_ = TextHelper::createLabel(text, font.empty() ? Common::getDefaultButtonFont() : font, fontSize, color);
    setLabelPercentPosition({0.5f, 0.5f});
    // On a picture of 200 by 80 the label ends up at 100, 43.
    label_->setY(label_->y() + LabelRise);
    addChild(label_, LabelZ);
}

void TextButton::enableTextLabelShadow(Color4 color, Vec2 offset)
{
    if (label_) label_->enableShadow(color, offset);
}

void TextButton::enableTextLabelOutline(Color4 color, int width)
{
    if (label_) label_->enableOutline(color, width);
}

void TextButton::setLabelPosition(Vec2 position)
{
    if (label_) label_->setPosition(position);
}

void TextButton::setLabelPercentPosition(Vec2 part)
{
    const Size size = background_->contentSize();
    setLabelPosition({size.width * part.x, size.height * part.y});
}

void TextButton::addRayOfLight()
{
    auto* ray = QzSkeletonAnimation::createWithFile("game/skeleton/btnLight/btnLight");
    if (!ray) return;
    // One and one add the ray's colours to those beneath, so it can only brighten the picture.
    ray->setBlendFunc({1, 1});
    // The picture's position is half its size, which is also the middle in the picture's own
    // coordinates, where the ray is added.
    ray->setPosition(background_->position());
    ray->playAnimation("ckk", false);
    // Each end of the animation starts the wait for the next run, so the ray repeats for as long
    // as it exists.
    ray->setOnComplete(
        [ray](int, int) { ray->runActionDelay(BetweenRays, [ray] { ray->playAnimation("ckk", false); }); });
    background_->addChild(ray);
}

void TextButton::setTouchEnabledGrayEffect(bool enabled)
{
    setEnabled(enabled, true);
    setGrayEnabled(!enabled);
}

void TextButton::setGrayEnabled(bool gray, bool withChildren)
{
    QzLayer::setGrayEnabled(gray, withChildren);
    // The label has to be given its own shader; null takes the grey away again.
    if (label_) label_->setShader(gray ? engine::create<ShaderState>(ShaderProgram::gray()) : nullptr);
}

void TextButton::addByPlaceHolder(Node* placeholder)
{
    // The placeholder itself stays where it is. If it has no parent, the button is positioned but
    // not added anywhere.
    setPosition(placeholder->position());
    if (Node* parent = placeholder->parent()) parent->addChild(this, placeholder->zOrder());
    setClickEffectType(Highlight);
}

// --- touch ---

void TextButton::setClickCallback(std::function<void()> callback)
{
    setOnClick([callback = std::move(callback)](Node*, QzTouchEvent&) {
        if (callback) callback();
    });
}

TextButton* TextButton::setClickEffectType(ClickEffectType type)
{
    clickEffect_ = type;
    return this;
}

bool TextButton::doEventTouchAble(Node* node, QzTouchEvent& event)
{
    // The veil lies on the picture at LabelZ's lower neighbour, so the text above it stays clear.
    if (clickEffect_ == Highlight) PBase::addMaskOnButton(background_, Veil);
    return QzLayer::doEventTouchAble(node, event);
}

// It stays where it is. A finger that slides off lets go of it.
bool TextButton::doEventWillMoveTo(Node*, QzTouchEvent& event)
{
    if (!containsTouchLocation(event.touch)) {
        // The click is called off before the touch is ended, so that letting go outside doesn't
        // count as a tap.
        setIsClick(false);
        endThisTouch(event.touch);
    }
    return false;
}

void TextButton::doEventTouchEnded(Node* node, QzTouchEvent& event)
{
    // Done whatever the effect is, since it may have been changed during the press.
    PBase::removeMaskOnButton(background_);
    QzLayer::doEventTouchEnded(node, event);
}
