/*
 * Builds an edit box from a layer of a layout, which gives it size, font, anchor and position,
 * while the kind decides keyboard and input rules. The field becomes a sibling one step above the
 * layer.
 */
#include "Classes/common/widgets/InputField.h"

#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Texts.h"
#include "gxlib/GXEditBox.h"

using gxlib::GXEditBox;

GXEditBox* InputField::putOn(QzLayer* place) const
{
    constexpr int TypedStyle = 503;
    auto* field = GXEditBox::create(place->contentSize(), nullptr);
    const UILabelTemplate& style = UILabelTemplate::get(UILabelHelper::getLabelFontId(place));
    // An empty id means no hint; the pointer itself must not be null, as its first character is
    // read.
    if (*hintId) field->setPlaceHolder(TextHelper::translateEntryById(hintId));
    field->setPlaceholderFont(style.font, static_cast<int>(style.fontSize));
    field->setPlaceholderFontColor(TextHelper::convertStringToColor4B("9a7b90"));
    field->setFont(style.font, static_cast<int>(style.fontSize));
    // Typed text takes just its colour from this style; font and size stay those of the label.
    field->setFontColor(TextHelper::convertStringToColor4B(UILabelTemplate::get(TypedStyle).fontColor));
    field->setInputMode(kind == Address ? GXEditBox::InputMode::EmailAddress : GXEditBox::InputMode::SingleLine);
    field->setInputFlag(kind == Password ? GXEditBox::InputFlag::Password : GXEditBox::InputFlag::Sensitive);
    field->setTakesOneWord(kind == Word || kind == Address);
    field->setReturnType(GXEditBox::KeyboardReturnType::Done);
    field->setMaxLength(longest);
    field->useAnchor(place->anchor());
    field->setPosition(place->position());
    field->setName(place->name() + "_field");
    place->parent()->addChild(field, place->zOrder() + 1);
    return field;
}
