#pragma once

#include <string>

struct ActivityAwardInfo;
struct ActivityTemplate;

// How events whose rewards come in tiers speak of what they count: tokens spent, found or owned, or points.
namespace tier_texts {

// Before the count: "Seashells found: "
std::string progressCaption(const ActivityTemplate& event);
// "Find 25 Seashells"
std::string condition(const ActivityTemplate& event, const ActivityAwardInfo& tier);
// "Find 3 more Seashells first."
std::string shortfall(const ActivityTemplate& event, const ActivityAwardInfo& tier);

} // namespace tier_texts
