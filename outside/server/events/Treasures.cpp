// Treasure hunts: three boxes on the map of a chapter, which are hidden anew after some hours, or for diamonds.
#include "config/Prices.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "engine/core/Lookup.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/Events.h"

#include <numeric>

namespace outside {

namespace {

// There must be at least as many places as boxes, since each box uses one up.
constexpr int boxesOfHunt = 3, placesOnMap = 10;
constexpr int coolDown = 8 * 3600;
constexpr int clocksDiffer = 5; // seconds by which a phone may be ahead

// Numbers under which parameter() finds the values of the hunt.
enum Parameter { PaidRefreshes = 2002, RarePack = 4001, LuckForDiamond = 4002, LuckNeeded = 4003 };

// The position is from 1 to placesOnMap. isFound goes from 0 to 1 when the box is opened, and new
// boxes replace the whole list.
struct Box {
    int pack = 0, position = 0, isFound = 0;
    static void members(auto& box, auto member)
    {
        member("pack_id", box.pack), member("position", box.position), member("flag", box.isFound);
    }
};

struct Hunt {
    int chapter = 0;
    std::vector<Box> boxes;
    // 0 until boxes are hidden for the first time, which addToSave relies on; then the time from
    // which a refresh costs nothing.
    int64_t freeFrom = 0;
    // Grows with the diamonds paid for refreshes. Hiding the boxes anew doesn't reset it.
    int luck = 0;
    bool hasFoundRare = false;

    static void members(auto& hunt, auto member)
    {
        member("chapter", hunt.chapter), member("boxes", hunt.boxes), member("freeFrom", hunt.freeFrom);
        member("luck", hunt.luck), member("hasFoundRare", hunt.hasFoundRare);
    }
};

struct Hunter {
    static constexpr auto word = "treasures";
    std::map<int, Hunt> hunts; // by event
    // Counts paid refreshes over all her hunts together, not by event.
    int paidToday = 0;

