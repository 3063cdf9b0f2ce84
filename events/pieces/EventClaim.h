#pragma once

#include "Classes/brightmere/BrightmereEvent.h"
#include "events/EventRequest.h"

#include <vector>

struct ActivityTemplate;

// What a claim has brought and cost.
struct EventClaim {
    int activityId = 0;
    int rewardId = 0;
    std::vector<ItemCount> rewards;
    ItemCount price; // no item for a reward that is free

    // For analytics: the gains, and that the reward was claimed.
    std::vector<BrightmereEvent> reports() const;
};

// Words for the server's refusals: for all that a claim in this event can meet, or only for a reward that she has had.
RefusalText refusalsOf(const ActivityTemplate& event);
std::string claimedAlreadyText(int code);

// Asks for a reward under the busy cover and books it: items, tokens paid, the claim itself, the day of a login
// calendar. It shows and tracks nothing. Most pages want ActivityModel::sendGetActivityRewardReq, which does; this is
// for those with popups and tips of their own. `onBooked` also runs when the page has gone: wrap it in whileShown().
void claimEventReward(const ActivityTemplate& event, int rewardId, std::function<void(const EventClaim&)> onBooked,
                      RefusalText refusal = {});
