#pragma once

#include "outside/server/Endpoint.h"

#include <cstdint>
#include <map>
#include <set>

// The rules of friendship, for endpoints and for the seeded players alike. Player::friends and Player::asked say who;
// this says when.
namespace outside {

constexpr int mostFriends = 50, robotFriend = 2000000001;
constexpr int staminaOfGift = 2, giftStaminaADay = 30;
constexpr int requestLife = 3 * 86400, giftLife = 7 * 86400;

struct Friendships {
    static constexpr auto word = "friends";
    std::map<int, int64_t> askedAt;
    std::map<int, int64_t> giftDays; // when each got her last gift; it outlasts the friendship
    int received = 0;                // stamina from gifts, today
    int64_t firstMade = 0;           // when her first friendship began

    static void members(auto& state, auto member)
    {
        member("askedAt", state.askedAt), member("giftDays", state.giftDays), member("received", state.received);
        member("firstMade", state.firstMade);
    }
};

// The robot friend takes a place.
bool hasRoomForFriend(const World& world, const Player& player);
// One of them names the other in the social network.
bool areSocialFriends(const Player& one, const Player& other);
// Her friends in the game and in the social network, by their codes.
std::set<int> allFriendsOf(const World& world, const Player& player);
// With the robot friend.
int friendCountOf(const World& world, const Player& player);

// She has asked that player, and it isn't too long ago.
bool isAsking(const Player& player, int code, int64_t now);
void ask(Player& player, int code, int64_t now);
void dropRequest(Player& player, int code);
// Ends the requests between them.
void befriend(Player& one, Player& other, int64_t now);

// 0 when she may send one to that player.
int secondsToNextGift(const Player& giver, int code, int64_t now);
// The robot friend has no mailbox: `receiver` is null for it.
void sendGift(Player& giver, Player* receiver, int64_t now);

} // namespace outside
