#pragma once

#include "config/ItemCount.h"
#include "events/ActivityAwardInfo.h"

#include <vector>

class PBase;
struct ActivityTemplate;

// The rules of the events in which recipes are made, for whatever page shows them.
namespace design_event {

// Whether the player has made the recipe while the event ran.
bool isMade(int activityId, int recipeId);
// How many different ones she has.
int madeCount(int activityId);
// The recipes that a sketch event hands out.
std::vector<int> sketchesOf(int activityId);

// --- the limited design event: its rewards are recipes for tokens, and tiers for those that are made ---

std::vector<ActivityAwardInfo> recipesOf(const ActivityTemplate& event);
std::vector<ActivityAwardInfo> tiersOf(const ActivityTemplate& event);
std::vector<ItemCount> contentsOf(const ActivityAwardInfo& tier);

enum class RecipeState { ForSale, Bought, Made };
RecipeState stateOf(int activityId, const ActivityAwardInfo& recipe);

// Buys a recipe or claims a tier, and shows what it brings; or the scene says why not. "EVENT_GETACTIVITYREWARD"
void sendGetActivityAward(PBase* scene, const ActivityTemplate& event, int rewardId);

} // namespace design_event
