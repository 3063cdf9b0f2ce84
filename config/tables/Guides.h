#pragma once

#include "config/ConfigColumns.h"

// A tutorial guide, by guide id. Guides are finished in the order of their ids.
CONFIG_TABLE(Guide, string(Key), string(name), string(preTask), string(trigger_type), int(trigger_value),
             string(beginStep))

// A step of a guide: what it points at, what it says and what goes on.
CONFIG_TABLE(GuideStep, string(Key), string(name), string(guideId), string(nextStep), bool(isCrucialStep),
             string(callFunc), string(arg), string(delayTime), int(targetPosX), int(targetPosY), string(note),
             int(noteType), string(notePic), int(notePosX), int(notePosY), int(clickType), int(haveHand),
             int(fingerRotate), int(transparency), bool(isSwallowsTouches))

// A hint with a pointing finger that blocks nothing.
CONFIG_TABLE(GuideWeak, string(Key), string(name), int(trigger_type), int(trigger_value), string(callFunc), string(arg),
             int(delayShow), int(fingerRotate))
