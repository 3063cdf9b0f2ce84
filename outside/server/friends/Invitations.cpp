// What a player gets who calls friends back with her code. Entering a code is part of coming back (Returns.cpp).
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/events/Rankings.h"
#include "outside/server/friends/Returns.h"

#include <utility>

namespace outside {

namespace {

// Rewards a player for sharing her code during the recall event and for each friend who answers
// it. countShare notes the share, claimForShare pays for it once a day, and beginDay clears both
// daily flags. Those who came back stand in Recaller::returned, by event and code, with 0 while
// their present is due and 1 once it is taken. claimForFriend pays for one of them, and
// takePresents gathers what is left when the event is over.
enum { Done = 0, NotYet = 1, ClaimedBefore = 2, Failed = 9 };
constexpr int invitationShare = 13;

// content/server/returns.json
struct InvitationHabits {
    Items forFriend{{Diamonds, 10}};
    std::map<int, int> answering; // residents who enter a code, so many seconds after it was first shared
    static void members(auto& habits, auto member)
    {
        member("forFriend", habits.forFriend), member("answering", habits.answering);
    }
};

const InvitationHabits& habitsOf(const Call& call) { return call.content.get<InvitationHabits>("returns.json"); }
const Recaller& recallerOf(const Call& call) { return std::as_const(call.player()).state<Recaller>(); }
const ActivityTemplate* recallOf(const Call& call) { return eventOf(call, {ActivityType::RecallFriends}); }

// A copy, empty if nobody has answered in that event; changes have to go to the player's Recaller
// itself.
std::map<int, int> friendsOf(const Call& call, int event) { return engine::valueOr(recallerOf(call).returned, event); }

// --- sharing ---

void countShare(Call& call, Player& player, const Deed& deed)
{
    if (deed.type != Task::Share || call.number("type") != invitationShare) return;
    for (const ActivityTemplate* event : openEvents(player, ActivityType::RecallFriends, call.now)) {
        player.state<Recaller>().hasSharedToday = true;
        // try_emplace keeps an earlier time, so the residents' waiting runs from the first share
        // of the event.
        player.state<Recaller>().firstShares.try_emplace(event->id(), call.now);
    }
}

int claimForShare(Call& call)
{
    if (!recallOf(call)) return Failed;
    if (!recallerOf(call).hasSharedToday) return NotYet;
    // Sets the flag and reads its old value in one step. It has to follow the check for the share,
    // or a claim made too early would use up the day's present.
    if (std::exchange(call.player().state<Recaller>().hasPresentOfToday, true)) return ClaimedBefore;
    grant(call, {{event_rules::InvitationPresent.itemId, event_rules::InvitationPresent.count}});
    return Done;
}

void beginDay(Call&, Player& player, int64_t)
{
    // Without a share today there is no present of today either, so nothing needs clearing.
    if (!std::as_const(player).state<Recaller>().hasSharedToday) return;
    Recaller& she = player.state<Recaller>();
    she.hasSharedToday = she.hasPresentOfToday = false;
}

// --- those who have entered her code ---

void letResidentsAnswer(Call& call, int event)
{
    const int64_t* shared = engine::lookUp(recallerOf(call).firstShares, event);
    if (!shared) return;
    // With a share at 1000 and 300 seconds of waiting, the resident answers from 1300 on. emplace
    // leaves an existing entry alone, so a present already taken doesn't become due again.
    for (const int64_t waited = call.now - *shared; const auto& [resident, seconds] : habitsOf(call).answering)
        if (waited >= seconds && call.world.look(resident))
            call.player().state<Recaller>().returned[event].emplace(resident, 0);
}

int listFriends(Call& call)
{
    const ActivityTemplate* event = recallOf(call);
    if (!event) return Failed;
    // Residents are entered only here, when she looks at the list, so it has to run before
    // friendsOf is read.
    letResidentsAnswer(call, event->id());
    Members friends;
    for (const auto& [code, flag] : friendsOf(call, event->id())) {
        const Player& she = rankedPlayer(call.world, code);
        JsonObject entry;
        entry("uname", she.name);
        entry("ulvl", she.count(PlayerLevel));
        entry("flag", flag);
        friends(std::to_string(code), entry);
    }
    call.reply("shr_code_status", friends);
    return Done;
}

int claimForFriend(Call& call)
{
    const ActivityTemplate* event = recallOf(call);
    const int code = call.number("receiver");
    if (!event) return Failed;
    // Checked on the copy first, because operator[] below would enter any code as a friend who has
    // come back.
    if (!friendsOf(call, event->id()).contains(code)) return NotYet;
    if (std::exchange(call.player().state<Recaller>().returned[event->id()][code], 1)) return ClaimedBefore;
    grant(call, habitsOf(call).forFriend);
    return Done;
}

void takePresents(Call& call, const ActivityTemplate& event, Items& presents)
{
    // Keeps operator[] below from making an empty entry for an event in which nobody answered.
    if (!recallerOf(call).returned.contains(event.id())) return;
    // Each flag is set as its present is added, so a second run would add nothing.
    for (auto& [friendCode, flag] : call.player().state<Recaller>().returned[event.id()])
        if (!std::exchange(flag, 1)) add(presents, habitsOf(call).forFriend);
}

constexpr Endpoint endpoints[] = {
    {"/getreceiverecallcodeinfo", "activity_id:i", listFriends},
    {"/sharerecallcode", "activity_id:i tranid:t", claimForShare},
    {"/sharerecallcodegetreward", "activity_id:i receiver:i tranid:t", claimForFriend},
};

} // namespace

std::optional<EventReward> slotForRecalled(const Call& call, const ActivityTemplate& event, int id)
{
    // The progress is the number of friends who have answered, whether or not their presents have
    // been claimed.
    return slotReward(event, id, static_cast<int>(friendsOf(call, event.id()).size()));
}

Feature invitationsFeature()
{
    return {.endpoints = endpoints, .newDay = beginDay, .eventOver = takePresents, .count = countShare};
}

} // namespace outside
