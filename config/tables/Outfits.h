#pragma once

#include "config/ConfigColumns.h"

// An outfit of the album, by outfit id: its pieces and the reward for having them all. It is there from `StartTime` on:
// 0 never, 1 at once, or a config time. `random` 1 lets the design guide pick it.
CONFIG_TABLE(OutfitsTemplate, string(Key), string(name), int(rewardId), int(rewardNum), int(pageID), run(int, part, 15),
             int(arrange), bool(isclip), int(StartTime), int(random))

// A page of the outfit album, by page id. Pages are ordered by `number`.
CONFIG_TABLE(OutfitsNameTemplate, string(Key), string(name), int(number), string(iconFile))

// What the special model wears to show an outfit, by outfit id.
CONFIG_TABLE(OutfitsViewTemplate, string(Key), run(int, part, 15))

// What the heroine wears in the story of a level, by task id.
CONFIG_TABLE(StoryOutifitTemplate, string(Key), string(name), run(int, Dress, 15))

// A colour version of an outfit, by outfit id. Versions of one outfit have the same `groupId`.
CONFIG_TABLE(DyeingOutfits, string(Key), int(groupId), string(colornum))

// A dyed version of the outfit `OutfitId`, by an outfit id of its own. `StartTime` is as in OutfitsTemplate.
CONFIG_TABLE(DyeingOutfitsTemplate, string(Key), int(OutfitId), string(name), int(pageID), int(partID),
             run(int, part, 15), int(arrange), int(StartTime))

// What the special model wears to show a dyed outfit, by outfit id.
CONFIG_TABLE(DyeingOutfitsViewTemplate, string(Key), run(int, part, 15))
