// Two camps: a player joins one, and hands in items for it.
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/events/Rankings.h"
#include "outside/server/events/Teams.h"

#include <algorithm>

namespace outside {

namespace {

// Keeps the score of two camps and pays what it brings. Choosing writes the camp into
// EventProgress; the first hand-in copies it into a CampFighter row, kept by event and player, and
// later ones add to that row. Totals aren't stored: a ranking is worked out on request from the
// seeded contributions and these rows. When scoring is over, winners can claim, and settle mails
// what is left once the event has ended. Both ways set hasClaimed in the row, so the camp's reward
// goes out once.
enum Code { Done = 0, TooPoor = 1, WrongPhase = 2, DoneAlready = 3, NotAllowed = 4, Failed = 9 };
enum Camp { Drawn = 0, Bright = 1, Dark = 2 };
// Keys for parameter(), not the values themselves: HoursOfResults is where the number of hours is
// looked up.
enum Parameter { FirstItem = 34006, SecondItem = 34007, HoursOfResults = 34008 };
// Caps what one player can contribute to an event. Ten times as much, the cap of a camp, still
// fits an int.
constexpr int mostPoints = 100'000'000;

struct CampSeeds {
    std::map<int, std::map<int, int>> contributions; // by camp and resident, when scoring closes
    Mail letter;

    static void members(auto& seeds, auto member)
    {
        member("campContributions", seeds.contributions), member("campLetter", seeds.letter);
    }
};

// The camp itself is in EventProgress; settle clears it together with chosenIn, where 0 means that
// no choice is on record.
struct CampMember {
    static constexpr auto word = "camps";
    int chosenIn = 0;     // the event
    std::set<int> unpaid; // fights whose rank rewards are still to be sent

    static void members(auto& she, auto member) { member("chosenIn", she.chosenIn), member("unpaid", she.unpaid); }
};

const CampSeeds& seedsOf(const Call& call) { return call.content.get<CampSeeds>("teams.json"); }
int campOf(const Call& call) { return std::as_const(call.player()).state<EventProgress>().camp; }

// The row's camp goes before the current one, so a fight that is settled late still pays for the
// camp she fought in. Without a row she gets a fresh copy with her present camp, which may be 0,
// and nothing is stored.
CampFighter fighterOf(const Call& call, const ActivityTemplate& event)
{
    const auto* she = std::as_const(call.world).rows<CampFighter>().look({event.id(), call.player().code});
    return she ? *she : CampFighter{.camp = campOf(call)};
}

// With an OpenTime of 240 and a parameter of 48, scoring takes the first 192 hours.
int hoursOfScoring(const ActivityTemplate& event) { return event.OpenTime - parameter(HoursOfResults); }

Ranking rankingOf(const Call& call, const ActivityTemplate& event, int camp)
{
    std::map<int, int> scores =
        reachedByNow(call, event, hoursOfScoring(event), engine::valueOr(seedsOf(call).contributions, camp));
    // Rows of the other camp are passed over. A player without a seeded score starts from 0 here.
    for (const auto& [key, she] : rowsOfAll<CampFighter>(call.world, event.id()))
        if (she.camp == camp) scores[key.second] += she.contribution;
    return Ranking(scores);
}

int scoreOf(const Call& call, const ActivityTemplate& event, int camp)
{
    return static_cast<int>(std::min<int64_t>(rankingOf(call, event, camp).sum(), mostPoints * 10));
}

bool isScoring(const Call& call, const ActivityTemplate& event)
{
    // The last second still counts: with 192 hours, scoring ends after start + 691200.
    return call.now <= startOfEvent(call.player(), event.id()) + hoursOfScoring(event) * int64_t{3600};
}

// Callers name the field for her own contribution, since handIn replies with another key than the
// status and the save.
void tellStatus(const Call& call, const ActivityTemplate& event, JsonObject& status, const char* ownName)
{
    const CampFighter she = fighterOf(call, event);
    status("campbright", scoreOf(call, event, Bright));
    status("campdark", scoreOf(call, event, Dark));
    status(ownName, she.contribution);
    status("awardstatus", she.hasClaimed);
}

// --- requests ---

int chooseCamp(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::CampChoice});
    const int wish = call.number("camp_id");
    if (!event || wish < Drawn || wish > Dark) return Failed;
    // One choice holds until settle sets the camp back to 0.
    if (campOf(call) != 0) return DoneAlready;

    Player& player = call.player();
    // A wish of 0 leaves it to the draw: Bright + 0 is 1, Bright + 1 is 2.
    player.state<EventProgress>().camp = wish == Drawn ? Bright + call.world.draw(2) : wish;
    player.state<CampMember>().chosenIn = event->id();
    Items reward;
    // Only those who let the draw decide get the first slot's reward; for the others the reply
    // carries an empty one.
    if (const auto slots = event_rules::slotsOf(*event); wish == Drawn && !slots.empty())
        reward[slots.front().reward.itemId] = slots.front().reward.count;
    give(player, reward, call.now);
    call.reply("camp", campOf(call));
    call.reply("reward", reward);
    return Done;
}

int getStatus(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::CampFight});
    if (!event) return Failed;
    tellStatus(call, *event, call.reply, "mycon");
    return Done;
}

int getRanking(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::CampFight});
    const int camp = call.number("camp_id");
    if (!event || (camp != Bright && camp != Dark)) return Failed;
    const Ranking ranking = rankingOf(call, *event, camp);
    std::vector<JsonObject> rows;
    for (const Placed& she : ranking.best(50)) {
        JsonObject& row = rows.emplace_back();
        row("name", rankedPlayer(call.world, she.player).name);
        row("score", she.score);
    }
    call.reply("ranking", rows);
    return Done;
}

