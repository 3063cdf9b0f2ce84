#pragma once

#include "outside/server/Player.h"

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <string_view>

namespace outside {

// What a level answers instead of judging the outfit.
struct LevelScript {
    int total = 0, rank = S;
    std::string failReason; // "frs" of the reply, for rank F
    Items items;
    int diamonds = 0;
};

// All that the game server remembers. A copy is a snapshot of everything, sessions included.
struct World {
    std::map<int, Player> players;
    // The player behind each way to log in: "device ", "mail ", "social ", "apple " or "channel " and the id there.
    std::map<std::string, int> accounts;
    int lastCode = 100000;

    // Not kept in the progress file: after a restart everybody logs in anew.
    struct Session {
        int player = 0;
        bool replaced = false; // the player has logged in again since
    };
    std::map<int64_t, Session> sessions;
    std::deque<int64_t> replacedSessions;
    std::deque<int> preTokens;
    std::mt19937 random;
    // The next results of levels, in order.
    std::map<int, std::deque<LevelScript>> scripts;

    // None when all codes are taken.
    Player* addPlayer();
    Player* find(int code);
    Player* findAccount(std::string_view kind, std::string_view id);
    void bindAccount(std::string_view kind, std::string_view id, int player);
    void unbindAccount(std::string_view kind, std::string_view id);

    // A new token; the player's former one is replaced.
    std::string openSession(Player& player);
    int issuePreToken();
    // Each is good for one login.
    bool redeemPreToken(int token);

    std::optional<LevelScript> takeScript(int level);

    // 0 to below the given number.
    int draw(int below) { return below > 0 ? static_cast<int>(random() % below) : 0; }

    static void members(auto& world, auto member)
    {
        member("players", world.players), member("accounts", world.accounts), member("lastCode", world.lastCode);
    }
};

} // namespace outside
