// Timed events.
#include "config/tables/Events.h"
#include "config/ItemCount.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/Purchases.h"

#include <algorithm>

namespace outside {

namespace {

// Answers the requests that timed events share and sends by mail what is left behind when an event
// ends. The request handlers look up the event, refuse with Failed if it is closed or of the wrong
// type, and change the player's state only after payment has succeeded. settle compares the time
// of the last request with now to find events that ended in between, and settleLatePass catches a
// pass whose payment arrives later; both hand over to sendPresents. The functions after the
// unnamed namespace are how other event code finds open events.
enum { Done = 0, TooPoor = 1, SoldOut = 2, Failed = 9 };

// The ClaimResult goes out unchanged as the answer code, so its numbers are part of the protocol;
// Failed and NoSuchReward are both 9.
int claimReward(Call& call)
{
    const ActivityTemplate* event = ActivityTemplate::find(call.number("activity_id"));
    if (!event || !isEventOpen(call.player(), event->id(), call.now)) return Failed;
    Items given;
    const ClaimResult result = claimEventReward(call, *event, call.number("reward_id"), given);
    if (result == Claimed) call.reply("items", listOf(given));
    return result;
}

// One more round of attempts at the levels of events.
int buyAttempts(Call& call)
{
    if (!eventOf(call, {ActivityType::EventChapter, ActivityType::FavorPoints})) return Failed;
    Player& player = call.player();
    // The row is that of the purchase about to be made: with 2 bought so far, it is the third.
    // Where the table ends, so does the sale, and nothing has been paid yet.
    const StepChargeTemplate* price = priceOf(ForEvents, player.eventPlaysBought + 1);
    if (!price) return SoldOut;
    if (!player.pay(Diamonds, price->priceNum, call.now)) return TooPoor;
    ++player.eventPlaysBought;
    call.reply("dec_diamond", price->priceNum);
    call.reply("last_num", eventPlaysLeft(player));
    call.reply("buy_num", player.eventPlaysBought);
    return Done;
}

// The first package of an event is free, all others cost tokens.
int choosePackage(Call& call)
{
    Player& player = call.player();
    const int id = call.number("pack_id"), event = call.number("activity_id");
    const auto* package = ChooseTemplate::find(id);
    if (!package || package->activityID != event || !eventOf(call, {ActivityType::ChooseOneOfThree})) return Failed;
    if (player.packagesChosen.contains(id)) return SoldOut;

    // This has to be worked out before the new choice is stored below, or the package would count
    // as an earlier one of its own event and never be free.
    const bool isFree = std::ranges::none_of(player.packagesChosen, [event](const auto& choice) {
        return ChooseTemplate::get(choice.first).activityID == event;
    });
    Items rewards, cost;
    if (!isFree) {
        if (!player.pay(package->TokenId, package->TokenNum, call.now)) return TooPoor;
        cost[package->TokenId] = package->TokenNum;
    }
    // An item may stand in the run several times, and each time counts: 5, 5, 7 gives two of 5 and
    // one of 7.
    for (const int item : itemsOf(package->ItemIdRun())) ++rewards[item];
    give(player, rewards, call.now);
    // 1 marks a free choice and 2 a paid one. The key alone is what bars a second choice of the
    // same package.
    player.packagesChosen[id] = isFree ? 1 : 2;
    call.reply("rewards", rewards);
    call.reply("cost", cost);
    return Done;
}

// --- what is left behind ---

struct Settings {
    Mail letter;
    static void members(auto& settings, auto member) { member("presentsLetter", settings.letter); }
};

// Coupons are sorted out after both sources have added theirs, so that lapsed ones from features
// are dropped too.
void sendPresents(Call& call, const ActivityTemplate& event)
{
    Items presents;
    tellFeatures(&Feature::eventOver, call, event, presents);
    takeUnclaimed(call, event, presents);
    std::erase_if(presents, [&](const auto& item) { return isLapsedCoupon(item.first, call.now); });
    mailReward(call, call.content.get<Settings>("letters.json").letter, event, presents);
}

// A beginner only knows the events that a level has begun for her. What counts real money is open to her as well: the
// store sells from the first day on.
bool knows(const Player& player, const ActivityTemplate& event)
{
    constexpr int eventsFunction = 1007;
    const ActivityType type{event.ActivityType};
    if (type == ActivityType::RechargeReward || type == ActivityType::AccumulatedRecharge) return true;
    return player.eventStarts.contains(event.id()) || isFunctionUnlocked(player, eventsFunction);
}

// Of all events that were open at her last request and are over now.
void settle(Call& call)
{
    const Player& player = call.player();
    if (call.now < player.lastPlayed) return; // the clock was set back
    // An event that both began and ended since the last request is passed over, because it wasn't
    // open at lastPlayed.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (!isEventOpen(player, event.id(), call.now) && isEventOpen(player, event.id(), player.lastPlayed) &&
            knows(player, event))
            sendPresents(call, event);
}

// A pass that was paid in time may come when its event is over.
void settleLatePass(Call& call, Player& player, const Deed& deed)
{
    // The first detail is compared with the number that the event's Para starts with, so a deed
    // without details has to leave here. Open events are skipped, since their rewards can still be
    // claimed by request. What takeUnclaimed has sent before counts as claimed and isn't sent
    // again.
    if (deed.type != Task::PackageBought || deed.details.empty()) return;
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityType{event.ActivityType} == ActivityType::PassAward &&
            leadingInt(event.Para) == deed.details.front().asInt() && !isEventOpen(player, event.id(), call.now))
            sendPresents(call, event);
}

constexpr Endpoint endpoints[] = {
    {"/rcvactivityreward", "activity_id:i reward_id:i tranid:t", claimReward},
    {"/buy_ac_cd", "activity_id:i tranid:t", buyAttempts},
    {"/activitychoose", "activity_id:i pack_id:i tranid:t", choosePackage},
};

} // namespace

const ActivityTemplate* eventOf(const Call& call, std::initializer_list<ActivityType> types)
{
    const ActivityTemplate* event = ActivityTemplate::find(call.number("activity_id"));
    // An unknown id gives null, which makes this false before the row is read.
    const bool fits = event && std::ranges::count(types, ActivityType{event->ActivityType}) > 0;
    return fits && isEventOpen(call.player(), event->id(), call.now) ? event : nullptr;
}

std::vector<const ActivityTemplate*> openEvents(const Player& player, ActivityType type, int64_t now)
{
    std::vector<const ActivityTemplate*> events;
    // The events keep the order of the table, which decides which one runningEvent picks when
    // several are open.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityType{event.ActivityType} == type && isEventOpen(player, event.id(), now)) events.push_back(&event);
    return events;
}

const ActivityTemplate* runningEvent(const Call& call, ActivityType type)
{
    const auto events = openEvents(call.player(), type, call.now);
    return events.empty() ? nullptr : events.front();
}

int dayOfEvent(const Player& player, const ActivityTemplate& event, int64_t now)
{
    // Counted from the event's own start and not from midnight: 25 hours after it is day 2. The
    // division rounds towards zero, so the last hours before the start give 1 as well.
    return static_cast<int>((now - startOfEvent(player, event.id())) / secondsADay) + 1;
}

Feature eventsFeature() { return {.endpoints = endpoints, .due = settle, .count = settleLatePass}; }

} // namespace outside
