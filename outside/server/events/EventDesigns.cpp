// The events that lead into the studios: recipes to make, and pieces to dye.
#include "outside/server/events/EventDesigns.h"

#include "config/EventRules.h"
#include "config/StudioRules.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/Store.h"

#include <algorithm>

namespace outside {

namespace {

using namespace event_rules;

// Gives out the sketches of a design event, sells pieces or whole outfits of a dyeing event for
// diamonds, and counts recipes that were made. Both ways of buying find pieces and price in
// DyeingActivity and end in sell(), which does the checks, the payment and the answer. The
// counting is called from outside, and writes into the designs of EventProgress.
enum { Done = 0, TooPoor = 1, AtLimit = 2, Locked = 3, Failed = 9 };

int giveSketches(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::ClothingDesignNew});
    if (!event) return Failed;
    Items missing;
    // Only sketches that she lacks are given, so a repeated request gives nothing and answers with
    // an empty list.
    for (const ActivityAwardTemplate* sketch : awardRowsOf(event->id()))
        if (!call.player().owns(sketch->itemId)) missing[sketch->itemId] = 1;
    give(call.player(), missing, call.now);
    call.reply("rewards", missing);
    return Done;
}

int sell(Call& call, const Items& pieces, int price)
{
    Player& player = call.player();
    // Also catches an outfit of which no row was found, since its price is still 0.
    if (price <= 0) return Failed;
    // Room is checked for all pieces before the payment, so an outfit is sold whole or not at all.
    for (const auto& [piece, count] : pieces)
        if (!hasRoomFor(player, piece, count)) return AtLimit;
    if (!player.pay(Diamonds, price, call.now)) return TooPoor;
    give(player, pieces, call.now);
    call.reply("cost", price);
    call.reply("reward", pieces);
    return Done;
}

int buyPiece(Call& call, int event)
{
    const DyeingActivity* offer = DyeingActivity::find(call.number("itemid"));
    if (!offer || offer->activityId != event) return Failed;
    if (!studio_rules::isUnlocked(*offer, [&](int item) { return call.player().items.contains(item); })) return Locked;
    return sell(call, {{offer->id(), 1}}, offer->Price);
}

// Its first row has the price.
int buyOutfit(Call& call, int event)
{
    Items pieces;
    int price = 0;
    for (const DyeingActivity& row : DyeingActivity::all()) {
        if (row.activityId != event || row.Outfit != call.number("outfit_id")) continue;
        // No piece is in the list only at the first matching row, so the prices in later rows are
        // ignored.
        if (pieces.empty()) price = row.OutfitsPrice;
        pieces[row.id()] = 1;
    }
    return sell(call, pieces, price);
}

int buyForDyeing(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::LimitedDyeing});
    if (!event) return Failed;
    // An itemid of 0 asks for the whole outfit named by outfit_id.
    return call.number("itemid") != 0 ? buyPiece(call, event->id()) : buyOutfit(call, event->id());
}

constexpr Endpoint endpoints[] = {
    {"/getmakedrwaing", "activity_id:i tranid:t", giveSketches},
    {"/buyitemdyeingactivity", "activity_id:i itemid:i outfit_id:i tranid:t", buyForDyeing},
};

} // namespace

void countForDesignEvents(Call& call, int recipe)
{
    Player& player = call.player();
    // A recipe that is listed in several slots of one event still counts once there, but each open
    // event counts it for itself.
    for (const ActivityTemplate* event : openEvents(player, ActivityType::ClothingDesign, call.now))
        if (std::ranges::any_of(slotsOf(*event), [recipe](const Slot& slot) { return slot.reward.itemId == recipe; }))
            ++player.state<EventProgress>().designs[event->id()][recipe];
    // The newer type of event lists its recipes in award rows instead of slots; the count is kept
    // in the same place.
    for (const ActivityTemplate* event : openEvents(player, ActivityType::ClothingDesignNew, call.now))
        if (std::ranges::count(awardRowsOf(event->id()), recipe, &ActivityAwardTemplate::itemId) > 0)
            ++player.state<EventProgress>().designs[event->id()][recipe];
}

Feature eventDesignsFeature() { return {.endpoints = endpoints}; }

} // namespace outside
