/*
 * Creates text labels and adjusts their font, width and content. A label draws either from a
 * TrueType file or with a system font, and an empty file name in trueType() is how the setters
 * recognise the second kind.
 */
#include "Classes/game/util/TextHelper.h"

#include "engine/Files.h"
#include "engine/Label.h"

using namespace engine;

Label* TextHelper::createLabel(const std::string& text, const std::string& font, float size, Color4 color, Vec2 anchor)
{
    const bool isPath = font.ends_with(".ttf") || font.ends_with(".TTF");
    const std::string file = isPath ? font : "fonts/" + font + ".ttf";
    Label* label = nullptr;
    if (Files::get().exists(file)) label = create<Label>(text, Label::TrueType{file, static_cast<int>(size)});
    // Reached without a font file, but also when no label could be made from it. The font name
    // then goes to the system as the caller gave it.
    if (!label) label = create<Label>(text, font, size);
    label->setTextColor(color);
    label->setIgnoresAnchor(false);
    label->setAnchor(anchor);
    return label;
}

void TextHelper::setLabelDisplayWidth(Label* label, float width)
{
    // Lifts the earlier limit first, so that contentSize gives the natural width of the text and
    // not that of the old box.
    label->setDimensions({});
    // The limit is converted to the label's own scale: a width of 200 at a font scale of 0.5
    // allows 400. Shorter text keeps its natural width.
    label->setDimensions({std::min(width / label->fontScale(), label->contentSize().width), 0});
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
    // The share that fits decides where to cut, 0.25 for a maxWidth of 100 and a width of 400. A
    // position of 0 or at the end leaves the whole text in place.
    const int length = getStringPosByPercent(text, maxWidth / width);
    if (length > 0 && length < static_cast<int>(text.size())) label->setText(text.substr(0, length) + "...");
}
