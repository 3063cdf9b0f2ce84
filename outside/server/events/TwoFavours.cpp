// Gifts for the two characters of an event. Their rewards are claimed like all others.
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "outside/server/Feature.h"
#include "outside/server/events/Events.h"

#include <algorithm>
#include <limits>

namespace outside {

namespace {

int worthOf(const GiftTemplate& gift, int character) { return character == 1 ? gift.num1 : gift.num2; }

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
        if (!gift || count < 1) return Failed;
        if (player.count(item) < count) return TooFew;
        favour += int64_t{count} * worthOf(*gift, character);
        if (favour > std::numeric_limits<int>::max()) return Failed;
    }
    for (const auto& [item, count] : gifts) player.change(item, -count, call.now);
    player.state<EventProgress>().add(event->id(), static_cast<int>(favour), character);
    call.reply("con_value", favour);
    return Done;
}

// The favour that the last present of this character takes.
int goalOf(const ActivityTemplate& event, int character)
{
    int goal = 0, id = 0;
    for (const event_rules::Slot& slot : event_rules::slotsOf(event))
        if (event_rules::favourOfSlot(id++) == character) goal = std::max(goal, slot.tokenCount);
    return goal;
}

// Each goes to the one who likes it better, and to the other when that one has no presents left.
void giveLeftGifts(Call& call, const ActivityTemplate& event, Items&)
{
    if (ActivityType{event.ActivityType} != ActivityType::TreasureHunt) return;
    if (comesLater(call, ActivityType::TreasureHunt)) return;
    auto& progress = call.player().state<EventProgress>();
    for (const GiftTemplate& gift : GiftTemplate::all()) {
        int left = call.player().count(gift.id());
        if (left <= 0) continue;
        call.player().change(gift.id(), -left, call.now);
        const int first = gift.num2 > gift.num1 ? 2 : 1;
        for (const int character : {first, 3 - first}) {
            const int worth = worthOf(gift, character);
            const int missing = goalOf(event, character) - progress.counter(event.id(), character);
            if (worth <= 0 || missing <= 0) continue;
            const int given = std::min(left, (missing + worth - 1) / worth);
            progress.add(event.id(), given * worth, character);
            left -= given;
        }
    }
}

constexpr Endpoint endpoints[] = {
    {"/senditemtolovenpc", "activity_id:i npc_id:i items_map:{} tranid:t", giveGifts},
};

} // namespace

Feature twoFavoursFeature() { return {.endpoints = endpoints, .eventOver = giveLeftGifts}; }

} // namespace outside
