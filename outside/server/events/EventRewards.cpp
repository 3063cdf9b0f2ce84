// What the timed events give, and for what.
#include "config/EventRules.h"
#include "config/RechargeBundles.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/Purchases.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace outside {

using namespace event_rules;

// The list is read twice: here it declares a function for each rule, and below it fills the table
// by event type. The definitions at the end of the file must stay outside the unnamed namespace
// and keep this signature, or they would be other functions than those declared here.
#define REWARDS(type, rule) RewardRule rule;
#include "outside/server/events/EventRewards.def"
#undef REWARDS

namespace {

using Event = ActivityTemplate;
using Reward = std::optional<EventReward>;

// A type that isn't in the list gives a null rule, so claiming answers NoSuchReward and
// takeUnclaimed does nothing.
const std::map<ActivityType, RewardRule*> rules = {
#define REWARDS(type, rule) {ActivityType::type, rule},
#include "outside/server/events/EventRewards.def"
#undef REWARDS
};

const EventProgress& progressOf(const Call& call) { return std::as_const(call.player()).state<EventProgress>(); }

template <class T>
std::optional<T> at(const std::vector<T>& list, int place)
{
    // Ids out of requests get here unchecked, so a negative place or one past the end gives
    // nothing instead of reading outside the list.
    return place >= 0 && place < std::ssize(list) ? std::optional(list[static_cast<std::size_t>(place)]) : std::nullopt;
}

// A slot that is reached by something else than its own figure.
Reward slotIf(const Event& event, int id, bool isReached)
{
    // The 0 is a filler: slotReward finds the items, and its verdict is then replaced. An id
    // without a slot stays empty, even if isReached is true.
    Reward reward = slotReward(event, id, 0);
    if (reward) reward->isReached = isReached;
    return reward;
}

// The ids that rewards without a price can have.
std::vector<int> idsOf(const Event& event)
{
    // This must give the same numbers that the rules take apart again. Ids that a rule doesn't
    // know are harmless, since the rule then returns nothing: with 5 slots and 8 award rows, 0 to
    // 7 are tried.
    std::vector<int> ids;
    switch (ActivityType{event.ActivityType}) {
    case ActivityType::DayTasks:
        for (const EventTaskTemplate& task : EventTaskTemplate::all()) ids.push_back(task.id());
        break;
    case ActivityType::ClothingDesign:
        for (const DesignReward& tier : DesignReward::all()) ids.push_back(tier.id() * DesignTierStep);
        break;
    case ActivityType::PassAward:
        for (const PassTemplate& tier : PassTemplate::all())
            for (const int first : {0, FirstPaidPassReward}) ids.push_back(first + tier.id() - 1);
        break;
    default:
        ids.resize(std::max(slotsOf(event).size(), awardRowsOf(event.id()).size()));
        std::iota(ids.begin(), ids.end(), 0);
    }
    return ids;
}

// This counts the entries above 0 and doesn't add them up: with the values 2, 1 and 0 the answer
// is 2.
int designsMade(const Call& call, const Event& event)
{
    const auto* made = engine::lookUp(progressOf(call).designs, event.id());
    return made ? static_cast<int>(std::ranges::count_if(*made, [](const auto& one) { return one.second > 0; })) : 0;
}

} // namespace

// The id is the place of the slot in the event's list, starting at 0. Progress equal to the slot's
// figure is enough.
Reward slotReward(const Event& event, int id, int progress)
{
    const auto slot = at(slotsOf(event), id);
    if (!slot) return {};
    return EventReward{sumOf({slot->reward}), progress >= slot->tokenCount};
}

// Payment is the last test, so a refused claim costs nothing, and the claim is written down only
// after it succeeded. The items are both given to the player and left in given for the caller; on
// a refusal given stays as it was.
ClaimResult claimEventReward(Call& call, const Event& event, int id, Items& given)
{
    const ActivityType type{event.ActivityType};
    RewardRule* rule = engine::valueOr(rules, type);
    const Reward reward = rule ? rule(call, event, id) : std::nullopt;
    if (!reward || reward->items.empty()) return NoSuchReward;
    if (progressOf(call).hasClaimed(event.id(), id)) return ClaimedAlready;
    if (!reward->isReached) return NotReached;
    Player& player = call.player();
    if (reward->price.count > 0 && !player.pay(reward->price.itemId, reward->price.count, call.now))
        return TooFewTokens;

    auto& progress = player.state<EventProgress>();
    progress.claims[event.id()][id] = 1;
    // Claiming id 2 makes three days, and nextLoginDay then expects id 3.
    if (type == ActivityType::LoginRewards) progress.calendars[event.id()] = {.days = id + 1, .isClaimedToday = true};
    given = reward->items;
    give(player, given, call.now);
    return Claimed;
}