int handIn(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::CampFight});
    const auto items = call.get<Items>("items");
    if (!event || items.empty()) return Failed;
    CampFighter she = fighterOf(call, *event);
    if (she.camp == 0) return NotAllowed;
    if (!isScoring(call, *event)) return WrongPhase;
    Player& player = call.player();
    // Every item is checked before the first is taken, so a refused request changes nothing.
    for (const auto& [item, count] : items) {
        if (count < 1 || item == 0 || (item != parameter(FirstItem) && item != parameter(SecondItem))) return Failed;
        if (player.count(item) < count) return TooPoor;
    }

    for (const auto& [item, count] : items) {
        player.change(item, -count, call.now);
        // At 99,999,990 points, 25 more items add 10. Adding only the room that is left also keeps
        // the sum from overflowing.
        she.contribution += std::min(count, mostPoints - she.contribution);
    }
    // So far she was a copy; this stores her, and with the first hand-in fixes her camp for this
    // event.
    call.world.rows<CampFighter>()[{event->id(), player.code}] = she;
    player.state<CampMember>().unpaid.insert(event->id());
    tellStatus(call, *event, call.reply, "myscore");
    return Done;
}

bool hasWon(const Call& call, const ActivityTemplate& event, const CampFighter& she)
{
    // Bright + Dark - camp is the other camp: 3 - 1 = 2 and 3 - 2 = 1. On a tie both have won, but
    // only for members who handed something in.
    return she.contribution > 0 && scoreOf(call, event, she.camp) >= scoreOf(call, event, Bright + Dark - she.camp);
}

Items rewardOfCamp() { return rewardsOf(RankRewardTemplate::get(rank_rewards::WinningCamp)); }

int claimCampReward(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::CampFight});
    if (!event) return Failed;
    if (isScoring(call, *event)) return WrongPhase;
    const CampFighter she = fighterOf(call, *event);
    if (she.hasClaimed) return DoneAlready;
    if (!hasWon(call, *event, she)) return NotAllowed;

    // The row must exist for at(): hasWon asks for a contribution, and handIn stores that in the
    // row.
    call.world.rows<CampFighter>().at({event->id(), call.player().code}).hasClaimed = true;
    grant(call, rewardOfCamp());
    return Done;
}

// --- what the clock brings ---

// With what she hasn't claimed: her goals, and what her camp has won.
void sendRewards(Call& call, const ActivityTemplate& event)
{
    constexpr int lastTier = 3;
    const CampFighter fighter = fighterOf(call, event);
    const auto rewards = fighter.camp == Bright ? rank_rewards::BrightCamp : rank_rewards::DarkCamp;
    const Ranking ranking = rankingOf(call, event, fighter.camp);
    const Placed* she = ranking.of(call.player().code);
    if (!she) return;
    // Ranks 1 and 2 have their own tier, and all from 3 on share the last: rank 7 looks up "3".
    Items items = rankRewardOf(rewards, std::to_string(std::min(she->rank, lastTier)));
    takeUnclaimed(call, event, items);
    if (!fighter.hasClaimed && hasWon(call, event, fighter)) {
        call.world.rows<CampFighter>().at({event.id(), call.player().code}).hasClaimed = true;
        add(items, rewardOfCamp());
    }
    mailReward(call, seedsOf(call).letter, event, items, she->rank);
}

void settle(Call& call)
{
    Player& player = call.player();
    // Read through const first, so players with neither a camp nor a fight leave before the
    // mutable access.
    if (std::as_const(player).state<CampMember>().chosenIn == 0 &&
        std::as_const(player).state<CampMember>().unpaid.empty())
        return;
    CampMember& she = player.state<CampMember>();
    for (const ActivityTemplate* event : takeEnded(call, she.unpaid)) sendRewards(call, *event);

    // She keeps her camp until the next choice opens.
    if (she.chosenIn == 0 || isEventOpen(player, she.chosenIn, call.now)) return;
    // Both go back to 0 together, which lets chooseCamp accept her again.
    if (!openEvents(player, ActivityType::CampChoice, call.now).empty())
        she.chosenIn = player.state<EventProgress>().camp = 0;
}

void addToSave(Call& call, Save& save)
{
    const ActivityTemplate* fight = runningEvent(call, ActivityType::CampFight);
    if (!fight) return;
    JsonObject status;
    tellStatus(call, *fight, status, "mycon");
    save("camp_status", status);
}

// The requests that change something take a tranid; the two that only read don't.
constexpr Endpoint endpoints[] = {
    {"/choosehalloweencamp", "activity_id:i camp_id:i tranid:t", chooseCamp},
    {"/halloweencampinfo", "activity_id:i", getStatus},
    {"/halloweencampranking", "activity_id:i camp_id:i", getRanking},
    {"/halloweencampredeem", "activity_id:i items:{} tranid:t", handIn},
    {"/halloweencampreceive", "activity_id:i tranid:t", claimCampReward},
};

} // namespace

std::optional<EventReward> slotForContribution(const Call& call, const ActivityTemplate& event, int id)
{
    // Goals are measured by her own contribution to this event, not by the camp's total.
    return slotReward(event, id, fighterOf(call, event).contribution);
}

Feature campsFeature() { return {.endpoints = endpoints, .save = addToSave, .due = settle}; }

} // namespace outside
