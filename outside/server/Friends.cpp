// Who knows whom, and what players see of each other.
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

#include <algorithm>
#include <iterator>
#include <set>

namespace outside {

namespace {

constexpr int done = 0;

// What others get to see of a player. It goes into lists of many, so it holds a few plain members
// and not the save.
JsonObject portraitOf(const Player& player)
{
    JsonObject portrait;
    portrait("collects", player.firstTimes.size());
    portrait("level", player.count(PlayerLevel));
    portrait("last", player.lastPlayed);
    portrait("scd", 0);
    portrait("nick", player.name);
    portrait("fbname", player.socialName);
    portrait("frame_id", player.frame);
    portrait("image", imageOf(player));
    return portrait;
}

int show(Call& call, const std::set<int>& codes)
{
    std::map<int, JsonObject> players;
    // A code whose player can't be found is left out, so the list may be shorter than the set.
    for (const int code : codes)
        if (const Player* player = call.world.find(code)) players.emplace(code, portraitOf(*player));
    call.reply("flist", players);
    return done;
}

// Everybody who plays but the one who asks.
template <class Condition>
std::set<int> othersWho(const Call& call, Condition fulfil)
{
    // Walks through every player of the world. The condition is asked last, so it needn't check
    // for a save or for the sender herself.
    std::set<int> codes;
    for (const auto& [code, other] : call.world.players)
        if (other.hasSave && code != call.player().code && fulfil(other)) codes.insert(code);
    return codes;
}

std::set<int> socialFriendsOf(const Call& call)
{
    const std::set<int64_t>& known = call.player().socialFriends;
    // Spares the walk through all players when it can't find anybody.
    if (known.empty()) return {};
    return othersWho(call, [&](const Player& other) { return known.contains(other.socialId); });
}

int getFriends(Call& call)
{
    enum { InTheGame = 1, InTheSocialNetwork = 2 };
    // Any type but 2 gets the friends made in the game.
    return show(call, call.number("type") == InTheSocialNetwork ? socialFriendsOf(call) : call.player().friends);
}

int getRequests(Call& call)
{
    // A request is stored with the player who asked, so those that reached the sender are found by
    // looking through the others.
    return show(call, othersWho(call, [&](const Player& other) { return other.asked.contains(call.player().code); }));
}

int recommendPlayers(Call& call)
{
    constexpr int most = 10;
    const Player& player = call.player();
    // Left out are friends and those between whom and the sender a request is open, in either
    // direction.
    const std::set<int> strangers = othersWho(call, [&](const Player& other) {
        return !player.friends.contains(other.code) && !player.asked.contains(other.code) &&
               !other.asked.contains(player.code);
    });
    std::set<int> some;
    // Draws up to ten different players, each with the same chance; of seven strangers all seven
    // are shown. The generator is the world's, so the draw follows from its seed and the draws
    // before.
    std::ranges::sample(strangers, std::inserter(some, some.end()), most, call.world.random);
    return show(call, some);
}

int searchByName(Call& call)
{
    const std::string name = call.text("search");
    // An empty text is contained in every name and would list everybody.
    if (name.empty()) return show(call, {});
    // Any part of a name will do, but upper and lower case must match.
    return show(call, othersWho(call, [&](const Player& other) { return other.name.find(name) != std::string::npos; }));
}

int searchByCode(Call& call)
{
    // Goes through othersWho() and not straight to the code, so that the sender's own code and
    // players without a save find nothing.
    return show(call, othersWho(call, [&](const Player& other) { return other.code == call.number("search_id"); }));
}

int importFriends(Call& call)
{
    // The new list replaces the former one and isn't added to it. Ids sent twice fall together in
    // the set.
    call.player().socialFriends = call.get<std::set<int64_t>>("ffbids");
    return done;
}

// How far friends have come in a chapter.
int getFriendsLevels(Call& call)
{
    // Both kinds of friends go into one set, so somebody who is both is looked at once.
    std::set<int> friends = socialFriendsOf(call);
    friends.insert(call.player().friends.begin(), call.player().friends.end());
    std::map<int, std::map<int, JsonObject>> levels;
    for (const int code : friends) {
        const Player* player = call.world.find(code);
        if (!player) continue;
        for (const auto& [level, record] : player->levels) {
            // The chapter is the level's number without its last two digits: level 305 belongs to
            // chapter 3.
            if (level / 100 != call.number("chapter") || record.rank == F) continue;
            // The entry comes into being here, so the reply has only levels for which some
            // friend's record counts.
            JsonObject& result = levels[level][code];
            result("nick", player->name);
            result("fbname", player->socialName);
            result("level", player->count(PlayerLevel));
            result("score", record.score);
            result("frame_id", player->frame);
        }
    }
    call.reply("fstages", levels);
    return done;
}

constexpr Endpoint endpoints[] = {
    {"/flist", "type:i", getFriends},
    {"/getfinvites", "", getRequests},
    {"/getfrecomm", "", recommendPlayers},
    {"/usearch", "search:t", searchByName},
    {"/usearchbyid", "search_id:i", searchByCode},
    {"/importfbf", "fccode:t8000 ffbids:[]5000", importFriends},
    {"/getfstages", "chapter:i", getFriendsLevels},
};

} // namespace

Feature friendsFeature() { return {.endpoints = endpoints}; }

} // namespace outside