    static void members(auto& hunter, auto member)
    {
        member("hunts", hunter.hunts), member("paidToday", hunter.paidToday);
    }
};

// content/server/treasures.json
struct Hoards {
    std::map<int, std::vector<int>> packs; // by event: the drop groups that its boxes can be
    static void members(auto& hoards, auto member) { member("packs", hoards.packs); }
};

const ActivityTemplate* huntEventOf(const Call& call)
{
    return eventOf(call, {ActivityType::TreasureMap, ActivityType::TreasureHunt});
}

// Only the hunt that has a luck bar has the rare box.
bool knowsLuck(const ActivityTemplate& event) { return ActivityType{event.ActivityType} == ActivityType::TreasureMap; }

// Gives 0 when there is nothing to draw from.
int anyOf(World& world, const std::vector<int>& numbers)
{
    return numbers.empty() ? 0 : numbers[static_cast<std::size_t>(world.draw(static_cast<int>(numbers.size())))];
}

void hideBoxes(Call& call, const ActivityTemplate& event, Hunt& hunt)
{
    std::vector<int> chapters, places(placesOnMap);
    // A chapter can be drawn once its first level is reached: for map 3 that is level 301.
    for (const MapDropTemplate& map : MapDropTemplate::all())
        if (isReached(call.player(), map.id() * 100 + 1, call.now)) chapters.push_back(map.id());
    std::iota(places.begin(), places.end(), 1);
    const std::vector<int> packs = engine::valueOr(call.content.get<Hoards>("treasures.json").packs, event.id());

    hunt.chapter = anyOf(call.world, chapters);
    hunt.freeFrom = call.now + coolDown;
    hunt.boxes.clear();
    // An event without packs gets no boxes, though its chapter and waiting time are still set.
    for (int i = 0; i < boxesOfHunt && !packs.empty(); ++i) {
        hunt.boxes.push_back({.pack = anyOf(call.world, packs), .position = anyOf(call.world, places)});
        // A place is used up once drawn, so no two boxes share one. Packs stay in the draw and may
        // repeat.
        std::erase(places, hunt.boxes.back().position);
    }
    // Once she has enough luck, every hiding contains the rare box until she has opened one. It
    // takes the place of whatever pack was drawn for the first box.
    const bool isLucky = knowsLuck(event) && !hunt.hasFoundRare && hunt.luck >= parameter(LuckNeeded);
    if (isLucky && parameter(RarePack) > 0 && !hunt.boxes.empty()) hunt.boxes.front().pack = parameter(RarePack);
}

// Who has missed a reply may believe that less is left of the wait. She gets the present boxes for nothing.
int refreshTreasures(Call& call)
{
    enum { Done = 0, TooPoor = 1, NoMoreToday = 2, NotNow = 3 };
    const ActivityTemplate* event = huntEventOf(call);
    if (!event) return NotNow;
    // Read through the const player, as nothing of hers should change before the request has
    // passed all checks.
    const Hunter& before = std::as_const(call.player()).state<Hunter>();
    const int64_t wait = engine::valueOr(before.hunts, event->id()).freeFrom - call.now;
    const int offered = call.number("diamond");
    // Her offer has to cover the wait as a phone that is five seconds ahead would show it.
    const bool isDue = offered >= priceOfWait(wait - clocksDiffer);
    // She pays neither more than she offered nor more than the wait costs. If the wait costs 5,
    // but 4 when five seconds shorter, an offer of 4 is accepted and takes 4, while an offer of 9
    // takes 5.
    const int price = isDue ? std::min(offered, priceOfWait(wait)) : 0;
    // The daily limit holds for paid refreshes only; a free one passes even when it is used up.
    if (price > 0 && before.paidToday >= parameter(PaidRefreshes)) return NoMoreToday;
    // The last of the checks, so no diamonds are gone when the request is refused.
    if (price > 0 && !call.player().pay(Diamonds, price, call.now)) return TooPoor;

    Hunter& hunter = call.player().state<Hunter>();
    Hunt& hunt = hunter.hunts[event->id()];
    hunter.paidToday += price > 0;
    // Before the boxes are hidden, so that the luck from this payment already counts for them.
    hunt.luck += price * parameter(LuckForDiamond);
    if (isDue) hideBoxes(call, *event, hunt);
    call.reply("activity_id", event->id());
    call.reply("chapter_id", hunt.chapter);
    call.reply("ref_ids", hunt.boxes);
    // After a new hiding this is the full eight hours, 28800 seconds; otherwise what is left of
    // the old wait.
    call.reply("cd", hunt.freeFrom - call.now);
    call.reply("diamond", price);
    return Done;
}

int openBox(Call& call)
{
    enum { Done = 0, FoundAlready = 1, Gone = 2 };
    const ActivityTemplate* event = huntEventOf(call);
    auto& hunts = call.player().state<Hunter>().hunts;
    // Asked first, because [] would create an empty hunt.
    if (!event || !hunts.contains(event->id())) return Gone;
    Hunt& hunt = hunts[event->id()];
    const auto box = std::ranges::find(hunt.boxes, call.number("position"), &Box::position);
    // The pack must match too: after a refresh, another box may lie at the same place, and a
    // request for the old one gets Gone.
    if (box == hunt.boxes.end() || box->pack != call.number("pack_id")) return Gone;
    if (box->isFound) return FoundAlready;

    box->isFound = 1;
    // From now on luck brings no more rare boxes in this hunt, also if this one came from the
    // ordinary draw.
    hunt.hasFoundRare |= box->pack == parameter(RarePack);
    Items items;
    drawFromGroup(call.world, box->pack, items);
    give(call.player(), items, call.now);
    call.reply("items", listOf(items));
    return Done;
}

// The first boxes come with the save. A hunt that opens while she plays begins with a free refresh.
void addToSave(Call& call, Save& save)
{
    Hunter& hunter = call.player().state<Hunter>();
    Members hunts;
    for (const ActivityType type : {ActivityType::TreasureMap, ActivityType::TreasureHunt})
        for (const ActivityTemplate* event : openEvents(call.player(), type, call.now)) {
            Hunt& hunt = hunter.hunts[event->id()];
            // Only for a hunt that has never had boxes. Later ones stay, even when the wait is
            // over, until she asks for a refresh.
            if (hunt.freeFrom == 0) hideBoxes(call, *event, hunt);
            JsonObject state;
            state("chapter_id", hunt.chapter);
            state("treasures_info", hunt.boxes);
            // A wait that is over is sent as 0, not as a negative number.
            state("cd", std::max<int64_t>(0, hunt.freeFrom - call.now));
            state("luck_value", hunt.luck);
            state("luck_drop_flag", int{hunt.hasFoundRare});
            hunts(event->Key, state);
        }
    save("activity_treasure_hunt_status", hunts);
    save("treasure_hunt_times", hunter.paidToday);
}

// A new day resets only the count of paid refreshes; boxes, luck and waiting time carry on.
void forgetRefreshes(Call&, Player& player, int64_t) { player.state<Hunter>().paidToday = 0; }

constexpr Endpoint endpoints[] = {
    {"/refreshtreasure", "activity_id:i diamond:i tranid:t", refreshTreasures},
    {"/gettreasure", "activity_id:i pack_id:i position:i tranid:t", openBox},
};

} // namespace

Feature treasuresFeature() { return {.endpoints = endpoints, .save = addToSave, .newDay = forgetRefreshes}; }

} // namespace outside
