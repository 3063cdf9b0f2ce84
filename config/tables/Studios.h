#pragma once

#include "config/ConfigColumns.h"

// A recipe of the design studio, by recipe id: it makes `outcome` from up to four materials and `cost` gold.
CONFIG_TABLE(DesignStudioTemplate, string(Key), int(outcome), string(tag), int(cost), int(m1id), int(m1num), int(m2id),
             int(m2num), int(m3id), int(m3num), int(m4id), int(m4num))

// A reward step of the limited design event, reached with `Num` points.
CONFIG_TABLE(DesignReward, string(Key), run(int, ItemId, 5), run(int, ItemNum, 5), int(Num))

// A dress upgrade, by the item to upgrade: `selfnum` of it and one or two materials give `upid`. It is listed from
// `StartTime` on: 0 never, 1 at once, or a config time.
CONFIG_TABLE(UpdateTemplate, string(Key), int(selfnum), int(m1id), int(m1num), int(m2id), int(m2num), int(upid),
             int(StartTime), int(event), int(arrange))

// A colour variant of a piece of clothing, by item id. Variants of one piece have the same `groupId`; the undyed one
// has a `tag`, the others name it in `consumeId`. `colornum` is a colour with "#", or a picture.
CONFIG_TABLE(DyeingTemplate, string(Key), int(groupId), string(colornum), string(tag), int(consumeId), int(material1),
             int(materialnum1), int(material2), int(materialnum2))

// A piece of clothing offered by a limited dyeing event, by item id.
CONFIG_TABLE(DyeingActivity, string(Key), string(Condition), int(Price), int(Outfit), string(name), int(unlockSeq),
             run(int, colour, 3), int(activityId), int(OutfitsPrice), int(Account))