// The rewards are marked as claimed but only added to presents, so the caller has to hand those
// over. The mark keeps a second call from adding them again. Rewards with a price are left out, as
// nobody agreed to pay.
void takeUnclaimed(Call& call, const Event& event, Items& presents)
{
    RewardRule* rule = engine::valueOr(rules, ActivityType{event.ActivityType});
    if (!rule) return;
    for (const int id : idsOf(event)) {
        const Reward reward = rule(call, event, id);
        if (!reward || !reward->isReached || reward->price.count > 0 || progressOf(call).hasClaimed(event.id(), id))
            continue;
        call.player().state<EventProgress>().claims[event.id()][id] = 1;
        add(presents, reward->items);
    }
}

void mailReward(Call& call, Mail letter, const Event& event, const Items& items, int rank)
{
    // Only the first place of a blank is filled, and a text without the blank stays as it is.
    const auto fillIn = [](std::string& text, std::string_view blank, const std::string& words) {
        if (const std::size_t place = text.find(blank); place != text.npos) text.replace(place, blank.size(), words);
    };
    fillIn(letter.title, "<event>", event.Name);
    fillIn(letter.content, "<event>", event.Name);
    fillIn(letter.content, "<rank>", std::to_string(rank));
    call.player().send(std::move(letter), items, call.now);
}

// --- the rules ---

Reward slotForTokens(const Call&, const Event& event, int id)
{
    // The slot's figure is a price here, not a goal. isReached keeps its default, and
    // claimEventReward takes the tokens.
    const auto slot = at(slotsOf(event), id);
    if (!slot) return {};
    return EventReward{.items = sumOf({slot->reward}), .price = {event.TokenType, slot->tokenCount}};
}

Reward slotForCounter(const Call& call, const Event& event, int id)
{
    return slotReward(event, id, progressOf(call).counter(event.id()));
}

// There is a single reward, with id 0, that holds the whole list of items. One counted recharge is
// enough.
Reward allSlotsForRecharge(const Call& call, const Event& event, int id)
{
    if (id != 0) return {};
    return EventReward{sumOf(itemsOf(event.ItemIdRun(), event.ItemNumRun())), progressOf(call).counter(event.id()) > 0};
}

// The item id of the slot isn't given itself; it names the bundle whose contents are.
Reward bundleForRecharges(const Call& call, const Event& event, int id)
{
    const auto slot = at(slotsOf(event), id);
    if (!slot) return {};
    return EventReward{sumOf(rechargeBundle(slot->reward.itemId)),
                       progressOf(call).counter(event.id()) >= slot->tokenCount};
}

Reward lineOfGrid(const Call& call, const Event& event, int id)
{
    const std::vector<bool> cells = cellsOfGrid(progressOf(call), event.id());
    if (cells.empty() || id < 0 || id > GrandReward) return {};
    // The grand reward can be claimed for the present grid once no cell is open, or for an earlier
    // one that has been replaced since.
    if (id == GrandReward)
        return EventReward{sumOf(gridPrize(event, GrandReward)),
                           progressOf(call).hasFinishedGrid(event.id()) || std::ranges::count(cells, false) == 0};
    // Lines are made for a full grid. Where cellsOfGrid returned fewer cells, the missing places
    // count as done, so they neither block a line nor are read past the end.
    const auto isDone = [&](std::size_t cell) { return cell >= cells.size() || cells[cell]; };
    return slotIf(event, id, std::ranges::all_of(cellsOfLine(id), isDone));
}

// Days are claimed strictly in order and one a day: after three days, only id 3 can be reached. A
// missed day delays the rest and doesn't skip a reward.
Reward nextLoginDay(const Call& call, const Event& event, int id)
{
    const EventProgress::Calendar calendar = engine::valueOr(progressOf(call).calendars, event.id());
    return slotIf(event, id, id == calendar.days && !calendar.isClaimedToday);
}

