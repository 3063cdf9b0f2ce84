#pragma once

#include <string>
#include <string_view>

namespace engine {
class Label;
class Node;
} // namespace engine
class QzLayer;
struct UILabelTemplate;

// The number of a row in the table of label styles. 0 means that no style is given, where an operation says so.
using UILabelConfig = int;

namespace UILabelConfigHelper {
// Null when the table has no such row.
const UILabelTemplate* getUILabelTemplateByLabelId(int labelId);
} // namespace UILabelConfigHelper

// Labels in the styles of the game. Layouts hold empty placeholder layers whose user string is a text id; here they get
// their labels.
namespace UILabelHelper {

std::string getOutlineEnabledFont(const std::string& font);
// The style of the text that the placeholder names.
int getLabelFontId(const QzLayer* placeholder);

// The text of that id, or the text itself when there is no such id. Style 0 takes the one that suits the text.
engine::Label* createLabel(const std::string& textId, UILabelConfig style = 0);
// In place of the placeholder, which remembers the label as its user object. With a target it is added there, and the
// placeholder remembers nothing. A text that isn't empty replaces that of the id.
engine::Label* createLabel(QzLayer* placeholder, const std::string& text = {}, engine::Node* target = nullptr);
// The placeholder's label, made when there is none, with a new text; shrunk to the placeholder's width. An empty text
// leaves its words as they are.
engine::Label* reloadLabelWithLayerTemplate(QzLayer* placeholder, const std::string& text);
// The same, but the text wraps there.
engine::Label* reloadWrappedLabel(QzLayer* placeholder, const std::string& text);
// The same, but an empty text clears the label.
engine::Label* writeOn(QzLayer* placeholder, const std::string& text);
// The words that the layout has for it.
engine::Label* writeOwnText(QzLayer* placeholder);

// The text as it stands.
engine::Label* createLabelWithConfig(const std::string& text, UILabelConfig style);
void reloadLabelWithConfig(engine::Label* label, const std::string& text, UILabelConfig style);

} // namespace UILabelHelper
