// What the events of collecting and tasks need beside claims: new grids for diamonds, gifts for a
// neighbour, and goals of the whole server.
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "config/tables/Shops.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"

#include <algorithm>
#include <climits>

namespace outside {

namespace {

// Sells new task grids, takes gifts that win a neighbour's favour, and tells the totals of events
// that the whole server shares. The requests check the event first, and the two that cost
// something change the player's EventProgress only after she has paid. Totals grow apart from
// these requests, when countPresent hears of a present that was sent.
int buyGrid(Call& call)
{
    enum { Done = 0, TooPoor = 1, LinesLeft = 2, Failed = 9 };
    constexpr int gridPrices = 4;
    const ActivityTemplate* event = eventOf(call, {ActivityType::TaskGrid});
    const auto& before = std::as_const(call.player()).state<EventProgress>();
    // Rows of one price type follow each other: after two grids the next is row 403.
    const int row = gridPrices * 100 + before.gridsBought + 1;
    const StepChargeTemplate* price = StepChargeTemplate::find(row);
    // The client must name the very row that is due, so a repeated request doesn't buy a second
    // grid. When the rows run out, find gives null and nothing more is sold.
    if (!event || call.number("buy_id") != row || !price || price->type != gridPrices) return Failed;
    // Asked before paying, so she keeps her diamonds while lines are left.
    if (!canRedrawGrid(before, event->id())) return LinesLeft;
    if (!call.player().pay(Diamonds, price->priceNum, call.now)) return TooPoor;

    auto& progress = call.player().state<EventProgress>();
    ++progress.gridsBought;
    redrawGrid(progress, event->id());
    call.reply("diamond", price->priceNum);
    return Done;
}

int giveGifts(Call& call)
{
    enum { Done = 0, TooFew = 1, FavourIsWon = 2, Failed = 9 };
    const ActivityTemplate* event = eventOf(call, {ActivityType::FavorPoints});
    const int gifts = call.number("num");
    if (!event || gifts < 1) return Failed;
    const std::vector<event_rules::Slot> tiers = event_rules::slotsOf(*event);
    const int points = std::as_const(call.player()).state<EventProgress>().counter(event->id());
    // The test for no tiers has to come first, as back() needs one.
    if (tiers.empty() || points >= tiers.back().tokenCount) return FavourIsWon;
    if (!call.player().pay(event->TokenType, gifts, call.now)) return TooFew;

    // Multiplied in 64 bits and then cut to the range of int.
    const int gained = static_cast<int>(std::min<int64_t>(int64_t{gifts} * leadingInt(event->Para), INT_MAX));
    // Points stop at the last tier: with 95 of 100 and 20 gained, 5 are added, though the answer
    // still says 20.
    call.player().state<EventProgress>().add(event->id(), std::min(gained, tiers.back().tokenCount - points));
    call.reply("like_num", gained);
    return Done;
}

// --- the whole server ---

template <ActivityType type>
int tellTotals(Call& call)
{
    enum { Done = 0, Failed = 9 };
    const ActivityTemplate& event = ActivityTemplate::get(call.number("atv_id"));
    // Each path answers for its own type of event only, so the id of another type fails.
    if (ActivityType{event.ActivityType} != type || !isEventOpen(call.player(), event.id(), call.now)) return Failed;
    call.reply("sum", totalOf(call, event));
    call.reply("self_sum", engine::valueOr(std::as_const(call.player()).state<EventProgress>().shares, event.id()));
    return Done;
}

void countPresent(Call& call, Player& player, const Deed& deed)
{
    if (deed.type == Task::PresentSent) addToWholeServer(call, player, ActivityType::FullServer, deed.amount);
}

constexpr Endpoint endpoints[] = {
    {"/refreshsudoku", "activity_id:i buy_id:i tranid:t", buyGrid},
    {"/atvcopygivegift", "activity_id:i num:i tranid:t", giveGifts},
    {"/getflowerserver", "atv_id:i", tellTotals<ActivityType::FullServer>},
    {"/getbuyserver", "atv_id:i", tellTotals<ActivityType::FullServerPackages>},
};

} // namespace

Feature eventCollectionsFeature() { return {.endpoints = endpoints, .count = countPresent}; }

} // namespace outside
