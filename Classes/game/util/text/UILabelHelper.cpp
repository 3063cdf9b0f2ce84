#include "Classes/game/util/text/UILabelHelper.h"

#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzLayer.h"

namespace {

constexpr int FallbackStyle = 503, PlaceholderStyle = 1080;
constexpr float SmallLetters = 20;

Color4 shadowColor(const UILabelTemplate& style)
{
    const int alpha = std::min(static_cast<int>(style.shadowOpacity * 256 / 100), 255);
    return Color4(TextHelper::convertStringToColor3B(style.shadowColor), static_cast<uint8_t>(alpha));
}

Label* styledLabel(const std::string& text, const UILabelTemplate& style)
{
    const std::string font = style.outline ? UILabelHelper::getOutlineEnabledFont(style.font) : style.font;
    Label* label = TextHelper::createLabel(text, font, std::trunc(style.fontSize),
                                           TextHelper::convertStringToColor4B(style.fontColor));
    if (style.outline)
        label->enableOutline(TextHelper::convertStringToColor4B(style.outlineColor));
    else if (style.shadow)
        label->enableShadow(shadowColor(style));
    return label;
}

const UILabelTemplate& styleOr(int id, int fallback)
{
    const UILabelTemplate* style = UILabelConfigHelper::getUILabelTemplateByLabelId(id);
    return style ? *style : UILabelTemplate::get(fallback);
}

float letterSize(const Label& label)
{
    return label.trueType().file.empty() ? label.systemFontSize() : static_cast<float>(label.trueType().size);
}

// How wide a line must be so that the text has room on two of them.
float widthInTwoLines(Label* label)
{
    const std::string text = label->text();
    const auto widthOf = [label](const std::string& part) {
        label->setText(part);
        return label->contentSize().width;
    };
    const auto firstLine = [&](std::size_t blank) { return widthOf(text.substr(0, blank)); };
    const auto secondLine = [&](std::size_t blank) { return widthOf(text.substr(blank + 1)); };
    float narrowest = label->contentSize().width;
    std::vector<std::size_t> blanks;
    for (auto blank = text.find(' '); blank != std::string::npos; blank = text.find(' ', blank + 1))
        blanks.push_back(blank);
    // From blank to blank the first line grows and the second shrinks, so the best one is where they pass each other.
    const auto passed =
        std::ranges::partition_point(blanks, [&](std::size_t blank) { return firstLine(blank) < secondLine(blank); });
    if (passed != blanks.end()) narrowest = std::min(narrowest, firstLine(*passed));
    if (passed != blanks.begin()) narrowest = std::min(narrowest, secondLine(*(passed - 1)));
    label->setText(text);
    return narrowest;
}

// A line that doesn't fit shrinks. Before its letters get small it becomes two, if the place is high enough for larger
// ones.
void fitInto(Label* label, Size place)
{
    const Size line = label->contentSize();
    if (line.width <= 0 || label->dimensions().width > 0) return; // no text, or wrapped already
    float scale = std::min(place.width / line.width, 1.f);
    if (letterSize(*label) * scale < SmallLetters && label->lineCount() == 1) {
        const float width = widthInTwoLines(label);
        const float inTwo = std::min({place.width / width, place.height / (2 * line.height), 1.f});
        if (inTwo > scale) {
            scale = inTwo;
            label->setHAlign(static_cast<HAlign>(std::lround(label->anchor().x * 2)));
            label->setDimensions({std::ceil(width), 0});
        }
    }
    label->setScale(scale);
}

} // namespace

const UILabelTemplate* UILabelConfigHelper::getUILabelTemplateByLabelId(int labelId)
{
    return UILabelTemplate::find(labelId);
}

std::string UILabelHelper::getOutlineEnabledFont(const std::string& font) { return "fonts/" + font + ".ttf"; }

int UILabelHelper::getLabelFontId(const QzLayer* placeholder)
{
    const int id = TextHelper::getLabelIdByTextId(placeholder->getUserString());
    return UILabelTemplate::find(id) ? id : PlaceholderStyle;
}

Label* UILabelHelper::createLabel(const std::string& textId, UILabelConfig style)
{
    const TextTemplate* entry = TextTemplate::find(textId);
    if (entry && style == 0) style = entry->label_id;
    return styledLabel(entry ? TextHelper::translateEntryById(textId) : textId, styleOr(style, FallbackStyle));
}

Label* UILabelHelper::createLabel(QzLayer* placeholder, const std::string& text, Node* target)
{
    Label* label = createLabel(placeholder->getUserString());
    placeholder->setIgnoresAnchor(false);
    label->setPosition(placeholder->position());
    label->setAnchor(placeholder->anchor());
    label->setRotationSkew(placeholder->rotationSkewX(), placeholder->rotationSkewY());
    if (!target) placeholder->setUserObject(label);
    if (Node* parent = target ? target : placeholder->parent()) parent->addChild(label, placeholder->zOrder());
    if (!text.empty()) label->setText(text);
    return label;
}

Label* UILabelHelper::reloadLabelWithLayerTemplate(QzLayer* placeholder, const std::string& text)
{
    auto* label = placeholder->userObjectAs<Label>();
    if (!label) label = createLabel(placeholder, text);
    if (!text.empty() && text != label->text()) {
        label->setDimensions({});
        label->setText(text);
    }
    fitInto(label, placeholder->contentSize());
    return label;
}

Label* UILabelHelper::writeOn(QzLayer* placeholder, const std::string& text)
{
    Label* label = reloadLabelWithLayerTemplate(placeholder, text);
    if (text.empty()) label->setText({});
    return label;
}

Label* UILabelHelper::writeOwnText(QzLayer* placeholder)
{
    const std::string& own = placeholder->getUserString();
    return writeOn(placeholder, TextTemplate::find(own) ? TextHelper::translateEntryById(own) : own);
}

Label* UILabelHelper::reloadWrappedLabel(QzLayer* placeholder, const std::string& text)
{
    auto* label = placeholder->userObjectAs<Label>();
    if (!label) label = createLabel(placeholder, text);
    label->setText(text);
    TextHelper::setLabelDisplayWidth(label, placeholder->contentSize().width);
    return label;
}

Label* UILabelHelper::createLabelWithConfig(const std::string& text, UILabelConfig style)
{
    return styledLabel(text, styleOr(style, FallbackStyle));
}

void UILabelHelper::reloadLabelWithConfig(Label* label, const std::string& text, UILabelConfig id)
{
    if (!label) return;
    const UILabelTemplate& style = styleOr(id, FallbackStyle);
    if (style.outline) {
        Label::TrueType font = label->trueType();
        if (font.file.empty()) font.file = getOutlineEnabledFont(style.font);
        font.size = static_cast<int>(style.fontSize);
        label->setTrueType(font);
        label->enableOutline(TextHelper::convertStringToColor4B(style.outlineColor));
    } else {
        TextHelper::setLabelFontSize(label, std::trunc(style.fontSize));
        label->disableOutline();
    }
    label->setText(text);
    label->setTextColor(TextHelper::convertStringToColor4B(style.fontColor));
    if (style.shadow)
        label->enableShadow(shadowColor(style));
    else
        label->disableShadow();
}
