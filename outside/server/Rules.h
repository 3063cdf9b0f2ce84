#pragma once

#include "config/ItemCount.h"
#include "outside/server/Player.h"

#include <cstdint>
#include <optional>
#include <vector>

struct StepChargeTemplate;

// Rules of the game that several endpoints go by.
namespace outside {

struct Call;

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

// 0 for one that no level has opened yet.
int64_t startOfEvent(const Player& player, int event);
bool isEventOpen(const Player& player, int event, int64_t now);

// Days turn at 11:00 UTC.
constexpr int secondsADay = 86400;
int64_t dayOf(int64_t now);
int secondsToNextDay(int64_t now);
// Weeks turn with the day that begins on Sunday.
constexpr int64_t weekOfDay(int64_t day) { return (day + 4) / 7; }

// The moment that a config time like 2026010112 names, or 0 for what isn't one.
int64_t secondsOf(int configTime);
// As tables say from when something is there: 0 never, 1 always, or a config time.
bool hasCome(int time, int64_t now);

int parameter(int id);

// What is bought again and again costs more each time. Counted from 1; none when there is no further one.
enum PriceList { ForAdvancedLevels = 1, ForPostSlots = 2, ForEventLevels = 3, ForEvents = 5, ForModelSlots = 9 };
const StepChargeTemplate* priceOf(PriceList list, int purchase);

// What a table lists, without the places that it leaves empty.
Items sumOf(const std::vector<ItemCount>& list);
void add(Items& to, const Items& more);
void give(Player& player, const Items& items, int64_t now);
// Gives them to the sender, and names them in the reply's "reward".
void grant(Call& call, const Items& reward);
// Items as most replies list them, without the places that a table leaves empty.
struct Goods {
    int item = 0, num = 0;
    static void members(auto& goods, auto member) { member("item", goods.item), member("num", goods.num); }
};
std::vector<Goods> listOf(const Items& items);

// The first clear of a level opens events and tasks.
void openWithLevel(Player& player, int level, int64_t now);

// Members of the save that other replies hold as well.
JsonObject showcase(const Player& player); // how the loading screen shows the player
JsonObject imageOf(const Player& player);  // how others see the player

} // namespace outside
