/*
 * Works out limits, opening times, days, prices and item lists from the config tables and the
 * player's own counts. The time is handed in rather than read from a clock, so all answers within
 * a request can agree. Most functions only compute; the ones that use or renew plays and the ones
 * that give items change the player.
 */
#include "outside/server/Rules.h"

#include "config/ActivityType.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Levels.h"
#include "config/tables/Shops.h"
#include "engine/core/Lookup.h"
#include "outside/server/Endpoint.h"
#include "outside/server/events/EventShops.h"

#include <chrono>

namespace outside {

namespace {

constexpr int dayTurns = 11 * 3600;

enum Parameter { EventPlays = 1204, EventPlaysBought = 1205 };

} // namespace

bool isStoryOnly(int level) { return LevelInfoTemplate::get(level).type == 1; }

std::optional<int> playsLeft(const Player& player, int level)
{
    if (isAdvancedLevel(level)) {
        // Each purchase adds a whole daily allowance: with a limit of 3, one purchase and 4 used,
        // 3 * 2 - 4 = 2 are left.
        const int daily = LevelScoreTemplate::get(level).limitTimes;
        return daily * (1 + engine::valueOr(player.passesBought, level)) - engine::valueOr(player.passesUsed, level);
    }
    if (isEventLevel(level) && !isStoryOnly(level)) return eventPlaysLeft(player);
    return std::nullopt;
}

int eventPlaysLeft(const Player& player)
{
    return parameter(EventPlays) + player.eventPlaysBought * parameter(EventPlaysBought) - player.eventPlaysUsed;
}

void usePlays(Player& player, int level, int count)
{
    // Levels without a limit aren't counted at all.
    if (!playsLeft(player, level)) return;
    (isEventLevel(level) ? player.eventPlaysUsed : player.passesUsed[level]) += count;
}

void renewEventPlays(Player& player)
{
    const int bought = player.eventPlaysBought * parameter(EventPlaysBought);
    // Bought plays count as used first, and what is left of them is carried over as a negative
    // use. With 10 bought and 8 used this gives -2, so the new day has its allowance and 2 more.
    // With 12 used it gives 0.
    player.eventPlaysUsed = std::min(0, player.eventPlaysUsed - bought);
    player.eventPlaysBought = 0;
}

int64_t startOfEvent(const Player& player, int event)
{
    enum { ByCalendar = 1, ByLevel = 2 };
    const ActivityTemplate& row = ActivityTemplate::get(event);
    if (row.OpenType == ByCalendar) return secondsOf(row.StartTime);
    return row.OpenType == ByLevel ? engine::valueOr(player.eventStarts, event) : 0;
}

bool isEventOpen(const Player& player, int event, int64_t now)
{
    const ActivityTemplate& row = ActivityTemplate::get(event);
    if (ActivityType{row.ActivityType} == ActivityType::RecallPackage) return now < endOfRecallOffers(player);
    const int64_t start = startOfEvent(player, event);
    // OpenTime is in hours, and 0 or less means no end. A start of 0 is never open.
    return start > 0 && start <= now && (row.OpenTime <= 0 || now <= start + row.OpenTime * 3600LL);
}

int64_t dayOf(int64_t now) { return (now - dayTurns) / secondsADay; }

// Runs from 86400 at the very turn down to 1 a second before the next, never 0.
int secondsToNextDay(int64_t now) { return static_cast<int>(secondsADay - (now - dayTurns) % secondsADay); }

int64_t secondsOf(int configTime)
{
    using namespace std::chrono;
    // 2026010112 splits into 2026, 01, 01 and the hour 12, taken as UTC.
    const year_month_day date(year(configTime / 1000000), month(configTime / 10000 % 100), day(configTime / 100 % 100));
    if (!date.ok()) return 0;
    return (sys_days(date).time_since_epoch() + hours(configTime % 100)) / seconds(1);
}

bool hasCome(int time, int64_t now) { return time == 1 || (time > 1 && secondsOf(time) <= now); }

int parameter(int id) { return ParaConfigTemplate::get(id).para; }

const StepChargeTemplate* priceOf(PriceList list, int purchase)
{
    // The last two digits of a step's id are the number of the purchase: 203 is the third.
    for (const StepChargeTemplate& step : StepChargeTemplate::all())
        if (step.type == list && step.id() % 100 == purchase) return &step;
    return nullptr;
}

Items sumOf(const std::vector<ItemCount>& list)
{
    Items items;
    // An item listed twice is added up: {5, 2}, {0, 0}, {5, 3} makes 5 of item 5.
    for (const auto& [item, count] : list)
        if (item > 0 && count > 0) items[item] += count;
    return items;
}

void add(Items& to, const Items& more)
{
    for (const auto& [item, count] : more) to[item] += count;
}

void give(Player& player, const Items& items, int64_t now)
{
    // listOf() drops counts of 0 and less, so giving can't take anything away.
    for (const auto& [item, count] : listOf(items)) player.change(item, count, now);
}

void grant(Call& call, const Items& reward)
{
    give(call.player(), reward, call.now);
    call.reply("reward", reward);
}

std::vector<Goods> listOf(const Items& items)
{
    std::vector<Goods> list;
    for (const auto& [item, count] : items)
        if (item > 0 && count > 0) list.push_back({item, count});
    return list;
}

} // namespace outside
