#pragma once

#include <string>
#include <vector>

struct ActivityTemplate;

// What the events that reward purchases with real money show of themselves.
namespace recharges {

// The event's text, with the store's price of the cheapest purchase that counts.
std::string descriptionOf(const ActivityTemplate& event);

// Where the slots of the event name bundles (config/RechargeBundles.h): the clothes that each begins with.
std::vector<int> clothesOf(const ActivityTemplate& event);

} // namespace recharges
