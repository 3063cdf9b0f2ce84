#pragma once

#include "events/ActivityAwardInfo.h"

#include <functional>
#include <map>
#include <vector>

struct ActivityTemplate;

// The event in which two characters, 1 and 2, are won over with gifts. Each has rewards of her own.
namespace favours {

constexpr int Hearts = 6;
// A claim or a gift has changed something.
constexpr char Changed[] = "EVENT_NEWFAVORPOINT_REFRESHVIEW";

int pointsOf(const ActivityTemplate& event, int character);
std::vector<ActivityAwardInfo> rewardsOf(const ActivityTemplate& event, int character);
// In percent, a heart for each of her first rewards.
std::vector<float> heartsOf(const ActivityTemplate& event, int character);
// She has reached all her rewards.
bool isFull(const ActivityTemplate& event, int character);

// What one piece brings with her.
int valueOf(int giftId, int character);
// Their item ids, the one that she likes best first.
std::vector<int> giftsFor(int character);
// How many of which. `onGiven` also runs when the screen has gone.
void give(const ActivityTemplate& event, int character, const std::map<int, int>& gifts, std::function<void()> onGiven);

} // namespace favours
