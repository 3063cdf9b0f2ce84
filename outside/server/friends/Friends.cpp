// Who knows whom, what players see of each other, and the stamina that friends send.
#include "outside/server/friends/Friends.h"

#include "config/TextRules.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Words.h"
#include "outside/server/friends/Residents.h"

#include <algorithm>
#include <iterator>

namespace outside {

namespace {

// Answers the requests about friends and keeps the rules that they share. A friendship stands in
// the friends of both players, while a request stands only with the one who asked, as a code in
// asked and a time in Friendships::askedAt. ask, dropRequest and befriend keep those in step, so
// changes to requests should go through them. show turns codes into the portraits of a reply, and
// sendGifts passes on stamina, held to one gift a day for each receiver by the giver's giftDays.
enum Code { Done = 0, OwnListFull = 1, OthersListFull = 2, AskedAlready = 3, FriendsAlready = 4, NotThere = 5 };
constexpr std::size_t mostRecommended = 5, mostHits = 20;
constexpr char robotAdded[] = "npc_added";

// The robot isn't in player.friends; this counter is the whole friendship. That is why
// hasRoomForFriend and friendCountOf add it in separately, as 0 or 1.
bool hasRobot(const Player& player) { return engine::valueOr(player.counters, robotAdded) > 0; }

void noteFirstFriendship(Player& player, int64_t now)
{
    // 0 stands for never, so later friendships leave the time alone.
    if (int64_t& first = player.state<Friendships>().firstMade; first == 0) first = now;
}

// Everybody who plays but this one.
template <class Condition>
std::vector<int> othersWho(const World& world, const Player& player, Condition fulfil)
{
    std::vector<int> codes;
    // The condition is asked last, so it sees neither the player herself nor anyone without a
    // save.
    for (const auto& [code, other] : world.players)
        if (other.hasSave && code != player.code && fulfil(other)) codes.push_back(code);
    return codes;
}

std::vector<int> socialFriendsOf(const World& world, const Player& player)
{
    // Without an id and without named friends areSocialFriends can't be true for anyone, so the
    // walk through all players is spared.
    if (player.socialId == 0 && player.socialFriends.empty()) return {};
    return othersWho(world, player, [&](const Player& other) { return areSocialFriends(player, other); });
}

// Null for the sender herself and for whoever doesn't play.
const Player* otherPlayer(const Call& call, int code)
{
    const Player* other = call.world.look(code);
    return other && other->hasSave && code != call.player().code ? other : nullptr;
}

void dropOldRequests(Player& player, int64_t now)
{
    // Walks a copy, since dropRequest erases from player.asked. A code without a time counts as
    // too old and goes as well.
    for (const int code : std::set(player.asked))
        if (!isAsking(player, code, now)) dropRequest(player, code);
}

// --- lists ---

int show(Call& call, const auto& codes)
{
    // The map sorts the players by code, whatever order the codes came in. Codes that otherPlayer
    // turns down are left out without an error, so the answer may be an empty list.
    std::map<int, JsonObject> players;
    for (const int code : codes) {
        const Player* player = otherPlayer(call, code);
        if (!player) continue;
        JsonObject& portrait = players[code];
        portrait("collects", player->firstTimes.size());
        portrait("level", player->count(PlayerLevel));
        portrait("last", lastPlayedOf(call, *player));
        portrait("scd", secondsToNextGift(call.player(), code, call.now));
        portrait("nick", player->name);
        portrait("fbname", player->socialName);
        portrait("frame_id", player->frame);
        portrait("image", imageOf(*player));
    }
    call.reply("flist", players);
    return Done;
}

int getFriends(Call& call)
{
    constexpr int inTheSocialNetwork = 2;
    if (call.number("type") == inTheSocialNetwork) return show(call, socialFriendsOf(call.world, call.player()));
    return show(call, call.player().friends);
}

int getRequests(Call& call)
{
    // Nobody keeps a list of those who have asked her, so all others are searched for a request to
    // her that still holds.
    const auto asks = [&](const Player& other) { return isAsking(other, call.player().code, call.now); };
    return show(call, othersWho(call.world, call.player(), asks));
}

int recommendPlayers(Call& call)
{
    const Player& player = call.player();
    // Leaves out friends, requests in either direction and players whose list is full, so none of
    // those suggested would be refused for want of room on the other side.
    const std::vector<int> strangers = othersWho(call.world, player, [&](const Player& other) {
        return !player.friends.contains(other.code) && !player.asked.contains(other.code) &&
               !isAsking(other, player.code, call.now) && hasRoomForFriend(call.world, other);
    });
    std::vector<int> some;
    // Picks at random without repeats, and takes all of them if there are fewer than
    // mostRecommended.
    std::ranges::sample(strangers, std::back_inserter(some), mostRecommended, call.world.random);
    return show(call, some);
}

// Small and capital letters alike, and without the blank that a phone puts behind a name. Of too many hits the shortest
// names stay, so a whole name is always found.
int searchByName(Call& call)
{
    const std::string wanted(text_rules::withoutBlanksAround(call.text("search")));
    std::vector<int> hits =
        othersWho(call.world, call.player(), [&](const Player& other) { return holdsWord(other.name, wanted); });
    // Pairs compare by length first and then by code, so names of equal length have a fixed order
    // too.
    std::vector<std::pair<std::size_t, int>> byLength;
    for (const int code : hits) byLength.emplace_back(call.world.look(code)->name.size(), code);
    hits.resize(std::min(hits.size(), mostHits));
    // Only the part that is kept gets sorted, which is why hits is cut first: of 30 hits the 20
    // shortest move to the front. The order decides who is shown, not where, as show sorts by
    // code.
    std::ranges::partial_sort(byLength, byLength.begin() + std::ssize(hits));
    for (std::size_t i = 0; i < hits.size(); ++i) hits[i] = byLength[i].second;
    return show(call, hits);
}

// Her own code or an unknown one gives an empty list, not an error.
int searchByCode(Call& call) { return show(call, std::array{call.number("search_id")}); }

int importFriends(Call& call)
{
    // Replaces the whole list, so whoever is missing from the new one is no longer named by her.
    call.player().socialFriends = call.get<std::set<int64_t>>("ffbids");
    return Done;
}

// How far friends have come in a chapter.
int getFriendsLevels(Call& call)
{
    std::map<int, std::map<int, JsonObject>> levels;
    for (const int code : allFriendsOf(call.world, call.player())) {
        const Player* player = call.world.look(code);
        if (!player) continue;
        for (const auto& [level, record] : player->levels) {
            // The chapter is the level's number without its last two digits: level 312 belongs to
            // chapter 3. Levels with rank F are left out.
            if (level / 100 != call.number("chapter") || record.rank == F) continue;
            JsonObject& result = levels[level][code];
            result("nick", player->name);
            result("fbname", player->socialName);
            result("level", player->count(PlayerLevel));
            result("score", record.score);
            result("frame_id", player->frame);
        }
    }
    call.reply("fstages", levels);
    return Done;
}

// --- becoming friends ---

// What stands in the way of a friendship between the sender and this player, or Done.
Code obstacleTo(const Call& call, const Player& other)
{
    // When both lists are full, her own is the one reported.
    if (!hasRoomForFriend(call.world, call.player())) return OwnListFull;
    return hasRoomForFriend(call.world, other) ? Done : OthersListFull;
}

// For a request that did nothing for anybody. The reply lists the reasons; its code can only tell of two.
Code refusalFor(const std::vector<Code>& reasons)
{
    // Two times OthersListFull gives OthersListFull; together with a NotThere, or with no reasons
    // at all, the answer is OwnListFull.
    const bool allFull = !reasons.empty() && std::ranges::count(reasons, OthersListFull) == std::ssize(reasons);
    return allFull ? OthersListFull : OwnListFull;
}

int requestFriends(Call& call)
{
    Player& player = call.player();
    std::vector<int> asked;
    std::vector<Code> reasons;
    bool isNews = false;
    for (const int code : call.get<std::set<int>>("fcode")) {
        const Player* other = otherPlayer(call, code);
        const bool isRepeat = player.asked.contains(code) || player.friends.contains(code);
        // A repeat passes without a look at the room, because nothing is changed for it below. For
        // the others the room is looked at anew each time, so friendships made earlier in this
        // loop count.
        if (const Code reason = !other ? NotThere : isRepeat ? Done : obstacleTo(call, *other); reason != Done) {
            reasons.push_back(reason);
            continue;
        }
        asked.push_back(code);
        if (isRepeat) continue;
        isNews = true;
        // If the other has already asked her, her request is the answer to it, and both are
        // friends at once.
        if (isAsking(*other, player.code, call.now))
            befriend(player, call.world.players.at(code), call.now);
        else
            ask(player, code, call.now);
    }
    call.reply("id_success", asked);
    call.reply("id_fail", reasons);
    // One new request is enough for Done. AskedAlready means that only repeats got through.
    return isNews ? Done : asked.empty() ? refusalFor(reasons) : AskedAlready;
}

int acceptFriends(Call& call)
{
    Player& player = call.player();
    std::map<int, int> waits;
    std::vector<Code> reasons;
    int accepted = 0;
    for (const int code : call.get<std::vector<int>>("fcode")) {
        // A code that was accepted earlier in the same request ends up here the second time, so it
        // isn't counted twice.
        if (player.friends.contains(code)) {
            reasons.push_back(FriendsAlready);
        } else {
            const Player* other = otherPlayer(call, code);
            // Needs a request that still holds, then room on both sides. With one place left on
            // her list, the first of two codes is accepted and the second gets OwnListFull.
            const Code reason = other && isAsking(*other, player.code, call.now) ? obstacleTo(call, *other) : NotThere;
            if (reason != Done) {
                reasons.push_back(reason);
                continue;
            }
            befriend(player, call.world.players.at(code), call.now);
            ++accepted;
        }
        // Old friends get here too, so each of them has a wait in the reply. Waits without a new
        // friend therefore mean FriendsAlready in the end.
        waits[code] = secondsToNextGift(player, code, call.now);
    }
    if (accepted > 0) count(call, Task::FriendAccepted, accepted);
    call.reply("scd", waits);
    call.reply("id_fail", reasons);
    return accepted > 0 ? Done : waits.empty() ? refusalFor(reasons) : FriendsAlready;
}

int refuseFriends(Call& call)
{
    const auto codes = call.get<std::set<int>>("fcode");
    bool hasNewFriend = false;
    for (const int code : codes) {
        hasNewFriend |= call.player().friends.contains(code);
        // Looks at asked and not at isAsking, so a request that is too old is removed as well. A
        // friendship that already exists stays; it only changes the code of the answer.
        if (const Player* other = otherPlayer(call, code); other && other->asked.contains(call.player().code))
            dropRequest(call.world.players.at(code), call.player().code);
    }
    call.reply("id_success", codes);
    return hasNewFriend ? FriendsAlready : Done;
}

int deleteFriend(Call& call)
{
    const int code = call.number("fcode");
    if (call.player().friends.erase(code) == 0) return Done;
    // befriend entered both sides, so both have to go. giftDays stays, so ending and renewing a
    // friendship on one day doesn't allow a second gift.
    if (Player* other = call.world.find(code)) other->friends.erase(call.player().code);
    return Done;
}

void endFriendships(Call& call, Player& gone)
{
    // Only the others' lists are changed, so the loop can walk gone.friends itself.
    for (const int code : gone.friends)
        if (Player* other = call.world.find(code)) other->friends.erase(gone.code);
}

int addRobot(Call& call)
{
    // Set and not counted up, so a second call changes nothing and the robot takes one place only.
    call.player().counters[robotAdded] = 1;
    noteFirstFriendship(call.player(), call.now);
    return Done;
}

// --- stamina ---

// To those of them who may get one; the reply names them, each with the wait for the next.
bool sendGifts(Call& call, const std::set<int>& codes)
{
    Player& player = call.player();
    std::map<int, int> waits;
    for (const int code : codes) {
        const Player* other = otherPlayer(call, code);
        // Friends from the social network may get a gift without being in player.friends. A code
        // without a player is good only if it is the robot's and she has added the robot.
        const bool isFriend = other ? player.friends.contains(code) || areSocialFriends(player, *other)
                                    : code == robotFriend && hasRobot(player);
        if (!isFriend || secondsToNextGift(player, code, call.now) > 0) continue;
        sendGift(player, other ? call.world.find(code) : nullptr, call.now);
        // sendGift has just noted today, so this is the time until the next day begins.
        waits[code] = secondsToNextGift(player, code, call.now);
    }
    if (!waits.empty()) count(call, Task::StaminaGift, static_cast<int>(waits.size()));
    call.reply("stasent", waits);
    return !waits.empty();
}

int sendStamina(Call& call)
{
    // Has the same value as OwnListFull, but in this reply it says nothing about lists.
    constexpr int nobodyGotAny = 1;
    return sendGifts(call, call.get<std::set<int>>("fcode")) ? Done : nobodyGotAny;
}

// The request names the giver too, but the mail knows better.
struct NamedGift {
    int id = 0;
    static void members(auto& gift, auto member) { member("id", gift.id); }
};

int receiveStamina(Call& call)
{
    Player& player = call.player();
    int& received = player.state<Friendships>().received;
    int total = 0;
    std::set<int> givers;
    for (const NamedGift& named : call.get<std::vector<NamedGift>>("fmails")) {
        // Only a gift in her own mailbox counts; other ids are passed over, and so is the same id
        // a second time, as its mail is gone by then.
        const auto gift = std::ranges::find_if(
            player.mails, [&](const Mail& mail) { return mail.id == named.id && mail.kind == Mail::Gift; });
        if (gift == player.mails.end() || gift->isExpired(call.now)) continue;
        // Gifts beyond the day's limit stay in the mailbox. With 28 of 30 received, one more gift
        // of 2 fits and the next ends the loop.
        if (received + staminaOfGift > giftStaminaADay) break;
        received += staminaOfGift;
        total += staminaOfGift;
        // sendGift writes the giver's code as text. It has to be read before the erase, which ends
        // the life of this mail.
        givers.insert(std::atoi(gift->sender.c_str()));
        player.mails.erase(gift);
    }
    if (total > 0) player.change(Stamina, total, call.now);
    call.reply("total", total);
    // Without a wish to return the gifts the set is empty, but the call still puts an empty
    // "stasent" into the reply. Givers who are no longer friends, or have had theirs today, are
    // passed over.
    sendGifts(call, call.number("return") ? givers : std::set<int>());
    return Done;
}

// --- the save and the clock ---

void addToSave(Call& call, Save& save)
{
    const Player& player = call.player();
    JsonObject limits;
    limits("max", mostFriends);
    limits("daily_stamina", giftStaminaADay);
    // What she can still accept before the next day.
    limits("accept_stamina", giftStaminaADay - player.state<Friendships>().received);
    limits("npc_stamina_cd", secondsToNextGift(player, robotFriend, call.now));
    save("friend", limits);
    save("friend_request", player.asked);
    save.summary("friend_cnt", player.friends.size());
}

constexpr Endpoint endpoints[] = {
    {"/flist", "type:i", getFriends},
    {"/getfinvites", "", getRequests},
    {"/getfrecomm", "", recommendPlayers},
    {"/usearch", "search:t", searchByName},
    {"/usearchbyid", "search_id:i", searchByCode},
    {"/importfbf", "fccode:t8000 ffbids:[]5000", importFriends},
    {"/getfstages", "chapter:i", getFriendsLevels},
    {"/frequest", "fcode:[]50", requestFriends},
    {"/faccept", "fcode:[]", acceptFriends},
    {"/frefuse", "fcode:[]", refuseFriends},
    {"/fdelete", "fcode:i", deleteFriend},
    {"/faddnpc", "", addRobot},
    {"/sendstamina", "fcode:[]", sendStamina},
    {"/rcvstamina", "fmails:[] return:i", receiveStamina},
};

} // namespace

bool hasRoomForFriend(const World& world, const Player& player)
{
    const auto room = mostFriends - hasRobot(player);
    const auto plays = [&](int code) { return world.players.contains(code); };
    // The quick comparison comes first; only a full list is counted again, without the codes that
    // no longer belong to a player. Of 50 friends 2 may be gone: the 48 others leave room.
    return std::ssize(player.friends) < room || std::ranges::count_if(player.friends, plays) < room;
}

bool areSocialFriends(const Player& one, const Player& other)
{
    // An id of 0 means none, and it must not match even if a list should contain it.
    const auto names = [](const Player& player, int64_t id) { return id != 0 && player.socialFriends.contains(id); };
    return names(one, other.socialId) || names(other, one.socialId);
}

std::set<int> allFriendsOf(const World& world, const Player& player)
{
    // A set, so a friend in both the game and the social network counts once.
    std::set<int> friends = player.friends;
    for (const int code : socialFriendsOf(world, player)) friends.insert(code);
    return friends;
}

int friendCountOf(const World& world, const Player& player)
{
    return static_cast<int>(allFriendsOf(world, player).size()) + hasRobot(player);
}

bool isAsking(const Player& player, int code, int64_t now)
{
    const auto& times = player.state<Friendships>().askedAt;
    // The time is looked for before at(), which would throw without it. A request ends exactly
    // requestLife after it was made, at 259200 seconds.
    return player.asked.contains(code) && times.contains(code) && now - times.at(code) < requestLife;
}

void ask(Player& player, int code, int64_t now)
{
    // Old requests go first, so they don't pile up. Asking the same player again starts her time
    // anew.
    dropOldRequests(player, now);
    player.asked.insert(code);
    player.state<Friendships>().askedAt[code] = now;
}

void dropRequest(Player& player, int code)
{
    // Code and time go together, since isAsking needs both.
    player.asked.erase(code);
    player.state<Friendships>().askedAt.erase(code);
}

// Doesn't look at the room: the handlers ask obstacleTo before they call it. Requests in both
// directions are dropped, so neither is still shown as asking after they have become friends.
void befriend(Player& one, Player& other, int64_t now)
{
    for (Player* player : {&one, &other}) noteFirstFriendship(*player, now);
    dropRequest(one, other.code);
    dropRequest(other, one.code);
    one.friends.insert(other.code);
    other.friends.insert(one.code);
}

int secondsToNextGift(const Player& giver, int code, int64_t now)
{
    // The limit goes by days, not by 24 hours: after a gift late on day 100 the next may follow as
    // soon as day 101 begins. Without an entry the day is 0, which holds nothing back.
    return engine::valueOr(giver.state<Friendships>().giftDays, code) >= dayOf(now) ? secondsToNextDay(now) : 0;
}

void sendGift(Player& giver, Player* receiver, int64_t now)
{
    // Doesn't check the wait itself; sendGifts does so beforehand.
    auto& days = giver.state<Friendships>().giftDays;
    // Days gone by no longer hold back a gift, so their entries can go and the map stays small.
    std::erase_if(days, [now](const auto& gift) { return gift.second < dayOf(now); });
    days[receiver ? receiver->code : robotFriend] = dayOf(now);
    if (!receiver) return;
    // Some never look into their mailbox.
    std::erase_if(receiver->mails, [now](const Mail& mail) { return mail.kind == Mail::Gift && mail.isExpired(now); });
    receiver->send({.kind = Mail::Gift, .time = now, .expire = now + giftLife, .sender = std::to_string(giver.code)});
}

Feature friendsFeature()
{
    // Only the stamina received is set back each day; giftDays needs no such step, as it is
    // compared with the current day.
    return {.endpoints = endpoints,
            .save = addToSave,
            .newDay = [](Call&, Player& player, int64_t) { player.state<Friendships>().received = 0; },
            .due = [](Call& call) { dropOldRequests(call.player(), call.now); },
            .playerGone = endFriendships};
}

} // namespace outside
