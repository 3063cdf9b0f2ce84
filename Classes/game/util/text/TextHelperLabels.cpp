#include "Classes/game/util/text/TextHelper.h"

#include "Classes/common/widgets/LabelScale9Layer.h"
#include "engine/data/Files.h"
#include "engine/graphics/Texture.h"
#include "engine/nodes/Layer.h"
#include "engine/text/Label.h"

#include <sstream>

using namespace engine;

Label* TextHelper::createLabel(const std::string& text, const std::string& font, float size, Color4 color, Vec2 anchor)
{
    const bool isPath = font.ends_with(".ttf") || font.ends_with(".TTF");
    const std::string file = isPath ? font : "fonts/" + font + ".ttf";
    Label* label = nullptr;
    if (Files::get().exists(file)) label = create<Label>(text, Label::TrueType{file, static_cast<int>(size)});
    if (!label) label = create<Label>(text, font, size);
    label->setTextColor(color);
    label->useAnchor(anchor);
    return label;
}

void TextHelper::setLabelDisplayWidth(Label* label, float width)
{
    label->setDimensions({});
    label->setDimensions({std::min(width, label->contentSize().width), 0});
}

void TextHelper::wrapInto(Label* label, Size room)
{
    constexpr float Widest = 2, Step = 0.1f;
    setLabelDisplayWidth(label, room.width);
    // Smaller letters make room for longer lines.
    for (float factor = 1; factor < Widest && label->contentSize().height > room.height * factor;) {
        factor += Step;
        setLabelDisplayWidth(label, room.width * factor);
    }
    shrinkInto(label, room);
}

void TextHelper::shrinkInto(Label* label, Size room)
{
    const Size size = label->contentSize();
    label->setScale(std::min({1.f, room.width / std::max(size.width, 1.f), room.height / std::max(size.height, 1.f)}));
}

float TextHelper::getLabelWidth(const Label* label) { return label ? label->contentSize().width : 0; }

void TextHelper::setLabelFontSize(Label* label, float size)
{
    Label::TrueType font = label->trueType();
    if (font.file.empty()) return label->setSystemFontSize(size);
    font.size = static_cast<int>(size);
    label->setTrueType(font);
}

void TextHelper::setLabelDistanceFieldEnabled(Label* label, bool on)
{
    if (!label || label->trueType().file.empty()) return;
    Label::TrueType font = label->trueType();
    font.distanceField = on;
    label->setTrueType(font);
}

void TextHelper::setAndSubInputLabel(const std::string& text, Label* label, float maxWidth)
{
    if (!label) return;
    label->setText(text);
    const float width = label->contentSize().width;
    if (width <= maxWidth) return;
    const int length = getStringPosByPercent(text, maxWidth / width);
    if (length > 0 && length < static_cast<int>(text.size())) label->setText(text.substr(0, length) + "...");
}

// --- texts on something ---

LabelScale9Layer* TextHelper::textWithImageBg(const std::string& text, int style, Size margin,
                                              const std::string& picture)
{
    return LabelScale9Layer::create(picture, text, style, margin);
}

LabelScale9Layer* TextHelper::textWithImageBg(const std::string& text, const std::string& font, float size,
                                              Color4 color, Size margin, const std::string& picture)
{
    return LabelScale9Layer::create(picture, text, font, size, color, margin);
}

LabelScale9Layer* TextHelper::generateTipTextLayer(const std::string& text, const std::string& font, float size,
                                                   Color4 color, const std::string& picture)
{
    std::string lines = text;
    replaceLineBreak(lines);
    LabelScale9Layer* tip = textWithImageBg(lines, font, size, color, {60, 20}, picture);
    if (!tip) return nullptr;
    tip->label()->setHAlign(HAlign::Center);
    tip->useAnchor(0.5f, 0.5f);
    return tip;
}

ColorLayer* TextHelper::generateTextWithColorBackground(const std::string& text, const std::string& font, float size,
                                                        Color4 color, Color4 background, float margin)
{
    Label* label = createLabel(text, font, size, color);
    const Size area{label->contentSize().width + margin, label->contentSize().height + 4};
    auto* layer = create<ColorLayer>(background, area);
    layer->useAnchor(0.5f, 0.5f);
    label->setPosition(area.width / 2, area.height / 2);
    layer->addChild(label, 100, 2000);
    return layer;
}

// --- pictures in the log ---

uint32_t TextHelper::getTextureByteSize(const Texture* texture)
{
    return static_cast<uint32_t>(texture->pixelWidth() * texture->pixelHeight() * texture->bitsPerPixel()) / 8;
}

std::string TextHelper::getTextureInfo(const std::string& name, const Texture* texture)
{
    if (!texture) return "nullptr texture";
    std::ostringstream line;
    line << "[Texture Info]: " << name << "\t(" << texture->pixelWidth() << " x " << texture->pixelHeight() << ")\t@ "
         << texture->bitsPerPixel() << " bpp => " << getTextureByteSize(texture) / 1024 << " KB";
    return line.str();
}
