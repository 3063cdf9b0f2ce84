#pragma once

#include "Classes/game/util/text/UILabelHelper.h"

class CusTomRichText;
class NaiveRichText;
enum class RichTextAlign : int;

// Rich texts whose font, size and colour outside any tag come from a label style. What they say about placeholders is
// as for UILabelHelper. Outlines and shadows of the style are left out. Text that players wrote goes through
// markup::escape() first.

// NaiveRichText, in the format markup or, with the flag, in the HTML one.
namespace RichTextHelper {

NaiveRichText* createNaiveRichTextWithConfig(const std::string& markup, UILabelConfig style, int width, bool html);
// Width 0 keeps the one it has.
void reloadNaiveRichTextWithConfig(NaiveRichText* text, const std::string& markup, UILabelConfig style, int width,
                                   bool html);

// In place of the placeholder, which remembers it as its user object; with a target it is added there instead. An empty
// markup shows the text that the placeholder names, style 0 takes the one that suits that text.
NaiveRichText* createRichText(QzLayer* placeholder, const std::string& markup, bool html,
                              engine::Node* target = nullptr, UILabelConfig style = 0);
// The style of the text comes first, the given one only counts without it.
NaiveRichText* createRichText(QzLayer* placeholder, UILabelConfig otherwise, const std::string& markup, bool html,
                              engine::Node* target = nullptr);
void reloadRichText(NaiveRichText* text, const std::string& markup, const QzLayer* placeholder, int width, bool html);

} // namespace RichTextHelper

namespace CusTomRichTextHelper {

CusTomRichText* createCustomRichTextWithConfig(const std::string& markup, UILabelConfig style, float width,
                                               RichTextAlign align);
CusTomRichText* createCustomRichText(QzLayer* placeholder, const std::string& markup, engine::Node* target, float width,
                                     RichTextAlign align);
// Width 0 keeps the one it has.
void reloadCustomRichTextWithConfig(CusTomRichText* text, const std::string& markup, UILabelConfig style, float width,
                                    RichTextAlign align);
void reloadCustomRichText(CusTomRichText* text, const std::string& markup, const QzLayer* placeholder, float width,
                          RichTextAlign align);
// Width and alignment stay as they are.
void setCustomRichTextString(CusTomRichText* text, const std::string& markup, UILabelConfig style);

} // namespace CusTomRichTextHelper
