#pragma once

#include "outside/server/Player.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

// Rules of the game that several endpoints go by.
namespace outside {

constexpr bool isAdvancedLevel(int level) { return level >= 10001 && level <= 99999; }
constexpr bool isEventLevel(int level) { return level >= 100001 && level <= 8999999; }
// Told as a story, without dressing.
bool isStoryOnly(int level);

// How often the level can still be played today. None where there is no limit, as in all ordinary chapters.
std::optional<int> playsLeft(const Player& player, int level);
// Event levels share one count.
int eventPlaysLeft(const Player& player);
void usePlays(Player& player, int level, int count);
// A new day: bought ones that are left stay.
void renewEventPlays(Player& player);

bool isEventOpen(const Player& player, int event, int64_t now);

// Seconds until the day turns, at 11:00 UTC.
int secondsToNextDay(int64_t now);

// The moment that a config time like 2026010112 names, or 0 for what isn't one.
int64_t secondsOf(int configTime);

int parameter(int id);

void give(Player& player, const std::map<int, int>& items, int64_t now);
// Items as most replies list them.
struct Goods {
    int item = 0, num = 0;
    static void members(auto& goods, auto member) { member("item", goods.item), member("num", goods.num); }
};
std::vector<Goods> listOf(const std::map<int, int>& items);

// The first clear of a level opens events and tasks, and every result counts for some of them.
void openWithLevel(Player& player, int level, int64_t now);
void countResult(Player& player, int level, int rank);
// The achievements whose rewards can be fetched.
std::vector<int> waitingAchievements(const Player& player);

// Members of the save that other replies hold as well.
JsonObject drawStatus();
JsonObject offerStatus(const Player& player, int64_t now);
JsonObject showcase(const Player& player); // how the loading screen shows the player
JsonObject imageOf(const Player& player);  // how others see the player

} // namespace outside
