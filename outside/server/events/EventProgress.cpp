// No request reports progress in an event: the server counts what players do, by the same rules as the client.
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "engine/data/PropertyList.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/levels/Judge.h"

#include <algorithm>

namespace outside {

using namespace event_rules;

namespace {

// A missing event and a missing key both read as 0, so callers can't tell "not counted yet" from a
// stored 0, and reading adds no entry to the map.
int valueOf(const EventProgress::Values& values, int event, int key)
{
    const auto* ofEvent = engine::lookUp(values, event);
    return ofEvent ? engine::valueOr(*ofEvent, key) : 0;
}

// No key is passed to add, so the amount goes to its default counter. Events that count by task,
// such as DayTasks and TaskGrid, have their own functions below.
void addToOpenEvents(Player& player, ActivityType type, int amount, int64_t now)
{
    for (const ActivityTemplate* event : openEvents(player, type, now))
        player.state<EventProgress>().add(event->id(), amount);
}

// --- tasks ---

int countedFor(const Deed& deed, std::string_view type, std::string_view condition)
{
    // The number that leads a task's type has to equal the deed's. A deed of another type counts
    // 0, and its details aren't turned into text.
    if (leadingInt(type) != deed.type) return 0;
    std::vector<std::string> values;
    for (const engine::Value& detail : deed.details) values.push_back(detail.asText());
    return counted(deed.type, condition, deed.amount, values);
}

// A day's tasks count once it has come and the days before it were finished.
void countForDays(EventProgress& progress, int event, int today, const Deed& deed)
{
    // Day 0 is finished as long as no task has an id below 100, so the loop normally gets to day 1
    // at once. With today = 3, day 1 finished and day 2 not, it stops at 2, and the tasks of days
    // 1 and 2 count. It runs before anything is added, so a deed that finishes day 2 doesn't count
    // for day 3 as well.
    int lastDay = 0;
    while (lastDay < today && isDayFinished(progress, event, lastDay)) ++lastDay;
    for (const EventTaskTemplate& task : EventTaskTemplate::all()) {
        // The hundreds of a task's id are its day: task 203 belongs to day 2. The whole id is the
        // key of its counter.
        const int day = task.id() / 100, amount = countedFor(deed, task.para1, task.para2);
        if (day >= 1 && day <= lastDay && amount > 0) progress.add(event, amount, task.id());
    }
}

// The keys of the event's counters are the tasks of the present grid, put there at 0 by
// redrawGrid. Looping over them therefore leaves out the tasks that weren't drawn.
void countForGrid(EventProgress& progress, int event, const Deed& deed)
{
    for (auto& [id, done] : progress.counters[event]) {
        const ActivityTaskTemplate& task = ActivityTaskTemplate::get(id);
        raise(done, countedFor(deed, task.Para1, task.Para2));
    }
}

// What the platform store asks for a product; 0 for one that it doesn't list.
double storePriceOf(const std::string& product)
{
    // The first entry with this id wins. An entry that lacks its id or its price is passed over.
    for (const engine::Value& listed : engine::PropertyList::readList("store/productInfo.plist")) {
        const auto *id = engine::lookUp(listed.map(), "productID"),
                   *price = engine::lookUp(listed.map(), "productPrice");
        if (id && price && id->asText() == product) return price->asDouble();
    }
    return 0;
}

// Some events count every purchase; others only one that is as dear as the product they name.
void countRecharge(Player& player, int goods, int64_t now)
{
    // This counts purchases, not money: each one adds 1, whatever it cost.
    addToOpenEvents(player, ActivityType::AccumulatedRecharge, 1, now);
    const IAPTemplate* offer = IAPTemplate::find(goods);
    for (const ActivityTemplate* event : openEvents(player, ActivityType::RechargeReward, now)) {
        // A purchase that isn't in IAPTemplate is taken as a package, whose own product id then
        // gives the price.
        const double paid = storePriceOf(offer ? offer->IapId : PackageTemplate::get(goods).IapId1);
        const double wanted = storePriceOf(event->Para);
        auto& progress = player.state<EventProgress>();
        // A product that isn't listed has the price 0. Without the test for wanted > 0, an event
        // that names such a product would accept every purchase, since 0 >= 0. Once reward 0 is
        // claimed, further purchases no longer count.
        if (wanted > 0 && paid >= wanted && !progress.hasClaimed(event->id(), 0)) progress.add(event->id(), 1);
    }
}

// Recharges and task points are counted before the test with reaches, so they count even for a
// deed that doesn't reach the events. The day tasks and the grids depend on that test.
void countDeed(Call& call, Player& player, const Deed& deed)
{
    if (deed.type == Task::Recharge)
        countRecharge(player, deed.details.empty() ? 0 : deed.details.front().asInt(), call.now);
    if (deed.type == Task::TaskPoints) addToOpenEvents(player, ActivityType::PassAward, deed.amount, call.now);
    if (!deed.reaches(Deed::Events)) return;
    for (const ActivityTemplate* event : openEvents(player, ActivityType::DayTasks, call.now))
        countForDays(player.state<EventProgress>(), event->id(), dayOfEvent(player, *event, call.now), deed);
    for (const ActivityTemplate* event : openEvents(player, ActivityType::TaskGrid, call.now))
        countForGrid(player.state<EventProgress>(), event->id(), deed);
}

// --- items ---

bool givesPoints(int item, const std::string& tag)
{
    // A piece without an event may have an empty name there. The test for an empty tag keeps such
    // pieces from matching an event that names no tag.
    const DressTemplate& piece = DressTemplate::get(item);
    return hasTag(piece, tag) || (!tag.empty() && piece.event == tag);
}

// Spending makes change.by negative, so paying 30 tokens gives 30 points to SpentTokens and -30 to
// GainedTokens. The caller drops what isn't positive. New clothing gives its stars once, however
// many pieces came: two of a new piece with 4 stars give 4.
int pointsFor(const ActivityTemplate& event, const ItemChange& change)
{
    constexpr int passPoints = 50121;
    switch (ActivityType{event.ActivityType}) {
    case ActivityType::SpentTokens:
        return change.item == event.TokenType ? -change.by : 0;
    case ActivityType::GainedTokens:
        return change.item == event.TokenType ? change.by : 0;
    case ActivityType::PassAward:
        return change.item == passPoints ? change.by : 0;
    case ActivityType::ClothesPoints:
        return change.isNew && change.by > 0 && isClothing(change.item) && givesPoints(change.item, event.Para)
                   ? ItemTemplate::get(change.item).star
                   : 0;
    default:
        return 0;
    }
}

// The points depend on the event's own token or tag, so they are worked out for each event, and
// the event's time is looked at only if there are some.
void countChange(Call& call, const ItemChange& change)
{
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (const int points = pointsFor(event, change); points > 0 && isEventOpen(call.player(), event.id(), call.now))
            call.player().state<EventProgress>().add(event.id(), points);
}

// --- the whole server ---

// Some neighbours are there at the beginning, and the others come one after another. Each does the share that the event
// asks of everybody. Well before its end, a single share is missing from the highest goal: the player's.
int neighboursPart(const Call& call, const ActivityTemplate& event)
{
    // With a goal of 100 and a share of 10 there are 99 / 10 = 9 neighbours: 6 at once and 3
    // spread over nine tenths of the event. They end at 90. The goal is lowered by 1 first, so
    // they can't reach it alone even when it is a multiple of the share.
    constexpr int early = 6;
    const int share = std::max(1, leadingInt(event.Para)), hours = event.OpenTime - event.OpenTime / 10;
    int goal = 0;
    for (const Slot& slot : slotsOf(event)) goal = std::max(goal, scaledToServer(slot.tokenCount));
    const int neighbours = std::max(0, goal - 1) / share, first = std::min(early, neighbours);
    return (first + doneByNow(call, event, hours, neighbours - first)) * share;
}

// --- the day and the save ---

// Nothing asks for a grid when its event opens, so each has its first one beforehand.
void drawFirstGrids(EventProgress& progress)
{
    // This includes events that aren't open yet. The test for empty counters leaves a grid in play
    // as it is, so repeated calls do no harm to progress.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityType{event.ActivityType} == ActivityType::TaskGrid && progress.counters[event.id()].empty())
            redrawGrid(progress, event.id());
}

// A new day redraws a grid only if all its lines have been claimed; a grid with a line left over
// stays, with its counts.
void beginDay(Call& call, Player& player, int64_t)
{
    auto& progress = player.state<EventProgress>();
    progress.gridsBought = 0;
    for (auto& [event, calendar] : progress.calendars) // the end of one still asks about her last day in it
        if (isEventOpen(player, event, call.now)) calendar.isClaimedToday = false;
    for (const ActivityTemplate* event : openEvents(player, ActivityType::TaskGrid, call.now))
        if (canRedrawGrid(progress, event->id())) redrawGrid(progress, event->id());
    drawFirstGrids(progress);
}

void addToSave(Call& call, Save& save)
{
    constexpr int gridPrices = 400; // the rows of StepChargeTemplate
    auto& progress = call.player().state<EventProgress>();
    // This has to come before the counters are copied, or the save would lack a grid drawn just
    // now.
    drawFirstGrids(progress);
    // The totals of the whole server go into this copy. Written into the player's own counters,
    // they would be kept as if she had done all of it.
    EventProgress::Values counters = progress.counters;
    for (const ActivityType type : {ActivityType::FullServer, ActivityType::FullServerPackages})
        for (const ActivityTemplate* event : openEvents(call.player(), type, call.now))
            counters[event->id()][MainCounter] = totalOf(call, *event);
    save("activity_current_status", counters);
    save("activity_rcv_status", progress.claims);
    save("design_atv_info", progress.designs);
    save("activity_self_flower", progress.shares);
    save("activity_10", progress.calendars);
    save("camp", progress.camp);
    JsonObject grid;
    // After two grids bought today this is 402; beginDay sets the count back to 0.
    grid("refresh_id", gridPrices + progress.gridsBought);
    grid("grand_status", std::ranges::any_of(openEvents(call.player(), ActivityType::TaskGrid, call.now),
                                             [&](const auto* event) { return progress.hasFinishedGrid(event->id()); }));
    save("sudoku", grid);
}

} // namespace

int EventProgress::counter(int event, int key) const { return valueOf(counters, event, key); }
bool EventProgress::hasClaimed(int event, int reward) const { return valueOf(claims, event, reward) > 0; }
bool EventProgress::hasFinishedGrid(int event) const { return std::ranges::count(finishedGrids, event) > 0; }
void EventProgress::add(int event, int amount, int key) { raise(counters[event][key], amount); }

// The amount is kept twice: in the world's sum, which decides whether a goal is reached, and in
// the player's shares, which decide whether she did enough to claim it.
void addToWholeServer(Call& call, Player& player, ActivityType type, int amount)
{
    for (const ActivityTemplate* event : openEvents(player, type, call.now)) {
        raise(call.world.rows<EventTotal>()[event->id()].sum, amount);
        raise(player.state<EventProgress>().shares[event->id()], amount);
    }
}

// The neighbours' part is worked out anew at each call and isn't stored, so the row in the world
// holds what was added by addToWholeServer.
int totalOf(const Call& call, const ActivityTemplate& event)
{
    const EventTotal* players = std::as_const(call.world).rows<EventTotal>().look(event.id());
    int total = players ? players->sum : 0;
    raise(total, neighboursPart(call, event));
    return total;
}

// The part grows evenly from the start and is rounded down: of 50 in 10 hours, 12 are done after
// 9000 of the 36000 seconds. Before the start it is 0 and after the end it stays whole. At least
// one hour is assumed, so nothing is divided by 0.
int doneByNow(const Call& call, const ActivityTemplate& event, int hours, int whole)
{
    const int64_t time = std::max(hours, 1) * int64_t{3600};
    const int64_t passed = std::clamp<int64_t>(call.now - startOfEvent(call.player(), event.id()), 0, time);
    return static_cast<int>(whole * passed / time);
}

// Tasks of the kind AllOfTheDay are passed over, because they in turn wait for this function's
// answer. A day without tasks counts as finished.
bool isDayFinished(const EventProgress& progress, int event, int day)
{
    return std::ranges::all_of(EventTaskTemplate::all(), [&](const EventTaskTemplate& task) {
        return task.id() / 100 != day || leadingInt(task.para1) == AllOfTheDay ||
               progress.counter(event, task.id()) >= leadingInt(task.para3);
    });
}

// Cells are sorted by Index, but their places in the result start at 0 without gaps. Ids that have
// no task are left out, so the result can be shorter than a full grid, and it is empty for an
// event without counters.
std::vector<bool> cellsOfGrid(const EventProgress& progress, int event)
{
    std::multimap<int, bool> byIndex;
    for (const auto& [id, done] : engine::valueOr(progress.counters, event))
        if (const auto* task = ActivityTaskTemplate::find(id))
            byIndex.emplace(task->Index, done >= leadingInt(task->Para3));
    std::vector<bool> cells;
    for (const auto& [index, isDone] : byIndex) cells.push_back(isDone);
    return cells;
}

bool canRedrawGrid(const EventProgress& progress, int event)
{
    for (int line = 0; line < GridLines; ++line)
        if (!progress.hasClaimed(event, line)) return false;
    return true;
}

// Whether the grid may be replaced isn't tested here; beginDay asks canRedrawGrid first. The
// highest task id of the former grid, or 0 for the first, tells nextGrid where to go on.
void redrawGrid(EventProgress& progress, int event)
{
    const std::map<int, int> former = std::exchange(progress.counters[event], {});
    for (const int task : nextGrid(event, former.empty() ? 0 : former.rbegin()->first))
        progress.counters[event][task] = 0;
    // A first grid replaces nothing, so it must not mark one as finished.
    if (former.empty()) return;
    // The former cells are gone now, so this entry is what keeps the grand reward within reach.
    // The claims on the lines are taken back because the new grid uses the same ids for its lines.
    if (!progress.hasFinishedGrid(event)) progress.finishedGrids.push_back(event);
    for (int line = 0; line < GridLines; ++line) progress.claims[event].erase(line);
}

Feature eventProgressFeature()
{
    return {.save = addToSave, .newDay = beginDay, .count = countDeed, .itemChanged = countChange};
}

} // namespace outside
