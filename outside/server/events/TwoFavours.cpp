// Gifts for the two characters of an event. Their rewards are claimed like all others.
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "outside/server/Feature.h"
#include "outside/server/events/Events.h"

#include <limits>

namespace outside {

namespace {

// Turns a batch of items into favour with one of the event's two characters. The whole batch is
// checked and added up before anything is taken, so a refused call leaves items and favour as they
// were. The favour is stored per character in the player's EventProgress, and the reply carries
// what this batch added.
int giveGifts(Call& call)
{
    enum { Done = 0, TooFew = 1, Failed = 9 };
    const ActivityTemplate* event = eventOf(call, {ActivityType::TreasureHunt});
    const int character = call.number("npc_id");
    const auto gifts = call.get<Items>("items_map");
    if (!event || (character != 1 && character != 2) || gifts.empty()) return Failed;

    Player& player = call.player();
    int64_t favour = 0;
    for (const auto& [item, count] : gifts) {
        const GiftTemplate* gift = GiftTemplate::find(item);
        // A count below 1 has to be refused, since player.change with -count would otherwise add
        // items.
        if (!gift || count < 1) return Failed;
        if (player.count(item) < count) return TooFew;
        favour += int64_t{count} * (character == 1 ? gift->num1 : gift->num2);
        // Tested after each item, which also keeps the cast to int below from cutting anything
        // off.
        if (favour > std::numeric_limits<int>::max()) return Failed;
    }
    for (const auto& [item, count] : gifts) player.change(item, -count, call.now);
    player.state<EventProgress>().add(event->id(), static_cast<int>(favour), character);
    call.reply("con_value", favour);
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/senditemtolovenpc", "activity_id:i npc_id:i items_map:{} tranid:t", giveGifts},
};

} // namespace

Feature twoFavoursFeature() { return {.endpoints = endpoints}; }

} // namespace outside
