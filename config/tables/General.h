#pragma once

#include "config/ConfigColumns.h"

// A numbered parameter of the game.
CONFIG_TABLE(ParaConfigTemplate, string(Key), int(para))

// A picture for the loading screen.
CONFIG_TABLE(LoadingRandomTemplate, string(Key), string(name), int(RandomType), string(RandomCondition),
             string(infoFile), string(summaryFile))

// How often a kind of interstitial advertisement may come.
CONFIG_TABLE(PlaqueAdvertisingTemplate, string(Key), int(cdTime), int(count), string(country))

// A place where a rewarded video can be watched.
CONFIG_TABLE(AdsTemplate, string(Key), int(DrawType), int(Times), int(PlayCd), int(DailyLimit), int(PopupCd),
             int(OpenLevel))

// The reward for a number of shares, by that number.
CONFIG_TABLE(ShareBonusTemplate, string(Key), int(shareCount), int(rewardId), int(rewardNumber), string(icon))
