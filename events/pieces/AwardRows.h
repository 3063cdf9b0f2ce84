#pragma once

#include "events/ActivityAwardInfo.h"

#include <functional>
#include <string>
#include <vector>

struct ActivityTemplate;

// For dialogs that list an event's rewards.

// What is still to be had comes first, the nearest goal on top.
std::vector<ActivityAwardInfo> sortedForDialog(std::vector<ActivityAwardInfo> tiers);
// Claims a reward, shows it, and tells analytics and, by `news`, the event's page. `onShown` also runs when the dialog
// has gone: wrap it in whileShown().
void claimFromDialog(const ActivityTemplate& event, int rewardId, const std::string& news,
                     std::function<void()> onShown);
