/*
 * Builds rich text widgets in the font, size and colour of a label style and sets them where a
 * placeholder of the layout stands. Each create and reload call ends in fill(), which looks up the
 * style and passes the markup to the widget's own setter. The calls that take a placeholder first
 * settle the style from it, and the creating ones then copy its place with putInPlace(). A reload
 * keeps the widget and its place, so it needs one that was created before.
 */
#include "Classes/game/util/text/RichTextHelper.h"

#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"

namespace {

// Stands in for a style id that has no row; fallbackLabel in TextHelper.cpp has the same number.
constexpr int PlaceholderStyle = 1080;

// Fills either widget: both take font, size and colour the same way.
template <class Widget>
void fill(Widget* widget, void (Widget::*setText)(const std::string&, const std::string&, float, Color4),
          const std::string& markup, UILabelConfig id)
{
    // The id isn't checked here. The placeholder calls for NaiveRichText send theirs through
    // orPlaceholderStyle() first, while the calls ending in WithConfig pass on what the caller
    // gave.
    const UILabelTemplate& style = UILabelTemplate::get(id);
    (widget->*setText)(markup, style.font, style.fontSize, TextHelper::convertStringToColor4B(style.fontColor));
}

void fill(NaiveRichText* text, const std::string& markup, UILabelConfig style, bool html)
{
    // The choice between the two setters compiles only while both have the same signature. Four
    // arguments with a member pointer as the second lead to the template above, so this doesn't
    // call itself.
    fill(text, html ? &NaiveRichText::setHTMLString : &NaiveRichText::setFormatString, markup, style);
}

// The style that the placeholder's text names; 0 for none.
UILabelConfig ownStyle(const QzLayer* placeholder) { return TextTemplate::get(placeholder->getUserString()).label_id; }

UILabelConfig orPlaceholderStyle(UILabelConfig style)
{
    return UILabelTemplate::find(style) ? style : PlaceholderStyle;
}

// Copies place, anchor and rotation, but neither size nor scale, and leaves the placeholder itself
// where it is.
void putInPlace(QzLayer* widget, QzLayer* placeholder, Node* target)
{
    // The position is copied as it is, without converting it for a target. The widget lands on the
    // same spot only if the target's coordinates match those of the placeholder's parent.
    widget->setPosition(placeholder->position());
    widget->setIgnoresAnchor(placeholder->ignoresAnchor());
    widget->setAnchor(placeholder->anchor());
    widget->setRotation(placeholder->rotation());
    // With a target the user object stays as it was, so one placeholder can serve as the pattern
    // for several widgets elsewhere.
    if (!target) placeholder->setUserObject(widget);
    // Without a target and without a parent the widget is added nowhere, and the caller has to do
    // that.
    if (Node* parent = target ? target : placeholder->parent()) parent->addChild(widget, placeholder->zOrder());
}

} // namespace

// --- NaiveRichText ---

NaiveRichText* RichTextHelper::createNaiveRichTextWithConfig(const std::string& markup, UILabelConfig style, int width,
                                                             bool html)
{
    NaiveRichText* text = NaiveRichText::create();
    // The width is set before the text, here and in the reload, so that the setter already finds
    // it.
    text->maxWidth = static_cast<float>(width);
    fill(text, markup, style, html);
    return text;
}

void RichTextHelper::reloadNaiveRichTextWithConfig(NaiveRichText* text, const std::string& markup, UILabelConfig style,
                                                   int width, bool html)
{
    // A negative width keeps the old one too.
    if (width > 0) text->maxWidth = static_cast<float>(width);
    fill(text, markup, style, html);
}

NaiveRichText* RichTextHelper::createRichText(QzLayer* placeholder, const std::string& markup, bool html, Node* target,
                                              UILabelConfig style)
{
    const std::string& name = placeholder->getUserString();
    std::string shown = markup;
    // The user string is normally a text id. If the table doesn't have it, the string itself is
    // shown.
    if (shown.empty()) shown = TextTemplate::find(name) ? TextHelper::translateEntryById(name) : name;
    // Three steps lead to the style: the one given, then the one of the placeholder's text, then
    // PlaceholderStyle if the result has no row.
    if (style == 0) style = ownStyle(placeholder);
    // The placeholder's width limits the lines, cut to a whole number: 200.7 becomes 200.
    NaiveRichText* text = createNaiveRichTextWithConfig(shown, orPlaceholderStyle(style),
                                                        static_cast<int>(placeholder->contentSize().width), html);
    putInPlace(text, placeholder, target);
    return text;
}

NaiveRichText* RichTextHelper::createRichText(QzLayer* placeholder, UILabelConfig otherwise, const std::string& markup,
                                              bool html, Node* target)
{
    const UILabelConfig own = ownStyle(placeholder);
    // With 1200 from the text and 1300 given, 1200 is used; with 0 from the text, 1300 is. If both
    // are 0, the other overload asks the placeholder once more and then falls back.
    return createRichText(placeholder, markup, html, target, own != 0 ? own : otherwise);
}

void RichTextHelper::reloadRichText(NaiveRichText* text, const std::string& markup, const QzLayer* placeholder,
                                    int width, bool html)
{
    // The style is read from the placeholder again. One that was passed at creation isn't
    // remembered, so to keep it, call reloadNaiveRichTextWithConfig() with it.
    reloadNaiveRichTextWithConfig(text, markup, orPlaceholderStyle(ownStyle(placeholder)), width, html);
}

// --- CusTomRichText ---

CusTomRichText* CusTomRichTextHelper::createCustomRichTextWithConfig(const std::string& markup, UILabelConfig style,
                                                                     float width, RichTextAlign align)
{
    CusTomRichText* text = CusTomRichText::create(width, 0, align);
    setCustomRichTextString(text, markup, style);
    return text;
}

CusTomRichText* CusTomRichTextHelper::createCustomRichText(QzLayer* placeholder, const std::string& markup,
                                                           Node* target, float width, RichTextAlign align)
{
    // Unlike createRichText(), this takes the width from the caller and not from the placeholder,
    // and an empty markup isn't replaced by the placeholder's text.
    CusTomRichText* text =
        createCustomRichTextWithConfig(markup, UILabelHelper::getLabelFontId(placeholder), width, align);
    putInPlace(text, placeholder, target);
    return text;
}

void CusTomRichTextHelper::reloadCustomRichTextWithConfig(CusTomRichText* text, const std::string& markup,
                                                          UILabelConfig style, float width, RichTextAlign align)
{
    if (width > 0) text->setWidth(width);
    // There is no value that keeps the old alignment, so pass the current one to leave it
    // unchanged.
    text->setAlign(align);
    setCustomRichTextString(text, markup, style);
}

void CusTomRichTextHelper::reloadCustomRichText(CusTomRichText* text, const std::string& markup,
                                                const QzLayer* placeholder, float width, RichTextAlign align)
{
    reloadCustomRichTextWithConfig(text, markup, UILabelHelper::getLabelFontId(placeholder), width, align);
}

void CusTomRichTextHelper::setCustomRichTextString(CusTomRichText* text, const std::string& markup, UILabelConfig style)
{
    fill(text, &CusTomRichText::setString, markup, style);
}
