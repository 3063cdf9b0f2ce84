#pragma once

#include "config/ConfigColumns.h"

// A numbered parameter of the game.
CONFIG_TABLE(ParaConfigTemplate, string(Key), int(para))

// A picture for the loading screen. `RandomType` 1 is always there, 2 from the level `RandomCondition` on.
CONFIG_TABLE(LoadingRandomTemplate, string(Key), string(name), int(RandomType), string(RandomCondition),
             string(infoFile), string(summaryFile))

// How often a kind of interstitial advertisement may come: at most `count`, `cdTime` minutes apart.
CONFIG_TABLE(PlaqueAdvertisingTemplate, string(Key), int(cdTime), int(count), string(country))

// A place where a rewarded video can be watched: "1" the prize wheel, "2" the mystery store. Pauses are in minutes,
// `OpenLevel` is a task id.
CONFIG_TABLE(AdsTemplate, string(Key), int(DrawType), int(Times), int(PlayCd), int(DailyLimit), int(PopupCd),
             int(OpenLevel))

// The reward for a number of shares, by that number.
CONFIG_TABLE(ShareBonusTemplate, string(Key), int(shareCount), int(rewardId), int(rewardNumber), string(icon))
