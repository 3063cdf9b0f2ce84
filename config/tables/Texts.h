#pragma once

#include "config/ConfigColumns.h"

// A text that players see, by text id. `label_id` is the style that suits it, 0 for none.
CONFIG_TABLE(TextTemplate, string(Key), string(para), string(texten), string(textzh), int(label_id))

// A label style, by style id. Colours are six hexadecimal digits, with or without "#"; `shadowOpacity` is a
// percentage.
CONFIG_TABLE(UILabelTemplate, string(Key), string(font), float(fontSize), string(fontColor), bool(outline),
             string(outlineColor), bool(shadow), string(shadowColor), float(shadowOpacity))

// The style of a text button, by style number.
CONFIG_TABLE(ButtonTemplate, string(Key), string(buttonBg), float(scale), float(fontSize), string(fontColor),
             string(shadowColor), int(shadowSize), int(shadowOpacity), string(outlineColor), int(outlineSize),
             string(text), int(showEffect))

// A popup made from a template, by popup id.
CONFIG_TABLE(PopupTemplate, string(Key), int(type), string(jsonName), run(int, buttonKey, 5),
             run(string, buttonIcon, 5), string(titleFrame), int(titleFont), int(titleID), string(titleIcon),
             int(textFont), int(textID))

// A help topic with its pages of picture and text, by topic number.
CONFIG_TABLE(HelpTemplate, string(Key), string(name), run(string, Img, 6), run(int, textID, 6))

// The wording of a kind of system mail. `expiry` is in days.
CONFIG_TABLE(MailTemplate, string(Key), int(expiry), string(title), string(name), string(text))
