/*
 * Answers what a design event offers and how far the player has come with it, and sends her
 * claims. Both kinds of reward come from one list of the event and are told apart by whether they
 * are paid. Nothing is stored here: progress is read from the game's activity data at each call,
 * so a page only has to ask again after a change.
 */
#include "events/draws/DesignEvent.h"

#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "events/ActivityHelper.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/TierList.h"

namespace design_event {

namespace {

const ActivityData& progress() { return GameManager::getInstance()->activityData; }

std::vector<ActivityAwardInfo> rewardsOf(const ActivityTemplate& event, bool arePaid)
{
    std::vector<ActivityAwardInfo> rewards = ActivityHelper::getRewards(event);
    std::erase_if(rewards, [arePaid](const ActivityAwardInfo& reward) { return reward.isPaid != arePaid; });
    return rewards;
}

} // namespace

bool isMade(int activityId, int recipeId) { return progress().getActivitySelfPlane(activityId, recipeId) > 0; }
int madeCount(int activityId) { return progress().getActivitySelfTotal(activityId); }

std::vector<int> sketchesOf(int activityId)
{
    std::vector<int> recipes;
    for (const ActivityAwardTemplate* row : event_rules::awardRowsOf(activityId)) recipes.push_back(row->itemId);
    return recipes;
}

std::vector<ActivityAwardInfo> recipesOf(const ActivityTemplate& event) { return rewardsOf(event, true); }
std::vector<ActivityAwardInfo> tiersOf(const ActivityTemplate& event) { return rewardsOf(event, false); }

std::vector<ItemCount> contentsOf(const ActivityAwardInfo& tier)
{
    // The division turns the reward's index into the row's key: with a step of 10, index 30 would
    // read row 3.
    const DesignReward& row = DesignReward::get(tier.rewardIndex / event_rules::DesignTierStep);
    std::vector<ItemCount> items = itemsOf(row.ItemIdRun(), row.ItemNumRun());
    // Entries without a count are dropped, so the result can be shorter than the row's runs.
    std::erase_if(items, [](const ItemCount& item) { return item.count <= 0; });
    return items;
}

RecipeState stateOf(int activityId, const ActivityAwardInfo& recipe)
{
    // The claim is checked before the making, so a recipe that isn't claimed stays for sale
    // whatever has been made.
    if (recipe.state != RewardState::Claimed) return RecipeState::ForSale;
    return isMade(activityId, recipe.itemId) ? RecipeState::Made : RecipeState::Bought;
}

void sendGetActivityAward(PBase* scene, const ActivityTemplate& event, int rewardId)
{
    if (!mayClaim(scene, event, rewardId)) return;
    claimEventReward(event, rewardId, {.report = announcing("EVENT_GETACTIVITYREWARD")});
}

} // namespace design_event
