#pragma once

#include "Classes/brightmere/BrightmereEvent.h"
#include "events/EventRequest.h"

#include <functional>
#include <optional>
#include <vector>

struct ActivityTemplate;
enum class RibbonType : int;

// What a claim has brought and cost.
struct EventClaim {
    int activityId = 0;
    int rewardId = 0;
    std::vector<ItemCount> rewards;
    ItemCount price; // no item for a reward that is free

    // For analytics: the gains, and that the reward was claimed.
    std::vector<BrightmereEvent> reports() const;
    std::vector<BrightmereEvent> reportsWithPrice() const;
    // They know a task by its id, a reward by its place.
    std::vector<BrightmereEvent> reportsOfTask() const;
};

// Words for the server's refusals: for all that a claim in this event can meet, or only for a reward that she has had.
RefusalText refusalsOf(const ActivityTemplate& event);
std::string claimedAlreadyText(int code);

// What is special about a page's claims.
struct ClaimManner {
    RefusalText refusal;
    // What analytics hear, in one batch.
    std::function<std::vector<BrightmereEvent>(const EventClaim&)> analytics = &EventClaim::reports;
    // All is booked. It also runs when the page has gone: wrap what is the page's in whileShown().
    std::function<void(const Receipt&)> report;
    // Only the first item is shown, with this ribbon.
    std::optional<RibbonType> ribbon;
};

// Claims a reward of an event and shows it: a Deal that also books the claim itself and the day of a login calendar.
// Most pages want ActivityModel::sendGetActivityRewardReq, on which all pages refresh.
void claimEventReward(const ActivityTemplate& event, int rewardId, ClaimManner manner = {});
