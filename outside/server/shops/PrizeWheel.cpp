// The prize wheel, and what the save says of films.
#include "config/tables/General.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/shops/Store.h"

#include <algorithm>

namespace outside {
namespace {

enum { Done = 0, DayIsOver = 1, Pausing = 2, Failed = 9 };
constexpr int WheelId = 100, FirstPrizes = 101, SecondPrizes = 102; // the two drop groups take turns

// inRun counts the spins since the last pause and today those since the day began. prizes is the
// group of the next spin and outlives both resets, so the groups keep taking turns.
struct Spins {
    static constexpr auto word = "spins";
    int inRun = 0, today = 0, prizes = FirstPrizes;
    int64_t pauseEnd = 0;

    static void members(auto& spins, auto member)
    {
        member("inRun", spins.inRun), member("today", spins.today);
        member("prizes", spins.prizes), member("pauseEnd", spins.pauseEnd);
    }
};

const AdsTemplate& rules() { return AdsTemplate::get("1"); }

void refill(Call&, Player& player, int64_t)
{
    // A new day also ends a pause that is still running, since pauseEnd falls back to 0.
    Spins& spins = player.state<Spins>();
    spins = {.prizes = spins.prizes};
}

void endPause(Call& call)
{
    Spins& spins = call.player().state<Spins>();
    // A pauseEnd of 0 means that there is no pause. When one ends, only the run begins anew; the
    // spins of the day still count.
    if (spins.pauseEnd != 0 && spins.pauseEnd <= call.now) spins = {.today = spins.today, .prizes = spins.prizes};
}

int spin(Call& call)
{
    Spins& spins = call.player().state<Spins>();
    if (call.number("drawid") != WheelId || !isCleared(call.player(), rules().OpenLevel)) return Failed;
    // The day is checked before the run, so that after the last spin of the day she is told to
    // come back tomorrow and not to wait for a pause that was never started.
    if (spins.today >= rules().DailyLimit) return DayIsOver;
    if (spins.inRun >= rules().Times) return Pausing;
    Items prize;
    drawFromGroup(call.world, spins.prizes, prize);
    // Nothing has been counted yet, so a group without a prize costs no spin.
    if (prize.empty()) return Failed;

    ++spins.today, ++spins.inRun;
    // With 3 spins in a run and 6 a day, the third starts a pause but the sixth doesn't, as no
    // spin is left to wait for.
    if (spins.inRun >= rules().Times && spins.today < rules().DailyLimit)
        spins.pauseEnd = call.now + rules().PlayCd * 60;
    spins.prizes = spins.prizes == FirstPrizes ? SecondPrizes : FirstPrizes;
    give(call.player(), prize, call.now);
    count(call, Task::PrizeWheel);
    call.reply("items", listOf(prize));
    // Already the group of the next spin, for the turn was changed above.
    call.reply("next_pack_id", spins.prizes);
    return Done;
}

void addToSave(Call& call, Save& save)
{
    const Spins& spins = call.player().state<Spins>();
    JsonObject films, forWheel, forShop;
    forWheel("left_cont_times", std::max(rules().Times - spins.inRun, 0));
    forWheel("cont_cd", static_cast<int>(std::max<int64_t>(spins.pauseEnd - call.now, 0)));
    forWheel("left_daily_times", std::max(rules().DailyLimit - spins.today, 0));
    forWheel("daily_cd", secondsToNextDay(call.now));
    forWheel("next_pack_id", spins.prizes);
    forShop("left_daily_times", mysteryFilmsLeft(call.player()));
    films("100", forWheel);
    films("0", forShop);
    save("ads_draw_status", films);
}

constexpr Endpoint endpoints[] = {{"/adsdraw", "drawid:i packid:i? stamina:i? tranid:t", spin}};

} // namespace

Feature prizeWheelFeature() { return {.endpoints = endpoints, .save = addToSave, .newDay = refill, .due = endPause}; }

} // namespace outside
