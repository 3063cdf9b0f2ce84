#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "engine/core/Object.h"

#include <optional>
#include <string>

// The lists of FriendManager, and what the player in a record is to this one.
enum class FriendType : int {
    Player = 0, // this player, shown like a friend
    Game = 1,
    Social = 2, // a friend in the social network
    Robot = 999,
    Asked = 1000,  // has a request from this player and hasn't answered yet
    Asking = 1001, // waits for this player's answer
    Recommended = 1002,
    Found = 1003,    // the list of the last search; its records say themselves what they are
    Stranger = 1004, // was found and is nothing of the above
};

// Another player, as lists of friends show one.
class Friend : public engine::Object {
public:
    static constexpr int PlayerId = 0, RobotId = 2000000001;

    static Friend* create(int id, FriendType type) { return engine::create<Friend>(id, type); }
    bool init(int playerId, FriendType list);

    enum Status : int { IsFriend = 1, IsAsked = 2, IsAsking = 3, IsStranger = 4 };
    Status getFriendStatus() const;
    // The seconds until she can get stamina again; none when she can.
    std::optional<int> staminaWait() const;

    int id = 0;
    FriendType type = FriendType::Game;
    int collection = 0; // how many pieces of clothing she has had
    int level = 0;
    int lastPlayed = 0;
    int staminaCooldown = 0;   // seconds until she can get stamina again, when the server told it
    int staminaSystemTime = 0; // the device's uptime then
    std::string nickname, socialNickname;
    ClothesSet clothes;
    std::string greeting;
    int background = 0;
    int requestTime = 0; // when this player asked her
    int frameId = 0;
    int playerType = 0; // above 0: known from the social network
};
