#pragma once

#include "outside/server/Endpoint.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// The people who live in the lane before anybody logs in: content/server/players.json. In the World they are players
// like any other, with fixed codes and no way to log in. They act only when a real player's request arrives, so a
// feature that wants them to take part does that in its own `openWorld` or `due`:
//
//     for (const auto& [code, resident] : residentsOf(call.content))
//         if (const Player* player = call.world.look(code)) enter(contest, code, player->image);
namespace outside {

struct Resident {
    // What she begins with.
    std::string name, greeting;
    int level = 1, background = 2000001, frame = 0;
    Outfit look;
    int wardrobe = 0; // beside what she wears she owns so many of the file's "clothes", from the first one on
    std::map<int, std::pair<int, int>> results; // score and rank, by level
    std::set<int> friends;
    int64_t socialId = 0;
    std::string socialName; // who has one is a friend of everybody in the social network

    // Her habits, which are read from the file whenever they are needed. Times are seconds.
    int away = 0;         // whenever one looks, she has last played so long ago
    int answersAfter = 0; // accepts a request then; 0: she never answers
    bool asksNewcomers = false, sendsGifts = false;

    static void members(auto& she, auto member)
    {
        member("name", she.name), member("greeting", she.greeting), member("level", she.level);
        member("background", she.background), member("frame", she.frame), member("look", she.look);
        member("wardrobe", she.wardrobe), member("results", she.results), member("friends", she.friends);
        member("socialId", she.socialId), member("socialName", she.socialName), member("away", she.away);
        member("answersAfter", she.answersAfter), member("asksNewcomers", she.asksNewcomers);
        member("sendsGifts", she.sendsGifts);
    }
};

// By their codes.
const std::map<int, Resident>& residentsOf(const Content& content);
// Of any player.
int64_t lastPlayedOf(const Call& call, const Player& player);

} // namespace outside