// The tokens are only counted and not paid, so the same ones can reach several rows.
Reward awardForTokensOwned(const Call& call, const Event& event, int id)
{
    const ActivityAwardTemplate* row = at(awardRowsOf(event.id()), id).value_or(nullptr);
    if (!row) return {};
    return EventReward{sumOf({{row->itemId, row->itemNum}}), call.player().count(event.TokenType) >= row->tokenNum};
}

Reward taskOfDay(const Call& call, const Event& event, int id)
{
    const EventTaskTemplate* task = EventTaskTemplate::find(id);
    if (!task) return {};
    const bool isDone = leadingInt(task->para1) == AllOfTheDay
                            ? isDayFinished(progressOf(call), event.id(), id / 100)
                            : progressOf(call).counter(event.id(), id) >= leadingInt(task->para3);
    // The day is tested as well because a day without tasks of its own to count is finished from
    // the start; task 305 can't be claimed before day 3.
    return EventReward{sumOf({{task->rewardId, task->rewardNum}}),
                       isDone && id / 100 <= dayOfEvent(call.player(), event, call.now)};
}

// Two things are needed: the server's total must reach the scaled figure, and the player's own
// share must reach the number that leads Para. The slot is tested first, since the rest of the
// condition reads it.
Reward slotForWholeServer(const Call& call, const Event& event, int id)
{
    const auto slot = at(slotsOf(event), id);
    return slotIf(event, id,
                  slot && totalOf(call, event) >= scaledToServer(slot->tokenCount) &&
                      engine::valueOr(progressOf(call).shares, event.id()) >= leadingInt(event.Para));
}

// Ids below DesignTierStep are slots sold for tokens. From there on, only its multiples name a
// tier: twice the step is tier 2, and a number in between is nothing.
Reward designReward(const Call& call, const Event& event, int id)
{
    if (id < DesignTierStep) return slotForTokens(call, event, id);
    const DesignReward* tier = id % DesignTierStep == 0 ? DesignReward::find(id / DesignTierStep) : nullptr;
    if (!tier) return {};
    return EventReward{sumOf(itemsOf(tier->ItemIdRun(), tier->ItemNumRun())), designsMade(call, event) >= tier->Num};
}

// Each slot looks up its own counter by favourOfSlot, instead of sharing the event's default one.
Reward slotForFavour(const Call& call, const Event& event, int id)
{
    return slotReward(event, id, progressOf(call).counter(event.id(), favourOfSlot(id)));
}

// A row adds 0, 1 or 2, one for each of its colours in firstTimes. A colour named in two rows
// counts in both.
Reward slotForColours(const Call& call, const Event& event, int id)
{
    int colours = 0;
    for (const DyeingActivity& row : DyeingActivity::all())
        if (row.activityId == event.id())
            colours += call.player().firstTimes.contains(row.colour1) + call.player().firstTimes.contains(row.colour2);
    return slotReward(event, id, colours);
}

// Id 4 and FirstPaidPassReward + 4 are both tier 5 and need the same points. The paid one also
// needs the package whose id leads Para to have been bought.
Reward tierOfPass(const Call& call, const Event& event, int id)
{
    const bool isPaid = id >= FirstPaidPassReward;
    const PassTemplate* tier = PassTemplate::find((isPaid ? id - FirstPaidPassReward : id) + 1);
    if (id < 0 || !tier || tier->ActivityId != event.id()) return {};
    const auto& bought = std::as_const(call.player()).state<Purchases>().packages;
    return EventReward{
        sumOf(isPaid ? itemsOf(tier->ItemBRun(), tier->NumBRun()) : itemsOf(tier->ItemARun(), tier->NumARun())),
        progressOf(call).counter(event.id()) >= tier->TokenNum &&
            (!isPaid || engine::valueOr(bought, leadingInt(event.Para)).count > 0)};
}

Reward slotForDesigns(const Call& call, const Event& event, int id)
{
    return slotReward(event, id, designsMade(call, event));
}

// The id holds the camp and the place: RewardsPerCamp + 3 is place 3 of camp 2. Goods of both
// camps can be had; the camp the player has chosen enters into the price.
Reward goodOfCamp(const Call& call, const Event& event, int id)
{
    const int camp = id / RewardsPerCamp + 1;
    const ExchangeTemplate* good = at(campGoodsOf(event.id(), camp), id % RewardsPerCamp).value_or(nullptr);
    if (!good || id < 0 || camp > 2) return {};
    return EventReward{.items = {{good->id(), 1}}, .price = {event.TokenType, campPrice(*good, progressOf(call).camp)}};
}

} // namespace outside
