/*
 * Brings the people of players.json into the world as players and lets them ask, answer, befriend
 * and send gifts. They are created when the world opens, those already there being left alone. A
 * new player may get requests from them at once, and followHabits later catches up with whatever
 * has become due for one player. No timers are kept: what is due follows from stored times, the
 * current time and the habits in the file.
 */
#include "outside/server/friends/Residents.h"

#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/friends/Friends.h"

#include <utility>

namespace outside {

namespace {

struct Lane {
    std::vector<int> clothes;
    std::map<int, Resident> players;

    static void members(auto& lane, auto member) { member("clothes", lane.clothes), member("players", lane.players); }
};

const Lane& laneOf(const Content& content) { return content.get<Lane>("players.json"); }

void moveIn(Player& player, const Resident& she, const std::vector<int>& clothes, int64_t now)
{
    player.hasSave = true;
    player.created = player.lastPlayed = player.staminaSince = now;
    player.name = she.name;
    player.greeting = she.greeting;
    player.image = she.look;
    player.background = she.background;
    player.frame = she.frame;
    player.socialId = she.socialId;
    player.socialName = she.socialName;
    for (const auto& [level, result] : she.results) player.levels[level] = {result.first, result.second};

    // This replaces the whole map, so the frame and the clothes have to come after it.
    player.items = {{Stamina, 30}, {StaminaMaximum, 30}, {PlayerLevel, she.level}, {she.background, 1}};
    if (she.frame) player.items[she.frame] = 1;
    const auto own = [&](int item) { player.items[item] = 1, player.firstTimes[item] = now; };
    for (const auto& [slot, item] : she.look.worn) own(item);
    // Ends at whichever is shorter: a wardrobe of 5 with a list of 3 gives her 3.
    for (int i = 0; i < she.wardrobe && i < std::ssize(clothes); ++i) own(clothes[i]);
}

// Whoever is there already stays as she is.
void seed(World& world, const Content& content, int64_t now)
{
    const Lane& lane = laneOf(content);
    // Friendships wait until everybody has moved in, as a resident may name another whose code
    // comes later and who isn't in the world yet.
    std::vector<int> newcomers;
    for (const auto& [code, she] : lane.players) {
        if (world.players.contains(code)) continue;
        world.players[code].code = code;
        moveIn(world.players[code], she, lane.clothes, now);
        newcomers.push_back(code);
    }
    for (const int code : newcomers)
        for (const int other : lane.players.at(code).friends)
            if (lane.players.contains(other)) befriend(world.players.at(code), world.players.at(other), now);
}

void askNewcomer(Call& call)
{
    for (const auto& [code, she] : residentsOf(call.content)) {
        const Player* known = she.asksNewcomers ? call.world.look(code) : nullptr;
        if (known && hasRoomForFriend(call.world, *known))
            ask(call.world.players.at(code), call.player().code, call.now);
    }
}

// She may have answered long before the player comes back, so this goes before old requests are dropped. If the
// player's list is full by then, she doesn't wait for a place: the player may want to make one for somebody else.
void answer(Call& call, const Player& known, const Resident& she)
{
    const int64_t asked = engine::valueOr(std::as_const(call.player()).state<Friendships>().askedAt, known.code);
    if (she.answersAfter <= 0 || call.now < asked + she.answersAfter) return;
    // If it is her own list that is full, neither branch runs, and the request stays to be tried
    // again later.
    if (!hasRoomForFriend(call.world, call.player()))
        dropRequest(call.player(), known.code);
    else if (hasRoomForFriend(call.world, known))
        befriend(call.world.players.at(known.code), call.player(), call.now);
}

void followHabits(Call& call)
{
    Player& player = call.player();
    if (player.asked.empty() && player.friends.empty() && player.socialId == 0) return;
    for (const auto& [code, she] : residentsOf(call.content)) {
        const Player* known = call.world.look(code);
        if (!known) continue;
        // The answer goes first, so that a friendship made by it can count for the gift below.
        if (player.asked.contains(code)) answer(call, *known, she);
        if (she.socialId != 0 && player.socialId != 0 && !known->socialFriends.contains(player.socialId))
            call.world.players.at(code).socialFriends.insert(player.socialId);
        const bool isFriend = player.friends.contains(code) || areSocialFriends(player, *known);
        if (isFriend && she.sendsGifts && secondsToNextGift(*known, player.code, call.now) == 0)
            sendGift(call.world.players.at(code), &player, call.now);
    }
}

} // namespace

const std::map<int, Resident>& residentsOf(const Content& content) { return laneOf(content).players; }

int64_t lastPlayedOf(const Call& call, const Player& player)
{
    const auto& residents = residentsOf(call.content);
    const auto she = residents.find(player.code);
    // What moveIn stored for a resident is the time of her moving in, so it is passed over: with
    // 3600 in away she played an hour ago, however late one asks.
    return she == residents.end() ? player.lastPlayed : call.now - she->second.away;
}

Feature residentsFeature() { return {.openWorld = seed, .newPlayer = askNewcomer, .due = followHabits}; }

} // namespace outside
