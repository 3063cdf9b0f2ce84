#pragma once

#include "config/ItemCount.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct ActivityAwardTemplate;
struct ActivityTemplate;
struct ExchangeTemplate;

// How the tables of the timed events are read. The client and the server both count and both price, so they must read
// them alike.
namespace event_rules {

constexpr int MainCounter = 0; // among the keys of an event's progress

// --- rewards: the place of one in its list is its id ---

struct Slot {
    ItemCount reward;
    int tokenCount = 0; // its price, or the progress that it takes
};
// The filled slots of the event's own row.
std::vector<Slot> slotsOf(const ActivityTemplate& event);
// Rewards that have a table of their own, by key as a number.
std::vector<const ActivityAwardTemplate*> awardRowsOf(int activityId);
// What all players together must reach: the tables' figure, scaled to the size of the server.
int scaledToServer(int amount);

constexpr int RewardsPerCamp = 100; // the goods of the second camp have the ids from this one on
std::vector<const ExchangeTemplate*> campGoodsOf(int activityId, int camp);
// The own camp's discount is rounded in the shop's favour, and nothing is free.
int campPrice(const ExchangeTemplate& good, int ownCamp);

constexpr int FirstPaidPassReward = 100000;
constexpr int DesignTierStep = 100; // the free tiers of the design event have the ids 100, 200 ...
// In the event with two favours: the counter that a slot goes by.
constexpr int favourOfSlot(int id) { return id < 6 ? 1 : 2; }

constexpr ItemCount InvitationPresent{10001, 4000}; // for sharing her code, once a day

// --- tasks ---

constexpr int AllOfTheDay = 200; // the type of the task that is done when the day's others are
// How much of what was done counts for a task of the same type that has this condition.
int counted(int taskType, std::string_view condition, int amount, std::span<const std::string> values);

// The grid's rewards: three rows, three columns, and then the one for all cells.
constexpr int GridLines = 6, GrandReward = 6;
// Places in the grid, from 0.
std::array<std::size_t, 3> cellsOfLine(int line);
// A slot for each line; the grand reward has all the others.
std::vector<ItemCount> gridPrize(const ActivityTemplate& event, int reward);
// The tasks of the grid that follows the one whose highest task this is; 0 gives the first grid.
std::vector<int> nextGrid(int activityId, int highestTask);

} // namespace event_rules
