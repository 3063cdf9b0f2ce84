// Card designs, letter papers and the card templates of posts; what sharing a greeting card brings.
#include "outside/server/lookbook/GreetingCards.h"

#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"

#include <utility>

namespace outside {

namespace {

enum Code { Done = 0, NotOffered = 1, OwnedAlready = 2, TooPoor = 7 };
constexpr int cardShare = 14;
constexpr int firstDesign = 2010001, firstPaper = 2020001;

// Returns 0 on success, on which buyTemplate() relies to go on. Owning is checked before paying,
// so nobody pays twice for one item, and a failed payment changes nothing. At a price of 0 no
// payment is tried and the costs in the reply are empty.
int sell(Call& call, int item, int currency, int price, const char* costsKey)
{
    Player& player = call.player();
    if (player.owns(item)) return OwnedAlready;
    if (price > 0 && !player.pay(currency, price, call.now)) return TooPoor;
    player.change(item, 1, call.now);
    call.reply(costsKey, price > 0 ? Items{{currency, price}} : Items());
    return Done;
}

int buyTemplate(Call& call)
{
    enum { Free = 1, ForSale = 2 };
    const int item = call.number("id");
    const CoverTemplate* row = CoverTemplate::find(item);
    // Rows with another getType can't be got by this request, whatever their price.
    if (!row || (row->getType != Free && row->getType != ForSale)) return NotOffered;
    // A free row counts as price 0 even if its price1 says otherwise.
    if (const int refusal = sell(call, item, row->currency, row->getType == Free ? 0 : row->price1, "cost"))
        return refusal;
    call.reply("rewards", Items{{item, 1}});
    return Done;
}

int buyDesignOrPaper(Call& call)
{
    const int item = call.number("item");
    const GreetingcardTemplate* row = GreetingcardTemplate::find(item);
    return row && row->getType == 1 ? sell(call, item, row->currency, row->price1, "costs") : NotOffered;
}

// Neither can be lost, so whoever has them got them before.
int giveStarterGoods(Call& call)
{
    if (call.number("type") != 1) return NotOffered;
    Items goods;
    // Only what is missing is granted, so a repeated request gives nothing more and still answers
    // Done.
    for (const int item : {firstDesign, firstPaper})
        if (!call.player().owns(item)) goods[item] = 1;
    grant(call, goods);
    return Done;
}

// --- chances ---

auto openCardEvents(const Call& call) { return openEvents(call.player(), ActivityType::GreetingCards, call.now); }

// The deed is checked first, so "type" is read only from requests that share something. One share
// brings a chance in each open event. The limit holds for today alone, while left piles up: three
// shares on each of two days make 6 chances, and a fourth share on one day adds none.
void countShare(Call& call, Player& player, const Deed& deed)
{
    if (deed.type != Task::Share || call.number("type") != cardShare) return;
    for (const ActivityTemplate* event : openCardEvents(call))
        if (auto& chances = player.state<CardChances>().events[event->id()]; chances.today < CardChances::mostADay)
            ++chances.today, ++chances.left;
}

int spinWheel(Call& call)
{
    enum { NoChance = 1, Failed = 9 };
    const ActivityTemplate* event = eventOf(call, {ActivityType::GreetingCards});
    if (!event) return Failed;
    // Read through const and with a default, so an event in which she has never shared counts as
    // no chances and gets no entry.
    if (engine::valueOr(std::as_const(call.player()).state<CardChances>().events, event->id()).left < 1)
        return NoChance;
    Items prize;
    drawFromGroup(call.world, leadingInt(event->Para), prize);
    if (prize.empty()) return Failed;
    // The chance is taken only once there is a prize; an empty draw answers Failed and costs
    // nothing.
    --call.player().state<CardChances>().events[event->id()].left;
    grant(call, prize);
    return Done;
}

// Chances left over stay for the following days; only the daily count starts again.
void beginDay(Call&, Player& player, int64_t)
{
    for (auto& [event, chances] : player.state<CardChances>().events) chances.today = 0;
}

void addToSave(Call& call, Save& save)
{
    // This is a copy: open events without an entry are shown with zeros, but her own record
    // doesn't grow by them. try_emplace leaves the chances that she has untouched.
    auto events = std::as_const(call.player()).state<CardChances>().events;
    for (const ActivityTemplate* event : openCardEvents(call)) events.try_emplace(event->id());
    save("greet_card_draw_status", events);
}

constexpr Endpoint endpoints[] = {
    {"/cardtemplate", "id:i tranid:t", buyTemplate},
    {"/buyletterpaper", "item:i tranid:t", buyDesignOrPaper},
    {"/addinititem", "type:i tranid:t", giveStarterGoods},
    {"/greetcarddraw", "activity_id:i tranid:t", spinWheel},
};

} // namespace

Feature greetingCardsFeature()
{
    return {.endpoints = endpoints, .save = addToSave, .newDay = beginDay, .count = countShare};
}

} // namespace outside
