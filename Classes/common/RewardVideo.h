#pragma once

#include <string>

class PBase;

// Plays the rewarded video of a key. A player who hasn't agreed to advertising is asked first, and nothing plays unless
// she agrees. The scene hears of the end by onGetFreeVideoUnlocked(); `source` names the feature in analytics.
void playRewardVideo(PBase* scene, const std::string& key, const std::string& source);
