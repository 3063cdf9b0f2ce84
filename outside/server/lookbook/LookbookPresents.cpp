// Presents for posts, the stock of free ones, and the list of who has given what.
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/lookbook/Lookbook.h"

#include <algorithm>

namespace outside {

namespace {

// Lets a player give presents to a post, keeps her stock of free ones filled, and lists who gave
// what. The stock runs on nextFreePresent, the time when the next one arrives, which is 0 once
// refill has filled it up. refill moves that time on by whole periods, and takePresent starts it
// again when a present is taken from a full stock.
enum Code { Done = 0, GivenAlready = 2, NoneAtHand = 3, NotForHer = 4 };
constexpr int smallPresent = 1200001, largePresent = 1200002, freePresent = 1200003, heart = 50003;
constexpr int refillTime = 8 * 3600;

// What the giver gets, by the kind of present: content/server/presents.json.
struct Thanks {
    int hearts = 0, tokens = 0; // of each event for giving presents

    static void members(auto& it, auto member) { member("hearts", it.hearts), member("tokens", it.tokens); }
};

// --- the free stock; the client counts along ---

int missingFrom(const Player& player) { return ItemTemplate::get(freePresent).limit - player.count(freePresent); }

void refill(Call& call)
{
    const int missing = missingFrom(call.player());
    const int64_t waited = call.now - lookbookOf(call.player()).nextFreePresent;
    // The count may be above the limit, hence "or less". At the very second the present is due
    // nothing is added yet.
    if (missing <= 0 || waited <= 0) return;
    // One present was due at the stored time and one more for each full period since. After 20
    // hours that makes 20 / 8 + 1 = 3.
    const int64_t due = waited / refillTime + 1;
    // The part of a period already waited is kept: after those 20 hours 4 have run, so the next
    // present comes in 4 more. Once full, no time is kept.
    call.player().state<Lookbook>().nextFreePresent = due >= missing ? 0 : call.now + refillTime - waited % refillTime;
    call.player().change(freePresent, static_cast<int>(std::min<int64_t>(due, missing)), call.now);
}

bool takePresent(Call& call, Present kind)
{
    Player& player = call.player();
    if (kind == Present::Large) return player.pay(largePresent, 1, call.now);
    // A small present is taken from the free stock first, and a bought one is used only when that
    // is empty.
    if (!player.owns(freePresent)) return player.pay(smallPresent, 1, call.now);
    // Only a full stock starts the clock; otherwise it is already running and would be pushed
    // back. It has to be tested before paying, while the present taken is still counted.
    if (missingFrom(player) <= 0) player.state<Lookbook>().nextFreePresent = call.now + refillTime;
    return player.pay(freePresent, 1, call.now);
}

// --- giving ---

int givePresent(Call& call)
{
    Player& player = call.player();
    const auto kind = static_cast<Present>(call.number("type"));
    const Post* post = findPost(call.world, call.text("logid"));
    if (const int refusal = refusalAbout(call, post)) return refusal;
    // The kind is cast from the client's number and can hold anything, so it is checked before it
    // is used.
    if (post->owner == player.code || (kind != Present::Small && kind != Present::Large)) return NotForHer;
    // Once for each kind: the same player may give a post one small and one large present.
    if (post->giversOf(kind).contains(player.code)) return GivenAlready;
    // Comes after all refusals, because it uses the present up.
    if (!takePresent(call, kind)) return NoneAtHand;
    present(call.world, player.code, post->id, kind, call.now);

    const auto thanks = engine::valueOr(call.content.get<std::map<int, Thanks>>("presents.json"), call.number("type"));
    Items tokens;
    // Two open events with the same token add up. Without tokens to give no entry is made, so the
    // reply holds no zeros.
    for (const ActivityTemplate* event : openEvents(player, ActivityType::GiveFlowers, call.now))
        if (event->TokenType > 0 && thanks.tokens > 0) tokens[event->TokenType] += thanks.tokens;
    player.change(heart, thanks.hearts, call.now);
    give(player, tokens, call.now);
    count(call, Task::PresentSent);
    call.reply("heartnum", thanks.hearts);
    call.reply("reward", tokens);
    return Done;
}

int getGivers(Call& call)
{
    const Post* post = findPost(call.world, call.text("logid"));
    if (const int refusal = refusalAbout(call, post)) return refusal;
    JsonObject rows;
    // The type sent to the client is the place in this list: 1 for likes, 2 and 3 for the
    // presents.
    for (int type = 0; const Post::Givers* givers : {&post->likes, &post->presents1, &post->presents2}) {
        ++type;
        for (const auto& [code, time] : *givers) {
            // Passes over givers she may not see, and has to come before the lookup below, which
            // is dereferenced unchecked.
            if (refusalAbout(call, code)) continue;
            const Player& giver = *call.world.look(code);
            JsonObject row;
            row("pid", code), row("pname", giver.name), row("plv", giver.count(PlayerLevel));
            row("avatar_frame_id", giver.frame), row("user_info", giver.image);
            row("tm", time), row("type", type);
            // The type is part of the key, such as "2_1001", because one player can be in all
            // three lists.
            rows(std::to_string(type) + '_' + std::to_string(code), row);
        }
    }
    JsonObject info = describe(call, *post);
    info("id", std::to_string(post->id));
    info("cominfo", rows);
    call.reply("lblogcinfo", info);
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/lbgiveproperty", "logid:t type:i tranid:t", givePresent},
    {"/lbgetlogcomment", "logid:t", getGivers},
};

} // namespace

Feature lookbookPresentsFeature() { return {.endpoints = endpoints, .newPlayer = refill, .due = refill}; }

} // namespace outside
