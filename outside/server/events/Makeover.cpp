// The makeover event: a theme for each day, a few attempts at it, and tiers for the total of their scores.
#include "config/MakeoverRules.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/levels/Judge.h"

#include <algorithm>

namespace outside {

namespace {

using namespace makeover_rules;

// Lets a player dress for the theme of the day, scores the outfit and adds up the scores for each
// event. An attempt is checked, paid for with stamina, judged, raised by a bonus for pieces of the
// event, and then entered in the player's Standing, which her save keeps by event. The total in it
// is what slotForMakeovers measures the reward slots against. Attempts are renewed each day, and
// bought ones that weren't used are kept on top.
enum { Done = 0, NoAttemptLeft = 1, TooPoor = 1, TooTired = 2, Failed = 9 };
constexpr int dropsParameter = 302;
constexpr int bonusPercent = 10; // of the judges' score, for each piece with the event's mark

struct Makeovers {
    static constexpr auto word = "makeovers";

    struct Standing {
        // A fresh standing already has the attempts of a day, so an event without an entry needs
        // no setting up.
        int total = 0, best = 0, attempts = AttemptsADay;
        int bought = 0; // of the attempts that are left: they outlast the day
        Outfit bestOutfit;

        static void members(auto& standing, auto member)
        {
            member("total", standing.total), member("best", standing.best);
            member("attempts", standing.attempts), member("bought", standing.bought);
            member("bestOutfit", standing.bestOutfit);
        }
    };
    std::map<int, Standing> events;

    static void members(auto& makeovers, auto member) { member("events", makeovers.events); }
};

// The requests name none.
Makeovers::Standing standingIn(const Call& call, const ActivityTemplate& event)
{
    // A copy, read through the const player: looking adds no entry to the save. Changes have to go
    // through state<Makeovers>().
    return engine::valueOr(std::as_const(call.player()).state<Makeovers>().events, event.id());
}

// They take turns, a day each. 0 when there is none.
int themeOfDay(const Call& call, const ActivityTemplate& event)
{
    const auto themes = ChangeTemplate::all();
    if (themes.empty()) return 0;
    // Calendar days, so the theme changes with the date and not 24 hours after the start. With 7
    // themes, the ninth day after the first has 9 % 7 = 2, the third theme.
    const int64_t days = dayOf(call.now) - dayOf(startOfEvent(call.player(), event.id()));
    return std::next(themes.begin(), days % std::ssize(themes))->id();
}

int tellStanding(Call& call)
{
    const ActivityTemplate* event = runningEvent(call, ActivityType::Transformation);
    if (!event) return Failed;
    const Makeovers::Standing standing = standingIn(call, *event);
    JsonObject state;
    state("total_score", standing.total);
    state("best_score", standing.best);
    state("times", standing.attempts);
    state("cur_themes", themeOfDay(call, *event));
    call.reply("reform", state);
    if (standing.best > 0)
        call.reply("collocation", standing.bestOutfit);
    else
        call.reply("collocation", JsonObject());
    return Done;
}

int buyAttempt(Call& call)
{
    const ActivityTemplate* event = runningEvent(call, ActivityType::Transformation);
    if (!event) return Failed;
    if (!call.player().pay(Diamonds, AttemptPrice, call.now)) return TooPoor;
    Makeovers::Standing& standing = call.player().state<Makeovers>().events[event->id()];
    // bought goes up as well, so that renewAttempts can tell this attempt from those of the day.
    ++standing.attempts, ++standing.bought;
    return Done;
}

int bonusFor(const Outfit& outfit, const ActivityTemplate& event, int score)
{
    const auto marked = std::ranges::count_if(outfit.worn, [&](const auto& worn) {
        // An event without a mark gives no bonus; otherwise every piece without an event would
        // match the empty Para.
        return !event.Para.empty() && DressTemplate::get(worn.second).event == event.Para;
    });
    // Multiplied first, so that only the end result is rounded down: 3 marked pieces and a score
    // of 250 give 3 * 250 * 10 / 100 = 75.
    return static_cast<int>(marked * score * bonusPercent / 100);
}

int attempt(Call& call)
{
    Player& player = call.player();
    const ActivityTemplate* event = runningEvent(call, ActivityType::Transformation);
    // The theme is 0 without an event too, so the check of the theme below also keeps the null
    // pointer from being used.
    const int theme = event ? themeOfDay(call, *event) : 0;
    const Outfit outfit = ownedPart(call.outfit(), player, theme);
    if (theme == 0 || !isWhole(outfit) || hasTooManyAccessories(outfit)) return Failed;
    if (standingIn(call, *event).attempts < 1) return NoAttemptLeft;
    // Paying comes last of the checks, so a refused outfit costs no stamina.
    if (!player.pay(Stamina, StaminaCost, call.now)) return TooTired;

    const Verdict verdict = judge(outfit, theme, call.now);
    const int bonus = bonusFor(outfit, *event, verdict.total), total = verdict.total + bonus;
    Makeovers::Standing& standing = player.state<Makeovers>().events[event->id()];
    --standing.attempts;
    // The day's attempts are used up before the bought ones. With 5 left, 2 of them bought, three
    // tries leave 2 and 2; the fourth leaves 1 and 1.
    standing.bought = std::min(standing.bought, standing.attempts);
    raise(standing.total, total);
    if (total > standing.best) standing.best = total, standing.bestOutfit = outfit;
    Items drops;
    drawFromGroup(call.world, parameter(dropsParameter), drops);
    give(player, drops, call.now);

    JsonObject score;
    score("total", total);
    score("additions", bonus);
    score("details", verdict.points);
    call.reply("score", score);
    call.reply("stacost", StaminaCost);
    call.reply("items", drops);
    return Done;
}

void renewAttempts(Call&, Player& player, int64_t)
{
    // Nothing is saved up but bought attempts. If a day has 3, then 1 left and none bought becomes
    // 3, while 1 left that was bought becomes 4.
    for (auto& [event, standing] : player.state<Makeovers>().events)
        standing.attempts = std::max(standing.attempts, AttemptsADay + standing.bought);
}

constexpr Endpoint endpoints[] = {
    {"/openactivityrefrom", "tranid:t", tellStanding},
    {"/buyactivityreformtimes", "tranid:t", buyAttempt},
    {"/challenges", "stamina:i tranid:t", attempt},
};

} // namespace

std::optional<EventReward> slotForMakeovers(const Call& call, const ActivityTemplate& event, int id)
{
    // Goes by the sum of all attempts, not by the best one.
    return slotReward(event, id, standingIn(call, event).total);
}

Feature makeoverFeature() { return {.endpoints = endpoints, .newDay = renewAttempts}; }

} // namespace outside
