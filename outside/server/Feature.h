#pragma once

#include "outside/server/Counting.h"
#include "outside/server/Endpoint.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

struct ActivityTemplate;

// A feature of the server is one source file and a row in Features.def, here FEATURE(garden):
//
//     struct Garden {                            // call.player().state<Garden>(): one for each player
//         static constexpr auto word = "garden"; // what it is stored under; no two records share one
//         int watered = 0;
//         static void members(auto& garden, auto member) { member("watered", garden.watered); }
//     };
//     struct Bed { ... };     // the same form; call.world.rows<Bed>()[id]: shared things, a row each (Rows.h)
//     struct Weather { ... }; // the same form; call.world.state<Weather>(): one for the world
//
//     constexpr Endpoint endpoints[] = {{"/water", "bed:i note:t80?", water}};
//
//     Feature gardenFeature() { return {.endpoints = endpoints, .save = addToSave, .newDay = dryOut}; }
//
// Records are changed in place; the server finds what differs and stores it. Members may be added later: what is stored
// without them reads as their defaults. tests/server/stored_names.txt lists them all. Nothing may be remembered
// elsewhere, for a request can be undone. A record that other features or tests need stands in a header of the
// feature's name.
namespace outside {

// An object in the making, in which a member replaces an earlier one of its name.
class Members {
public:
    template <class T>
    void operator()(std::string_view name, const T& value)
    {
        addRaw(name, toJson(value));
    }
    void addRaw(std::string_view name, std::string_view json) { members_[std::string(name)] = json; }
    void writeJson(JsonWriter& to) const;

private:
    std::map<std::string, std::string> members_;
};

// save("daily_task", tasks), save.summary("sign_cnt", days)
struct Save : Members {
    Members summary;
};

// All of it may be left out. Features are asked in the order of their rows.
struct Feature {
    std::span<const Endpoint> endpoints = {};
    // Adds its members to the save of call.player().
    void (*save)(Call&, Save&) = nullptr;
    // At each start of the server, with a new world or an old one: seeds what is missing.
    void (*openWorld)(World&, const Content&, int64_t now) = nullptr;
    // call.player() has just got her save and her first items. Her first newDay follows.
    void (*newPlayer)(Call&) = nullptr;
    // The first time that a player is met on a day, however many have passed. Days are those of dayOf(); the present
    // one is player.day, and the former one of a new player is 0.
    void (*newDay)(Call&, Player&, int64_t formerDay) = nullptr;
    // Does what the clock has made due, in the world or for call.player(). Runs before each request of a player who has
    // a save, after newDay: it must be quick when nothing is due.
    void (*due)(Call&) = nullptr;
    // An event has ended since the last request of call.player(). Adds what she has reached in it and not claimed, and
    // books it as claimed: a letter brings it. Rewards by the rules of EventRewards.def are added after this.
    void (*eventOver)(Call&, const ActivityTemplate& event, Items& presents) = nullptr;
    // Hears all that count() is told.
    void (*count)(Call&, Player&, const Deed&) = nullptr;
    // Hears of every item that comes to call.player() or goes.
    void (*itemChanged)(Call&, const ItemChange&) = nullptr;
    // This player is about to be deleted: only an empty record with her code stays. There may be no sender.
    void (*playerGone)(Call&, Player&) = nullptr;
};

std::span<const Feature> features();

template <class Hook, class... Arguments>
void tellFeatures(Hook Feature::*hook, Arguments&&... arguments)
{
    for (const Feature& feature : features())
        if (feature.*hook) (feature.*hook)(arguments...);
}

// Gives back stamina and turns the day. The sender of a request is up to date; another player may not be.
void refresh(Call& call, Player& player);

} // namespace outside
