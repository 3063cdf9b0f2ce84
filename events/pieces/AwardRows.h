#pragma once

#include "events/ActivityAwardInfo.h"

#include <vector>

// For dialogs that list an event's rewards.

// What is still to be had comes first, the nearest goal on top.
std::vector<ActivityAwardInfo> sortedForDialog(std::vector<ActivityAwardInfo> tiers);
