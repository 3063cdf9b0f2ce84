#pragma once

#include "config/ConfigColumns.h"

// A text that players see, by text id. `para` is a second name for it, `label_id` the style that suits it (0 for none).
CONFIG_TABLE(TextTemplate, string(Key), string(para), string(texten), string(textzh), int(label_id))

// A label style, by style id. Colours are six hexadecimal digits, with or without "#"; `shadowOpacity` is a percentage.
// With an outline there is no shadow.
CONFIG_TABLE(UILabelTemplate, string(Key), string(font), float(fontSize), string(fontColor), bool(outline),
             string(outlineColor), bool(shadow), string(shadowColor), float(shadowOpacity))

// The style of a text button, by style number. A `scale` of 0 keeps the picture's size, `shadowOpacity` is a
// percentage, and there is an outline only without a shadow colour.
CONFIG_TABLE(ButtonTemplate, string(Key), string(buttonBg), float(scale), float(fontSize), string(fontColor),
             string(shadowColor), int(shadowSize), int(shadowOpacity), string(outlineColor), int(outlineSize),
             string(text), int(showEffect))

// A popup, by popup id: its layout, up to five buttons (each a ButtonTemplate key) and the text ids of title and text.
// 0 stands for none.
CONFIG_TABLE(PopupTemplate, string(Key), int(type), string(jsonName), run(int, buttonKey, 5),
             run(string, buttonIcon, 5), string(titleFrame), int(titleFont), int(titleID), string(titleIcon),
             int(textFont), int(textID))

// A help topic with its pages of picture and text id, by topic number. `name` is a text id.
CONFIG_TABLE(HelpTemplate, string(Key), string(name), run(string, Img, 6), run(int, textID, 6))

// The wording of a kind of system mail, by number.
CONFIG_TABLE(MailTemplate, string(Key), int(expiry), string(title), string(name), string(text))
