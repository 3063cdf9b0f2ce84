#pragma once

#include "config/ItemCount.h"

#include <string>
#include <string_view>
#include <vector>

struct ActivityChapterTemplate;
struct LimitOrderTemplate;
struct MemoryActivity;

// How client and server both read the tables of event stories, orders, the review and the treasure hunts.
namespace story_rules {

// In the order in which they are played, which is that of their keys as texts.
std::vector<const ActivityChapterTemplate*> chaptersOf(int activityId);
// The level that must be passed before this one of an event; 0 for the event's first.
int forerunnerOf(int level);

// Pieces of the player's own that an order asks for.
struct Requirement {
    std::string style; // a tag, or a parameter from "A1" to "E2"
    int star = 0;      // at least
    int pieces = 0;
};
// Only those that are set: pages and popups number them by their place in this list, from 1.
std::vector<Requirement> requirementsOf(const LimitOrderTemplate& order);
std::vector<ItemCount> materialsOf(const LimitOrderTemplate& order);
std::vector<ItemCount> rewardsOf(const LimitOrderTemplate& order);
// Whether orders never ask for it, since nobody may be left without.
bool isIgnoreItem(int itemId);

// Lists of StepChargeTemplate.
enum OrderPrices { ForMoreOrders = 6, ForAnotherOrder = 7 };
// In diamonds, after so many purchases of the day. The last step repeats.
int orderPrice(OrderPrices list, int made);
int ordersForSale();

// The review's rewards, by the numbers with which they are claimed, less 1.
constexpr std::string_view ReviewGoalTypes[] = {"ClothCollect", "CompetitionTimes", "FriendsNum", "NormalReward"};
// The highest one that is reached; null for none.
const MemoryActivity* reviewGoal(std::string_view type, int value);

} // namespace story_rules
