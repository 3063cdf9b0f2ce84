#pragma once

#include <cstdint>
#include <set>
#include <vector>

namespace outside {

struct Player;

// What the clothes store and the album remember of a player.
struct StoreRecord {
    static constexpr auto word = "store";

    std::vector<int> offers; // of the mystery shop
    int64_t offersUntil = 0;
    int filmsWatched = 0; // for new offers, today
    std::set<int> rewardedOutfits;

    static void members(auto& record, auto member)
    {
        member("offers", record.offers), member("offersUntil", record.offersUntil);
        member("filmsWatched", record.filmsWatched), member("rewardedOutfits", record.rewardedOutfits);
    }
};

int mysteryFilmsLeft(const Player& player);

} // namespace outside
