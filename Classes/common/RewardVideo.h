#pragma once

#include <functional>
#include <string>

class PBase;

// At once for a player who has agreed to advertising. Any other is asked first, and nothing happens unless she agrees.
void withAdvertisingConsent(PBase* scene, const std::function<void()>& action);

// Scheduled on the scene until the video opens.
constexpr const char* AwaitedRewardVideo = "awaited-video";
// Plays the rewarded video of a key, with her consent. The scene hears of the end by onGetFreeVideoUnlocked();
// `source` names the feature in analytics. Until the video opens she can't leave, nor ask for another.
void playRewardVideo(PBase* scene, const std::string& key, const std::string& source);
