#pragma once

#include "config/ConfigColumns.h"

// A line of the story of the level `Level`, at the place `Index`, counted from 1. `SpeakPre` lines come before the
// dressing room, the others after the rating.
CONFIG_TABLE(DialogueTemplate, string(Key), string(Level), int(Index), string(Character), string(ExpressionFile),
             string(Text), string(SoundID), bool(Profile), bool(SpeakPre), float(Delay))

// A line of the story of an event level. `nextStep` is the key of the following line, 0 or -1 for none; choices lead to
// lines of their own.
CONFIG_TABLE(DialogueEventTemplate, string(Key), string(Level), int(nextStep), string(Character),
             string(ExpressionFile), string(branch1Text), run(int, branch, 3), string(branch2Text), string(branch3Text),
             string(Text), string(SoundID), bool(Profile), bool(SpeakPre), float(Delay), string(backgroudfile),
             int(videoID), string(lettertitle), string(lettername))

// A step of a cut scene, in the order of `Index`. `CG` is the dialogue line that shows it.
CONFIG_TABLE(CGTemplate, string(Key), string(CG), int(Index), int(Type), string(JsonKey), string(Text), bool(Click),
             string(SoundID), string(BGmusicID), float(Delay))

// A character of the story, by role id, as its profile card shows it.
CONFIG_TABLE(CharacterProfileTemplate, string(Key), string(name), string(jsonName), string(pro), string(more))

// A step of the opening, by step number. `delay` is in seconds.
CONFIG_TABLE(OpeningTemplate, string(Key), int(jsonId), int(type), string(textNode), string(text), int(actionType),
             bool(groupLast), string(soundID), float(delay))
