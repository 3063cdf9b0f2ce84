#pragma once

#include "config/ConfigColumns.h"

// A tutorial guide, by guide id; they are finished in this order. It starts with one of its trigger types, separated by
// ";", at the step in the same place of `beginStep`.
CONFIG_TABLE(Guide, string(Key), string(name), string(preTask), string(trigger_type), int(trigger_value),
             string(beginStep))

// A step of a guide: `callFunc` finds its target or carries it out, `note` is the text id of what it says. The guide
// counts as finished once it leaves a crucial step. `transparency` is a percentage.
CONFIG_TABLE(GuideStep, string(Key), string(name), string(guideId), string(nextStep), bool(isCrucialStep),
             string(callFunc), string(arg), string(delayTime), int(targetPosX), int(targetPosY), string(note),
             int(noteType), string(notePic), int(notePosX), int(notePosY), int(clickType), int(haveHand),
             int(fingerRotate), int(transparency), bool(isSwallowsTouches))

// A hint with a pointing finger that blocks nothing.
CONFIG_TABLE(GuideWeak, string(Key), string(name), int(trigger_type), int(trigger_value), string(callFunc), string(arg),
             int(delayShow), int(fingerRotate))
